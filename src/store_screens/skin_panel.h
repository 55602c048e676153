#pragma once
#include "collection/staff_skin.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class Graphic;
class Label;
class UiEffect;

struct SkinShowContext {
    Ref<StaffSkinInstance> skin;    // none: the panel disappears
    bool forceColoredMode = false;  // also while the look is locked; without lock and tick
    bool IsColored() const { return forceColoredMode || !skin->IsLocked(); }
};

// A look of the staff on a pass: grey with a lock until it is found, with a tick while it is worn.
class SkinPanel : public ElementOf<SkinShowContext> {
public:
    Weak<Label> titleText, occupationText;
    SpriteLoader picture;     // head and shoulders, or
    Weak<SceneObject> stand;  // on a big pass, the person himself
    Weak<Image> bgPicture;
    Weak<Graphic> ground;                                          // behind him
    Weak<Image> statusBgPicture, lockerPicture, dressedCheckmark;  // at the corner
    Weak<UiEffect> filter;                                         // takes the colour from the picture
    Weak<SceneObject> shiny, particles;                            // of a big pass, once it is found
    MORE_FIELDS(UIElement, titleText, occupationText, picture, stand, bgPicture, ground, statusBgPicture, lockerPicture,
                dressedCheckmark, filter, shiny, particles);
    const Ref<StaffSkinInstance>& Skin() const { return skin; }

private:
    void OnShow(const SkinShowContext& context) override;
    void OnHide(TransitionMode) override;
    void ShowStatus(const SkinShowContext& context);
    Ref<StaffSkinInstance> skin;
};

// ---- one look in detail

// What there is to say about a look, and who wears it.
class SkinDescriptionPanel : public ElementOf<SkinShowContext> {
public:
    Weak<Label> descriptionText;
    Weak<Label> occupationText;  // with the three below, or none of them
    Weak<Image> occupationIcon;
    Weak<Graphic> occupationBg, rays;  // in the colours of the rarity
    MORE_FIELDS(UIElement, descriptionText, occupationText, occupationIcon, occupationBg, rays);

private:
    void OnShow(const SkinShowContext& context) override;
};

// Puts a look on everybody, or takes it off. Not there until it is found.
class SkinModePanel : public ElementOf<SkinShowContext> {
public:
    Weak<::Button> button;
    Weak<Label> buttonText;
    Weak<Image> buttonPicture;
    LocalizableText dress, undress;
    Ref<Sprite> dressSprite, undressSprite;
    MORE_FIELDS(UIElement, button, buttonText, buttonPicture, dress, undress, dressSprite, undressSprite);

private:
    void OnShow(const SkinShowContext& context) override;
};

class SkinRarityPanel : public ElementOf<SkinShowContext> {
public:
    Weak<Image> icon;
    Weak<Label> rarityText;
    MORE_FIELDS(UIElement, icon, rarityText);

private:
    void OnShow(const SkinShowContext& context) override;
};

// Where a look can be found that comes with a hospital which is not open yet.
class SkinRestrictionPanel : public ElementOf<SkinShowContext> {
public:
    Weak<Label> restrictionLabel, restrictionText;
    LocalizableText availableFrom, rewardIn;  // the hospital before that one; an event
    MORE_FIELDS(UIElement, restrictionLabel, restrictionText, availableFrom, rewardIn);

private:
    void OnShow(const SkinShowContext& context) override;
};
