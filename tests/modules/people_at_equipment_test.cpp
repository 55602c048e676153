/*
 * Checks how people share lines, equipment and doors. Agents come from Somebody at a given place,
 * get a task or a sequence of states, and then seconds are run until they should have arrived,
 * finished or left. Each group has its own small scene: a line with one place every 2 units, a
 * piece of equipment with two places, or a door across the way. Many of the tests cancel, free or
 * disable somebody halfway, since whatever he held has to pass to the others without stopping
 * them.
 */
#include "agents/people_test.h"
#include "core/util/world_object_extensions.h"
#include "engine/canvas/particles.h"
#include "engine/world/trigger_volume.h"
#include "modules/interaction_facility.h"
#include "modules/module_components.h"
#include "modules/queue.h"
#include "world/doors.h"

// ---- lines

struct QueueTest : PeopleTest {
    // Made before the constructor's body runs, which then gives it the first place and the step
    // from one place to the next.
    QueueController& queue = *SceneObject::New("room")->Add<QueueController>();
    QueueTest() {
        queue.firstPosition = SceneObject::New("first", &queue.Owner());
        queue.offset = {0, 0, 2};
    }
    // The agent is in the line as soon as this is called, since EnqueueAgent runs while the task
    // is being made; the walk to his place comes later, with the frames.
    Ref<TestTask> Wait(BaseAgentController& agent) {
        auto task = Make<TestTask>(500, SequenceSSM::States{queue.EnqueueAgent(agent)});
        agent.Brain()->SetTask(task);
        return task;
    }
};

TEST_F(QueueTest, TheNinthStandsOnTheEighthPlaceAndMovesUp) {
    for (int i = 0; i < 9; i++) {
        EXPECT_EQ(queue.HasSpaceForAgent(), i < 8);
        Wait(Somebody({-5, 0, 2.f * float(i)}));
    }
    // Places are counted from 0 and the last one is 7, at 7 * 2 = 14. Whoever comes after that
    // shares it, so index 8 gives 14 and not 16.
    EXPECT_EQ(queue.GetPosition(8), vec3(0, 0, 14));
    RunSeconds(1);

    Ref<AgentInQueue> first = queue.DequeueAgent();
    // Of the nine, 1 and then 6 are let out, so 2 are left for the later call that asks for 5.
    std::vector<Ref<AgentInQueue>> others = queue.DequeueAgents(6);
    EXPECT_EQ(others.size(), 6);
    RunSeconds(2);
    EXPECT_LT(PlaceOf(others[0]->Agent()).x, 1);  // goes nowhere until he is let in
    bool isIn = false;
    // Leaving the line runs the given state at once, without a frame in between.
    first->ExitQueue(Make<ActionState>([&] { isIn = true; }));
    EXPECT_TRUE(isIn);
    EXPECT_EQ(queue.DequeueAgents(5).size(), 2);
    EXPECT_FALSE(queue.DequeueAgent());
    EXPECT_EQ(queue.LengthReactive().Value(), 0);
}

// The second one stands at z 2, and has to walk up to z 0 when the first gives up.
TEST_F(QueueTest, WhoeverStopsWaitingLeavesTheLine) {
    Ref<TestTask> gone = Wait(Somebody({-8, 0, 0})), stays = Wait(Somebody({0, 0, 2}));
    gone->Cancel();
    EXPECT_EQ(queue.Length(), 1);
    RunSeconds(1);
    EXPECT_LT(PlaceOf(stays->Agent()).z, 0.5f);
    EXPECT_EQ(&queue.DequeueAgent()->Agent(), &stays->Agent());
}

// ---- equipment

struct EquipmentTest : PeopleTest {
    // The least that a facility asks of its room: it is built, everything is free, and no tier has
    // a further condition.
    struct Room : Object, IFacilitiesModule {
        ModuleState CurrentState() const override { return ModuleState::Built; }
        CostInfo Cost(const FacilityTier&, bool) const override { return {}; }
        bool BoundExists(FacilityType, const IFacility&) const override { return false; }
        void OnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override {}
    };
    Ref<Room> room = Make<Room>();

    // Makes a piece of equipment with places at x -2 and 2, both at z 3. Tier 0 has no model and
    // tier 1 has the given one, and the status says that tier 1 is reached. Setup has to come
    // before Prepare, which puts the model in place.
    InteractionFacilityBehaviour& Bench(const std::string& model) {
        Ref<SceneObject> bench = SceneObject::Build("bench");
        bench->Add<InteractionFacilityBehaviour>()->tiers = {nullptr,
                                                             WorldObjectSource::Of(Content::Get<Template>(model))};
        for (float x : {-2.f, 2.f}) {
            Ref<SceneObject> spot = SceneObject::Build("spot");
            spot->SetPosition({x, 0, 3});
            spot->Add<InteractionInfo>();
            bench->Adopt(spot);
        }
        // The places are adopted before the bench enters the scene, so it has both of them from
        // its first moment there.
        SceneObject::Enter(bench, nullptr);
        auto& facility = *bench->Get<InteractionFacilityBehaviour>();
        auto status = Make<FacilitiesStatus>();
        status->facilityTiers = {1};
        // An interaction for which no time is given takes these 3 seconds.
        facility.Setup(*room, status, {.tiers = {{.time = 3}}}, 0);
        facility.Prepare();
        return facility;
    }
};

TEST_F(EquipmentTest, EachPlaceServesOneAndTheMachineMovesWithHim) {
    InteractionFacilityBehaviour& bench = Bench("PowderMill");
    BaseAgentController &one = Somebody({-2, 0, 5}), &other = Somebody({2, 0, 5});
    auto work = SequenceSSM::CreateAndRun({bench.Interact(one)});
    EXPECT_TRUE(bench.IsInteractionAvailable());
    auto longWork = SequenceSSM::CreateAndRun({bench.Interact(other, 10)});
    EXPECT_FALSE(bench.IsInteractionAvailable());
    // There are only places 0 and 1, so a place past the last one is not available either.
    EXPECT_FALSE(bench.IsInteractionAvailable(2));
    EXPECT_EQ(one.lastInteraction, Weak<IInteractable>(bench));

    RunSeconds(2);
    EXPECT_EQ(bench.interactionInfos[0]->targetAnimator->State(), NameHash("Action"));
    RunSeconds(2);
    EXPECT_TRUE(work->IsCompleted());
    EXPECT_FALSE(longWork->IsFinished());
    EXPECT_EQ(bench.interactionInfos[0]->targetAnimator->State(), NameHash("Action"));  // for the other one
    EXPECT_TRUE(bench.IsInteractionAvailable());
    // Frees both places, though the long work has not been cancelled yet.
    bench.ForceFree();
    EXPECT_TRUE(bench.IsInteractionAvailable(0) && bench.IsInteractionAvailable(1));
    longWork->Cancel();
    RunFrames(1);
    EXPECT_EQ(bench.interactionInfos[0]->targetAnimator->State(), NameHash("Idle"));
}

// Both use place 0, one after the other. The first one's cancelling comes late, when the place is
// no longer his, and must not stop the machine under the second.
TEST_F(EquipmentTest, WhoeverLostHisPlaceLeavesTheMachineToTheNextOne) {
    InteractionFacilityBehaviour& bench = Bench("PowderMill");
    auto state = [&] { return bench.interactionInfos[0]->targetAnimator->State(); };
    auto lost = SequenceSSM::CreateAndRun({bench.Interact(Somebody({-2, 0, 5}), 20, 0)});
    RunSeconds(2);
    bench.ForceFree(0);
    auto next = SequenceSSM::CreateAndRun({bench.Interact(Somebody({-2, 0, 5}), 20, 0)});
    RunSeconds(2);
    lost->Cancel();
    RunFrames(1);
    EXPECT_EQ(state(), NameHash("Action"));
    next->Cancel();
    RunFrames(1);
    EXPECT_EQ(state(), NameHash("Idle"));
}

TEST_F(EquipmentTest, ATelevisionIsOnUntilTheLastHasWatched) {
    InteractionFacilityBehaviour& television = Bench("CellTelevision");
    auto isOn = [&] { return WorldObjectExtensions::FindGrandChild(television.Owner(), "Light")->Active(); };
    EXPECT_FALSE(isOn());
    auto watching = SequenceSSM::CreateAndRun({television.Interact(Somebody({-2, 0, 5}), 3, 0)});
    auto longer = SequenceSSM::CreateAndRun({television.Interact(Somebody({2, 0, 5}), 6, 1)});
    RunSeconds(2);
    EXPECT_TRUE(isOn());
    RunSeconds(3);
    EXPECT_TRUE(watching->IsCompleted());
    EXPECT_TRUE(isOn());
    // Place 0 is free again, but he starts 6 units away from it and turns back after 0.2 seconds.
    // As he never sat down, his leaving must not switch anything off for the one who still
    // watches.
    auto onHisWay = SequenceSSM::CreateAndRun({television.Interact(Somebody({-8, 0, 5}), 3, 0)});
    RunSeconds(0.2);
    onHisWay->Cancel();
    EXPECT_TRUE(isOn());
    RunSeconds(4);
    EXPECT_TRUE(longer->IsCompleted());
    EXPECT_FALSE(isOn());
}

TEST_F(EquipmentTest, EnginesRunAndGlassesTurnWhileSomebodyWorks) {
    InteractionFacilityBehaviour &drill = Bench("OilDrill3"), &centrifuge = Bench("Centrifuge");
    SceneObject& engine = *WorldObjectExtensions::FindGrandChild(drill.Owner(), "Running");
    SceneObject& rotor = *WorldObjectExtensions::FindGrandChild(centrifuge.Owner(), "Rotor");
    // The rotor has to come back to exactly no turn at all, as glm takes w first and (1, 0, 0, 0)
    // is the identity.
    auto rests = [&] { return !engine.Active() && rotor.Rotation() == quat(1, 0, 0, 0); };
    EXPECT_TRUE(rests());
    SequenceSSM::CreateAndRun({drill.Interact(Somebody({-2, 0, 5}), 3, 0)});
    SequenceSSM::CreateAndRun({centrifuge.Interact(Somebody({2, 0, 5}), 3, 1)});
    RunSeconds(2);
    EXPECT_TRUE(engine.Active());
    EXPECT_NE(rotor.Rotation(), quat(1, 0, 0, 0));
    RunSeconds(4);
    EXPECT_TRUE(rests());
}

// Preparing a piece again replaces what its users see moving, while their own work goes on: of 4
// seconds about half are over by then, and the rest must still end on time.
TEST_F(EquipmentTest, ABetterOneGoesOnForWhoeverIsAtTheOldOne) {
    InteractionFacilityBehaviour &television = Bench("CellTelevision"), &mill = Bench("PowderMill");
    // Looked up at each call, since a light found once could belong to the model from before
    // Prepare.
    auto isOn = [&] { return WorldObjectExtensions::FindGrandChild(television.Owner(), "Light")->Active(); };
    auto moves = [&] { return mill.interactionInfos[1]->targetAnimator->State() == NameHash("Action"); };
    auto watching = SequenceSSM::CreateAndRun({television.Interact(Somebody({-2, 0, 5}), 4, 0)});
    auto working = SequenceSSM::CreateAndRun({mill.Interact(Somebody({2, 0, 5}), 4, 1)});
    RunSeconds(2);
    ASSERT_TRUE(isOn() && moves());
    for (InteractionFacilityBehaviour* piece : {&television, &mill}) piece->Prepare();  // takes its model anew
    RunSeconds(0.2);
    EXPECT_TRUE(isOn());
    EXPECT_TRUE(moves());
    RunSeconds(4);
    EXPECT_TRUE(watching->IsCompleted() && working->IsCompleted());
    EXPECT_FALSE(isOn());
    EXPECT_FALSE(moves());
}

TEST_F(EquipmentTest, WaterFallsWhileSomebodyWashes) {
    InteractionFacilityBehaviour& shower = Bench("CellShower2");
    // Counts the drops after ten steps of 0.1, which is one second: time enough for new ones to
    // fall while the water runs, and for old ones to vanish once it is off.
    auto drops = [&] {
        for (int time = 0; time < 10; time++) Particles::AdvanceAll(0.1f);  // as a picture would
        return shower.Owner().Below<Particles>(true).front()->Live().size();
    };
    RunSeconds(1);
    EXPECT_EQ(drops(), 0);
    auto washing = SequenceSSM::CreateAndRun({shower.Interact(Somebody({-2, 0, 5}), 3, 0)});
    RunSeconds(2);
    EXPECT_GT(drops(), 0);
    RunSeconds(4);
    EXPECT_TRUE(washing->IsCompleted());
    EXPECT_EQ(drops(), 0);
}

// ---- doors

struct DoorTest : PeopleTest {};

TEST_F(DoorTest, ADoorOpensForTheFirstAndClosesAfterTheLast) {
    Weak<SceneObject> door = Instantiate(Content::Get<Template>("Door")->Root(), {.world = Pose{{0, 0, 0}}});
    SceneObject& pane = *door->Get<SlidingDoor>()->doorObject;
    // The pane sinks when it opens, so a low y means open.
    auto isOpen = [&] { return pane.Local().position.y < -1; };
    BaseAgentController &one = Somebody({0, 0, 12}), &other = Somebody({0, 0, 15});
    // Both walk 25 units along z, through the door at 0: from 12 to -13 and from 15 to -10.
    for (BaseAgentController* agent : {&one, &other})
        SequenceSSM::CreateAndRun({Make<MoveState>(*agent, PlaceOf(*agent) + vec3(0, 0, -25))});
    RunSeconds(0.7);
    EXPECT_FALSE(isOpen());
    RunSeconds(0.6);
    EXPECT_TRUE(isOpen());  // before he is through
    EXPECT_GT(PlaceOf(one).z, 0);
    // The door cannot wait for him to walk out, and has to close all the same once the other one
    // is through.
    other.Entity().Disable();  // never leaves the doorway
    RunSeconds(1);
    EXPECT_LT(PlaceOf(one).z, -4.5f);
    RunSeconds(1);
    EXPECT_FALSE(isOpen());
}

TEST_F(DoorTest, GatesOpenBothWings) {
    // Put together by hand, as the gates need their volume and both wings before they enter the
    // scene.
    Ref<SceneObject> object = SceneObject::Build("gates");
    object->Add<TriggerVolume>()->size = {4, 4, 9};
    Weak<Gates> gates = object->Add<Gates>();
    for (Weak<SceneObject>* wing : {&gates->leftDoor, &gates->rightDoor}) {
        Ref<SceneObject> leaf = SceneObject::Build("wing");
        object->Adopt(leaf);
        *wing = leaf;
    }
    gates->leftOpenedAngle = -90;
    gates->rightOpenedAngle = 90;
    SceneObject::Enter(object, nullptr);
    // The angle of a quaternion has no direction, so the wing that opens to -90 reads 90 as well.
    auto turned = [](Weak<SceneObject> wing) { return glm::degrees(glm::angle(wing->Rotation())); };
    // He stops in the middle of the volume, so the gates are still open when they are measured.
    SequenceSSM::CreateAndRun({Make<MoveState>(Somebody({0, 0, 8}), vec3(0))});
    EXPECT_NEAR(turned(gates->leftDoor), 0, 1);
    RunSeconds(3);
    EXPECT_NEAR(turned(gates->leftDoor), 90, 1);
    EXPECT_NEAR(turned(gates->rightDoor), 90, 1);
}
