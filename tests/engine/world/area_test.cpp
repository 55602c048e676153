/*
 * Checks boxes in the world: which ClickArea a ray meets first, and when a TriggerVolume tells
 * that a TriggerBody came or left. Put places a box of either kind. The volume tests collect names
 * in a story and empty it after each check, so each one sees only what is new.
 */
#include "engine/world/click_area.h"
#include "engine/world/motion.h"
#include "engine/world/trigger_volume.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

namespace {

struct AreaTest : EngineTest {
    AreaTest() { Motion::Start(); }
    template <class T>
    Weak<T> Put(std::string name, vec3 at, vec3 size, vec3 turn = vec3(0)) {
        Weak<SceneObject> object = SceneObject::New(std::move(name));
        object->SetLocal({at, Turn(turn)});
        Weak<T> area = object->Add<T>();
        area->size = size;
        return area;
    }
};

}  // namespace

TEST_F(AreaTest, NearestAreaUnderTheRayTakesTheClick) {
    Put<ClickArea>("far", {0, 0, 10}, vec3(4));
    // Turned by 45 degrees, the box of 8 by 1 reaches (4 + 0.5) * 0.707 = 3.18 to the side, so a
    // ray at 3.5 misses it.
    Weak<ClickArea> near = Put<ClickArea>("near", {0, 0, 5}, {8, 1, 1}, {0, 45, 0});
    auto under = [](vec3 from) {
        Weak<SceneObject> found = ClickArea::Under({from, {0, 0, 1}});
        return found ? found->Name() : "";
    };
    EXPECT_EQ(under({0, 0, -20}), "near");
    EXPECT_EQ(under({3.5, 0, -20}), "");  // the box is turned: too short here
    EXPECT_EQ(under({0, 1, -20}), "far");
    EXPECT_EQ(under({0, 0, 20}), "");  // all behind
    near->SetEnabled(false);
    EXPECT_EQ(under({0, 0, -20}), "far");
}

TEST_F(AreaTest, VolumeTellsWhoComesAndWhoLeavesHoweverTheyDo) {
    Weak<TriggerVolume> door = Put<TriggerVolume>("door", {10, 0, 0}, {4, 4, 2});
    std::vector<std::string> story;
    Subscriptions subscriptions;
    subscriptions +=
        door->OnEnter().Subscribe([&](const Weak<TriggerBody>& body) { story.push_back("+" + body->Owner().Name()); });
    subscriptions +=
        door->OnExit().Subscribe([&](const Weak<TriggerBody>& body) { story.push_back("-" + body->Owner().Name()); });
    std::vector<Weak<SceneObject>> people;
    for (const char* name : {"a", "b", "c"}) {
        people.push_back(SceneObject::New(name));
        // The body sits on a child, so moving the person moves it only through its parent.
        SceneObject::New(name, people.back().Get())->Add<TriggerBody>();
    }
    RunFrames(1);
    // The door spans 8 to 12 in x and -1 to 1 in z, so z = 0.5 is inside and 1.5 is outside.
    for (const Weak<SceneObject>& person : people) person->SetPosition({9, 1, 0.5});
    RunFrames(2);
    EXPECT_THAT(std::exchange(story, {}), ElementsAre("+a", "+b", "+c"));
    people[1]->SetPosition({9, 1, 1.5});
    RunFrames(1);
    // No frame follows: the exit is told at once, while the handler can still read the name.
    Destroy(*people[0]);
    EXPECT_THAT(std::exchange(story, {}), ElementsAre("-b", "-a"));
    door->SetEnabled(false);
    RunFrames(1);
    door->SetEnabled(true);
    RunFrames(1);
    EXPECT_THAT(std::exchange(story, {}), ElementsAre("-c", "+c"));
    for (float away : {30, 0}) {  // it moves itself, while he stands
        door->Owner().SetPosition({10 + away, 0, 0});
        RunFrames(2);
    }
    EXPECT_THAT(story, ElementsAre("-c", "+c"));
}
