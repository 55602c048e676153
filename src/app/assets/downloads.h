#pragma once
#include "core/state_machines/states.h"
#include "engine/flow/task.h"
#include "services/analytics.h"
#include "ui/loading_screen.h"

class ContentDownload;

ENUM(DownloadResult, Succeeded, Failed, Timeout, Exception);

// Brings all content of one label and watches for a standstill:
//   auto download = DownloadOperationWrapper::FromLabel("c2")->SetTimeout(7);
//   DownloadResult result = co_await download->Run();
class DownloadOperationWrapper : public Object {
public:
    static Ref<DownloadOperationWrapper> FromLabel(std::string label);
    Ref<DownloadOperationWrapper> SetTimeout(float seconds);  // of standing still; without one it waits for ever
    Task<DownloadResult> Run(CancelToken cancel = {});        // once
    DownloadProgress Progress() const;                        // for the loading screen, once it runs

private:
    bool StandsStill();
    std::string label;
    float timeout = -1, elapsedTime = 0;
    int64_t downloadedBytes = 0;
    Ref<ContentDownload> handle;
};

struct DownloadEvent final : IAnalyticsEvent {
    std::string label;
    std::optional<DownloadResult> result;  // none when it begins
    std::string error, errorMessage;

    explicit DownloadEvent(std::string label, std::optional<DownloadResult> result = {}, std::string error = {},
                           std::string errorMessage = {})
        : label(std::move(label)), result(result), error(std::move(error)), errorMessage(std::move(errorMessage)) {}
    std::string ID() const override { return "downloading_cdn"; }
    void FillParameters(IEventParameters& parameters) const override;
};

// A new release reads none of the content that the old one has downloaded.
class ClearCacheAfterUpdateState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
