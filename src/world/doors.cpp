/*
 * A count of the bodies in the doorway drives a single tween per door: it is assembled from the
 * subclass's movements at the first opening, then played forwards to open and backwards to close.
 * Separate triggers tell a body whether it is outdoors, and its renderers then swap between the
 * indoor material and the outdoor copy kept by the center's day and night controller.
 */
#include "world/doors.h"

#include "app/game.h"
#include "engine/world/renderer.h"
#include "engine/world/trigger_volume.h"
#include "world/center_controller.h"
#include "world/day_night.h"

namespace {
constexpr float staysOpen = 0.5f;  // seconds
}

void Door::OnEnable() {
    agentsInDoorway = 0;
    Weak<TriggerVolume> doorway = Owner().Get<TriggerVolume>();
    untilDisabled += doorway->OnEnter().Subscribe([this] {
        // With two bodies inside, the first exit leaves the count at 1 and the door open; only the
        // step to 0 closes it.
        if (agentsInDoorway++ == 0) Open();
    });
    untilDisabled += doorway->OnExit().Subscribe([this] {
        if (--agentsInDoorway == 0) Close();
    });
}

void Door::Open() {
    // Movements() is asked once, while the leaf still stands closed, because a sliding door reads
    // its closed position there.
    if (!openTween) {
        openTween = Make<Sequence>(*this);
        for (const Ref<Tween>& movement : Movements()) openTween->Insert(0, movement->SetEase(openEase));
        // Played backwards, this pause comes first, so the leaf waits before it closes.
        openTween->Wait(staysOpen);
    }
    openTween->Play();
}

void Door::Close() {
    if (openTween) openTween->PlayBackwards();
}

Ref<Tween> Door::TurnLeaf(SceneObject& leaf, float degrees) const {
    return TweenTo<quat>(
        leaf, [&leaf] { return leaf.Rotation(); }, [&leaf](quat turn) { leaf.SetRotation(turn); },
        Turn({0, degrees, 0}), transitionTime);
}

std::vector<Ref<Tween>> SlidingDoor::Movements() {
    vec3 opened = doorObject->Local().position;
    (yAxis ? opened.y : opened.x) = openedPosition;
    return {TweenPosition(*doorObject, opened, transitionTime)};
}

void BaseOutdoorsHandler::SetOutdoors(bool to) {
    if (std::exchange(outdoors, to) != to) Dress();
}

void BaseOutdoorsHandler::Dress() {
    if (!Game::CurrentCenter) return;
    auto day = Game::CurrentCenter->WorldObject()->Get<DayNightMaterialsController>();
    std::vector<Weak<Renderer>> parts = Owner().Below<Renderer>(true);
    Ref<Material> indoors = parts.empty() ? nullptr : day->IndoorsMaterial(parts.front()->material);
    if (!indoors) return;
    // Both cases start from the indoor material, so a second dressing never copies a copy.
    Ref<Material> worn = outdoors ? day->OutdoorsMaterial(indoors) : indoors;
    for (const Weak<Renderer>& part : parts)  // lamps are of another material: they shine at night, too
        if (day->IndoorsMaterial(part->material) == indoors) part->material = worn;
}

void OutdoorsTrigger::OnEnable() {
    untilDisabled += Owner().Get<TriggerVolume>()->OnEnter().Subscribe([this](const Weak<TriggerBody>& body) {
        if (Weak<BaseOutdoorsHandler> look = body->Owner().Get<BaseOutdoorsHandler>()) look->SetOutdoors(outdoors);
    });
}
