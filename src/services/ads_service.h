#pragma once
#include <functional>
#include <set>
#include <string>

#include "engine/flow/observable.h"
#include "services/stand_in.h"

ENUM(AdSignal, Loaded, LoadFailed, DisplayFailed, Clicked, Hidden, Reward, RevenuePaid);
ENUM(AdRegion, Unknown, Gdpr, Other);

// Stands in for the ads service: loads and shows ads by the identifier of their unit, and tells what becomes of them.
class AdsService {
public:
    struct Event {
        AdSignal signal;
        std::string unit, format;
    };

    Task<AdRegion> Initialize();
    void Load(const std::string& unit);
    bool IsLoaded(const std::string& unit) const { return loaded.contains(unit); }
    void Show(const std::string& unit, const std::string& format);
    Observable<Event>& OnEvent() { return onEvent; }

    // How it behaves. `present` shows the ad and ends with what the player did: Reward, Hidden or DisplayFailed.
    Answering starting, loading{true, 0.5};
    AdRegion region = AdRegion::Other;
    std::function<Task<AdSignal>(std::string format)> present;
    void Say(AdSignal signal, const std::string& unit, const std::string& format = {});

private:
    Task<> LoadSoon(std::string unit);
    Task<> Present(std::string unit, std::string format);
    std::set<std::string> loaded;
    Subject<Event> onEvent;
};
