/*
 * Builds the hospital stage without its people and checks that its rooms can be reached on foot.
 * The fixture collects the rooms; one test asks for a path from a fixed point to each of them, and
 * the other sends two hundred agents from room to room and lets time run until they must have
 * arrived.
 */
#include "engine/base/name_hash.h"
#include "engine/content/content.h"
#include "engine/world/animator.h"
#include "engine/world/camera.h"
#include "engine/world/nav_agent.h"
#include "stage/stage.h"

// The first hospital with two hundred people on their ways between its rooms. To look at them:
// WARDKEEPER_PICTURES=folder ./wardkeeper_tests --gtest_filter=Street*
class StreetTest : public Stage {
protected:
    StreetTest() : Stage({1080, 1920}) {
        // The binary has to lie somewhere below the folder that holds tests/content, as the search
        // climbs from it one parent at a time.
        std::filesystem::path root = std::filesystem::read_symlink("/proc/self/exe");
        while (!exists(root / "tests/content")) root = root.parent_path();
        Content::SetFolders({root / "content", root / "tests/content"});
        Weak<SceneObject> hospital = Instantiate(Content::Get<Template>("HospitalStage")->Root());
        Destroy(*hospital->Find("HospitalPeople"));  // they stand still
        for (const Ref<SceneObject>& one : hospital->Children())
            if (one->Name().starts_with("Room")) rooms.push_back(one);
    }
    ~StreetTest() override { Content::SetFolders({}); }

    std::vector<Weak<SceneObject>> rooms;
};

TEST_F(StreetTest, PeopleFindTheirWayFromTheTruckIntoEachRoom) {
    for (const Weak<SceneObject>& room : rooms)
        EXPECT_EQ(NavMesh::FindPath({16, 0, 6}, room->World().position, 0xFFFF).status, PathStatus::Complete)
            << room->Name();
}

TEST_F(StreetTest, TwoHundredWalkBetweenTheRooms) {
    const char* roles[] = {"PatientIll", "Orderly",   "PatientDirty", "Cook",
                           "Janitor",    "Scientist", "Therapist",    "PatientCured"};
    std::vector<Weak<NavAgent>> people;
    for (int i = 0; i < 200; i++) {
        // With ten rooms, person 23 would start in room 3 and go to (3 + 1 + 2) % 10 = 6: with
        // each round of the starting rooms the target moves one room further.
        size_t from = i % rooms.size(), to = (from + 1 + i / rooms.size()) % rooms.size();
        // Offsets of -2 to 2 and -3 to 3 spread those who start in the same room.
        Pose place{rooms[from]->World().position + vec3(i % 5 - 2, 0, i % 7 - 3), {}};
        Weak<SceneObject> person = Instantiate(Content::Get<Template>(roles[i % 8])->Root(), {.world = place});
        people.push_back(person->Add<NavAgent>());
        people.back()->speed = 7 + float(i % 5) * 0.5f;
        people.back()->Follow(people.back()->PathTo(rooms[to]->World().position));
        person->Get<Animator>()->Play(NameHash("Walk"), float(i % 10) / 10);
    }
    if (Picture::AreWanted()) {
        Weak<Camera> camera = SceneObject::New("Camera")->Add<Camera>();
        quat rotation = Turn({45, 135, 0});
        camera->Owner().SetLocal({vec3(38, 0, -41) - rotation * vec3(0, 0, 500), rotation});
        camera->size = 43;
        RunSeconds(4, 0.1);
        Look().Keep("Street");
        Destroy(camera->Owner());
    }
    RunSeconds(40, 0.5);
    for (const Weak<NavAgent>& one : people) EXPECT_EQ(one->Remaining(), 0) << one->Owner().Name();
}
