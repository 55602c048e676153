/*
 * Turns what happens to an ad into a reward and into analytics. `OnAdEvent` serves the ads
 * controller and the action first and reports last through `SendAdEvent`, which reads the
 * controller's total.
 */
#include "economy/ad_action.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "economy/ads_controller.h"
#include "services/apps_flyer.h"

void SendAdEvent(AdEventContext context, AdSource source, bool sendDefaultEvent) {
    if (!Game::AdsController || Game::AdsController->HasNoAds()) return;
    std::string placement(NameOf(source));
    QelAnalytics::Log(AppsFlyerAdInteractionEvent(context, placement));
    if (sendDefaultEvent) QelAnalytics::Log(AdInteractionEvent(context, placement));
    if (context != AdEventContext::Finish) return;
    int watched = Game::AdsController->TotalAdsWatched();
    // The total must match exactly, so the fifth ad is reported as a milestone and the sixth is
    // not.
    for (int milestone : {5, 10, 15, 20, 30}) {
        if (watched != milestone) continue;
        std::string id = fmt::format("af_ad_watched_{}", watched);
        QelAnalytics::Log(AppsFlyerGenericEvent(id));
        QelAnalytics::Log(FirebaseGenericEvent(id));
    }
}

void AdUnitEventsHandler::OnAdEvent(AdEventContext context) {
    if (context == AdEventContext::View && App::GameCycleController) App::GameCycleController->DontLoadOnFocus();
    if (context == AdEventContext::Finish) {
        if (Game::AdsController) Game::AdsController->OnAddViewed();
        action->OnFinish();
    }
    if (context == AdEventContext::Fail) action->OnFail();
    // After `OnAddViewed`, which raises the total: sent earlier, the fifth ad would still be read
    // as the fourth.
    SendAdEvent(context, action->AdSource(), sendDefaultEvent);
}
