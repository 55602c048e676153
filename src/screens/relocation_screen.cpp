#include "screens/relocation_screen.h"

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "app/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

// ---- a hospital

void CenterPanel::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        if (center) App::GameCycleController->SwitchToCenter(center->CenterType());
    });
}

void CenterPanel::OnShow(const Ref<CenterController>& shown) {
    center = shown;
    const CenterSettings& settings = center->Settings();
    nameText->text = settings.title.Localize();
    descriptionText->text = settings.description.Localize();
    centerPicture.LoadImmediate(settings.picture);

    bool isLocked = center->Status() == CenterStatus::Locked, isHere = center->Status() == CenterStatus::Active;
    background->color = isLocked ? lockedColor : unlockedColor;
    unlockedState->SetActive(!isLocked);
    lockedState->SetActive(isLocked);
    if (Weak<CenterController> previous = center->Previous())
        previousText->text = previous->Settings().title.Localize();
    untilPurge += center->Cured().Subscribe([this](int cured) { curedText->text = Grouped(cured); });

    youAreHereState->SetActive(isHere);
    button->Owner().SetActive(!isHere);
    auto refresh = [this] {
        ShowStatus();
        ShowWay();
    };
    refresh();
    untilPurge += Every(1, refresh);
}

void CenterPanel::OnHide(TransitionMode) {
    centerPicture.Purge();
    center = nullptr;
}

void CenterPanel::ShowWay() {
    bool isLocked = center->Status() == CenterStatus::Locked, isOutbreak = OutbreakController::IsOutbreakHere();
    button->SetInteractable(!isLocked && !isOutbreak);
    std::string text = center->EverLoaded() ? "{hospitals.travel}" : "{hospitals.open}";
    buttonText->text = LocalizableText(isOutbreak && !isLocked ? "{hospitals.no_travel}" : text).Localize();
}

// How long it goes on earning without the player.
void CenterPanel::ShowStatus() {
    bool isLocked = center->Status() == CenterStatus::Locked;
    status->SetActive(isLocked || (center->Status() == CenterStatus::NotActive && center->EverLoaded()));
    if (isLocked) return SetStatus(false, LocalizableText("{hospitals.locked}").Localize());
    if (!status->Active()) return;
    const auto& offline = *center->OfflineController();
    TimeSpan left = Seconds(offline.OfflineHoursLimit() * 3600) - (App::Time() - offline.LastSeen());
    if (left > TimeSpan{}) SetStatus(true, CommonLocalizationKeys::TwoSectionsTime(left, false, true));
    else SetStatus(false, LocalizableText("{hospitals.closed}").Localize());
}

void CenterPanel::SetStatus(bool isOpen, const std::string& text) {
    statusBackground->color = isOpen ? open : closed;
    lockPicture->sprite = isOpen ? lockUnlocked : lockLocked;
    statusText->text = text;
}

// ---- the screen

void RelocationScreen::ShowSelf(const UiContext&, TransitionMode mode) {
    int openCenters = 0;
    for (size_t i = 0; i < centers.size(); i++) {
        Weak<CenterController> center = Game::GetCenter(CenterType(int(CenterType::Center1) + int(i)));
        centers[i]->Owner().SetActive(bool(center));
        if (!center) continue;
        centers[i]->Show(Ref<CenterController>(center.Get()), mode);
        openCenters += center->Status() != CenterStatus::Locked;
    }
    subtitle->text =
        LocalizableText("{hospitals.subtitle}")
            .Localize({{"[amount]", std::to_string(openCenters)}, {"[limit]", std::to_string(centers.size())}});
}

void RelocationScreen::HideSelf(TransitionMode mode) {
    for (const Weak<CenterPanel>& panel : centers) panel->Hide(mode);
}
