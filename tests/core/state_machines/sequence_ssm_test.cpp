/*
 * Runs sequences of steps and records in `story` what happened and how each one ended. Steps may
 * finish within Enter, later by a timer, or as a coroutine, and they may push further steps or
 * hold groups of them. The tests check the order of steps, the single call of the callback,
 * interruption, exceptions, and how long the owner of a sequence lives. Time passes only through
 * RunSeconds, so whatever stands in `story` before it happened at once.
 */
#include "core/state_machines/states.h"

#include "core/core_test.h"
#include "core/ecs/core_components.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_streams.h"
#include "engine/flow/task.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SequenceTest : public CoreTest {
protected:
    Ref<IStackState> Say(std::string text) {
        return Make<ActionState>([this, text] { story.push_back(text); });
    }
    // Tells how the sequence ended.
    SequenceSSM::Callback Tell() {
        return {general.Get(), [this](SequenceSSM& machine) {
                    story.push_back(machine.IsCompleted() ? "completed"
                                    : machine.Error()     ? "failed: " + machine.Error()->message
                                                          : "failed");
                }};
    }
    std::vector<std::string> story;
};

// Takes a second, by a timer or as a coroutine.
class Wait : public InterruptibleState {
public:
    explicit Wait(std::vector<std::string>& story, std::string trouble = "") : story(story), trouble(trouble) {}

protected:
    void PerformState() override {
        // Writes the word before Complete, because Complete may run the following steps at once
        // and they would get into `story` first.
        work += After(1, [this] { story.push_back("waited"), Complete(); });
    }
    std::vector<std::string>& story;
    std::string trouble;
};

class AwaitWait : public Wait {
    using Wait::Wait;
    void PerformState() override { Await(Pass()); }
    Task<> Pass() {
        // Waits on the token of the state, so an interruption can end the delay. The coroutine
        // does not call Complete itself: returning from it ends the step, throwing fails it.
        co_await Delay(1, cancel.Token());
        if (!trouble.empty()) throw Error("{}", trouble);
        story.push_back("waited");
    }
};

// Runs `step` as often as told, then completes.
class Repeat : public IStackState {
public:
    Repeat(int times, Ref<IStackState> step) : times(times), step(step) {}
    void Enter(SequenceSSM& machine) override {
        // Entered again each time the pushed step is done. With 2 it pushes at 2 and at 1 and
        // completes at 0. The count is used up afterwards, so the same object does not repeat a
        // second time.
        if (times-- > 0) machine.PushState(step);
        else machine.StateCompleted(*this);
    }

private:
    int times;
    Ref<IStackState> step;
};

TEST_F(SequenceTest, StepsRunInOrderAndTheCallbackOnce) {
    Ref<SequenceSSM> machine = SequenceSSM::CreateAndRun(
        {Say("a"), Make<Repeat>(2, Say("again")), Make<CompositeState>(SequenceSSM::States{Say("b"), Say("c")}),
         Make<FuncState>([this] { return Make<Wait>(story); }), Say("d")},
        Tell());
    // Everything up to the first wait has already run inside CreateAndRun.
    EXPECT_THAT(story, ElementsAre("a", "again", "again", "b", "c"));
    RunSeconds(1.5);
    EXPECT_THAT(story, ElementsAre("a", "again", "again", "b", "c", "waited", "d", "completed"));
    // Cancelling a finished sequence must not call the callback again, so `story` keeps its eight
    // entries.
    machine->Cancel();
    EXPECT_EQ(story.size(), 8u);
}

TEST_F(SequenceTest, WithoutStepsItCompletesAtOnce) {
    EXPECT_FALSE(SequenceSSM::CreateAndRun({}, Tell())->IsStarted());
    auto never = SequenceSSM::Create({Say("never")}, Tell());
    // Cancelled before its start, the sequence ends as completed. The Start that follows must not
    // run the step.
    never->Cancel();
    never->Start();
    EXPECT_THAT(story, ElementsAre("completed", "completed"));
}

TEST_F(SequenceTest, CompletingAtOnceDoesNotRecurse) {
    int steps = 0;
    // Each step completes while it is still being entered. If that led straight into the next
    // Enter, 100,000 steps would pile up on the stack, so the machine has to go through them in a
    // loop.
    SequenceSSM::CreateAndRun({Make<Repeat>(100'000, Make<ActionState>([&] { steps++; }))}, Tell());
    EXPECT_EQ(steps, 100'000);
    EXPECT_THAT(story, ElementsAre("completed"));
}

TEST_F(SequenceTest, InterruptedItRunsToItsEndWithoutWaiting) {
    // After half a second the first wait is active. Complete ends each waiting step at once but
    // still runs the others, hence "b" and "c" without any "waited". Cancel stops at the active
    // step and leaves out the rest.
    struct {
        InterruptionMode mode;
        std::vector<std::string> story;
    } cases[] = {{InterruptionMode::Complete, {"a", "b", "c", "completed"}},
                 {InterruptionMode::Cancel, {"a", "failed"}}};
    for (const auto& [mode, expected] : cases) {
        for (bool coroutine : {false, true}) {
            story.clear();
            Ref<IStackState> first = coroutine ? Make<AwaitWait>(story) : Make<Wait>(story);
            Ref<IStackState> together = Make<WhenAllState>(SequenceSSM::States{Make<Wait>(story), Say("c")});
            auto machine = SequenceSSM::CreateAndRun(
                {Say("a"), first, Say("b"), Make<AwaitWait>(story), Make<Wait>(story), together}, Tell());
            RunSeconds(0.5);
            machine->Interrupt(mode);
            EXPECT_TRUE(machine->IsFinished());
            // Long enough for timers and coroutines left running to show up in `story`.
            RunSeconds(2);
            EXPECT_EQ(story, expected);
        }
    }
}

TEST_F(SequenceTest, AStepMayInterruptItsOwnSequence) {
    // Created empty first, since the step that cancels needs the machine it is going to run in.
    Ref<SequenceSSM> machine = SequenceSSM::Create({}, Tell());
    // The cancelling step ends normally and "a" still runs. The cancellation takes hold at the
    // wait, the first step that can be interrupted, and "never" is not reached.
    machine->PushStates({Make<ActionState>([&] { machine->Cancel(); }), Say("a"), Make<Wait>(story), Say("never")});
    machine->Start();
    EXPECT_THAT(story, ElementsAre("a", "failed"));
}

TEST_F(SequenceTest, WhatAStepThrowsFailsIt) {
    // One step throws while it is being entered, the other a second later inside its coroutine.
    // Both must end the sequence in the same way and log the error once.
    for (Ref<IStackState> step : {Ref<IStackState>(Make<ActionState>([] { throw Error("no bed"); })),
                                  Ref<IStackState>(Make<AwaitWait>(story, "no bed"))}) {
        story.clear();
        SequenceSSM::CreateAndRun({step, Say("never")}, Tell());
        RunSeconds(1.5);
        EXPECT_THAT(story, ElementsAre("failed: no bed"));
        EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no bed")));
    }
    story.clear();
    // An int carries no message, so the machine supplies a text of its own.
    SequenceSSM::CreateAndRun({Make<ActionState>([] { throw 7; }), Say("never")}, Tell());
    EXPECT_THAT(story, ElementsAre("failed: Something that is no exception was thrown."));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

// A room whose door opens in steps that use it.
class Room : public EntityController {
public:
    TYPE_ALIAS(StaffController);
    explicit Room(std::vector<std::string>& story) : story(story) {}
    ~Room() override { story.push_back("gone"); }
    void Open() {
        // Both the step and the callback read `name` through `this`, so the room has to live until
        // the callback is done. Naming it as owner is what ties it to the sequence.
        SequenceSSM::CreateAndRun({Make<Wait>(story), Make<ActionState>([this] { story.push_back(name); })},
                                  {this, [this](SequenceSSM&) { story.push_back(name + " is open"); }});
    }
    std::vector<std::string>& story;
    std::string name = "a name too long to lie within the object";
};

TEST_F(SequenceTest, ItsOwnerMayBeForgottenButNotDisabled) {
    // The only reference here ends with this statement, so the running sequence alone keeps the
    // room alive. "gone" therefore comes last, after the callback.
    Make<Room>(story)->Open();
    RunSeconds(1.5);
    EXPECT_THAT(std::exchange(story, {}),
                ElementsAre("waited", testing::StartsWith("a name"), testing::EndsWith("is open"), "gone"));

    for (bool wasDisabledBefore : {false, true}) {
        Ref<Entity> entity = Make<Entity>();
        // The main controller is of another type than the room, so disabling all but the main one
        // reaches the room.
        entity->AddOrReplace(Make<TypeComponent>(TypeAlias::TestMainController));
        general->AddEntity(entity);
        auto room = Make<Room>(story);
        room->SetEntity(entity);
        LinkController(room);
        if (!wasDisabledBefore) room->Open();
        EntityDisableUtility::DisableControllersExceptMain(*entity);
        if (wasDisabledBefore) room->Open();
        room = nullptr;
        // The room goes as soon as the local reference is dropped, so a disabled owner is not held
        // by its sequence. This has to hold whether Open came before or after the disabling.
        EXPECT_THAT(std::exchange(story, {}), ElementsAre("gone"));
        RunSeconds(1.5);
        // Without its owner the sequence is silent: neither the wait nor the callback adds a word.
        EXPECT_THAT(story, IsEmpty());
    }
}

TEST_F(SequenceTest, ASecondReportChangesNothing) {
    // By the time of the second report the machine has moved on to the next step. A report from a
    // step that is not active is logged and ignored, or the failure would hit "a".
    struct Hasty : IStackState {
        void Enter(SequenceSSM& machine) override {
            machine.StateCompleted(*this);
            machine.StateFailed(*this);
        }
    };
    SequenceSSM::CreateAndRun({Make<Hasty>(), Say("a")}, Tell());
    EXPECT_THAT(story, ElementsAre("a", "completed"));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Завершился Hasty, активен ActionState")));
}

TEST_F(SequenceTest, StepsSideBySideEndWithTheLastAndMayFail) {
    auto all = [&](SequenceSSM::States steps) { return Make<WhenAllState>(std::move(steps)); };
    // A group without steps has nothing to wait for and must complete at once, or the sequence
    // would hang there.
    SequenceSSM::CreateAndRun({all({}), all({Say("a"), Say("b")}), Say("c")}, Tell());
    EXPECT_THAT(story, ElementsAre("a", "b", "c", "completed"));

    story.clear();
    // A failing step is logged but does not fail its group, which waits for the other step and
    // completes. Both end after one second, so the order is left open.
    SequenceSSM::CreateAndRun({all({Make<AwaitWait>(story, "no bed"), Make<Wait>(story)})}, Tell());
    RunSeconds(1.5);
    EXPECT_THAT(story, testing::UnorderedElementsAre("waited", "completed"));
    EXPECT_EQ(TakeErrors().size(), 1u);

    story.clear();
    // Interrupted while its steps are under way, the group ends as failed even in Complete mode,
    // and neither step reports "waited" later.
    SequenceSSM::CreateAndRun({all({Make<AwaitWait>(story), Make<Wait>(story)})}, Tell())
        ->Interrupt(InterruptionMode::Complete);
    RunSeconds(1.5);
    EXPECT_THAT(story, ElementsAre("failed"));
}

}  // namespace
