#pragma once
#include <optional>

#include "engine/content/content.h"
#include "engine/draw/sprite.h"
#include "engine/draw/text/font.h"

// How one chain of boxes differs from the usual look. Each part is moved and sized from where it was authored.

struct SkinSpriteParam {
    Address<Sprite> Sprite;
    bool NativeSize = false;  // else as large as authored
    vec2 OffsetPosition{0};
    FIELDS(Sprite, NativeSize, OffsetPosition);
};
struct SkinSizeParam {
    vec2 SizeDelta{0}, OffsetPosition{0};
    FIELDS(SizeDelta, OffsetPosition);
};
struct SkinTextParam {
    Ref<FontMaterial> Material;
    ::Color Color = White;
    vec2 OffsetPosition{0};
    FIELDS(Material, Color, OffsetPosition);
};

// A picture that isn't named hides its part; a size or a text that isn't stays as it is.
class ChainOfOfferSkin : public Asset {
public:
    Address<Sprite> icon;  // of the key on the game view
    std::optional<SkinSpriteParam> headerArt, headerLight, headerBackground;
    std::optional<SkinTextParam> headerTitle, headerSubTitle;
    Address<Sprite> progressBarBackground, progressBarFill;
    std::optional<SkinSpriteParam> progressBarMark, progressBarDecor;
    std::optional<SkinSizeParam> progressBarRewardPosition;
    std::optional<SkinSpriteParam> blockBackground;
    std::optional<SkinTextParam> blockTitle, blockAdditionalTitle;  // of its rewards: how many, and of how many hours
    std::optional<SkinSizeParam> buttonSize;
    std::optional<SkinSpriteParam> additionalRewardMark;
    std::optional<SkinSizeParam> rewardPosition;
    std::optional<SkinSpriteParam> timerBg;
    bool hasBottomArt = false;
    std::optional<SkinSpriteParam> bottomArt;
    FIELDS(icon, headerArt, headerLight, headerBackground, headerTitle, headerSubTitle, progressBarBackground,
           progressBarFill, progressBarMark, progressBarDecor, progressBarRewardPosition, blockBackground, blockTitle,
           blockAdditionalTitle, buttonSize, additionalRewardMark, rewardPosition, timerBg, hasBottomArt, bottomArt);
    std::optional<SkinSpriteParam> BottomArt() const { return hasBottomArt ? bottomArt : std::nullopt; }
};
