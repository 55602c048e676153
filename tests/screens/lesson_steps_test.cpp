/*
 * Runs the steps of lessons against real screens of the hospital. Steps are put into a
 * SequenceSSM, which starts at once, and the tests then act as the player and ask whether it has
 * finished, completed or failed. The other half switches tagged parts of screens on through
 * TutorialManager, looks at what changes, and switches them off to see it undone. Tags and input
 * modes are shared by the whole game, so each test puts back what it has switched.
 */
#include "screens/lesson_steps.h"

#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "progression/tutorial_objects.h"
#include "screens/event_lesson.h"
#include "screens/faq_screen.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"
#include "screens/resource_buttons.h"
#include "screens/scenario_steps.h"
#include "screens/staff_screen.h"
#include "ui/input_controller.h"

using LessonTest = HospitalTest;

TEST_F(LessonTest, LeavesOneThingToDo) {
    Room("Laboratory").ForceBuild();
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(&Room("Laboratory")));
    Wait(0.5);
    Ref<RestrictModuleScreen> restrict = Make<RestrictModuleScreen>();
    restrict->restrictionMode.allowedFacilitiesToUpgrade = {FacilityType::Lab_Hood};
    Ref<WaitForFacilityUpgrade> wait = Make<WaitForFacilityUpgrade>();
    wait->facilityTypes = {FacilityType::Lab_Hood};
    // The restriction comes first and lets the sequence go on; the second step then holds it open
    // until the hood is bought.
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({restrict, wait});

    // Read before the purchase, since the cost of the next tier is another one afterwards.
    int price = CastTo<FacilitiesModuleController>(Ref(&Room("Laboratory")))->Facilities()[1]->NextTierCost().cost;
    Tap("Buy");  // the bench, which is chosen first
    // The tap on a forbidden facility must cost nothing.
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500);
    Weak<ModuleBuiltScreen> screen = Manager().GetActiveUiElement<ModuleBuiltScreen>();
    screen->Select(1);
    // Choosing the hood is not enough; only buying it ends the lesson.
    EXPECT_FALSE(lesson->IsFinished());
    Tap("Buy");
    EXPECT_TRUE(lesson->IsFinished());
    Ref<SelectFacilityStep> choice = Make<SelectFacilityStep>();
    choice->facilityIndex = 2;
    EXPECT_TRUE(SequenceSSM::CreateAndRun({choice})->IsCompleted());  // the restriction outlasts it
    Tap("Buy");
    // Only the hood is paid for. Had it cost 300, 2,200 would be left, and less would mean that
    // the third facility could be bought in spite of the restriction.
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500 - price);
}

TEST_F(LessonTest, BeginsOverNoRoomThatOpensInTheSameMoment) {
    Wait(0.5);
    // Makes sure that the view counts as seen beforehand, or the checks below would prove nothing.
    ASSERT_TRUE(WaitForGameView::IsSeen());
    Room("Admissions").OpenModuleScreen();
    // Looks at each frame, as a single one between the request and the open screen would be enough
    // for a lesson to begin.
    for (int frame = 0; frame < 10; frame++) {
        RunFrames(1);
        EXPECT_FALSE(WaitForGameView::IsSeen()) << frame;
    }
}

TEST_F(LessonTest, LooksUpThingsForThePlayer) {
    // Without the screen the step fails at once and does not wait for it.
    EXPECT_TRUE(SequenceSSM::CreateAndRun({Make<SwitchScheduleToStaffTab>()})->IsFailed());  // it is not open
    Manager().ShowUiElement(UiElementType::Schedule);
    Wait(0.5);
    EXPECT_TRUE(SequenceSSM::CreateAndRun({Make<SwitchScheduleToStaffTab>()})->IsCompleted());
    EXPECT_TRUE(Sees("The staff’s day"));
    Manager().HideUiElement(UiElementType::Schedule);
    Wait(0.5);

    Manager().ShowUiElement(UiElementType::FAQScreen);
    Wait(0.5);
    Ref<PrepareFAQScreen> prepare = Make<PrepareFAQScreen>();
    // Both indexes are set before the sequence is created, because it runs immediately.
    prepare->sectionIndex = 3;
    prepare->chapterIndex = 1;
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({prepare});
    Wait(1);
    EXPECT_TRUE(lesson->IsCompleted());
    auto lit = TutorialManager::GetTutorialObjects("faq_chapter");
    // Just one chapter may carry the tag, or the lesson would light up several.
    ASSERT_EQ(lit.size(), 1u);
    TutorialManager::Enable("faq_chapter", -1);
    Wait(0.2);
    Keep("Lesson help");
    // Takes the title from the lit chapter itself, so the test does not depend on the wording of
    // the help.
    EXPECT_TRUE(Sees(lit.front()->Owner().Get<FAQChapterInfoPanel>()->title->text));
    TutorialManager::DisableAll();
}

TEST_F(LessonTest, SinglesOutPartsOfScreens) {
    Manager().ShowUiElement(UiElementType::Patients);
    Wait(0.5);
    TutorialManager::Enable("hygiene", -1);
    Wait(3.5);  // the screen refreshes what it shows
    Keep("Lesson hygiene");
    EXPECT_TRUE(Sees("30"));
    TutorialManager::DisableAll();
    Wait(0.1);
    // The number belongs to the lesson and must go with it.
    EXPECT_FALSE(Sees("30"));
    Manager().HideUiElement(UiElementType::Patients);
    Wait(0.5);

    Manager().ShowUiElement(UiElementType::Staff);
    Wait(0.5);
    // Finds the panel by its type at each call and reads the state of its button. A type without a
    // panel counts as one that cannot be hired.
    auto canHire = [&](AgentType type) {
        for (const Weak<GuildPanel>& panel :
             Manager().GetActiveUiElement<StaffScreen>()->Owner().Below<GuildPanel>(true))
            if (panel->agentType == type) return !panel->hireButton->IsBlocked();
        return false;
    };
    // Remembered, not assumed: the lesson has to give back whatever state there was.
    bool before = canHire(AgentType::Orderly);
    TutorialManager::Enable("scientists", -1);
    // No frame runs after Enable, so the button must be blocked straight away.
    EXPECT_FALSE(canHire(AgentType::Orderly));
    TutorialManager::DisableAll();
    EXPECT_EQ(canHire(AgentType::Orderly), before);
    Manager().HideUiElement(UiElementType::Staff);
    Wait(0.5);

    // The screen for built rooms needs a room that stands.
    Room("Laboratory").ForceBuild();
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(&Room("Laboratory")));
    Wait(0.5);
    TutorialManager::Enable("equipment", 2);
    Wait(0.2);
    Keep("Lesson equipment");
    TutorialManager::DisableAll();
}

// Kinds of parts that no screen of the game has today.
TEST_F(LessonTest, ChangesAPartOfAScreenAndPutsItBack) {
    // One object carries all kinds at once. This works because each changes something else: input,
    // position, picture or text.
    Weak<SceneObject> part = SceneObject::New("part");
    part->Add<Rect>();
    Weak<Image> picture = part->Add<Image>();
    Weak<Label> text = part->Add<Label>();
    part->Add<AllowedInputTutorialObject>()->allowed = {part};
    auto place = part->Add<AnchoredPositionTutorialObject>();
    place->yOffsetDefault = 10;
    place->yOffsetTutorial = 50;
    auto swap = part->Add<SwapSpritesTutorialObject>();
    swap->picture = picture;
    swap->tutorial = Content::Get<Sprite>("Icons/Gems");
    swap->standard = Content::Get<Sprite>("Icons/Cash");
    part->Add<ToggleTutorialObject>()->component = text;
    // Reaches all kinds through their common base, so the one tag below switches them together.
    for (const Weak<TutorialObject>& kind : part->All<TutorialObject>()) kind->tutorialObjectTag = "part";
    Wait(0.1);

    // Only in restricted mode does being allowed make a difference, which the check after Disable
    // relies on.
    InputController::Instance()->SwitchToRestricted();
    TutorialManager::Enable("part", -1);
    EXPECT_TRUE(InputController::Instance()->IsAllowed(*part));
    EXPECT_EQ(Rect::Of(*part)->position.y, 50);
    EXPECT_EQ(picture->sprite, swap->tutorial);
    EXPECT_FALSE(text->Enabled());
    TutorialManager::Disable("part");
    // Leaves time for the way back, whereas the changes above are expected at once.
    Wait(0.5);
    EXPECT_FALSE(InputController::Instance()->IsAllowed(*part));
    EXPECT_EQ(Rect::Of(*part)->position.y, 10);
    EXPECT_EQ(picture->sprite, swap->standard);
    EXPECT_TRUE(text->Enabled());
    // The controller is a shared instance, so regular input has to be restored before the test
    // ends.
    InputController::Instance()->SwitchToRegular();
}
