/*
 * Puts the sprites, sizes and text looks of a skin on their objects. OnAwake records the authored
 * layout once, and OnShow adds the skin's offset to that record rather than to the present
 * position, so repeated skins don't add up.
 */
#include "store_screens/chain_skins.h"

#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"

void SkinSpriteComponent::OnAwake() {
    Rect& rect = *Rect::Of(spriteLoader.image->Owner());
    defaultPosition = rect.position;
    defaultSize = rect.sizeDelta;
}

void SkinSpriteComponent::OnShow(const SkinSpriteParam& skin) {
    Rect& rect = *Rect::Of(spriteLoader.image->Owner());
    rect.position = ignorePosition ? defaultPosition : defaultPosition + skin.OffsetPosition;
    // Undoes a size that an earlier skin may have left, before the loader is told whether to use
    // the native one.
    rect.sizeDelta = defaultSize;
    spriteLoader.LoadImmediate(skin.Sprite, skin.NativeSize && !ignoreSize);
}

void SkinSizeComponent::OnAwake() {
    defaultPosition = rectTransform->position;
    defaultSize = rectTransform->sizeDelta;
}

void SkinSizeComponent::OnShow(const SkinSizeParam& skin) {
    rectTransform->position = defaultPosition + skin.OffsetPosition;
    rectTransform->sizeDelta = skin.SizeDelta;
}

// Puts the authored layout back, which is what a skin without this entry gets through ApplySkin.
void SkinSizeComponent::OnHide(TransitionMode) {
    rectTransform->position = defaultPosition;
    rectTransform->sizeDelta = defaultSize;
}

void SkinTextComponent::OnAwake() { defaultPosition = Rect::Of(textField->Owner())->position; }

void SkinTextComponent::OnShow(const SkinTextParam& skin) {
    textField->fontMaterial = skin.Material;
    textField->color = skin.Color;
    if (!ignoreOffset) Rect::Of(textField->Owner())->position = defaultPosition + skin.OffsetPosition;
}
