/*
 * Tests how a brain chooses, replaces and ends the tasks of one person. Tasks come in two ways:
 * `SetTask` hands one over directly, while a source added with `AddTaskSource` announces a
 * priority and is asked for a task when the brain needs one. The fixture makes the person and his
 * brain anew for each test, and `Offer` makes a source whose tasks have the priority it announces.
 * Where time matters, `RunSeconds` lets it pass.
 */
#include "agents/people_test.h"
#include "core/state_machines/waiting_states.h"

struct BrainTest : PeopleTest {
    BaseAgentController& agent = Somebody();
    BrainController& brain = *agent.Brain();

    static Ref<TestTask> Task(int priority) { return Make<TestTask>(priority); }
    // `priority` is used twice: for the tasks that are made, and as what the source announces
    // before it is asked for one.
    Ref<Offers> Offer(int priority) {
        return Make<Offers>([priority] { return Task(priority); }, priority);
    }
};

TEST_F(BrainTest, TheMostUrgentOfferWinsAndTheFirstAmongEquals) {
    Ref<Offers> first = Offer(500), second = Offer(500), urgent = Offer(501), nothing = Make<Offers>();
    brain.AddTaskSource(nothing);
    EXPECT_FALSE(brain.CurrentTask());
    brain.AddTaskSource(first);
    // Adding the same source again must not count twice.
    brain.AddTaskSource(first);
    EXPECT_EQ(first->added, 1);
    Ref<AgentTask> running = brain.CurrentTask();
    EXPECT_EQ(running->Priority(), 500);

    EXPECT_FALSE(brain.ReviewTaskSource(*second));  // a tie changes nothing
    EXPECT_FALSE(brain.ReviewTaskSource(*nothing));
    EXPECT_TRUE(brain.ReviewTaskSource(*urgent));
    EXPECT_EQ(running->TaskStatus(), TaskStatus::Canceled);

    brain.AddTaskSource(second);
    // From here on `second` still announces 500 but hands over nothing, so the 500 seen below can
    // only come from `first`.
    second->next = [] { return nullptr; };
    brain.CurrentTask()->Finish();
    EXPECT_EQ(brain.CurrentTaskPriority(), 500);  // from the first

    brain.RemoveTaskSource(first);
    EXPECT_EQ(brain.CurrentTaskPriority(), 500);  // runs on
    brain.CurrentTask()->Finish();
    EXPECT_FALSE(brain.CurrentTask());  // who is left announces a task and has none
    EXPECT_FALSE(brain.ReviewTaskSource(*second));
}

TEST_F(BrainTest, WhatATaskTookIsFreeWhenItEndsOrBelongsToItsFollowUp) {
    int given = 0;
    // The booking counts in `given` when it is given back, so the numbers below tell who still
    // holds it.
    auto take = [&](AgentTask& task) { task.Hold(Make<Booking>([&given] { given++; })); };

    Ref<TestTask> visit = Task(500), treatment = Task(500);
    visit->followUp = [&] { return treatment; };
    brain.SetTask(visit);
    take(*visit);
    visit->Finish();
    EXPECT_EQ(brain.CurrentTask(), treatment);
    // Still 0: `treatment` has taken over what `visit` held, and gives it back only when it is
    // replaced itself.
    EXPECT_EQ(given, 0);
    brain.SetTask(Task(1000));  // whichever way it ends
    EXPECT_EQ(given, 1);
    treatment->Cancel();
    EXPECT_EQ(brain.CurrentTaskPriority(), 1000);  // a late end of an old task ends nothing else

    Ref<TestTask> last = Task(1000);
    last->followUp = [] { return Task(1); };
    brain.SetTask(last);
    take(*last);
    // Disabling ends `last` and frees its booking, but its follow-up must not begin on somebody
    // who is switched off.
    agent.Entity().Disable();
    EXPECT_EQ(given, 2);
    EXPECT_FALSE(brain.CurrentTask());
}

// Without a loop in the brain each of them would stand on the one before.
TEST_F(BrainTest, TasksThatEndAtOnceLeaveTheStackAndTheFrameAlone) {
    // Each task is over as soon as it begins, and the source always has another one. The bounds
    // say that one call does fewer than 100 of them, that the work goes on in later frames, and
    // that it stays below 1000 within 2 seconds.
    int done = 0;
    auto work =
        Make<Offers>([&] { return Make<TestTask>(5, SequenceSSM::States{Make<ActionState>([&] { done++; })}); }, 5);
    brain.AddTaskSource(work);
    int atOnce = done;
    EXPECT_LT(atOnce, 100);
    RunSeconds(2);
    EXPECT_GT(done, atOnce);
    EXPECT_LT(done, 1000);
}

TEST_F(BrainTest, AStepThatFailsEndsItsTaskAndTheNextOneBegins) {
    struct Source : Offers {
        using Offers::Offers;
        void OnTaskCanceled(AgentTask&) override { cancelled++; }
        int cancelled = 0;
    };
    auto source = Make<Source>();
    auto unreachable = Make<TestTask>(500, SequenceSSM::States{Make<MoveState>(agent, vec3(500, 0, 0))});
    // Set by hand, as this source was never added to the brain; it still has to hear of the
    // cancellation, and just once.
    unreachable->SetSource(source);
    brain.SetTask(unreachable);
    brain.AddTaskSource(Offer(20));
    // `MovementBehaviour` tries again 0.5 to 1.5 seconds after its first failure. So the task
    // still stands after 0.5 seconds, and after 1.5 in all even the longest wait is over.
    RunSeconds(0.5);
    EXPECT_EQ(brain.CurrentTask(), unreachable);  // there may be a way in a moment
    RunSeconds(1);
    EXPECT_EQ(brain.CurrentTaskPriority(), 20);
    EXPECT_EQ(source->cancelled, 1);
}

TEST_F(BrainTest, ATaskMarkedForCompletionEndsAtItsNextGoodMoment) {
    struct Decision : CheckCompletionState {
        Decision(AgentTask& task, int& rounds) : CheckCompletionState(task), rounds(rounds) {}
        void Continue(SequenceSSM& machine) override {
            rounds++;
            machine.PushState(Make<WaitState>(1));
        }
        int& rounds;
    };
    struct Work : StackTask {
        explicit Work(int& rounds) : rounds(rounds) {}
        int Priority() const override { return 500; }
        SequenceSSM::States States() override { return {Make<Decision>(*this, rounds)}; }
        int& rounds;
    };
    int rounds = 0;
    brain.SetTask(Make<Work>(rounds));
    // Rounds begin at 0, 1 and 2 seconds, so the mark falls into the third wait. The task ends
    // when that wait is over, at 3 seconds, instead of beginning a fourth round.
    RunSeconds(2.5);
    brain.CurrentTask()->MarkForCompletion();
    EXPECT_TRUE(brain.CurrentTask());
    RunSeconds(1);
    EXPECT_FALSE(brain.CurrentTask());
    EXPECT_EQ(rounds, 3);
}

TEST_F(BrainTest, WhoeverIsReplacedMayBringATaskButOnlyOneRuns) {
    struct Escorted : TestTask {
        using TestTask::TestTask;
        std::function<void()> whenCancelled;
        void OnCancel() override { whenCancelled(); }
    };
    auto escorted = Make<Escorted>(500);
    Ref<TestTask> backToBed = Task(1), fight = Task(1000);
    // Runs inside `SetTask(fight)`, while the brain is still replacing the old task. The task
    // brought here must end and must not push `fight` aside.
    escorted->whenCancelled = [&] { brain.SetTask(backToBed); };
    brain.SetTask(escorted);
    brain.SetTask(fight);
    EXPECT_EQ(brain.CurrentTask(), fight);
    EXPECT_TRUE(backToBed->IsOver());
}

TEST_F(BrainTest, ASourceThatFailsIsAskedAgain) {
    int asked = 0;
    auto broken = Make<Offers>(
        [&] {
            // Throws on the first call only, as `asked` is still 0 then; later calls hand over a
            // task.
            if (!asked++) throw Error("The bed is gone.");
            return Task(500);
        },
        500);
    brain.AddTaskSource(broken);
    // The error is caught and recorded, so `AddTaskSource` returns normally and the source stays
    // to be asked again.
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_FALSE(brain.CurrentTask());
    RunSeconds(1);
    EXPECT_TRUE(brain.CurrentTask());
}
