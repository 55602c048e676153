/*
 * Plays the battle pass screen inside a running game, from the shown level through claiming a
 * reward to the look after premium is unlocked. The fixture starts the game, drives the screen
 * through the UI manager and taps real positions, then compares what is visible with the state of
 * the pass controller. Play has to come before Open, since the controller and the screen belong to
 * the started game.
 */
#include "store_screens/battle_pass_screen.h"

#include "app/game_test.h"
#include "app/time/server_time.h"
#include "core/library/services_registry.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "progression/skinable_battle_pass.h"
#include "services/purchasing.h"
#include "ui/ui_manager.h"

using namespace std::chrono_literals;

class PassScreenTest : public GameTest {
protected:
    PassScreenTest() : GameTest({540, 960}) { isSeen = Picture::AreWanted(); }
    void Play() {  // on the first day of the pass of January
        Start();
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        Utilities::ServicesRegistry::Unregister<IPurchasing>();  // nobody offers premium in between
    }
    void Open() {
        UiManager::Instance()->ShowUiElement(UiElementType::BattlePassScreen);
        RunSeconds(0.7);
    }
    static bool IsOpen() { return UiManager::Instance()->IsShowing(UiElementType::BattlePassScreen); }
    static Utilities::SkinableBattlePassController& Pass() { return *Game::GameInstanceController->BattlePass(); }
    static BattlePassScreen& Screen() { return *UiManager::Instance()->GetActiveUiElement<BattlePassScreen>(); }
    template <class T>
    static std::vector<Weak<T>> Tiles() {
        return Screen().Owner().Below<T>(false);
    }
    void TapOn(const Button& button) {
        Box box = Rect::Of(button.Owner())->World();
        Tap(vec2(box.x + box.width / 2, box.y + box.height / 2));
    }
};

TEST_F(PassScreenTest, ShowsTheLevelAndGivesEachRewardOnce) {
    Play();
    // 270 points lie 15 past the 255 that ended the last level, and the next one spans 285 - 255 =
    // 30, hence "15/30".
    Pass().AddPoints(270);  // levels end at 255 and 285
    Open();
    Keep("Pass");
    EXPECT_TRUE(Sees("15/30"));
    EXPECT_TRUE(Sees("To level 11"));
    EXPECT_TRUE(Sees("29d 12h left") || Sees("29d 11h left"));

    int gems = Gems();
    // The list opens where the first reward waits, not at level 11. 12 gems:
    const Button& claim = *Screen().battlePassTrackPanel->simpleRewardsLayout->Panels()[4]->claimButton;
    // The second tap hits the same spot at once, so a claim that paid per tap would show up as two
    // claims and 24 gems.
    TapOn(claim);
    TapOn(claim);
    RunSeconds(0.5);
    EXPECT_EQ(Pass().Simple()->ClaimedAmount(), 1);
    EXPECT_EQ(Gems(), gems + 12);
    UiManager::Instance()->HideUiElement(UiElementType::BattlePassOfferScreen);  // comes by itself after a claim
    RunSeconds(0.5);
    Keep("PassClaimed");

    EXPECT_TRUE(Sees("Lock"));
    Tap("See premium");
    RunSeconds(0.5);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::BattlePassOfferScreen));
    UiManager::Instance()->HideUiElement(UiElementType::BattlePassOfferScreen);
    Pass().UnlockPremium();
    RunSeconds(0.5);
    // Unlocking premium can bring chest openings over the screen; each is dismissed until the pass
    // itself is in view again.
    while (UiManager::Instance()->IsShowing(UiElementType::ChestOpening)) {
        Back();
        RunSeconds(0.5);
    }
    Keep("PassPremium");
    EXPECT_FALSE(Sees("Lock"));
    EXPECT_FALSE(Sees("See premium"));
    for (const auto& tile : Tiles<BattlePassTrackRewardVipPanel>()) EXPECT_FALSE(tile->claimButton->Running());
}

TEST_F(PassScreenTest, ClosesWhenThePassEnds) {
    Play();
    Open();
    ASSERT_TRUE(IsOpen());
    // From noon on the first, 29 days and 12 hours are left, so a shift of 30 days lands 12 hours
    // after the end.
    App::ServerTimeController->AddCheatTimeShift(30 * 24h);  // the last day of January has none
    RunSeconds(2);
    EXPECT_FALSE(IsOpen());
    // With no pass running, asking for the screen must leave it closed too.
    Open();
    EXPECT_FALSE(IsOpen());
}
