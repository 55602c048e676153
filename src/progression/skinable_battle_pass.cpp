/*
 * Keeps a pass with two tracks going from cycle to cycle. Activate is the hub: it settles the
 * dates of a running cycle, ends one that is over, lets StartNewEvent begin one that is due, and
 * starts the timer, which calls Activate again. Meanwhile points come in through AddPoints, and
 * WatchClaims looks for claims that may lead to an offer. Methods that reach into a track need
 * IsActive to hold first.
 */
#include "progression/skinable_battle_pass.h"

#include "app/saves/game_saver.h"
#include "app/saves/versions.h"
#include "app/time/timer.h"
#include "core/library/services_registry.h"
#include "engine/content/shared_part.h"

namespace Utilities {

static DateTime Now() { return ServicesRegistry::Get<ITimeService>()->Now(); }

// ---- what designers decide

std::optional<DateTime> SkinableBattlePassConfig::StartOfCycleAt(DateTime moment) const {
    DateTime first = startDate.DateTime();
    DateParts now = PartsOf(moment), begin = PartsOf(first);
    // Only the starts in this month and the month before are tried. For a repeatable pass from 15
    // January with 30 days, 10 March gives months = 2: 15 March is still ahead, so 15 February is
    // tried, which lasts until the middle of March, and is returned.
    int months = repeatable ? std::max((now.year - begin.year) * 12 + now.month - begin.month, 0) : 0;
    // One that began in the middle of a month runs on into the next.
    for (int month = months; month >= std::max(months - 1, 0); month--) {
        DateTime start = AddMonths(first, month);
        if (start <= moment && moment < start + Duration()) return start;
    }
    return std::nullopt;
}

Ref<SkinableBattlePassConfig> SkinableBattlePassSettings::GetConfig(DateTime at) const {
    for (const auto& config : skinableBattlePassList)
        if (config->StartOfCycleAt(at)) return config;
    return nullptr;
}

// ---- what is saved

void SkinableBattlePassStatus::SaveBinary(BinaryWriter& writer) const {
    // LoadBinary reads in this same order, so the two must change together. The type goes first
    // because it decides whether anything follows.
    writer.Write(currentEventType);
    if (currentEventType.Value() != SkinableBattlePassType::None)
        writer.Write(simpleBattlepass, vipBattlepass, *timer, hasPremium, lastSeen,
                     Since(ProjectVersion::Whole, begun));
}

void SkinableBattlePassStatus::LoadBinary(BinaryReader& reader) {
    reader.Read(currentEventType);
    if (currentEventType.Value() == SkinableBattlePassType::None) return;
    reader.Read(simpleBattlepass, vipBattlepass, *timer, hasPremium, lastSeen, Since(ProjectVersion::Whole, begun));
}

// ---- cycles

void SkinableBattlePassController::OnCreate() {
    settings = Entity()->GetBlueprintComponent<SkinableBattlePassSettings>();
    if (!settings) throw Error("'{}' needs SkinableBattlePassSettings.", Entity()->Blueprint().Config()->Name());
    status = Entity()->GetOrAddComponent<SkinableBattlePassStatus>();
    if (IsActive() && !(Simple() && Vip())) ReplaceLostTracks();
}

// What was bought, and the other track, outlive a ladder that the game no longer has.
void SkinableBattlePassController::ReplaceLostTracks() {
    Ref<SkinableBattlePassConfig> config = RunningConfig();
    if (!config) {
        status->currentEventType = SkinableBattlePassType::None;
        return;
    }
    auto replace = [](Ref<BattlePassController>& track, const Blueprint& by, int points) {
        if (track) return;
        track = by.Config()->Generate<BattlePassController>();
        track->AddPoints(points);
    };
    // Read before either track is replaced. The vip track gets points only with premium, so a
    // simple track lost without premium starts again from 0.
    int points = Simple() ? Points().Value() : Vip() ? Vip()->Points().Value() : 0;
    replace(status->simpleBattlepass, config->simpleBattlepass, points);
    replace(status->vipBattlepass, config->vipBattlepass, HasPremium().Value() ? points : 0);
}

void SkinableBattlePassController::Activate() {
    Deactivate();
    DateTime now = Now();
    if (IsActive()) {
        DateTime start = Timer()->StartTime(), finish = Timer()->FinishTime();
        auto planned = [this](DateTime at) {  // each New Year has a pass of its own
            Ref<SkinableBattlePassConfig> config = settings->GetConfig(at);
            return config ? config->StartOfCycleAt(at) : std::nullopt;
        };
        KeepWhatIsLeft(start, finish, planned(start));
        // The exchange clears isOutOfSave, so only the first call that finds a running cycle
        // passes the start planned for `begun`.
        BeginByNow(start, finish, std::exchange(isOutOfSave, false) ? planned(status->begun) : std::nullopt);
        Timer()->SetStartTime(start);
        Timer()->SetFinishTime(finish);
    }
    // In this order one call can end a cycle and begin the next. If none is due, no timer is
    // started, and the next cycle waits until Activate is called again.
    if (IsActive() && Timer()->FinishTime() <= now) status->currentEventType = SkinableBattlePassType::None;
    if (!IsActive()) StartNewEvent();
    if (!IsActive()) return;

    // A lastSeen ahead of the clock would hold offers back too long. With 20:00 saved, 12:00 now
    // and a cooldown of 8 hours, offers return after 20:00 instead of after 04:00.
    status->lastSeen = std::min(status->lastSeen, now);
    Timer()->Start([this] { Activate(); });
    WatchClaims();
    if (!settings->battlePassPointIncreaseTracker) return;
    tracker = CopyPart(*settings->battlePassPointIncreaseTracker);
    tracker->Setup(*this);
}

void SkinableBattlePassController::Deactivate() {
    Timer()->Cancel();
    tracker = nullptr;
    sub.End();
}

// The type is set last, as it makes IsActive true. The tracks must exist before AddPoints reads
// them, and premium is cleared before it so that StartPoints go to the simple track alone. The
// finish counts from the planned start, so who comes late has fewer days.
void SkinableBattlePassController::StartNewEvent() {
    Ref<SkinableBattlePassConfig> config = settings->GetConfig(Now());
    if (!config) return;
    DateTime start = *config->StartOfCycleAt(Now());
    Timer()->SetStartTime(start);
    Timer()->SetFinishTime(start + config->Duration());
    status->begun = Now();
    status->hasPremium = false;
    status->simpleBattlepass = config->simpleBattlepass.Config()->Generate<BattlePassController>();
    status->vipBattlepass = config->vipBattlepass.Config()->Generate<BattlePassController>();
    AddPoints(config->StartPoints, true);
    status->currentEventType = config->Type;
}

// ---- points and premium

void SkinableBattlePassController::AddPoints(int points, bool silent) {
    int before = Points().Value(), step = Simple()->GetCurrentRewardIndex();
    // Cut to what the simple track can still take: at 95 points with a last threshold of 100,
    // adding 10 adds 5. On a full track nothing changes and no message is sent.
    int added = std::min(points, Simple()->LastThreshold() - before);
    if (added <= 0) return;
    Simple()->AddPoints(added);
    if (HasPremium().Value()) Vip()->AddPoints(added);
    if (!silent) progressChanged.Publish({Points().Value(), Simple()->GetCurrentRewardIndex(), before, step});
}

void SkinableBattlePassController::UnlockPremium() {
    if (!IsActive() || HasPremium().Value()) return;
    OneAct purchase;
    Vip()->AddPoints(Points().Value());
    status->hasPremium = true;  // before the rewards: points among them count for both tracks
    for (const auto& entry : Vip()->Progression()) Vip()->Claim(*entry);
}

// The track lives only for this call and is not stored in the status, so the tracks of the running
// cycle are not replaced.
bool SkinableBattlePassController::GiveReached(SkinableBattlePassType cycle, int points) {
    Ref<SkinableBattlePassConfig> config = ConfigOf(cycle);
    if (!config) return false;
    OneAct purchase;
    auto track = config->vipBattlepass.Config()->Generate<BattlePassController>();
    track->AddPoints(points);
    for (const auto& entry : track->Progression()) track->Claim(*entry);
    return track->ClaimedAmount() > 0;
}

// ---- the offer

void SkinableBattlePassController::WatchClaims() {
    // A claim shows as a fall in the number of ready rewards: 3 to 2 is one, 2 to 3 is a reward
    // just reached.
    sub = Simple()->ReadyToClaimAmount().Subscribe([this, last = Simple()->ReadyToClaim()](int ready) mutable {
        bool wasClaimed = ready < std::exchange(last, ready);
        if (wasClaimed && !HasPremium().Value() && Now() - status->lastSeen > CooldownBetweenOffers()) ShowOffer();
    });
}

TimeSpan SkinableBattlePassController::CooldownBetweenOffers() const {
    Ref<SkinableBattlePassConfig> config = RunningConfig();
    return std::chrono::hours(config ? config->cooldownBetweenOfferInHours : 8);
}

Ref<SkinableBattlePassConfig> SkinableBattlePassController::ConfigOf(SkinableBattlePassType cycle) const {
    const auto& configs = settings->skinableBattlePassList;
    auto found = std::ranges::find(configs, cycle, &SkinableBattlePassConfig::Type);
    return found != configs.end() ? *found : nullptr;
}

// Starts the cooldown again. An override that neither calls this nor sets lastSeen could be asked
// again at the next claim.
void SkinableBattlePassController::ShowOffer() { status->lastSeen = Now(); }

}  // namespace Utilities
