/*
 * Publishes messages through the game's broker and checks the banners that answer them: how many
 * stand at once, where, for how long, and what a tap on one does. Banners are found by their type
 * below the manager's owner, so the counts include whatever is still there from earlier steps. The
 * waits add up within a test, and the order of publishing decides which banner is the newest.
 */
#include "screens/notifications.h"

#include "app/game.h"
#include "app/game_messages.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/rect.h"
#include "modules/cell.h"
#include "patients/discharge.h"
#include "patients/patient.h"
#include "progression/scenario.h"
#include "screens/hospital_test.h"

struct WideNewsTest : HospitalTest {
    // Wide and low, so there is little height for two banners above the contract.
    WideNewsTest() : HospitalTest({480, 270}) {}
};

TEST_F(WideNewsTest, TwoStandAboveTheContractOneOverTheOther) {
    // Zero must give a banner too, and the long amount makes a wide one that could reach past the
    // left edge.
    for (int amount : {0, 987'654'321}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, amount});
    Wait(1);
    Keep("Notifications");
    EXPECT_EQ(Manager().Owner().Below<NotificationElement>(false).size(), 2u);
    EXPECT_TRUE(Sees("+0"));
    // Holds the lower edge of the banner before, with 0 for none yet; y grows upwards. If one
    // banner starts at 200, the next must end below 200. After the loop it is the lower edge of
    // the last one, which has to clear the contract.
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

TEST_F(HospitalTest, OfManyNewsTwoStandAndTheOthersLieBehindThem) {
    // Adds up the heights the layout is asked for, so banners that lie behind the others count
    // with the little they still take.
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
    // Seven more banners may add less than a third to the height of two: if two take 100, the pile
    // has to stay under 130.
    EXPECT_LT(columnHeight(), two * 1.3f);
    for (const char* newest : {"+9,000,000", "+10,000,000"}) EXPECT_TRUE(Sees(newest));
    EXPECT_FALSE(Sees("+8,000,000"));
    // The newest two stand in front, so hiding one of them must bring up the third newest,
    // 8,000,000.
    Find<NotificationElement>("+9,000,000").Hide();
    Wait(0.5);
    EXPECT_TRUE(Sees("+8,000,000"));  // moves up
    // The one with a name comes before two plain ones and must still outlast them: six seconds
    // later it is there.
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, 100, "Captain Pim"});
    for (int amount : {1, 2}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, amount});
    Wait(6);
    EXPECT_TRUE(Sees("Captain Pim") && Sees("+100")) << "the others are long gone";
    Keep("Special");
}

TEST_F(HospitalTest, WhoeverIsWellHasNewsOfHisOwnAndATapSendsOnlyHimHome) {
    Game::MessageBroker.Publish(ScenarioCompletedMessage{ScenarioInfo::OneShot(AuxiliaryTutorialType::new_game_cured)});
    std::vector<int> gone;
    for (int i = 0; i < 2; i++) {
        // Needs two built cells, one for each patient.
        auto cell = As<CellController>(center->GetBuiltModules(ModuleType::Cell)[i]);
        // The callback notes who went home. It holds gone by reference, so both ceremonies have to
        // end before the test does; i is copied, as the loop goes on.
        SequenceSSM::CreateAndRun({Make<CureCeremony>(Settle(*cell), [&gone, i] { gone.push_back(i); })});
    }
    Wait(1);
    Keep("Two are well");
    EXPECT_EQ(Manager().Owner().Below<CuredNotificationElement>(false).size(), 2u);
    // Measured before the tap, because the banner leaves after it and its old place is probed
    // below.
    Box box = Rect::Of(*Find<CuredNotificationElement>("Ready to go home").viewRectTransform)->World();
    Tap("Ready to go home");
    EXPECT_EQ(gone.size(), 1u);
    Wait(0.9);
    // Picks at 90% of the width and half the height of the tapped banner. The place must still
    // belong to a banner 0.9 seconds later, or a second quick tap would fall through.
    Weak<SceneObject> under = Canvas::Pick({box.x + box.width * 0.9f, box.y + box.height / 2});
    EXPECT_TRUE(under && under->Above<CuredNotificationElement>()) << "the next tap was meant for it, not for a room";
    // One and a half seconds after the tap one banner is left, and the other patient must not have
    // gone along.
    Wait(0.6);
    EXPECT_EQ(Manager().Owner().Below<CuredNotificationElement>(false).size(), 1u);
    EXPECT_EQ(gone.size(), 1u);
    Wait(5);
    EXPECT_EQ(gone.size(), 2u) << "he doesn't wait for ever";
}
