/*
 * Takes one lesson from waiting to its end. Scenario arms copies of the authored triggers, and
 * once each has fired it is Triggered and waits for Tutorial to call Activate, which plays copies
 * of the steps in a SequenceSSM. How that machine ends decides between Finish and Canceled. The
 * status is published for Tutorial at each change, and the callbacks check it before they act.
 */
#include "progression/scenario.h"

#include "app/cycle/stand_in_player.h"
#include "app/game.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/library/services_registry.h"
#include "economy/ads_controller.h"
#include "engine/content/shared_part.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "progression/tutorial_objects.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"

SequenceSSM::States FreshSteps(const std::vector<Ref<ScenarioStep>>& authored) {
    SequenceSSM::States fresh;
    for (const Ref<ScenarioStep>& step : authored) fresh.push_back(CopyPart(*step));
    return fresh;
}

// ---- triggers

void ScenarioTrigger::Enter(SequenceSSM& machine) {
    if (machine.InterruptionMode() != InterruptionMode::NotInterrupted) return machine.StateFailed(*this);
    // Remembered before Enable, because a trigger may fire at once and InvokeOnTrigger then has to
    // find the machine.
    stackStateMachine = machine;
    Enable(machine.Entity());
}

void ScenarioTrigger::Interrupt(SequenceSSM& machine, InterruptionMode) {
    Cancel();
    stackStateMachine = nullptr;
    machine.StateFailed(*this);
}

void ScenarioTrigger::InvokeOnTrigger() {
    Ref<ScenarioTrigger> alive(this);
    // The exchange empties the pointer, so a second firing can't complete the step again. A
    // trigger armed by Scenario has no machine and only publishes.
    if (Weak<SequenceSSM> machine = std::exchange(stackStateMachine, nullptr)) {
        Cancel();  // a step fires once
        machine->StateCompleted(*this);
    }
    onTrigger.Publish();
}

// ---- lessons

void ScenarioStepsComponent::OnRead() const {
    if (triggers.empty()) throw Error("a lesson without triggers never begins. `InstantTrigger` begins it at once");
    for (const Ref<ScenarioStep>& step : steps)
        if (auto trigger = As<ScenarioTrigger>(step); trigger && trigger->WantsNoLesson())
            throw Error(
                "among the steps of a lesson, {} waits for ever: it wants no lesson running. Put it among the triggers",
                TypeName(typeid(*trigger)));
}

void Scenario::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    scenarioSteps = to->GetComponent<ScenarioStepsComponent>();
    if (!scenarioSteps) throw Error("{} is no lesson: its blueprint needs a ScenarioStepsComponent.", to->ToString());
    scenarioStatusComponent = to->GetOrAddComponent<ScenarioStatusComponent>();
}

void Scenario::SetStatus(ScenarioStatus to) {
    if (Status() == to) return;
    scenarioStatusComponent->status = to;
    PublishChanged(scenarioStatusComponent, Entity());
}

void Scenario::Enable() {
    bool isKnown = scenarioSteps->info.oneShot && Tutorial::Instance->IsCompleted(TutorialType());
    // Finish is passed over, so a lesson already recorded is not reported as completed again;
    // Disable then destroys its entity.
    if (isKnown) SetStatus(ScenarioStatus::Finished);  // without having been played
    if (InStatus(ScenarioStatus::Finished)) return Disable();
    DropTriggers();
    SetStatus(ScenarioStatus::WaitForTrigger);
    for (const Ref<ScenarioTrigger>& authored : scenarioSteps->triggers) {
        scenarioTriggers.push_back(CopyPart(*authored));
        triggerSubs += scenarioTriggers.back()->OnTrigger().Take(1).Subscribe([this] { OnTrigger(); });
    }
    // Armed only after all subscriptions exist, since a trigger may fire inside Enable. The loop
    // needs a copy because the last firing empties scenarioTriggers through DropTriggers; the
    // status check stops it if the lesson was cancelled meanwhile.
    for (const Ref<ScenarioTrigger>& trigger : std::vector(scenarioTriggers))
        if (InStatus(ScenarioStatus::WaitForTrigger)) trigger->Enable(Entity());
}

void Scenario::OnTrigger() {
    // Take(1) lets each trigger count once. Of three triggers, the first two bring the count to 1
    // and 2 and return here; at the third, 3 < 3 is false and the lesson goes on.
    if (!InStatus(ScenarioStatus::WaitForTrigger) || ++triggered < scenarioSteps->triggers.size()) return;
    DropTriggers();
    SetStatus(ScenarioStatus::Triggered);
}

void Scenario::DropTriggers() {
    triggered = 0;
    triggerSubs.Clear();
    for (const Ref<ScenarioTrigger>& trigger : std::exchange(scenarioTriggers, {})) trigger->Cancel();
}

void Scenario::Activate() {
    if (!InStatus(ScenarioStatus::Triggered)) return;
    if (Utilities::ServicesRegistry::Get<IStandInPlayer>()) return Finish();  // it needs no lessons
    // Set before Start, because the steps may end at once and OnStatesFinished ignores an end in
    // any other status.
    SetStatus(ScenarioStatus::InProgress);
    stateMachine =
        SequenceSSM::Create(FreshSteps(scenarioSteps->steps),
                            {this, [this](SequenceSSM& machine) { OnStatesFinished(machine); }}, Ref(Entity()));
    Ref(stateMachine)->Start();
}

void Scenario::OnStatesFinished(const SequenceSSM& machine) {
    // Cancel sets Canceled before it stops the machine, so the end that it causes is ignored here.
    if (!InStatus(ScenarioStatus::InProgress)) return;
    if (auto input = InputController::Instance()) input->SwitchToRegular();
    TutorialManager::DisableAll();  // what its author has forgotten
    if (machine.IsCompleted()) return Finish();
    PutBack();
    SetStatus(ScenarioStatus::Canceled);
}

// What its last steps would have. Touches are the game's own matter while a center goes.
void Scenario::PutBack() {
    Tutorial::TutorialMode = false;
    TutorialManager::DisableAll();
    CameraController::StopFocusEveryFrame();
    if (Game::AdsController) Game::AdsController->SetFreeClaims(false);
    if (UiManager::Instance()) UiManager::Instance()->HideUiElement(UiElementType::Tutorial);
}

// The status goes first: for a finished lesson the Cancel inside Disable returns at once, and only
// then does Disable destroy the entity. The Ref keeps this object alive through that.
void Scenario::Finish() {
    Ref<Scenario> alive(this);
    SetStatus(ScenarioStatus::Finished);
    Tutorial::Instance->OnCompleted(scenarioSteps->info);
    Disable();
}

void Scenario::Cancel() {
    if (InStatus(ScenarioStatus::Finished | ScenarioStatus::Canceled)) return;
    DropTriggers();
    SetStatus(ScenarioStatus::Canceled);
    // Without a machine no step has run, so there is nothing to put back.
    if (!stateMachine) return;
    std::exchange(stateMachine, {})->Cancel();
    PutBack();
}

void Scenario::Disable() {
    Ref<Scenario> alive(this);
    Cancel();
    MainController::Disable();
    if (InStatus(ScenarioStatus::Finished)) EntityDisableUtility::DestroyEntity(Entity());
}

// ---- steps

void UnlessCompletedStep::Enter(SequenceSSM& machine) {
    if (TutorialHelper::IsTutorialCompleted(type)) machine.StateCompleted(*this);
    else machine.ReplaceState(FreshSteps(steps));
}
