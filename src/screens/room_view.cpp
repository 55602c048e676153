#include "screens/room_view.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/world/click_area.h"
#include "modules/module_controller.h"
#include "modules/modules_extensions.h"
#include "ui/click_triggers.h"
#include "ui/skin_switcher.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"

static int openRooms = 0;
static float highestSeen = 0;  // sheet since the player came in

void RoomView::Show(const ModuleController& module) {
    if (!std::exchange(isOpen, true)) {
        openRooms++;
        WatchGround();
    }
    skins->ActivateSkin(ModulesExtensions::SkinIndex(module.ModuleType()));
    framed.reset();
    room.reset();
    framesToSettle = 3;
    Weak<SceneObject> object = module.WorldObject();
    if (!object) return;
    Weak<BoxArea> box = ClickedBox(*object);
    if (!box) return;
    Bounds ground = box->WorldBounds();  // flat in a ward, whose cells lie on it
    vec3 high = ground.High();
    high.y = std::max(high.y, ground.Low().y + 3);
    room = Bounds::Between(ground.Low(), high).Grown(0.8f);
}

// It lies below everything else that can be touched.
void RoomView::WatchGround() {
    ground = SceneObject::New("Ground");
    Weak<ClickArea> area = ground->Add<ClickArea>();
    area->center = {0, -1, 0};
    area->size = {9999, 1, 9999};
    auto taps = ground->Add<ObservablePointerClickWithinThresholdTrigger>();
    untilDisabled += taps->OnClick().Subscribe([this] { Owner().Get<UIElement>()->Hide(); });
}

void RoomView::Show(const Bounds& piece) {
    if (framed) CameraController::Visit(CameraController::Revealing(piece, *framed));
}

// Another room may be on its way to the screen; then the view goes there.
void RoomView::End() {
    if (!std::exchange(isOpen, false)) return;
    room.reset();
    if (ground) Destroy(*ground);
    openRooms--;
    if (openRooms > 0 || !UiManager::Instance()) return;
    static Subscription leaving;
    leaving = UiManager::Instance()->OnNotPreparing().Subscribe([] {
        if (openRooms > 0) return;
        highestSeen = 0;
        CameraController::EndVisit();
    });
}

// The sheet is as high as what it holds, which is known a frame after it was filled.
void RoomView::OnLateUpdate(float) {
    if (!room) return;
    bool isNew = framesToSettle > 0;
    if (isNew) framesToSettle--;
    Box free = FreePart();
    if (framed == free) return;
    CameraController::Visit(isNew ? CameraController::Framing(*room, free) : CameraController::Revealing(*room, free));
    framed = free;
    KeepSteps();
}

// Who goes through the rooms taps the same place again and again; below it lies the ground, which would close the room.
void RoomView::KeepSteps() {
    if (!steps) return;
    constexpr float key = 168;  // with its margins
    vec2 size = sheet->Size();
    bool fitBeside = Canvas::WindowSize().x / Canvas::PixelsPerUnit() >= size.x + 2 * key;
    highestSeen = std::max({highestSeen, size.y, highestSheet});
    steps->sizeDelta.x = fitBeside ? 2 * key : 0;
    steps->position.y = (fitBeside ? highestSheet / 2 : highestSeen) - size.y;
}

Box RoomView::FreePart() const {
    constexpr float margin = 24;
    vec2 window = Canvas::WindowSize() / Canvas::PixelsPerUnit();
    vec2 low(margin, sheet->Size().y + margin), high = window - margin;
    if (header) {  // a wide window has room beside it
        vec2 taken = header->position + vec2(header->Size().x, -header->Size().y);
        if (window.x - 2 * taken.x > header->Size().x) low.x = taken.x + margin, high.x = window.x - low.x;
        else high.y = window.y + taken.y - margin;
    }
    return {low.x / window.x, low.y / window.y, (high.x - low.x) / window.x, (high.y - low.y) / window.y};
}
