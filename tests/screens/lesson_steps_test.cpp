#include "screens/lesson_steps.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"

using LessonTest = HospitalTest;

TEST_F(LessonTest, LeavesOneThingToDo) {
    Room("Laboratory").ForceBuild();
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(&Room("Laboratory")));
    Wait(0.5);
    Ref<RestrictModuleScreen> restrict = Make<RestrictModuleScreen>();
    restrict->restrictionMode.allowedFacilitiesToUpgrade = {FacilityType::Lab_Hood};
    Ref<WaitForFacilityUpgrade> wait = Make<WaitForFacilityUpgrade>();
    wait->facilityTypes = {FacilityType::Lab_Hood};
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({restrict, wait});

    int price = CastTo<FacilitiesModuleController>(Ref(&Room("Laboratory")))->Facilities()[1]->NextTierCost().cost;
    Tap("Buy");  // the bench, which is chosen first
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500);
    Weak<ModuleBuiltScreen> screen = Manager().GetActiveUiElement<ModuleBuiltScreen>();
    screen->Select(1);
    EXPECT_FALSE(lesson->IsFinished());
    Tap("Buy");
    EXPECT_TRUE(lesson->IsFinished());
    screen->Select(2);  // the restriction outlasts a new choice
    Tap("Buy");
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500 - price);
}
