/*
 * Sends people about in a small scene, lets game time run and then checks where they stand, which
 * animation they are in and how their walk ended. A walk is a one-step sequence: it completes on
 * arrival and fails when it is cancelled or its goal is walled off. The second fixture builds on
 * the first and adds a spot to visit, with a witness that writes down what the spot reports. Times
 * and distances belong together: the waits are chosen to catch people on their way or just after
 * it, so a change of walking speed can upset them.
 */
#include "agents/people_test.h"
#include "app/time/time_scale.h"
#include "world/movement.h"

struct WalkTest : PeopleTest {
    // The time scale is global, and a test that raised it would otherwise speed up the next ones.
    ~WalkTest() override { TimeScale::SetTimeScale(1); }
    // The walk begins within this call and may even be over when it returns, as the tests for near
    // goals and high time scales expect.
    Ref<SequenceSSM> Send(IAgent& agent, vec3 to, MoveState::Options options = {}) {
        return SequenceSSM::CreateAndRun({Make<MoveState>(agent, to, options)});
    }
    static int32_t Movement(const IAgent& agent) { return agent.Animator().State(); }
};

TEST_F(WalkTest, PeopleTurnThenWalkAndStandStillWhereTheyWereSent) {
    BaseAgentController& agent = Somebody();  // looks along +z
    Ref<SequenceSSM> walk = Send(agent, {0, 0, -20});
    // He starts with his back to the goal: after four frames the walking animation runs, but he
    // has not left his place.
    RunFrames(4);
    EXPECT_NEAR(PlaceOf(agent).z, 0, 0.01);
    EXPECT_EQ(Movement(agent), NameHash("Walk"));
    RunSeconds(1);
    EXPECT_LT(PlaceOf(agent).z, -5);
    EXPECT_FALSE(walk->IsFinished());
    RunSeconds(1.4);
    EXPECT_TRUE(walk->IsCompleted());
    EXPECT_LT(glm::distance(PlaceOf(agent), {0, 0, -20}), 0.4f);
    EXPECT_EQ(Movement(agent), NameHash("Idle"));

    EXPECT_TRUE(Send(agent, PlaceOf(agent) + vec3(0.1f, 0, 0))->IsCompleted());  // he is there
}

// The first callback is dropped, not called with a failure: one call too many and the string would
// differ.
TEST_F(WalkTest, ASecondWalkSilencesTheFirst) {
    BaseAgentController& agent = Somebody();
    std::string heard;
    agent.MovementBehaviour().MoveTo({.target = {10, 0, 0}, .speed = 10}, [&](bool) { heard += "first"; });
    RunSeconds(0.2);
    agent.MovementBehaviour().MoveTo({.target = {-10, 0, 0}, .speed = 20}, [&](bool) { heard += "second"; });
    RunSeconds(2);
    EXPECT_EQ(heard, "second");
}

TEST_F(WalkTest, AWalkMayEndEarly) {
    BaseAgentController& agent = Somebody();
    // Ends 5 short of 20, hence 15 below.
    Ref<SequenceSSM> near = Send(agent, {0, 0, 20}, {.arriveDistance = 5});
    RunSeconds(2);
    EXPECT_TRUE(near->IsCompleted());
    EXPECT_NEAR(PlaceOf(agent).z, 15, 0.3);

    // Running out of completeTime counts as completed, not failed, though most of the 35 units to
    // the goal may still lie ahead.
    Ref<SequenceSSM> limited = Send(agent, {0, 0, -20}, {.completeTime = 1.5f});
    RunSeconds(1.6);
    EXPECT_TRUE(limited->IsCompleted());
    EXPECT_GT(PlaceOf(agent).z, -10);

    Ref<SequenceSSM> cancelled = Send(agent, {0, 0, -20});
    RunSeconds(0.5);
    cancelled->Cancel();
    float stopped = PlaceOf(agent).z;
    RunSeconds(0.5);
    EXPECT_TRUE(cancelled->IsFailed());
    // Compared exactly, since a cancelled walk may not glide on at all.
    EXPECT_EQ(PlaceOf(agent).z, stopped);
    EXPECT_EQ(Movement(agent), NameHash("Idle"));
}

// Six people share one goal. They have to settle around it, at least 0.8 apart and within 3.5 of
// it, on the near side of a wall whose face is at z 1.75.
TEST_F(WalkTest, NobodyStopsInsideSomebodyElse) {
    Wall({1, 1, 2}, {20, 2, 0.5f});  // not behind it, either
    std::vector<BaseAgentController*> people;
    for (int i = 0; i < 6; i++) {
        people.push_back(&Somebody({3.f * float(i), 0, -12}));
        Send(*people.back(), {0, 0, 0});
    }
    RunSeconds(4);
    for (BaseAgentController* one : people) {
        EXPECT_LT(glm::length(PlaceOf(*one)), 3.5f);
        EXPECT_LT(PlaceOf(*one).z, 1.6f);
        for (BaseAgentController* other : people)
            if (one != other) EXPECT_GT(glm::distance(PlaceOf(*one), PlaceOf(*other)), 0.8f);
    }
}

TEST_F(WalkTest, APlaceBelongsToWhoeverStandsThereOrIsOnHisWay) {
    BaseAgentController &one = Somebody(), &other = Somebody({20, 0, 0});
    // Asked through the other one, so that the answer is about somebody else's place.
    auto isFree = [&](vec3 at) { return other.MovementBehaviour().IsFree(at); };
    EXPECT_FALSE(isFree({0, 0, 0}));
    Send(one, {0, 0, -10});
    // Setting out gives up the old place and claims the goal at once, before any frame has run.
    EXPECT_TRUE(isFree({0, 0, 0}));
    EXPECT_FALSE(isFree({0, 0, -10}));
    // A warp also ends the claim on the goal he was walking to.
    one.MovementBehaviour().WarpTo({10, 0, 10});
    EXPECT_TRUE(isFree({0, 0, -10}));
    EXPECT_FALSE(isFree({10, 0, 10}));

    Weak<SceneObject> car = SceneObject::New("Car");
    one.Transform().SetParent(&*car, Keep::World);
    one.MovementBehaviour().PutAt({{-10, 0, 10}});
    RunSeconds(0.5);
    EXPECT_FALSE(isFree({-10, 0, 10}));
    // The car carries him off without a call to his movement, so a place is judged by where he is
    // now, not by where he was put.
    car->SetPosition({0, 0, 30});
    EXPECT_TRUE(isFree({-10, 0, 10}));
}

TEST_F(WalkTest, FarFromTheMeshPeopleComeBackAndClosedRoomsStayClosed) {
    BaseAgentController& lost = Somebody({80, 0, 0});
    // Sixty units in 1.5 seconds, while 20 units take over a second in the first test: he can't
    // have walked it all at that pace.
    Ref<SequenceSSM> back = Send(lost, {20, 0, 0});
    RunSeconds(1.5);
    EXPECT_TRUE(back->IsCompleted());

    BaseAgentController& outside = Somebody({0, 0, -15});
    SceneObject& door = Wall({0, 1, 6}, {8, 2, 0.5f});
    // With the door at z 6 and the wall at z 14 these close a room 8 by 8 around the goal.
    for (vec3 side : {vec3(-4, 1, 10), vec3(4, 1, 10)}) Wall(side, {0.5f, 2, 8});
    Wall({0, 1, 14}, {8, 2, 0.5f});
    Ref<SequenceSSM> visit = Send(outside, {0, 0, 10});
    RunSeconds(2.2);
    vec3 closest = PlaceOf(outside);
    EXPECT_TRUE(closest.z < 6 || std::abs(closest.x) > 4) << closest.x << " " << closest.z;  // before it, or beside
    // The walk is still running and takes the opening without being sent again.
    door.SetActive(false);                                                                   // just in time
    RunSeconds(2);
    EXPECT_TRUE(visit->IsCompleted());
}

TEST_F(WalkTest, WhoeverIsWalledInClimbsOut) {
    BaseAgentController& agent = Somebody();
    // The comma makes both walls part of the loop, so two rounds give four walls, a closed box
    // with no way round.
    for (float side : {-2.f, 2.f}) Wall({side, 1, 0}, {0.5f, 2, 4.5f}), Wall({0, 1, side}, {4.5f, 2, 0.5f});
    Ref<SequenceSSM> walk = Send(agent, {0, 0, 10});
    RunSeconds(4);
    EXPECT_TRUE(walk->IsCompleted());
    EXPECT_LT(glm::distance(PlaceOf(agent), {0, 0, 10}), 0.4f);
}

TEST_F(WalkTest, NobodyWalksIntoAWallThatRisesWhereHeGoes) {
    BaseAgentController& agent = Somebody({0, 0, -10});
    Ref<SequenceSSM> walk = Send(agent, {0, 0, 10});
    RunSeconds(0.5);
    // Covers z 5 to 15 and so buries the goal. He must stop before 5, and the walk fails instead
    // of waiting.
    Wall({0, 1, 10}, {10, 2, 10});
    RunSeconds(3);
    EXPECT_LT(PlaceOf(agent).z, 5);
    EXPECT_TRUE(walk->IsFailed());
}

TEST_F(WalkTest, AboveFiveTimesTheSpeedPeopleAreThereAtOnce) {
    BaseAgentController& agent = Somebody();
    TimeScale::SetTimeScale(5);
    // No frame runs between sending and asking: at 5 he still has to walk, at 6 he has arrived
    // within the call.
    EXPECT_FALSE(Send(agent, {10, 0, 0})->IsFinished());
    TimeScale::SetTimeScale(6);
    EXPECT_TRUE(Send(agent, {20, 0, 0})->IsCompleted());
    EXPECT_NEAR(PlaceOf(agent).x, 20, 0.3);
}

// ---- at a spot

struct SpotTest : WalkTest {
    struct Witness : Object, IInteractionHandler {
        // Asks the spot during the call: it must already be taken when the visit starts. The words
        // are strung together, so their order is tested as well.
        void OnStarted(IAgent&, InteractionInfo& spot) override { heard += spot.IsOccupied() ? "started " : "free? "; }
        void OnCompleted(IAgent&, InteractionInfo&) override { heard += "completed "; }
        void OnInterrupted(IAgent&, InteractionInfo&) override { heard += "interrupted "; }
        std::string heard;
    };
    Ref<Witness> witness = Make<Witness>();
    InteractionInfo& Chair() {
        // People walk to the first place and are then put into the pose, one unit further and
        // turned by 90 degrees.
        InteractionInfo& chair = Spot({5, 0, 0}, Pose{{5, 0, 1}, Turn({0, 90, 0})});
        chair.agentState = "Sit";
        chair.items = {WorldObjectSource::Of(Content::Get<Template>("HeldBook"))};
        chair.AddHandler(witness);
        return chair;
    }
};

TEST_F(SpotTest, AVisitTakesItsPlaceUntilItIsOver) {
    BaseAgentController& agent = Somebody();
    InteractionInfo& chair = Chair();
    Ref<IStackState> step = InteractionBuilder(chair).Build(agent, 2);
    // Build takes the place, not the run.
    EXPECT_TRUE(chair.IsOccupied());  // nobody else shall come on the way
    Ref<SequenceSSM> visit = SequenceSSM::CreateAndRun({std::move(step)});
    RunSeconds(1);
    EXPECT_EQ(witness->heard, "started ");
    // Exact, because the pose is set and not walked to.
    EXPECT_EQ(PlaceOf(agent), vec3(5, 0, 1));
    EXPECT_EQ(Movement(agent), NameHash("Sit"));
    EXPECT_EQ(agent.EquipmentController()->EquippedItems().size(), 1);
    RunSeconds(2);
    EXPECT_TRUE(visit->IsCompleted());
    EXPECT_EQ(witness->heard, "started completed ");
    EXPECT_FALSE(chair.IsOccupied());
    EXPECT_TRUE(agent.EquipmentController()->EquippedItems().empty());
    EXPECT_EQ(Movement(agent), NameHash("Idle"));
}

TEST_F(SpotTest, WhoeverIsThereOnlyTurnsToHisWork) {
    BaseAgentController& agent = Somebody({5, 0, 0});
    InteractionInfo& stove = Spot({5, 0, 0}, Pose{{5, 0, 0}, Turn({0, 180, 0})});
    SequenceSSM::CreateAndRun({InteractionBuilder(stove).WaitForever().Build(agent)});
    RunFrames(2);
    // Facing +z gives 1 and the stove's pose -1. After two frames he is still mostly turned the
    // old way, so the turn isn't a jump.
    EXPECT_GT((agent.Transform().World().rotation * vec3(0, 0, 1)).z, 0.5f);  // by and by
    RunSeconds(1);
    EXPECT_LT((agent.Transform().World().rotation * vec3(0, 0, 1)).z, -0.99f);
    EXPECT_LT(glm::distance(PlaceOf(agent), {5, 0, 0}), 0.1f);
}

TEST_F(SpotTest, ACancelledVisitLeavesNothingBehind) {
    BaseAgentController& agent = Somebody();
    InteractionInfo& chair = Chair();
    Ref<SequenceSSM> visit = SequenceSSM::CreateAndRun({InteractionBuilder(chair).WaitForever().Build(agent)});
    RunSeconds(100, 0.1);
    EXPECT_TRUE(chair.IsOccupied());
    visit->Cancel();
    // Everything is given back inside Cancel; no frame runs before these checks.
    EXPECT_TRUE(visit->IsFailed());
    EXPECT_FALSE(chair.IsOccupied());
    EXPECT_EQ(witness->heard, "started interrupted ");
    EXPECT_TRUE(agent.EquipmentController()->EquippedItems().empty());

    // The step is dropped at the end of this line, and the place it took on being built goes with
    // it.
    InteractionBuilder(chair).Build(agent);  // never run
    EXPECT_FALSE(chair.IsOccupied());
}

TEST_F(SpotTest, WhoeverHasNoWorkThereMakesNoNoiseAndDisturbsNobody) {
    InteractionInfo& stove = Chair();
    stove.sound = "Sizzling";  // there is none: each time it should begin, that is told
    auto passBy = [&](vec3 from) {
        return SequenceSSM::CreateAndRun(
            {InteractionBuilder(stove).MoveAndWarpOnly().NoOccupation().Build(Somebody(from))});
    };
    Ref<SequenceSSM> idle = passBy({0, 0, 0});
    RunSeconds(1.5);
    EXPECT_TRUE(idle->IsCompleted());
    EXPECT_TRUE(TakeErrors().empty());  // nobody would end it

    // A real visitor does start the sound, which gives exactly one error and shows that the
    // silence before meant something.
    SequenceSSM::CreateAndRun({InteractionBuilder(stove).WaitForever().Build(Somebody({0, 0, 5}))});
    RunSeconds(1.5);
    EXPECT_EQ(TakeErrors().size(), 1);
    stove.effects.emplace_back();
    // Passes by while the other still occupies the stove. Cancelling him must not clear effects
    // that aren't his.
    idle = passBy({-10, 0, 0});
    RunSeconds(0.3);
    idle->Cancel();
    EXPECT_EQ(stove.effects.size(), 1);
}
