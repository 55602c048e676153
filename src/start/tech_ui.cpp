/*
 * Runs the developer tools on screen: a list of commands, a log view, a leap in time, and the key
 * that opens them. Open gathers the commands and hands them to the selector, which wraps their
 * callbacks and shows a button for each. Log lines take their own path: a listener posts them as
 * tasks, which find the tools through the singleton and add them to TechLogs. The log and time
 * windows, like the selector, are opened and closed by switching their owner object on and off.
 */
#include "start/tech_ui.h"

#include <cmath>

#include <fmt/ranges.h>

#include "agents/roaming.h"
#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "collection/skins.h"
#include "core/util/collections.h"
#include "engine/base/log.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/slider.h"
#include "patients/patients_fellowship.h"
#include "start/launch_preset.h"
#include "world/center_controller.h"

void TechButton::OnShow(const CheatContext& command) {
    text->text = command.name;
    face->color = command.color;
    // Switched on before onSetup, so that the hook has the last word and a button disabled for an
    // earlier command starts afresh.
    button->SetInteractable(true);
    if (command.onSetup) command.onSetup(*this);
    untilPurge += button->OnClick().Subscribe(command.onClick);
}

// ---- commands

void TechSelector::OnAwake() {
    untilDestroyed += hideButton->OnClick().Subscribe([this] { Hide(); });
}

void TechSelector::Show(const std::string& title, std::vector<CheatContext> options, bool hideAfterSelected) {
    name->text = title;
    // The capture copies the old callback before the assignment replaces it; the wrapper therefore
    // runs the command and not itself.
    for (CheatContext& option : options)
        option.onClick = [this, hideAfterSelected, run = option.onClick] {
            // Hiding comes first because a command may open this same list again, as "People"
            // does; hiding afterwards would close the new list.
            if (hideAfterSelected) Hide();
            run();
        };
    ShowPanels(buttons, options, template_, *buttonsRoot);
    Owner().SetActive(true);
}

// ---- the log

void TechLogs::OnAwake() {
    untilDestroyed += hideButton->OnClick().Subscribe([this] { Owner().SetActive(false); });
    untilDestroyed += clearButton->OnClick().Subscribe([this] { Clear(); });
}

void TechLogs::Clear() {
    // Both must be emptied: Add rebuilds the text from the lines, so any left here would come back
    // with the next one.
    lines.clear();
    logsText->text.clear();
}

void TechLogs::Add(LogLevel level, std::string_view text) {
    lines.push_back(level == LogLevel::Error ? fmt::format("<color={}>{}</color>", errorColor, text)
                                             : std::string(text));
    // One line comes in and at most one goes out. With 40 allowed, the 41st drops the oldest.
    if (int(lines.size()) > mostLines) lines.pop_front();
    logsText->text = fmt::format("{}", fmt::join(lines, "\n"));
}

// ---- time

void TechTimeSkipSelector::OnAwake() {
    untilDestroyed += hideButton->OnClick().Subscribe([this] { Owner().SetActive(false); });
    untilDestroyed += skipButton->OnClick().Subscribe([this] { Skip(); });
    auto follow = [this](Slider& slider, Label& label) {
        auto show = [&slider, &label] { label.text = fmt::format("{:.0f}/{:.0f}", slider.value, slider.maximum); };
        untilDestroyed += slider.OnChange().Subscribe(show);
        // Fills the label at once, since the subscription answers to changes of the slider.
        show();
    };
    follow(*minutesSlider, *minutesValue);
    follow(*hoursSlider, *hoursValue);
    follow(*daysSlider, *daysValue);
}

TimeSpan TechTimeSkipSelector::Chosen() const {
    // Rounded as the labels round, so the leap matches what is read there: 1 day, 2 hours and 30
    // minutes make 1590 minutes.
    auto whole = [](const Weak<Slider>& slider) { return ToInt(std::nearbyint(slider->value)); };
    return std::chrono::days(whole(daysSlider)) + std::chrono::hours(whole(hoursSlider)) +
           std::chrono::minutes(whole(minutesSlider));
}

void TechTimeSkipSelector::Skip() {
    Owner().SetActive(false);
    Game::GameInstanceController->SkipTime(Chosen());
    // Loads only if the save was written after the leap; otherwise the preferred autosave could be
    // one from before it.
    if (App::GameCycleController->GameSaver().TryCreateAutoSave(false) == SaveResult::Written)
        App::GameCycleController->HotLoadGame(App::AllSavesController->PreferredAutoSave());
}

// ---- the key

void TechUi::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { Open(); });
    // The inner call takes out the former listener before the new one is set, and the new one
    // passes every line on to it first. The text is copied because the view may be gone when the
    // posted task runs.
    Log::SetListener([before = Log::SetListener({})](LogLevel level, std::string_view text) {
        if (before) before(level, text);
        Post([level, text = std::string(text)] {  // it may come from any thread
            // Looked up when the task runs, not captured, so lines that arrive after the tools are
            // gone are dropped.
            if (Weak<TechUi> tools = Instance()) tools->logs->Add(level, text);
        });
    });
}

static bool HasLooksToWin() {
    Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
    return looks && looks->IsAnyObtainableSkinExists();
}

static void WinThreeLooks() {
    Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
    std::vector<StaffSkin> left(looks->ObtainableSkins().begin(), looks->ObtainableSkins().end());
    // Three separate draws from one list: it works with fewer than three left, and the same look
    // may come up twice. It needs at least one, which is why the key is disabled when
    // HasLooksToWin finds none.
    looks->UnlockSkins({RandomElement(left), RandomElement(left), RandomElement(left)}, {SkinUnlockContextId::Debug},
                       true);
}

void TechUi::ShowPeople() {
    auto goHome = [] {
        Agents patients;
        for (const Ref<PatientController>& one : Game::CurrentCenter->PatientsFellowship()->AllPatients())
            if (one->IsCapableOfVisits()) patients.emplace_back(*one);
        Make<GoBackToCellsSource>(SchedulePhaseInfo{})->StartPhase(patients);
    };
    selector->Show("People",
                   {{.name = "Bring a patient", .onClick = [] { DraftAgentsSpawner::Here().SpawnPatient(); }},
                    {.name = "An orderly who roams", .onClick = [] { DraftAgentsSpawner::Here().SpawnStaff(); }},
                    {.name = "Everybody to his cell", .onClick = goHome}});
}

void TechUi::Open() {
    std::vector<CheatContext> options = {
        {.name = "Log", .onClick = [this] { logs->Show(); }, .color = harmless},
        {.name = "Language", .onClick = [this] { languages->SetActive(!languages->Active()); }, .color = harmless},
        {.name = "Leap in time", .onClick = [this] { timeSkip->Show(); }},
        {.name = "People", .onClick = [this] { ShowPeople(); }},
        {.name = "Three looks", .onClick = WinThreeLooks, .onSetup = [](TechButton& key) {
             key.button->SetInteractable(HasLooksToWin());
         }}};
    // Presets follow the fixed commands, each callback holding its own copy of the name.
    for (const std::string& preset : presets)
        options.push_back({.name = preset, .onClick = [preset] { LaunchPreset::ApplyOnceInGame(preset).Forget(); }});
    selector->Show("Tools", std::move(options));
}
