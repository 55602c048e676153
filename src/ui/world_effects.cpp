/*
 * Decides whether an effect appears, takes it from the pool, and gives it its target and settings
 * before Play. Play lets the handlers fill in texts and particles from the context, then places
 * the effect and switches it on. After that OnLateUpdate counts its time, moves it along if it
 * snaps to its target, and stops it.
 */
#include "ui/world_effects.h"

#include "core/scene/asset_pool.h"
#include "core/util/math_helper.h"
#include "engine/base/random.h"
#include "engine/canvas/label.h"
#include "engine/canvas/particles.h"
#include "engine/engine.h"
#include "engine/world/shape.h"
#include "ui/effects_manager.h"

Shown<WorldVisualEffect> WorldEffectInfo::Show(const EffectTarget& target, const UiContext& context) const {
    // With a chance of 0.25 a roll of 0.6 shows nothing; at 1 no roll is made.
    if (chance < 1 && Chance().Float(0, 1) > chance) return {};
    if (Engine::IsAlone() || (showOnlyIfVisible && !target.IsVisible())) return {};
    bool isPart = positionMode == PositionMode::ParentToTarget && target.Object();
    SceneObject& parent = isPart ? *target.Object() : EffectsManager::Instance()->Owner();
    Shown<WorldVisualEffect> shown(*AssetPool::Instance()->GetAsset<WorldVisualEffect>(effect, parent));
    shown->target = target;
    shown->positionMode = positionMode;
    shown->releaseAfter = releaseAfter;
    shown->Play(context);
    return shown;
}

void WorldVisualEffect::Play(const UiContext& context) {
    // Playing an active effect again changes nothing, and its time runs on.
    if (std::exchange(isActive, true)) return;
    for (const Weak<IVisualEffectHandler>& handler : Owner().Below<IVisualEffectHandler>(true))
        handler->OnPlay(context);
    elapsedTime = 0;
    Pose at = target.World();
    at.position += offset;
    if (positionMode == PositionMode::SnapToTarget) at.rotation = Pose{}.rotation;
    if (positionMode == PositionMode::ParentToTarget) Owner().SetPosition(offset);
    else Owner().SetWorld(at);
    Owner().SetActive(true);
}

void WorldVisualEffect::Stop() {
    // Only the first Stop after a Play releases, or the object would go back to the pool twice.
    if (std::exchange(isActive, false)) Release();
}

void WorldVisualEffect::OnLateUpdate(float seconds) {
    if (!isActive) return;
    elapsedTime += seconds;
    if (releaseAfter > 0 && elapsedTime > releaseAfter) return Stop();
    if (positionMode != PositionMode::SnapToTarget) return;
    if (target.IsGone()) return Stop();
    Owner().SetWorld({target.World().position + offset, Owner().World().rotation});
}

void SimpleTextVisualEffectHandler::OnPlay(const UiContext& context) {
    int number = 0;
    if (context.Get(number)) text->text = fmt::format("{}", number);
    else context.Get(text->text);
}

void FacilityUpgradeEffect::OnPlay(const UiContext& context) {
    Bounds bounds;
    context.Get(bounds);
    float area = MathHelper::TwoDimensionFakeVolume(bounds.size);
    stars->box = bounds.size;
    stars->bursts.clear();
    // With minStars 4 and a rate of 1, an area of 9 gives 9 stars and an area of 2 gives 4. The
    // loop variable hides the member, hence `this->`.
    for (float stars : starsPerVolume) this->stars->bursts.push_back(std::max(minStars, ToInt(stars * area)));
}
