/*
 * Loads the model of a lesson's speaker on demand and moves it between poses. While the template
 * is loading, `TutorialCharacter` only remembers the last pose and fade asked for; `Load` then
 * creates the controller and hands them over. From then on calls go straight to the controller,
 * which blends from pose to pose or plays a listed transition in between.
 */
#include "screens/tutorial_character.h"

#include "engine/base/error.h"
#include "engine/base/name_hash.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/model_view.h"
#include "engine/flow/loop.h"
#include "engine/scene/instantiate.h"
#include "engine/tween/tween.h"
#include "engine/world/animator.h"

// ---- the speaker

void ShittyBastardController::SetScale(const Rect& frame) {
    // In a frame 1000 high, a model 1200 high at a rate of 0.6 is scaled by 1000 * 0.6 / 1200 =
    // 0.5.
    float factor = frame.Size().y * bastardHeightRate / shittyBastard->Size().y;
    shittyBastard->Owner().SetScale({factor, factor, 1});
}

int32_t ShittyBastardController::GetPose(::Character character) const {
    for (const PoseInfo& pose : poses)
        if (pose.character == character) return NameHash(pose.animation);
    return 0;
}

int32_t ShittyBastardController::GetTransition(::Character character) const {
    for (const TransitionInfo& transition : transitions)
        if (transition.from == currentCharacter && transition.to == character) return NameHash(transition.animation);
    return 0;
}

void ShittyBastardController::SetPose(::Character character) {
    // Ends the delayed switching off that `Hide` began, or it would blank a speaker who is back
    // within half a second.
    hideSub.End();
    graphic->SetEnabled(true);
    if (character == currentCharacter) return;
    int32_t before = GetPose(std::exchange(currentCharacter, character)), now = GetPose(character);
    // Without a pose before, there is nothing to turn from, so the new one starts without a blend.
    // Two characters with the same animation let it run on.
    if (now && now != before) skeletonAnimation->CrossFade(now, before ? turnDuration : 0);
}

void ShittyBastardController::TransitToPose(::Character character, bool fade) {
    hideSub.End();
    if (fade) {
        canvasGroup->alpha = 0;
        TweenTo(*canvasGroup, &CanvasGroup::alpha, 1, fadeDuration)->Play();
    }
    int32_t transition = character == currentCharacter ? 0 : GetTransition(character);
    if (!transition) return SetPose(character);
    graphic->SetEnabled(true);
    currentCharacter = character;
    skeletonAnimation->CrossFade(transition, turnDuration);
    skeletonAnimation->Queue(GetPose(character));
}

void ShittyBastardController::Hide() {
    // Forgotten at once, though the picture stays for half a second: the next call then poses even
    // the same character anew.
    currentCharacter = Character::None;
    hideSub = After(0.5, [this] { graphic->SetEnabled(false); });
}

// ---- his place

void TutorialCharacter::TransitToPose(::Character character, bool fadeIn) {
    poseCache = character;
    fade = fadeIn;
    if (controller) return controller->TransitToPose(character, fade);
    // The load under way will pick up the values stored above.
    if (source) return;
    source = Content::Load(asset);
    Load(source).Forget();
}

Task<> TutorialCharacter::Load(Ref<Loading> from) {
    try {
        co_await from->Wait();
    } catch (const ::Error&) {
        // Clears only its own load, since a newer one may have taken the place after a purge.
        if (source == from) source = nullptr;  // the next message tries again
        throw;
    }
    if (source != from) co_return;  // purged meanwhile
    controller = Instantiate(from->Result<Template>()->Root(), {.parent = &Owner()})->Get<ShittyBastardController>();
    controller->SetScale(*frame);
    if (poseCache == Character::None) {
        controller->Hide();
        co_return;
    }
    controller->TransitToPose(poseCache, fade);
}

void TutorialCharacter::Speak() {
    if (voices.empty()) return;
    if (voice) voice->Stop(true);
    // Goes round the list: with three voices the fourth message has the first again.
    voice = Sounds::Make(voices[spoken++ % voices.size()]);
    voice->Start();
}

void TutorialCharacter::Hide() {
    if (auto last = std::exchange(voice, nullptr)) last->Stop(true);
    poseCache = Character::None;
    if (controller) controller->Hide();
}

void TutorialCharacter::Purge() {
    source = nullptr;
    if (controller) Destroy(controller->Owner());
}
