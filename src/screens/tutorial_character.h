#pragma once
#include "core/localization/localizable_text.h"
#include "engine/content/asset_name.h"
#include "engine/content/content.h"
#include "engine/flow/task.h"
#include "engine/scene/scene_object.h"
#include "engine/sound/sounds.h"

class Animator;
class CanvasGroup;
class ModelView;
class Rect;
class Sound;

// Who speaks in a lesson, and in which pose.
ENUM(Character, None = 0,                                                            //
     SexyBastardNeutral = 100, SexyBastardSatisfied = 101, SexyBastardStrict = 102,  //
     Chief_1 = 200, Chief_2 = 201, Chief_3 = 202);

namespace CharacterExtensions {
constexpr bool IsShittyBastard(Character character) {
    return character >= Character::SexyBastardNeutral && character <= Character::SexyBastardStrict;
}
constexpr bool IsChief(Character character) {
    return character >= Character::Chief_1 && character <= Character::Chief_3;
}
}  // namespace CharacterExtensions

// On the template of a speaker: a model that breathes in one pose and turns into another.
class ShittyBastardController : public Behaviour {
public:
    struct PoseInfo {
        ::Character character{};
        std::string animation;  // a state of its clips
        FIELDS(character, animation);
    };
    struct TransitionInfo {
        ::Character from{}, to{};
        std::string animation;  // played once between the two
        FIELDS(from, to, animation);
    };
    std::vector<PoseInfo> poses;
    std::vector<TransitionInfo> transitions;
    Weak<Animator> skeletonAnimation;
    Weak<ModelView> graphic;
    Weak<CanvasGroup> canvasGroup;
    float fadeDuration = 0.5f, turnDuration = 0.3f;  // seconds
    Weak<Rect> shittyBastard;                        // stands in the frame that the lesson's screen gives it,
    float bastardHeightRate = 0.6f;                  // so high in it
    FIELDS(poses, transitions, skeletonAnimation, graphic, canvasGroup, fadeDuration, turnDuration, shittyBastard,
           bastardHeightRate);

    void SetScale(const Rect& frame);
    void SetPose(::Character character);
    void TransitToPose(::Character character, bool fade);
    void Hide();

private:
    int32_t GetPose(::Character character) const;  // 0: it has none
    int32_t GetTransition(::Character character) const;

    ::Character currentCharacter{};
    Subscription hideSub;
};

// The place of a speaker on a screen. His template is loaded when he first speaks, and stays until `Purge`.
class TutorialCharacter : public Behaviour {
public:
    Address<Template> asset;
    LocalizableText title;  // his name
    Weak<Rect> frame;
    std::vector<AssetName<Sound>> voices;
    FIELDS(asset, title, frame, voices);

    void Speak();                                          // until he hides: another of his voices with each message
    void TransitToPose(::Character character, bool fade);  // while he is being loaded, the last call counts
    void Hide();
    void Purge();
    bool IsLoaded() const { return bool(controller); }

private:
    Task<> Load(Ref<Loading> from);

    Ref<SoundInstance> voice;
    size_t spoken = 0;
    Ref<Loading> source;
    Weak<ShittyBastardController> controller;
    ::Character poseCache{};
    bool fade = false;
};
