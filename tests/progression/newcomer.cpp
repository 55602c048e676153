#include "progression/newcomer.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "progression/tutorial.h"
#include "screens/tutorial_screen.h"
#include "ui/ui_manager.h"
#include "world/input_controller.h"

Newcomer::Newcomer(ivec2 window) : GameTest(window) {
    GameCycleController::BeginWithLessons = true;
    isSeen = Picture::AreWanted();
}

bool Newcomer::Knows(AuxiliaryTutorialType lesson) {
    return Tutorial::Instance && Tutorial::Instance->IsCompleted(lesson);
}

void Newcomer::Pass(double seconds) {
    constexpr double frame = 0.05;
    for (double passed = 0; passed < seconds; passed += frame) {
        RunFrames(1, frame);
        now += frame;
        auto lesson = Tutorial::Instance ? Tutorial::Instance->ActiveScenario() : nullptr;
        if (!lesson) continue;
        double& seen = took[lesson->TutorialType()];
        if (seen == 0)
            diary += fmt::format("{}:{:02} {}\n", int(now) / 60, int(now) % 60, lesson->TutorialType());
        seen += frame;
    }
}

std::string Newcomer::Diary() const {
    std::string lengths;
    for (const auto& [lesson, seconds] : took) lengths += fmt::format("{} took {:.0f} s\n", lesson, seconds);
    return diary + lengths;
}

bool Newcomer::PlaysUntil(const std::function<bool()>& happens, double minutes) {
    for (double end = now + minutes * 60; now < end;) {
        if (happens()) return true;
        Act();
    }
    return happens();
}

bool Newcomer::TapIfThere(const char* thing) {
    if (!Sees(thing)) return false;
    try {
        Tap(thing);
    } catch (const Error&) {  // it lies behind something
        return false;
    }
    Pass(0.5);
    return true;
}

void Newcomer::Signs() {
    try {
        Press("Glass");
    } catch (const Error&) {  // something has come up before it
        return Back();
    }
    Pass(1.7);
    Release();
}

// Two sentences take him three seconds. Then he taps where nothing is.
void Newcomer::Read() {
    Pass(1);
    auto screen = UiManager::Instance()->GetActiveUiElement<TutorialScreen>();
    if (!screen) return;
    std::string message = screen->messageText->text;
    if (isTellingAll && message != std::exchange(lastMessage, message)) Keep(fmt::format("{:02}", ++messages));
    Pass(2);
    Tap(vec2(Canvas::WindowSize()) * vec2(0.5f, 0.55f));
    Pass(0.5);
}

void Newcomer::LookIntoRoom(const char* button) {
    Pass(0.7);
    if (UiManager::Instance()->IsShowing(UiElementType::Tutorial)) return;
    if (TapIfThere("Show me")) return;  // to what this one lacks
    TapIfThere(button);
    if (!UiManager::Instance()->IsShowing(UiElementType::Tutorial)) Back();
    Pass(0.7);
}

void Newcomer::Act() {
    Pass(0.5);
    const UiManager& screens = *UiManager::Instance();
    if (Sees("Glass")) return Signs();
    if (screens.IsShowing(UiElementType::Tutorial)) return Read();
    if (Weak<InputObject> banner = InputController::Instance()->GetInputObject("cured_notification");
        banner && banner->Owner().ActiveInHierarchy() && TapIfThere(banner->Owner().Name().c_str()))
        return;
    if (screens.IsShowing(UiElementType::ModuleAvailableOrUnderConstruction)) return LookIntoRoom("Build");
    if (screens.IsShowing(UiElementType::ModuleBuiltGeneric)) return LookIntoRoom("Upgrade");
    if (TapIfThere("Claim") || TapIfThere("Open") || TapIfThere("Show me")) return;
    Back();  // whatever has come up
    Pass(1);
    if (Sees("Leave")) Back();
}
