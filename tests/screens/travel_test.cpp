/*
 * Travels between hospitals, by the keys on their cards or directly through the game cycle, and
 * waits for the arrival. Money belongs to each hospital and gems to the player, so both are noted
 * before a journey and compared after it. The current hospital is replaced on the way, which is
 * why Arrives looks it up anew each time.
 */
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game_test.h"
#include "core/util/world_object_extensions.h"
#include "economy/money.h"
#include "engine/canvas/rect.h"
#include "screens/relocation_screen.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

struct TravelTest : GameTest {
    void Travel(std::string_view to) {  // by the button on its card
        UiManager::Instance()->ShowUiElement(UiElementType::Relocation);
        RunSeconds(1.5);
        Keep("Hospitals before " + std::string(to));
        SceneObject& screen = UiManager::Instance()->GetActiveUiElement<RelocationScreen>()->Owner();
        // The card is found by the hospital's name and the key within the card, since other cards
        // may have a key of the same name.
        Weak<SceneObject> card = WorldObjectExtensions::FindGrandChild(screen, to);
        Box box = Rect::Of(*WorldObjectExtensions::FindGrandChild(*card, "Travel"))->World();
        Tap(vec2(box.x + box.width / 2, box.y + box.height / 2));
    }
    bool Arrives(CenterType at) {
        // Both conditions are needed: the game is still running in the old hospital just after the
        // tap. Asking for the game first also keeps the hospital from being read while it loads.
        return RunUntil([&] { return IsInGame() && Game::CurrentCenter->CenterType() == at; });
    }
};

TEST_F(TravelTest, ThePlayerTravelsToAnOpenHospitalAndBack) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    // The tap must change nothing, as the check after it shows.
    Travel("Center2");  // still locked
    RunSeconds(1);
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center1);
    ASSERT_TRUE(Game::GetCenter(CenterType::Center2)->TryUnlock());
    // Raises the first hospital's money, so that the second one's is clearly less.
    Game::MoneyController->AddMoney(12'345);
    int cash = Game::MoneyController->MoneyLeftInt(), gems = Gems();
    Travel("Center2");
    ASSERT_TRUE(Arrives(CenterType::Center2));
    EXPECT_LT(Game::MoneyController->MoneyLeftInt(), cash);  // each has its own
    EXPECT_EQ(Gems(), gems);
    RunSeconds(1);
    Travel("Center1");
    ASSERT_TRUE(Arrives(CenterType::Center1));
    // At least as much, since the hospital may have earned something meanwhile.
    EXPECT_GE(Game::MoneyController->MoneyLeftInt(), cash);  // the way is free
    EXPECT_EQ(Gems(), gems);
}

TEST_F(TravelTest, TheLastHospitalPromisesNoOther) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    EXPECT_FALSE(Sees("cured so far"));
    // Follows the chain until there is no next hospital, so the test holds for any number of them.
    Weak<CenterController> last = Game::CurrentCenter;
    while (last->Next()) last = last->Next();
    App::GameCycleController->SwitchToCenter(last->CenterType());
    ASSERT_TRUE(Arrives(last->CenterType()));
    RunSeconds(1);
    EXPECT_TRUE(Sees("cured so far"));
    EXPECT_FALSE(Sees("0%"));
}
