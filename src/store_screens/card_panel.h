#pragma once
#include "store_screens/collector_ui_config.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Label;
class ProgressBar;
class UiEffect;

struct CardShowContext {
    Ref<Card> card;                   // none: the panel disappears
    bool forceColoredMode = false;    // also while the card is locked; without a lock
    bool showTransportation = false;  // why a worker can't carry cash now
};

// A card as a staff pass: grey until it is found, with a lock until its hospital is open.
class CardPanel : public ElementOf<CardShowContext> {
public:
    Weak<Label> titleText, levelText, currentTierText, thresholdText, restrictionText;
    SpriteLoader picture;
    Weak<SceneObject> portrait;  // where workers stand, who are their own picture
    Weak<SceneObject> shadow;    // below the picture of a thing
    Weak<SceneObject> lockerPicture, levelGroup;
    Weak<ProgressBar> progressBar;
    Weak<Image> bgPicture, levelBgPicture, progressPicture;
    Weak<UiEffect> filter;  // takes the colour from the picture
    Weak<SceneObject> transportationBg;
    Weak<Label> transportationStatusText;
    MORE_FIELDS(UIElement, titleText, levelText, currentTierText, thresholdText, restrictionText, picture, portrait,
                shadow, lockerPicture, levelGroup, progressBar, bgPicture, levelBgPicture, progressPicture, filter,
                transportationBg, transportationStatusText);

    const Ref<::Card>& Card() const { return card; }
    void SetLevelData(const LevelData& level);  // also one that the card does not have yet
    void SetTier(float tier, int threshold);    // while its bar moves

private:
    void OnShow(const CardShowContext& context) override;
    void OnHide(TransitionMode) override;
    void ShowPicture();
    Ref<::Card> card;
    Ref<Template> standing;  // in the portrait, which is costly to make
};

// The rarity of a card on a tag of its colour.
class CardRarityPanel : public ElementOf<CardShowContext> {
public:
    Weak<Image> icon;
    Weak<Label> rarityText;
    MORE_FIELDS(UIElement, icon, rarityText);

private:
    void OnShow(const CardShowContext& context) override;
};

// "Damage +5, strength +15"
std::string EffectAt(const Card& card, int level);

// What a card does, now and at its next level. One that is locked does nothing yet.
class CardDescriptionPanel : public ElementOf<CardShowContext> {
public:
    Weak<Label> levelText, descriptionText, effectText, nextEffectText, missingText;
    Weak<Image> effectPicture, nextEffectPicture;
    LocalizableText level, missing;
    MORE_FIELDS(UIElement, levelText, descriptionText, effectText, nextEffectText, missingText, effectPicture,
                nextEffectPicture, level, missing);

private:
    void OnShow(const CardShowContext& context) override;
};

// Colours what shines behind a card.
class CardEffectPanel : public ElementOf<CardShowContext> {
public:
    Weak<Graphic> rays;
    MORE_FIELDS(UIElement, rays);

private:
    void OnShow(const CardShowContext& context) override;
};
