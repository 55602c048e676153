/*
 * Puts effects over rooms and people and plays the sounds of building. An indicator is taken from
 * the asset pool under one common parent, given its target, played and handed to the caller, while
 * a recurring task keeps indicators arranged. Bursts are shown on bounds measured from the scene
 * instead. Stopping or fading all indicators works through that common parent.
 */
#include "ui/effects_manager.h"

#include <algorithm>

#include "core/scene/asset_pool.h"
#include "core/state_machines/sequence_ssm.h"
#include "core/util/texts.h"
#include "engine/canvas/canvas.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/sound/sounds.h"
#include "engine/world/box_area.h"
#include "engine/world/renderer.h"
#include "ui/click_triggers.h"

namespace {
// Ignores case, so both "RoomShadow" and "shadow_01" count.
bool IsShadow(const SceneObject& object) { return LowerCase(object.Name()).find("shadow") != std::string::npos; }

std::vector<Bounds> BodiesOf(const SceneObject& object) {
    std::vector<Bounds> bodies;
    for (const Weak<Renderer>& renderer : object.Below<Renderer>(false))
        if (!IsShadow(renderer->Owner())) bodies.push_back(renderer->WorldBounds());
    return bodies;
}
}  // namespace

void EffectsManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    constexpr float unseen = 0.5f;  // seconds: now and then, for whoever only touches them
    // Seen, effects are arranged in the end phase of the loop; unseen, twice a second, and when
    // alone the lost ones are merely stopped.
    auto lookAfter = [] { Engine::IsAlone() ? WorldSpaceEffect::StopLost() : WorldSpaceEffect::ArrangeAll(unseen); };
    untilDestroyed += Engine::IsSeen()
                          ? Loop::On(Phase::End).Subscribe(WorldSpaceEffect::ArrangeAll)  // the camera has moved late
                          : Every(unseen, lookAfter);
}

Shown<WorldSpaceEffect> EffectsManager::Show(const std::string& effect, const EffectTarget& target,
                                             const UiContext& context) {
    Shown<WorldSpaceEffect> shown(
        *AssetPool::Instance()->GetAsset<WorldSpaceEffect>(effect, worldSpaceEffects->Owner()));
    shown->SetTarget(target);
    shown->Play(context);
    return shown;
}

Shown<WorldSpaceEffect> EffectsManager::ShowIfVisible(const std::string& effect, const EffectTarget& target,
                                                      const UiContext& context) {
    // Both checks come before `Show`, so nothing is fetched for an effect that nobody would see.
    return !Engine::IsAlone() && target.IsVisible() ? Show(effect, target, context) : Shown<WorldSpaceEffect>();
}

void EffectsManager::ShowFacilityUpgrade(const SceneObject& tier) {
    Sounds::PlayOnce(upgradeSound);
    for (const Bounds& body : BodiesOf(tier)) facilityUpgrade.Show(body.center, body);
}

void EffectsManager::ShowConstructionEffect(const SceneObject& module, bool isBuilt) {
    Sounds::PlayOnce(isBuilt ? builtSound : siteSound);
    // The click box stands for the whole room, so it wins over bounds put together from renderers.
    if (Weak<BoxArea> box = ClickedBox(module)) {
        Bounds bounds = box->WorldBounds();
        constructionEffect.Show(bounds.center, bounds);
        return;
    }
    std::vector<Bounds> bodies = BodiesOf(module);
    // Without a click box or a body there is no burst, though the sound has been played.
    if (bodies.empty()) return;
    // Seeded with the first body, so that only real bodies shape the result. Bodies from x 0 to 4
    // and 3 to 9 give 0 to 9, centred on 4.5.
    Bounds whole = bodies[0];
    for (const Bounds& body : bodies) whole = whole.With(body);
    constructionEffect.Show(whole.center, whole);
}

void EffectsManager::ReleaseEffects() {
    // The list is collected beforehand, and the check in the loop skips an effect that went away
    // while another was being stopped.
    auto shown = worldSpaceEffects->Owner().Below<WorldSpaceEffect>(false);
    for (auto effect = shown.rbegin(); effect != shown.rend(); ++effect)
        if (*effect) (*effect)->Stop();
}

void EffectsManager::SetIndicatorsAlpha(float alpha) {
    CanvasGroup& group = *worldSpaceEffects->Owner().Get<CanvasGroup>();
    group.alpha = alpha;
    group.blocksPointer = alpha > 0;  // what can't be seen can't be touched
}

void TurnOffEffects::Enter(SequenceSSM& machine) {
    EffectsManager::Instance()->ReleaseEffects();
    machine.StateCompleted(*this);
}
