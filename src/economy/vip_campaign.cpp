/*
 * Raises what a center earns while a guest stays, for a time that watched ads prolong. A change of
 * the managers' factor, the end of the timer, an ad and the activation of the center all lead to
 * Count, which settles the guest's state and then the published factor. Flag and timer live in the
 * saved status, so a stay can outlast a session.
 */
#include "economy/vip_campaign.h"

#include <algorithm>

#include "app/app.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "economy/managers.h"

// Added to the managers' factor, not multiplied with it: 1 becomes 2 while the guest is here.
static constexpr float vipCampaignFactor = 1;

void VipCampaignStatusComponent::LoadBinary(BinaryReader& reader) {
    // Read in the order in which SaveBinary writes: the flag, then the timer.
    isActive = reader.Read<bool>();
    reader.Read(IfExists(campaignTimer));
}

void VipCampaignController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<VipCampaignStatusComponent>();
    if (Ref<SimpleTimer> last = status->campaignTimer; last && last->IsExpired() && last->FinishTime() > App::Time())
        status->campaignTimer = nullptr;  // the clock was ahead: he would count until then
    watchDuration = std::chrono::minutes(App::Config->IntValue("vip_minutes_for_ads"));
    campaignCap = std::chrono::hours(App::Config->IntValue("vip_hours_cap"));
    managers = Game::MasterOfCoins->GlobalFactor().Subscribe([this] { Count(); });
}

void VipCampaignController::Disable() {
    managers.End();
    Deactivate();
}

void VipCampaignController::Activate() {
    // The restart also supplies the callback, which a timer from a save can't bring along.
    if (Ref<SimpleTimer> timer = status->campaignTimer) timer->Restart([this](ITimer&) { Count(); });
    Count();
}

void VipCampaignController::Deactivate() {
    // An expired timer is left alone, because the offline estimate still reads its finish time.
    if (status->campaignTimer && !status->campaignTimer->IsExpired()) status->campaignTimer->Cancel();
}

void VipCampaignController::Count() {
    if (Game::MasterOfCoins->HasAnyManager()) ForceStopCampaign();
    else if (status->campaignTimer && status->campaignTimer->IsExpired()) status->isActive = false;
    isAvailable = !Game::MasterOfCoins->HasAnyManager();
    // Comes last, because it depends on the flag settled above.
    totalCenterFactor = Game::MasterOfCoins->GlobalFactor().Value() + (IsActive().Value() ? vipCampaignFactor : 0);
}

void VipCampaignController::ForceStopCampaign() {
    // The status lets go of the timer first, so whatever runs on its cancelling finds none there.
    if (Ref<SimpleTimer> timer = std::exchange(status->campaignTimer, nullptr)) timer->Cancel();
    status->isActive = false;
}

void VipCampaignController::OnVideoWatched() {
    OneAct claim;
    if (Ref<SimpleTimer> timer = status->campaignTimer; timer && timer->State() == SimpleTimerState::Active) {
        // With a cap of 4 hours, 3:50 left and 30 minutes for an ad, this adds only 10 minutes.
        timer->Adjust(NextAdDuration());
        Game::TimeSystem->UpdateTimer(*timer);
    } else {
        status->campaignTimer = Game::TimeSystem->AddTimer(watchDuration, [this](ITimer&) { Count(); });
    }
    status->isActive = true;
    Count();
}

TimeSpan VipCampaignController::TimeLeft() const {
    return IsActive().Value() && status->campaignTimer ? status->campaignTimer->TimeLeft() : TimeSpan();
}

float VipCampaignController::Progress() const {
    return campaignCap > TimeSpan() ? float(TotalSeconds(TimeLeft()) / TotalSeconds(campaignCap)) : 0;
}

float VipCampaignController::EstimateOfflineTotalCenterFactor(DateTime offlineStart, DateTime offlineLimit) const {
    if (!isAvailable.Value() || !status->campaignTimer || offlineLimit <= offlineStart)
        return totalCenterFactor.Value();
    // A guest who leaves 2 hours into an absence of 8 counts for a quarter, so a factor of 1
    // becomes 1.25. If he left before it began, the clamp makes his share 0.
    double stay = TotalSeconds(status->campaignTimer->FinishTime() - offlineStart);
    double share = std::clamp(stay / TotalSeconds(offlineLimit - offlineStart), 0.0, 1.0);
    return Game::MasterOfCoins->GlobalFactor().Value() + float(share) * vipCampaignFactor;
}
