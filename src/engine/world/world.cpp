#include "engine/world/world.h"

#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "engine/world/model.h"
#include "engine/world/painter.h"

namespace {
std::optional<Painter> painter;
Subscription drawing, ending;
}  // namespace

void World::Start() {
    drawing = Loop::On(Phase::Draw).Subscribe([] { Draw(); });
    ending = Loop::OnEnd().Subscribe([] {  // while there is still a window
        painter.reset();
        Model::ForgetAll();
    });
}

void World::Draw() {
    Camera* camera = Camera::Newest();
    glm::ivec2 window = Window::Size();
    if (!camera || window.x < 1 || window.y < 1) return;
    if (!painter || !painter->ContextLives()) painter.emplace();
    painter->Draw(*camera, window);
}

void World::RegisterTypes() {
    Register<Shapes>();
    Register<Renderer>();
    Register<Material>();
    Register<Camera>();
}
