/*
 * Turns the command line into a way of running the game. Read parses and checks the options and,
 * for those that change the game, moves the data folder to a separate one, so that the player's
 * own games stay as they are. PrepareDataFolder then empties that folder for a new game or a given
 * save. Start sets up the clock, the autopilot and the preset before it starts the app or shows a
 * single exhibit, and Run plays on. The order matters, as the later steps rely on the folder and
 * the settings of the earlier ones.
 */
#include "start/launch_config.h"

#include <algorithm>
#include <charconv>

#include <fmt/core.h>

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/saves/save_files.h"
#include "app/time/network_time.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "core/util/collections.h"
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/flow/task.h"
#include "engine/system/desktop.h"
#include "engine/system/files.h"
#include "start/autopilot.h"
#include "start/developer_tools.h"
#include "start/launch_preset.h"
#include "start/random_tapper.h"

static constexpr std::string_view help =
    R"(Without options the game goes on where it was left. With any but --fps and --show it is never one of yours.
  --new              a new game
  --no-lessons       the same, as if all lessons were over
  --save FILE        the game of that save
  --preset NAME      brings the game into a situation from content/presets/; a new one has no lessons then
  --autopilot NAME   plays by itself, as content/autopilots/ says
  --hours N          the autopilot plays so long unseen, as fast as it goes, and prints a table
  --visits 6x30      it plays only six times a day for 30 minutes; --hours counts the time away, too
  --taps N           somebody taps about so often, unseen, and prints what went wrong
  --seed N           chance comes the same way again
  --show NAME        a thing of the world, without a game
  --fps              counts frames
  --clock            a slider for the speed of the center's clock
  --tools            situations, people, the log, a leap in time and languages, behind a key at the side
)";

// The whole text has to be a number: '30m' leaves a rest, '-5' has a sign that an unsigned number
// doesn't take, and a value above 32 bits reports an error.
static uint32_t NumberOf(std::string_view option, std::string_view text) {
    uint32_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw Error("{} takes a whole number, not '{}'.", option, text);
    return number;
}

static Visits VisitsOf(const std::string& text) {
    size_t x = text.find('x');
    if (x == std::string::npos) throw Error("--visits takes how often a day and how many minutes, as in 6x30.");
    Visits visits{.aDay = int(NumberOf("--visits", text.substr(0, x))),
                  .minutes = int(NumberOf("--visits", text.substr(x + 1)))};
    constexpr int awake = 15 * 60;
    // The checks for 1 come first, so the division can't meet a zero. 15 hours are 900 minutes:
    // 6x30 passes, as 6 is at most 900 / 30 = 30, and 31x30 doesn't. Dividing instead of
    // multiplying keeps huge numbers from overflowing.
    if (visits.aDay < 1 || visits.minutes < 1 || visits.aDay > awake / visits.minutes)
        throw Error("Nobody can play {} minutes a day.", text);
    return visits;
}

// Each argument has to be an option or the value of one, so the program's name must not be among
// them. After --help nothing comes back, and the caller has no game to start.
std::optional<LaunchConfig> LaunchConfig::Read(std::span<char*> arguments) {
    LaunchConfig config;
    std::string save, hours, visits, taps, seed;
    const std::pair<std::string_view, std::string*> named[] = {
        {"--save", &save},   {"--preset", &config.preset}, {"--autopilot", &config.autopilot},
        {"--hours", &hours}, {"--visits", &visits},        {"--taps", &taps},
        {"--seed", &seed},   {"--show", &config.exhibit}};
    for (size_t i = 0; i < arguments.size(); i++) {
        std::string_view option = arguments[i];
        auto found = std::ranges::find(named, option, [](const auto& one) { return one.first; });
        if (option == "--new") {
            config.isNew = true;
        } else if (option == "--no-lessons") {
            config.isNew = true;
            config.withLessons = false;
        } else if (option == "--fps") {
            config.showFps = true;
        } else if (option == "--clock") {
            config.showTimeScaler = true;
        } else if (option == "--tools") {
            config.showTools = true;
        } else if (found != std::end(named) && i + 1 < arguments.size()) {
            *found->second = arguments[++i];
        } else if (option == "--help") {
            fmt::print("{}", help);
            return {};
        } else {
            throw Error("'{}' is no option, or lacks its value. See --help.", option);
        }
    }

    if (!seed.empty()) Chance() = Random(NumberOf("--seed", seed));
    if (!hours.empty()) config.hours = NumberOf("--hours", hours);
    if (!visits.empty()) config.visits = VisitsOf(visits);
    if (!taps.empty()) config.taps = NumberOf("--taps", taps);
    if (config.hours > 0 && config.autopilot.empty()) throw Error("--hours needs an --autopilot that plays them.");
    if (config.visits.aDay > 0 && config.hours == 0) throw Error("--visits needs the --hours that they go on for.");

    // Has to come before isPrepared, which looks at withLessons: so a preset, an autopilot or taps
    // get the separate folder, too.
    if (!config.preset.empty() || !config.autopilot.empty() || config.taps > 0) config.withLessons = false;
    bool isPrepared = config.isNew || !config.withLessons || !save.empty() || !seed.empty() || config.showTools ||
                      config.showTimeScaler;
    if (!isPrepared) return config;
    // Keeps the text and not the path, since the file may lie in the very folder that
    // PrepareDataFolder empties.
    if (!save.empty()) config.save = ReadFile(save);
    SetDataFolder(DataFolder() / "Prepared");
    return config;
}

void LaunchConfig::PrepareDataFolder() const {
    // Otherwise the game in the folder is left to go on, be it the player's own or that of an
    // earlier prepared run.
    if (!isNew && save.empty()) return;
    WriteQuickly();
    std::filesystem::create_directories(DataFolder());
    // Read has moved the data folder whenever isNew or a save is set; without that, this loop
    // would delete the player's own games.
    for (const std::filesystem::directory_entry& old : std::filesystem::directory_iterator(DataFolder()))
        std::filesystem::remove_all(old);  // not the folder itself: it is what keeps others out
    if (!save.empty()) WriteFile(SaveFiles::PathOf("autosave"), save);
}

// Neither the time of the day, nor how long ago the game was saved, nor the network changes how it goes.
static void BeginWhereTheSaveEnded() {
    // PrepareDataFolder has to run before, as it writes this file for --save. Without a save the
    // clock begins at a fixed date, so that such runs begin alike.
    std::filesystem::path saved = SaveFiles::PathOf("autosave");
    LeaveMachineClock(std::filesystem::exists(saved) ? SaveMeta(ReadFile(saved), saved).SaveDateTime()
                                                     : Date(2026, 1, 1, 9));
    Utilities::ServicesRegistry::Get<ServerTimeSettings>()->sources = {TimeSyncSource::Local};
}

void LaunchConfig::Start() const {
    // Comes before App::Start, so that the game finds the clock already set.
    if (!IsSeen()) {
        BeginWhereTheSaveEnded();
        WriteQuickly();
    }
    if (hours > 0) Engine::LeaveAlone();
    if (!withLessons) GameCycleController::BeginWithLessons = false;
    if (!autopilot.empty()) {
        Ref<AutopilotConfig> config = Content::Get<AutopilotConfig>(autopilot);
        if (!config) throw Error("There is no autopilot '{}'. See content/autopilots.", autopilot);
        if (hours > 0) {
            // With the default tickTime a turn then comes every 2 / 1 = 2 seconds instead of every
            // 0.2. Without a visitTime MorlowAutopilot doesn't call Watch.
            config->timeScale = 1;  // the frames are faster, not the game
            config->visitTime = 0;
        }
        Utilities::ServicesRegistry::Register<IStandInPlayer>(Make<MorlowAutopilot>(config));
    }
    if (!preset.empty()) LaunchPreset::ApplyOnceInGame(preset).Forget();
    if (exhibit.empty()) {
        App::Start();
    } else {
        // An exhibit comes without App::Start, so the labels are localized here.
        Localization::LocalizeLabels();
        Instantiate(Content::Get<Template>("Showroom")->Root());
        Ref<Template> shown = Content::Get<Template>(exhibit);
        if (!shown) throw Error("There is no template '{}' in content.", exhibit);
        Instantiate(shown->Root())->Add<MeshInfoTool>()->DisplayInfo();
    }
    if (showFps) Instantiate(Content::Get<Template>("FpsCounter")->Root());
    if (showTimeScaler) Instantiate(Content::Get<Template>("TimeScaler")->Root());
    if (showTools) Instantiate(Content::Get<Template>("TechUi")->Root());
}

void LaunchConfig::Run() const {
    // --hours goes before --taps. 8 hours are handed over as 480 minutes.
    if (hours > 0) return PlayUnseen(hours * 60, visits);
    if (taps > 0) return TapUnseen(taps);
    Loop::Run();
}
