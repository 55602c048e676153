#pragma once
#include "engine/base/enum.h"

// Which screen or popup: for the screen manager, and for designers.
ENUM(UiElementType,  //
     Unknown = 1, GameView = 2, WelcomeBack = 4, TechMessageScreen = 8, Loading = 16, DebugAd = 32, Tutorial = 64,
     Store = 128, Rate = 256, QuitGame = 512, Settings = 1024, ModuleBuiltGeneric = 2048,
     ModuleAvailableOrUnderConstruction = 4096, Staff = 16384, ModuleBuiltWithAdditionalPanel = 32768, Patients = 65536,
     OutbreakResult = 131072, PatronScreen = 262144, Contracts = 524288, Schedule = 1048576, Relocation = 2097152,
     Stats = 4194304, VipCampaign = 8388608, WorkshopBuilt = 16777216, Collector = 33554432, ChestOpening = 67108864,
     Event1 = 134217728,  // popups:
     TransportModuleBuilt = 0x10000000, OrderliesRoomModuleScreen, CardInfoPopup, BuildingScreen, ZeroCuredRewardPopup,
     VaultScreen, GemsSpendConfirmation, DailyRewards, FAQScreen, ModulesList, HeadquartersScreen,
     CashTransportationScreen, GenericOfferPopup, SkinInfoPopup, Skins, MessageBox, SpecialPatientsPopup,
     ChainOfOffersPopup, OfferCarouselPopup, OfferGemsPopup, ManagerScreen, OfferCarouselBigPopup, OfferInfoScreen,
     PeriodicQuestsScreen, RateFeedback, LanguageWarningPopup, PaymentProcessorSelectionPopup, InterstitialPromoScreen,
     NoAdsPromoScreen, BattlePassScreen, BattlePassOfferScreen,  //
     LaborScreen = 0x20000000,
     All = 0x7fffffff);  // for hiding: every element

// A screen of one room; the game view makes way for it.
bool IsGameViewRelevant(UiElementType type);

// In which way an element comes or goes. Its handlers choose by it.
FLAGS(TransitionMode, OpenOrClose = 2, Next = 4, Previous = 8, Inner3 = 16, Inner4 = 32, Store = 64,
      Force = 128,  // at once, without animations
      Any = 254);
