/*
 * Checks what the options of the command line do to the data folder and to the game that starts. A
 * broken option throws when it is read, a mistyped name at the latest in Start. Options that
 * prepare a game move the data folder away from the players' one, so the tests put it back by hand
 * before they look at the next option.
 */
#include "start/launch_config.h"

#include "app/game_test.h"
#include "app/saves/save_files.h"
#include "engine/system/files.h"
#include "start/launch_preset.h"

namespace {

// Takes the options by value, because data() must give writable characters, as main's arguments
// are. The strings mustn't change while the pointers are in use.
std::optional<LaunchConfig> Read(std::vector<std::string> options) {
    std::vector<char*> arguments;
    for (std::string& option : options) arguments.push_back(option.data());
    return LaunchConfig::Read(arguments);
}

struct LaunchConfigTest : Stage {
    std::filesystem::path players = DataFolder();
};

struct PreparedGameTest : GameTest {};

}  // namespace

TEST_F(PreparedGameTest, APresetWaitsForNoLesson) {
    GameCycleController::BeginWithLessons = true;
    StartEngine(false);
    Read({"--new", "--preset", "Rich"})->Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_TRUE(RunUntil([] { return Gems() == 5000; }, 5));
}

TEST_F(PreparedGameTest, AMistypedNameStartsNoGame) {
    StartEngine(false);
    EXPECT_THROW(Read({"--preset", "Rihc"})->Start(), Error);
    EXPECT_THROW(Read({"--autopilot", "Nobody"})->Start(), Error);
}

TEST_F(LaunchConfigTest, APreparedGameTouchesNoPlayersSave) {
    WriteFile(SaveFiles::PathOf("autosave"), "mine");
    EXPECT_THROW(Read({"--sav", "x"}), Error);
    EXPECT_THROW(Read({"--save"}), Error);
    EXPECT_TRUE(Read({"--fps"}));
    EXPECT_EQ(DataFolder(), players);

    for (std::vector<std::string> options :
         {std::vector<std::string>{"--tools"}, {"--clock"}, {"--no-lessons"}, {"--seed", "1"}}) {
        EXPECT_TRUE(Read(options));
        EXPECT_NE(DataFolder(), players) << options.front();
        // Otherwise the next option would pass the check by what this one did.
        SetDataFolder(players);
    }
    Read({"--save", SaveFiles::PathOf("autosave"), "--preset", "SecondCenter"})->PrepareDataFolder();
    EXPECT_NE(DataFolder(), players);
    EXPECT_EQ(ReadFile(SaveFiles::PathOf("autosave")), "mine");
    SetDataFolder(players);
    // Reading the option removes nothing yet; PrepareDataFolder is what leaves a folder without an
    // autosave.
    std::optional<LaunchConfig> second = Read({"--new"});
    EXPECT_TRUE(std::filesystem::exists(SaveFiles::PathOf("autosave"))) << "the first one may still be running";
    second->PrepareDataFolder();
    EXPECT_FALSE(std::filesystem::exists(SaveFiles::PathOf("autosave")));
    SetDataFolder(players);
    EXPECT_EQ(ReadFile(SaveFiles::PathOf("autosave")), "mine");
}

TEST_F(LaunchConfigTest, TheClockIsOnlyMovedForward) {
    DateTime monday = Date(2024, 1, 1, 10);
    SetCustomTime time;
    // The 1st of January 2024 is a Monday, and the clock stands at 10. Monday at 9 has just
    // passed, so it means next week: 168 - 1 = 167 hours. Monday at 11 is 1 hour away, Sunday at 9
    // is 144 - 1 = 143.
    std::tuple<DayOfWeek, int, int> cases[] = {
        {DayOfWeek::Monday, 9, 7 * 24 - 1}, {DayOfWeek::Monday, 11, 1}, {DayOfWeek::Sunday, 9, 6 * 24 - 1}};
    for (auto [day, hour, hours] : cases) {
        time.targetDay = day, time.targetTime = {hour, 0};
        EXPECT_EQ(time.ShiftFrom(monday), std::chrono::hours(hours)) << NameOf(day) << hour;
    }
}

TEST_F(LaunchConfigTest, ShowsAThingWithoutAGame) {
    Read({"--show", "AdmissionsHall", "--fps"})->Start();
    RunFrames(90);
    EXPECT_TRUE(Sees("60.00"));
    vec3 before = Find("Camera").World().position;
    Drag(vec2(270, 480), {100, 0});
    EXPECT_NE(Find("Camera").World().position, before);
}
