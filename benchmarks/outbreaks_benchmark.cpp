#include <benchmark/benchmark.h>

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/util/collections.h"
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

// Outbreaks in the first hospital, without pictures: random sides, and equipment that grows as in a long game. Each must
// be over within a minute. Who follows the advice of the game, and has five orderlies and each piece of equipment once,
// must win nine of ten.

namespace {

enum Hospital { Any, Advised };

struct Riots {
    explicit Riots(Hospital kind) : kind(kind) {
        for (const Ref<BlockController>& ward : sector.Blocks()) {
            if (!ward->IsBuilt()) ward->ForceBuild();
            for (const Ref<CellController>& cell : ward->Cells())
                if (!cell->IsBuilt()) cell->ForceBuild();
        }
        if (kind == Advised)
            for (const Weak<IFacility>& piece : room.Facilities()) piece->Upgrade(true).Forget();
        Run(5);
    }

    void Run(double seconds, const std::function<bool()>& until = {}) {
        for (double end = Loop::FrameTime() + seconds; Loop::FrameTime() < end && !(until && until());)
            Loop::Frame(0.1);
    }

    void Prepare() {
        if (kind == Any && Chance().Int(0, 30) == 0) RandomElement(room.Facilities())->Upgrade(true).Forget();
        orderlies = kind == Advised ? Chance().Int(5, 9) : Chance().Int(1, 9);
        while (guild->CurrentRegular() < orderlies && guild->CanHire(true)) guild->Hire(true).Forget();
        while (guild->CurrentRegular() > orderlies && guild->Fire()) {
        }
        patients = Chance().Int(4, center->PatientsFellowship()->PatientsCap() + 1);
        for (int i = 0; i < patients; i++)
            center->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
        Run(3);
    }

    OutbreakState Fight() {
        Run(60, [&] { return outbreaks->TryStartOutbreak(sector, true); });
        Ref<OutbreakInstance> fight = outbreaks->OutbreakInstance();
        if (!fight) return OutbreakState::None;
        double start = Loop::FrameTime();
        Run(90, [&] { return !outbreaks->IsOutbreakActive(); });
        seconds = Loop::FrameTime() - start;
        quit = fight->OrderliesCasualties();
        return fight->State();
    }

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

    RunningGame game{{"content"}, false};
    Hospital kind;
    CenterController* center = Game::CurrentCenter.Get();
    SectorController& sector = *center->Sectors().front();
    Ref<OutbreakController> outbreaks = center->GetMechanic<OutbreakController>();
    Ref<OrderliesGuild> guild = center->StaffController()->GetGuild<OrderliesGuild>();
    FacilitiesModuleController& room = *center->GetModule<OrderliesRoomController>();
    int orderlies = 0, patients = 0, quit = 0;
    double seconds = 0;
};

void Outbreaks(benchmark::State& state) {
    Hospital kind = Hospital(state.range(0));
    Riots riots(kind);
    double played = 0, won = 0, seconds = 0, longest = 0, quit = 0;
    for (auto _ : state) {
        riots.Prepare();
        OutbreakState result = riots.Fight();
        fmt::print(stderr, "{} orderlies against {}: {} after {:.0f} s, {} quit\n", riots.orderlies, riots.patients,
                   result, riots.seconds, riots.quit);
        played++;
        won += result == OutbreakState::OrderliesWon;
        seconds += riots.seconds;
        longest = std::max(longest, riots.seconds);
        quit += riots.quit;
        riots.CleanUp();
        if (result <= OutbreakState::InProgress) state.SkipWithError("An outbreak did not begin, or did not end.");
    }
    state.counters["won, %"] = 100 * won / played;
    state.counters["seconds"] = seconds / played;
    state.counters["longest"] = longest;
    state.counters["orderlies lost"] = quit / played;
    if (longest > 60) state.SkipWithError("An outbreak took longer than a minute.");
    if (kind == Advised && won < 0.9 * played) state.SkipWithError("Who follows the advice must win nine of ten.");
}
BENCHMARK(Outbreaks)->Arg(Any)->Arg(Advised)->Iterations(500)->Unit(benchmark::kMillisecond);

}  // namespace
