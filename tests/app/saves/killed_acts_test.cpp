/*
 * Checks that a player killed in the middle of a step leaves a save that an undisturbed one also
 * had. For each step of one scripted life, a forked child first takes it in peace and lists a
 * fingerprint of each save it sees. Further children take it from the same save and are killed at
 * a random moment, and the fingerprint they leave must be in that list. At last the parent takes
 * the step itself, so that the next one builds on it. The comparison needs equal frames and equal
 * chance in all processes, which Take provides.
 */
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <set>

#include <sys/wait.h>
#include <unistd.h>

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/saves/save_files.h"
#include "app/time/server_time.h"
#include "economy/balancy_controller.h"
#include "economy/chain_of_offers.h"
#include "economy/daily_rewards.h"
#include "economy/money.h"
#include "engine/base/random.h"
#include "engine/system/files.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "events/garage.h"
#include "patients/patients_community.h"
#include "progression/periodic_quests.h"
#include "progression/quests.h"
#include "progression/skinable_battle_pass.h"
#include "services/content_catalog.h"
#include "store_screens/chest_popup.h"
#include "world/center_controller.h"

using std::chrono::days;
using std::chrono::hours;

namespace {

// One thing that a player does, at the beginning of a frame; and what must be so before.
struct Act {
    const char* name;
    // The parent runs prepare once, before the starting save is written; act runs in each process
    // that takes the step.
    std::function<void()> prepare, act;
    std::function<bool()> isOver;  // none: it takes no time
};

// One life, in which each step is first taken by many players who are killed in the middle of it. What they leave on
// the disk is what somebody had there whom nobody disturbed; and that never holds half an act, as `WholeActs` sees to.
// More:
//   WARDKEEPER_KILLS=100 build/quick/wardkeeper_tests --gtest_filter=KilledActs*
class KilledActsTest : public GameTest {
protected:
    KilledActsTest() {
        isSeen = false;
        // Puts the defaults in place of what GameTest set, as the step with the live offer begins
        // one through Balancy.
        BalancyManager::Service() = {};
    }

    void Take(const Act& step) {
        Subscription tap = AfterFrames(1, [&] {
            // Seeded right before the act, so earlier draws do not matter. Otherwise two children
            // could get different cards from one chest, and their saves would not compare.
            Chance() = Random(7);  // all get the same
            step.act();
        });
        RunFrames(4, 0.05);
        if (step.isOver) ASSERT_TRUE(RunUntil(step.isOver, 30)) << step.name;
        RunFrames(20, 1);  // over a periodical save
    }

    // A process of its own that takes the step, and what `watch` says of it.
    template <class Watch>
    static void InAnother(const std::function<void()>& work, Watch watch) {
        // The child starts as a copy of the running game, so it needs no loading, and nothing it
        // does changes the parent's game. They share the disk, though.
        pid_t child = fork();
        if (child == 0) {
            // A child that hangs is ended by SIGALRM after ten minutes, which the last check below
            // does not accept.
            alarm(600);
            work();
            // Leaves without destructors or exit handlers, so the child does not tear down the
            // test that it was copied from.
            _exit(0);
        }
        watch(child);
        int status = 0;
        ASSERT_EQ(waitpid(child, &status, 0), child);
        // Both ends are expected: a child that was quick enough has exited, another was killed. A
        // crash is neither and fails.
        ASSERT_TRUE(WIFEXITED(status) || WTERMSIG(status) == SIGKILL) << "it ended by itself: " << status;
    }

    // All that the disk holds meanwhile, and how long that takes.
    std::set<std::string> SavesOf(const Act& step, double& seconds) {
        // The child's memory is lost to the parent, so the list goes through a file.
        std::filesystem::path list = DataFolder() / "seen.txt";
        auto begin = std::chrono::steady_clock::now();
        InAnother(
            [&] {
                std::ofstream seen(list);
                auto note = [&] { seen << Fingerprint() << std::endl; };
                // The save from before the step belongs to the list too, as a kill may come before
                // anything is written.
                note();
                Subscription frames = Loop::On(Phase::End).Subscribe(note);
                // Of two saves in one frame the end of the frame shows just the second, so the
                // file is also read before each save replaces it.
                Subscription saves = Game::MessageBroker.Receive<BeforeSaveMessage>().Subscribe(note);  // of the last
                Take(step);
            },
            [](pid_t) {});
        seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
        std::ifstream lines(list);
        std::set<std::string> saves;
        for (std::string line; std::getline(lines, line);) saves.insert(line);
        return saves;
    }
    static std::string Fingerprint() {
        static std::string bytes, print;
        std::string now = ReadFile(SavePath());
        // This is asked on each frame, so a save is parsed again only when its bytes have changed.
        if (now == bytes) return print;
        bytes = now;
        SaveMeta save(now, SavePath());
        print = fmt::format("played={};", save.TotalTimePlayed().count());
        // One part for each kind lets Unknown name what differs. The hashes need to agree just
        // within one run of the program, which is enough for processes forked from each other.
        for (const auto& [kind, value] : WholeActs::Of(*save.ReadSaveData().gameState))
            if (!kind.starts_with("SkinsMechanicStatus"))  // draws a look each day
                print += fmt::format("{}={:x};", kind, std::hash<std::string>()(value));
        return print;
    }
    // What no undisturbed player had.
    static std::string Unknown(const std::string& found, const std::set<std::string>& saves) {
        std::string unknown;
        // Cuts the text at each semicolon: "played=5;A=1;" gives "played=5" and then, from
        // position 9, "A=1". If the check fails and yet nothing is listed, each part was known
        // from some save, but no single save had them all together.
        for (size_t at = 0, end; (end = found.find(';', at)) != found.npos; at = end + 1) {
            std::string part = found.substr(at, end - at);
            if (std::ranges::none_of(saves, [&](const std::string& one) { return one.find(part) != one.npos; }))
                unknown += part + " ";
        }
        return unknown;
    }

    static BaseEventController& Event() { return *EventHelper::GetEventController(CenterType::Event1); }
    static bool IsAt(CenterType center) { return IsInGame() && Game::CurrentCenter->CenterType() == center; }
    void Pass(TimeSpan time) {
        App::ServerTimeController->AddCheatTimeShift(time);
        RunFrames(3);
    }
    static GarageController& Garage() {
        return *As<GarageController>(Game::CurrentCenter->GetModules(ModuleType::Garage).front());
    }
};

TEST_F(KilledActsTest, LeaveWhatAnUndisturbedPlayerHad) {
    auto nothing = [] {};
    auto chain = [] { return ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value(); };
    auto pass = [] { return Game::GameInstanceController->BattlePass(); };
    auto quests = [] { return Game::GameInstanceController->DailyQuests(); };
    // The order matters, as each step begins with the game that the one before has left: the raid
    // needs the journey to the event, and the loot needs the raid.
    const std::vector<Act> life = {
        {"the gift of the day",
         [&] { Pass(hours(17)); },
         [] { ControllerOfGame<DailyRewardsController>()->Claim(); },
         {}},
        {"a chest",
         nothing,
         [] {
             EXPECT_TRUE(BuyChest({ChestType::Improved, ItemSourceID::Store}));
         },
         {}},
        {"a live offer",
         [&] {
             BalancyManager::Begin("doctors_round");
             RunFrames(3);
         },
         [] {
             // Goes over a copy, so that a purchase may change the list of active offers during
             // the loop.
             for (const Ref<OfferInstance>& offer : std::vector(BalancyController::Current()->ActiveOffers().begin(),
                                                                BalancyController::Current()->ActiveOffers().end()))
                 (void)offer->TryBuy();
         },
         {}},
        {"a box of a chain", [this] { LookIntoRoom(); }, [&] { EXPECT_TRUE(chain()->TryBuy(0)); }, {}},
        {"a restored purchase",
         nothing,
         [] {
             auto team = Content::Get<InAppPurchaseConfig>("Combo3");
             GrantOnce("a receipt", [&] { return team->TryApplyPurchase(""); });
         },
         {}},
        {"a quest",
         nothing,
         [&] {
             for (const auto& quest : quests()->Quests().Quests())
                 if (quest->IsClaimable()) quests()->Quests().Claim(*quest);
         },
         {}},
        {"the ladder of the pass",
         [&] { pass()->AddPoints(200); },
         [&] {
             for (const auto& entry : pass()->Simple()->Progression()) pass()->Simple()->Claim(*entry);
         },
         {}},
        {"the pass", nothing, [&] { pass()->UnlockPremium(); }, {}},
        {"a journey", nothing, [] { Event().TravelToEventCenter(); }, [] { return IsAt(CenterType::Event1); }},
        {"a prize of the event",
         [] { Game::CurrentCenter->Sectors().front()->PatientsCommunity()->AddCured(40); },
         [] { Event().ClaimNextReward(true); },
         {}},
        {"a raid",
         [&] {
             Garage().ForceBuild();
             RunSeconds(1, 0.1);
             Garage().ForceRepair();
         },
         [] { EXPECT_TRUE(Garage().SendToTrip()); },
         {}},
        {"its loot",
         [&] {
             // The shift brings the trip near its end; the status itself changes in the frames
             // that follow, for which there are up to 60 s.
             Pass(hours(5));
             RunUntil([] { return Garage().Status() == TransportStatus::ReadyForClaim; }, 60);
         },
         [] { Garage().ClaimReward(); },
         {}},
        {"the end of the event", [&] { Pass(days(3)); }, [] { Event().OnUserCompletedEvent(); },
         [] { return IsAt(CenterType::Center1); }},
        {"the end of the pass", nothing, [] { App::ServerTimeController->AddCheatTimeShift(days(31)); }, {}},
        {"a journey for good", [] { Game::GetCenter(CenterType::Center2)->TryUnlock(); },
         [] { App::GameCycleController->SwitchToCenter(CenterType::Center2); },
         [] { return IsAt(CenterType::Center2); }},
    };

    // The shifts in the steps count from here: the 17 hours before the gift lead to about one
    // o'clock on 6 January, the next day.
    webTime = Date(2024, 1, 5, 8);  // the event has just begun
    Start();
    ContentCatalog::Service().bytesPerFrame = 1'000'000;
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    Game::GemsController->AddGems(5000, {});
    const char* wanted = std::getenv("WARDKEEPER_KILLS");
    const int kills = wanted ? std::atoi(wanted) : 1;
    int early = 0, late = 0;
    for (const Act& step : life) {
        SCOPED_TRACE(step.name);
        step.prepare();
        // Adds no gems, but puts what prepare did on the disk, so that it is part of the starting
        // save.
        SaveWith(Gems());
        const std::string before = ReadFile(SavePath()), first = Fingerprint();
        double seconds = 0;
        std::set<std::string> saves = SavesOf(step, seconds);
        // With a single fingerprint the step would have written nothing new, and the kills would
        // prove nothing.
        ASSERT_GT(saves.size(), 1u);
        for (int i = 0; i < kills; i++) {
            // The child before has left its own save. The parent's memory still stands before the
            // step, so with this the disk does too.
            WriteFile(SavePath(), before);
            InAnother([&] { Take(step); },
                      [&](pid_t child) {
                          // Spread over the time that the undisturbed child took: for 0.8 s the
                          // wait is up to 800000 microseconds. It is drawn in the parent, whose
                          // generator moves on from kill to kill.
                          usleep(useconds_t(Chance().Float(0, float(seconds)) * 1e6f));
                          // A child that has already ended is still unreaped here, so its number
                          // cannot belong to another process.
                          kill(child, SIGKILL);
                      });
            // The whole fingerprint must match one save; parts from two different saves would be
            // half an act.
            EXPECT_TRUE(saves.contains(Fingerprint())) << Unknown(Fingerprint(), saves);
            (Fingerprint() == first ? early : late)++;
        }
        WriteFile(SavePath(), before);
        Take(step);
        for (const std::string& error : TakeErrors()) ADD_FAILURE() << error;
        // A failed ASSERT in Take leaves just Take, so the life is ended here; the later steps
        // would start from a wrong game.
        if (HasFatalFailure()) return;
    }
    // With 100 kills for each of the 15 steps there are 1500, of which at least 101 must have come
    // before the first new save and 101 after it. Few kills are too much a matter of luck to ask
    // this.
    if (kills > 10) EXPECT_GT(std::min(early, late), kills);
}

}  // namespace
