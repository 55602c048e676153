/*
 * Puts up the scene of every center without a running game and checks that rooms have their places
 * and that people can reach them. ForAll does the work for most tests: it creates one center,
 * builds its rooms, hands it to the test and destroys it before the next. Two galleries use the
 * same way to take pictures, and do so only when pictures are wanted. The dimension that holds
 * people and clock belongs to the fixture and outlasts each scene.
 */
#include <set>

#include "agents/people_test.h"
#include "app/game.h"
#include "core/core_test.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "engine/content/content.h"
#include "engine/flow/task.h"
#include "engine/world/camera.h"
#include "engine/world/navigation.h"
#include "modules/facility_behaviour.h"
#include "modules/module_scene.h"
#include "stage/stage.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"
#include "world/center_time.h"
#include "world/day_night.h"
#include "world/navigation_check.h"

// The scenes of all centers, with all their rooms built.
struct CentersTest : Stage {
    // Opens all content, so that any center can be created, and answers every question for a
    // dimension with the one of this fixture. The scenes ask through Shell, which the running game
    // would otherwise fill.
    explicit CentersTest(ivec2 window = {64, 64}) : Stage(window) {
        for (const std::string& label : Content::Labels()) Content::SetOpen(label, true);
        Shell::GetDimension = [this](DimensionName) { return general; };
        Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return Game::MessageBroker; };
    }
    // The function holds a pointer to this fixture and must not outlive it. The one for the broker
    // captures nothing and may stay.
    ~CentersTest() override { Shell::GetDimension = {}; }

    // The scene handed to visit lives only until visit returns, so nothing may keep a reference to
    // it.
    void ForAll(const std::function<void(const std::string& name, CenterBehaviour& scene)>& visit) {
        for (const EnumMember& member : MembersOf(CenterType{})) {
            std::string name(member.name);
            Weak<SceneObject> center = Instantiate(Content::Get<Template>(name)->Root());
            CenterBehaviour& scene = *center->Get<CenterBehaviour>();
            // Rooms are built and the camera gets its bounds before the two frames run, so visit
            // finds a scene that has already taken up both.
            for (const Weak<ConstructionBehaviour>& room : center->Below<ConstructionBehaviour>(false))
                room->ChangeState(ModuleState::Built);
            CameraController::SetBounds(*scene.cameraLeftBottomBound, *scene.cameraRightTopBound);
            RunFrames(2);
            visit(name, scene);
            Destroy(*center);
        }
    }
    // Asks for the last tier of each piece of equipment and passes over those with no tiers or an
    // empty last one. The loading is started but not awaited here.
    static void LoadEquipment(const CenterBehaviour& scene) {
        for (const Weak<FacilityBehaviour>& one : scene.Owner().Below<FacilityBehaviour>(false))
            if (!one->tiers.empty() && one->tiers.back())
                one->tiers.back()->GetWorldObjectAsync({one->Owner().World(), one->Owner()}).Forget();
    }
    // Created before the body of the constructor runs. The function set there reads it only when
    // asked.
    Ref<Dimension> general = Make<Dimension>(DimensionName::General);
};

// Compares the templates directly, without creating a scene. Places are collected by address, so
// two rooms led to the same object count once: five rooms on four objects would give 4 and not 5.
TEST_F(CentersTest, EachRoomHasItsPlace) {
    for (const EnumMember& member : MembersOf(CenterType{})) {
        auto scene = Content::Get<Template>(member.name)->Root().Get<CenterBehaviour>();
        auto blueprint = Content::Get<EntityBuilder>(fmt::format("{}Blueprint", member.name));
        auto settings = CastTo<CenterModulesSettings>(blueprint->GetComponent(TypeAlias::CenterModulesSettings));
        std::set<const SceneObject*> places;
        for (const ModuleInfo& info : settings->modules) places.insert(&scene->PlaceOf(info.config.Config()->Name()));
        EXPECT_EQ(places.size(), scene->modules.size()) << member.name;
    }
}

TEST_F(CentersTest, OneCanWalkFromTheGateIntoEachRoom) {
    ForAll([](const std::string& name, const CenterBehaviour& scene) {
        vec3 gate = scene.Owner().Find("Gate")->World().position;
        // Only a complete path counts, not one that ends as near as it can get.
        for (const Weak<SceneObject>& room : scene.modules)
            EXPECT_EQ(NavMesh::FindPath(gate, room->World().position, 0xFFFF).status, PathStatus::Complete)
                << name << ": " << room->Name();
    });
}

TEST_F(CentersTest, PeopleGetToAllPlacesAtTheEquipment) {
    ForAll([](const std::string& name, const CenterBehaviour& scene) {
        // Must come before the check, since it is the equipment that can stand in the way.
        LoadEquipment(scene);
        // The result lists what can't be reached from the gate, so an empty list is the good case.
        EXPECT_THAT(NavMeshValidator::ValidateNavMesh(scene.Owner().Find("Gate")->World().position), testing::IsEmpty())
            << name << ": nobody gets there. Something stands in the way.";
    });
}

// People at all their places, from close up:
//   WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=PlacesGallery*
struct PlacesGallery : CentersTest {
    PlacesGallery() : CentersTest({900, 900}) {}
};

TEST_F(PlacesGallery, Pictures) {
    if (!Picture::AreWanted()) return;
    Instantiate(Content::Get<Template>("Interface")->Root());  // for what flies when a hammer hits
    ForAll([&](const std::string& name, const CenterBehaviour& scene) {
        LoadEquipment(scene);
        // Keeps the people alive while the pictures are taken. Its size also picks the next look,
        // so the four take turns and the fifth person looks like the first.
        std::vector<Ref<BaseAgentController>> people;
        for (const Weak<InteractionInfo>& spot : scene.Owner().Below<InteractionInfo>(false)) {
            const char* looks[] = {"PatientDirty", "Orderly", "Cook", "Scientist"};
            people.push_back(MakePerson(*general, spot->ApproachPoint(), looks[people.size() % 4]));
            // Without an end to the wait, people would leave their places before the camera has
            // been to all rooms.
            SequenceSSM::CreateAndRun({InteractionBuilder(*spot).WaitForever().Build(*people.back())});
        }
        Camera::Newest()->size = 11;
        RunSeconds(2, 0.1);
        for (const Weak<ConstructionBehaviour>& room : scene.Owner().Below<ConstructionBehaviour>(false)) {
            CameraController::FocusOn(room->Owner().World().position);
            RunFrames(2);
            Keep(fmt::format("{} {} {}", name, room->Owner().Parent()->Name(), room->Owner().Name()));
        }
        // They live in the fixture's dimension and not in the scene, so they would still be about
        // when the next center is put up.
        for (const Ref<BaseAgentController>& person : people) person->Entity().Disable();
    });
}

// To look at them by day and by night:
//   WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=*CentersGallery*
struct CentersGallery : CentersTest, testing::WithParamInterface<ivec2> {
    CentersGallery() : CentersTest(GetParam()) {}
};
// Names the two runs by their width: 1920 is above 1000 and gives Wide, 720 gives Upright.
INSTANTIATE_TEST_SUITE_P(, CentersGallery, testing::Values(ivec2(720, 1280), ivec2(1920, 1080)),
                         [](const auto& info) { return info.param.x > 1000 ? "Wide" : "Upright"; });

TEST_P(CentersGallery, Pictures) {
    if (!Picture::AreWanted()) return;
    // One clock, made from the blueprint of the first center, serves the scenes of all of them.
    auto clock = GetOrCreateController<CenterTimeController>(*general->CreateEntity(NameHash("Center1Blueprint")));
    ForAll([&](const std::string& name, const CenterBehaviour& scene) {
        // Two camera sizes at three hours make six pictures of each center, and size and hour in
        // the name keep them apart.
        for (int size : {43, 104})
            for (int hour : {12, 19, 23}) {
                clock->SetTime(std::chrono::hours(hour));
                // Must follow the change of time, so that the materials take the light of the new
                // hour before the picture.
                scene.Owner().Get<DayNightMaterialsController>()->Activate(*clock);
                Camera::Newest()->size = float(size);
                RunFrames(2);
                Keep(fmt::format("{} {} {}", name, size, hour));
            }
    });
}
