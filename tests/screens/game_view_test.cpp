#include "screens/game_view.h"

#include "app/game.h"
#include "screens/hospital_test.h"
#include "ui/interface_effects.h"

struct GameViewTest : HospitalTest {};

TEST_F(GameViewTest, SumsFollowThePurse) {
    center->MoneyController()->AddMoney(0.9f);
    EXPECT_TRUE(Sees("2,500"));  // never more than there is
    EXPECT_TRUE(Sees("40"));
    center->MoneyController()->AddMoney(1000);
    Wait(0.3);
    EXPECT_FALSE(Sees("3,500"));  // counts up
    Wait(0.6);
    EXPECT_TRUE(Sees("3,500"));
}

TEST_F(GameViewTest, BackKeyAsksWhetherToLeaveEachTime) {
    for (int time : {1, 2}) {
        Back();
        Wait(0.5);
        EXPECT_TRUE(Sees("Leave the hospital?")) << time;
        Back();
        Wait(0.5);
        EXPECT_FALSE(Sees("Leave the hospital?")) << time;
    }
}

TEST_F(GameViewTest, TheGemsLeadToTheShop) {
    Tap("Gems");
    Wait(0.5);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Store));
}

TEST_F(GameViewTest, TappingFromRoomToRoomLeavesNoScreenBehind) {
    Open("Laboratory");
    EXPECT_TRUE(Sees("Build"));
    Open("EnergyPlant");
    EXPECT_TRUE(Sees("Equipped"));
    EXPECT_FALSE(Sees("Build"));
    EXPECT_FALSE(Sees("Cured"));
    Back();
    Wait(1);
    EXPECT_FALSE(Sees("Equipped"));
    EXPECT_TRUE(Sees("Cured"));
}

TEST_F(GameViewTest, ALessonBeginsWithNothing) {
    auto show = [&](int mode) {
        Manager().ShowUiElement(UiElementType::GameView, mode);
        Wait(0.2);
    };
    show(GameViewScreen::Hidden);
    EXPECT_FALSE(Sees("2,500"));
    show(GameViewScreen::ResourcesOnly);
    EXPECT_TRUE(Sees("2,500"));
    EXPECT_FALSE(Sees("23"));  // energy
}

TEST_F(GameViewTest, ANewPlaceIsCelebratedOnce) {
    auto celebrations = [&] { return Manager().expandedSafe->Below<SimpleParticlesEffect>(false).size(); };
    Game::MessageBroker.Publish(RelocationMessage{CenterType::Center2, false});
    EXPECT_EQ(celebrations(), 0);
    Game::MessageBroker.Publish(RelocationMessage{CenterType::Center2, true});
    EXPECT_EQ(celebrations(), 1);
    Wait(0.7);
    Keep("New place");
    Wait(4);
    EXPECT_EQ(celebrations(), 0);
}
