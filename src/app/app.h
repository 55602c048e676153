#pragma once
#include "engine/base/date.h"
#include "engine/base/object.h"
#include "engine/flow/message_broker.h"

class IConfigValuesSource;
class LocalizationController;
class ServerTimeController;
class VersionsController;

// The door to what lives as long as the program.
struct App {
    static void RegisterTypes();  // every class of the shell that saves or content may name; once

    static inline Ref<::VersionsController> VersionsController;
    static inline Ref<::LocalizationController> LocalizationController;
    static inline Weak<::ServerTimeController> ServerTimeController;
    static inline Ref<IConfigValuesSource> Config;
    static inline ::MessageBroker MessageBroker;

    static DateTime Time();    // the game's clock: by the time servers, in UTC
    static int32_t Version();  // 21700 for 2.17.0; 0 until the start-up has read it
};
