/*
 * Puts an outbreak on the screen: flashing edges while it is active, a running clock, a tap that
 * moves the camera to it, and a result screen at the end. The vignette and the tap look the
 * controller up in the current center, while the result screen is handed it. Hiding the result
 * screen is what lets the controller proceed, so that call must stay tied to OnHide.
 */
#include "screens/outbreak_panels.h"

#include "agents/outbreak.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "engine/sound/sounds.h"
#include "ui/child_click.h"
#include "ui/clickable.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

void OutbreakVignette::OnShow(const UiContext&, TransitionMode) {
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    // Dark before the check below, so a center without the mechanic shows no edges.
    for (const Weak<SceneObject>& edge : edges) edge->SetActive(false);
    if (!outbreaks) return;
    untilPurge += outbreaks->OutbreakActive().Subscribe([this](bool isActive) {
        for (const Weak<SceneObject>& edge : edges) edge->SetActive(isActive);
        // The old tween is stopped and forgotten on each change, so two never pull at the same
        // alpha.
        if (flash) std::exchange(flash, nullptr)->Pause();
        if (!isActive) return;
        group->alpha = 1;
        flash = TweenTo<float>(
            *group, [this] { return group->alpha; }, [this](float to) { group->alpha = to; }, minAlpha, flashTime);
        flash->SetEase(Ease::InQuad)->SetLoops(-1, true)->Play();
    });
}

void OutbreakNotificationElement::OnShow(const UiContext& context, TransitionMode mode) {
    NotificationElement::OnShow(context, mode);
    // The start is taken when the notification is shown, so the clock counts from that moment.
    auto showTime = [this, start = Loop::FrameTime()] {
        Write(CommonLocalizationKeys::TwoSectionsTime(Seconds(Loop::FrameTime() - start), false, true));
    };
    // Written once by hand, so the text need not wait for the timer.
    showTime();
    untilPurge += Every(0.25, showTime);
}

static std::optional<vec3> PlaceOfOutbreak() {
    // Checked first, because the next line uses the mechanic and its instance without asking.
    if (!OutbreakController::IsOutbreakHere()) return {};
    return Game::CurrentCenter->GetMechanic<OutbreakController>()->OutbreakInstance()->TryFindEpicenter();
}

void FocusOnOutbreak::OnAwake() {
    if (Observable<>* clicks = ClicksOf(Owner()))
        untilDestroyed += clicks->Subscribe([] {
            // Asked at the tap, not at OnAwake, since the fight may begin, move or end in between.
            if (std::optional<vec3> place = PlaceOfOutbreak())
                CameraController::SetPositionSpeedBased(*place, 1000, Ease::OutQuad);
        });
}

void OutbreakResultScreen::OnShow(const Ref<OutbreakController>& outbreaks) {
    // Kept before the early exit, so OnHide can still tell the controller to proceed.
    outbreakController = outbreaks;
    const Ref<OutbreakInstance>& outbreak = outbreaks->OutbreakInstance();
    if (!outbreak) return Hide();
    // Any state but OrderliesWon gets the lost look.
    const Look& look = outbreak->State() == OutbreakState::OrderliesWon ? won : lost;
    title->text = look.title.Localize();
    description->text = look.description.Localize();
    resultPicture->sprite = look.picture;
    plate->color = look.plate;
    casualtiesText->text = fmt::format("{}", outbreak->OrderliesCasualties());
    Sounds::PlayOnce(look.sound);
}

void OutbreakResultScreen::OnHide(TransitionMode) {
    // The field is emptied before the call, so hiding twice proceeds only once.
    if (Ref<OutbreakController> outbreaks = std::exchange(outbreakController, nullptr))
        outbreaks->ProceedFinishedOutbreak();
}
