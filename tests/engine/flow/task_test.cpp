/*
 * Runs coroutines on the test's frame loop and checks when they start, wait, resume and end. The
 * fixture's coroutines write the points they reach into story, and Store puts a task's result into
 * a variable, so the tests themselves need not be coroutines. Most tasks are started with Forget,
 * after which frames, a cancelled token, Loop::Stop or an outside Set or Publish moves them on.
 * Errors that no task awaits are fetched with TakeErrors.
 */
#include "engine/flow/task.h"

#include "engine/scene/scene_object.h"
#include "stage/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
struct TaskTest : EngineTest {
    std::vector<std::string> story;
    void Tell(std::string line) { story.push_back(std::move(line)); }

    // The name is taken by value because a coroutine keeps its parameters in its frame; a
    // reference to a temporary string would dangle after the first wait.
    Task<> Wait(std::string name, double seconds, CancelToken cancel = {}) {
        Tell(name + " begins");
        try {
            co_await Delay(seconds, cancel);
        } catch (const Cancelled&) {
            Tell(name + " tidies up");
            // Thrown on so that the task ends as cancelled and does not go on to tell that it ends
            // normally.
            throw;
        }
        Tell(name + " ends");
    }
    Task<int> Answer(int value, int frames) {
        co_await Frames(frames);
        if (value < 0) throw Error("No answer {}", value);
        co_return value;
    }
    // The variable must outlive the wait, and it stays untouched if the task throws.
    template <class T>
    Task<> Store(T& into, Task<T> task) {
        into = co_await task;
    }
};
}  // namespace

TEST_F(TaskTest, RunsAtOnceUpToItsFirstRealWait) {
    Wait("nothing", 0).Forget();
    Wait("something", 0.5).Forget();
    EXPECT_THAT(story, ElementsAre("nothing begins", "nothing ends", "something begins"));
    // Three frames of 0.2 seconds make 0.6, enough for the delay of 0.5.
    RunFrames(3, 0.2);
    EXPECT_EQ(story.back(), "something ends");
}

TEST_F(TaskTest, CancellingEndsTheWaitInsideTheCall) {
    CancelSource source;
    Wait("a", 1, source.Token()).Forget();
    // No frame runs before the check, so the catch block in Wait must have finished by the time
    // Cancel returns.
    source.Cancel();
    EXPECT_EQ(story.back(), "a tidies up");

    Wait("b", 1, source.Token()).Forget();
    source = {};
    EXPECT_EQ(story.back(), "b tidies up");

    Wait("c", 1).Forget();
    // This wait was given no token, yet stopping the loop has to end it in the same way.
    Loop::Stop();
    EXPECT_EQ(story.back(), "c tidies up");
}

TEST_F(TaskTest, DroppedTaskEndsWhereItStands) {
    { Task<> dropped = Wait("a", 1); }
    // Long enough for the delay of 1 to pass. Neither an end nor a tidying up is told, so dropping
    // a task does not throw Cancelled into it.
    RunSeconds(2);
    EXPECT_THAT(story, ElementsAre("a begins"));
}

TEST_F(TaskTest, ForgottenErrorIsReported) {
    auto fail = [](int frames) -> Task<> {
        co_await Frames(frames);
        throw Error("Lost after {} frames", frames);
    };
    fail(0).Forget();
    fail(1).Forget();
    RunFrames(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("after 0"), HasSubstr("after 1")));
}

TEST_F(TaskTest, AllGivesResultsInOrderAndFailsAfterAllHaveEnded) {
    auto all = [this](std::vector<int> values) {
        std::vector<Task<int>> tasks;
        // Each task waits as many frames as its value, so 3, 1, 2 finish in the order 1, 2, 3
        // while the results keep the order of the input.
        for (int value : values) tasks.push_back(Answer(value, std::abs(value)));
        return All(std::move(tasks));
    };
    std::vector<int> good, bad;
    Store(good, all({3, 1, 2})).Forget();
    Store(bad, all({-1, 4})).Forget();
    RunFrames(3);
    EXPECT_THAT(good, ElementsAre(3, 1, 2));
    // The -1 has failed after one frame, but its partner needs four, so the error is held back
    // until the next one.
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    RunFrames(1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No answer -1")));
}

TEST_F(TaskTest, PromiseConditionAndNextValueEndAWait) {
    Promise<int> promise;
    Subject<int> subject;
    bool ready = false;
    int answer = 0, next = 0;
    Store(answer, promise.Wait()).Forget();
    Store(next, subject.Next()).Forget();
    // The captured this lives in the lambda object and not in the coroutine's frame, so the lambda
    // must be a named local that outlasts the wait.
    auto when = [this](const bool* ready) -> Task<> {
        co_await When([ready] { return *ready; });
        Tell("ready");
    };
    when(&ready).Forget();
    promise.Set(5);
    // Changes nothing, as the first Set has fixed the answer at 5; likewise Next is done with the
    // 7 and ignores the 8.
    promise.Set(6);
    subject.Publish(7);
    subject.Publish(8);
    RunFrames(2);
    EXPECT_TRUE(story.empty());
    ready = true;
    RunFrames(1);
    EXPECT_EQ(answer, 5);
    EXPECT_EQ(next, 7);
    EXPECT_THAT(story, ElementsAre("ready"));
}

namespace {
struct Waiter : Behaviour {
    static inline int woken = 0, living = 0;
    Waiter() { living++; }
    ~Waiter() override { living--; }
    Task<> Work() {
        co_await Delay(1);
        woken++;
    }
};
}  // namespace

TEST_F(TaskTest, MemberTaskKeepsItsObjectButEndsWithADestroyedOne) {
    Waiter::woken = 0;
    Weak<SceneObject> lives = SceneObject::New("Lives"), dies = SceneObject::New("Dies");
    lives->Add<Waiter>()->Work().Forget();
    dies->Add<Waiter>()->Work().Forget();
    Destroy(*dies);
    // The destroyed object still counts because its suspended Work holds it until the wait is
    // over.
    EXPECT_EQ(Waiter::living, 2);
    RunSeconds(1.1);
    // Only the living object gets past its wait; the task of the destroyed one ends there and
    // releases it.
    EXPECT_EQ(Waiter::woken, 1);
    EXPECT_EQ(Waiter::living, 1);
}

TEST_F(TaskTest, ATaskMayDropItselfWhileItRuns) {
    std::optional<Task<>> held;
    auto work = [](TaskTest* test, std::optional<Task<>>* self) -> Task<> {
        std::string name = "still here";
        co_await Frames(1);
        // Drops the only handle to the coroutine that is running. Its frame must last until the
        // next wait, since name and test are read after this; there it ends, and the last line is
        // not told.
        self->reset();
        test->Tell(name);
        co_await Frames(1);
        test->Tell("never");
    };
    held.emplace(work(this, &held));
    RunFrames(5);
    EXPECT_THAT(story, ElementsAre("still here"));
}
