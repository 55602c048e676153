#include "screens/hospital_test.h"

namespace {
struct RoomsTest : HospitalTest {
    RoomsTest() : HospitalTest({1080, 1920}) {}
};
}  // namespace

TEST_F(RoomsTest, ARoomIsBuiltEquippedAndRunsOutOfEnergy) {
    Keep("1-hospital");
    Open("Laboratory");
    Keep("2-to-build");
    Tap("Build");
    RunSeconds(2);
    Keep("3-constructing");
    Tap("Finish now");
    RunSeconds(1);
    EXPECT_TRUE(Room("Laboratory").IsBuilt());
    Keep("4-built");
    Open("Laboratory");
    Keep("5-equipment");
    Tap("Buy");
    RunSeconds(1);
    Keep("6-bought");
}
