#include "ui/world_space_effect.h"

#include "app/assets/asset_pool.h"
#include "engine/canvas/rect.h"
#include "engine/world/camera.h"

void VisualEffect::Release() {
    turn++;
    AssetPool::Instance()->Release(Owner());
}

bool EffectTarget::IsVisible() const {
    const Camera* camera = Camera::Newest();
    if (!camera) return false;
    vec3 at = camera->ToViewport(World().position);
    return at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1;
}

void WorldSpaceEffect::Play(const UiContext& context) {
    isActive = true;
    OnPlay(context);
    if (!isActive) return;  // had nothing to show
    Place();
    Owner().SetActive(true);
}

void WorldSpaceEffect::Stop() {
    if (!std::exchange(isActive, false)) return;
    OnStop();
    Release();
}

void WorldSpaceEffect::OnLateUpdate(float) {
    if (!isActive) return;
    if (target.IsGone()) return Stop();
    Place();
}

void WorldSpaceEffect::Place() {
    const Camera* camera = Camera::Newest();
    if (!camera) return;
    Rect& rect = *Rect::Of(Owner());
    rect.anchorMin = rect.anchorMax = vec2(camera->ToViewport(target.World().position + offset));
    rect.position = vec2(0);
    Owner().SetScale(vec3(std::min(referenceOrthographicSize / camera->size, maxScale)));
}
