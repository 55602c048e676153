#include "engine/engine.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/controls/controls.h"
#include "engine/flow/loop.h"
#include "engine/input/pointer_input.h"
#include "engine/sound/sounds.h"
#include "engine/system/window.h"
#include "engine/tween/tween.h"
#include "engine/world/camera.h"
#include "engine/world/click_area.h"
#include "engine/world/motion.h"
#include "engine/world/world.h"

namespace {
Subscription showing;
double shownAt = -1;  // by `Loop::RealTime`
bool onRequest = false, alone = false;

bool IsOfWorld(const Weak<SceneObject>& graphic) {
    Weak<Raycaster> raycaster = graphic ? graphic->Above<Raycaster>() : nullptr;
    return raycaster && raycaster->ofWorld;
}

Weak<SceneObject> PickInInterface(vec2 pixel) {
    Weak<SceneObject> hit = Canvas::Pick(pixel);
    return IsOfWorld(hit) ? nullptr : hit;
}

Weak<SceneObject> PickInWorld(vec2 pixel) {
    if (Weak<SceneObject> sign = Canvas::Pick(pixel); IsOfWorld(sign)) return sign;
    const Camera* camera = Camera::Newest();
    return camera ? ClickArea::Under(camera->PixelRay(pixel)) : nullptr;
}

// Below a cover something loads, which goes on the sooner the less is drawn.
bool IsTooEarly() {
    constexpr double pause = 1.0 / 30;
    return Interface::IsCovered() && Loop::RealTime() - shownAt < pause;
}

// The last frame stays until a new one would look different, or be seen.
void Show() {
    if ((onRequest || !Loop::Focused() || IsTooEarly()) && !Window::WantsFrame()) return;  // or minimised
    bool world = World::Prepare(), interface = Interface::Prepare();
    if (!world && !interface && !Window::WantsFrame()) return;
    World::Draw();
    Interface::Draw();
    Window::Present();
    shownAt = Loop::RealTime();
}
}  // namespace

void Engine::RegisterTypes() {
    Sounds::RegisterTypes();
    World::RegisterTypes();
    Motion::RegisterTypes();
    Interface::RegisterTypes();
    Controls::RegisterTypes();
}

bool Engine::IsSeen() { return Motion::IsSeen(); }

void Engine::LeaveAlone() {
    alone = true;
    Interface::Stop();
}

bool Engine::IsAlone() { return alone; }

void Engine::DrawOnRequest(bool on) { onRequest = on; }

// Within a phase the parts run in this order.
void Engine::Start(bool isSeen) {
    shownAt = -1;
    Window::Start();
    PointerInput::ListenToWindow();
    onRequest = alone = false;
    StartTweens();  // their first steps come before the layout
    Motion::Start(isSeen);
    World::Start();
    Interface::Start();
    PointerInput::Start({PickInInterface, PickInWorld, Window::Size});
    if (isSeen) showing = Loop::On(Phase::Draw).Subscribe(Show);
}
