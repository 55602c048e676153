/*
 * Turns points between the window, the 0..1 square of the viewport and the world, without
 * perspective. Cameras enter a shared list as they awake and leave it when destroyed, so switching
 * one off only makes `Newest` pass it over. `ViewportRay`, `ToViewport` and `View` rest on the
 * same size and window shape and must change together, or clicks would miss what is drawn.
 */
#include "engine/world/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/system/window.h"

namespace {
std::vector<Weak<Camera>> cameras;  // oldest first

// At least 1 by 1, so that no window shape divides by zero.
vec2 WindowSize() { return glm::max(vec2(Window::Size()), vec2(1)); }
}  // namespace

void Camera::OnAwake() { cameras.emplace_back(this); }
void Camera::OnDestroy() { std::erase(cameras, Weak<Camera>(this)); }

Camera* Camera::Newest() {
    for (size_t i = cameras.size(); i-- > 0;)
        if (cameras[i]->Running()) return cameras[i].Get();
    return nullptr;
}

Ray Camera::PixelRay(vec2 pixel) const { return ViewportRay(pixel / WindowSize()); }

Ray Camera::ViewportRay(vec2 point) const {
    Pose pose = Owner().World();
    // With a size of 30 and a window of 1600 by 800, the right edge lies at x = 60.
    vec2 from = (point * 2.f - 1.f) * size * vec2(WindowSize().x / WindowSize().y, 1);
    return {pose.position + pose.rotation * vec3(from, nearPlane), pose.rotation * vec3(0, 0, 1)};
}

vec3 Camera::ToViewport(vec3 world) const {
    Pose pose = Owner().World();
    vec3 seen = glm::inverse(pose.rotation) * (world - pose.position);
    // Undoes the steps of `ViewportRay`; z counts from the object, not from the near plane.
    return {vec2(seen) / size * vec2(WindowSize().y / WindowSize().x, 1) * 0.5f + 0.5f, seen.z};
}

vec3 Camera::Seen() const { return ViewportRay(vec2(0.5f)).OnGround(); }

// Its rotation isn't written, or it would change by a hair below another object, and all of the picture be drawn anew.
void Camera::LookAt(vec3 ground) {
    // Midway between the planes: 500 units back for 0 and 1000.
    float distance = (nearPlane + farPlane) / 2;
    vec3 place = vec3(ground.x, 0, ground.z) - Owner().World().rotation * vec3(0, 0, distance);
    Weak<SceneObject> parent = Owner().Parent();
    Owner().SetPosition(parent ? vec3(glm::inverse(parent->WorldMatrix()) * vec4(place, 1)) : place);
}

Box Camera::PixelRect() const { return {0, 0, WindowSize().x, WindowSize().y}; }

mat4 Camera::View() const {
    Pose pose = Owner().World();
    float width = size * WindowSize().x / WindowSize().y;
    // `translate` multiplies from the right: points are moved first, then turned.
    return glm::orthoLH_NO(-width, width, -size, size, nearPlane, farPlane) *
           glm::translate(glm::mat4_cast(glm::inverse(pose.rotation)), -pose.position);
}
