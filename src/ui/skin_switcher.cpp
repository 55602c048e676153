/*
 * Puts a panel into one of its numbered looks: the switcher hands the number to its reactors in
 * turn, and each looks up its own value and writes it to what it serves. A reactor whose list has
 * no such number leaves things as they were. Nothing here remembers the number, so what was
 * written stays until something else overwrites it.
 */
#include "ui/skin_switcher.h"

#include "core/util/world_object_extensions.h"
#include "engine/canvas/image.h"

void SkinSwitcher::OnAwake() {
    // Gathered here and not at each switch: a reactor that joins the panel later is not told, and
    // before this has run an empty list switches nothing.
    if (reactors.empty())
        reactors = WorldObjectExtensions::GetComponentsInHierarchyBelow<UiSkinReactor, SkinSwitcher>(Owner());
}

void SkinSwitcher::ActivateSkin(int index) {
    for (const Weak<UiSkinReactor>& reactor : reactors)
        if (reactor) reactor->ActivateSkin(index);
}

void AnchoredPositionSkinReactor::ActivateSkin(int index) {
    if (const vec2* position = At(positions, index)) target->position = *position;
}
void SizeDeltaSkinReactor::ActivateSkin(int index) {
    if (const vec2* size = At(positions, index)) target->sizeDelta = *size;
}
void CanvasGroupSkinReactor::ActivateSkin(int index) {
    if (const float* value = At(alpha, index)) canvas->alpha = *value;
}
void ColorSkinReactor::ActivateSkin(int index) {
    if (const Color* color = At(colors, index)) graphic->color = *color;
}
void EffectModeSkinReactor::ActivateSkin(int index) {
    if (const EffectMode* mode = At(modes, index)) effect->mode = *mode;
}
void FontMaterialSkinReactor::ActivateSkin(int index) {
    if (const Ref<FontMaterial>* material = At(materials, index)) text->fontMaterial = *material;
}
void TextAlignSkinReactor::ActivateSkin(int index) {
    if (const TextAlignment* alignment = At(alignments, index)) text->alignment = *alignment;
}
void LocalizationSkinReactor::ActivateSkin(int index) {
    // Translated at the moment of the switch; the label keeps the finished text, not its key.
    if (const LocalizableText* localizable = At(localizableTexts, index)) text->text = localizable->Localize();
}
void ImageSkinReactor::ActivateSkin(int index) {
    // The test asks whether the list has this place, not whether a sprite is in it: an empty one
    // is assigned too.
    if (const Ref<Sprite>* sprite = At(sprites, index)) picture->sprite = *sprite;
}
void GradientColorsSkinReactor::ActivateSkin(int index) {
    const TwoColors* both = At(colors, index);
    // Both colors change, or neither.
    if (!both) return;
    gradient->color1 = both->color1;
    gradient->color2 = both->color2;
}
void LinearGradientSkinReactor::ActivateSkin(int index) {
    if (const ColorGradient* skin = At(skins, index)) gradient->SetGradient(*skin);
}
void RadialGradientSkinReactor::ActivateSkin(int index) {
    if (const ColorGradient* skin = At(skins, index)) gradient->SetGradient(*skin);
}
void WorldObjectSkinReactor::ActivateSkin(int index) {
    if (const WorldObjectEntry* entry = At(entries, index)) entry->worldObject->SetActive(entry->isEnabled);
}
void ToggleSkinReactor::ActivateSkin(int index) {
    if (const ComponentEntry* entry = At(entries, index)) entry->component->SetEnabled(entry->isEnabled);
}
