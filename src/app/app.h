#pragma once
#include "engine/base/date.h"
#include "engine/base/object.h"
#include "engine/flow/message_broker.h"
#include "engine/flow/observable.h"

class AllSavesController;
class ApplicationState;
class GameCycleController;
class IConfigValuesSource;
class ServerTimeController;
class VersionsController;

// The door to what lives as long as the program.
struct App {
    static void RegisterTypes();  // every class of the shell that saves or content may name; once
    static void Start();          // opens the first scene, which brings the rest
    static void Initialize();     // once the project scene is there: everything up to the running game

    static inline Ref<::VersionsController> VersionsController;
    static inline Weak<::ServerTimeController> ServerTimeController;
    static inline Ref<IConfigValuesSource> Config;
    static inline Ref<::ApplicationState> ApplicationState;
    static inline Ref<::AllSavesController> AllSavesController;
    static inline Ref<::GameCycleController> GameCycleController;
    static inline ::MessageBroker MessageBroker;

    static inline Subject<> OnAppInited;  // once, before the first game is continued

    static DateTime Time();    // the game's clock: by the time servers, in UTC
    static int32_t Version();  // 21700 for 2.17.0; 0 until the start-up has read it

private:
    static void Stop();  // with the loop
    static inline bool isInited = false;
};
