/*
 * Opens real screens through the manager and answers them as a player would, by the words on their
 * buttons or the back key, to check which screen gets the input when several lie on top of one
 * another. Half a second passes after most steps so that a screen has come or gone before it is
 * looked for. The tests also hold the table of screens and sounds against the content it names,
 * and follow the loading screen through its states.
 */
#include "ui/technical_message.h"

#include <set>

#include "services/ad_screen.h"
#include "ui/audio.h"
#include "ui/input_controller.h"
#include "ui/loading_screen.h"
#include "ui/progress_bars.h"
#include "ui/ui_test.h"

namespace {
// The loading screen is put into the scene beforehand because tests reach it through its
// Instance().
struct ScreensTest : UiTest {
    ScreensTest() { Instantiate(Content::Get<Template>("Loading")->Root()); }
};
}  // namespace

TEST_F(ScreensTest, TableNamesEachScreenOnceAndAudioEverySound) {
    std::set<UiElementType> types;
    for (const UiElementInfo& info : Manager().elementInfos) {
        // insert() reports false for a type that is already in the set, which is how a second row
        // for the same screen is found.
        EXPECT_TRUE(types.insert(info.elementType).second) << fmt::format("{} twice", info.elementType);
        Weak<UIElement> screen = Content::Get<Template>(info.source.name)->Root().Get<UIElement>();
        EXPECT_EQ(screen->UiElementType(), info.elementType);
    }
    // The member with the value 0 stands for no sound and needs no event.
    for (const EnumMember& sound : MembersOf(SoundType::None))
        EXPECT_TRUE(sound.value == 0 || Content::Find(Audio::Instance()->events[SoundType(sound.value)])) << sound.name;
}

TEST_F(ScreensTest, QuitQuestionIsClosedByItsButtonAndByTheBackKey) {
    int asked = 0;
    Subscription subscription = Loop::OnCloseRequest().Subscribe([&] { asked++; });
    for (auto close : {std::function<void()>([&] { Tap("Stay"); }), std::function<void()>([&] { Back(); })}) {
        Manager().ShowUiElement(UiElementType::QuitGame);
        RunSeconds(0.5);
        Keep("Quit");
        EXPECT_TRUE(Sees("Leave the hospital?"));
        close();
        RunSeconds(0.5);
        EXPECT_FALSE(Sees("Leave the hospital?"));
    }
    Manager().ShowUiElement(UiElementType::QuitGame);
    RunSeconds(0.5);
    Tap("Leave");
    // Counted over the whole test: staying and the back key must not have asked the game to close,
    // "Leave" must have done so once.
    EXPECT_EQ(asked, 1);
}

TEST_F(ScreensTest, AnAdCanAlwaysBeLeftAndTouchesNothingBelow) {
    // The flag's address is handed over as a parameter, which the coroutine keeps across its wait.
    // The flag itself lives in the loop below, so the ad has to end within the same turn.
    auto watch = [](bool* isLeft) -> Task<> {
        Task<AdSignal> ad = AdScreen::Present("REWARDED");
        co_await ad;
        *isLeft = true;
    };
    Manager().ShowUiElement(UiElementType::QuitGame);
    RunSeconds(0.5);
    for (bool byKey : {true, false}) {
        bool isLeft = false;
        watch(&isLeft).Forget();
        RunSeconds(1.2);
        // Switching to regular and back to restricted input must not take the touches away from
        // the ad that is already open.
        if (!byKey) {  // one lesson ends meanwhile, another begins
            InputController::Instance()->SwitchToRegular();
            InputController::Instance()->SwitchToRestricted();
        }
        byKey ? Back() : Tap("Skip");
        RunSeconds(0.5);
        EXPECT_TRUE(isLeft) << byKey;
        // The question below is still there, so neither the key nor the tap went through to it.
        EXPECT_TRUE(Sees("Leave the hospital?")) << byKey;
    }
}

TEST_F(ScreensTest, NothingComesByItselfBelowAnAd) {
    EXPECT_TRUE(Manager().IsNothingRead());
    AdScreen::Present("REWARDED").Forget();
    RunSeconds(0.2);
    EXPECT_FALSE(Manager().IsNothingRead());
    Tap("Skip");
    EXPECT_TRUE(Manager().IsNothingRead());
}

TEST_F(ScreensTest, TechnicalMessageIsAnsweredWhileEverythingElseIsLocked) {
    int retries = 0;
    // Restricted input and the loading screen are both in the way, and the message's button must
    // still be reached. Either mode calls the same callback, which makes two retries.
    InputController::Instance()->SwitchToRestricted();
    LoadingScreenInScene::Instance()->Show({0.5f});
    for (TechScreenMode mode : {TechScreenMode::NoInternet, TechScreenMode::IncompatibleSave}) {
        Manager().ShowUiElement(UiElementType::TechMessageScreen, TechMessageContext{mode, [&] { retries++; }});
        RunSeconds(0.5);
        Keep(fmt::format("{}", mode));
        EXPECT_EQ(Sees("No connection"), mode == TechScreenMode::NoInternet);
        Tap(mode == TechScreenMode::NoInternet ? "Try again" : "Update");
        RunSeconds(0.5);
    }
    EXPECT_EQ(retries, 2);
}

TEST_F(ScreensTest, BackKeyIsNoWayAroundATechnicalMessage) {
    Manager().ShowUiElement(UiElementType::QuitGame);
    RunSeconds(0.5);
    TechMessageScreen::Ask(TechScreenMode::NotSaved, {});
    RunSeconds(0.5);
    Back();
    RunSeconds(0.5);
    // The key closes neither the message nor the question beneath it.
    EXPECT_TRUE(Sees("Continue") && Sees("Leave the hospital?"));
    Tap("Continue");
    RunSeconds(0.5);
    Back();  // is for the question again
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("Continue") || Sees("Leave the hospital?"));
}

TEST_F(ScreensTest, LoadingScreenShowsProgressATipAndADownload) {
    auto& loading = *LoadingScreenInScene::Instance();
    loading.Show({0.2f});
    loading.Show({0.35f});  // the latest counts when the screen has been read
    RunSeconds(2);
    loading.SetDownloadMode({[] { return 0.125f; }});
    RunSeconds(0.2);
    Keep("Loading");
    // A download of 0.125 reads 12%, while the bar keeps the progress from Show: the two are
    // apart.
    EXPECT_TRUE(Sees("12%"));
    EXPECT_NEAR(Find<ProgressBar>("Fill").Progress(), 0.35f, 1e-3);
    loading.Hide();
    RunSeconds(0.1);
    // Showing it again while it fades must call off the hiding, or the screen would be gone half a
    // second later. The download text survives this.
    loading.Show({0.4f});  // again before it has gone
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("12%"));
    loading.Hide();
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("12%"));
}
