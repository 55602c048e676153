/*
 * Plays the game by taps as a beginner would: Act looks at what is showing, does one thing about
 * it and lets game time run. Pass is the clock beneath this. It runs the frames, moves `now` and
 * books the time to the active lesson, so `took` and `diary` fill while he acts. ComesTo takes a
 * shorter way to a single lesson: it starts a game, marks the others as completed and repeats that
 * lesson's occasion until the lesson is active.
 */
#include "progression/newcomer.h"

#include "agents/brain.h"
#include "app/cycle/controller_states.h"
#include "core/ecs/dimension.h"
#include "economy/patron_steps.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "modules/module_controller.h"
#include "patients/patient.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "screens/first_lessons.h"
#include "screens/tutorial_screen.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using enum AuxiliaryTutorialType;

Newcomer::Newcomer(ivec2 window) : GameTest(window) {
    GameCycleController::BeginWithLessons = true;
    isSeen = Picture::AreWanted();
}

bool Newcomer::Knows(AuxiliaryTutorialType lesson) {
    return Tutorial::Instance && Tutorial::Instance->IsCompleted(lesson);
}

void Newcomer::Pass(double seconds) {
    constexpr double frame = 0.05;
    // Time goes in whole frames and is rounded up: 0.12 s takes three frames, and `now` moves by
    // 0.15.
    for (double passed = 0; passed < seconds; passed += frame) {
        RunFrames(1, frame);
        now += frame;
        auto lesson = Tutorial::Instance ? Tutorial::Instance->ActiveScenario() : nullptr;
        if (!lesson) continue;
        double& seen = took[lesson->TutorialType()];
        // A new map entry starts at 0, so this line is written once for each lesson type, at its
        // first frame. At 125.3 s it begins with "2:05".
        if (seen == 0) diary += fmt::format("{}:{:02} {}\n", int(now) / 60, int(now) % 60, lesson->TutorialType());
        seen += frame;
    }
}

std::string Newcomer::Diary() const {
    std::string lengths;
    for (const auto& [lesson, seconds] : took) lengths += fmt::format("{} took {:.0f} s\n", lesson, seconds);
    return diary + lengths;
}

bool Newcomer::PlaysUntil(const std::function<bool()>& happens, double minutes) {
    // `now` moves only in Pass. Act begins with a Pass of half a second, so the loop ends even if
    // nothing else works, though the last turn may run past the end.
    for (double end = now + minutes * 60; now < end;) {
        if (happens()) return true;
        Act();
    }
    return happens();
}

// False means absent or covered alike, and then no time passes. Callers can try one name after
// another within the same moment.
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
    // The finger stays down while these frames run. Without them the press and the release would
    // fall together.
    Pass(1.7);
    Release();
}

// Two sentences take him three seconds. Then he taps where nothing is.
void Newcomer::Read() {
    Pass(1);
    // Looked up after the wait, since the screen may have closed during that second.
    auto screen = UiManager::Instance()->GetActiveUiElement<TutorialScreen>();
    if (!screen) return;
    std::string message = screen->messageText->text;
    // The exchange hands back the former text, so a message that stays up over several turns is
    // kept once. The pictures are numbered "01", "02" and so on.
    if (isTellingAll && message != std::exchange(lastMessage, message)) Keep(fmt::format("{:02}", ++messages));
    Pass(2);
    Tap(vec2(Canvas::WindowSize()) * vec2(0.5f, 0.55f));
    Pass(0.5);
}

// A lesson may come up on entering the room or after the button. In both cases the room is left
// open, and the next Act reads the lesson.
void Newcomer::LookIntoRoom(const char* button) {
    Pass(0.7);
    if (UiManager::Instance()->IsShowing(UiElementType::Tutorial)) return;
    if (TapIfThere("Show me")) return;  // to what this one lacks
    TapIfThere(button);
    if (!UiManager::Instance()->IsShowing(UiElementType::Tutorial)) Back();
    Pass(0.7);
}

// The order is the priority: a lesson on show goes before the room under it, and the keys of the
// main view come after both. Each branch returns, so that the next turn looks at the screen
// afresh.
void Newcomer::Act() {
    Pass(0.5);
    const UiManager& screens = *UiManager::Instance();
    if (Sees("Glass")) return Signs();
    if (screens.IsShowing(UiElementType::Tutorial)) return Read();
    if (screens.IsShowing(UiElementType::ModuleAvailableOrUnderConstruction)) return LookIntoRoom("Build");
    if (screens.IsShowing(UiElementType::ModuleBuiltGeneric)) return LookIntoRoom("Upgrade");
    InputController& input = *InputController::Instance();
    Weak<InputObject> key = input.GetInputObject(input.RestrictedMode() ? "guest_visit" : "cured_notification");
    if (key && key->Owner().ActiveInHierarchy()) {
        Box box = Rect::Of(key->Owner())->World();
        vec2 middle(box.x + box.width / 2, box.y + box.height / 2);
        Weak<SceneObject> hit = Canvas::Pick(middle);
        if (hit && hit->IsWithin(key->Owner())) {  // else something lies above it
            Tap(middle);
            return Pass(0.5);
        }
    }
    if (TapIfThere("Claim") || TapIfThere("Open") || TapIfThere("Show me")) return;
    Back();  // whatever has come up
    Pass(1);
    if (Sees("Leave")) Back();
}

// ---- one lesson at once

namespace {
void Do(Ref<IStackState> step) { SequenceSSM::CreateAndRun({std::move(step)}); }

// An unbuilt room is only built by this call. Its screen opens at the next one, which works
// because ComesTo repeats the occasion.
void Open(ModuleType type) {
    Ref<ModuleController> room = Game::CurrentCenter->GetModules(type).front();
    if (!room->IsBuilt()) room->ForceBuild();
    else room->OpenModuleScreen();
}
}  // namespace

// The actions may run many times and hold `this`, so they must not outlive the test. Where no
// center is named, the lesson belongs to Center1.
std::map<AuxiliaryTutorialType, Newcomer::Occasion> Newcomer::Occasions() {
    auto looksIntoWard = [this] { LooksIntoWard(); };
    auto onlyWaits = [] {};
    return {{new_game_construction, {[] { Do(Make<ShowCellConstructionScreen>()); }}},
            {new_game_information, {looksIntoWard}},
            {new_game_patron, {[] { Do(Make<EnsurePatronAvailable>()); }}},
            {new_game_resources, {[this] { TapIfThere("Energy"); }}},
            {new_game_special_patients, {looksIntoWard}},
            {new_game_outbreak, {onlyWaits}},
            {new_game_vip_campaign, {[this] {
                 UiManager::Instance()->HideUiElement(UiElementType::VipCampaign);  // which opened too early
                 TapIfThere("Guest");
             }}},
            {new_game_cured, {[this] { CuresSomebody(); }}},
            {new_game_final, {looksIntoWard}},
            {new_game_store_collection, {looksIntoWard}},
            {headquarters, {[] { Open(ModuleType::Headquarters); }, CenterType::Center2}},
            {relocation_center_2, {onlyWaits, CenterType::Center2}},
            {relocation_center_3, {onlyWaits, CenterType::Center3}},
            {relocation_center_4, {onlyWaits, CenterType::Center4}},
            {relocation_center_5, {onlyWaits, CenterType::Center5}},
            {relocation_center_6, {onlyWaits, CenterType::Center6}}};
}

std::vector<AuxiliaryTutorialType> Newcomer::Lessons() {
    std::vector<AuxiliaryTutorialType> lessons;
    for (const auto& [lesson, occasion] : Occasions()) lessons.push_back(lesson);
    return lessons;
}

bool Newcomer::ComesTo(AuxiliaryTutorialType lesson) {
    // A copy, because the map is a temporary that is gone after this line. A lesson without an
    // occasion throws here.
    const Occasion occasion = Occasions().at(lesson);
    GameCycleController::BeginWithLessons = false;
    Start();
    if (!EntersGame()) return false;
    KnowsAllBut(lesson, occasion.center);
    auto hasBegun = [=] {
        Weak<Scenario> active = Tutorial::Instance->ActiveScenario();
        return active && active->TutorialType() == lesson;
    };
    // The occasion comes again every 20 frames of 0.2 s, that is every 4 s, for at most 800 s.
    // RunFrames is used instead of Pass, so this time is missing from `now` and `took`.
    for (int tries = 0; tries < 200 && !hasBegun(); tries++) {
        for (int i = 0; i < 20 && !hasBegun(); i++) RunFrames(1, 0.2);
        if (IsInGame() && !hasBegun()) occasion.happens();
    }
    return hasBegun();
}

void Newcomer::KnowsAllBut(AuxiliaryTutorialType lesson, CenterType center) {
    KnowAllLessons();
    std::erase(Tutorial::Instance->Entity().GetComponent<TutorialStatusComponent>()->completed, lesson);
    // Another center is unlocked before the switch to it. The first center is already open, so its
    // scenarios are created again in place, and their controllers are initialised after that.
    if (center != CenterType::Center1) {
        Game::GetCenter(center)->TryUnlock();
        return App::GameCycleController->SwitchToCenter(center);
    }
    auto list = Game::CurrentCenter->Entity().GetComponent<ScenariosComponent>();
    Tutorial::Instance->CreateScenariosEntities(*Dimension::Current(), *list, true);
    Do(Make<InitMainControllersForEntityTypes>(InitMainControllersForEntityTypes::Lenient,
                                               std::vector{Scenario::ClassAlias}));
}

void Newcomer::LooksIntoWard() {
    Open(ModuleType::Cell);
    RunFrames(5, 0.2);
    UiManager::Instance()->HideUiElement(UiElementType::ModuleBuiltGeneric);
}

// Each call cures the first patient who is still ill, so repeated calls go through the ward one by
// one. With nobody ill it does nothing.
void Newcomer::CuresSomebody() {
    for (const Ref<PatientController>& patient : Game::CurrentCenter->PatientsFellowship()->AllPatients()) {
        if (patient->PatientStatus().isCured) continue;
        patient->PatientStatus().isCured = true;
        return patient->Brain()->AddTaskSource(*discharge);
    }
}
