#pragma once
#include "core/state_machines/states.h"
#include "engine/input/pointer_event.h"
#include "ui/tween_constructor.h"
#include "ui/ui_manager.h"

class FingerprintScreen;
class Image;
class ProgressBar;

// Asks for the player's signature: his finger, held on a glass.
class FingerprintStep : public InterruptibleState {
public:
    UiElementInfo fingerprintInfo;
    FIELDS(fingerprintInfo);
    void OnFingerprint();  // by its screen

private:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
    void Cancel() override;
    void CompleteOnStart() override { Fail(); }

    Weak<UiCommand> command;  // which holds this step
    Weak<UIElement> fingerprintScreen;
};

// Shown with the step that asks. Letting go begins the scan anew.
class FingerprintScreen : public ElementOf<Ref<FingerprintStep>>, public IPointerPress {
public:
    Weak<Image> clickBounds;
    float scanTime = 1.5f;  // seconds
    Weak<ProgressBar> progress;
    TweenConstructor tween;  // what moves meanwhile
    std::vector<Weak<Image>> fingerPicture;
    Color defaultColor = White, scanningColor = White, scannedColor = White;
    MORE_FIELDS(UIElement, clickBounds, scanTime, progress, tween, fingerPicture, defaultColor, scanningColor,
                scannedColor);

    void OnPointerDown(PointerEvent event) override;
    void OnPointerUp(PointerEvent) override;

private:
    void OnShow(const Ref<FingerprintStep>& by) override;
    void OnHide(TransitionMode) override;
    void SetupFingerprint();
    void OnUpdate(float seconds) override;
    void ShowColor(Color color);

    Ref<FingerprintStep> step;
    bool isHeld = false;
    float timeElapsed = 0;
};
