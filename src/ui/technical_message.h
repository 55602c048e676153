#pragma once
#include <functional>

#include "ui/ui_element.h"

class Button;
class Label;
class TapGuard;

ENUM(TechScreenMode, NoInternet, IncompatibleSave, ObsoleteVersion, Failure, NotSaved, OlderCopy, NewGame);
struct TechMessageContext {
    TechScreenMode mode{};
    std::function<void()> onRetry;  // what the button does besides closing; may be nothing
    std::function<void()> onOther;  // the same of a second one, if there is a choice
    std::string detail;             // for the text: from when the copy is, where the files lie
};

// Says what keeps the game from going on, or from being saved, with a button that tries again or plays on.
class TechMessageScreen : public ElementOf<TechMessageContext> {
public:
    Weak<::Button> retryButton, otherButton;
    Weak<Label> retryText, otherText;
    Weak<SceneObject> noInternetTitleText, noInternetDescText, incompatibleSaveTitleText, incompatibleSaveDescText;
    Weak<SceneObject> failureTitleText, failureDescText;
    Weak<TapGuard> guard;  // it comes by itself, and says some things only once
    MORE_FIELDS(UIElement, retryButton, retryText, otherButton, otherText, noInternetTitleText, noInternetDescText,
                incompatibleSaveTitleText, incompatibleSaveDescText, failureTitleText, failureDescText, guard);
    ::UiElementType UiElementType() const override { return ::UiElementType::TechMessageScreen; }

    // Waits for its turn: refused, it would leave the player before a screen that never ends.
    static void Ask(TechScreenMode mode, std::function<void()> onRetry, std::function<void()> onOther = {},
                    std::string detail = "");

private:
    void OnShow(const TechMessageContext& context) override;
};

// This button closes the screen and answers, also while everything else is locked.
void OfferAnswer(UIElement& screen, Subscriptions& untilPurge, ::Button& button, std::function<void()> action);
