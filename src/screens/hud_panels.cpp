/*
 * Fills the panels around a running center and keeps them true. Those for cash, gems, cured
 * patients, time and supplies write their state on show and then follow it through subscriptions
 * held in `untilPurge`. The subscriptions belong to the center that was current on show, while
 * `ShowBalance` and `ShowTime` look up the current one at each call. The effects at the end hold
 * no state and only answer messages of the game.
 */
#include "screens/hud_panels.h"

#include <cmath>

#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/saves/config_values.h"
#include "core/localization/localizable_text.h"
#include "economy/ads_controller.h"
#include "economy/income.h"
#include "economy/money.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/resource_modules.h"
#include "modules/sector.h"
#include "modules/ui_helper.h"
#include "patients/patients_community.h"
#include "progression/tutorial_helper.h"
#include "screens/module_built.h"
#include "ui/counting_number.h"
#include "ui/progress_bars.h"
#include "ui/tween_constructor.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_time.h"

void CollectorInvoker::OnShow(const UiContext& context, TransitionMode) {
    int mode = GameViewMode::Default;
    context.Get(mode);
    bool isUnlocked = TutorialHelper::IsCollectorUnlocked();
    // Three outcomes: hidden when the mode says so or the welcome lessons still run, locked once
    // those are finished, open when the collector is unlocked. An unlocked collector shows even
    // with the welcome unfinished.
    if (mode == GameViewMode::Hidden || !(isUnlocked || TutorialHelper::IsWelcomeTutorialFinished())) return Hide();
    SetUnlocked(isUnlocked);
}

void CollectorInvoker::ForceUnlock() {
    // Showing comes first, because `OnShow` sets the lock by the state of the lessons; the line
    // after it overrides that.
    Show(GameViewMode::Default);
    SetUnlocked(true);
}

void CollectorInvoker::SetUnlocked(bool isUnlocked) {
    button->SetInteractable(isUnlocked);
    normalState->SetActive(isUnlocked);
    lockedState->SetActive(!isUnlocked);
}

void MoneyPanel::OnShow(const UiContext&, TransitionMode) {
    money->ShowValue(Game::MoneyController->MoneyLeftInt());
    untilPurge += Game::MoneyController->Money().Subscribe([this](float cash) { money->SetValue(ToInt(cash)); });
    if (!balanceText) return;
    untilPurge += Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Subscribe(
        [this](float) { ShowBalance(); });
    // When the balance is paid the hour has moved on, and the text must name the next one even if
    // the amount stayed the same.
    untilPurge += Game::MessageBroker.Receive<IncomeMessage>().Subscribe([this](IncomeMessage message) {
        if (message.context == IncomeContext::Balance) ShowBalance();
    });
}

// "+300 at 10:00": the hours of the clock are not those in which rooms are built.
void MoneyPanel::ShowBalance() {
    const CenterController& center = *Game::CurrentCenter;
    // Cut towards zero, so a loss of 0.6 counts as 0 and gets the colour of a gain.
    float gain = std::trunc(center.IncomeAndExpensesController()->EffectiveBalance().Value());  // as the banner says
    // The division gives whole hours: at 10:40 it is 10, plus 1 makes 11:00. At 23:40 the sum is
    // 24, which the remainder below turns into 00:00.
    auto next = center.CenterTimeController()->CenterTimeOfDay() / std::chrono::hours(1) + 1;
    balanceText->text = LocalizableText("{money.next_hour}")
                            .Localize({{"[amount]", UiHelper::AsMoneyInteger(gain, true).text},
                                       {"[time]", fmt::format("{:02}:00", next % 24)}});
    balanceText->color = gain < 0 ? lossColor : gainColor;
}

void GemsPanel::OnShow(const UiContext&, TransitionMode) {
    gems->ShowValue(Game::GemsController->GemsLeft());
    untilPurge += Game::GemsController->Gems().Subscribe([this](int left) { gems->SetValue(left); });
}

void CuredProgressPanel::OnShow(const UiContext&, TransitionMode) {
    int target = RemoteHelper::CuredTarget(Game::CurrentCenter->CenterType());
    untilPurge += Game::CurrentCenter->Cured().Subscribe([this, target](int cured) { ShowCured(cured, target); });
}

void CuredProgressPanel::ShowCured(int cured, int target) {
    // A target of 0 or less never reaches the division for a count that isn't negative: the rate
    // is simply 1. More cured than needed also stays at 1.
    float rate = cured < target ? float(cured) / float(target) : 1;
    progress->text = fmt::format("{:.0f}%", rate * 100);
    progressBar->SetValue(rate);
}

void CuredProgressNumericPanel::OnShow(const UiContext& context, TransitionMode mode) {
    curedActualText->ShowValue(Game::CurrentCenter->Cured().Value());  // it counts only what comes now
    CuredProgressPanel::OnShow(context, mode);
}

void CuredProgressNumericPanel::ShowCured(int cured, int target) {
    CuredProgressPanel::ShowCured(cured, target);
    // Replaces the rounded text of the base: 999 of 1000 would read 100% there, and here the
    // integer division gives 99. The wide type keeps the product from overflowing, which an int
    // would do from about 21.5 million cured.
    if (cured < target) progress->text = fmt::format("{}%", int64_t(cured) * 100 / target);  // 100 only once it is so
    curedTargetText->text = "/ " + Grouped(target);
    curedActualText->SetValue(cured);
    curedTargetText->Owner().SetActive(cured < target);
    // Without a target there is no way to measure, so percent and bar give place to `soFar`.
    bool leadsOn = target > 0;
    progress->Owner().SetActive(leadsOn);
    progressBar->Owner().SetActive(leadsOn);
    soFar->SetActive(!leadsOn);
}

void CenterTimePanel::OnShow(const UiContext&, TransitionMode) {
    ShowTime();
    untilPurge += EveryFrames(10, [this] { ShowTime(); });
    untilPurge += Game::MessageBroker.Receive<IncomeMessage>().Subscribe([this](IncomeMessage message) {
        if (message.context == IncomeContext::Balance && message.amount > 0) income.Show();
    });
    const auto& sectors = Game::CurrentCenter->Sectors();
    // With no sector there is no schedule to follow; the clock above still runs, and the bar stays
    // at 0.
    if (sectors.empty()) return;
    // The first sector stands for the whole center here.
    const Ref<ScheduleController>& schedule = sectors.front()->PatientsCommunity()->Schedule();
    untilPurge += schedule->ActiveInfo().Subscribe([this](const std::optional<SchedulePhaseInfo>& phase) {
        activePhaseInfo = phase;
        if (phase) phaseIcon.LoadImmediate(phase->schedulePhaseCreator->smallPicture);
        ShowTime();
    });
}

void CenterTimePanel::ShowTime() {
    TimeSpan now = Game::CurrentCenter->CenterTimeController()->CenterTimeOfDay();
    timeText->text = DateTimeExtensions::ToClock(now);
    phaseProgress->SetValue(activePhaseInfo ? activePhaseInfo->Progress(now) : 0);
}

void FollowSupply(Subscriptions& until, const Ref<ResourceModuleController>& source, const Weak<Label>& text,
                  Color color, Color shortColor) {
    // Everything is captured by value, as the function lives on in the subscriptions after this
    // call. It takes no argument and reads the source anew, so a change of the cap updates text
    // and colour just like a change of the stock.
    auto show = [=] {
        text->text = Grouped(source->ResourceLeft());
        text->color = source->IsShort() ? shortColor : color;
    };
    until += source->Cap().Subscribe(show);
    until += source->Current().Subscribe(show);
}

void SuppliesPanel::OnShow(const UiContext&, TransitionMode) {
    auto watch = [this](const Ref<ResourceModuleController>& source, const Weak<Label>& label,
                        const Weak<Button>& plus) {
        FollowSupply(untilPurge, source, label, color, shortColor);
        untilPurge += plus->OnClick().Subscribe([this, source] {
            // Asked at the tap and not on show, so the mode can be switched while the panel is
            // open. `ButtonClick` reports the tap either way.
            if (!isTutorialMode) source->OpenModuleScreen();
        });
    };
    watch(Game::CurrentCenter->Energy(), energy, energyPlusButton);
    watch(Game::CurrentCenter->Water(), water, waterPlusButton);
}

Observable<> SuppliesPanel::ButtonClick() const {
    return Merge<Unit>({waterPlusButton->OnClick(), energyPlusButton->OnClick()});
}

void SuppliesTutorialObject::EnableObject(int context) {
    const CenterController& center = *Game::CurrentCenter;
    // The root is chosen before the base class enables the pointer. With 30 of water and 50 of
    // energy it is the water; at a tie, the energy.
    pointerRoot = center.Water()->ResourceLeft() < center.Energy()->ResourceLeft() ? water : energy;
    PointerTutorialObject::EnableObject(context);
}

// Restarted from the beginning each time the badge appears, and wound back when it goes.
void GameViewNotificationElement::OnEnable() { Animation().Restart(); }
void GameViewNotificationElement::OnDisable() { Animation().Rewind(); }
Tween& GameViewNotificationElement::Animation() const {
    return *tweenConstructor->tweenConstructor.GetTween(*tweenConstructor);
}

void EffectReactors::OnShow(const UiContext&, TransitionMode) {
    MessageBroker& game = Game::MessageBroker;
    untilPurge += game.Receive<AdWatchedMessage>().Subscribe([this](AdWatchedMessage message) {
        if (!message.hasNoAds) adViewed.Show();
    });
    untilPurge += game.Receive<ManagersCongratulationsMessage>().Subscribe([this] { adViewed.Show(); });
    untilPurge += game.Receive<RelocationMessage>().Subscribe([this](RelocationMessage message) {
        if (message.isFirstLoad) relocation.Show();
    });
    untilPurge += game.Receive<CenterUnlockedMessage>().Subscribe([this] { centerUnlocked.Show(); });
}
