/*
 * Shows a full-screen ad when a message on the game's broker asks for one, and pays a randomly
 * drawn reward to whoever watches it. Each message starts a coroutine that checks whether an ad
 * may come, draws the reward, counts down, shows the ad and then sleeps until `state` changes.
 * That change comes from outside: the ad's handler calls OnFinish or OnFail, and both lead to End.
 * `showing` keeps a second ad from starting meanwhile, and the token of `flow` stops the coroutine
 * when the controller is disabled.
 */
#include "economy/interstitial.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "economy/ads_controller.h"
#include "economy/balancy.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "services/game_event.h"
#include "ui/ui_manager.h"

// A mode that isn't listed gets the default settings, so its cooldown is 180 seconds.
TimeSpan InterstitialSettings::CooldownOf(EInterstitialMode mode) const {
    auto found = std::ranges::find(modes, mode, &InterstitialModeSettings::mode);
    return std::chrono::seconds((found == modes.end() ? InterstitialModeSettings() : *found).cooldownInSeconds);
}

// A weighted draw: weights 1 and 3 make a total of 4; a draw of 2.5 leaves 1.5 after the first and
// -1.5 after the second, which wins. Negative weights count as 0 in the sum and are skipped below,
// so both loops agree on the total. With no positive weight there is no reward.
Ref<GenericReward> InterstitialSettings::RandomReward() const {
    float total = 0;
    for (const InterstitialReward& one : rewards) total += std::max(one.weight, 0.f);
    float drawn = Chance().Float(0, total);
    for (const InterstitialReward& one : rewards)
        if (one.weight > 0 && (drawn -= one.weight) <= 0) return one.reward;
    return nullptr;
}

void InterstitialController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<InterstitialSettings>();
    // An entity without settings runs on the defaults, so the other methods needn't check for
    // null.
    if (!settings) settings = Make<InterstitialSettings>();
    status = to->GetOrAddComponent<InterstitialStatus>();
}

Task<> InterstitialController::Initialize() {
    if (!settings->enable) co_return;
    status->lastShownTime = App::Time();  // nobody is greeted by an ad
    triggers = Game::MessageBroker.Receive<InterstitialTriggeredMessage>().Subscribe(
        [this](const InterstitialTriggeredMessage& message) { ShowInterstitial(message).Forget(); });
    segments = BalancyManager::OnSegmentationChanged().Subscribe(
        [this](const std::string& segment) { SegmentationUpdated(segment); });
}

// The subscriptions end first, so that no message can start another ad once the running one is
// cancelled.
void InterstitialController::Disable() {
    triggers.End();
    segments.End();
    flow.Cancel();
}

void InterstitialController::SegmentationUpdated(std::string_view segment) {
    constexpr std::string_view ours = "Interstitial/";
    if (!segment.starts_with(ours)) return;
    // "Interstitial/Soft" leaves "Soft" here. A name that the enum doesn't know keeps the mode as
    // it was.
    if (auto mode = FromName<EInterstitialMode>(segment.substr(ours.size()))) status->currentMode = *mode;
}

// Falls from 1 to 0: with a delay of 3 and 1.5 seconds left it is 0.5. A delay of 0 must not be
// divided by.
float InterstitialController::Progress() const {
    return settings->delayBeforeShow > 0 ? timer / settings->delayBeforeShow : 0;
}

// ---- one ad

bool InterstitialController::MayShow(bool force) const {
    AdUnit* ads = AppLovinManager::Interstitial();
    if (showing || Game::AdsController->HasNoAds() || !ads || !ads->IsReady().Value()) return false;
    // Force skips only the condition. A running ad, a player without ads or an ad that isn't
    // loaded still stops it.
    return force || !settings->condition || settings->condition->IsTrue();
}

Task<> InterstitialController::ShowInterstitial(InterstitialTriggeredMessage message) {
    if (!MayShow(message.force)) co_return;
    // Set before the first wait, so a message that comes during the countdown is turned away by
    // MayShow.
    showing = true;
    // Drawn before the countdown, since the announcement already has to name it.
    currentReward = settings->RandomReward();
    try {
        co_await Run(message, flow.Token());
    } catch (const Cancelled&) {  // the game is closed, or the ad has gone meanwhile
    } catch (...) {
        ReportException("an ad between two jobs");
    }
    // Reached after a cancel or an error too; otherwise `showing` would block later ads. The
    // reward stays readable until the next draw.
    isAnnounced = false;
    showing = false;
    state = EInterstitialState::None;
}

Task<> InterstitialController::Run(InterstitialTriggeredMessage message, CancelToken cancel) {
    // Copied now because a new segment may change the mode during the ad; both events then report
    // the same one.
    std::string placement(NameOf(message.source)), mode(NameOf(CurrentMode()));
    if (message.force) {
        // The wait after Show takes any state but BeforeAds as the end of the ad, so this must be
        // set before it. CountDown does the same for the other branch.
        state = EInterstitialState::BeforeAds;
        Announce();
    } else {
        QelAnalytics::Log(
            GameEvent("interstitial_ads_triggered", {{"placement", placement}, {"balancy_segmentation", mode}}));
        co_await CountDown(cancel);
    }

    // Asked again, because the ad may have expired or been bought off during the countdown.
    AdUnit* ads = AppLovinManager::Interstitial();
    if (!ads->IsReady().Value() || Game::AdsController->HasNoAds()) co_return;
    ads->Show(Make<AdUnitEventsHandler>(Ref<IAdAction>(this), false));
    // Its end is heard at once: the game may be about to close.
    co_await state.Filter([](EInterstitialState now) { return now != EInterstitialState::BeforeAds; }).Next(cancel);
    if (state.Value() == EInterstitialState::Rejected || !Game::CurrentCenter) co_return;  // or the player has left
    QelAnalytics::Log(GameEvent(
        "interstitial_ads_watched",
        {{"placement", placement},
         {"balancy_segmentation", mode},
         {"reward_type", std::string(NameOf(currentReward ? currentReward->RewardType() : ERewardType::Unknown))},
         {"reward_amount", currentReward ? currentReward->Amount() : 0}}));
    if (currentReward) {
        OneAct claim;
        currentReward->Grant();
    }
    // `showing` is still true here, so this pause also keeps the next ad away.
    co_await Delay(settings->delayAfterShow, cancel);
}

// Stands still while the player reads something, or can't see it because he is in a room. Ends at once for who buys the
// ads off meanwhile.
Task<> InterstitialController::CountDown(CancelToken cancel) {
    auto isFree = [] {
        return GameStatusBuilder::Default().IgnoreTutorial().BuildAsResult() && !UiManager::Instance()->IsInRoom();
    };
    // Set before the wait, so Progress stands at full until the player is free.
    timer = settings->delayBeforeShow;
    co_await When(isFree, cancel);
    state = EInterstitialState::BeforeAds;
    while (timer > 0 && !Game::AdsController->HasNoAds()) {
        // The time is taken before the frame, so that the difference is the length of just this
        // frame. Frames in which the player isn't free are dropped whole, which is how the
        // countdown stands still.
        double last = Loop::FrameTime();
        co_await Frames(1, cancel);
        if (!isFree()) continue;
        Announce();
        timer = std::max(timer - float(Loop::FrameTime() - last), 0.f);
    }
}

// Called in each free frame, but works once per ad. The reward is replaced before the flag is
// raised, so that whoever reacts to the flag reads the promised form.
void InterstitialController::Announce() {
    if (isAnnounced.Value()) return;
    if (currentReward) currentReward = currentReward->AsPromised();
    isAnnounced = true;
}

// A failed ad moves the last shown time as well, just as a watched one does.
void InterstitialController::End(EInterstitialState how) {
    status->lastShownTime = App::Time();
    state = how;
    adsWatched.Publish();
}
