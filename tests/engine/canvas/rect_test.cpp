/*
 * Checks where a Rect lands in window pixels, given its anchors, pivot, size and parent, and that
 * its position and its object's pose follow each other. Boxes count from the lower left corner of
 * the window. The fixture's window of 1080 by 1920 makes a unit a pixel; ScalingTest takes other
 * windows to check the scale itself.
 */
#include "engine/canvas/canvas.h"
#include "engine/scene/instantiate.h"
#include "stage/stage.h"

namespace {
SceneObject& NewCanvas() {
    SceneObject& object = *SceneObject::New("Canvas");
    object.Add<Rect>();
    object.Add<Canvas>();
    object.Add<Raycaster>();
    return object;
}
Rect& NewRect(SceneObject& parent) { return *SceneObject::New("Rect", &parent)->Add<Rect>(); }
void ExpectBox(const Box& box, Box expected) {
    EXPECT_NEAR(box.x, expected.x, 0.01);
    EXPECT_NEAR(box.y, expected.y, 0.01);
    EXPECT_NEAR(box.width, expected.width, 0.01);
    EXPECT_NEAR(box.height, expected.height, 0.01);
}
}  // namespace

struct RectTest : Stage {
    RectTest() : Stage({1080, 1920}) {}
};

TEST_F(RectTest, StretchesWithItsParentAroundItsPivot) {
    Rect& rect = NewRect(NewCanvas());
    rect.anchorMin = vec2(0);
    rect.anchorMax = vec2(1);
    rect.pivot = vec2(0.5f, 1 / 3.f);
    rect.sizeDelta = vec2(0, -120);
    // The height is 1920 - 120 = 1800. The pivot at a third splits the missing 120 into 40 below
    // and 80 above.
    ExpectBox(rect.World(), {0, 40, 1080, 1800});
}

TEST_F(RectTest, InsetsPlaceTheEdgesWhateverThePivot) {
    SceneObject& canvas = NewCanvas();
    for (vec2 pivot : {vec2(0), vec2(0.5f), vec2(1, 0.2f)}) {
        Rect& panel = NewRect(canvas);
        panel.pivot = pivot;
        panel.SetInset(Edge::Left, 350, 300);
        panel.SetInset(Edge::Top, 686, 475);
        // The top inset counts from above, the box from below: 1920 - 686 - 475 = 759.
        ExpectBox(panel.World(), {350, 1920 - 686 - 475, 300, 475});
    }
}

TEST_F(RectTest, KeepsItsAnchorsWhenItsSizeIsSet) {
    Rect& rect = NewRect(NewCanvas());
    rect.anchorMax = vec2(1);
    rect.SetSize(Axis::X, 300);
    rect.SetSize(Axis::Y, 200);
    EXPECT_EQ(rect.Size(), vec2(300, 200));
    EXPECT_EQ(rect.anchorMax, vec2(1));
}

TEST_F(RectTest, FollowsThePoseOfItsObjectAndTheOtherWayRound) {
    SceneObject& canvas = NewCanvas();
    Rect& parent = NewRect(canvas);
    parent.position = vec2(100, 50);
    Rect& rect = NewRect(parent.Owner());
    rect.anchorMin = rect.anchorMax = vec2(0);

    rect.position = vec2(30, 20);
    // The parent is 100 wide and high with its pivot in the middle, so its lower left corner lies
    // at -50: 30 - 50 = -20 and 20 - 50 = -30.
    EXPECT_EQ(vec2(rect.Owner().Local().position), vec2(-20, -30));
    vec3 place = rect.Owner().Local().position;
    rect.Owner().SetPosition({place.x, 0, 0});  // one axis alone
    EXPECT_EQ(rect.position, vec2(30, 50));

    vec3 before = rect.Owner().World().position;
    rect.Owner().SetParent(&canvas, Keep::World);
    EXPECT_LT(glm::distance(rect.Owner().World().position, before), 0.01f);
    // The anchors now lie in the canvas's lower left corner, which is the world origin, so both
    // positions are the same.
    EXPECT_EQ(rect.position, vec2(before));

    Weak<SceneObject> copy = Instantiate(rect.Owner(), {.parent = &canvas, .world = Pose{{700, 800, 0}}});
    EXPECT_LT(glm::distance(copy->World().position, vec3(700, 800, 0)), 0.01f);
}

struct WindowCase {
    ivec2 window;
    float pixels, units;
};
class ScalingTest : public Stage, public testing::WithParamInterface<WindowCase> {
protected:
    ScalingTest() : Stage(GetParam().window) {}
};

TEST_P(ScalingTest, FitsTheReferenceIntoEveryWindow) {
    SceneObject& canvas = NewCanvas();
    EXPECT_NEAR(GetParam().pixels / Canvas::PixelsPerUnit(), GetParam().units, 0.01);
    ExpectBox(Rect::Of(canvas)->World(), {0, 0, float(GetParam().window.x), float(GetParam().window.y)});

    Rect& rect = NewRect(canvas);
    rect.anchorMin = rect.anchorMax = vec2(0.25f, 0.75f);
    EXPECT_LT(glm::distance(vec2(rect.Owner().World().position), vec2(GetParam().window) * vec2(0.25f, 0.75f)), 0.01f);
}

// The scale is the smaller of width / 1080 and height / 1920, so the reference fits whole: 1440 /
// 1080 = 4/3 turns 100 pixels into 75 units, and 960 / 1920 = 1/2 turns 2 into 4.
INSTANTIATE_TEST_SUITE_P(Windows, ScalingTest,
                         testing::Values(WindowCase{{1440, 3000}, 100, 75}, WindowCase{{1600, 960}, 2, 4},
                                         WindowCase{{1920, 1080}, 1080, 1920}));
