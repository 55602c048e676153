#pragma once
#include "economy/interstitial_message.h"
#include "progression/contracts.h"
#include "ui/child_click.h"
#include "ui/interface_effects.h"
#include "ui/screen_buttons.h"
#include "ui/ui_element.h"

class Image;
class Label;
class ProgressBar;

// What a quest pays, with its icon.
class CurrencyGroup : public Behaviour {
public:
    Weak<Image> picture;
    Weak<Label> text;
    Ref<Sprite> cash, gems;
    FIELDS(picture, text, cash, gems);
    void Show(Currency currency, int amount);
    void Show(const Quest& quest);
};

// The button that takes the reward of a quest, and what flies from it.
struct QuestClaim {
    Weak<Button> button;
    UiEffectInfo cashEffect, gemsEffect;
    FIELDS(button, cashEffect, gemsEffect);
    void Claim(Quest& quest, EInterstitialSource from) const;
};

// A quest on the screen of its contract. When it is done it can be claimed, and until then it leads to where it is
// done.
class QuestPanel : public ElementOf<Ref<Quest>>, public IChildClickHandler<ChildButton> {
public:
    Weak<Label> descriptionText, progressText;
    Weak<ProgressBar> progressBar;
    Color progressColorText = White;  // of the number that is wanted
    Weak<SceneObject> fullBar;        // instead, when it is done
    Weak<CurrencyGroup> reward;
    Weak<SceneObject> objectivesButton;
    QuestClaim claim;
    MORE_FIELDS(UIElement, descriptionText, progressText, progressBar, progressColorText, fullBar, reward,
                objectivesButton, claim);

    const Ref<::Quest>& Quest() const { return quest; }
    void OnChildClick(ChildButton&) override { ChildClick(*this, Owner()); }

private:
    void OnStart() override;
    void OnShow(const Ref<::Quest>& shown) override;
    void OnHide(TransitionMode) override { quest = nullptr; }
    void ShowState(Quests::QuestState state);
    Ref<::Quest> quest;
};
