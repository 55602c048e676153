/*
 * Shows effects on the interface, on demand or by click. An `EffectClickHandler` subscribes in
 * `OnStart` and passes clicks that aren't too close together to `UiEffectInfo::Show`, which
 * fetches the effect from the pool and plays it.
 */
#include "ui/interface_effects.h"

#include "core/scene/asset_pool.h"
#include "engine/flow/loop.h"
#include "engine/tween/tween.h"
#include "ui/clickable.h"
#include "ui/ui_manager.h"

void UiEffectInfo::Show(const UiContext& context) const {
    if (effect.empty()) return;
    Weak<VisualEffect> shown = AssetPool::Instance()->GetAsset<VisualEffect>(effect, *root);
    // Fetched under `root` first to get its place there, which `Keep::World` preserves under the
    // new parent.
    if (reparentAfterInstantiation) shown->Owner().SetParent(&*UiManager::Instance()->expandedSafe, Keep::World);
    shown->Play(context);
}

void Bounce(SceneObject& what) {
    // Tweens still running on the object would pull at the same scale.
    PauseTweensOf(what);
    Ref<Sequence> steps = Make<Sequence>(what);
    steps->Append(TweenScale(what, vec3(1.25f), 0.08f));
    steps->Append(TweenScale(what, vec3(1), 0.3f)->SetEase(Ease::OutBack, 3));
    steps->Play();
}

void SimpleParticlesEffect::Play(const UiContext&) {
    Owner().SetActive(true);
    if (duration >= 0) end = After(duration, [this] { Stop(); });
}

void EffectClickHandler::OnStart() {
    SceneObject& source = clickableSource ? *clickableSource : Owner();
    if (Observable<>* clicks = ClicksOf(source)) untilDestroyed += clicks->Subscribe([this] { OnClick(); });
}

void EffectClickHandler::OnClick() {
    if (isBlocked || Loop::RealTime() - lastClick <= minRepeatInterval) return;
    // Set by shown effects alone: with 0.4 seconds, clicks at 0, 0.3 and 0.5 play the first and
    // the third.
    lastClick = Loop::RealTime();
    effect.Show();
}
