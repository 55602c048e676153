/*
 * Checks where a bubble is placed beside its anchor, which arrow points back at it, and how a
 * container takes its size from its content. Align is given a wished side, the anchor and a frame,
 * and may settle on another side when there is too little room. All expected places are in pixels
 * of the world, with y growing upwards.
 */
#include "ui/bubbles.h"
#include "engine/canvas/layout.h"
#include "ui/ui_test.h"

namespace {

// A bubble of 100 x 60 pixels in a frame of 540 x 960.
struct BubblesTest : UiTest {
    BubblesTest() {
        bubble = SceneObject::New("bubble", &*Manager().expandedSafe)->Add<Rect>();
        // The canvas is drawn at half scale, so 200 x 120 units become 100 x 60 pixels.
        bubble->sizeDelta = {200, 120};
        align = bubble->Owner().Add<BubbleAlignBehaviour>();
        arrows = bubble->Owner().Add<ArrowPositionHandler>();
        for (Weak<SceneObject>* arrow :
             {&arrows->upperArrow, &arrows->bottomArrow, &arrows->leftArrow, &arrows->rightArrow}) {
            *arrow = SceneObject::New("arrow", &bubble->Owner());
            (*arrow)->Add<Rect>();
        }
    }
    AlignData Align(AlignMode wished, Box anchor, Box frame = {0, 0, 540, 960}) {
        // 10 is the gap between anchor and bubble, 20 the margin kept to the frame. Align writes
        // the side it chose back into the data, so the caller can read it there.
        AlignData data{wished, anchor, 10, frame, 20};
        align->Align(data);
        return data;
    }
    Weak<Rect> bubble;
    Weak<BubbleAlignBehaviour> align;
    Weak<ArrowPositionHandler> arrows;
};

}  // namespace

TEST_F(BubblesTest, OpensWhereThereIsRoom) {
    using enum AlignMode;
    struct Case {
        AlignMode wished;
        Box anchor;
        AlignMode chosen;
        Box place;
    };
    // In the first case x is the anchor's centre less half the bubble, 270 - 50 = 220, and y is
    // its top plus the gap, 440 + 10 = 450.
    for (Case one : {Case{Top, {250, 400, 40, 40}, Top, {220, 450, 100, 60}},
                     {Left, {250, 400, 40, 40}, Left, {140, 390, 100, 60}},
                     {Top, {250, 840, 40, 40}, Bottom, {220, 770, 100, 60}},     // exactly as tall as the room above
                     {Bottom, {0, 400, 40, 40}, Bottom, {20, 330, 100, 60}},     // at the edge: moves aside,
                     {Right, {400, 300, 140, 40}, Top, {420, 350, 100, 60}}}) {  // or over, where most is free
        Align(one.wished, one.anchor);
        EXPECT_EQ(bubble->World(), one.place) << one.anchor.x << ", " << one.anchor.y;
    }
    // The frame leaves 50 pixels on every side of the anchor, so no side is freer and Top is
    // taken.
    EXPECT_EQ(Align(Right, {250, 250, 40, 40}, {200, 200, 140, 140}).mode, Top);  // all four alike
}

TEST_F(BubblesTest, OneArrowPointsAtTheAnchor) {
    Align(AlignMode::Bottom, {0, 400, 40, 40});
    EXPECT_TRUE(arrows->upperArrow->Active());
    for (const auto& arrow : {arrows->bottomArrow, arrows->leftArrow, arrows->rightArrow})
        EXPECT_FALSE(arrow->Active());
    // A bubble below points up. It was pushed aside to x = 20, but the arrow still aims at the
    // anchor's centre, 0 + 20.
    EXPECT_FLOAT_EQ(arrows->upperArrow->World().position.x, 20);
    Align(AlignMode::Right, {50, 400, 40, 40});
    EXPECT_TRUE(arrows->leftArrow->Active());
    EXPECT_FLOAT_EQ(arrows->leftArrow->World().position.y, 420);
}

TEST_F(BubblesTest, OuterSizeFollowsTheInnerWithinLimits) {
    Weak<Rect> inner = SceneObject::New("inner", &bubble->Owner())->Add<Rect>();
    Weak<SceneObject> object = SceneObject::New("fitter");
    // The object stays inactive until all fields are set, so the fitter is not enabled half
    // filled.
    object->SetActive(false);
    Weak<OuterContentFitter> fitter = object->Add<OuterContentFitter>();
    fitter->outer = bubble;
    fitter->inner = inner;
    fitter->min = 100;
    fitter->max = 130;
    fitter->paddings = 20;
    object->SetActive(true);
    // Padding is added first, then the limits apply: 120 + 20 is cut to 130, 50 + 20 raised to
    // 100, and 90 + 20 = 110 fits.
    for (auto [content, size] : {std::pair(120, 130), {50, 100}, {90, 110}}) {
        inner->sizeDelta.x = float(content);
        RunFrames(1);
        EXPECT_EQ(bubble->Size().x, size);
    }
    Weak<LayoutElement> layout = object->Add<LayoutElement>();
    fitter->layoutElement = layout;
    inner->sizeDelta.x = 0;
    RunFrames(1);
    EXPECT_EQ(layout->preferred.x, 100);
    // Once a layout element is given, it receives the size (0 + 20, raised to 100) and the outer
    // rect keeps its last 110.
    EXPECT_EQ(bubble->Size().x, 110);
}
