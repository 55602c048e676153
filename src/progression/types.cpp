/*
 * Makes the classes of lessons, contracts, periodic quests and the pass known by type, in one
 * plain run of registrations that keeps no state of its own. Some library classes are tied to an
 * explicit ClassID, while the others are registered by type alone. A new step, objective or
 * condition that content is to name needs its entry in the matching group.
 */
#include "progression/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "progression/analytics_steps.h"
#include "progression/contracts.h"
#include "progression/monthly_pass.h"
#include "progression/quest_days.h"
#include "progression/quest_objectives.h"
#include "progression/tutorial.h"
#include "progression/tutorial_objects.h"
#include "ui/timer_text.h"
#include "world/center_type.h"

void RegisterProgressionTypes() {
    // Lessons
    RegisterType<Tutorial>();
    // Holds the saved list of completed lessons, unlike ScenariosComponent below, which is
    // read-only and lists blueprints.
    RegisterType<TutorialStatusComponent>();
    RegisterType<ScenariosComponent>();
    RegisterType<Scenario>();
    // ScenariosComponent::StepsOf hands out this component for a listed blueprint, so the lists
    // and the steps belong together.
    RegisterType<ScenarioStepsComponent>();
    RegisterType<ScenarioStatusComponent>();
    // Of the instant states declared beside Tutorial, only DisableTutorialMode is named here;
    // LoadGlobalTutorialState and EnableTutorialState are not.
    RegisterAll<CompositeStep, UnlessCompletedStep, WhenAllStep, DisableTutorialMode>();

    // Contracts
    RegisterType<ContractsController>();
    RegisterType<ContractsSettingsComponent>();
    RegisterType<ContractsStatusComponent>();
    Register<Contract>();
    RegisterAll<BuildModuleQuest, BuildWorkshopQuest, CurePatientsQuest, EarnCashQuest, RadiationTreatmentQuest,
                ServeFoodQuest, TakeMedsQuest, BuildFacilityQuest, UpgradeFacilityQuest>();

    // Quests of the day and the week, and the pass of the month
    using Utilities::ClassID;
    // From here to SkinableBattlePassStatus each class is paired with an id. Keep the pairs
    // together when moving lines: with two ids swapped, each would stand for the other class.
    RegisterType<Utilities::IntQuestController>(ClassID::IntQuestController);
    RegisterType<Utilities::IntQuestCommonStatus>(ClassID::IntQuestCommonStatus);
    RegisterType<Utilities::ListIntQuestController>(ClassID::ListIntQuestController);
    RegisterType<Utilities::ListIntQuestCommonStatus>(ClassID::ListIntQuestCommonStatus);
    RegisterType<Utilities::QuestsController>(ClassID::QuestsController);
    RegisterType<Utilities::QuestsStatus>(ClassID::QuestsStatus);
    RegisterType<Utilities::BattlePassController>(ClassID::BattlePassController);
    RegisterType<Utilities::BattlePassStatus>(ClassID::BattlePassStatus);
    RegisterType<Utilities::PeriodicQuestsController>(ClassID::PeriodicQuestsController);
    RegisterType<Utilities::PeriodicQuestsStatus>(ClassID::PeriodicQuestsStatus);
    // The one pair whose names differ: the id of the library's SkinableBattlePassController is
    // given to the game's own class, so whatever goes by that id gets this one.
    RegisterType<MorlowSkinableBattlePassController>(ClassID::SkinableBattlePassController);
    RegisterType<Utilities::SkinableBattlePassStatus>(ClassID::SkinableBattlePassStatus);
    RegisterType<PeriodicQuestsOfflineController>();
    RegisterAll<Utilities::IntQuestCommonSettings, Utilities::ListIntQuestCommonSettings, Utilities::ConditionConfig,
                Utilities::QuestDescriptionService, Utilities::QuestsSettings, Utilities::QuestSourceSettings,
                Utilities::BattlePassSettings, Utilities::ItemSourceSettings, Utilities::PeriodicQuestsSettings,
                Utilities::SkinableBattlePassConfig, Utilities::SkinableBattlePassSettings>();
    RegisterAll<PeriodicQuestsAnalyticsHandler, DailyQuestsItemSource, WeeklyQuestsItemSource,
                MorlowBattlePassPointIncreaseTracker>();
    // Objectives are separate from the quests of contracts, even where the aim sounds alike:
    // BuildModuleQuest above does not make BuildModuleObjective known, nor the other way round.
    RegisterAll<BuildModuleObjective, CardCollectObjective, CashTransportationClaimedObjective, EventsRewardObjective,
                GemsSpendObjective, JunkCleanedObjective, NeedComfortIncreaseObjective, NeedFoodIncreaseObjective,
                NeedHealthIncreaseObjective, NeedHygieneIncreaseObjective, NeedJoyIncreaseObjective, OpenChestObjective,
                OpenGameObjective, WeeklyOpenGameObjective, OutbreakWonObjective, PatientCuredObjective,
                QuestsCompletedObjective, UpgradeFacilityObjective, WatchAdsObjective, WorkshopIncomeObjective>();
    RegisterAll<CenterCondition, CollectorUnlockedCondition, EventUnlockedCondition, WorkshopOnCenterCondition>();

    RegisterAll<SendTutorialStartedEvent, SendTutorialCompletedEvent, SendGenericTutorialEvent,
                AuxiliaryTutorialEvent>();

    // What they single out
    RegisterAll<EnableTutorialObjectStep, DisableTutorialObjectStep, AllowedInputTutorialObject,
                AnchoredPositionTutorialObject, PointerTutorialObject, SeparateCanvasTutorialObject,
                SwapSpritesTutorialObject, ToggleTutorialObject>();
}
