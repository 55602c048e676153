#pragma once
#include "engine/base/object.h"
#include "engine/flow/message_broker.h"

class AdsController;
class CardCollectionController;
class CenterController;
class ChestMechanicController;
class DailyRewardsController;
class FreeCardMechanic;
class GameInstanceController;
class GameState;
class GemsController;
class IdleManagersController;
class MasterOfCoins;
class MoneyController;
class TimeSystem;
class VaultController;
enum class CenterType : int;

// The door to the one running game.
struct Game {
    static void Initialize();  // empty, and ready for a game
    static void Disable();     // forgets the game and ends every subscription to its messages

    static inline Ref<::GameState> GameState;
    static inline ::MessageBroker MessageBroker;
    static inline Weak<::GameInstanceController> GameInstanceController;
    static inline Weak<::TimeSystem> TimeSystem;
    static inline Weak<::CenterController> CurrentCenter;  // none while no center is loaded
    static inline Weak<::GemsController> GemsController;
    static inline Weak<::AdsController> AdsController;
    static inline Weak<::VaultController> VaultController;
    static inline Weak<::MasterOfCoins> MasterOfCoins;
    static inline Weak<::IdleManagersController> IdleManagersController;
    static inline Weak<CardCollectionController> Cards;
    static inline Weak<ChestMechanicController> Chests;
    static inline Weak<::FreeCardMechanic> FreeCardMechanic;
    static inline Weak<::DailyRewardsController> DailyRewardsController;
    static inline Weak<::MoneyController> MoneyController;  // of the center the player is in

    static inline Subject<> OnCenterUnload;  // the player leaves it, or the game; all that lives there is still awake
    static Observable<> OnFirstUnload() { return OnCenterUnload.Take(1); }

    static Weak<CenterController> GetCenter(CenterType type);  // also one that is not loaded; none when there is none
};
