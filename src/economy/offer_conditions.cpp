/*
 * Answers yes or no questions about ads, the player's progress and chains of boxes at the moment
 * they are asked. Each condition reads the current state and keeps no result, so the same object
 * can be asked again and again.
 */
#include "economy/offer_conditions.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "economy/chain_of_offers.h"
#include "economy/interstitial.h"
#include "progression/tutorial_helper.h"
#include "world/center_controller.h"

// An empty group is true, as all_of is for an empty list.
bool GroupCondition::IsTrue() const {
    return std::ranges::all_of(conditions, [](const auto& condition) { return condition->IsTrue(); });
}

bool HasInterstitialUnit::IsTrue() const {
    AdUnit* ads = AppLovinManager::Interstitial();
    return ads && ads->IsReady().Value();
}

bool LastShownInterstitialCondition::IsTrue() const {
    Ref<InterstitialController> ads = ControllerOfGame<InterstitialController>();
    // The mode must allow ads at all, and the time since the last one must exceed the cooldown,
    // not just equal it.
    return ads && ads->CurrentMode() != EInterstitialMode::None && App::Time() - ads->LastShownTime() > ads->Cooldown();
}

bool TargetCenterCondition::IsTrue() const {
    if (!Game::CurrentCenter) return false;
    int number = CenterExtensions::OrdinalNumber(Game::CurrentCenter->CenterType());
    // With centerNumber 3 and passAfter, centers 3 and 4 pass, and so do events, whose numbers 11
    // and 12 are higher; without it only 3 does.
    return passAfter ? number >= centerNumber : number == centerNumber;
}

bool TutorialCompletedCondition::IsTrue() const { return TutorialHelper::IsTutorialCompleted(tutorial); }

// ---- chains of boxes

static bool IsLongAgo(const std::string& chain, int minutes, DateTime (ChainOfferInstance::*moment)() const) {
    // The member pointer chooses which moment is measured, so both conditions below share the
    // lookup by name and the comparison.
    const Ref<ChainOfOffersController>& chains = ChainOfOffersController::Current();
    Ref<ChainOfferInstance> found = chains ? chains->MainOfferScope()->Find(chain) : nullptr;
    return found && App::Time() - (*found.*moment)() > std::chrono::minutes(minutes);
}

bool ChainOfOfferFinishedCondition::IsTrue() const {
    return IsLongAgo(config.name, timeInMinutes, &ChainOfferInstance::FinishTime);
}
bool LastShownTimeCondition::IsTrue() const {
    return IsLongAgo(config.name, timeInMinutes, &ChainOfferInstance::LastShownTime);
}
