/*
 * Hires and fires builders by taps, and checks the count on screen, the speed at which taps may
 * follow each other, and how a building site without builders leads back to this screen. The
 * numbers build on one another from the first "1/5", so the order of the steps matters. A second
 * test taps twice where the closing cross was.
 */
#include "screens/staff_screen.h"
#include "agents/staff_controller.h"
#include "core/util/world_object_extensions.h"
#include "engine/canvas/rect.h"
#include "screens/hospital_test.h"

struct StaffScreenTest : HospitalTest {
    StaffScreenTest() : HospitalTest({540, 960}) { center->MoneyController()->AddMoney(50'000); }
    void TapBuilders(std::string_view key) {  // in their row
        SceneObject& screen = Manager().GetActiveUiElement<StaffScreen>()->Owner();
        // The row is found first and the key only within it, since a search through the whole
        // screen could find the key of another row.
        Weak<SceneObject> row = WorldObjectExtensions::FindGrandChild(screen, "Builders");
        Box box = Rect::Of(*WorldObjectExtensions::FindGrandChild(*row, key))->World();
        Tap(vec2(box.x + box.width / 2, box.y + box.height / 2));
    }
};

TEST_F(StaffScreenTest, HiresAndFiresByTaps) {
    Keep("Staff 0 key");
    Tap("Staff");
    Wait(1);
    EXPECT_TRUE(Sees("1/5"));
    TapBuilders("Hire");
    TapBuilders("Hire");
    Wait(0.5);
    EXPECT_TRUE(Sees("3/5")) << "each of two quick taps hires";
    TapBuilders("Fire");
    Wait(1.6);
    EXPECT_TRUE(Sees("2/5"));
    const StaffController& staff = *center->StaffController();
    // The sentence is put together from the controller's own numbers, so it fails if the screen
    // lags behind them.
    EXPECT_TRUE(Sees(fmt::format("{} of {} places taken", staff.TotalStaff().Value(), staff.TotalCap())));
    Keep("Staff 1 screen");
    // Three taps at once and a fourth a second later take the count from 2 to 1, not below.
    for (int tap = 0; tap < 3; tap++) TapBuilders("Fire");
    Wait(1);
    TapBuilders("Fire");
    Wait(1);
    EXPECT_TRUE(Sees("1/5")) << "impatient taps fire one";
    TapBuilders("Fire");
    Wait(0.5);
    EXPECT_TRUE(Sees("0/5"));
    Keep("Staff 2 nobody");
    Back();
    Wait(1);

    // Nobody builds: the site says so, and leads back here.
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    Open("Maintenance");
    Keep("Staff 3 site");
    Tap("Show me");
    Wait(1);
    TapBuilders("Hire");
    Back();
    Wait(8);
    Keep("Staff 4 at work");
    // Work has begun only because a builder was hired in between.
    EXPECT_GT(Room("Maintenance").ConstructingComponent()->timer->Progress(), 0);
    Open("BuildersRoom");
    EXPECT_TRUE(Sees("1/5"));
}

TEST_F(StaffScreenTest, ASecondTapOnItsCrossOpensNoMenu) {
    Tap("Staff");
    Wait(1);
    // Read before the first tap, because the cross may be gone when the second one lands on the
    // same place.
    Box cross = Rect::Of(Find("Close"))->World();
    for (int tap = 0; tap < 2; tap++) {
        Tap(vec2(cross.x + cross.width / 2, cross.y + cross.height / 2));
        Wait(0.2);
    }
    Wait(1);
    EXPECT_FALSE(Sees("Settings"));
    // Shows that an open menu does contain "Settings", without which the check before would prove
    // nothing.
    Tap("Menu");
    Wait(1);
    EXPECT_TRUE(Sees("Settings"));
}
