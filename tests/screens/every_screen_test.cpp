#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "economy/balancy_controller.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/payment_choice.h"
#include "economy/products.h"
#include "economy/store_show_context.h"
#include "engine/base/language.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/controls/button.h"
#include "engine/engine.h"
#include "events/event_helper.h"
#include "events/event_screen_data.h"
#include "events/events_availability.h"
#include "events/garage.h"
#include "events/shuttle_stop.h"
#include "modules/module_controller.h"
#include "progression/skinable_battle_pass.h"
#include "screens/rate_screens.h"
#include "screens/save_choice.h"
#include "screens/tutorial_screen.h"
#include "start/launch_preset.h"
#include "store_screens/card_panel.h"
#include "store_screens/chain_popup.h"
#include "store_screens/periodic_quests_screen.h"
#include "store_screens/skin_panel.h"
#include "ui/message_box.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// Opens every screen of all hospitals, whose rooms all stand, and looks whether its texts have the place they need and
// whether taps stay on it.
// With WARDKEEPER_PICTURES=folder it does so in all usual windows and keeps what it saw.
namespace {

struct Setting {
    ivec2 window;
    std::string language;
};

std::vector<Setting> Settings() {
    std::vector<Setting> all;
    for (ivec2 window : {ivec2(480, 800), {1080, 1920}, {1920, 1080}})
        for (const char* language : {"en", "ru"})
            if (Picture::AreWanted() || window.x == 480) all.push_back({window, language});
    return all;
}

class EveryScreenTest : public GameTest, public testing::WithParamInterface<Setting> {
protected:
    EveryScreenTest() : GameTest(GetParam().window) {
        LocalizationController::Instance = nullptr;
        SetSystemLanguage(GetParam().language);
        isSeen = Picture::AreWanted();
        staysForGreeting = true;
    }

    void Start() {
        GameTest::Start();
        Engine::DrawOnRequest();
    }
    void Examine(const std::string& name) {
        RunSeconds(0.7, 0.05);
        Keep(fmt::format("{} {}", name, GetParam().language));
        for (const Ref<SceneObject>& root : SceneObject::Roots())
            for (const Weak<Label>& label : root->Below<Label>(false))
                if (std::string fault = FaultOf(*label); !fault.empty() && told.insert(fault).second)
                    ADD_FAILURE() << name << ": " << fault;
        for (const Ref<SceneObject>& root : SceneObject::Roots())
            for (const Weak<Button>& key : root->Below<Button>(false))
                if (std::string fault = FaultOfKey(key->Owner()); !fault.empty() && told.insert(fault).second)
                    ADD_FAILURE() << name << ": " << fault;
        if (std::string fault = TouchedBelow(); !fault.empty() && told.insert(fault).second)
            ADD_FAILURE() << name << " lets taps through to " << fault;
    }

    // Beside the sheet of a room one touches the world, but never another screen.
    static std::string TouchedBelow() {
        SceneObject* top = nullptr;
        for (const Weak<UIElement>& screen : UiManager::Instance()->Owner().Below<UIElement>(false))
            if (screen->IsShowing() && screen->Owner().Get<UiManagerShowHideNotifier>()) top = &screen->Owner();
        constexpr int steps = 12;
        for (int i = 0; top && i < steps * steps; i++) {
            vec2 pixel = Canvas::WindowSize() * (vec2(i % steps, i / steps) + 0.5f) / float(steps);
            Weak<SceneObject> hit = Canvas::Pick(pixel);
            if (hit && hit->IsWithin(*UiManager::Instance()->expandedSafe) && !hit->IsWithin(*top)) return hit->Name();
        }
        return {};
    }

    // What it says touches its rims.
    static std::string FaultOfKey(SceneObject& key) {
        constexpr float margin = 4;
        SceneObject* content = key.Find("Content");
        if (!content || !content->Get<LayoutGroup>()) return {};
        float missing = Rect::Of(*content)->Size().x + 2 * margin - Rect::Of(key)->Size().x;
        if (missing <= 0) return {};
        std::string words;
        for (const Weak<Label>& label : content->Below<Label>(false)) words += label->text + " ";
        return fmt::format("The key '{}' is too narrow by {:.0f}", words, missing);
    }
    // Too many lines, or letters too small to be read. Lines that were broken by hand had somebody who looked at them.
    static std::string FaultOf(Label& label) {
        constexpr float smallest = 22;
        Box box = Rect::Of(label.Owner())->Local();
        if (label.text.empty() || box.width <= 1 || label.text.find('\n') != std::string::npos) return {};
        const float wanted = label.fontSize;
        auto fits = [&] {
            float moreLines = label.PreferredHeight(box.width) - label.PreferredHeight(INFINITY);
            return moreLines <= std::max(box.height - label.fontSize, 0.f) * 1.1f;
        };
        if (label.autoSize)
            while (label.fontSize >= smallest && !fits()) label.fontSize--;
        bool isFine = fits() && label.fontSize >= std::min(smallest, wanted);
        label.fontSize = wanted;
        if (isFine) return {};
        return fmt::format("'{}' needs more than {:.0f} x {:.0f}", label.text, box.width, box.height);
    }

    void OpenRoom(ModuleController& room) {
        room.FocusOnModule();
        room.OpenModuleScreen();
        Examine((room.IsBuilt() ? "Room " : "Plot ") + room.BaseModuleName());
        if (Sees("i")) {
            Tap("i");
            Examine("About " + room.BaseModuleName());
        }
        for (UiElementType type : {UiElementType::ModuleAvailableOrUnderConstruction, UiElementType::ModuleBuiltGeneric,
                                   UiElementType::Staff, UiElementType::HeadquartersScreen})
            UiManager::Instance()->HideUiElement(type);
        RunSeconds(0.4, 0.05);
    }
    void BuildAllRooms() {
        CenterController& center = *Game::CurrentCenter;
        for (bool isDone = false; !std::exchange(isDone, true);)
            for (const Ref<ModuleController>& room : std::vector(center.InnerModules()))
                if (!room->IsBuilt()) room->ForceBuild(), isDone = false;
        center.MoneyController()->AddMoney(987'654'336);  // the nearest that a float knows
        RunSeconds(2, 0.1);
        Examine(fmt::format("GameView {}", center.CenterType()));
    }
    // What each hospital fills with its own, and its rooms: one of each kind that no hospital before had.
    void ExamineHospital() {
        for (UiElementType type :
             {UiElementType::Patients, UiElementType::Staff, UiElementType::ModulesList, UiElementType::Contracts,
              UiElementType::Schedule, UiElementType::Stats, UiElementType::Relocation, UiElementType::FAQScreen})
            Open(type);
        for (const Ref<ModuleController>& room : std::vector(Game::CurrentCenter->InnerModules()))
            if (seen.insert(room->ModuleType()).second) OpenRoom(*room);
    }
    void Open(UiElementType type, UiContext context = {}) {
        UiManager::Instance()->ShowUiElement(type, std::move(context));
        Examine(std::string(NameOf(type)));
        UiManager::Instance()->HideUiElement(type);
        RunSeconds(0.4, 0.05);
    }
    void Open(const UiElementInfo& screen, const std::string& name, UiContext context) {
        UiCommand::FromInfo(screen, std::move(context))->EnqueueCommand();
        Examine(name);
        Back();
        RunSeconds(0.4, 0.05);
    }
    // Its screens, from the first visit to the end.
    void ExamineEvent(BaseEventController& event) {
        const CenterType place = event.EventCenterType();
        Open(event.Settings().chestPreviewElement, fmt::format("Chest of {}", place), EventScreenData(event));
        Open(UiElementType::Event1, place);
        event.EventCenter()->AddCuredPoints(event.Settings().goals[3].cured);
        event.WeGotTheWheel(1);
        Open({.source = {"EventWheelWon"}}, fmt::format("Wheel of {}", place), EventScreenData(event));
        UiManager::Instance()->ShowUiElement(UiElementType::Event1, place);
        Examine(fmt::format("{} with its wheel", place));
        UiManager::Instance()->HideUiElement(UiElementType::Event1);
        Open(event.Settings().eventOverElement, fmt::format("End of {}", place), EventScreenData(event));
    }
    void ExamineGreeting() {
        App::GameCycleController->GameSaver().TryCreateAutoSave(true);
        webTime += std::chrono::hours(9);
        Start();
        ASSERT_TRUE(RunUntil(
            [] { return UiManager::Instance() && UiManager::Instance()->IsShowing(UiElementType::WelcomeBack); }));
        Examine(fmt::format("WelcomeBack to {}", Game::CurrentCenter->CenterType()));
    }
    std::set<std::string> told;
    std::set<ModuleType> seen;
};

INSTANTIATE_TEST_SUITE_P(, EveryScreenTest, testing::ValuesIn(Settings()), [](const auto& info) {
    return fmt::format("{}x{}{}", info.param.window.x, info.param.window.y, info.param.language);
});

}  // namespace

TEST_P(EveryScreenTest, HasPlaceForItsTexts) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    Examine("Begin");
    CenterController& center = *Game::CurrentCenter;
    for (const Ref<ModuleController>& room : std::vector(center.InnerModules()))
        if (!room->IsBuilt()) OpenRoom(*room);
    Game::GemsController->AddGems(98'765, {});
    BuildAllRooms();
    ExamineHospital();
    Game::GameInstanceController->BattlePass()->AddPoints(300);
    Open(UiElementType::BattlePassOfferScreen);
    Open(UiElementType::BattlePassScreen);
    Ref<Utilities::InAppReviewController> review =
        Game::GameInstanceController->Entity().GetComponent<GameInstanceStatus>()->inAppReview;
    Open(UiElementType::Rate, review);
    Open(UiElementType::RateFeedback, CastTo<MorlowInAppReviewController>(review));
    for (UiElementType type :
         {UiElementType::Settings, UiElementType::Collector, UiElementType::Store, UiElementType::DailyRewards,
          UiElementType::QuitGame, UiElementType::VipCampaign, UiElementType::NoAdsPromoScreen})
        Open(type);
    for (int tab : {PeriodicQuestsScreen::Daily, PeriodicQuestsScreen::Weekly})
        Open(UiElementType::PeriodicQuestsScreen, tab);
    Open(UiElementType::MessageBox, MessageBoxInfo{"Wardkeeper", Localization::Localize("{quit.description}")});
    for (const auto& [key, text] : Localization::Current().CurrentLanguage()->entries)
        if (key.starts_with("{lessons."))
            Open(UiElementType::Tutorial,
                 TutorialInfo{.character = Character::SexyBastardNeutral, .localizableText = LocalizableText(key)});
    for (const auto& [id, card] : Game::Cards->AllCards())
        Open(UiElementType::CardInfoPopup, CardShowContext{card, true});
    Open(UiElementType::Skins);
    for (StaffSkinRarity rarity :
         {StaffSkinRarity::Progress, StaffSkinRarity::Rare, StaffSkinRarity::Epic, StaffSkinRarity::Legendary})
        for (const Ref<StaffSkinInstance>& look :
             ControllerOfGame<SkinsMechanicController>()->GetStaffSkinGroup(rarity))
            Open(UiElementType::SkinInfoPopup, SkinShowContext{look});
    Ref<ChainOfferInstance> boxes = ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value();
    Open(UiElementType::ChainOfOffersPopup, ChainOfOffersPopupParams{boxes, "player_opened"});
    Game::Chests->OpenTheChests({ChestType::Extraordinary});
    Examine("Chest 1");
    Back();
    Examine("Chest 2");
    UiManager::Instance()->HideUiElement(UiElementType::ChestOpening);
    const std::vector<StaffSkin> won{StaffSkin::Mentor_Ammo, StaffSkin::Tharapist_Watson, StaffSkin::Janitor_Tanos,
                                     StaffSkin::Orderly_Stormtrooper};
    ControllerOfGame<SkinsMechanicController>()->UnlockSkins(won, {}, true);
    for (StaffSkin look : won) {
        Examine(fmt::format("Won {}", look));
        Back();
    }

    for (int next = int(CenterType::Center2); next <= int(CenterType::Center6); next++) {
        Game::GetCenter(CenterType(next))->TryUnlock();
        App::GameCycleController->SwitchToCenter(CenterType(next));
        ASSERT_TRUE(RunUntil([&] { return IsInGame() && int(Game::CurrentCenter->CenterType()) == next; }));
        BuildAllRooms();
        ExamineHospital();
        if (next == int(CenterType::Center2)) Open(UiElementType::CashTransportationScreen, 0);
    }
    ExamineGreeting();
}

TEST_P(EveryScreenTest, HasPlaceForWhatIsOnOffer) {
    BalancyManager::Service() = {};
    Start();
    ASSERT_TRUE(EntersGame());
    for (const Balancy::Offer& offer : Content::Get<LiveOffersContent>("LiveOffers")->offers)
        BalancyManager::Begin(offer.unnyId);
    auto knows = ControllerOfGame<EventsAvailabilityController>()->Entity().GetComponent<EventsAvailabilityComponent>();
    knows->contractCheck = knows->playtimeCheck = knows->sessionsCheck = true;
    for (const Weak<BaseEventController>& event : EventHelper::Events()) event->BeginNow();
    UiManager& screens = *UiManager::Instance();
    for (int i = 1; RunUntil([&] { return screens.IsShowing(UiElementType::GenericOfferPopup); }, 3); i++) {
        Examine(fmt::format("Offer by itself {}", i));
        screens.HideUiElement(UiElementType::GenericOfferPopup);
        RunSeconds(0.4, 0.05);
    }
    Examine("Offers on the game view");
    int page = 0;
    for (const auto& offer :
         ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement::Carousel2)) {
        screens.ShowUiElement(UiElementType::OfferCarouselPopup, offer);
        Examine(fmt::format("Offer {}", ++page));
        screens.HideUiElement(UiElementType::OfferCarouselPopup);
        RunSeconds(0.4, 0.05);
        if (!As<OfferInstance>(offer)) continue;
        screens.ShowUiElement(UiElementType::OfferInfoScreen, offer);
        Examine(fmt::format("About offer {}", page));
        screens.HideUiElement(UiElementType::OfferInfoScreen);
        RunSeconds(0.4, 0.05);
    }
    for (const EnumMember& tab : MembersOf(StoreTab{})) {
        screens.ShowUiElement(UiElementType::Store, StoreShowContext::Tab(StoreTab(tab.value)));
        Examine(fmt::format("Store {}", tab.name));
    }
    screens.HideUiElement(UiElementType::Store);
    for (const auto& product : Utilities::ServicesRegistry::Get<InAppStore>()->LocalInApps()->Products())
        if (As<ManagerInApp>(product)) Open(UiElementType::ManagerScreen, As<ManagerInApp>(product));
    Game::CurrentCenter->GetMechanic<PatronMechanicController>()->ForceSetAvailableState();
    Open(UiElementType::PaymentProcessorSelectionPopup, PaymentProcessorSelectionContext{[] {}});
    for (UiElementType type : {UiElementType::PatronScreen, UiElementType::VaultScreen,
                               UiElementType::InterstitialPromoScreen, UiElementType::LanguageWarningPopup})
        Open(type);
    for (const EnumMember& reason : MembersOf(PurchaseFailureReason{})) {
        App::MessageBroker.Publish(PurchaseStatusMessage{PurchaseStatus::Failed, PurchaseFailureReason(reason.value)});
        Examine(fmt::format("Purchase {}", reason.name));
        Back();
    }
    for (PurchaseStatus status : {PurchaseStatus::Initiated, PurchaseStatus::Delayed}) {
        App::MessageBroker.Publish(PurchaseStatusMessage{status});
        Examine(fmt::format("Purchase {}", status));
    }
    Back();
    std::string game = GameSummary::OfRunningGame().Text();
    SaveChoice{game, game, [] {}, [] {}}.Ask();
    Examine("SaveChoice");
}

// Only while they run can players go there.
TEST_P(EveryScreenTest, HasPlaceInTheHospitalsOfEvents) {
    Start();
    ASSERT_TRUE(EntersGame());
    KnowAllLessons();
    for (CenterType event : {CenterType::Event1, CenterType::Event2}) {  // still to come
        UiManager::Instance()->ShowUiElement(UiElementType::Event1, event);
        RunSeconds(2, 0.1);
        Examine(fmt::format("Before {}", event));
        UiManager::Instance()->HideUiElement(UiElementType::Event1);
    }
    for (auto [number, event] : {std::pair(11, CenterType::Event1), {12, CenterType::Event2}}) {
        LoadCenter there;
        there.number = number;
        there.Apply();
        ASSERT_TRUE(RunUntil([&] { return IsInGame() && Game::CurrentCenter->CenterType() == event; }));
        BuildAllRooms();
        ExamineHospital();
        for (const Ref<ModuleController>& room : std::vector(Game::CurrentCenter->InnerModules())) {
            auto vehicle = As<TransportModule>(room);
            if (!vehicle || vehicle->Number() > 1) continue;
            if (auto garage = As<GarageController>(room)) garage->ForceRepair();
            if (auto stop = As<ShuttleStopController>(room)) stop->EnterShuttleOnline();
            OpenRoom(*room);
            EXPECT_TRUE(vehicle->SendToTrip());
            OpenRoom(*room);
        }
        ExamineEvent(*EventHelper::GetEventController(event));
    }
    ExamineGreeting();
}
