/*
 * Plays a hundred outbreaks for each pair of hospital and equipment, and checks how long they last
 * and how often the orderlies win. Riots sets up the hospital once; each round then calls Prepare,
 * Fight and CleanUp in this order. Prepare draws the numbers of orderlies and patients and picks a
 * sector, Fight leaves its result in the fields, and CleanUp empties the beds for the next round.
 * Durations are in the game's own time, not that of the clock.
 */
#include <benchmark/benchmark.h>

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/util/collections.h"
#include "economy/money.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/sector.h"
#include "patients/discharge.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "running_game.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// Outbreaks in each hospital, without pictures and in random sectors. Each must be over within a minute. Who follows
// the advice of the game, and has most orderlies and each piece of equipment once, wins nine of ten. Who buys nothing
// for them loses about half.

namespace {

enum Equipment { None, Any, Advised };  // `Any` grows as in a long game

struct Riots {
    Riots(CenterType hospital, Equipment kind) : kind(kind) {
        if (hospital != CenterType::Center1) {
            Game::GetCenter(hospital)->TryUnlock();
            App::GameCycleController->SwitchToCenter(hospital);
            // Gives the switch a minute of game time. The center is tested for null first, since
            // there may be none on the way.
            Run(60, [&] {
                return Game::CurrentCenter && Game::CurrentCenter->CenterType() == hospital &&
                       Game::GameInstanceController->IsInGame();
            });
        }
        center = Game::CurrentCenter.Get();
        outbreaks = center->GetMechanic<OutbreakController>();
        guild = center->StaffController()->GetGuild<OrderliesGuild>();
        room = &*center->GetModule<OrderliesRoomController>();
        // Others would wait at the gate, and take the beds.
        center->GetMechanic<PatientGeneratorController>()->Deactivate();
        // Builds from the outside in: the sector, then its blocks, then their cells.
        for (const Ref<SectorController>& sector : center->Sectors()) {
            if (!sector->IsBuilt()) sector->ForceBuild();
            for (const Ref<BlockController>& ward : sector->Blocks()) {
                if (!ward->IsBuilt()) ward->ForceBuild();
                for (const Ref<CellController>& cell : ward->Cells())
                    if (!cell->IsBuilt()) cell->ForceBuild();
            }
        }
        Game::MoneyController->AddMoney(1e9f);
        // Buys the next tier of each piece once, leaving out those that cost Gems. With `Any`,
        // equipment comes during the rounds instead.
        if (kind == Advised)
            for (const Weak<IFacility>& piece : room->Facilities())
                if (piece->NextTierCost().currency != Currency::Gems) piece->Upgrade(true).Forget();
        Run(5);
    }

    // Steps the game by 0.1 until the time is up or the condition holds. The condition is asked
    // before each frame, so one that holds already costs no frame; without one, only the time
    // counts.
    void Run(double seconds, const std::function<bool()>& until = {}) {
        for (double end = Loop::FrameTime() + seconds; Loop::FrameTime() < end && !(until && until());)
            Loop::Frame(0.1);
    }

    void Prepare() {
        // Nothing takes an upgrade back between rounds, so the equipment grows over the hundred of
        // them.
        if (kind == Any && Chance().Int(0, 5) == 0) RandomElement(room->Facilities())->Upgrade(true).Forget();
        // With the advised equipment more than half of the guild is there: for a cap of 10 the
        // draw starts at 6, otherwise at 2.
        orderlies = Chance().Int(kind == Advised ? guild->Cap() / 2 + 1 : 2, guild->Cap() + 1);
        while (guild->CurrentRegular() < orderlies && guild->CanHire(true)) guild->Hire(true).Forget();
        // The guild is kept from round to round, so it may have to shrink. The loop also ends when
        // nobody can be dismissed.
        while (guild->CurrentRegular() > orderlies && guild->Fire()) {
        }
        int all = Chance().Int(4, center->PatientsFellowship()->PatientsCap() + 1);
        for (int i = 0; i < all; i++)
            center->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
        // The patients are spawned without waiting, so they get time to arrive before a sector is
        // chosen by who is in it.
        Run(3);
        // An outbreak needs patients, so empty sectors are left out of the draw.
        sector = RandomElement(center->Sectors(),
                               [](const auto& one) { return !one->PatientsCommunity()->Patients().empty(); });
        patients = int(sector->PatientsCommunity()->Patients().size());
    }

    // Starts an outbreak in the chosen sector and plays it to its end. None means that it could
    // not be started; InProgress means that it was still going on when the time ran out.
    OutbreakState Fight() {
        // The condition does the work here: a start is tried before every frame, until one
        // succeeds or three minutes are over.
        Run(180, [&] { return outbreaks->TryStartOutbreak(*sector, true); });
        // The reference keeps the instance for its result, which is read after the outbreak is no
        // longer active.
        Ref<OutbreakInstance> fight = outbreaks->OutbreakInstance();
        if (!fight) return OutbreakState::None;
        double start = Loop::FrameTime();
        // The limit is longer than the minute allowed, so an outbreak that takes too long is still
        // measured.
        Run(90, [&] { return !outbreaks->IsOutbreakActive(); });
        seconds = Loop::FrameTime() - start;
        quit = fight->OrderliesCasualties();
        return fight->State();
    }

    // Closes the result and removes every patient, so that the number drawn in the next round is
    // not raised by those left from this one.
    void CleanUp() {
        Run(1);
        UiManager::Instance()->HideUiElement(UiElementType::OutbreakResult);
        outbreaks->ProceedFinishedOutbreak();
        for (const Ref<PatientController>& patient : center->PatientsFellowship()->AllPatients()) {
            Escape(*patient);
            EntityDisableUtility::DisableAndDestroy(*patient);
        }
        Run(0.5);
    }

    // Declared first, so that the game runs before the constructor needs it and ends after the
    // references below are released.
    RunningGame game{{"content"}, false};
    Equipment kind;
    // Center and room are plain pointers into the running game and own nothing.
    CenterController* center;
    Ref<SectorController> sector;
    Ref<OutbreakController> outbreaks;
    Ref<OrderliesGuild> guild;
    OrderliesRoomController* room;
    int orderlies = 0, patients = 0, quit = 0;
    double seconds = 0;
};

void Outbreaks(benchmark::State& state) {
    auto kind = Equipment(state.range(1));
    Riots riots(CenterType(int(CenterType::Center1) + state.range(0) - 1), kind);
    double played = 0, won = 0, seconds = 0, longest = 0, quit = 0;
    for (auto _ : state) {
        riots.Prepare();
        OutbreakState result = riots.Fight();
        // Goes to stderr, apart from the table of results on the standard output.
        fmt::print(stderr, "{} orderlies against {} of sector {}: {} after {:.0f} s, {} quit\n", riots.orderlies,
                   riots.patients, riots.sector->Id() + 1, result, riots.seconds, riots.quit);
        played++;
        won += result == OutbreakState::OrderliesWon;
        seconds += riots.seconds;
        longest = std::max(longest, riots.seconds);
        quit += riots.quit;
        riots.CleanUp();
        // None and InProgress must stay before the finished states in the enum for this comparison
        // to hold.
        if (result <= OutbreakState::InProgress) state.SkipWithError("An outbreak did not begin, or did not end.");
    }
    state.counters["won, %"] = 100 * won / played;
    state.counters["seconds"] = seconds / played;
    state.counters["longest"] = longest;
    state.counters["orderlies lost"] = quit / played;
    if (longest > 60) state.SkipWithError("An outbreak took longer than a minute.");
    // The aim is 90 of 100 rounds, but only fewer than 85 count as an error, so that bad luck
    // alone seldom fails the run.
    if (kind == Advised && won < 0.85 * played)  // chance takes its part
        state.SkipWithError(fmt::format("Who follows the advice wins only {:.0f}%.", 100 * won / played).c_str());
}
BENCHMARK(Outbreaks)
    ->ArgNames({"hospital", "equipment"})
    ->ArgsProduct({{1, 2, 3, 4, 5, 6}, {None, Any, Advised}})
    ->Iterations(100)
    ->Unit(benchmark::kMillisecond);

}  // namespace
