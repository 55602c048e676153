/*
 * Shows and hides the cover over the game while it loads, with its bar, tip and download
 * percentage. `LoadingScreenInScene` turns its own canvas on at once and loads the actual screen
 * on the first `Show`; until that is here, later calls only replace the data it will begin with.
 * Hiding waits some frames, fades the canvas group and only then disables the canvas, and a `Show`
 * in between calls this off.
 */
#include "ui/loading_screen.h"

#include <cmath>

#include "core/util/collections.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/tween/tween.h"
#include "ui/progress_bars.h"

std::string LoadingTips::GetRandomTip() const { return RandomElement(tips).Localize(); }

void LoadingProgressPanel::SetLoadingData(const LoadingData& data) {
    target = data.progress;
    if (data.reset) picture->SetValue(0);
}
void LoadingProgressPanel::OnUpdate(float seconds) {
    // The bar climbs by at most `speed` a second, so 0.1 seconds at 0.6 add 0.06. A target below
    // the present value is taken at once, without a glide.
    float now = picture->Progress(), next = std::min(target, now + seconds * speed);
    if (next != now) picture->SetValue(next);
}
void LoadingProgressPanel::Reset() {
    target = 0;
    picture->SetValue(0);
}

void LoadingPanel::OnShow(const LoadingData& data) {
    progress->SetLoadingData(data);
    // `OnShow` also runs for mere progress, so a tip that is already there stays.
    if (tips && text->text.empty()) text->text = tips->GetRandomTip();
}

void LoadingPanel::OnHide(TransitionMode) {
    progress->Reset();
    text->text.clear();  // the next time has a tip of its own
}

void DownloadProgressPanel::OnShow(const DownloadProgress& download) {
    SetVisible(true);
    SetPercentage(0);
    // The download offers only a function to ask, so it is polled. The tick that reads 1 writes
    // 100% first and then ends the polling.
    untilPurge += Every(0.1, [this, download] {
        float part = download.part();
        SetPercentage(int(std::nearbyint(part * 100)));  // ties to even
        if (part >= 1) untilPurge.Clear();
    });
}
void DownloadProgressPanel::SetVisible(bool on) {
    downloadingLabel->SetActive(on);
    downloadProgressText->Owner().SetActive(on);
}
void DownloadProgressPanel::SetPercentage(int percentage) {
    downloadProgressText->text = fmt::format("{}%", percentage);
}

void LoadingScreen::SetDownloadMode(DownloadProgress download) {
    if (IsShowing()) downloadProgressPanel->Show(download);
}

void LoadingScreenInScene::Show(LoadingData data) {
    isShowing = true;
    canvas->SetEnabled(true);
    graphicRaycaster->SetEnabled(true);
    // Both the wait before the fade and the fade itself have to stop, or the end of an earlier
    // `Hide` would disable the canvas under this new `Show`.
    untilWorldIsDrawn.End();
    if (fade) fade->Pause();
    canvasGroup->alpha = 1;
    if (loadingScreen) {
        Interface::SetCover(canvas);
        return loadingScreen->Show(data);
    }
    loadingData = data;
    if (!isLoadingStarted) Load().Forget();
}

Task<> LoadingScreenInScene::Load() {
    // Set before the first wait, so that another `Show` during the load does not start a second
    // one.
    isLoadingStarted = true;
    try {
        Ref<Loading> source = Content::Load(loadingScreenAsset);
        co_await source->Wait();
        loadingScreen = Instantiate(source->Result<Template>()->Root(), {.parent = &Owner()})->Get<LoadingScreen>();
        // `Hide` may have been called during the load, so the present state decides whether the
        // new screen covers the game or is hidden straight away.
        Interface::SetCover(isShowing ? canvas : nullptr);
        if (isShowing) loadingScreen->Show(*loadingData);
        else loadingScreen->Hide();
    } catch (const Error&) {
        isLoadingStarted = false;  // the next `Show` tries again
        throw;
    }
}

void LoadingScreenInScene::Hide() {
    // A second `Hide` ends here and does not start the fade over.
    if (!std::exchange(isShowing, false)) return;
    graphicRaycaster->SetEnabled(false);
    Interface::SetCover({});
    constexpr int frames = 2;  // the first picture of the world takes long, and shall not take the fade's time
    untilWorldIsDrawn = AfterFrames(frames, [this] {
        fade = TweenTo(*canvasGroup, &CanvasGroup::alpha, 0, 0.25f)
                   ->SetEase(Ease::InQuad)
                   ->OnComplete([this] {
                       canvas->SetEnabled(false);
                       // The fade can end before the screen has loaded; `Load` then hides it
                       // itself.
                       if (loadingScreen) loadingScreen->Hide();
                   })
                   ->Play();
    });
}

void LoadingScreenInScene::SetDownloadMode(DownloadProgress download) {
    if (loadingScreen) loadingScreen->SetDownloadMode(std::move(download));
}

void HideLoadingScreen::Enter(SequenceSSM& machine) {
    if (LoadingScreenInScene::Instance()) LoadingScreenInScene::Instance()->Hide();
    // The state completes at once and does not wait for the fade.
    machine.StateCompleted(*this);
}
