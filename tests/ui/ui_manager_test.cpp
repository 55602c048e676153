#include "ui/ui_manager.h"

#include "core/state_machines/sequence_ssm.h"
#include "engine/content/register.h"
#include "stage/test_content.h"
#include "ui/ui_states.h"
#include "ui/ui_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> story;

// Refuses everything but numbers; -1 closes it at once.
struct NumberScreen : ElementOf<int> {
    ::UiElementType type{};
    MORE_FIELDS(UIElement, type);
    ::UiElementType UiElementType() const override { return type; }
    void OnShow(const int& number) override {
        story.push_back(fmt::format("{} {}", type, number));
        if (number < 0) Hide();
    }
};

struct UiManagerTest : UiTest {
    TestContent content;
    UiManagerTest() {
        Register<NumberScreen>();
        story.clear();
        Manager().elementInfos = {{UiElementType::Store, {}, false, {"TestStore"}},
                                  {UiElementType::Rate, {}, true, {"TestRate"}},
                                  {UiElementType::Stats, {}, false, {"TestStats"}},
                                  {UiElementType::Skins, {}, false, {"NoSuchScreen"}}};
        Manager().Initialize();
    }
    Ref<UiCommand> Command(UiElementType type, int context) {
        return UiCommand::FromType(type, context)->Callback([=](UIElement* shown) {
            if (!shown) story.push_back(fmt::format("{} refused", type));
        });
    }
    void Open(UiElementType type, int context = 0) {
        Manager().ShowUiElement(type, context);
        RunFrames(4);
    }
};

}  // namespace

TEST_F(UiManagerTest, RequestsOfOneFrameRunByPriority) {
    Open(UiElementType::Rate);
    story.clear();
    for (int priority : {0, 100, 50, 100})
        Command(UiElementType::Rate, priority)->SetPriority(priority)->EnqueueCommand();
    RunFrames(1);
    EXPECT_THAT(story, ElementsAre("Rate 100", "Rate 100", "Rate 50", "Rate 0"));
}

TEST_F(UiManagerTest, WhileOneIsLoadingOthersAreRefusedOrWait) {
    Command(UiElementType::Store, 1)->EnqueueCommand();
    Command(UiElementType::Store, 2)->EnqueueCommand();
    Command(UiElementType::Store, 3)->Persistent()->EnqueueCommand();
    RunFrames(5);
    EXPECT_THAT(story, ElementsAre("Store refused", "Store 1", "Store 3"));
}

TEST_F(UiManagerTest, LockingScreenKeepsOthersAwayUntilItCloses) {
    Open(UiElementType::Store);
    EXPECT_TRUE(Manager().IsLocked());
    Command(UiElementType::Stats, 1)->EnqueueCommand();
    Command(UiElementType::Stats, 2)->Persistent()->EnqueueCommand();
    Command(UiElementType::Rate, 3)->EnqueueCommand();  // may lie beside it
    RunFrames(4);
    EXPECT_THAT(story, ElementsAre("Store 0", "Stats refused", "Rate 3"));
    Manager().HideUiElement(UiElementType::Store);
    RunFrames(4);
    EXPECT_EQ(story.back(), "Stats 2");
}

TEST_F(UiManagerTest, WhateverGoesWrongLeavesItFreeForTheNextScreen) {
    Command(UiElementType::Skins, 1)->EnqueueCommand();  // can't be loaded
    RunFrames(4);
    EXPECT_EQ(TakeErrors().size(), 1u);
    UiCommand::FromType(UiElementType::Store, std::string("no number"))
        ->Callback([](UIElement* shown) { story.push_back(shown ? "shown" : "context refused"); })
        ->EnqueueCommand();
    RunFrames(4);
    Command(UiElementType::Store, -1)->EnqueueCommand();  // closes itself while it is shown
    RunFrames(4);
    EXPECT_THAT(story, ElementsAre("Skins refused", "context refused", "Store -1", "Store refused"));
    EXPECT_FALSE(Manager().LockedOrPreparing());
    Open(UiElementType::Stats, 5);
    EXPECT_EQ(story.back(), "Stats 5");
}

TEST_F(UiManagerTest, HidingAllRejectsWhatWaitsAndWhatIsLoading) {
    Open(UiElementType::Rate);
    story.clear();
    Command(UiElementType::Store, 1)->EnqueueCommand();
    RunFrames(1);
    Command(UiElementType::Stats, 2)->Persistent()->EnqueueCommand();
    Manager().HideAllElements();
    RunFrames(4);
    EXPECT_THAT(story, ElementsAre("Stats refused", "Store refused"));
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Rate));
}

TEST_F(UiManagerTest, SequenceGoesOnWhenItsScreenIsThere) {
    Ref<SequenceSSM> sequence = SequenceSSM::CreateAndRun({Make<ShowUiElements>(UiElementType::Store, 4)});
    RunFrames(1);
    EXPECT_FALSE(sequence->IsFinished());
    RunFrames(4);
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Store));
}

TEST_F(UiManagerTest, ClosedPopupIsFreedAfterThreeSeconds) {
    Open(UiElementType::Store);
    Weak<UIElement> store = Manager().GetActiveUiElement(UiElementType::Store);
    store->Hide();
    RunSeconds(2.5);
    EXPECT_TRUE(store);
    RunSeconds(1);
    EXPECT_FALSE(store);
    Open(UiElementType::Store, 6);
    EXPECT_EQ(story.back(), "Store 6");
}
