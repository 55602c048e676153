/*
 * Plays the game by touch and time to check that a screen which asks to be shown waits until the
 * player's hands have rested and no room's screen is open, and then comes by itself.
 */
#include "ui/player_hands.h"

#include "app/game_test.h"
#include "modules/module_controller.h"
#include "ui/screen_request.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

namespace {

struct PlayerHandsTest : GameTest {
    static bool IsOffered() { return UiManager::Instance()->IsShowing(UiElementType::BattlePassOfferScreen); }
};

TEST_F(PlayerHandsTest, NothingOpensUnderAFingerOrOverARoom) {
    handsRest = true;
    Start();
    ASSERT_TRUE(EntersGame());
    ScreenRequest offer;
    offer.Ask([] {
        // The condition is met from the start, so nothing but the player's hands and the room's
        // screen can hold the offer back.
        return UiCommand::FromType(UiElementType::BattlePassOfferScreen)->PerformCondition([] { return true; });
    });
    RunSeconds(PlayerHands::Instance()->secondsOfRest - 0.5);
    EXPECT_FALSE(IsOffered()) << "he has just come";
    Press(vec2(135, 240));
    RunSeconds(5);
    Release();
    RunSeconds(1);
    EXPECT_FALSE(IsOffered());
    Game::CurrentCenter->GetModules(ModuleType::Admissions).front()->OpenModuleScreen();
    RunSeconds(5);
    EXPECT_FALSE(IsOffered());
    Back();
    // The request is made just once, above, so it must have outlived the whole wait.
    EXPECT_TRUE(RunUntil([] { return IsOffered(); }, 3));
}

}  // namespace
