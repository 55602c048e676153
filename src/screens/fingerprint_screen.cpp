/*
 * Holds up the flow until the player has kept a finger on a glass long enough. The step queues a
 * command that opens the screen with the step as its context; the screen counts the time held and
 * calls OnFingerprint, which hides the screen and completes the step. Cancelling, or a screen that
 * doesn't come, ends the step as failed.
 */
#include "screens/fingerprint_screen.h"

#include "engine/canvas/image.h"
#include "ui/input_controller.h"
#include "ui/progress_bars.h"

// ---- the step

void FingerprintStep::PerformState() {
    UiManager::Instance()->HideUiElement(UiElementType::Tutorial);
    Ref<UiCommand> request = UiCommand::FromInfo(fingerprintInfo, Ref<FingerprintStep>(this));
    command = request;
    request->Persistent()
        ->Callback([this](UIElement* element) {
            fingerprintScreen = element;
            if (!element) Fail();
        })
        ->EnqueueCommand();
}

void FingerprintStep::OnFingerprint() {
    if (fingerprintScreen) fingerprintScreen->Hide();
    Complete();
}

void FingerprintStep::Cancel() {
    if (command) command->Cancel();
    if (fingerprintScreen) fingerprintScreen->Hide();
    Fail();
}

// ---- the screen

void FingerprintScreen::OnShow(const Ref<FingerprintStep>& by) {
    step = by;
    untilPurge += InputController::Instance()->Allow(clickBounds->Owner());
    SetupFingerprint();
}

void FingerprintScreen::OnHide(TransitionMode) {
    isHeld = false;
    step = nullptr;
}

void FingerprintScreen::SetupFingerprint() {
    isHeld = false;
    timeElapsed = 0;
    tween.GetTween(*this)->Rewind();
    progress->SetValue(0);
    ShowColor(defaultColor);
}

void FingerprintScreen::OnPointerDown(PointerEvent event) {
    Box glass = Rect::Of(clickBounds->Owner())->World();
    vec2 at = event.now - vec2(glass.x, glass.y);
    // Without a step the scan is already done or the screen is hidden, so a press starts nothing.
    if (!step || at.x < 0 || at.y < 0 || at.x > glass.width || at.y > glass.height) return;
    isHeld = true;
    tween.GetTween(*this)->Restart();
    ShowColor(scanningColor);
}

void FingerprintScreen::OnPointerUp(PointerEvent) {
    // After a finished scan isHeld is already false, so lifting the finger leaves the full bar and
    // the scanned colour.
    if (isHeld) SetupFingerprint();
}

void FingerprintScreen::OnUpdate(float seconds) {
    if (!isHeld) return;
    timeElapsed += seconds;
    // Half of a 1.5 second scan shows as 0.5; the cap is for the last frame, which may overshoot.
    progress->SetValue(std::min(timeElapsed / scanTime, 1.0f));
    if (timeElapsed < scanTime) return;
    isHeld = false;
    tween.Interrupt();
    ShowColor(scannedColor);
    // The step is taken out of the member first, because OnFingerprint hides this screen and
    // OnHide clears that member. The temporary reference keeps the step alive through the call.
    std::exchange(step, {})->OnFingerprint();
}

void FingerprintScreen::ShowColor(Color color) {
    for (const Weak<Image>& line : fingerPicture) {
        // An earlier colour change may still be running and would write over this one.
        PauseTweensOf(*line);
        TweenTo<Color>(
            *line, [line] { return line->color; }, [line](Color to) { line->color = to; }, color, 0.3f)
            ->Play();
    }
}
