#pragma once
#include <optional>

#include "core/state_machines/project_error.h"
#include "engine/base/object.h"
#include "engine/flow/subscription.h"

class SaveMeta;

void ReportFailure(const ProjectError& error, std::string_view context = "");  // to the log and to crash reporting

// What becomes of a game that could not be loaded or begun: the next save by priority, or a question to the player.
// Whatever can't be read is kept.
class LoadFailures {
public:
    void OnLoadFailed(const std::optional<ProjectError>& error, const Ref<SaveMeta>& save);
    void OnNewGameFailed(const std::optional<ProjectError>& error);
    void Forget() { failedLoads = 0; }

    void OfferNewGame();
    void TellOfNewerCloud();  // it can't be continued here, and it is not written over. Said until he has answered

private:
    bool ShowMessageFor(const std::optional<ProjectError>& error);
    void OfferOlderCopy(const Ref<SaveMeta>& failed);
    void OfferUpdate();

    int failedLoads = 0;  // of saves that could be read, one after another
    bool toldOfNewerCloud = false, updateWasAccepted = false;
    Subscription again;
};
