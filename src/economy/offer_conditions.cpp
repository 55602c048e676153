#include "economy/offer_conditions.h"

#include "app/app.h"
#include "services/interstitial.h"

bool HasInterstitialUnit::IsTrue() const {
    AdUnit* ads = AppLovinManager::Interstitial();
    return ads && ads->IsReady().Value();
}

bool LastShownInterstitialCondition::IsTrue() const {
    Ref<InterstitialController> ads = InterstitialController::Current();
    return ads && ads->CurrentMode() != EInterstitialMode::None && App::Time() - ads->LastShownTime() > ads->Cooldown();
}
