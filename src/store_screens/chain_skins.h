/*
 * Declares the components that dress sprites, rects and labels in a skin, and ApplySkin, which
 * shows or hides one depending on whether the skin has an entry for it.
 */
#pragma once
#include "economy/chain_skin.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Label;
class Rect;

// Each gives its object the look that a skin names, measured from where the object was authored.

class SkinSpriteComponent : public ElementOf<SkinSpriteParam> {
public:
    SpriteLoader spriteLoader;
    bool ignorePosition = false, ignoreSize = false;
    MORE_FIELDS(UIElement, spriteLoader, ignorePosition, ignoreSize);

private:
    void OnAwake() override;
    void OnShow(const SkinSpriteParam& skin) override;
    void OnHide(TransitionMode) override { spriteLoader.Purge(); }
    // Valid from OnAwake on; OnShow measures from them.
    vec2 defaultPosition{0}, defaultSize{0};
};

class SkinSizeComponent : public ElementOf<SkinSizeParam> {
public:
    Weak<Rect> rectTransform;
    MORE_FIELDS(UIElement, rectTransform);

private:
    void OnAwake() override;
    void OnShow(const SkinSizeParam& skin) override;
    void OnHide(TransitionMode) override;
    vec2 defaultPosition{0}, defaultSize{0};
};

// Keeps material and colour until the next skin.
class SkinTextComponent : public ElementOf<SkinTextParam> {
public:
    Weak<Label> textField;
    bool ignoreOffset = false;
    MORE_FIELDS(UIElement, textField, ignoreOffset);

private:
    void OnAwake() override;
    void OnShow(const SkinTextParam& skin) override;
    vec2 defaultPosition{0};
};

// Callers name Param themselves, since it can't be deduced through the conversion from a Weak of
// the derived component. An empty entry hides the component: a sprite is purged, a size goes back,
// a text keeps its look.
template <class Param>
void ApplySkin(const Weak<ElementOf<Param>>& component, const std::optional<Param>& skin) {
    if (skin) component->Show(*skin);
    else component->Hide();
}
