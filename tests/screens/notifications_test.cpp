#include "screens/notifications.h"
#include "app/game.h"
#include "core/util/game_messages.h"
#include "engine/canvas/rect.h"
#include "screens/hospital_test.h"

TEST_F(HospitalTest, NewsStandAboveTheContractOneOverTheOther) {
    for (int amount : {50, 0, -20, 987'654'321})
        Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, amount});
    Wait(1);
    Keep("Notifications");
    EXPECT_EQ(Manager().Owner().Below<NotificationElement>(false).size(), 3u);  // nothing is no news
    float top = 0;
    for (const Weak<NotificationElement>& banner : Manager().Owner().Below<NotificationElement>(false)) {
        Box box = Rect::Of(*banner->viewRectTransform)->World();
        if (top > 0) {
            EXPECT_LT(box.y + box.height, top);
        }
        top = box.y;
        EXPECT_GE(box.x, 0);
    }
    Box contract = Rect::Of(Find("Contract"))->World();
    EXPECT_GT(top, contract.y + contract.height);
    Wait(5);
    EXPECT_TRUE(Manager().Owner().Below<NotificationElement>(false).empty());
}
