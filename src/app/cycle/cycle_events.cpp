/*
 * Tells analytics that a player travels, unlocks a center or reaches a play-time milestone.
 * RelocationEvent has to be logged before the center is loaded, since EverLoaded is what tells an
 * unlock from a journey.
 */
#include "app/cycle/cycle_events.h"

#include "app/app.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "economy/money.h"
#include "engine/system/preferences.h"
#include "services/dev_to_dev.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

using std::chrono::minutes;

void RelocationEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    TimeSpan away = std::max(App::Time() - center.OfflineController()->LastSeen(), TimeSpan());
    bool isFirstTime = !center.EverLoaded();
    parameters.Add("center_after", CenterExtensions::OrdinalNumber(center.CenterType()));
    parameters.Add("context", isFirstTime ? "unlock" : "travel");
    // Whole minutes, cut down, so 150 seconds count as 2; a first visit has no absence to measure
    // and sends -1.
    parameters.Add("offline_time", isFirstTime ? -1 : int(std::chrono::duration_cast<minutes>(away).count()));
}

void TellCenterUnlocked(const CenterController& center) {
    int number = CenterExtensions::OrdinalNumber(center.CenterType());
    QelAnalytics::Log(AppsFlyerGenericEvent(fmt::format("relocation_{}", number)));
    DevToDevManager::LevelUp(
        number, {{"Cash", Game::MoneyController->MoneyLeftInt()}, {"Gems", Game::GemsController->GemsLeft()}});
}

void SendTimePlayedEvent() {
    Ref<SaveMeta> save = App::AllSavesController->PreferredAutoSave();
    for (int milestone : {20, 40, 60}) {
        // The milestones rise, so the first one not reached ends the search: with 45 minutes
        // played, 20 and 40 are told and 60 waits.
        if (!save || save->TotalTimePlayed() < minutes(milestone)) return;
        std::string id = fmt::format("af_total_time_{}+", milestone);
        if (Preference<int>(id) == 1) continue;
        QelAnalytics::Log(AppsFlyerGenericEvent(id));
        QelAnalytics::Log(FirebaseGenericEvent(id));
        SetPreference(id, 1);
    }
}
