/*
 * Tells the action that offered an ad how it ended, a finished one after the ads controller, and
 * logs every event under the name of the action's source.
 */
#include "services/ad_action.h"

#include "app/game.h"
#include "economy/ads_controller.h"

void AdUnitEventsHandler::OnAdEvent(AdEventContext context) {
    if (context == AdEventContext::Finish) {
        if (Game::AdsController) Game::AdsController->OnAddViewed();
        action->OnFinish();
    }
    if (context == AdEventContext::Fail) action->OnFail();
    QelAnalytics::Log(AdInteractionEvent(context, std::string(NameOf(action->AdSource()))));
}
