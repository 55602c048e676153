/*
 * Sets up a small application around each time test and takes it down again. Web requests are
 * answered from `webTime`, so the test decides what the sequence in the constructor learns about
 * the time. The settings are registered and the interface is initialized before that sequence
 * runs, and the time system is created after it. `SeesMessage` and `Retry` work on the probe that
 * the interface shows.
 */
#include "app/app_test.h"

#include "app/http_date.h"
#include "core/ecs/ecf.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "engine/content/register.h"
#include "engine/engine.h"
#include "engine/flow/message_broker.h"
#include "engine/flow/task.h"
#include "engine/system/http.h"
#include "start/all_types.h"
#include "ui/ui_manager.h"

AppTest::AppTest() {
    // A local static is initialized once in a process, so the types are registered once however
    // many tests build this fixture.
    static bool registered = (RegisterAllTypes(), Register<TechMessageProbe>(), true);
    (void)registered;
    SetHttpStandIn([this](const HttpRequest&) {
        webRequests++;
        // `webTime` is read anew at each request, so a test can change the time or silence the web
        // midway.
        if (webTime == DateTime{}) return HttpAnswer{.error = "Could not resolve host"};
        return HttpAnswer{.status = 200, .headers = {{"date", HttpDate(webTime)}}};
    });
    timeSettings->sources = {TimeSyncSource::HTTP, TimeSyncSource::NTP};
    timeSettings->webSites = {"https://one.test", "https://two.test", "https://three.test"};
    timeSettings->timeServers = {"ntp.one.test", "ntp.two.test"};
    Utilities::ServicesRegistry::Register(timeSettings);

    Author("Message", R"({ "TechMessageProbe": {} })");
    Weak<SceneObject> project = SceneObject::New("Project");
    Weak<UiManager> interface = project->Add<UiManager>();
    interface->elementInfos = {{.elementType = UiElementType::TechMessageScreen, .source = {"Message"}}};
    interface->expandedSafe = project;
    interface->Initialize();

    App::ServerTimeController = project->Add<ServerTimeController>();
    Run({Make<UpdateServerTimeIfRequired>()});
    RunFrames(3);

    static MessageBroker broker;
    Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return broker; };
    timeSystem = ECF::CreateWithNewEntity<TimeSystem>(general);
    timeSystem->Initialize().Forget();
    timeSystem->RunTime();
    Game::TimeSystem = timeSystem;
}

AppTest::~AppTest() {
    timeSystem->Entity().Disable();
    LocalizationController::Instance = nullptr;
    App::Config = nullptr;
    Utilities::ServicesRegistry::Unregister<ServerTimeSettings>();
}

void AppTest::Run(std::vector<Ref<IStackState>> states) { sequence = SequenceSSM::CreateAndRun(std::move(states)); }

bool AppTest::SeesMessage() { return UiManager::Instance()->IsShowing(UiElementType::TechMessageScreen); }

void AppTest::Retry() {
    Weak<TechMessageProbe> probe = UiManager::Instance()->GetActiveUiElement<TechMessageProbe>();
    // The callback is read from the probe after hiding it, so `Hide` must leave the element alive.
    probe->Hide();
    probe->message.onRetry();
}
