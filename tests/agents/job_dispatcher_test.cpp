/*
 * Checks how a dispatcher shares out jobs between two people standing on the test floor. A test
 * requests jobs, the dispatcher offers them through the brains as a task source, and each finished
 * job writes its name into a shared list. The order of that list, the worker noted in a job and
 * the count of its beginnings show what was decided.
 */
#include "agents/job_dispatcher.h"

#include "agents/people_test.h"
#include "core/state_machines/waiting_states.h"

using testing::ElementsAre;

namespace {

// Fails while it is being entered, so the job ends before any time has passed.
struct Impossible : InstantState {
    void Enter(SequenceSSM& machine) override { machine.StateFailed(*this); }
};

struct Job : Object, IJob {
    explicit Job(std::vector<std::string>& done, std::string name, int rank = 0)
        : done(done), name(std::move(name)), rank(rank) {}
    bool IsOpen() const override { return isOpen; }
    vec3 Place() const override { return vec3(0); }
    int Rank() const override { return rank; }
    Weak<IAgent> PreferredWorker() const override { return preferred; }
    // Called for each attempt, so begun counts attempts and not successes. The job closes only in
    // its last step, after one second of waiting; if it is broken off earlier, it stays open and
    // can be begun again.
    SequenceSSM::States StatesFor(IAgent& by) override {
        worker = by;
        begun++;
        if (fails) return {Make<Impossible>()};
        return {Make<WaitState>(1), Make<ActionState>([this] {
                    isOpen = false;
                    done.push_back(name);
                })};
    }
    std::vector<std::string>& done;
    std::string name;
    int rank, begun = 0;
    bool isOpen = true, fails = false;
    Weak<IAgent> worker, preferred;
};

struct JobDispatcherTest : PeopleTest {
    JobDispatcherTest() {
        for (BaseAgentController* one : {&anna, &ben}) one->Brain()->AddTaskSource(jobs);
    }
    Ref<Job> Request(const std::string& name, int rank = 0) {
        Ref<Job> job = Make<Job>(done, name, rank);
        jobs->Request(*job);
        return job;
    }
    // Both people must exist before the constructor's body hands the dispatcher to their brains.
    BaseAgentController &anna = Somebody(), &ben = Somebody(vec3(5, 0, 0));
    Ref<JobDispatcher> jobs = Make<JobDispatcher>([this] { return Agents{Weak<IAgent>(anna), Weak<IAgent>(ben)}; });
    std::vector<std::string> done;
};

}  // namespace

TEST_F(JobDispatcherTest, WhatMattersMostComesFirstAndTheOldestAmongEquals) {
    // These two occupy both people at once, so the next three have to wait and be sorted. The
    // lower rank goes first: 1, 1, 2, with "old" before "young" because it was requested earlier.
    auto first = Request("first"), second = Request("second");
    auto low = Request("low", 2), old = Request("old", 1), young = Request("young", 1);
    EXPECT_FALSE(low->worker);
    RunSeconds(5);
    EXPECT_THAT(done, ElementsAre("first", "second", "old", "young", "low"));
}

TEST_F(JobDispatcherTest, APreferredWorkerIsAskedWhoeverElseWaits) {
    auto first = Request("first"), second = Request("second"), third = Request("third");
    first->worker->Brain()->SetTask(Make<TestTask>(0));  // he keeps himself free, and gives up what he did
    auto his = Make<Job>(done, "his");
    his->preferred = first->worker;
    jobs->Request(*his);
    EXPECT_EQ(his->worker, first->worker);
    RunSeconds(5);
    // Three requested jobs and his own.
    EXPECT_EQ(done.size(), 4u);
    EXPECT_EQ(first->begun, 2);  // and somebody has taken it over
}

TEST_F(JobDispatcherTest, WhileItIsClosedAllJobsWait) {
    auto begun = Request("begun");
    jobs->Close();
    // The cancelled job is still open, but a closed dispatcher must not hand it out again.
    begun->worker->Brain()->CurrentTask()->Cancel();
    auto asked = Request("asked");
    RunSeconds(2);
    EXPECT_THAT(done, ElementsAre());
    jobs->Open();
    RunSeconds(2);
    EXPECT_THAT(done, testing::UnorderedElementsAre("begun", "asked"));
}

// It was offered again inside its own failure, which ended the program.
TEST_F(JobDispatcherTest, AJobThatFailsAtOnceHoldsUpNobody) {
    auto broken = Make<Job>(done, "broken");
    broken->fails = true;
    jobs->Request(*broken);
    EXPECT_EQ(broken->begun, 1);
    auto sound = Request("sound");
    RunSeconds(3);
    EXPECT_THAT(done, ElementsAre("sound"));
    // In three seconds it is tried again several times, yet fewer than twenty, so not in each
    // frame.
    EXPECT_GT(broken->begun, 2);
    EXPECT_LT(broken->begun, 20);
    broken->fails = false;
    RunSeconds(2);
    EXPECT_THAT(done, ElementsAre("sound", "broken"));
}
