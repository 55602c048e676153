/*
 * Sends requests for screens to the interface manager and checks which of them are shown, wait or
 * are refused. The fixture gives the manager a list of four screen types, a request is put in its
 * queue, and frames are run so that the screen can be loaded and filled. The outcome lands in the
 * shared story: the screen writes its type and number, and the callback writes a refusal when it
 * gets no element. Mistakes are reported as errors, which a test takes out with TakeErrors and
 * counts.
 */
#include "ui/ui_manager.h"

#include "core/state_machines/sequence_ssm.h"
#include "core/util/world_object_extensions.h"
#include "engine/content/register.h"
#include "stage/test_content.h"
#include "ui/player_hands.h"
#include "ui/screen_request.h"
#include "ui/ui_states.h"
#include "ui/ui_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> story;

// Refuses everything but numbers; -1 closes it at once, -2 is its mistake.
struct NumberScreen : ElementOf<int> {
    ::UiElementType type{};
    MORE_FIELDS(UIElement, type);
    ::UiElementType UiElementType() const override { return type; }
    // The line is written before the mistake or the hiding, so the story tells that the screen was
    // reached even if its request is then refused.
    void OnShow(const int& number) override {
        story.push_back(fmt::format("{} {}", type, number));
        if (number == -2) throw Error("a mistake");
        if (number < 0) Hide();
    }
};

struct UiManagerTest : UiTest {
    TestContent content;
    UiManagerTest() {
        Register<NumberScreen>();
        story.clear();
        // Rate alone has true as its third value, and it alone may lie beside an open screen that
        // keeps the others away. The order counts, since a test reaches into this list by index: 1
        // is Rate, 2 is Stats.
        Manager().elementInfos = {{UiElementType::Store, {}, false, {"TestStore"}},
                                  {UiElementType::Rate, {}, true, {"TestRate"}},
                                  {UiElementType::Stats, {}, false, {"TestStats"}},
                                  {UiElementType::Skins, {}, false, {"NoSuchScreen"}}};
        // The base class has already called this once, but the list was replaced since then.
        Manager().Initialize();
    }
    Ref<UiCommand> Command(UiElementType type, int context) {
        // Captured by copy, because the answer may come long after this function has returned.
        return UiCommand::FromType(type, context)->Callback([=](UIElement* shown) {
            if (!shown) story.push_back(fmt::format("{} refused", type));
        });
    }
    void Open(UiElementType type, int context = 0) {
        Manager().ShowUiElement(type, context);
        // Four frames are enough for a request to be taken up and its screen to be loaded and
        // filled.
        RunFrames(4);
    }
};

}  // namespace

TEST_F(UiManagerTest, RequestsOfOneFrameRunByPriority) {
    // With Rate already open, each request below only fills it anew, so all four can run in a
    // single frame.
    Open(UiElementType::Rate);
    story.clear();
    // The priority is also the context, so the story shows the order in which the requests ran and
    // not the one in which they were made.
    for (int priority : {0, 100, 50, 100})
        Command(UiElementType::Rate, priority)->SetPriority(priority)->EnqueueCommand();
    RunFrames(1);
    EXPECT_THAT(story, ElementsAre("Rate 100", "Rate 100", "Rate 50", "Rate 0"));

    story.clear();
    // Store is asked for first but has the lower priority, 45 against 50. Stats then keeps it
    // away, and being persistent it waits instead of being refused until Stats is hidden.
    Command(UiElementType::Store, 1)->SetPriority(45)->Persistent()->EnqueueCommand();
    Command(UiElementType::Stats, 2)->SetPriority(50)->Persistent()->EnqueueCommand();
    RunSeconds(0.5);
    EXPECT_THAT(story, ElementsAre("Stats 2"));
    Manager().HideUiElement(UiElementType::Stats);
    RunSeconds(0.5);
    EXPECT_THAT(story, ElementsAre("Stats 2", "Store 1"));
}

TEST_F(UiManagerTest, WhileOneIsLoadingOthersAreRefusedOrWait) {
    Command(UiElementType::Store, 1)->EnqueueCommand();
    // The first request is still being dealt with, so this one is refused before "Store 1" is even
    // written. The third is persistent: it waits and then fills the same screen.
    Command(UiElementType::Store, 2)->EnqueueCommand();
    Command(UiElementType::Store, 3)->Persistent()->EnqueueCommand();
    RunFrames(5);
    EXPECT_THAT(story, ElementsAre("Store refused", "Store 1", "Store 3"));
}

TEST_F(UiManagerTest, LockingScreenKeepsOthersAwayUntilItCloses) {
    Open(UiElementType::Store);
    EXPECT_TRUE(Manager().IsLocked());
    Command(UiElementType::Stats, 1)->EnqueueCommand();
    // The same screen as the line before, but persistent: it outlasts the lock and comes once
    // Store is hidden.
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
    // The screen takes an int, so a string can't fill it. The callback then gets null, just as
    // when nothing could be loaded.
    UiCommand::FromType(UiElementType::Store, std::string("no number"))
        ->Callback([](UIElement* shown) { story.push_back(shown ? "shown" : "context refused"); })
        ->EnqueueCommand();
    RunFrames(4);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("NumberScreen can't be shown with")));
    Command(UiElementType::Store, -1)->EnqueueCommand();  // closes itself while it is shown
    RunFrames(4);
    Command(UiElementType::Store, -2)->EnqueueCommand();
    RunFrames(4);
    // One error for the last two requests: a screen that closes itself is refused without one, and
    // only the throwing screen is reported.
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_THAT(story, ElementsAre("Skins refused", "context refused", "Store -1", "Store refused", "Store -2",
                                   "Store refused"));
    // After four failures nothing may be left behind, neither a request that still counts nor a
    // half-made screen in the container.
    EXPECT_TRUE(Manager().IsNothingRead());
    EXPECT_THAT(Manager().expandedSafe->Children(), IsEmpty()) << "what never was shown lies above all others";
    Open(UiElementType::Stats, 5);
    EXPECT_EQ(story.back(), "Stats 5");
}

TEST_F(UiManagerTest, AMistakeIsToldOnceAndNotAskedForAgain) {
    ScreenRequest missing, mistaken;
    // The list has no such type. Three seconds leave room for asking again, so a single error
    // shows that the request was given up.
    missing.Ask([] { return UiCommand::FromType(UiElementType::VaultScreen); });
    RunSeconds(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no screen VaultScreen")));
    Open(UiElementType::Rate);
    // Rate is open with 0 and takes no float. The refused request must leave it open as it is.
    mistaken.Ask([] { return UiCommand::FromType(UiElementType::Rate, 1.5f); });
    RunSeconds(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("can't be shown with a context of another type")));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Rate)) << "with what it had";
}

TEST_F(UiManagerTest, WhatComesByItselfComesInItsOrderAndIsAnswered) {
    // These numbers set the order without a SetPriority: Stats with 50 comes before Rate with 40,
    // although it is asked for last. Store gets none.
    Manager().elementInfos[1].byItself = 40;
    Manager().elementInfos[2].byItself = 50;
    EXPECT_FALSE(Manager().AnswerWhatCameByItself());
    bool isFree = false;
    for (UiElementType type : {UiElementType::Store, UiElementType::Rate, UiElementType::Stats})
        Command(type, 1)->Persistent()->PerformCondition([&] { return isFree; })->EnqueueCommand();
    RunFrames(4);
    isFree = true;
    RunSeconds(1);
    EXPECT_THAT(story, ElementsAre("Stats 1", "Rate 1"));  // the first keeps others away, but not this one
    // Two screens came by themselves, so two calls find something to answer. Store has been
    // waiting and comes after that, but it has no number of its own and the third call finds
    // nothing.
    EXPECT_TRUE(Manager().AnswerWhatCameByItself());
    EXPECT_TRUE(Manager().AnswerWhatCameByItself());
    RunSeconds(1);
    EXPECT_EQ(story.back(), "Store 1");
    EXPECT_FALSE(Manager().AnswerWhatCameByItself()) << "the player has asked for it";
}

TEST_F(UiManagerTest, WhatIsTappedInTheSameMomentIsNotLaidOverWhatComesByItself) {
    WorldObjectExtensions::GetOrAddComponent<PlayerHands>(Manager().Owner())->secondsOfRest = 0;
    // Asks for Store the way something that comes by itself does: it waits until nothing else is
    // read.
    auto comes = [this] {
        Command(UiElementType::Store, 1)
            ->Persistent()
            ->ByItself()
            ->PerformCondition([] { return Manager().IsNothingRead(); })
            ->EnqueueCommand();
    };
    auto closes = [this](UiElementType type) {
        RunSeconds(0.5);
        Manager().HideUiElement(type);
    };
    comes();
    // Asked for after Store, but from now on IsNothingRead is false, so the condition of Store
    // fails until Rate is hidden.
    Command(UiElementType::Rate, 2)->EnqueueCommand();
    EXPECT_FALSE(Manager().IsNothingRead());
    closes(UiElementType::Rate);
    closes(UiElementType::Store);
    EXPECT_THAT(story, ElementsAre("Rate 2", "Store 1"));
    // Longer than the three seconds for which a closed screen is kept, so the second round has to
    // load again.
    RunSeconds(4);  // both are freed

    comes();
    // This frame lets Store begin to load before Rate is asked for. IgnorePreparing lets Rate in
    // all the same, and Store has to step back until Rate is closed instead of being laid over it.
    RunFrames(1);
    Command(UiElementType::Rate, 3)->IgnorePreparing()->EnqueueCommand();
    closes(UiElementType::Rate);
    closes(UiElementType::Store);
    EXPECT_THAT(story, ElementsAre("Rate 2", "Store 1", "Rate 3", "Store 1"));
}

TEST_F(UiManagerTest, HidingAllRejectsWhatWaitsAndWhatIsLoading) {
    Open(UiElementType::Rate);
    story.clear();
    Command(UiElementType::Store, 1)->EnqueueCommand();
    // One frame puts Store into loading, so that Stats finds it busy and waits. Hiding all then
    // answers the waiting request first and the loading one after it.
    RunFrames(1);
    Command(UiElementType::Stats, 2)->Persistent()->EnqueueCommand();
    Manager().HideAllElements();
    RunFrames(4);
    EXPECT_THAT(story, ElementsAre("Stats refused", "Store refused"));
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Rate));
}

TEST_F(UiManagerTest, CancelledRequestIsNeverAnswered) {
    // Publishing this withdraws both requests given to it, the loading one and the waiting one.
    // Unlike a refusal, that calls no callback, so the story stays empty.
    Subject<> unloaded;
    Command(UiElementType::Store, 1)->EnqueueCommand(unloaded);
    // The condition never holds, which keeps this request waiting for the whole test.
    Ref<UiCommand> waiting = Command(UiElementType::Rate, 2)->PerformCondition([] { return false; })->Persistent();
    waiting->EnqueueCommand(unloaded);
    RunFrames(1);
    EXPECT_TRUE(Manager().IsPreparingElement());   // the first is being loaded
    Manager().HideUiElement(UiElementType::Rate);  // and is not touched by this
    unloaded.Publish();
    RunFrames(4);
    EXPECT_TRUE(story.empty());
    EXPECT_TRUE(Manager().IsNothingRead());
}

TEST_F(UiManagerTest, WhatIsHiddenInTheSameFrameNeverComes) {
    Command(UiElementType::Rate, 1)->EnqueueCommand();
    // No frame has run since the request was queued. Hiding has to refuse it there, or the screen
    // would still come later.
    Manager().HideUiElement(UiElementType::Rate);
    RunFrames(4);
    EXPECT_THAT(story, ElementsAre("Rate refused"));
}

TEST_F(UiManagerTest, FilledAnewAScreenStaysBelowWhatCameLater) {
    Open(UiElementType::Rate);
    Open(UiElementType::Store);
    // Rate is open already, so it is only filled again and keeps its place among its siblings,
    // below Store.
    Open(UiElementType::Rate);
    auto height = [](UiElementType type) { return Manager().GetActiveUiElement(type)->Owner().SiblingIndex(); };
    EXPECT_LT(height(UiElementType::Rate), height(UiElementType::Store));
}

TEST_F(UiManagerTest, MistakenConditionEndsOnlyItsOwnRequest) {
    Command(UiElementType::Stats, 1)
        ->SetPriority(9)
        ->Persistent()
        ->PerformCondition([]() -> bool { throw Error("a mistake"); })
        ->EnqueueCommand();
    Command(UiElementType::Rate, 2)->EnqueueCommand();
    RunFrames(4);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_THAT(story, ElementsAre("Stats refused", "Rate 2"));
}

TEST_F(UiManagerTest, SequenceGoesOnWhenItsScreenIsThere) {
    Ref<SequenceSSM> sequence = SequenceSSM::CreateAndRun({Make<ShowUiElements>(UiElementType::Store, 4)});
    // After one frame Store is still being loaded, so the step has to wait and must not count as
    // finished.
    RunFrames(1);
    EXPECT_FALSE(sequence->IsFinished());
    RunFrames(4);
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Store));
}

TEST_F(UiManagerTest, LessonsWaitForScreensToComeAndGo) {
    auto come = Make<AwaitForUiElementShowStep>();
    auto go = Make<AwaitForUiElementHideStep>();
    come->elementType = go->elementType = UiElementType::Store;
    // The action between the two waiting steps marks the moment when the first has ended.
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({come, Make<ActionState>([] { story.push_back("come"); }), go});
    Open(UiElementType::Rate);
    EXPECT_EQ(story.back(), "Rate 0");
    Open(UiElementType::Store);
    EXPECT_EQ(story.back(), "come");
    // Rate is of another type: its coming didn't end the first step, and its going must not end
    // the last.
    Manager().HideUiElement(UiElementType::Rate);
    EXPECT_FALSE(lesson->IsFinished());
    Manager().HideUiElement(UiElementType::Store);
    // No frame runs after the hiding, so the step has to end within that very call.
    EXPECT_TRUE(lesson->IsCompleted());
}

TEST_F(UiManagerTest, ClosedPopupIsFreedAfterThreeSeconds) {
    Open(UiElementType::Store);
    // A weak reference turns false when its element is destroyed: it still holds at 2.5 seconds
    // and is empty at 3.5.
    Weak<UIElement> store = Manager().GetActiveUiElement(UiElementType::Store);
    store->Hide();
    RunSeconds(2.5);
    EXPECT_TRUE(store);
    RunSeconds(1);
    EXPECT_FALSE(store);
    // The old element is gone, so this has to load a new one.
    Open(UiElementType::Store, 6);
    EXPECT_EQ(story.back(), "Store 6");
}
