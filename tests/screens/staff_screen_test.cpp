#include "agents/staff_controller.h"
#include "screens/hospital_test.h"

struct StaffScreenTest : HospitalTest {
    StaffScreenTest() : HospitalTest({540, 960}) { center->MoneyController()->AddMoney(50'000); }
};

TEST_F(StaffScreenTest, HiresAndFiresByTaps) {
    Keep("Staff 0 key");
    Tap("Staff");
    Wait(1);
    EXPECT_TRUE(Sees("1/5"));
    Tap("Hire");
    Wait(0.5);
    EXPECT_TRUE(Sees("2/5"));
    EXPECT_TRUE(Sees("2 of 5 places taken"));
    Keep("Staff 1 screen");
    Tap("Fire");
    Tap("Fire");
    Wait(0.5);
    EXPECT_TRUE(Sees("0/5"));
    EXPECT_FALSE(Sees("Fire"));
    Keep("Staff 2 nobody");
    Back();
    Wait(1);

    // Nobody builds: the site says so, and leads back here.
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    Open("Maintenance");
    Keep("Staff 3 site");
    Tap("Show me");
    Wait(1);
    Tap("Hire");
    Back();
    Wait(8);
    Keep("Staff 4 at work");
    EXPECT_GT(Room("Maintenance").ConstructingComponent()->timer->Progress(), 0);
    Open("BuildersRoom");
    EXPECT_TRUE(Sees("1/5"));
}
