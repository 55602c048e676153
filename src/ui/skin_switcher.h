/*
 * Describes the looks of a panel as lists of values, one list for each property and one place in
 * it for each skin. A `SkinSwitcher` passes a number to its `UiSkinReactor`s, and each of them
 * takes the value at that place and gives it to its target. The number is the only thing they
 * share, so the lists of one panel have to keep their skins in the same order.
 */
#pragma once
#include <vector>

#include "core/localization/localizable_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "ui/gradient_drawers.h"
#include "ui/gradients.h"

class Image;
class Sprite;

// One property of a panel, with a value for each of its skins. A skin it does not know changes nothing.
class UiSkinReactor : public Behaviour {
public:
    virtual void ActivateSkin(int index) = 0;

protected:
    // Gives the address of the value, or null for a number outside the list: with three values 0,
    // 1 and 2 are answered, -1 and 3 are not. The address points into the vector, so use it at
    // once and do not keep it across a change of the list.
    template <class T>
    static const T* At(const std::vector<T>& values, int index) {
        return index >= 0 && index < int(values.size()) ? &values[index] : nullptr;
    }
};

// The looks of one panel, by number: claimed or not, locked, active or done. The screen knows what each number means.
class SkinSwitcher : public Behaviour {
public:
    std::vector<Weak<UiSkinReactor>> reactors;  // none named: all below, but not those of a switcher in it
    FIELDS(reactors);
    // Goes through the list in its order; where two reactors write the same property, the later
    // one wins.
    void ActivateSkin(int index);

private:
    void OnAwake() override;
};

class AnchoredPositionSkinReactor : public UiSkinReactor {
public:
    Weak<Rect> target;
    std::vector<vec2> positions;
    FIELDS(target, positions);
    void ActivateSkin(int index) override;
};
class SizeDeltaSkinReactor : public UiSkinReactor {
public:
    Weak<Rect> target;
    // These are sizes, whatever the name says: they go to `sizeDelta`.
    std::vector<vec2> positions;
    FIELDS(target, positions);
    void ActivateSkin(int index) override;
};
class CanvasGroupSkinReactor : public UiSkinReactor {
public:
    Weak<CanvasGroup> canvas;
    std::vector<float> alpha;
    FIELDS(canvas, alpha);
    void ActivateSkin(int index) override;
};
class ColorSkinReactor : public UiSkinReactor {
public:
    Weak<Graphic> graphic;
    std::vector<Color> colors;
    FIELDS(graphic, colors);
    void ActivateSkin(int index) override;
};
class EffectModeSkinReactor : public UiSkinReactor {
public:
    Weak<UiEffect> effect;
    std::vector<EffectMode> modes;
    FIELDS(effect, modes);
    void ActivateSkin(int index) override;
};
class FontMaterialSkinReactor : public UiSkinReactor {
public:
    Weak<Label> text;
    std::vector<Ref<FontMaterial>> materials;
    FIELDS(text, materials);
    void ActivateSkin(int index) override;
};
class TextAlignSkinReactor : public UiSkinReactor {
public:
    Weak<Label> text;
    std::vector<TextAlignment> alignments;
    FIELDS(text, alignments);
    void ActivateSkin(int index) override;
};
class LocalizationSkinReactor : public UiSkinReactor {
public:
    Weak<Label> text;
    std::vector<LocalizableText> localizableTexts;
    FIELDS(text, localizableTexts);
    void ActivateSkin(int index) override;
};
class ImageSkinReactor : public UiSkinReactor {
public:
    Weak<Image> picture;
    std::vector<Ref<Sprite>> sprites;
    FIELDS(picture, sprites);
    void ActivateSkin(int index) override;
};
// A pair in one place of the list, so that the two ends of a gradient cannot get out of step as
// two lists could.
struct TwoColors {
    Color color1 = White, color2 = White;
    FIELDS(color1, color2);
};
class GradientColorsSkinReactor : public UiSkinReactor {
public:
    Weak<UIGradientSimple> gradient;
    std::vector<TwoColors> colors;
    FIELDS(gradient, colors);
    void ActivateSkin(int index) override;
};
class LinearGradientSkinReactor : public UiSkinReactor {
public:
    Weak<LinearGradientDrawer> gradient;
    std::vector<ColorGradient> skins;
    FIELDS(gradient, skins);
    void ActivateSkin(int index) override;
};
class RadialGradientSkinReactor : public UiSkinReactor {
public:
    Weak<RadialGradientDrawer> gradient;
    std::vector<ColorGradient> skins;
    FIELDS(gradient, skins);
    void ActivateSkin(int index) override;
};

// These two switch the one object or behaviour of the new skin; what others switched stays.
struct WorldObjectEntry {
    Weak<SceneObject> worldObject;
    bool isEnabled = true;
    FIELDS(worldObject, isEnabled);
};
// With entries {A, on} and {B, on}, going from skin 0 to skin 1 switches B on and leaves A on as
// well. To have only one of them seen, something else has to switch the other off, such as a
// second reactor with entries {B, off} and {A, off}.
class WorldObjectSkinReactor : public UiSkinReactor {
public:
    std::vector<WorldObjectEntry> entries;
    FIELDS(entries);
    void ActivateSkin(int index) override;
};
struct ComponentEntry {
    Weak<Behaviour> component;
    bool isEnabled = true;
    FIELDS(component, isEnabled);
};
// Switches a single behaviour and not the object it is on, so whatever else is on that object is
// left as it was.
class ToggleSkinReactor : public UiSkinReactor {
public:
    std::vector<ComponentEntry> entries;
    FIELDS(entries);
    void ActivateSkin(int index) override;
};
