/*
 * Steps of a lesson that report progress to analytics as they are entered. Each completes itself
 * in the same call, even when there was nothing to send, so the sequence never waits for them.
 */
#include "progression/analytics_steps.h"

#include "engine/base/error.h"
#include "progression/scenario.h"
#include "services/dev_to_dev.h"
#include "services/facebook.h"
#include "services/firebase.h"
#include "services/game_event.h"

void SendTutorialStartedEvent::Enter(SequenceSSM& machine) {
    DevToDevManager::TutorialStarted();
    machine.StateCompleted(*this);
}

void SendTutorialCompletedEvent::Enter(SequenceSSM& machine) {
    FacebookManager::TutorialFinished();
    DevToDevManager::TutorialFinished();
    machine.StateCompleted(*this);
}

void SendGenericTutorialEvent::Enter(SequenceSSM& machine) {
    // Chapter and step have three digits each: 10, 10, 10 gives 10010010. From 1000 on they would
    // spill into the number before them.
    int number = devToDevScenario * 1'000'000 + devToDevChapter * 1'000 + devToDevStep;
    if (number > 0) DevToDevManager::TutorialStep(number);
    machine.StateCompleted(*this);
}

void AuxiliaryTutorialEvent::Enter(SequenceSSM& machine) {
    if (auto lesson = machine.Entity().GetComponent<ScenarioStepsComponent>())
        QelAnalytics::Log(
            GameEvent("auxiliary_tutorial", {{"name", std::string(NameOf(lesson->info.type))}, {"step", step}}));
    else
        FirebaseManager::HandleException(
            std::make_exception_ptr(Error("Туториал: нет ScenarioStepsComponent на {}", machine.Entity().ToString())));
    machine.StateCompleted(*this);
}
