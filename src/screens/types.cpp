/*
 * Makes the classes of the game's screens, panels, triggers and lesson steps known by type, so
 * that content can refer to them. One function does it in a single pass, handing classes to the
 * registration templates singly or in lists, and two of them together with an explicit identifier.
 * It takes no arguments, returns nothing and keeps no state of its own; what it leaves behind lies
 * in the registry it calls. Blank lines and headings group the entries by the part of the game
 * they serve. A new entry needs both its header among the includes and its name in one of the
 * calls.
 */
#include "screens/types.h"

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "core/register_type.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/model_view.h"
#include "engine/canvas/particles.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"
#include "engine/sound/sound.h"
#include "engine/world/animator.h"
#include "engine/world/material.h"
#include "events/genetics_rooms.h"
#include "modules/facilities_view.h"
#include "modules/module_controller.h"
#include "modules/portions.h"
#include "modules/progress_effect.h"
#include "modules/sector.h"
#include "modules/stat_widgets.h"
#include "modules/workshop.h"
#include "screens/ads_button.h"
#include "screens/card_steps.h"
#include "screens/cash_transport_screens.h"
#include "screens/cash_transport_steps.h"
#include "screens/contracts_screen.h"
#include "screens/contracts_widget.h"
#include "screens/daily_rewards_screen.h"
#include "screens/event_hospital_card.h"
#include "screens/event_key.h"
#include "screens/event_lesson.h"
#include "screens/event_previews.h"
#include "screens/event_road.h"
#include "screens/event_screen.h"
#include "screens/facility_panel.h"
#include "screens/facility_tiles.h"
#include "screens/faq_screen.h"
#include "screens/fingerprint_screen.h"
#include "screens/first_lessons.h"
#include "screens/free_card_screens.h"
#include "screens/game_view.h"
#include "screens/gems_confirmation.h"
#include "screens/genetics_panels.h"
#include "screens/gift_popups.h"
#include "screens/hud_panels.h"
#include "screens/interstitial_panel.h"
#include "screens/item_panels.h"
#include "screens/labor_lesson.h"
#include "screens/labor_screen.h"
#include "screens/lesson_highlights.h"
#include "screens/lesson_steps.h"
#include "screens/module_available.h"
#include "screens/module_built.h"
#include "screens/modules_list.h"
#include "screens/notifications.h"
#include "screens/outbreak_lesson.h"
#include "screens/outbreak_panels.h"
#include "screens/patients_screen.h"
#include "screens/patron_screens.h"
#include "screens/payment_popup.h"
#include "screens/quest_keys.h"
#include "screens/quit_game.h"
#include "screens/rate_screens.h"
#include "screens/relocation_screen.h"
#include "screens/resource_buttons.h"
#include "screens/room_panels.h"
#include "screens/room_shortages.h"
#include "screens/room_view.h"
#include "screens/save_choice.h"
#include "screens/scenario_steps.h"
#include "screens/scenario_triggers.h"
#include "screens/schedule_screen.h"
#include "screens/security_look.h"
#include "screens/settings_screen.h"
#include "screens/special_patients.h"
#include "screens/staff_screen.h"
#include "screens/stats_screen.h"
#include "screens/transport_screens.h"
#include "screens/tutorial_screen.h"
#include "screens/vip_campaign_lesson.h"
#include "screens/vip_campaign_screen.h"
#include "screens/welcome_back.h"
#include "store_screens/card_panel.h"
#include "store_screens/chest_picture.h"
#include "ui/counting_number.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/radio_buttons.h"
#include "ui/skin_switcher.h"
#include "ui/tap_guard.h"
#include "ui/technical_message.h"
#include "ui/timer_text.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

// A class left out of this list still compiles and links, so the compiler does not point out a
// forgotten entry. The reverse is caught early: a name that is removed or misspelt in its header
// no longer compiles here. When a class is renamed, check the content that names it as well as
// this line.
void RegisterScreenTypes() {
    Register<SaveChoiceScreen>();
    Register<QuitGameScreen>();
    // This panel and the two classes after it work together. WelcomeBackScreen shows
    // AboutTimePanel with the center's offline controller, not with the usual context, and shows
    // WelcomeOfferPanel only while no event controller exists for the current center. The types
    // are distinct, so each has its own entry.
    Register<AboutTimePanel>();
    Register<WelcomeOfferPanel>();
    Register<WelcomeBackScreen>();
    // The list form takes the classes as template arguments, separated by commas. It suits classes
    // that belong together; to add one, extend the list, and to take one out, remove its comma
    // too.
    RegisterAll<SettingsScreen, UserIdPanel, BalancyIdPanel, PaymentProcessorSelectionPopup>();
    RegisterAll<MorlowInAppReviewSettings, RateScreen, RateElement, RateFeedbackScreen>();
    // Unlike the entries above, this call passes a value as well as a type: an identifier from
    // Utilities::ClassID. For the status, the identifier and the class are spelt alike, which does
    // not hold for the next line.
    RegisterType<MorlowInAppReviewStatus>(Utilities::ClassID::MorlowInAppReviewStatus);
    // The identifier here is spelt without the first word of the class name, so the two cannot be
    // derived from each other. Keep the pair as it stands when touching either side, and search
    // for both spellings when looking for uses.
    RegisterType<MorlowInAppReviewController>(Utilities::ClassID::InAppReviewController);

    // VipCampaignTrigger asks for this class by type as the active element, then looks below its
    // owner for a VipCampaignInvokerPanel and takes the first one. The panel therefore has to stay
    // somewhere in the tree of this screen for that lesson to find its key.
    Register<GameViewScreen>();
    Register<CollectorInvoker>();
    Register<MoneyPanel>();
    Register<GemsPanel>();
    Register<CuredProgressNumericPanel>();
    Register<CuredProgressPanel>();
    Register<CenterTimePanel>();
    Register<SuppliesPanel>();
    Register<SuppliesTutorialObject>();
    Register<EffectReactors>();
    Register<GameViewNotificationElement>();
    Register<InterstitialPanel>();
    Register<NotificationsPanel>();
    Register<TruckNotificationElement>();
    Register<IncomeNotificationElement>();
    Register<CuredNotificationElement>();
    Register<FocusOnEntrance>();
    RegisterAll<OutbreakVignette, OutbreakNotificationElement, FocusOnOutbreak, OutbreakResultScreen>();

    // TutorialScreen lists a BackgroundElement and two TutorialCharacter references among its
    // fields, which is why those types stand beside it. It is shown with a TutorialInfo, whose
    // default speaker mode keeps the current speaker.
    Register<TutorialScreen>();
    // Shown with a plain float, the opacity of the dimmed ground, where most panels take a
    // context. A TutorialInfo that sets nothing else carries 0.239 for it.
    Register<BackgroundElement>();
    Register<TutorialCharacter>();
    Register<ShittyBastardController>();
    Register<FingerprintScreen>();
    Register<FingerprintStep>();

    Register<NotEnoughGroup>();
    Register<BlockedPanel>();
    Register<NotEnoughEmployeesPanel>();
    Register<RoomCardHead>();
    Register<ModuleAvailableScreen>();
    // One state in this list begins with ContractWidget, without the s that its neighbours have. A
    // search for the longer prefix misses it, so look for both when changing the widget's states.
    RegisterAll<CurrencyGroup, QuestPanel, ContractsWidget, ContractsWidgetActiveState, ContractsWidgetClaimQuestState,
                ContractWidgetClaimContractState, ContractsWidgetNoQuestsState>();
    RegisterAll<ContractsScreen, ContractInProgressPanel, ContractCompletedPanel, ContractRewardPanel,
                NoContractPanel>();

    Register<RoomView>();
    Register<ModuleHeaderPanel>();
    Register<FacilityMiniPanel>();
    Register<FacilityCollectionPanel>();
    Register<FacilityPanel>();
    Register<ModuleBuiltScreen>();
    RegisterAll<ModuleInfoPanel, RoomPhasesPanel, AdditionalModulePanel, MentorsPanel, OrderliesSkillsPanel,
                ForcesBalancePanel, SectorPatientsStatsPanel>();

    Register<StaffScreen>();
    Register<GuildPanel>();
    Register<PlacesRow>();
    Register<StaffIndicator>();

    RegisterAll<LaborScreen, LaborSourcePanel, LaborScreenInvoker, ResourceProductionReactor>();

    Register<SecurityUiConfig>();
    Register<PatientsScreen>();
    Register<RegularPatientsPanel>();
    Register<SecurityPanel>();
    Register<StressLevelView>();
    Register<SpecialPatientsPanel>();
    Register<SpecialPatientPanel>();
    Register<SpecialPatientInfoView>();
    Register<SpecialPatientPopup>();

    Register<ModulesListUiConfig>();
    Register<ModulesListScreen>();
    Register<ModulesListSection>();
    Register<ModulesListElement>();

    Register<ScheduleScreen>();
    Register<PatientsSchedulePanel>();
    Register<StaffSchedulePanel>();
    Register<PhasePanel>();

    Register<FAQRootConfig>();
    Register<FAQScreen>();
    Register<FAQChapterInfoPanel>();

    Register<RelocationScreen>();
    Register<RelocationIndicator>();
    RegisterAll<CenterPanel, HospitalStatus>();
    Register<CenterInfoPopup>();
    Register<CommunityPanel>();

    Register<StatsScreen>();
    Register<StatsMainPanel>();
    Register<StatsSectorsPanel>();
    Register<SectorIncomePanel>();
    Register<MoneyFigure>();

    Register<ShowGameViewElement>();
    Register<ShowMoneyPanel>();
    Register<ShowTimePanel>();
    Register<ShowSchedulePanel>();
    // The letter after "Show" in this name is a Cyrillic one that looks like a Latin C. Copy the
    // name instead of typing it: a Latin spelling is a different identifier to the compiler, and a
    // text search for it finds nothing here.
    Register<ShowСuredPanel>();
    Register<RestrictModuleScreen>();
    Register<WaitForFacilityUpgrade>();
    Register<WaitForStaffHired>();
    Register<SwitchScheduleToStaffTab>();
    Register<PrepareFAQScreen>();

    Register<NeedProgressTutorialObject>();
    Register<SignTutorialObject>();
    Register<StaffScreenTutorialObject>();
    Register<FacilityCollectionTutorialObject>();

    // Cards and gifts
    RegisterAll<FreeCardPanel, FreeCardPopup, FreeCardAdsPopup, ZeroCuredRewardPopup, ZeroCuredRewardPanel>();
    RegisterAll<CardTrigger, GrantFreeCard, WaitForFreeCardStuffFinished, FocusOnCard>();

    // What brings money
    RegisterAll<VipCampaignInvokerPanel, VipCampaignScreen>();
    RegisterAll<PatronPromotionInvoker, PatronScreen>();
    RegisterAll<RewardsViewData, DailyRewardPanel, DailyRewardsScreen>();
    RegisterAll<CashArrivedIndicator, HeadquartersIndicator, TransportationMiniPanel, TransportationModulePanel,
                CashTransportationScreen>();
    RegisterAll<GrantPlayerSpecialWorker, ClickOnSpecialWorker>();

    // Events
    RegisterAll<Event_1CenterPanel>();
    // Spellings vary within this list: Event1ScheduledState has no underscore, Event_1Screen has
    // one, and EventActiveState has no number. They are separate identifiers, so take each from
    // its declaration and do not infer it from the neighbours.
    RegisterAll<EventElements, Event1ScheduledState, EventActiveState, Event_1Screen, Event_1RewardPanel,
                Event_1Roadmap, Event_1ClaimPopup, Event_1GameViewPanel, Event_1TimerPanel, Event_1ExtraChestTimerPanel,
                CardPreviewPanel, Event_1ChestPreviewButton, Event_1ChestPreviewPopup, WheelInfoElement,
                Event_1WheelPreviewPanel, WheelUnlockPanel, TutorialModeEventPanel>();
    RegisterAll<Event_1ShowRoadmapOnly, Event_1ShowWheel, Event_1ShowCard, Event_1ShowTimer, Event_1CancelAllHighlights,
                PrepareLaborScreen, SelectFacilityStep>();
    RegisterAll<TransportIndicator, TransportPanel>();
    RegisterAll<BiomaterialsPanel, GeneticsLabPanel>();

    // Lessons: when they begin, and their steps
    RegisterAll<InstantTrigger, NeverTrigger, InGameTrigger, OnGameViewScreenTrigger, SessionNumberTrigger,
                ScenarioCompletedTrigger, AnyQuestCompletedTrigger, QuestCompletedTrigger, ContractRewardTakenTrigger,
                WaitTrigger, SetupTrigger, TriggersQueue>();
    RegisterAll<PeriodicQuestsInvoker, BattlePassInvoker, PeriodicQuestsUnlockStep>();
    RegisterAll<ShowMessage, ShowUiStep, ShowUiElementInfoStep, HideUiStep, CheckOnNoAdsStep, DebugMessageStep,
                WaitForFramesStep, WaitInRealTimeScenarioStep, WaitForNoScreensOpened, WaitForGameView,
                WaitForAdsWatchedStep>();
    RegisterAll<CellClickTrigger, InfoButtonTutorialTrigger, CuredTutorialTrigger, SpecialPatientTrigger,
                ResourcesTutorialTrigger, ShowCellConstructionScreen, ShowCuredNotification, ToggleFreeAdClaims,
                LaborTutorialTrigger>();
    // These three serve one lesson. The trigger stores the tapped key on its activator under
    // RefContext::Context, or erases that entry when something else set it off. The decision looks
    // for the key there to choose between its two branches, so without a stored key it takes the
    // branch about money. The last one renews the ad on the campaign screen and fails if that
    // screen is not active.
    RegisterAll<VipCampaignTrigger, VipCampaignDecision, RefreshVipCampaignClaim>();
    RegisterAll<OutbreakTutorialSetup, OutbreakTutorialTrigger, StartOutbreakStep, FocusOnOutbreakStep>();

    // What costs something, and what one gets
    RegisterAll<RegularPriceButton, StickyPriceButton, GemsButton, GemsSpendConfirmationScreen, AdsButton>();
    RegisterAll<ItemPanel, OpenedItemPanel, IconItemPanel, OpenedIconItemPanel, ItemDataPanel, ItemPanelLayout,
                ContainerItemPanel>();
}
