/*
 * Builds small trees of canvases on a stage of 1080 by 1920 and checks which object the pointer
 * hits and which pixels are drawn. Each test starts with a Root that fills the stage, and new
 * objects cover their parent, so whatever lies on top decides the answer. Pointer tests ask
 * Canvas::Pick, while drawing tests read single pixels of the picture that Look returns.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/image.h"
#include "engine/canvas/interface.h"
#include "stage/stage.h"

struct CanvasTest : Stage {
    CanvasTest() : Stage({1080, 1920}) { root = &NewImage("Root", nullptr); }

    // Covers its parent, in a colour of its own.
    SceneObject& NewImage(const std::string& name, SceneObject* parent, Color color = White) {
        SceneObject& object = *SceneObject::New(name, parent);
        Rect& rect = *object.Add<Rect>();
        rect.anchorMin = vec2(0);
        rect.anchorMax = vec2(1);
        rect.sizeDelta = vec2(0);
        if (!parent) {
            object.Add<Canvas>();
            object.Add<Raycaster>();
        }
        object.Add<Image>()->color = color;
        return object;
    }
    SceneObject& NewCanvas(const std::string& name, std::optional<int> order, SceneObject* parent,
                           Color color = White) {
        SceneObject& object = NewImage(name, parent, color);
        // NewImage has already given these two to an object without a parent, so only children get
        // them here.
        if (parent) object.Add<Canvas>(), object.Add<Raycaster>();
        // Without a number the canvas is ordered by its place in the tree.
        object.Get<Canvas>()->sortingOrder = order;
        return object;
    }
    std::string Top(vec2 pixel = {540, 960}) {
        Weak<SceneObject> hit = Canvas::Pick(pixel);
        return hit ? hit->Name() : "";
    }
    SceneObject* root;
};

TEST_F(CanvasTest, OrdersCanvasesByNumberAndThenByPlace) {
    SceneObject& game = NewCanvas("Game", 0, nullptr);
    NewCanvas("Gems", 15, &game);
    SceneObject& lifted = NewCanvas("Lifted", 10000, &game);
    SceneObject& screens = NewCanvas("Screens", 10, nullptr);
    NewCanvas("Store", {}, &screens);
    NewCanvas("ChestPopup", {}, &screens);
    NewCanvas("Tutorial", 200, nullptr);

    // Numbers count across the whole stage: Lifted lies inside Game, whose own 0 doesn't hold it
    // below Tutorial's 200.
    EXPECT_EQ(Top(), "Lifted");
    Destroy(lifted);
    EXPECT_EQ(Top(), "Tutorial");
    Find("Tutorial").SetActive(false);
    EXPECT_EQ(Top(), "Gems");
    Find("Gems").SetActive(false);
    // Neither child of Screens has a number, so the later sibling is on top.
    EXPECT_EQ(Top(), "ChestPopup");
    // -1 is the last place, which puts Store above ChestPopup.
    Find("Store").SetSiblingIndex(-1);
    EXPECT_EQ(Top(), "Store");
}

TEST_F(CanvasTest, NobodyDrawsWhatLiesBelowACover) {
    SceneObject& game = NewCanvas("Game", 10, nullptr);
    SceneObject& loading = NewCanvas("Loading", 20, nullptr);
    auto looksNew = [] {
        bool isNew = Interface::Prepare();
        Interface::Draw();
        return isNew;
    };
    // Multiplying gives a new colour at each call, so there is a real change each time.
    auto recolor = [](SceneObject& object) { object.Get<Image>()->color *= 0.9f; };
    Interface::SetCover(loading.Get<Canvas>());
    for (int i = 0; i < 2; i++) looksNew();  // the first frame of a program doesn't know its graphics card yet
    recolor(game);
    // Game has 10 and lies below the cover with 20, so its new colour calls for no new picture.
    EXPECT_FALSE(looksNew());
    recolor(loading);
    EXPECT_TRUE(looksNew());
    Interface::SetCover({});
    EXPECT_TRUE(looksNew()) << "what was below is there again";
    recolor(game);
    EXPECT_TRUE(looksNew());
}

TEST_F(CanvasTest, WhatDoesNotTakeThePointerLetsItThrough) {
    struct Case {
        const char* name;
        std::function<void(SceneObject&)> change;
    };
    // Each case takes away one thing that the pointer needs, and the hit must then fall through to
    // Root.
    const Case cases[] = {
        {"canvas off", [](SceneObject& object) { object.Get<Canvas>()->SetEnabled(false); }},
        {"no raycaster", [](SceneObject& object) { Destroy(*object.Get<Raycaster>()); }},
        {"group lets through", [](SceneObject& object) { object.Add<CanvasGroup>()->blocksPointer = false; }},
        {"graphic lets through", [](SceneObject& object) { object.Get<Image>()->takesPointer = false; }},
        {"masked away",
         [&](SceneObject& object) {
             Rect& mask = *Rect::Of(NewImage("Mask", root));
             // The mask's own image would take the pointer before Root does.
             Destroy(*mask.Owner().Get<Image>());
             mask.Owner().Add<RectMask>();
             // The mask covers 768 of 1920 rows and the pointer is at the middle, 960, outside of
             // it.
             mask.anchorMax.y = 0.4f;
             Destroy(*object.Get<Canvas>());
             // Keeping its place in the world leaves the object under the pointer, so it is the
             // mask alone that takes it away.
             object.SetParent(&mask.Owner(), Keep::World);
         }},
    };
    for (const Case& one : cases) {
        SceneObject& object = NewCanvas("Cover", {}, root);
        EXPECT_EQ(Top(), "Cover");
        one.change(object);
        EXPECT_EQ(Top(), "Root") << one.name;
        Destroy(object);
    }
    root->Add<CanvasGroup>()->alpha = 0;
    EXPECT_EQ(Top(), "Root") << "unseen, but there";
}

TEST_F(CanvasTest, ALiftedCanvasLeavesTheMasksAboveButFadesWithTheGroups) {
    root->Get<Image>()->color = Color(0, 0, 0, 1);
    SceneObject& masked = NewImage("Masked", root, Color(0, 0, 1, 1));
    // Anchors count from the bottom and pixels from the top, so the mask covers rows 960 to 1920.
    // Inside is twice as high as its parent and would fill the stage without the mask.
    Rect::Of(masked)->anchorMax.y = 0.5f;
    masked.Add<RectMask>();
    masked.Add<CanvasGroup>()->alpha = 0.5f;
    SceneObject& inside = NewCanvas("Inside", {}, &masked, Color(1, 0, 0, 1));
    Rect::Of(inside)->anchorMax.y = 2;

    auto red = [&](int y) { return Look().At({540, y}).r; };
    EXPECT_NEAR(red(480), 0, 0.01) << "above the mask";
    EXPECT_NEAR(red(1440), 0.5, 0.01);
    inside.Get<Canvas>()->sortingOrder = 5;
    // With a number the canvas leaves the mask and shows at row 480 too, but the group's alpha
    // still halves its red.
    EXPECT_NEAR(red(480), 0.5, 0.01);
}

// Tints the upper corners red and the lower ones blue; the colours between them come from blending
// across the mesh.
struct Gradient : MeshEffect {
    void Modify(std::span<Vertex> vertices, const Box& box) override {
        for (Vertex& vertex : vertices)
            vertex.color *= vertex.position.y > box.y + box.height / 2 ? Color(1, 0, 0, 1) : Color(0, 0, 1, 1);
    }
};

TEST_F(CanvasTest, AMeshEffectColoursCorners) {
    root->Add<Gradient>();
    Picture picture = Look();
    // Ten rows from the edge the blend has moved by about 10 / 1920, or 0.005, so 0.98 leaves
    // room.
    EXPECT_GT(picture.At({540, 10}).r, 0.98);
    EXPECT_GT(picture.At({540, 1910}).b, 0.98);
}

TEST_F(CanvasTest, FillsTheSharePictureIsAskedFor) {
    // White on black, so the red channel alone tells whether a point is filled.
    root->Get<Image>()->color = Color(0, 0, 0, 1);
    Image& image = *NewImage("Filled", root).Get<Image>();
    auto share = [&](ImageType type, float amount) {
        image.type = type;
        image.fillAmount = amount;
        Picture picture = Look();
        int lit = 0;
        for (int y = 0; y < 1920; y += 40)
            for (int x = 0; x < 1080; x += 40) lit += picture.At({x, y}).r > 0.5f;
        // A point every 40 pixels makes 48 rows of 27. A quarter of the width is 270 pixels and
        // holds 7 columns, 7 / 27 = 0.259, hence the tolerance.
        return lit / (48 * 27.f);
    };
    EXPECT_NEAR(share(ImageType::FilledRight, 0.25f), 0.25, 0.02);
    EXPECT_NEAR(share(ImageType::FilledClockwise, 0.5f), 0.5, 0.02);
    // An amount above 1 fills everything, and NaN fills nothing.
    EXPECT_EQ(share(ImageType::FilledRight, 7), 1);
    EXPECT_EQ(share(ImageType::FilledRight, NAN), 0);
}
