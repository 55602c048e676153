#include "screens/game_view.h"

#include <cstdlib>

#include "economy/purse.h"
#include "stage/test_content.h"
#include "ui/ui_test.h"

namespace {
struct GameViewTest : UiTest {
    GameViewTest() {
        if (const char* folder = std::getenv("WARDKEEPER_PICTURES")) pictures = folder;
    }
    void Open(int mode = GameViewScreen::Default) {
        Manager().ShowUiElement(UiElementType::GameView, mode);
        RunSeconds(0.5);
    }
    void Keep(const std::string& name) {
        if (!pictures.empty()) Look().Save(fmt::format("{}/{}.png", pictures, name));
    }
    Purse purse{1250.9f, 40};
    std::string pictures;
};
}  // namespace

TEST_F(GameViewTest, SumsFollowThePurse) {
    Open();
    EXPECT_TRUE(Sees("1,250"));  // never more than there is
    EXPECT_TRUE(Sees("40"));
    purse.money->AddMoney(1000);
    RunSeconds(0.3);
    EXPECT_FALSE(Sees("2,250"));  // counts up
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("2,250"));
    Keep("GameView");
}

TEST_F(GameViewTest, BackKeyAsksWhetherToLeaveEachTime) {
    Open();
    for (int time : {1, 2}) {
        Back();
        RunSeconds(0.5);
        EXPECT_TRUE(Sees("Leave the hospital?")) << time;
        Back();
        RunSeconds(0.5);
        EXPECT_FALSE(Sees("Leave the hospital?")) << time;
    }
}

TEST_F(GameViewTest, ALessonBeginsWithNothing) {
    Open(GameViewScreen::Hidden);
    EXPECT_FALSE(Sees("1,250"));
    Open(GameViewScreen::ResourcesOnly);
    EXPECT_TRUE(Sees("1,250"));
}
