#include "screens/notifications.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect.h"
#include "engine/flow/task.h"
#include "screens/hospital_test.h"

struct WideNewsTest : HospitalTest {
    WideNewsTest() : HospitalTest({480, 270}) {}
};

TEST_F(WideNewsTest, ThreeStandAboveTheContractOneOverTheOther) {
    for (int amount : {0, -20, 987'654'321}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, amount});
    Wait(1);
    Keep("Notifications");
    EXPECT_EQ(Manager().Owner().Below<NotificationElement>(false).size(), 3u);
    EXPECT_TRUE(Sees("+0"));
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

TEST_F(HospitalTest, OfManyNewsTwoStandUprightAndTheOthersLieBehindThem) {
    auto columnHeight = [&] {
        float height = 0;
        for (const Weak<NotificationElement>& banner : Manager().Owner().Below<NotificationElement>(false))
            height += banner->layoutElement->preferred.y;
        return height;
    };
    for (int amount : {1, 2}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, amount});
    Wait(1);
    float two = columnHeight();
    for (int amount : {4, 5, 6, 7, 8, 9, 10})
        Game::MessageBroker.Publish(IncomeMessage{IncomeContext::PatientFree, amount * 1'000'000});
    Wait(1);
    Keep("Pile");
    EXPECT_LT(columnHeight(), two * 1.3f);
    for (const char* newest : {"+9,000,000", "+10,000,000"}) EXPECT_TRUE(Sees(newest));
    EXPECT_FALSE(Sees("+8,000,000"));
    Find<NotificationElement>("+9,000,000").Hide();
    Wait(0.5);
    EXPECT_TRUE(Sees("+8,000,000"));  // moves up
}

TEST_F(HospitalTest, WhoHasNoOrderliesLearnsWhyNobodyComesIn) {
    const char* news = "Patients wait at the gate";
    Ref<GuildController> orderlies = center->StaffController()->GetGuild(AgentType::Orderly);
    EXPECT_FALSE(Sees(news));
    while (orderlies->CurrentTotal() > 0) ASSERT_TRUE(orderlies->Fire());
    Wait(1);
    Keep("Nobody at the gate");
    EXPECT_TRUE(Sees(news));
    for (int amount : {1, 2, 3}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, amount});
    Wait(1);
    Keep("Nobody at the gate, and news");
    Tap("Hire orderlies");  // in front of them
    Wait(1);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Staff));
    Back();
    orderlies->Hire(true).Forget();
    Wait(2);
    EXPECT_FALSE(Sees(news));

    ASSERT_TRUE(orderlies->Fire());
    Wait(1);
    orderlies->Hire(true).Forget();
    Wait(0.1);
    ASSERT_TRUE(orderlies->Fire());  // while the news slides out
    Wait(1);
    EXPECT_TRUE(Sees(news));
}
