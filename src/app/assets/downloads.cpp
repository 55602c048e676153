/*
 * Runs one labelled download to a single result, reports its start and end to analytics, and
 * clears cached content when the program's version changes. While a download runs, a timer that
 * looks for a standstill and a coroutine that waits for the end both write to one promise, and Run
 * returns what that promise delivers. The content handle is shared by the run, the standstill
 * check and the progress reading, so it has to exist before the latter two are used.
 */
#include "app/assets/downloads.h"

#include <algorithm>

#include "app/app.h"
#include "core/util/texts.h"
#include "engine/base/error.h"
#include "engine/base/type_name.h"
#include "engine/flow/loop.h"
#include "engine/system/preferences.h"
#include "services/content_catalog.h"

static constexpr float pollInterval = 0.21f;

Ref<DownloadOperationWrapper> DownloadOperationWrapper::FromLabel(std::string label) {
    auto made = Make<DownloadOperationWrapper>();
    made->label = std::move(label);
    return made;
}

Ref<DownloadOperationWrapper> DownloadOperationWrapper::SetTimeout(float seconds) {
    timeout = seconds;
    return Ref(this);
}

Task<DownloadResult> DownloadOperationWrapper::Run(CancelToken cancel) {
    // The handle stays set after the end, so a finished or failed wrapper refuses a second run
    // too.
    if (handle) throw Error("The download of '{}' runs already. Make another for another try.", label);
    QelAnalytics::Log(DownloadEvent(label));
    // Stays at Exception unless the wait below delivers something else.
    DownloadResult result = DownloadResult::Exception;
    std::string error, errorMessage;
    try {
        handle = ContentCatalog::Service().Download(label);
        Promise<DownloadResult> end;
        Subscription stall;
        if (timeout > 0)
            stall = Every(pollInterval, [this, end]() mutable {
                if (StandsStill()) end.Set(DownloadResult::Timeout);
            });
        // Takes handle and promise as parameters, not captures: they are copied into the
        // coroutine, which may outlive this lambda.
        auto follow = [](Ref<ContentDownload> handle, Promise<DownloadResult> end) -> Task<> {
            bool works = co_await handle->End();
            end.Set(works ? DownloadResult::Succeeded : DownloadResult::Failed);
        };
        follow(handle, end).Forget();
        result = co_await end.Wait(cancel);
    } catch (const std::exception& thrown) {
        error = TypeName(typeid(thrown));
        errorMessage = thrown.what();
    }
    QelAnalytics::Log(DownloadEvent(label, result, error, errorMessage));
    co_return result;
}

bool DownloadOperationWrapper::StandsStill() {
    // Compares the previous byte count with the new one while storing it. Time is counted in
    // polls: with a timeout of 7, 33 idle polls make 6.93 and the 34th makes 7.14, which is over.
    if (std::exchange(downloadedBytes, handle->bytes) != handle->bytes) elapsedTime = 0;
    else elapsedTime += pollInterval;
    return elapsedTime > timeout;
}

DownloadProgress DownloadOperationWrapper::Progress() const {
    // A total of 0 gives 1 and no division; 30 of 120 bytes give 0.25. The copied handle keeps the
    // reading valid without the wrapper.
    return {
        [handle = handle] { return handle->bytes < handle->total ? float(handle->bytes) / float(handle->total) : 1; }};
}

void DownloadEvent::FillParameters(IEventParameters& parameters) const {
    parameters.Add("context", label);
    parameters.Add("status", result ? LowerCase(NameOf(*result)) : "started");
    parameters.Add("error", error);
    parameters.Add("error_message", errorMessage);
}

void ClearCacheAfterUpdateState::Enter(SequenceSSM& machine) {
    if (Preference<int>("CACHE_VERSION") != App::Version()) {
        // Clears before it stores the version: if clearing throws, the old number remains and the
        // next start tries again.
        ContentCatalog::Service().ClearCache();
        SetPreference("CACHE_VERSION", App::Version());
    }
    machine.StateCompleted(*this);
}
