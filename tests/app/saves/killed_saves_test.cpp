/*
 * Kills processes while they save and checks what is left on the disk. A forked child works on a
 * copy of the running game and tells how far it came through shared memory; the parent kills it
 * and reads the save back. The parent's own game does not follow the disk until Start loads it
 * again. The later tests stay in one process and check how nested acts are saved and how much a
 * sudden end may lose.
 */
#include <csignal>

#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/saves/all_saves_controller.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/free_card.h"
#include "economy/money.h"
#include "engine/base/random.h"
#include "engine/system/files.h"

namespace fs = std::filesystem;

namespace {

// What a child process tells until it is killed.
struct Progress {
    std::atomic<int> rounds = 0;
    // The first is raised before a save and the second after it, so the number on the disk must
    // lie between them.
    std::atomic<int> begun = 0, saved = 0;  // numbers of gems
};

class KilledSavesTest : public GameTest {
protected:
    KilledSavesTest() {
        // Mapped as shared before the fork; in ordinary memory the child would write to its own
        // copy and the parent would see nothing.
        void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        progress = new (shared) Progress;
    }
    ~KilledSavesTest() override { munmap(progress, sizeof(Progress)); }

    // Saves one number of gems after another.
    void SaveUntilKilled(int from, const std::function<void()>& trouble) {
        progress->begun = progress->saved = from;
        WorkUntilKilled([&] {
            // True in the first round only, so the trouble is made once and in the child, whose
            // limits and user end with it.
            if (trouble && progress->begun == from) trouble();
            int gems = ++progress->begun;
            SaveWith(gems);
            // SaveWith does not tell whether it wrote anything, so under trouble nothing is
            // reported as saved.
            if (!trouble) progress->saved = gems;
        });
    }

    // One round after another in a process of its own, until that is killed in the middle of one.
    void WorkUntilKilled(const std::function<void()>& round) {
        progress->rounds = 0;
        const int whole = Chance().Int(0, 4);
        pid_t child = fork();
        // The child never leaves this loop, so it cannot run on into the rest of the test. The
        // counter rises after a whole round.
        if (child == 0)
            for (;; progress->rounds++) round();
        int status = 0;
        while (progress->rounds < whole && waitpid(child, &status, WNOHANG) == 0) usleep(100);
        // Up to 5 ms more, so that the kill falls anywhere in a round and not just at its
        // beginning.
        usleep(useconds_t(Chance().Int(0, 5000)));
        kill(child, SIGKILL);
        // If the child ended by itself, the loop above has already reaped it, and this fails.
        ASSERT_EQ(waitpid(child, &status, 0), child) << "it ended by itself: " << status;
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it ended by itself: " << status;
    }

    static Ref<Entity> GameOnDisk() {
        // Reads the save from the disk, not the parent's game. An unreadable save throws and so
        // fails the test.
        SaveMeta::Data read = AllSavesController().PreferredAutoSave()->ReadSaveData();
        if (read.error) throw Error("{}", read.error->message);
        return read.gameState->Get(DimensionName::General)->GetEntitiesByType(TypeAlias::GameInstance)[0];
    }
    static int ShardsOf(Entity& game) {
        int shards = 0;
        for (const Ref<CardData>& card : game.GetComponent<CardCollectionsStatus>()->data) shards += card->shards;
        return shards;
    }
    static int GemsOnDisk() { return GameOnDisk()->GetComponent<GemsStatusComponent>()->gems; }

    Progress* progress;
};

TEST_F(KilledSavesTest, ThereIsAlwaysAWholeSave) {
    Start();
    ASSERT_TRUE(EntersGame());
    SaveWith(100);
    auto fillDisk = [] {    // in the middle of a save
        ClaimDataFolder();  // as at the program's start
        // Half of the present save fits: with 40000 bytes, writing stops at 20000. The child must
        // outlive that, since WorkUntilKilled accepts no end but SIGKILL.
        rlimit most{fs::file_size(SavePath()) / 2, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &most);
    };
    auto lockFolder = [] {
        // Without the right to write, no file can be created, renamed or removed in the folder.
        fs::permissions(SavePath().parent_path(), fs::perms(0555));
        if (geteuid() == 0 && setuid(65534) != 0) abort();  // root may write anywhere
    };
    struct Case {
        std::string what;
        int kills;
        std::function<void()> trouble;
    };
    int saves = 0;
    for (const Case& one :
         {Case{"all is well", 30, {}}, {"a full disk", 10, fillDisk}, {"a locked folder", 10, lockFolder}}) {
        for (int i = 0; i < one.kills; i++) {
            // Taken from the disk, since the parent's game still has the gems of its last Start.
            int before = GemsOnDisk();
            ASSERT_NO_FATAL_FAILURE(SaveUntilKilled(before, one.trouble)) << one.what;
            int after = GemsOnDisk();
            // If 106 was saved and 107 begun, the disk may hold either. Under trouble both bounds
            // are the number from before, so the old save must be intact.
            EXPECT_GE(after, progress->saved) << one.what;
            EXPECT_LE(after, one.trouble ? before : progress->begun.load()) << one.what;
            saves += progress->begun - before;
        }
        // The locked folder outlives the child that locked it, and the next Start has to write
        // there again.
        fs::permissions(SavePath().parent_path(), fs::perms(0755));
        int gems = GemsOnDisk();
        Start();
        ASSERT_TRUE(EntersGame()) << one.what;
        EXPECT_EQ(Gems(), gems);
    }
    EXPECT_GT(saves, 2);  // else they were killed before they began
    // Looked at after the last Start, as a killed child cannot remove its own unfinished file.
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(DataFolder()))
        EXPECT_NE(file.path().extension(), ".new") << "left by a killed process";
}

// Giving shards saves the game by itself, here before the reward's mark is set.
TEST_F(KilledSavesTest, ARewardAndItsMarkAreThereOrNeither) {
    Start();
    ASSERT_TRUE(EntersGame());
    SaveWith(100);
    int claims = 0;
    for (int kill = 0; kill < 100; kill++) {
        ASSERT_NO_FATAL_FAILURE(WorkUntilKilled([] {
            // Lasts until the end of the round and holds back the save that AddShards asks for,
            // which would have the gems and shards without the mark.
            OneAct claim;
            Game::GemsController->AddGems(1, {});
            Game::Chests->AddShards({{CardId::Engineer, 1}}, false);
            Game::GameInstanceController->Entity().GetComponent<FreeCardStatus>()->cardsTaken++;
        }));
        Ref<Entity> game = GameOnDisk();
        int taken = game->GetComponent<FreeCardStatus>()->cardsTaken;
        // After three claims the disk must show 103 gems, three shards and three cards taken. Each
        // child starts again from the parent's 100 gems, so the numbers do not add up from kill to
        // kill.
        EXPECT_EQ(game->GetComponent<GemsStatusComponent>()->gems, 100 + taken);
        EXPECT_EQ(ShardsOf(*game), taken);
        claims += taken;
    }
    // Else most kills came before the first claim was written, and the checks above compared
    // nothing but zeros.
    EXPECT_GT(claims, 50);
}

TEST_F(KilledSavesTest, AnActIsWrittenOnceAndSaysHowItWent) {
    Start();
    ASSERT_TRUE(EntersGame());
    int saves = 0;
    Subscription count = Game::MessageBroker.Receive<BeforeSaveMessage>().Subscribe([&] { saves++; });
    GameSaver& saver = App::GameCycleController->GameSaver();
    {
        OneAct sale;
        {
            OneAct inner;
            Game::Chests->AddShards({{CardId::Engineer, 1}}, false);
            // The outer act is still open, so ending the inner one writes nothing; nor does the
            // direct call below.
            EXPECT_EQ(inner.End(), SaveResult::NotNow);
        }
        EXPECT_EQ(saver.TryCreateAutoSave(true), SaveResult::NotNow);
        EXPECT_EQ(saves, 0);
        EXPECT_EQ(sale.End(), SaveResult::Written);
    }
    // Still one after the scope is left: an act that was ended by hand is not written again by its
    // destructor.
    EXPECT_EQ(saves, 1);
    saver.ForbidSave();
    EXPECT_EQ(OneAct().End(), SaveResult::NotNow);
}

TEST_F(KilledSavesTest, AKilledGameLosesSixteenSecondsAtMost) {
    Start();
    ASSERT_TRUE(EntersGame());
    RunSeconds(20, 0.1);
    // This gem has 16 s to get into a periodical save. The second one comes right before Start,
    // with no frame between, and must be lost.
    Game::GemsController->AddGems(1, {});
    int gems = Gems();
    RunSeconds(16, 0.1);
    Game::GemsController->AddGems(1, {});
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), gems);
}

TEST_F(KilledSavesTest, WhoLogsOutLosesNothing) {
    Start();
    ASSERT_TRUE(EntersGame());
    Game::GemsController->AddGems(1, {});
    int gems = Gems();
    // No frame runs between this and Start, so the save has to be written within the call.
    Loop::RequestClose();  // with its display the program ends right after it
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Gems(), gems);
}

}  // namespace
