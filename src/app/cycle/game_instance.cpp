/*
 * Holds one game's identity, statistics and periodic mechanics, and makes its controllers
 * reachable through Game. SetEntity has to come before the other methods, which use the component
 * pointers it collects without checking them. It also fills in what a save lacks, from the
 * blueprints in the settings. The components write and read their fields by hand, in an order that
 * both sides must share.
 */
#include "app/cycle/game_instance.h"

#include "app/app.h"
#include "app/cycle/old_records.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/saves/versions.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/free_card.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/listed_controller.h"
#include "core/localization/localization.h"
#include "core/state_machines/states.h"
#include "economy/ads_controller.h"
#include "economy/daily_rewards.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/payment_choice.h"
#include "economy/vault.h"
#include "engine/base/random.h"
#include "engine/flow/loop.h"
#include "progression/periodic_quests.h"
#include "progression/skinable_battle_pass.h"
#include "services/in_app_review.h"

double GameInstanceComponent::Now() { return Loop::RealTime(); }

TimeSpan GameInstanceComponent::TotalTimePlayed() const {
    // playedBefore doesn't change while the game runs, so several saves in one session don't count
    // the same time twice: with 50 minutes loaded and 10 played since, a save writes 60. The
    // maximum keeps a negative period from shortening the total.
    return playedBefore + Seconds(std::max(Now() - periodStartTime, 0.0));
}

void GameInstanceComponent::SaveBinary(BinaryWriter& writer) const {
    auto [game, machine, latest] = App::ServerTimeController->Read(clock);
    writer.Write(gameInstanceId, sessionsCount, TotalTimePlayed(), regularCenterMax, gameStart,
                 Since(ProjectVersion::Whole, game, machine, latest));
}

void GameInstanceComponent::LoadBinary(BinaryReader& reader) {
    // The same order as in SaveBinary. Later fields are read only from saves that are new enough;
    // otherwise they keep their initial values, and OnAfterLoaded recognizes a missing gameStart
    // by that.
    reader.Read(gameInstanceId, sessionsCount, playedBefore, Since(ProjectVersion::Matreshka, regularCenterMax),
                Since(ProjectVersion::Closed, gameStart),
                Since(ProjectVersion::Whole, clock.game, clock.machine, clock.latest));
    regularCenterMax = std::max(regularCenterMax, CenterType::Center1);
    periodStartTime = Now();
}

void GameInstanceStatus::SaveBinary(BinaryWriter& writer) const {
    writer.Write(dailyQuests, weeklyQuests, skinableBattlepass, Since(ProjectVersion::Tomorrow, inAppReview));
}
void GameInstanceStatus::LoadBinary(BinaryReader& reader) {
    reader.Read(dailyQuests, weeklyQuests, skinableBattlepass, Since(ProjectVersion::Tomorrow, inAppReview));
}

// What an older save lacks, and what could not be read from it.
template <class T>
static void Complete(Ref<T>& controller, const Utilities::Blueprint& blueprint) {
    // What the save brought is kept. Without a blueprint the pointer stays null, which is why
    // Disable checks it. A blueprint of the wrong kind throws here and not at the first use.
    if (controller || !blueprint.Config()) return;
    controller = blueprint.Config()->Generate<T>();
    if (!controller) throw Error("'{}' makes no {}.", blueprint.Config()->Name(), TypeName<T>());
}

void GameInstanceController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    gameInstanceComponent = to->GetOrAddComponent<GameInstanceComponent>();
    gameTimeComponent = to->GetOrAddComponent<GameTimeComponent>();
    centerTypeComponent = to->GetOrAddComponent<CenterTypeComponent>();
    specialPatients = to->GetOrAddComponent<ExistingSpecialPatientsComponent>();
    status = to->GetOrAddComponent<GameInstanceStatus>();
    auto settings = to->GetComponent<GameInstanceSettings>();
    if (!settings) return;
    Complete(status->dailyQuests, settings->dailyQuests);
    Complete(status->weeklyQuests, settings->weeklyQuests);
    Complete(status->skinableBattlepass, settings->skinableBattlepass);
    // A review controller from the save knows its own state. Only one made just now takes over the
    // answer from the older record, so that a player who has rated stays marked as such.
    if (status->inAppReview) return;
    Complete(status->inAppReview, settings->inAppReview);
    auto rated = to->GetComponent<RateAppStatusComponent>();
    if (status->inAppReview && rated && rated->alreadyRated) status->inAppReview->SetAlreadyRated();
}

void GameInstanceController::Disable() {
    if (status->inAppReview) status->inAppReview->Disable();
    MainController::Disable();
}

void GameInstanceController::PrimeInitialization() {
    // The clock outlives the game, so the shift of the previous one is removed first: after a game
    // shifted by 2 hours, one with 1 hour gets 1 and not 3.
    App::ServerTimeController->ResetCheatTimeShift();
    App::ServerTimeController->AddCheatTimeShift(gameTimeComponent->shift);
    App::ServerTimeController->GoOnFrom(gameInstanceComponent->clock);  // first: all who wake now look at the clock
    Game::GemsController = ListedController<GemsController>(Entity());
    Game::AdsController = ListedController<AdsController>(Entity());
    Game::MasterOfCoins = ListedController<MasterOfCoins>(Entity());
    Game::IdleManagersController = ListedController<IdleManagersController>(Entity());
    Game::VaultController = ListedController<VaultController>(Entity());
    Game::Cards = ListedController<CardCollectionController>(Entity());
    Game::Chests = ListedController<ChestMechanicController>(Entity());
    Game::FreeCardMechanic = ListedController<FreeCardMechanic>(Entity());
    Game::DailyRewardsController = ListedController<DailyRewardsController>(Entity());
    specialPatientsCome = Game::MessageBroker.Receive<SpecialPatientGenerated>().Subscribe([this](const auto& message) {
        std::vector<int32_t>& existing = specialPatients->existing;
        if (!std::ranges::count(existing, message.config)) existing.push_back(message.config);
    });
}

void GameInstanceController::OnAfterCreated() {
    // Adds 32 random hex digits to an id that is still empty in a new game.
    for (int i = 0; i < 32; i++) gameInstanceComponent->gameInstanceId += "0123456789abcdef"[Chance().Int(0, 16)];
    gameInstanceComponent->sessionsCount = 1;
    gameInstanceComponent->gameStart = App::Time();
}

void GameInstanceController::OnAfterLoaded() {
    gameInstanceComponent->sessionsCount++;
    // 25 hours make such a game more than a day old and not brand new. The date is saved from then
    // on, so later loads find it set.
    if (gameInstanceComponent->gameStart == DateTime{})
        gameInstanceComponent->gameStart = App::Time() - std::chrono::hours(25);  // a save from before it was known
}

void GameInstanceController::FinishInitialization() {
    PublishInitialized(*this);
    auto settings = Entity().GetComponent<GameInstanceSettings>();
    if (!settings) return;
    languageChanges = Localization::Current().SavedLanguage().Subscribe([settings](const auto& language) {
        // Nothing here takes the choice back when the player changes to another language
        // afterwards.
        if (language == settings->languageToPickPaymentType) PaymentChoice::MarkAsEligible();
    });
}

void GameInstanceController::OfferMaxRegularCenterType(CenterType type) {
    // Compares by the order of the enum, so a lower center, or the same one again, changes
    // nothing.
    if (CenterExtensions::IsRegular(type) && type > MaxRegularCenterType())
        gameInstanceComponent->regularCenterMax = type;
}

void SetSessionState::Enter(SequenceSSM& machine) {
    // Needs the game's controller to be awake, so this step has to come after those of Open.
    Game::GameInstanceController->SessionState() = sessionState;
    machine.StateCompleted(*this);
}
