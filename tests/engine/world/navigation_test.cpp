/*
 * Builds floors and walls, lets a navigation mesh come of them and checks the points, paths and
 * walks it gives. Floor, Wall and Agent put the pieces into the scene; a test then asks the mesh
 * directly or lets an agent follow a path while frames run. The mesh keeps half a unit away from
 * edges, and many of the numbers rest on that. Floors and walls may also change during a walk, and
 * agents must then find a new way without being told.
 */
#include "engine/world/nav_agent.h"

#include "engine/world/motion.h"
#include "engine/world/renderer.h"
#include "stage/engine_test.h"

namespace {

struct NavigationTest : EngineTest {
    NavigationTest() { Motion::Start(); }

    Weak<NavFloor> Floor(vec3 at, vec3 size, int area = 0) {
        // Built outside the scene and entered only when position, shape and area are set, so the
        // floor never appears half made.
        Ref<SceneObject> object = SceneObject::Build("floor");
        object->SetPosition(at);
        // The shape hangs half its height below the object, which makes `at` a point on the
        // walking surface.
        object->Add<Shapes>()->shapes = {{.size = size, .at = {0, -size.y / 2, 0}}};
        object->Add<NavFloor>()->area = area;
        SceneObject::Enter(object, nullptr);
        return object->Get<NavFloor>();
    }
    Weak<NavObstacle> Wall(vec3 at, vec3 size) {
        Ref<SceneObject> object = SceneObject::Build("wall");
        object->SetPosition(at);
        object->Add<NavObstacle>()->size = size;
        SceneObject::Enter(object, nullptr);
        return object->Get<NavObstacle>();
    }
    Weak<NavAgent> Agent(vec3 at) {
        Weak<SceneObject> object = SceneObject::New("agent");
        object->SetPosition(at);
        return object->Add<NavAgent>();
    }
    static float Distance(const NavAgent& agent, vec3 to) { return glm::distance(agent.Owner().World().position, to); }
};

}  // namespace

TEST_F(NavigationTest, MeshPointsAreMeasuredTrulyAndByArea) {
    EXPECT_FALSE(SampleNavMesh(vec3(0), 5, 0xFFFF));  // there is no floor yet
    Floor({0, 0, 0}, {40, 0.2f, 40});
    // The mask has one bit for each area: this floor answers to 1 << 3 = 8, the one with area 0 to
    // 1. A point 0.25 above the surface needs a radius larger than that.
    Floor({40, 0, 0}, {40, 0.2f, 40}, 3);
    struct Case {
        vec3 point;
        float radius;
        int mask;
        bool found;
    };
    for (const Case& one : std::initializer_list<Case>{{{5, 0.25f, 5}, 0.2f, 0xFFFF, false},
                                                       {{5, 0.25f, 5}, 0.5f, 0xFFFF, true},
                                                       {{5, 0, 5}, 0.2f, 1, true},
                                                       {{5, 0, 5}, 0.2f, 8, false},
                                                       {{45, 0, 5}, 0.2f, 8, true},
                                                       {{45, 0, 5}, 0.2f, 1, false},
                                                       {{-21, 0, 5}, 1, 0xFFFF, false},  // half a unit inside the edge
                                                       {{-21, 0, 5}, 2, 0xFFFF, true}})
        EXPECT_EQ(bool(SampleNavMesh(one.point, one.radius, uint16_t(one.mask))), one.found)
            << one.point.x << " within " << one.radius << " in " << one.mask;
}

TEST_F(NavigationTest, AgentTurnsAndThenArrivesWhenItsSpeedSays) {
    Floor({0, 0, 0}, {80, 0.2f, 80});
    Weak<NavAgent> agent = Agent({-15, 0, 3});
    agent->Follow(agent->PathTo({15, 0, 3}));
    RunSeconds(0.08, 0.01);  // it looked along +z
    EXPECT_NEAR(agent->Remaining(), 30, 0.01);
    // The first 0.08 seconds went into turning. At about 10 units a second 29.6 of the 30 units
    // are now done, and the next 0.02 seconds bring the rest below 0.3.
    RunSeconds(2.96, 0.01);
    EXPECT_GE(agent->Remaining(), 0.3f);
    RunSeconds(0.02, 0.01);
    EXPECT_LT(agent->Remaining(), 0.3f);
    vec3 faces = agent->Owner().World().rotation * vec3(0, 0, 1);
    EXPECT_NEAR(faces.x, 1, 0.001);
    RunSeconds(1);
    EXPECT_EQ(agent->Remaining(), 0);
    EXPECT_LT(Distance(*agent, {15, 0, 3}), 0.01);
}

TEST_F(NavigationTest, WhoIsContentWithBeingNearRunsNoFurtherAlsoInLongFrames) {
    Floor({0, 0, 0}, {80, 0.2f, 80});
    for (double frame : {0.01, 0.25}) {
        Weak<NavAgent> agent = Agent({0, 0, -20});
        agent->speed = 60;
        bool isThere = false;
        // The walk should end after 37.5 of the 40 units. A frame of 0.25 seconds covers 15, so
        // the third would reach 45 unless it is cut short at the distance wanted.
        agent->Follow(agent->PathTo({0, 0, 20}), 2.5f, [&](bool reached) { isThere = reached; });
        RunSeconds(1, frame);
        EXPECT_TRUE(isThere);
        EXPECT_NEAR(Distance(*agent, {0, 0, 20}), 2.5, 0.01) << frame;
    }
}

TEST_F(NavigationTest, PathToAnIslandEndsAtTheNearShore) {
    Floor({0, 0, 0}, {80, 0.2f, 80});
    // The island begins at x = 60 and the floor ends at 40. The path stops about half a unit
    // before that edge, at the height of the goal in z.
    Floor({70, 0, 10}, {20, 0.2f, 20});
    Weak<NavAgent> agent = Agent({-30, 0, -20});
    NavPath path = agent->PathTo({70, 0, 10});
    EXPECT_EQ(path.status, PathStatus::Partial);
    agent->Follow(path);
    RunSeconds(12);
    EXPECT_EQ(agent->Remaining(), 0);
    EXPECT_LT(Distance(*agent, {39.4, 0, 10}), 0.5);
    // This goal is far from any floor, so there is not even a partial path.
    EXPECT_EQ(agent->PathTo({200, 0, 10}).status, PathStatus::Invalid);
}

// Tiles are kept for whoever returns, but not for ever.
TEST_F(NavigationTest, WhoeverReturnsFindsHisFloorHoweverMuchWasBuiltMeanwhile) {
    Weak<NavFloor> home = Floor({16, 0, 16}, {4, 0.2f, 4}), other = Floor({-28, 0, -16}, {4, 0.2f, 4});
    for (int i = 0; i < 1100; i++) {
        home->Owner().SetActive(false);
        ASSERT_FALSE(SampleNavMesh({16, 0, 16}, 1, 1));
        home->Owner().SetActive(true);
        // Each round puts the other floor in a new place, 0.01 further on, so that new tiles are
        // built all the time. It moves 11 units in all and stays far from home.
        other->Owner().SetPosition({-28 + 0.01f * float(i), 0, -16});
        ASSERT_TRUE(SampleNavMesh({16, 0, 16}, 1, 1)) << i;
    }
}

TEST_F(NavigationTest, AWayIsStraightWhereNoWallStands) {
    Floor({0, 0, 0}, {100, 0.2f, 100});
    // The wall spans x from -30 to 30 and leaves a way round at both ends. The start at z = -30
    // and the second goal lie on opposite sides of it.
    Wall({0, 2, -10}, {60, 4, 1});
    for (auto [to, isStraight] : {std::pair(vec3(5, 0, -25), true),
                                  {vec3(5, 0, 20), false},     // around the wall
                                  {vec3(49.6, 0, -40), true},  // beside the edge that can be reached
                                  {vec3(200, 0, -30), false}})
        EXPECT_EQ(NavMesh::IsStraight({0, 0, -30}, to, 1), isStraight) << to.x << ", " << to.z;
}

TEST_F(NavigationTest, TwelveAgentsSentToOnePointAllArrive) {
    Floor({0, 0, 0}, {100, 0.2f, 100});
    Wall({0, 2, -10}, {60, 4, 1});
    std::vector<Weak<NavAgent>> agents;
    for (int i = 0; i < 12; i++) {
        // They start from x = -36 to 30, so their ways round the wall differ. All must come within
        // 0.1 of the same point, so none may hold another off.
        agents.push_back(Agent({i * 6 - 36, 0, -30}));
        agents.back()->Follow(agents.back()->PathTo({1, 0, 20}));
    }
    RunSeconds(15, 0.1);
    for (const Weak<NavAgent>& agent : agents) EXPECT_LT(Distance(*agent, {1, 0, 20}), 0.1);
}

TEST_F(NavigationTest, WalkersPlanAgainWhenADoorCloses) {
    Floor({0, 0, 0}, {60, 0.2f, 60});
    Wall({-16.5, 2, 0}, {27, 4, 0.5});
    Wall({10, 2, 0}, {20, 4, 0.5});  // a gap of 3 in the middle, and one of 10 on the right
    Weak<NavAgent> agent = Agent({-1.5, 0, -20});
    agent->Follow(agent->PathTo({-1.5, 0, 20}));
    EXPECT_NEAR(agent->Remaining(), 40, 0.5);
    RunSeconds(1, 0.1);
    // Spans -3.25 to 0.25 and so fills the gap from -3 to 0. The way now leads through the gap on
    // the right, which makes it longer than the 40 units of the start.
    Weak<NavObstacle> door = Wall({-1.5, 2, 0}, {3.5, 4, 0.5});
    RunSeconds(0.1, 0.1);
    EXPECT_GT(agent->Remaining(), 50);
    door->Owner().SetPosition({-1.5, 2, 200});  // an obstacle may also move away
    RunSeconds(0.1, 0.1);
    // About 30 of the 40 units are left on the straight way, so the agent has dropped the detour.
    EXPECT_LT(agent->Remaining(), 32);
}

TEST_F(NavigationTest, WhoReturnsFindsTheWaysAsTheyWere) {
    // The same place is built in two orders, with the wall entered before or after the floors. The
    // list holds weak handles, so ignoring it in the second call leaves the objects in the scene.
    auto build = [&](bool wallFirst) {
        std::vector<Weak<SceneObject>> made;
        if (wallFirst) made.emplace_back(Wall({0, 2, 0}, {60, 4, 1})->Owner());
        for (float x : {-40, 40}) made.emplace_back(Floor({x, 0, 0}, {80, 0.2f, 80})->Owner());
        if (!wallFirst) made.emplace_back(Wall({0, 2, 0}, {60, 4, 1})->Owner());
        return made;
    };
    auto way = [] { return NavMesh::FindPath({0, 0, -20}, {0, 0, 20}, 0xFFFF).corners; };
    std::vector<Weak<SceneObject>> first = build(true);
    std::vector<vec3> before = way();
    ASSERT_GT(before.size(), 2u);  // around the wall
    for (const Weak<SceneObject>& one : first) Destroy(*one);
    EXPECT_THAT(way(), testing::IsEmpty());
    build(false);
    // Compared exactly: the corners may not depend on the order in which things entered.
    EXPECT_EQ(way(), before);
}

TEST_F(NavigationTest, PatientRisesBesideTheBed) {
    Floor({0, 0, 0}, {40, 0.2f, 40});
    Wall({5, 1, 0}, {2.2, 2, 4.6});
    Wall({7, 2, 0}, {0.5, 4, 40});  // the bed stands at the wall
    Weak<NavAgent> patient = Agent({0, 0, 0});
    patient->Follow(patient->PathTo({3, 0, 0}));
    RunSeconds(1);
    vec3 beside = patient->Owner().World().position;
    patient->SetDriving(false);
    // The bed ends at 6.1 and the wall begins at 6.75, too narrow a strip for the mesh. The
    // nearest mesh is beyond the wall, about 1.35 away, against 3 on the side he came from.
    patient->Owner().SetWorld({{6.4f, 1.2f, 0}, Turn({0, 90, 0})});  // nearer to the other side of the wall
    EXPECT_FALSE(patient->OnMesh());
    RunSeconds(1);
    EXPECT_FLOAT_EQ(patient->Owner().World().position.x, 6.4f);
    // Driving again puts him where he left the mesh. Going to the nearest point would set him down
    // behind the wall.
    patient->SetDriving(true);
    EXPECT_TRUE(patient->OnMesh());
    EXPECT_LT(Distance(*patient, beside), 0.01);

    EXPECT_FALSE(patient->Warp({60, 0, 0}));
    EXPECT_TRUE(patient->Warp({-10, 0, 5}));
    EXPECT_LT(Distance(*patient, {-10, 0, 5}), 0.1);
}
