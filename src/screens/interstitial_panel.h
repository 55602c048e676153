#pragma once
#include "core/localization/localizable_text.h"
#include "economy/interstitial.h"
#include "ui/interface_effects.h"
#include "ui/ui_element.h"

class CurrencyGroup;
class Label;
class ProgressBar;

// Announces an ad between two jobs, and what watching it pays.
class InterstitialPanel : public ElementOf<Ref<InterstitialController>> {
public:
    Weak<Label> text;
    Weak<ProgressBar> progressBar;  // the time until it comes
    Weak<CurrencyGroup> reward;
    UiEffectInfo cashEffect, gemsEffect;
    LocalizableText soon, thanks;
    MORE_FIELDS(UIElement, text, progressBar, reward, cashEffect, gemsEffect, soon, thanks);

private:
    void OnShow(const Ref<InterstitialController>& source) override;
    void OnHide(TransitionMode) override;
};
