/*
 * Checks two kinds of helpers: searches through a tree of scene objects, and small calculations on
 * sizes and factors. The tree has two objects named "room" at different depths, so the order of
 * the search shows in the result.
 */
#include "app/game_messages.h"
#include "core/util/math_helper.h"
#include "core/util/world_object_extensions.h"

#include "stage/engine_test.h"

using namespace WorldObjectExtensions;
using testing::ElementsAre;

namespace {

struct Lamp : Behaviour {};
struct Wall : Behaviour {};

using HelpersTest = EngineTest;

TEST_F(HelpersTest, SearchesGoLevelByLevelAndStopAtWalls) {
    Weak<SceneObject> house = SceneObject::New("house"), hall = SceneObject::New("hall", house.Get()),
                      niche = SceneObject::New("niche", hall.Get()), room = SceneObject::New("room", house.Get()),
                      deepRoom = SceneObject::New("room", niche.Get()), bed = SceneObject::New("bed", room.Get());
    // From the house, the room directly below it is found before the one two levels deeper, though
    // the hall that holds the deeper one was created first.
    EXPECT_EQ(FindGrandChild(*house, "room"), room);
    EXPECT_EQ(FindGrandChild(*hall, "room"), deepRoom);
    EXPECT_FALSE(FindGrandChild(*room, "hall"));

    for (SceneObject* object : {&*house, &*hall, &*niche, &*bed}) GetOrAddComponent<Lamp>(*object);
    EXPECT_EQ(GetOrAddComponent<Lamp>(*bed), bed->Get<Lamp>());
    house->Add<Wall>();
    hall->Add<Wall>();
    using Lamps = std::vector<Weak<Lamp>>;
    // The wall on the starting object is ignored. The wall on the hall hides its own lamp and the
    // niche's, which leaves two of the four.
    EXPECT_EQ((GetComponentsInHierarchyBelow<Lamp, Wall>(*house)), (Lamps{house->Get<Lamp>(), bed->Get<Lamp>()}));
    EXPECT_EQ(GetComponentsInHierarchyBelow<Lamp>(*house).size(), 4u);
}

TEST(MathHelper, MeasuresFacesAndPercentages) {
    EXPECT_EQ(MathHelper::TwoDimensionFakeVolume({1, 1, 5}), 5);
    // The two longest sides are multiplied: 4 * 3 = 12, and the 2 is left out.
    EXPECT_EQ(MathHelper::TwoDimensionFakeVolume({4, 3, 2}), 12);
    EXPECT_EQ(MathHelper::PercentageFromFactor(1.25f), 25);
    // 1.125 is exact in a float, so this is 12.5 per cent, and it becomes 12 rather than 13.
    EXPECT_EQ(MathHelper::PercentageFromFactor(1.125f), 12);
    EXPECT_EQ(MathHelper::PercentageFromFactor(0.9f), -10);
}

}  // namespace
