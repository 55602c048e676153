/*
 * Fills a hospital of the running game and measures whole days, a journey, single frames and
 * changes of clothes in it. FullHospital prepares everything in its constructor: it starts a
 * RunningGame, for the two larger sizes on content rewritten by LargeContent, then builds,
 * upgrades and hires, and lets a day pass before anything is timed. Its Run steps the loop, tops
 * up the patients and lets Look note how long somebody stays after his cure; Count turns this into
 * counters, and into an error if it was too long.
 */
#include <benchmark/benchmark.h>

#include <malloc.h>
#include <optional>
#include <regex>

#include "agents/brain.h"
#include "agents/clothes.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "core/util/collections.h"
#include "economy/money.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"
#include "modules/sector.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "running_game.h"
#include "stand_ins.h"
#include "start/launch_preset.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_time.h"

// The first hospital with every bed and every guild full, one with 190 patients and one with 670. Aims: a day of 12
// minutes takes 0.3, 1.5 and 8 s unseen; a frame 1 ms without the rasterizer, but for the last; whoever is well goes
// home; after ten days memory is where it was after the first. The hospitals of events cost no more than the first.
// With the rasterizer the first hospital shows 30 frames a second.

namespace fs = std::filesystem;

namespace {

void Rewrite(const fs::path& file, const std::function<std::string(std::string)>& how) {
    WriteFile(file, how(ReadFile(file)));
}

struct Size {
    int wards;         // that have
    int cells, inRow;  // more of them, on new ground west of the hospital
    float staff;       // times as many in each guild
};
// Indexed by the enum below. The entry of First only keeps the order: its staff factor of 0 would
// bring each cap to 0, so only Large and Huge are handed to LargeContent.
constexpr Size sizes[] = {{}, {1, 84, 17, 4}, {2, 162, 33, 14}};
enum { First, Large, Huge, Wastelands, Mesa };

// Copies the content and edits the JSON as plain text, so a pattern that is not found leaves its
// file as it was, without an error. The number of cells, their construction infos and the names in
// the scene have to grow together.
fs::path LargeContent(const Size& size) {
    fs::path folder = fs::temp_directory_path() / "wardkeeper_large_content";
    // What an earlier run left has to go first: without an overwrite option fs::copy fails on
    // files that exist.
    fs::remove_all(folder);
    fs::copy("content", folder, fs::copy_options::recursive);
    constexpr int known = 8;
    const int more = size.cells, inRow = size.inRow;
    // Rows are rounded up: 84 cells with 17 in a row need (84 + 16) / 17 = 5 rows, so the ground
    // is 8 * 17 + 14 = 150 wide and 16 * 5 + 16 = 96 deep.
    const int width = 8 * inRow + 14, depth = 16 * ((more + inRow - 1) / inRow) + 16;

    std::string blocks;
    // Counts down from ward 2: Large enlarges only that one, Huge also ward 1.
    for (int ward = 2; ward > 2 - size.wards; ward--) {
        Rewrite(folder / fmt::format("rooms/Center1Ward{}.json", ward), [more](std::string text) {
            text = std::regex_replace(text, std::regex(R"("cellsAmount": \d+)"),
                                      fmt::format(R"("cellsAmount": {})", known + more));
            // For Large, cellsAmount becomes 8 + 84 = 92 and this list grows by the same 84, put
            // before the entries already there.
            std::string infos;
            for (int i = 0; i < more; i++) infos += R"({ "time": 1, "cost": 1 }, )";
            return std::regex_replace(text, std::regex(R"("cellConstructionInfos": \[)"), "$&" + infos);
        });
        const int top = ward == 2 ? 100 : 148;  // the first ward's ground lies behind that of the second
        std::string names, cells;
        for (int i = 1; i <= known; i++) names += fmt::format(R"("/Cell{}", )", i);
        for (int i = 0; i < more; i++) {
            names += fmt::format(R"("/More{}", )", i);
            cells += fmt::format(R"({{ "name": "More{}", "from": "Center1CellScene", "position": [{}, 0, {}] }}, )", i,
                                 -73.5 - 8 * (i % inRow), top - 16 - 16 * (i / inRow));
        }
        // The ground starts at x = -60 and goes west: for Large its middle is at -135 and its edge
        // at -210, beyond the last cell at -201.5. The list of names ends in a comma, which the
        // reader of the content has to accept.
        blocks += fmt::format(
            R"("/Block{}": {{ "BlockBehaviour": {{ "cellBehaviours": [{}] }}, "children": [{}
                {{ "name": "Ground", "NavFloor": {{}}, "Renderer": {{ "material": "World" }},
                   "Shapes": {{ "shapes": [{{ "size": [{}, 0.1, {}], "at": [{}, 0.06, {}], "color": "#DDD7C9" }}] }} }}] }}, )",
            ward, names, cells, width, depth, -60 - width / 2, top - depth / 2);
    }
    WriteFile(folder / "centers/Center1.json",
              fmt::format(R"({{ "from": "QuietValley", "/Sector1": {{ {} }} }})", blocks));
    for (const fs::directory_entry& room : fs::directory_iterator(folder / "rooms"))
        Rewrite(room.path(), [staff = size.staff](const std::string& text) {
            // Only the first cap in a file is scaled, and a fraction is cut off: 5 becomes 20 in
            // Large. A room without a cap is written back unchanged.
            std::smatch cap;
            if (!std::regex_search(text, cap, std::regex(R"("cap": (\d+))"))) return text;
            return cap.prefix().str() + fmt::format(R"("cap": {})", int(float(std::stoi(cap[1])) * staff)) +
                   cap.suffix().str();
        });

    // Radiation therapy has a bed for every 12 cells, as usual: with two, most patients stood in its line. The new ones
    // share one place.
    std::string offers, names, beds;
    // Large gets 1 * 84 / 12 = 7 more beds, Huge 2 * 162 / 12 = 27. The three texts grow in step,
    // so offer, name and bed of the same number stand at the same place in their lists.
    for (int i = 0; i < size.wards * more / 12; i++) {
        offers += R"({ "facilityType": "Infirmary_Bed", "tiers": [{ "health": 60, "time": 9 }] }, )";
        names += fmt::format(R"("/More{}", )", i);
        beds += fmt::format(R"({{ "name": "More{}", "RadiationTherapyBed": {{ "tiers": [null, "InfusionBed"] }},
            "children": [{{ "InteractionInfo": {{}} }}, {{ "InteractionInfo": {{}} }}] }}, )",
                            i);
    }
    // Puts the entries at the front of the list. Each match in the file gets them, so a list that
    // is to grow once must occur there once.
    auto add = [&folder](const char* room, const char* list, const std::string& what) {
        Rewrite(folder / "rooms" / room, [&](const std::string& text) {
            return std::regex_replace(text, std::regex(fmt::format(R"("{}": \[)", list)), "$&" + what);
        });
    };
    add("Infirmary.json", "facilities", offers);
    add("InfirmaryFullScene.json", "facilities", names);
    add("InfirmaryFullScene.json", "children", beds);
    return folder;
}

struct FullHospital {
    FullHospital(int size, bool isSeen)
        : game({size == Large || size == Huge ? LargeContent(sizes[size]) : "content"}, isSeen) {
        // Wastelands travels to number 11, which is CenterType 50, and Mesa to 12, which is 51.
        // Afterwards center has to be read anew, as it still points to the hospital the game began
        // with.
        if (size >= Wastelands) {
            LoadCenter journey;
            journey.number = size == Wastelands ? 11 : 12;
            journey.Apply();
            for (CenterType to = CenterType(39 + journey.number);
                 !Game::GameInstanceController->IsInGame() || Game::CurrentCenter->CenterType() != to;)
                Loop::Frame(0.03);
            center = Game::CurrentCenter.Get();
        }
        center->MoneyController()->AddMoney(1e15f);
        // Repeats until a pass finds nothing to build, so that rooms which appear through a build
        // get their turn too. The exchange sets isDone before each pass and a build takes it back.
        // The loop walks a copy, so a change of the list cannot upset it.
        for (bool isDone = false; !std::exchange(isDone, true);)
            for (const Ref<ModuleController>& room : std::vector(center->InnerModules()))
                if (!room->IsBuilt()) room->ForceBuild(), isDone = false;
        for (const Ref<ModuleController>& room : center->InnerModules())
            if (auto equipped = As<FacilitiesModuleController>(room))
                for (const Weak<IFacility>& facility : equipped->Facilities()) facility->Upgrade(true).Forget();
        Run(5);
        for (const Ref<GuildController>& guild : center->StaffController()->AvailableGuilds())
            while (guild->CanHire(true)) guild->Hire(true).Forget();
        Run(720);
    }

    // Trucks come without a break. When they are too slow, others are simply there.
    void Run(int seconds, int framesASecond = 10) {
        PatientsFellowship& patients = *center->PatientsFellowship();
        auto trucks = center->GetMechanic<PatientGeneratorController>();
        for (int second = 0; second < seconds; second++) {
            for (int i = 0; i < framesASecond; i++) Loop::Frame(1.0 / framesASecond);
            if (trucks->State().Value() == GenerationState::Ready) trucks->TryStartArrive();
            constexpr int inTruck = 12;
            // Leaves room for one truck. With a cap of 190 and 170 patients, 190 - 12 - 170 = 8
            // are added; with 180 the number is negative and nobody is. At most 12 come in a
            // second.
            int missing = patients.PatientsCap() - inTruck - patients.PatientsAmount().Value();
            for (int i = 0; i < std::min(missing, inTruck); i++) Settle();
            Look();
        }
    }

    // Adds one patient without a truck. He gets his place and parent before Initialize, and his
    // brain starts last, when he is settled. If no cell has space nobody comes, and Run tries
    // again a second later.
    void Settle() {
        PatientsFellowship& patients = *center->PatientsFellowship();
        CellInfo cell = RandomElement(patients.AvailableCells());
        if (!cell.freeSpace) return;
        Ref<PatientController> patient = patients.CreatePatient(cell);
        Weak<SceneObject> root = center->WorldObject()->Get<CenterBehaviour>()->patients;
        patient->SetInstantiationInfo({Pose{patient->Cell().SpawnPoint()}, root});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        patient->Brain()->StartBrain();
    }

    // The later of cure and redemption counts: cured at 100 s and redeemed at 160 s, a patient
    // still here at 200 s is 40 s late. A time still ahead gives a negative span, which cannot
    // lower latest.
    void Look() {
        for (const Ref<PatientController>& patient : center->PatientsFellowship()->AllPatients()) {
            const PatientStatusComponent& status = patient->PatientStatus();
            if (status.isPunished) continue;  // he stays until that is over
            TimeSpan late = Game::TimeSystem->DateTimeNow() - std::max(status.cureTime, status.redemptionTime);
            latest = std::max(latest, float(TotalSeconds(late)));
        }
    }

    // Covers the setup too, since the constructor already calls Run and with it Look.
    void Count(benchmark::State& state) {
        int staff = 0;
        for (const Ref<GuildController>& guild : center->StaffController()->AvailableGuilds())
            staff += guild->CurrentTotal();
        state.counters["patients"] = center->PatientsFellowship()->PatientsAmount().Value();
        state.counters["staff"] = staff;
        state.counters["cured"] = center->Cured().Value();
        state.counters["longest after cure, s"] = latest;
        constexpr float tooLong = 450;  // than a night, a wait for one of few orderlies and a long walk
        if (latest > tooLong) state.SkipWithError("Somebody was well and did not go home.");
    }

    RunningGame game;
    // Has to stay below game: members are initialized in the order of their declaration, and there
    // is no current center before the game runs.
    CenterController* center = Game::CurrentCenter.Get();
    float latest = 0;  // seconds that somebody stayed after he was well
};

// Each iteration is one day. The reading after the first is the base, so what the setup and that
// day keep for good does not count: 10 iterations show the growth over nine days.
void DaysOfPatients(benchmark::State& state) {
    FullHospital hospital(int(state.range(0)), false);
    std::vector<size_t> memory;
    for (auto _ : state) {
        hospital.Run(720);
        memory.push_back(mallinfo2().uordblks);
    }
    hospital.Count(state);
    for (size_t one : memory) fprintf(stderr, "%zu ", one / 1000);
    // The sizes are unsigned: without the casts, memory that shrank would wrap around to a huge
    // number.
    state.counters["grown, KB"] = (double(memory.back()) - double(memory.front())) / 1000;
}
BENCHMARK(DaysOfPatients)->Arg(First)->Iterations(10)->Unit(benchmark::kSecond);
BENCHMARK(DaysOfPatients)->Arg(Large)->Arg(Huge)->Iterations(3)->Unit(benchmark::kSecond);

// From another hospital back into this one, with all who live there. Aim: 0.1 s of work.
void JourneyBack(benchmark::State& state) {
    FullHospital hospital(First, false);
    auto goTo = [](CenterType to) {
        auto isThere = [to] {
            return Game::GameInstanceController->IsInGame() && Game::CurrentCenter->CenterType() == to;
        };
        // Asks again before each frame until the game has arrived; if it is there already, nothing
        // happens.
        for (; !isThere(); Loop::Frame(0.03)) {
            App::GameCycleController->SwitchToCenter(to, true);
            UiManager::Instance()->AnswerWhatCameByItself();  // the greeting
        }
    };
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    for (auto _ : state) {
        state.PauseTiming();
        goTo(CenterType::Center2);
        state.ResumeTiming();
        goTo(CenterType::Center1);
    }
    hospital.Count(state);
}
BENCHMARK(JourneyBack)->Iterations(5)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void FramesOfPatients(benchmark::State& state) {
    NoRasterizer none;  // its first day needs no pictures either
    FullHospital hospital(int(state.range(0)), true);
    long before = allocations;
    for (auto _ : state) Loop::Frame(1.0 / 60);
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    state.counters["patients"] = hospital.center->PatientsFellowship()->PatientsAmount().Value();
}
BENCHMARK(FramesOfPatients)
    ->Arg(First)
    ->Arg(Large)
    ->Arg(Wastelands)
    ->Arg(Mesa)
    ->Iterations(3000)
    ->Unit(benchmark::kMicrosecond);

// 15 workers change their clothes in less than 1 ms, and however often they do, nothing is left behind.
void ChangesOfClothes(benchmark::State& state) {
    NoRasterizer none;
    FullHospital hospital(First, true);
    const Ref<Template> looks[] = {Content::Get<Template>("OrderlyBear"), Content::Get<Template>("CookHolbrast")};
    std::vector<Ref<BaseAgentController>> workers;
    for (const Ref<GuildController>& guild : hospital.center->StaffController()->AvailableGuilds())
        for (const Ref<BaseAgentController>& worker : guild->Staff())
            if (workers.size() < 15) workers.push_back(worker);
    size_t changes = 0, memory = 0;
    for (auto _ : state) {
        for (const Ref<BaseAgentController>& worker : workers) PutOn(*looks[changes % 2], *worker);
        // Every 100th round a frame runs off the clock. The first such reading is the base, and
        // the 10,000th round ends with a frame as well, so both readings are taken in the same
        // state, 9,900 rounds apart.
        if (++changes % 100) continue;
        state.PauseTiming();
        Loop::Frame(1.0 / 60);  // lets go of what was taken off
        if (changes == 100) memory = mallinfo2().uordblks;
        state.ResumeTiming();
    }
    state.counters["workers"] = double(workers.size());
    state.counters["grown, KB"] = (double(mallinfo2().uordblks) - double(memory)) / 1000;
}
BENCHMARK(ChangesOfClothes)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

void FramesWithoutGraphicsCard(benchmark::State& state) {
    std::optional<NoRasterizer> none(std::in_place);  // for its first day
    FullHospital hospital(First, true);
    none.reset();
    for (auto _ : state) {
        Loop::Frame(1.0 / 30);
        // Waits until the driver has drawn everything, so that the time holds the drawing and not
        // just the handing over.
        glFinish();
    }
}
BENCHMARK(FramesWithoutGraphicsCard)
    ->Iterations(100)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

}  // namespace
