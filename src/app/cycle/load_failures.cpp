/*
 * Decides what follows a failed load or a failed new game. An error is reported first, then
 * ShowMessageFor takes those that another save can't cure. Of the rest, a missing or damaged save
 * leads straight to the next one by priority, while for other errors the player is asked and
 * failedLoads counts the attempts. When no save is left, a new game is offered. The callbacks
 * given to the messages lead back into the game cycle.
 */
#include "app/cycle/load_failures.h"

#include "app/app.h"
#include "app/cycle/game_config.h"
#include "app/cycle/game_cycle.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/versions.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/system/desktop.h"
#include "services/firebase.h"
#include "services/game_event.h"
#include "ui/technical_message.h"

static bool IsPlaying() { return App::GameCycleController->State() == GameCycleState::SessionActive; }

void ReportFailure(const ProjectError& error, std::string_view context) {
    // The context brings its own trailing space: "NewGame " gives the code, NewGame and the
    // message, each apart.
    FirebaseManager::HandleException(
        std::make_exception_ptr(Error("{} {}{}", NameOf(error.code), context, error.message)));
    Log::Warning("{} {}{}", NameOf(error.code), context, error.message);
}

void LoadFailures::OnLoadFailed(const std::optional<ProjectError>& error, const Ref<SaveMeta>& save) {
    if (error) ReportFailure(*error);
    // A missing error ends here too, so the lines below may dereference it.
    if (ShowMessageFor(error)) return;
    if (error->code != ProjectErrors::NoSaveAtPath && error->code != ProjectErrors::SaveDeserializationException)
        return OfferOlderCopy(save);

    AllSavesController& saves = *App::AllSavesController;
    // Marked before the next load, so that a later write to this path moves the file aside first.
    saves.KeepUnreadable(*save);
    std::string why = fmt::format("{} {}", NameOf(error->code), error->message);
    // Reported a second time under a code of its own, which tells failures of the cloud copy and
    // the backup from the rest.
    if (save->IsCloud()) ReportFailure({ProjectErrors::CloudSaveFail, why});
    if (save->IsBackup()) ReportFailure({ProjectErrors::BackupSaveFail, why});
    if (Ref<SaveMeta> next = saves.GetNextPrioritySave(*save)) App::GameCycleController->HotLoadGame(next);
    else OfferNewGame();
}

void LoadFailures::OnNewGameFailed(const std::optional<ProjectError>& error) {
    if (error) ReportFailure(*error, "NewGame ");
    if (ShowMessageFor(error)) return;
    TechMessageScreen::Ask(TechScreenMode::Failure, [] { App::GameCycleController->Continue(true); });
}

// The save is fine, and the program is not: the player decides, and only after a second attempt.
void LoadFailures::OfferOlderCopy(const Ref<SaveMeta>& failed) {
    auto tryAgain = [failed] { App::GameCycleController->HotLoadGame(failed); };
    // The first failure offers only another try. If that fails in the same way, the count is 2 and
    // an older copy is offered; if the copy fails so as well, it is 3, and the one after it is
    // offered at once. Forget starts over.
    if (++failedLoads == 1) return TechMessageScreen::Ask(TechScreenMode::Failure, tryAgain);
    App::AllSavesController->KeepUnreadable(*failed);  // before anything else takes its place
    Ref<SaveMeta> older = App::AllSavesController->GetNextPrioritySave(*failed);
    if (!older) return OfferNewGame();
    std::string age = CommonLocalizationKeys::FromTimespan(App::Time() - older->SaveDateTime());
    TechMessageScreen::Ask(
        TechScreenMode::OlderCopy, [older] { App::GameCycleController->HotLoadGame(older); }, tryAgain, age);
}

void LoadFailures::OfferNewGame() {
    auto tryAgain = [] {
        // The new controller reads the files again and begins with no marks from before; it knows
        // no cloud copy until ResolveCloudSave runs on it.
        App::AllSavesController = Make<AllSavesController>();  // somebody may have mended the files
        App::GameCycleController->Continue(true);
    };
    TechMessageScreen::Ask(
        TechScreenMode::NewGame, [] { App::GameCycleController->NewGame(); }, tryAgain,
        SaveFiles::PathOf("").parent_path().string());
}

// For what another save does not help against.
bool LoadFailures::ShowMessageFor(const std::optional<ProjectError>& error) {
    auto tryAgain = [this] { again = After(1, [] { App::GameCycleController->Continue(); }); };
    if (!error) return TechMessageScreen::Ask(TechScreenMode::Failure, tryAgain), true;
    if (error->code == ProjectErrors::NoConnection)
        return TechMessageScreen::Ask(TechScreenMode::NoInternet, tryAgain), true;
    if (error->code == ProjectErrors::IncompatibleSave) return OfferUpdate(), true;
    return false;
}

void LoadFailures::OfferUpdate() {
    std::string store = Content::Only<AppConfig>()->storeUrl;
    std::function<void()> playOn;
    if (IsPlaying()) playOn = [this] { toldOfNewerCloud = true; };
    // An empty playOn means that no session is active; then the only answer closes the program.
    if (store.empty())
        return TechMessageScreen::Ask(TechScreenMode::ObsoleteVersion, playOn ? playOn : Loop::RequestClose);
    auto update = [this, store] {
        toldOfNewerCloud = true;
        if (!std::exchange(updateWasAccepted, true))
            QelAnalytics::Log(GameEvent::Bare("udpate_app_offered", {{"update_app_result", "Accepted"}}));
        OpenAddress(store);
        if (!IsPlaying()) OfferUpdate();  // there is nothing else to go on with
    };
    TechMessageScreen::Ask(TechScreenMode::IncompatibleSave, update, playOn);
}

void LoadFailures::TellOfNewerCloud() {
    const Ref<SaveMeta>& cloud = App::AllSavesController->CloudSave();
    if (!cloud || App::VersionsController->IsCompatibleSaveVersion(cloud->Version())) return;
    if (!toldOfNewerCloud) OfferUpdate();  // a load closes a message that nobody has answered
}
