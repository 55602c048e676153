/*
 * Goes through the developer tools in one long game: a preset that gives gems, the log, a leap in
 * time and a new patient. The order matters, since each part goes on with the game that the last
 * one left: the 5000 gems must still be there after the leap.
 */
#include "start/tech_ui.h"

#include "app/game_test.h"
#include "app/time/time_system.h"
#include "core/ecs/dimension.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/canvas/label.h"
#include "engine/controls/slider.h"
#include "patients/patient.h"

// The tools of developers, by taps as they do it.
TEST_F(GameTest, DeveloperToolsChangeTheGame) {
    Start();
    ASSERT_TRUE(EntersGame());
    Weak<TechUi> tools = Instantiate(Content::Get<Template>("TechUi")->Root())->Get<TechUi>();
    RunFrames(2);
    // Starts from the menu key each time, since a choice closes the menu again.
    auto open = [&](std::string_view tool) {
        Tap("⋮");
        Keep("Tools");
        Tap(tool);
        RunFrames(2);
    };
    open("Rich");
    EXPECT_TRUE(RunUntil([] { return Gems() == 5000; }, 3));
    EXPECT_FALSE(Sees("Tools"));

    // One message comes before the panel opens and one while it is open, so both the backlog and
    // the live line are tested.
    Log::Warning("first");
    open("Log");
    Log::Error("second");
    RunFrames(2);
    EXPECT_EQ(TakeErrors().size(), 1);
    EXPECT_TRUE(tools->logs->logsText->text.ends_with("first\n<color=#FF9A90>second</color>"))
        << tools->logs->logsText->text;
    Keep("Tools log");
    Tap("Clear");
    EXPECT_EQ(tools->logs->logsText->text, "");
    Tap("×");

    open("Leap in time");
    Box knob = tools->timeSkip->daysSlider->handle->World();
    Drag(vec2(knob.x + 2, knob.y + knob.height / 2), {40, 0});
    EXPECT_GT(tools->timeSkip->daysSlider->value, 0) << "taken at its left";
    tools->timeSkip->daysSlider->Set(2.5f);  // to the even one
    tools->timeSkip->hoursSlider->Set(3);
    RunFrames(1);
    Keep("Tools time");
    // The slider's 2.5 counts as 2 days, which makes 51 hours; rounded up it would be 75.
    EXPECT_EQ(tools->timeSkip->Chosen(), std::chrono::hours(2 * 24 + 3));
    DateTime before = Game::TimeSystem->DateTimeNow();
    Tap("Leap");
    RunSeconds(2);
    ASSERT_TRUE(EntersGame());
    constexpr std::chrono::seconds played{2};  // meanwhile: the time on the web stands still here
    EXPECT_GE(Game::TimeSystem->DateTimeNow() - before, std::chrono::hours(51) - played);
    EXPECT_EQ(Gems(), 5000);

    auto patients = [] { return Dimension::Current()->GetEntitiesByType(PatientController::ClassAlias).size(); };
    // Patients may have come by themselves, so the tap is measured against the number just before
    // it.
    size_t present = patients();
    open("People");
    Keep("Tools people");
    Tap("Bring a patient");
    EXPECT_TRUE(RunUntil([&] { return patients() == present + 1; }, 3));
}
