/*
 * Sends a pooled body round a closed loop of waypoints with an endless sequence of tweens, and
 * turns it the way it goes. The first Play builds the loop, a later one resumes it after a
 * disable, and Stop gives the body back to the pool.
 */
#include "ui/waypoints_effect.h"

#include "core/scene/asset_pool.h"

void MoveByWaypointsEffect::Play(const UiContext&) {
    if (round) {
        round->Play();
        return;
    }
    if (waypoints.size() < 2 || !AssetPool::Instance()) return;
    auto placeOf = [this](const Weak<SceneObject>& point) {
        // Points are read once, in the owner's space, since the body hangs below the owner.
        return vec3(glm::inverse(Owner().WorldMatrix()) * vec4(point->World().position, 1));
    };
    body = AssetPool::Instance()->GetAsset(effect, Owner());
    body->SetWorld(waypoints.front()->World());
    body->SetActive(true);
    round = Make<Sequence>(*this);
    vec3 from = last = placeOf(waypoints.front());
    // The last round closes the loop: three points give legs to 1, 2 and 0.
    for (size_t i = 1; i <= waypoints.size(); i++) {
        vec3 to = placeOf(waypoints[i % waypoints.size()]);
        round->Append(TweenPosition(*body, to, glm::distance(from, to) / speed)->SetEase(Ease::Linear));
        from = to;
    }
    round->SetLoops(-1)->Play();
}

void MoveByWaypointsEffect::Stop() {
    if (!round) return;
    std::exchange(round, nullptr)->Pause();  // others may move the body from now on
    if (Weak<SceneObject> last = std::exchange(body, nullptr)) AssetPool::Instance()->Release(*last);
}

void MoveByWaypointsEffect::OnDisable() {
    if (round) round->Pause();
}

void MoveByWaypointsEffect::OnUpdate(float) {
    if (!round || !body) return;
    constexpr float toTurn = 2;  // units
    Pose at = body->Local();
    vec3 way = at.position - std::exchange(last, at.position);
    float length = glm::length(way);
    if (length <= 0) return;
    quat ahead(vec3(0, std::atan2(way.x, way.z), 0));
    // The turn depends on distance, not time: 2 units cover about 63% of it.
    at.rotation = glm::slerp(at.rotation, ahead, 1 - std::exp(-length / toTurn));
    body->SetLocal(at);
}
