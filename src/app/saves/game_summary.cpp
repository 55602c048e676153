/*
 * Describes a game in one line, so that a player can tell two of them apart, and asks him to
 * choose. A save is loaded for this and the running game is read as it is, but both go through the
 * same constructor and so can be compared.
 */
#include "app/saves/game_summary.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "app/saves/save_files.h"
#include "core/localization/common_localization_keys.h"
#include "core/localization/localization.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "ui/ui_manager.h"

GameSummary::GameSummary(const Entity& game, TimeSpan played, DateTime lastPlayed)
    : played(played), lastPlayed(lastPlayed) {
    if (auto instance = game.GetComponent<GameInstanceComponent>()) {
        id = instance->gameInstanceId;
        hospital = instance->regularCenterMax;
    }
    if (auto purse = game.GetComponent<GemsStatusComponent>()) gems = purse->gems;
}

// Stays empty when the save gives an error, holds no game instance or throws on the way.
std::optional<GameSummary> GameSummary::Of(SaveMeta& save) {
    std::optional<GameSummary> summary;
    Guard("what a save holds", std::source_location::current(), [&] {
        // This loads the whole game, patches included, so an old save also has what the patches
        // fill in, such as `regularCenterMax`.
        SaveMeta::Data read = save.ReadSaveData();
        if (read.error) return;
        auto games = read.gameState->Get(DimensionName::General)->GetEntitiesByType(TypeAlias::GameInstance);
        if (!games.empty()) summary = GameSummary(*games.front(), save.TotalTimePlayed(), save.SaveDateTime());
    });
    return summary;
}

GameSummary GameSummary::OfRunningGame() {
    const GameInstanceController& game = *Game::GameInstanceController;
    return {game.Entity(), game.TotalTimePlayed(), App::Time()};
}

std::string GameSummary::Text() const {
    int number = CenterExtensions::OrdinalNumber(hospital);
    TimeSpan ago = App::Time() - lastPlayed;
    // 59 seconds are still "now", 60 are not. A save dated ahead of the clock gives a negative
    // span and counts as "now", too.
    bool isNow = ago < std::chrono::minutes(1);
    // Doubled braces come out of `fmt::format` as single ones: number 3 gives
    // "{centers.center3.title}".
    return Localization::Localize(
        "{saves.summary}",
        {{"[hospital]", Localization::Localize(fmt::format("{{centers.center{}.title}}", number))},
         {"[played]", CommonLocalizationKeys::FromTimespan(played)},
         {"[gems]", Grouped(gems)},
         {"[when]", Localization::Localize(isNow ? "{saves.now}" : "{saves.ago}",
                                           {{"[time]", CommonLocalizationKeys::FromTimespan(ago)}})}});
}

void SaveChoice::Ask() const {
    static Weak<UIElement> earlier;
    if (earlier) earlier->Hide();
    UiCommand::FromInfo({.source = {"SaveChoice"}}, *this)
        ->Persistent()
        ->Callback([](UIElement* shown) { earlier = shown; })
        ->EnqueueCommand();
}
