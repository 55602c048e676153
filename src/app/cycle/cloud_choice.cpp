/*
 * Decides whether the local save or the cloud copy goes on, both at the start and during a running
 * game. The start steps ask the cloud and note whether it answered in time. Continue then loads a
 * save directly or lets the player choose, while CompareWithRunningGame asks only if the cloud
 * copy was played longer.
 */
#include "app/cycle/cloud_choice.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/start_service.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/game_summary.h"
#include "services/cloud_saves.h"

Ref<IStackState> CloudChoice::Await() {
    return Make<CompositeState>(SequenceSSM::States{
        Make<StartService>(
            "The copy in the cloud", [this] { return AskCloud(); }, 10),
        Make<ActionState>([this] { isInTime = hasAnswered; }),
    });
}

Task<> CloudChoice::AskCloud() {
    co_await App::AllSavesController->ResolveCloudSave();
    hasAnswered = CloudSavesManager::IsReady().Value();
}

static void LetChoose(const GameSummary& here, const GameSummary& inCloud, std::function<void()> stay) {
    auto onHere = [stay = std::move(stay)] {
        App::AllSavesController->LeaveCloudSave();
        stay();
    };
    auto onCloud = [] { App::GameCycleController->HotLoadGame(App::AllSavesController->CloudSave()); };
    SaveChoice{here.Text(), inCloud.Text(), onHere, onCloud}.Ask();
}

// The longer played copy of the same game goes on by itself, unless something was done here after it was made.
void CloudChoice::Continue(const Ref<SaveMeta>& preferred) {
    auto load = [](const Ref<SaveMeta>& save) { App::GameCycleController->HotLoadGame(save); };
    const Ref<SaveMeta>& here = App::AllSavesController->AutoSave();
    std::optional<GameSummary> own = preferred && preferred->IsCloud() && here ? GameSummary::Of(*here) : std::nullopt;
    std::optional<GameSummary> other = own ? GameSummary::Of(*preferred) : std::nullopt;
    // Without two summaries to compare, the preferred save is loaded. Same game, last played here
    // at 10:00 and in the cloud at 12:00: the cloud copy loads. Played here at 13:00, or another
    // id: the player is asked.
    if (!other || (own->id == other->id && own->lastPlayed <= other->lastPlayed)) return load(preferred);
    LetChoose(*own, *other, [load, here] { load(here); });
}

void CloudChoice::CompareWithRunningGame() {
    const Ref<SaveMeta>& cloud = App::AllSavesController->CloudSave();
    if (!cloud || App::AllSavesController->IsCloudSaveLeft()) return;
    // Equal playing time is no reason to ask.
    if (cloud->TotalTimePlayed() <= Game::GameInstanceController->TotalTimePlayed()) return;
    if (auto other = GameSummary::Of(*cloud)) LetChoose(GameSummary::OfRunningGame(), *other, [] {});
}
