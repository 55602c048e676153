/*
 * Runs the whole program inside a test, with a web clock that the test sets. The constructor
 * registers the services on which Start then brings up loop, engine and app. Start also hangs two
 * watchers on the loop, which leave the greeting and open offers on later frames. The helpers that
 * reach into the running game, such as SaveWith or LookIntoRoom, need EntersGame to have succeeded
 * before.
 */
#include "app/game_test.h"

#include "app/cycle/game_state.h"
#include "app/cycle/stand_in_player.h"
#include "app/http_date.h"
#include "app/saves/save_files.h"
#include "core/library/services_registry.h"
#include "economy/balancy.h"
#include "economy/balancy_controller.h"
#include "economy/chain_of_offers.h"
#include "economy/money.h"
#include "engine/engine.h"
#include "engine/system/http.h"
#include "modules/resource_modules.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/welcome_back.h"
#include "services/platform_requests.h"
#include "services/purchasing.h"
#include "services/services_test.h"
#include "services/store_stand_in.h"
#include "ui/player_hands.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

GameTest::GameTest(ivec2 window) : Stage(window) {
    timeSettings->sources = {TimeSyncSource::HTTP};
    timeSettings->webSites = {"https://one.test"};
    // The handler reads webTime at each request, so a test can move the clock or silence it
    // between two requests.
    SetHttpStandIn([this](const HttpRequest&) {
        if (webTime == DateTime{}) return HttpAnswer{.error = "Could not resolve host"};
        return HttpAnswer{.status = 200, .headers = {{"date", HttpDate(webTime)}}};
    });
    Utilities::ServicesRegistry::Register(timeSettings);
    StartServices();
    GameCycleController::BeginWithLessons = false;  // who tests them says so
    UpdateManager::Service() = {.works = false};
    BalancyManager::Service() = {.works = false};  // likewise: an offer opens at once, and ads come between two jobs
    OnlineServicesManager::Service() = {};
}

GameTest::~GameTest() {
    // The player is told before it is unregistered, as Get could not find it afterwards.
    if (auto player = Utilities::ServicesRegistry::Get<IStandInPlayer>()) player->OnCenterUnload();
    Utilities::ServicesRegistry::Unregister<IStandInPlayer>();
    Utilities::ServicesRegistry::Unregister<ServerTimeSettings>();
    Utilities::ServicesRegistry::Unregister<IPurchasing>();  // the next test has no shop
    Utilities::ServicesRegistry::Unregister<StoreStandIn>();
    Utilities::ServicesRegistry::Unregister<BalancyController>();
    BalancyManager::Start();  // the old one would go on listening to the player
}

void GameTest::Start() {
    Loop::Start();
    StartEngine(isSeen);
    App::Start();
    // A second Start in one test destroys the object of the first and builds a fresh one.
    wholeActs.emplace();
    greetings = Loop::On(Phase::Update).Subscribe([this] {
        // Rest goes back to zero on each update, so what waits for quiet hands does not come until
        // a test turns handsRest on.
        if (Weak<PlayerHands> hands = PlayerHands::Instance(); hands && !handsRest) hands->secondsOfRest = 0;
        if (staysForGreeting || !UiManager::Instance()) return;
        if (auto greeting = UiManager::Instance()->GetActiveUiElement<WelcomeBackScreen>();
            greeting && Game::GameInstanceController->SessionState().Value() == SessionState::WelcomeBack)
            greeting->Continue();
    });
    offers = Loop::On(Phase::Late).Subscribe([this] {  // before the screens of this frame open
        if (offersOpen || !IsInGame() || !ChainOfOffersController::Current()) return;
        auto boxes = ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer().Value();
        if (boxes && !boxes->EverShown()) boxes->OnShownFirstTime();
    });
}

bool GameTest::IsInGame() {
    // Each controller is checked before it is used, so this may be asked while the program is
    // still loading, as EntersGame does.
    return App::GameCycleController && App::GameCycleController->State() == GameCycleState::SessionActive &&
           Game::GameInstanceController && Game::GameInstanceController->IsInGame();
}

void GameTest::LookIntoRoom() {
    // What came by itself is answered one at a time with a second after each, since an answer may
    // bring up the next.
    for (RunSeconds(1, 0.25); UiManager::Instance()->AnswerWhatCameByItself();) RunSeconds(1, 0.25);
    Game::CurrentCenter->Energy()->OpenModuleScreen();
    RunSeconds(1, 0.25);
    UiManager::Instance()->HideUiElement(UiElementType::ModuleBuiltGeneric);
    RunSeconds(1, 0.25);
}

void GameTest::KnowAllLessons() {
    std::vector<AuxiliaryTutorialType> all;
    for (const EnumMember& type : MembersOf(AuxiliaryTutorialType{})) all.push_back(AuxiliaryTutorialType(type.value));
    TutorialHelper::MarkOneShotTutorialAsCompleted(*Game::GameState->Get(DimensionName::General), all);
    Tutorial::Instance->Reset();  // also the one that speaks
    Tutorial::Instance->Enable();
}

bool GameTest::EntersGame() {
    // At most 2000 frames of 0.05 s, which is 100 s of game time.
    for (int i = 0; i < 2000 && !IsInGame(); i++) RunFrames(1, 0.05);
    return IsInGame();
}

void GameTest::Quit() {
    Back();
    RunSeconds(0.5);
    Tap("Leave");
    ASSERT_TRUE(RunUntil(Loop::Quitting, 5));
}

void GameTest::SaveWith(int gems) {
    // AddGems takes a difference: from 130 to 100 it adds -30. SaveWith(Gems()) adds nothing and
    // just saves.
    Game::GemsController->AddGems(gems - Gems(), {});
    App::GameCycleController->GameSaver().TryCreateAutoSave(true);
}

int GameTest::Gems() { return Game::GemsController->GemsLeft(); }

std::string GameTest::WithVersion(std::string_view save, char major, char minor) {
    // The two offsets rest on the layout of the content, which must have at least 36 characters.
    // Signing comes last, as it has to cover the changed ones.
    std::string content(SaveFiles::ContentOf(save));
    content[34] = major;
    content[35] = minor;
    return SaveFiles::Sign(content);
}

std::filesystem::path GameTest::SavePath(std::string_view name) { return SaveFiles::PathOf(name); }
