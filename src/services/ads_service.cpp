/*
 * Plays the part of an ad network, with loading and showing as tasks that nobody waits for. Their
 * outcome reaches the callers as published events. A set holds the units with a loaded ad: loading
 * fills it, and showing uses the entry up.
 */
#include "services/ads_service.h"

#include "engine/flow/task.h"

Task<AdRegion> AdsService::Initialize() {
    AdRegion answer = region;
    // It keeps trying until the network is there.
    for (bool works = co_await starting.Answer(); !works; works = co_await starting.Answer()) co_await Delay(1);
    co_return answer;
}

void AdsService::Load(const std::string& unit) { LoadSoon(unit).Forget(); }

// Takes the text by value, because a caller's reference may be gone when the task resumes.
Task<> AdsService::LoadSoon(std::string unit) {
    bool works = co_await loading.Answer();
    if (works) loaded.insert(unit);
    Say(works ? AdSignal::Loaded : AdSignal::LoadFailed, unit);
}

void AdsService::Show(const std::string& unit, const std::string& format) { Present(unit, format).Forget(); }

Task<> AdsService::Present(std::string unit, std::string format) {
    loaded.erase(unit);
    AdSignal ending = AdSignal::DisplayFailed;
    if (present) ending = co_await present(format);
    if (ending == AdSignal::DisplayFailed) {
        Say(ending, unit, format);
        co_return;
    }
    // The reward goes out before the closing, so a rewarded unit has completed its show when it
    // hears Hidden.
    if (ending == AdSignal::Reward) Say(ending, unit, format);
    Say(AdSignal::RevenuePaid, unit, format);
    Say(AdSignal::Hidden, unit, format);
}

void AdsService::Say(AdSignal signal, const std::string& unit, const std::string& format) {
    onEvent.Publish({signal, unit, format});
}
