/*
 * Lists the hospitals, lets the player travel to an open one and tells what each has cured.
 * RelocationScreen hands each existing center to the panel at its place; the panel keeps it while
 * shown, follows the cured counts by subscription and renews status and button every second. The
 * info button sends a child click up to the screen, which opens CenterInfoPopup and hides it
 * together with itself. RelocationIndicator works apart from these and marks a next hospital that
 * was never visited.
 */
#include "screens/relocation_screen.h"

#include <algorithm>

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "collection/zero_cured.h"
#include "core/ecs/dimension.h"
#include "core/localization/common_localization_keys.h"
#include "core/shell.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/flow/loop.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "services/game_event.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

// ---- a hospital

void HospitalStatus::ShowLocked() { Show(false, LocalizableText("{hospitals.locked}").Localize()); }

void HospitalStatus::ShowEarning(const CenterController& hospital) {
    const auto& offline = *hospital.OfflineController();
    // The offline values are in hours: a limit of 8 with 6.5 hours earned leaves 1.5 * 3600 = 5400
    // seconds.
    TimeSpan left = Seconds((offline.OfflineHoursLimit() - offline.EarningHours(App::Time())) * 3600);
    // Past the limit the rest is negative, which reads as full too.
    if (left <= TimeSpan{}) return Show(true, LocalizableText("{hospitals.full}").Localize());
    std::string time = CommonLocalizationKeys::TwoSectionsTime(left, false, true);
    Show(true, LocalizableText("{hospitals.earning}").Localize({{"[time]", time}}));
}

void HospitalStatus::Show(bool isOpen, const std::string& words) {
    background->color = isOpen ? open : closed;
    icon->sprite = isOpen ? cash : lock;
    text->text = words;
}

void CenterPanel::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        // The handler outlives each showing, so a hidden panel has no center here.
        if (center) App::GameCycleController->SwitchToCenter(center->CenterType());
    });
    untilDestroyed += infoButton->OnClick().Subscribe([this] { ShowInfo(); });
}

void CenterPanel::OnShow(const Ref<CenterController>& shown) {
    center = shown;
    const CenterSettings& settings = center->Settings();
    nameText->text = settings.title.Localize();
    descriptionText->text = settings.description.Localize();
    centerPicture.LoadImmediate(settings.picture);

    bool isLocked = center->Status() == CenterStatus::Locked, isHere = center->Status() == CenterStatus::Active;
    background->color = isLocked ? lockedColor : unlockedColor;
    plate->color = isLocked ? lockedPlate : settings.plate;
    filter->mode = isLocked ? EffectMode::Grayscale : EffectMode::None;
    unlockedState->SetActive(!isLocked);
    lockedState->SetActive(isLocked);
    // The first hospital has none before it, and then both texts stay untouched.
    if (Weak<CenterController> previous = center->Previous()) {
        previousText->text = previous->Settings().title.Localize();
        untilPurge +=
            previous->Cured().Subscribe([this, wanted = RemoteHelper::CuredTarget(previous->CenterType())](int cured) {
                // With 500 wanted and 620 cured the rest would be -120, so it is held at 0.
                moreText->text = cureMore.Localize({{"[amount]", Grouped(std::max(wanted - cured, 0))}});
            });
    }
    untilPurge += center->Cured().Subscribe([this](int cured) { curedText->text = Grouped(cured); });

    youAreHereState->SetActive(isHere);
    button->Owner().SetActive(!isHere);
    ShowAlarm();
    // The earning time and an outbreak have no subscription here, so they are asked for again each
    // second.
    auto refresh = [this] {
        ShowStatus();
        ShowWay();
    };
    // Called directly once, so that the texts don't depend on when the timer first fires.
    refresh();
    untilPurge += Every(1, refresh);
}

void CenterPanel::OnHide(TransitionMode) {
    // Gives back the picture that OnShow loaded.
    centerPicture.Purge();
    center = nullptr;
}

void CenterPanel::ShowWay() {
    bool isLocked = center->Status() == CenterStatus::Locked, isOutbreak = OutbreakController::IsOutbreakHere();
    button->SetInteractable(!isLocked && !isOutbreak);
    std::string text = center->EverLoaded() ? "{hospitals.travel}" : "{hospitals.open}";
    // An outbreak changes the words only for an unlocked hospital. A locked one keeps its usual
    // text, and its button is off anyway.
    buttonText->text = LocalizableText(isOutbreak && !isLocked ? "{hospitals.no_travel}" : text).Localize();
}

void CenterPanel::ShowAlarm() {
    const Ref<ZeroCuredMechanic>& reward = center->ZeroCuredMechanic();
    // Stays off for a hospital without this mechanic.
    zeroCuredAlarm->SetActive(reward && !reward->IsRewardReviewed());
}

void CenterPanel::ShowInfo() {
    if (!center) return;
    ChildClick(*this, Owner());
    const Ref<ZeroCuredMechanic>& reward = center->ZeroCuredMechanic();
    if (!reward) return;
    // Logged before Reviewed is called, so the context tells whether the alarm was on at the tap.
    QelAnalytics::Log(GameEvent("cured_info_popup", {{"context", reward->IsRewardReviewed() ? "no_alarm" : "alarm"}}));
    reward->Reviewed();
    ShowAlarm();
}

void CenterPanel::ShowStatus() {
    bool isLocked = center->Status() == CenterStatus::Locked;
    // The current hospital shows no status, and neither does an open one that was never loaded: it
    // has nothing to earn yet.
    bool isEarning = center->Status() == CenterStatus::NotActive && center->EverLoaded();
    status->Owner().SetActive(isLocked || isEarning);
    if (isLocked) status->ShowLocked();
    else if (isEarning) status->ShowEarning(*center);
}

// ---- what it has achieved

void CommunityPanel::Show(int amount, int points) {
    curedAmount->text = Grouped(amount);
    curedPoints->text = Grouped(points);
}

void CenterInfoPopup::OnShow(const Ref<CenterController>& center) {
    picture.LoadImmediate(center->Settings().picture);
    plate->color = center->Settings().plate;
    title->text = center->Settings().title.Localize();
    zeroCuredRewardPanel->Show(center);
    // Read after Show, which may change whether the reward panel is active.
    panel->SetSize(Axis::Y, zeroCuredRewardPanel->Owner().Active() ? height : heightWithoutReward);
    // Each change of the count sums up the communities anew. The captured reference keeps the
    // center alive as long as the subscription.
    untilPurge += center->Cured().Subscribe([this, center](int points) {
        totalCuredPoints->text = Grouped(points);
        ShowCommunities(*center);
    });
}

// Its rooms may sleep, or not be there yet: the save knows.
void CenterInfoPopup::ShowCommunities(const CenterController& center) {
    // Both start at zero, which is what every level shows when the center has no dimension.
    std::vector<int> amounts(communities.size()), points(communities.size());
    if (Ref<Dimension> rooms = Shell::GetDimension(center.BoundedDimension()))
        for (const Ref<Entity>& sector : rooms->GetEntitiesByType(SectorController::ClassAlias)) {
            auto settings = sector->GetComponent<PatientsComponent>();
            auto status = sector->GetComponent<CommunityStatusComponent>();
            // A sector without patients or without a community status adds nothing.
            if (!settings || !status) continue;
            // The level is the index of the panel, and at() throws when there are fewer panels.
            // Two sectors of one level with 30 cured at factor 2 and 10 at factor 3 give 40 cured
            // and 60 + 30 = 90 points.
            amounts.at(size_t(settings->securityLevel)) += status->curedAmount;
            points.at(size_t(settings->securityLevel)) += status->curedAmount * settings->pointsFactor;
        }
    for (size_t level = 0; level < communities.size(); level++) communities[level]->Show(amounts[level], points[level]);
}

void CenterInfoPopup::OnHide(TransitionMode mode) {
    picture.Purge();
    zeroCuredRewardPanel->Hide(mode);
}

// ---- the screen

void RelocationScreen::ShowSelf(const UiContext&, TransitionMode) {
    for (const Weak<UIElement>& event : events) event->Show();
    ShowCenters();
    // Waits a frame, because ShowCenters has just switched panels on and off in the list.
    untilPurge += AfterFrames(1, [this] { ScrollToNew(); });
    untilPurge += Game::MessageBroker.Receive<CenterUnlockedMessage>().Subscribe([this] { ShowCenters(); });
}

void RelocationScreen::ShowCenters() {
    int openCenters = 0;
    for (size_t i = 0; i < centers.size(); i++) {
        // Index 0 is Center1, index 1 the value after it, so the panels must follow the order of
        // the enum.
        Weak<CenterController> center = Game::GetCenter(CenterType(int(CenterType::Center1) + int(i)));
        centers[i]->Owner().SetActive(bool(center));
        if (!center) continue;
        centers[i]->Show(Ref<CenterController>(center.Get()));
        // Adds 1 for an unlocked center. The limit in the subtitle counts all panels, also those
        // without a center.
        openCenters += center->Status() != CenterStatus::Locked;
    }
    subtitle->text =
        LocalizableText("{hospitals.subtitle}")
            .Localize({{"[amount]", std::to_string(openCenters)}, {"[limit]", std::to_string(centers.size())}});
}

void RelocationScreen::ScrollToNew() {
    auto isNew = [](const Weak<CenterPanel>& panel) {
        // A panel that isn't showing has no center to look at.
        if (!panel->IsShowing()) return false;
        const CenterController& center = *panel->Center();
        return center.Status() == CenterStatus::NotActive && !center.EverLoaded();
    };
    auto found = std::ranges::find_if(centers, isNew);
    if (found == centers.end()) return;
    // The first panel gives 1 and the last 0: the third of five gives 1 - 2/4 = 0.5.
    list->SetNormalizedPosition({0, 1 - float(found - centers.begin()) / float(centers.size() - 1)});
}

void RelocationScreen::HideSelf(TransitionMode mode) {
    if (centerPopup) centerPopup->Hide(mode);
    for (const Weak<UIElement>& event : events) event->Hide(mode);
    for (const Weak<CenterPanel>& panel : centers) panel->Hide(mode);
}

void RelocationScreen::OnChildClick(CenterPanel& panel) {
    // The callback remembers the popup, both for the condition here and for HideSelf.
    UiCommand::FromInfo(popupInfo, panel.Center())
        ->PerformCondition([this] { return !centerPopup || !centerPopup->IsShowing(); })  // after a second tap
        ->Callback([this](UIElement* popup) { centerPopup = popup; })
        ->EnqueueCommand(OnPurge());
}

// ---- the keys that lead there

void RelocationIndicator::OnShow(const UiContext&, TransitionMode) {
    // Switched off first, since the return below leaves it that way.
    attention->SetActive(false);
    Weak<CenterController> next = Game::CurrentCenter->Next();
    if (!next || next->EverLoaded()) return;
    // The status of the next hospital is not followed itself, but read again whenever the progress
    // of the current one changes.
    untilPurge += Game::CurrentCenter->centerProgressRate.Subscribe(
        [this, next](float) { attention->SetActive(next->Status() == CenterStatus::NotActive); });
}
