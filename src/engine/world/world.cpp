/*
 * Keeps the painter of the scene and decides whether there is a picture at all. Prepare settles
 * `inSight` and makes the painter, and Draw relies on both, so Prepare comes first.
 */
#include "engine/world/world.h"

#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "engine/world/model.h"
#include "engine/world/painter.h"

namespace {
std::optional<Painter> painter;
bool inSight = false, covered = false;
Subscription ending;
}  // namespace

void World::Start() {
    covered = false;
    ending = Loop::OnEnd().Subscribe([] {  // while there is still a window
        painter.reset();
        Model::ForgetAll();
    });
}

void World::SetCovered(bool to) { covered = to; }

bool World::Prepare() {
    Camera* camera = Camera::Newest();
    glm::ivec2 window = Window::Size();
    bool wasInSight = std::exchange(inSight, camera && !covered && window.x > 0 && window.y > 0);
    // Losing sight is a change just once: the first call returns true, so that Draw can clear the
    // window, and later ones false.
    if (!inSight) return wasInSight;
    if (!painter || !painter->ContextLives()) painter.emplace();
    // The painter stands first in the `||`, so it prepares even when coming into sight already
    // makes the answer true.
    return painter->Prepare(*camera, window) || !wasInSight;
}

void World::Draw() {
    if (inSight) painter->Draw();
    else Gpu::ClearWindow(Window::Size());
}

void World::RegisterTypes() {
    Register<Shapes>();
    Register<Renderer>();
    Register<Material>();
    Register<Camera>();
}
