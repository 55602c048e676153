#pragma once
#include "core/localization/localizable_text.h"
#include "engine/base/date.h"
#include "ui/ui_element.h"

class Label;

// Counts down the timer that it is shown with. One of more than three hours is read anew every half minute only.
//   timeLeft->Show(construction);
class TimerText : public UIElement {
public:
    Weak<Label> text;
    LocalizableText sentence;  // around "[timeLeft]"; none: the time alone
    MORE_FIELDS(UIElement, text, sentence);
    void SetTime(TimeSpan left, bool insertSecondSectionIfZero = true, bool shortFormat = true);

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
};
