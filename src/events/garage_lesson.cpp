/*
 * Gives a scenario its hold on a garage from the first repair on. The trigger waits for one
 * RepairMessage and leaves that garage's scene object on the lesson's entity, where the steps
 * about the car look it up through GarageOf(). Without that reference the forced repair fails,
 * while the wait for the departed car simply completes. The last two states deal with orderlies
 * and outbreaks and need no garage.
 */
#include "events/garage_lesson.h"

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/ecs/entity_references.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "events/garage.h"
#include "modules/module_indicators.h"
#include "progression/tutorial_objects.h"
#include "ui/input_object.h"
#include "ui/player_hands.h"
#include "world/center_controller.h"

void GarageRepairTrigger::Enable(Entity& activator) {
    auto onRepair = [this, lesson = Weak(activator)](const RepairMessage& message) {
        SceneObject& garage = *message.garage->WorldObject();
        for (const Weak<ClickInputObject>& one : garage.Below<ClickInputObject>(true)) one->SetEnabled(true);
        for (const Weak<TutorialObject>& one : garage.Below<TutorialObject>(true)) one->SetEnabled(true);
        AddObjectRef(*lesson, garage, RefContext::Garage);
        waiting += EveryFrames(1, [this] {  // whoever buys something may finish
            if (!PlayerHands::Instance()->AreFree()) return;
            // Ends the frame check first, so the trigger fires once.
            waiting.Clear();
            InvokeOnTrigger();
        });
    };
    waiting += Game::MessageBroker.Receive<RepairMessage>().Take(1).Subscribe(onRepair);
}

// Null when nothing was left under that context or the room is gone, so callers must check.
static Ref<GarageController> GarageOf(SequenceSSM& lesson) {
    Weak<SceneObject> room = GetObjectRef<SceneObject>(lesson.Entity(), RefContext::Garage);
    return room ? As<GarageController>(ModuleAbove(*room)) : nullptr;
}

void ForceRepairStep::Enter(SequenceSSM& machine) {
    Ref<GarageController> garage = GarageOf(machine);
    if (!garage) return machine.StateFailed(*this);
    garage->ForceRepair();
    machine.StateCompleted(*this);
}

void OnceCarHasLeftStep::Enter(SequenceSSM& machine) {
    Ref<GarageController> garage = GarageOf(machine);
    if (!garage || garage->IsInTheRoom()) machine.StateCompleted(*this);
    else machine.ReplaceState(FreshSteps(steps));
}

void EnsureOrderlyReadyForRaid::PerformState() {
    auto guild = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    if (guild->IsAnyoneReadyForRaid()) return Complete();
    // The guild is a parameter and not a capture: parameters live in the coroutine's frame,
    // whereas captures would die with this temporary lambda.
    Await([](Ref<OrderliesGuild> guild) -> Task<> { co_await guild->Hire(true); }(guild));
}

void EnsureNoOutbreakActiveOrWaitForOutbreakFinish::PerformState() {
    // A center without this mechanic counts as one without an outbreak.
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    if (!outbreaks) return Complete();
    work += outbreaks->OutbreakActive().Subscribe([this](bool isActive) {
        if (!isActive) Complete();
    });
}
