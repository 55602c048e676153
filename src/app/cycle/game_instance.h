#pragma once
#include "app/time/server_time.h"
#include "core/ecs/main_controller.h"
#include "core/library/entity.h"
#include "core/localization/localizable_text.h"
#include "core/state_machines/stack_state.h"
#include "engine/base/date.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"

class LocalizationSourceConfig;
namespace Utilities {
class InAppReviewController;
class PeriodicQuestsController;
class SkinableBattlePassController;
}  // namespace Utilities

// Where the player is in a running game. A mask where several will do.
FLAGS(SessionState, None = 1, WelcomeBack = 2, InGame = 4, Relocation = 16);

// The identity and the statistics of one game.
class GameInstanceComponent : public Component {
public:
    TYPE_ALIAS(GameInstanceComponent);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    TimeSpan TotalTimePlayed() const;  // in real time

    std::string gameInstanceId;
    int32_t sessionsCount = 0;
    CenterType regularCenterMax = CenterType::Center1;
    DateTime gameStart;
    ServerTimeController::Reading clock;  // of the last save

private:
    TimeSpan playedBefore{};
    double periodStartTime = Now();  // real time since the start of the program
    static double Now();
};

class CenterTypeComponent : public Component {
public:
    TYPE_ALIAS(CenterTypeComponent);
    SAVED(centerType);
    FIELDS(centerType);
    ::CenterType centerType = ::CenterType::Center1;
};

// How far developers moved the clock of this game.
class GameTimeComponent : public Component {
public:
    TYPE_ALIAS(GameTimeComponent);
    SAVED(shift);
    TimeSpan shift{};
};

class GameInstanceSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(GameInstanceSettings);
    FIELDS(languageToPickPaymentType, dailyQuests, weeklyQuests, skinableBattlepass, inAppReview);
    Ref<LocalizationSourceConfig> languageToPickPaymentType;  // who has spoken it can choose how to pay
    Utilities::Blueprint dailyQuests, weeklyQuests, skinableBattlepass, inAppReview;
};

// What is drawn anew each day, week and month, and whether the player was asked how he likes it.
class GameInstanceStatus : public Component {
public:
    TYPE_ALIAS(GameInstanceStatus);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    Ref<Utilities::PeriodicQuestsController> dailyQuests, weeklyQuests;
    Ref<Utilities::SkinableBattlePassController> skinableBattlepass;
    Ref<Utilities::InAppReviewController> inAppReview;
};

// Every special patient who ever came.
class ExistingSpecialPatientsComponent : public Component {
public:
    TYPE_ALIAS(ExistingSpecialPatientsComponent);
    SAVED(existing);
    std::vector<int32_t> existing;  // their blueprints, once each
};

// One player's game.
class GameInstanceController : public MainController {
public:
    static constexpr ::TypeAlias ClassAlias = ::TypeAlias::GameInstance;
    ::TypeAlias TypeAlias() const override { return ClassAlias; }
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;

    Reactive<::SessionState>& SessionState() { return sessionState; }
    bool IsInGame() const { return sessionState.Value() == ::SessionState::InGame; }

    const std::string& GameInstanceId() const { return gameInstanceComponent->gameInstanceId; }
    TimeSpan TotalTimePlayed() const { return gameInstanceComponent->TotalTimePlayed(); }
    DateTime GameStart() const { return gameInstanceComponent->gameStart; }
    int SessionsCount() const { return gameInstanceComponent->sessionsCount; }

    CenterType CurrentCenterType() const { return centerTypeComponent->centerType; }
    void SetCurrentCenterType(CenterType type) { centerTypeComponent->centerType = type; }
    CenterType MaxRegularCenterType() const { return gameInstanceComponent->regularCenterMax; }
    void OfferMaxRegularCenterType(CenterType type);  // it only rises, and is never an event

    const std::vector<int32_t>& ExistingSpecialPatients() const { return specialPatients->existing; }

    const Ref<Utilities::PeriodicQuestsController>& DailyQuests() const { return status->dailyQuests; }
    const Ref<Utilities::PeriodicQuestsController>& WeeklyQuests() const { return status->weeklyQuests; }
    const Ref<Utilities::SkinableBattlePassController>& BattlePass() const { return status->skinableBattlepass; }

    void SkipTime(TimeSpan span) { gameTimeComponent->shift += span; }  // from the next load on, as if it was missed

private:
    void PrimeInitialization() override;
    void OnAfterCreated() override;
    void OnAfterLoaded() override;
    void FinishInitialization() override;

    Ref<GameInstanceComponent> gameInstanceComponent;
    Ref<GameInstanceStatus> status;
    Ref<GameTimeComponent> gameTimeComponent;
    Ref<CenterTypeComponent> centerTypeComponent;
    Ref<ExistingSpecialPatientsComponent> specialPatients;
    Subscription specialPatientsCome, languageChanges;
    Reactive<::SessionState> sessionState{::SessionState::None};
};

class SetSessionState : public IStackState {
public:
    explicit SetSessionState(SessionState sessionState) : sessionState(sessionState) {}
    void Enter(SequenceSSM& machine) override;

private:
    SessionState sessionState;
};
