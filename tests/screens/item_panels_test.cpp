/*
 * Checks the small panels that show items: the bubble that lists what a container holds, and the
 * panel that shows a single item and loads it over some frames. Items are generated from
 * blueprints of the test content, which the fixture holds for as long as a test runs.
 */
#include "screens/item_panels.h"

#include "engine/canvas/image.h"
#include "engine/flow/task.h"
#include "stage/test_content.h"
#include "start/all_types.h"
#include "ui/ui_test.h"

struct ItemPanelsTest : UiTest {
    // Hides the global Make inside the fixture and its tests, which is why the service below is
    // created with ::Make.
    static Ref<Utilities::IItem> Make(const char* blueprint) {
        return Content::Get<Utilities::EntityBlueprint>(blueprint)->Generate<Utilities::IItem>();
    }
    TestContent content;
};

TEST_F(ItemPanelsTest, AContainerTellsWhatIsInIt) {
    auto frame = ::Make<BubbleMasterFrameService>();
    frame->Initialize().Forget();
    Weak<SceneObject> parcel = SceneObject::New("parcel", &*Manager().expandedSafe);
    parcel->Add<Rect>()->position = {-500, 300};  // at the edge
    parcel->Add<Image>();
    Weak<BubbleInvoker> invoker = parcel->Add<BubbleInvoker>();
    invoker->bubble.name = "ItemsBubble";
    invoker->SetCustomContext(Make("TestParcel"));
    Tap("parcel");
    RunSeconds(0.4);
    Keep("ItemsBubble");
    EXPECT_TRUE(Sees("10"));
    EXPECT_TRUE(Sees("5-6"));
    Box box = Manager().GetActiveUiElement<ContainerItemPanel>()->Owner().Get<Rect>()->World();
    // The bubble belongs to a parcel far to the left, yet must not stick out of the window there.
    EXPECT_GE(box.x, 0);
    // A tap beside the bubble closes it.
    Tap(vec2(270, 100));
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("10"));
    EXPECT_FALSE(Manager().GetActiveUiElement<ContainerItemPanel>());
    frame->Disable();
}

TEST_F(ItemPanelsTest, ShownAgainAPanelHoldsOnlyTheNewItem) {
    Weak<SceneObject> object = SceneObject::New("panel", &*Manager().expandedSafe);
    Weak<ItemPanel> panel = object->Add<ItemPanel>();
    panel->itemRoot = object->Add<Rect>();
    panel->itemRoot->sizeDelta.x = 78;
    // The same item comes twice in a row, as showing it again must not leave two of it.
    for (const char* item : {"TestParcel", "TestGems", "TestGems"}) {
        panel->Show(Make(item));
        RunFrames(4);
        ASSERT_EQ(object->Children().size(), 1) << item;
    }
    EXPECT_EQ(object->Children()[0]->Scale(), vec3(0.5f));
    panel->Hide();
    panel->Show(Make("TestGems"));
    // No frame runs between Show and Hide, so an item that finishes loading afterwards must not
    // appear in the closed panel.
    panel->Hide();  // while it loads
    RunFrames(4);
    EXPECT_TRUE(object->Children().empty());
}
