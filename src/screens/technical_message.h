#pragma once
#include <functional>

#include "ui/ui_element.h"

class Button;
class Label;

ENUM(TechScreenMode, NoInternet, IncompatibleSave, ObsoleteVersion, Failure, NotSaved);
struct TechMessageContext {
    TechScreenMode mode{};
    std::function<void()> onRetry;  // what the one button does besides closing; may be nothing
};

// Says what keeps the game from going on, or from being saved, with one button that tries again or plays on.
class TechMessageScreen : public ElementOf<TechMessageContext> {
public:
    Weak<::Button> retryButton;
    Weak<Label> retryText;
    Weak<SceneObject> noInternetTitleText, noInternetDescText, incompatibleSaveTitleText, incompatibleSaveDescText;
    Weak<SceneObject> failureTitleText, failureDescText;
    MORE_FIELDS(UIElement, retryButton, retryText, noInternetTitleText, noInternetDescText, incompatibleSaveTitleText,
                incompatibleSaveDescText, failureTitleText, failureDescText);
    ::UiElementType UiElementType() const override { return ::UiElementType::TechMessageScreen; }

    // Waits for its turn: refused, it would leave the player before a screen that never ends.
    static void Ask(TechScreenMode mode, std::function<void()> onRetry);

private:
    void OnShow(const TechMessageContext& context) override;
    void OnHide(TransitionMode) override;
};
