/*
 * Compares what the game promises for hours away with what the same hours of play bring, for a
 * hospital that is fully built, equipped and staffed. NightAndDay enters the hospital, completes
 * it and lets it settle, then asks the offline controller for its forecast. After that it plays
 * the hours frame by frame, adding up the cash and counting the cures. The run ends with an error
 * if one of the two shares is too far from its target.
 */
#include <benchmark/benchmark.h>

#include <fmt/core.h>

#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "economy/money.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "modules/facilities_module.h"
#include "modules/sector.h"
#include "patients/patients_fellowship.h"
#include "running_game.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

// An hour away brings a sixth of the cash of an hour's play, and two fifths of the cures: whoever comes back finds
// something, and who plays gets more. Prints both for each hospital; they may be a quarter off.

namespace {

constexpr double cashShare = 1 / 6., curedShare = 0.4;

// Plays in steps of 0.1 seconds, so Run(60) is 600 frames. A part of a step at the end is dropped.
void Run(double seconds) {
    constexpr int framesASecond = 10;
    for (int i = 0; i < int(seconds * framesASecond); i++) Loop::Frame(1.0 / framesASecond);
}

void Enter(CenterType type) {
    if (Game::CurrentCenter->CenterType() == type) return;
    Game::GetCenter(type)->TryUnlock();
    App::GameCycleController->SwitchToCenter(type);
    // There may be no current center during the switch, so that is asked first. The loop has no
    // limit of time: it ends when the wanted hospital is in play.
    while (!Game::CurrentCenter || Game::CurrentCenter->CenterType() != type ||
           !Game::GameInstanceController->IsInGame())
        Loop::Frame(0.03);
}

// All its rooms stand, with their first equipment and as many people as they take.
void Complete() {
    CenterController& center = *Game::CurrentCenter;
    center.MoneyController()->AddMoney(1e7f);  // a loss must not end at 0
    // Repeats until a pass finds no room left to build. The pass works on a copy of the list,
    // which building may change.
    for (bool isDone = false; !std::exchange(isDone, true);)
        for (const Ref<ModuleController>& room : std::vector(center.InnerModules()))
            if (!room->IsBuilt()) room->ForceBuild(), isDone = false;
    for (const Ref<ModuleController>& room : center.InnerModules())
        if (auto equipped = As<FacilitiesModuleController>(room); equipped && room->IsBuilt())
            for (const Weak<IFacility>& facility : equipped->Facilities()) facility->Upgrade(true).Forget();
    // The rooms and their equipment get five seconds of play before the guilds are filled.
    Run(5);
    for (const Ref<GuildController>& guild : center.StaffController()->AvailableGuilds())
        while (guild->CanHire(true)) guild->Hire(true).Forget();
}

int Cured() {
    int cured = 0;
    for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors())
        cured += sector->PatientsCommunity()->CuredPoints();
    return cured;
}

void NightAndDay(benchmark::State& state) {
    RunningGame game({"content"}, false);
    // Hospital 1 is Center1 itself, and the others follow by their number, so the values of the
    // enum must be consecutive.
    Enter(CenterType(int(CenterType::Center1) + state.range(0) - 1));
    int hours = int(state.range(1));
    Complete();
    Run(1800);  // until patients come and go

    CenterController& center = *Game::CurrentCenter;
    BaseOfflineController& offline = *center.OfflineController();
    // The forecast is made from the settled hospital, before the day is played and changes it.
    offline.CalculateOfflineProgress();
    double night = offline.CalculateTimeSkipCashInHours(hours);
    double curedAtNight = offline.CalculateTimeSkipCuredInHours(hours);

    double day = 0, beds = 0;
    float last = center.MoneyController()->MoneyLeft();
    Subscription cash =
        center.MoneyController()->Money().Subscribe([&](float now) { day += now - std::exchange(last, now); });
    int curedBefore = Cured();
    for (auto _ : state)
        for (int minute = 0; minute < 60 * hours; minute++) {
            Run(60);
            // One sample a minute of the share of beds in use; the cast keeps the division from
            // being one of whole numbers.
            beds += double(center.PatientsFellowship()->PatientsAmount().Value()) /
                    center.PatientsFellowship()->PatientsCap();
        }
    double curedByDay = Cured() - curedBefore;
    fmt::print(
        "hospital {}, {} h: cash {:.0f} by day, {:.0f} at night ({:.0f} %); cured {} and {} ({:.0f} %); {:.0f} % of "
        "beds\n",
        state.range(0), hours, day, night, 100 * night / day, curedByDay, curedAtNight, 100 * curedAtNight / curedByDay,
        100 * beds / (60 * hours));
    // The share is compared with its target as a ratio, so a quarter off means cash between 12.5
    // and 20.8 percent of the day, and cures between 30 and 50.
    auto isOff = [](double share, double wanted) { return std::abs(share / wanted - 1) > 0.25; };
    if (isOff(night / day, cashShare) || isOff(curedAtNight / curedByDay, curedShare))
        state.SkipWithError("The night does not bring its share of the day.");
}
// The sums of the day are not divided by the passes, so there must be just one iteration. It is
// long: an hour takes 36,000 frames.
BENCHMARK(NightAndDay)
    ->ArgNames({"hospital", "hours"})
    ->Args({1, 1})
    ->Args({2, 1})
    ->Args({3, 1})
    ->Args({4, 1})
    ->Args({5, 1})
    ->Args({6, 1})
    ->Args({1, 8})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
