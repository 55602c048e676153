/*
 * Starts seven services in a row, and gives tests a fixture that does so in a data folder named
 * after the process. The base fixture has already set a data folder and started the frame loop;
 * this one swaps in its own folder before the services start and puts the former one back at the
 * end. Tests then read with `Told` what was logged there.
 */
#pragma once
#include "core/library/services_registry.h"
#include "economy/balancy.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"
#include "services/advertising.h"
#include "services/apps_flyer.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"
#include "services/facebook.h"
#include "services/firebase.h"
#include "stage/engine_test.h"
#include "start/all_types.h"

// Every service as after the start of a process.
inline void StartServices() {
    QelAnalytics::Start();
    AppLovinManager::Start();
    FirebaseManager::Start();
    AppsFlyerManager::Start();
    FacebookManager::Start();
    CloudSavesManager::Start();
    BalancyManager::Start();
}

// The same, in a data folder of its own.
class ServicesTest : public EngineTest {
protected:
    ServicesTest() {
        RegisterAllTypes();
        before = DataFolder();
        // An earlier process with the same id may have left its folder behind.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        SetDataFolder(folder);
        StartServices();
    }
    ~ServicesTest() override {
        SetDataFolder(before);
        std::filesystem::remove_all(folder);
    }

    // The lines written since the last call, without their times.
    std::vector<std::string> Told() {
        std::vector<std::string> lines;
        if (!std::filesystem::exists(folder / "Services.log")) return lines;
        std::string text = ReadFile(folder / "Services.log");
        // Only lines that end in a newline are taken; `read` stays at the start of an unfinished
        // one for the next call. The text up to the first comma is cut and the brace put back:
        // {a,b,c} becomes {b,c}.
        for (size_t end; (end = text.find('\n', read)) != text.npos; read = end + 1)
            lines.push_back("{" + text.substr(text.find(',', read) + 1, end - text.find(',', read) - 1));
        return lines;
    }
    template <class T>
    static Task<> Store(T& into, Task<T> task) {
        // `into` is a reference, so the variable must outlive the task.
        into = co_await task;
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("wk-services-{}", getpid());

private:
    std::filesystem::path before;
    size_t read = 0;
};
