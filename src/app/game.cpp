/*
 * Keeps the one place through which the running game is reached, and empties it between games.
 * Initialize resets everything and then listens for two controllers that announce themselves;
 * GetCenter searches a world for the controller of a center.
 */
#include "app/game.h"

#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/free_card.h"
#include "core/ecs/entity_streams.h"
#include "core/shell.h"
#include "economy/ads_controller.h"
#include "economy/daily_rewards.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/vault.h"
#include "world/center_controller.h"

void Game::Initialize() {
    // Must come before the subscriptions, since clearing the broker ends them.
    Disable();
    static Subscriptions announcements;  // end with the messages of this game
    announcements.Clear();
    announcements += MessageBroker.Receive<Initialized<::GameInstanceController>>().Subscribe(
        [](const auto& message) { GameInstanceController = message.inited; });
    announcements += MessageBroker.Receive<Initialized<::TimeSystem>>().Subscribe(
        [](const auto& message) { TimeSystem = message.inited; });
}

void Game::Disable() {
    MessageBroker.Clear();
    GameState = nullptr;
    GameInstanceController = nullptr;
    TimeSystem = nullptr;
    CurrentCenter = nullptr;
    GemsController = nullptr;
    AdsController = nullptr;
    VaultController = nullptr;
    MasterOfCoins = nullptr;
    IdleManagersController = nullptr;
    Cards = nullptr;
    Chests = nullptr;
    FreeCardMechanic = nullptr;
    DailyRewardsController = nullptr;
    MoneyController = nullptr;
}

Weak<CenterController> Game::GetCenter(CenterType type) {
    // Regular centers share the General world; any other has a world with the number of its type,
    // as the constructor of GameState makes them.
    DimensionName where = CenterExtensions::IsRegular(type) ? DimensionName::General : DimensionName(type);
    Ref<Dimension> dimension = Shell::GetDimension(where);
    if (!dimension) return nullptr;
    // General can hold several centers, so the type is compared; an entity whose main controller
    // is no CenterController is passed over.
    for (const Ref<Entity>& entity : dimension->GetEntitiesByType(CenterController::ClassAlias))
        if (auto center = As<CenterController>(ExistingMainController(*entity)); center && center->CenterType() == type)
            return center;
    return nullptr;
}
