/*
 * Plays whole sessions while saves, services, clock or program fail, and checks which save the
 * game goes on with and what the player is told. `SaveWith` marks a save by its number of gems,
 * and later checks tell by that number which save was loaded; a new game has 20. A start that
 * reaches the game leaves the save it loaded as the backup, so many tests start once more before
 * they write a newer save. Faults are set in the services, in the files or in
 * `Shell::GetDimension`.
 */
#include "app/cycle/game_cycle.h"

#include "app/cycle/game_status_builder.h"
#include "app/game_test.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/versions.h"
#include "core/serialization/binary_serializer.h"
#include "core/shell.h"
#include "economy/money.h"
#include "engine/system/files.h"
#include "modules/module_controller.h"
#include "screens/save_choice.h"
#include "services/advertising.h"
#include "services/cloud_saves.h"
#include "services/content_catalog.h"
#include "services/facebook.h"
#include "services/firebase.h"
#include "services/platform_requests.h"
#include "start/launch_preset.h"
#include "ui/audio.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

namespace fs = std::filesystem;

namespace {

class GameCycleTest : public GameTest {
protected:
    // The pointers lead into the services themselves, so what is written through them holds for
    // the starts that follow.
    static std::vector<Answering*> Services() {
        SavedGames& cloud = CloudSavesManager::Service();
        return {&AppLovinManager::Service().starting,
                &FirebaseManager::Service(),
                &FacebookManager::Service(),
                &UpdateManager::Service(),
                &OnlineServicesManager::Service(),
                &cloud.signingIn,
                &cloud.opening,
                &cloud.committing};
    }
    void Play(int gems) {  // a new game or the saved one, and saves it with so many gems
        Start();
        ASSERT_TRUE(EntersGame());
        SaveWith(gems);
    }
    static void Write(const fs::path& file, std::string_view bytes) { WriteFile(file, bytes); }
    static void PutInCloud(const std::string& save) {
        // The cloud's file has a line of its own before the bytes of the save.
        Write(DataFolder() / "Cloud/PGSAutosave", "0 by a test\n" + save);
    }
    static int Kept(std::string_view name) {  // files that could not be read
        int count = 0;
        // This looks only into the folder of the saves, and the iterator throws if that folder
        // does not exist.
        for (const fs::directory_entry& file : fs::directory_iterator(SavePath().parent_path()))
            count += file.path().extension() == ".unreadable" && file.path().filename().string().starts_with(name);
        return count;
    }
};

TEST_F(GameCycleTest, QuittingSavesAndTheNextStartContinues) {
    Start();
    ASSERT_TRUE(EntersGame());
    std::string id = Game::GameInstanceController->Entity().GetComponent<GameInstanceComponent>()->gameInstanceId;
    RunSeconds(5, 0.1);
    SaveWith(77);
    // This gem comes after the last explicit save, so 78 at the next start can only come from the
    // save that quitting makes.
    Game::GemsController->AddGems(1, {});
    Quit();

    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 78);
    const GameInstanceComponent& game = *Game::GameInstanceController->Entity().GetComponent<GameInstanceComponent>();
    EXPECT_EQ(game.gameInstanceId, id);
    EXPECT_EQ(game.sessionsCount, 2);
    EXPECT_GT(game.TotalTimePlayed(), Seconds(5));
    // Loading has just made the save the backup, and nothing was saved since, so both files are
    // equal byte for byte.
    EXPECT_EQ(ReadFile(SavePath()), ReadFile(SavePath("backup")));
}

TEST_F(GameCycleTest, AChosenLanguageIsSpokenFromTheNextStartOn) {
    Start();
    ASSERT_TRUE(EntersGame());
    for (const char* key : {"Menu", "Settings", "Choice", "Русский", "OK"}) {
        Tap(key);
        RunSeconds(0.5);
    }
    // The title is still English after the choice; the new language shows only after the restart
    // below.
    EXPECT_TRUE(Sees("Settings"));
    Tap("Close");
    RunSeconds(0.5);
    Quit();

    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(0.5);  // the greeting goes
    Tap("Menu");
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("Настройки"));
}

TEST_F(GameCycleTest, BuildersGoOnWhileTheGameIsClosed) {
    Start();
    ASSERT_TRUE(EntersGame());
    // The room is looked up at each call, because every start builds its centers anew and a room
    // kept from before would belong to the closed game.
    auto room = [] { return Game::CurrentCenter->GetModules(ModuleType::MaintenanceRoom).front(); };
    Game::MoneyController->AddMoney(float(room()->ConstructionCostInfo().cost));
    ASSERT_TRUE(room()->StartConstruction());
    RunSeconds(2);
    Quit();

    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(room()->CurrentState(), ModuleState::Constructing);
    Quit();

    // The first restart found the room still under construction, so it is these five hours, passed
    // while the game was closed, that finish it.
    webTime += std::chrono::hours(5);
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(1);
    EXPECT_TRUE(room()->IsBuilt());
}

TEST_F(GameCycleTest, NoServiceKeepsThePlayerFromTheGame) {
    // All services fail together, first by refusing and then by answering after 1000 seconds. The
    // second case shows that the start does not wait for them without limit.
    for (Answering broken : {Answering{.works = false}, Answering{.works = true, .seconds = 1000}}) {
        for (Answering* service : Services()) *service = broken;
        Start();
        EXPECT_TRUE(EntersGame()) << broken.seconds;
    }
}

TEST_F(GameCycleTest, WithoutATimeThePlayerIsToldAndMayTryAgain) {
    webTime = {};
    Start();
    ASSERT_TRUE(RunUntil([&] { return Sees("No connection"); }));
    // The first try is made while the web is still silent and must lead back to the message, not
    // past it.
    RunSeconds(1);
    Tap("Try again");
    RunSeconds(1);
    EXPECT_TRUE(Sees("No connection"));
    webTime = Date(2024, 1, 1, 12);
    Tap("Try again");
    EXPECT_TRUE(EntersGame());
}

TEST_F(GameCycleTest, AnUnreadableSaveFallsBackAndIsKept) {
    Play(50);
    Start();
    ASSERT_TRUE(EntersGame());  // now there is a backup, too
    SaveWith(60);
    // Otherwise the cloud might supply a save, and the fall back to the backup would not be seen.
    CloudSavesManager::Service().opening.works = false;

    std::string whole = ReadFile(SavePath());
    // Only the last 20 bytes are missing, so a look at the head does not reveal the damage; it
    // shows when the rest is read.
    Write(SavePath(), whole.substr(0, whole.size() - 20));  // its head is fine
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
    EXPECT_EQ(Kept("autosave"), 0);  // as long as nothing takes its place
    // The unreadable file is put aside only now, when a new save would overwrite it.
    SaveWith(51);
    EXPECT_EQ(Kept("autosave"), 1);

    Write(SavePath(), "?");
    Write(SavePath("backup"), "?");
    // With this file unreadable too, there is nothing left to fall back on, and the player has to
    // be asked.
    Write(DataFolder() / "userData.dat", "?");
    Start();
    ASSERT_TRUE(RunUntil([&] { return Sees("New game"); }));
    RunSeconds(1);
    Keep("NewGame");
    EXPECT_TRUE(std::ranges::any_of(
        Texts(), [](const std::string& text) { return text.find(SavePath().parent_path().string()) != text.npos; }));
    EXPECT_EQ(Kept("autosave"), 1);  // nothing happens before the player has decided
    Tap("New game");
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 20);  // a new game
    SaveWith(21);
    // The file from the first part and the one holding "?" are both there: the second must not
    // overwrite the first.
    EXPECT_EQ(Kept("autosave"), 2);
    EXPECT_TRUE(fs::exists(DataFolder() / "userData.dat.1.unreadable"));
    Start();
    ASSERT_TRUE(EntersGame());
    // The backup is put aside later than the save, since it is this start that writes a new one in
    // its place.
    EXPECT_EQ(Kept("backup"), 1);
}

TEST_F(GameCycleTest, TheLongerPlayedSaveIsContinued) {
    Play(50);
    std::string early = ReadFile(SavePath());
    // These seconds make `late` the longer played of the two saves. Both are of the same game, so
    // no question is asked between them.
    RunSeconds(5, 0.1);
    SaveWith(70);
    std::string late = ReadFile(SavePath()), broken = late.substr(0, 100);

    struct Case {
        std::string what, local, cloud;
        int gems;
    };
    // 70 gems can only come from `late` and 50 only from `early`. The broken cloud holds the first
    // 100 bytes of `late`, so it belongs to the longer save and must lose all the same.
    for (const Case& one : {Case{"the cloud is ahead", early, late, 70}, Case{"the cloud is behind", late, early, 70},
                            Case{"no local save", "", early, 50}, Case{"a broken cloud", early, broken, 50}}) {
        fs::remove(SavePath());
        if (!one.local.empty()) Write(SavePath(), one.local);
        PutInCloud(one.cloud);
        Start();
        ASSERT_TRUE(EntersGame()) << one.what;
        EXPECT_EQ(Gems(), one.gems) << one.what;
    }
}

// The backup is of a longer game that was there before.
TEST_F(GameCycleTest, ADamagedSaveIsFollowedByTheSameGameFromTheCloud) {
    Play(50);
    RunSeconds(20, 0.1);
    SaveWith(50);
    std::string former = ReadFile(SavePath());
    // With the saves and the cloud gone, the next `Play` begins another game instead of continuing
    // this one.
    fs::remove_all(SavePath().parent_path());
    fs::remove_all(DataFolder() / "Cloud");
    Play(70);
    PutInCloud(ReadFile(SavePath()));
    // Save, backup and cloud now differ: the save is damaged, the backup has 50 gems and 20 more
    // seconds of play, the cloud has the damaged game with 70. Being longer or nearer at hand must
    // not decide.
    Write(SavePath("backup"), former);
    Write(SavePath(), "damaged");
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 70);
    TakeErrors();
}

TEST_F(GameCycleTest, ACloudThatThePlayerLeftStaysLeftWhenHisSaveIsDamaged) {
    Play(50);
    RunSeconds(20, 0.1);
    SaveWith(50);
    std::string other = ReadFile(SavePath());
    fs::remove_all(SavePath().parent_path());
    fs::remove_all(DataFolder() / "Cloud");
    Play(70);
    // The cloud now holds another game, and a longer one, so the start has to ask.
    PutInCloud(other);
    Start();
    ASSERT_TRUE(RunUntil([this] { return Sees("You have two hospitals"); }));
    RunSeconds(0.5);
    Tap("This one");
    ASSERT_TRUE(EntersGame());
    ASSERT_EQ(Gems(), 70);
    // The cloud can still be read and has 50 gems, so 70 can only come from the backup. The
    // player's choice has to hold although the save it was made for is damaged.
    Write(SavePath(), "damaged");
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 70);
    TakeErrors();
}

TEST_F(GameCycleTest, ACloudThatComesLateIsAskedAgain) {
    Play(50);
    Loop::PassRealTime(100);
    SaveWith(70);
    std::string late = ReadFile(SavePath());
    fs::remove_all(SavePath().parent_path());
    PutInCloud(late);
    CloudSavesManager::Start();
    // Signing in takes longer than the start waits, so a new game with 20 gems begins before the
    // cloud's save is known.
    CloudSavesManager::Service().signingIn.seconds = 10;
    GameCycleController::BeginWithLessons = true;  // as on a new device
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 20);
    ASSERT_TRUE(RunUntil([this] { return Sees("You have two hospitals"); }));
    RunSeconds(0.5);
    Keep("SaveChoice");
    EXPECT_EQ(Gems(), 20);  // nothing happens before the player has decided
    Loop::SetFocus(false);
    // Just over the 120 seconds after which the game loads its save again. The question has to
    // survive that, but must not stand there twice.
    Loop::PassRealTime(121);
    Loop::SetFocus(true);
    RunSeconds(1);
    auto questions = UiManager::Instance()->Owner().Below<SaveChoiceScreen>(false);
    EXPECT_EQ(std::ranges::count_if(questions, [](const auto& one) { return one->IsShowing(); }), 1);
    Tap("From the cloud");
    // `IsInGame` is tested first, so the gems are not asked for while the chosen save is loading.
    EXPECT_TRUE(RunUntil([] { return IsInGame() && Gems() == 70; }));
}

TEST_F(GameCycleTest, WhatWasDoneHereIsNotReplacedUnasked) {
    Play(50);
    std::string early = ReadFile(SavePath());
    Loop::PassRealTime(100);
    SaveWith(70);
    std::string elsewhere = ReadFile(SavePath());
    Write(SavePath(), early);
    // The save made below is thus an hour younger than the copy that goes to the cloud, while that
    // copy has 100 more seconds of play. Neither is plainly ahead, so the player is asked.
    webTime += std::chrono::hours(1);
    CloudSavesManager::Service().opening.works = false;
    Start();
    ASSERT_TRUE(EntersGame());
    SaveWith(60);  // after the copy in the cloud was made
    PutInCloud(elsewhere);
    CloudSavesManager::Service().opening.works = true;
    // Only the first start asks. The other two must reach the game without a tap and still have 60
    // gems, so the answer is remembered.
    for (int start = 0; start < 3; start++) {
        Start();
        if (start == 0) {
            ASSERT_TRUE(RunUntil([this] { return Sees("You have two hospitals"); }));
            RunSeconds(0.5);
            Tap("This one");
        }
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Gems(), 60) << start;
    }
}

TEST_F(GameCycleTest, ASaveOfANewerReleaseAsksForAnUpdate) {
    Play(50);
    std::string save = ReadFile(SavePath()), newer = WithVersion(save, 99, 0);
    Write(SavePath(), newer);
    Start();
    ASSERT_TRUE(RunUntil([&] { return Sees("Time for an update"); }));
    RunSeconds(1);
    // The save of the newer release must stay as it is, byte for byte, so that the updated program
    // can read it.
    EXPECT_EQ(ReadFile(SavePath()), newer);

    // One that the cloud brings while the game runs: here it goes on, and leaves the cloud alone.
    Write(SavePath(), save);
    PutInCloud(newer);
    std::string cloud = ReadFile(DataFolder() / "Cloud/PGSAutosave");
    CloudSavesManager::Start();
    // The delay lets the game begin with the local save before the cloud's newer one is seen.
    CloudSavesManager::Service().signingIn.seconds = 10;
    Start();
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(RunUntil([&] { return Sees("Time for an update"); }));
    RunSeconds(1);
    Tap("Close");
    RunSeconds(60, 0.1);
    SaveWith(60);
    RunSeconds(1);
    EXPECT_NE(ReadFile(SavePath()), save);
    Loop::SetFocus(false);
    // Long enough to load the save again, which must neither repeat the message nor take the
    // cloud's save.
    Loop::PassRealTime(121);
    Loop::SetFocus(true);
    ASSERT_TRUE(EntersGame());
    RunSeconds(1);
    EXPECT_EQ(Gems(), 60);
    EXPECT_FALSE(Sees("Time for an update"));  // said once
    // The local file has changed since, but the cloud's has not: an older release must not write
    // over a save that it cannot read.
    EXPECT_EQ(ReadFile(DataFolder() / "Cloud/PGSAutosave"), cloud);
}

TEST_F(GameCycleTest, AMistakeOfTheProgramCostsNoSave) {
    // Without the cloud only the save with 60 gems and the backup with 50 can be loaded.
    CloudSavesManager::Service().signingIn.works = false;
    Play(50);
    Start();
    ASSERT_TRUE(EntersGame());  // now there is a backup, too
    SaveWith(60);
    Start();
    auto whole = Shell::GetDimension;
    // Every load now fails although the files are whole, so the failure says nothing against the
    // save.
    Shell::GetDimension = [](DimensionName) -> Ref<Dimension> { throw Error("A mistake."); };
    ASSERT_TRUE(RunUntil([&] { return Sees("Try again"); }));
    RunSeconds(20, 0.1);
    // The save is not put aside as unreadable, even after 20 seconds at the message.
    EXPECT_EQ(Kept("autosave"), 0);
    Tap("Try again");
    // The older copy is offered only after a second failure, since the first may pass.
    ASSERT_TRUE(RunUntil([&] { return Sees("Older copy"); }));
    RunSeconds(1);
    Keep("OlderCopy");
    Shell::GetDimension = whole;
    EXPECT_FALSE(TakeErrors().empty());

    Tap("Older copy");
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), 50);
    SaveWith(51);
    // The player has chosen the older copy, so the save with 60 gems is put aside when 51 would
    // replace it.
    EXPECT_EQ(Kept("autosave"), 1);  // the one with 60
}

TEST_F(GameCycleTest, ANewGameBeginsWithoutTheFailuresOfTheLastOne) {
    CloudSavesManager::Service().signingIn.works = false;
    Play(50);
    Start();
    auto whole = Shell::GetDimension;
    auto fail = [](DimensionName) -> Ref<Dimension> { throw Error("A mistake."); };
    Shell::GetDimension = fail;
    ASSERT_TRUE(RunUntil([&] { return Sees("Try again"); }));
    RunSeconds(0.5);
    // The second failure in a row is what brings the offer of a new game.
    Tap("Try again");
    ASSERT_TRUE(RunUntil([&] { return Sees("New game"); }));
    Shell::GetDimension = whole;
    RunSeconds(0.5);
    Tap("New game");
    ASSERT_TRUE(EntersGame());
    SaveWith(51);
    Shell::GetDimension = fail;
    App::GameCycleController->Continue();
    ASSERT_TRUE(RunUntil([&] { return Sees("Try again"); }));
    // This is the first failure of the new game. If the two from before still counted, a new game
    // would be offered right away.
    EXPECT_FALSE(Sees("New game"));
    Shell::GetDimension = whole;
    TakeErrors();
}

TEST_F(GameCycleTest, AFolderThatCanNotBeReadIsSaidAndMayBeMended) {
    fs::create_directories(DataFolder());
    // Opening anything below a link to itself fails with an error, which differs from a folder
    // that is not there. A missing one would simply mean a new game.
    fs::create_directory_symlink("Saves", DataFolder() / "Saves");  // leads to itself
    Start();
    ASSERT_TRUE(RunUntil([&] { return Sees("That did not work"); }));
    TakeErrors();
    RunSeconds(1);
    // This removes the link itself and does not follow it.
    fs::remove(DataFolder() / "Saves");
    Tap("Try again");
    EXPECT_TRUE(EntersGame());
}

TEST_F(GameCycleTest, AClockThatIsTurnedBackPaysNothingTwice) {
    for (bool isTrusted : {true, false}) {
        timeSettings->sources = {isTrusted ? TimeSyncSource::HTTP : TimeSyncSource::Local};
        Start();
        ASSERT_TRUE(EntersGame());
        BaseOfflineController& offline = *Game::CurrentCenter->OfflineController();
        DateTime now = App::Time(), tomorrow = now + std::chrono::days(1);
        offline.SetLastSeen(tomorrow);
        offline.SetLastSeen(now);
        // With the time from the web, the last visit may be set back to `now`. With the local
        // clock it stays at `tomorrow`; otherwise one could turn the clock back and be paid for
        // the same day again.
        EXPECT_EQ(offline.LastSeen(), isTrusted ? now : tomorrow);
    }
}

TEST_F(GameCycleTest, ASaveThatVanishedIsReplacedByTheBackup) {
    Play(50);
    Start();
    ASSERT_TRUE(EntersGame());
    // The cloud must not step in, so that the 50 gems can only come from the backup.
    CloudSavesManager::Service().opening.works = false;
    SaveWith(60);
    fs::remove(SavePath());
    App::GameCycleController->Continue();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Gems() == 50; }));
}

TEST_F(GameCycleTest, AFullDiskStopsNobody) {
    Play(50);
    fs::remove(SavePath());
    // A folder that is not empty stands where the save belongs, so no file can be written or moved
    // there.
    fs::create_directories(SavePath() / "in the way");
    SaveWith(60);
    auto isTold = [&] { return Sees("That did not work"); };
    EXPECT_TRUE(RunUntil(isTold, 20));
    Loop::SetFocus(false);
    Loop::PassRealTime(121);
    Loop::SetFocus(true);  // the load closes what he has not read
    ASSERT_TRUE(EntersGame());
    // The first message was closed by the load and not by the player, so it has to come again.
    EXPECT_TRUE(RunUntil(isTold, 20));
    RunSeconds(0.5);
    Tap("Continue");
    RunSeconds(1);
    // Once he has read it and gone on, the same failure is not told again, though the folder is
    // still in the way.
    EXPECT_FALSE(RunUntil(isTold, 20));
    EXPECT_TRUE(IsInGame());
    fs::remove_all(SavePath());
    // With the way free, the game has to save by itself within these 16 seconds; nothing here asks
    // it to.
    RunSeconds(16, 0.1);
    EXPECT_TRUE(fs::is_regular_file(SavePath()));
}

TEST_F(GameCycleTest, WhereNothingCanBeWrittenOnePlaysAllTheSame) {
    // A plain file as a parent makes every attempt to create a folder below it fail, whatever
    // rights the user has.
    Write(DataFolder() / "file", "");
    SetDataFolder(DataFolder() / "file/folder");
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_TRUE(RunUntil([&] { return Sees("That did not work"); }, 17));
    RunSeconds(0.5);
    Tap("Continue");
    EXPECT_TRUE(IsInGame());
    TakeErrors();
}

TEST_F(GameCycleTest, ALongAbsenceLoadsTheSaveAgain) {
    struct Case {
        double seconds;
        bool overlay, reloads;
    };
    // The first two cases enclose the usual limit between 119 and 121 seconds. After
    // `DontLoadOnFocus` the limit is higher: 200 seconds do not reload, 301 do.
    for (const Case& one :
         {Case{119, false, false}, Case{121, false, true}, Case{200, true, false}, Case{301, true, true}}) {
        Start();
        ASSERT_TRUE(EntersGame());
        if (one.overlay) App::GameCycleController->DontLoadOnFocus();
        Game::GemsController->AddGems(5, {});
        int gems = Gems();
        // The gems added above were not saved by the test, so losing the focus has to save them,
        // or the reload would lose them.
        Loop::SetFocus(false);
        Loop::PassRealTime(one.seconds);
        Loop::SetFocus(true);
        // This is tested before any frame runs, so the load has to begin as soon as the focus
        // returns.
        EXPECT_EQ(!IsInGame(), one.reloads) << one.seconds;
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Gems(), gems);
    }
}

TEST_F(GameCycleTest, AFailedLoadWaitsForThePlayerHoweverLongHeIsAway) {
    Play(50);
    Start();
    auto whole = Shell::GetDimension;
    Shell::GetDimension = [](DimensionName) -> Ref<Dimension> {
        // The focus goes while the load is still under way, so the absence begins before the
        // failure is shown.
        Loop::SetFocus(false);
        throw Error("A mistake.");
    };
    ASSERT_TRUE(RunUntil([&] { return Sees("Try again"); }));
    Shell::GetDimension = whole;
    TakeErrors();
    Loop::PassRealTime(121);
    Loop::SetFocus(true);
    RunSeconds(5, 0.1);
    // 121 seconds would reload a running game. Here the message has to stay, even though the cause
    // of the failure is gone by now.
    EXPECT_FALSE(IsInGame());
    Tap("Try again");
    EXPECT_TRUE(EntersGame());
}

TEST_F(GameCycleTest, AGameThatCannotBeginSaysSo) {
    Play(50);
    Start();
    ASSERT_TRUE(EntersGame());  // now there is a backup, too
    // This is a copy, since the object that holds the events is destroyed below and its
    // replacement needs them.
    auto events = Audio::Instance()->events;
    for (bool isNew : {true, false}) {
        Destroy(*Audio::Instance());  // something that every game needs
        if (isNew) App::GameCycleController->NewGame();
        else App::GameCycleController->Continue();
        ASSERT_TRUE(RunUntil([&] { return Sees("That did not work"); }));
        EXPECT_FALSE(TakeErrors().empty());
        RunSeconds(0.5);
        Keep("Failure");
        SceneObject::New("Audio")->Add<Audio>()->events = events;
        Tap("Try again");
        ASSERT_TRUE(EntersGame());
        // This holds after the failed new game as well: trying again leads to the save with 50
        // gems, so the failure has cost nothing.
        EXPECT_EQ(Gems(), 50);
    }
    SaveWith(51);
    EXPECT_EQ(Kept("autosave"), 0);
}

TEST_F(GameCycleTest, AStartThatFailsMayBeTriedAgain) {
    Start();
    // The object appears during the start, and it is taken away at once, before the game is
    // reached.
    ASSERT_TRUE(RunUntil([] { return bool(Audio::Instance()); }));
    auto events = Audio::Instance()->events;
    Destroy(*Audio::Instance());
    ASSERT_TRUE(RunUntil([&] { return Sees("That did not work"); }));
    // One failure is logged once, not again by each step that it passes through.
    EXPECT_EQ(TakeErrors().size(), 1u);
    RunSeconds(0.5);
    SceneObject::New("Audio")->Add<Audio>()->events = events;
    Tap("Try again");
    EXPECT_TRUE(EntersGame());
}

TEST_F(GameCycleTest, DevelopersSkipTime) {
    for (TimeSyncSource clock : {TimeSyncSource::HTTP, TimeSyncSource::Local}) {
        SCOPED_TRACE(NameOf(clock));
        timeSettings->sources = {clock};
        // The skipped hours are kept with the game, so the first clock's game must not be there
        // for the second.
        fs::remove_all(DataFolder());
        Play(50);
        DateTime before = App::Time();
        Game::GameInstanceController->SkipTime(std::chrono::hours(5));
        SaveWith(50);
        for (int i = 0; i < 2; i++) {  // the clock of this game stays ahead, and goes no further
            Start();
            ASSERT_TRUE(EntersGame());
            // Five hours are 18000 seconds. If each start added them again, the second round would
            // be at 36000.
            EXPECT_NEAR(TotalSeconds(App::Time() - before), 5 * 3600, 60);
            SaveWith(50);
        }
        App::GameCycleController->NewGame();
        ASSERT_TRUE(RunUntil([] { return IsInGame() && Gems() == 20; }));
        // A new game does not take over the skipped hours, so the time is back near `before`.
        EXPECT_NEAR(TotalSeconds(App::Time() - before), 0, 120);
    }
}

TEST_F(GameCycleTest, WhatIsAskedForDuringALoadIsDropped) {
    Play(50);
    App::GameCycleController->Continue();
    // The load has to be under way by now but not finished, or the two requests below would be
    // carried out.
    RunFrames(3);
    App::GameCycleController->NewGame();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(EntersGame());
    // A new game would have 20 gems.
    EXPECT_EQ(Gems(), 50);

    App::GameCycleController->Continue();
    RunFrames(20);
    Loop::RequestClose();  // nothing to save: no need to wait
    EXPECT_TRUE(Loop::Quitting());
}

TEST_F(GameCycleTest, ThePlayerMovesToAnotherCenterAndBack) {
    Play(50);
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    // So slow that the text shown during the download can be seen before the part has come.
    ContentCatalog::Service().bytesPerFrame = 5;
    ASSERT_TRUE(RunUntil([&] { return Sees("Bringing the hospital to you…"); }));
    // The download stands still without failing, and it is the standstill that has to lead to the
    // message.
    ContentCatalog::Service().bytesPerFrame = 0;  // the network is gone
    ASSERT_TRUE(RunUntil([&] { return Sees("No connection"); }));
    ContentCatalog::Service().bytesPerFrame = 4000;
    RunSeconds(0.5);
    Tap("Try again");
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center2);
    SaveWith(55);

    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center2);
    App::GameCycleController->SwitchToCenter(CenterType::Center1);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
    EXPECT_EQ(Gems(), 55);

    // Nothing was saved by hand after the move, so the arrival itself has to save the new center.
    Start();  // at once: who has arrived stays
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center1);
}

TEST_F(GameCycleTest, AMoveThatFailsEndsInTheLastSave) {
    Play(50);
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    // This happens after the move was asked for, so it fails on its way.
    Game::TimeSystem = nullptr;  // something that every center needs
    // Asking for `TimeSystem` as well keeps the wait from ending in the old game before it has
    // been replaced.
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::TimeSystem; }));
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_EQ(Gems(), 50);
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center1);
}

TEST_F(GameCycleTest, ALaunchPresetWaitsForTheGame) {
    Start();
    // The preset is asked for before there is a game. It has to wait, and not be lost, until the
    // game is entered.
    LaunchPreset::ApplyOnceInGame("SecondCenter").Forget();
    EXPECT_FALSE(GameStatusBuilder::Default().BuildAsResult());
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    EXPECT_EQ(Gems(), 500);
    EXPECT_EQ(Game::GetCenter(CenterType::Center1)->Status(), CenterStatus::NotActive);

    RunSeconds(1);
    GameStatusBuilder status = GameStatusBuilder::Default();
    EXPECT_TRUE(status.BuildAsResult());
    Back();  // the question whether to leave keeps others away
    RunSeconds(0.5);
    // The same builder gave true before the question was opened, so it looks at the game anew at
    // each call.
    EXPECT_FALSE(status.BuildAsResult());
    EXPECT_TRUE(status.IgnoreUiManager().BuildAsResult());
    EXPECT_FALSE(status.AddCondition([] { return false; }).BuildAsResult());
}

}  // namespace
