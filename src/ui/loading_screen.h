#pragma once
#include "core/localization/localizable_text.h"
#include "core/state_machines/states.h"
#include "engine/content/content.h"
#include "ui/ui_element.h"

class Canvas;
class CanvasGroup;
class Label;
class ProgressBar;
class Raycaster;
class Tween;

// Covers everything while the game starts, loads, or goes to another center: a bar, a tip, and how much of a download
// is here.

struct LoadingData {
    float progress = 0;  // 0..1: where the bar moves to
    bool reset = false;  // it begins anew
};

class LoadingTips : public Asset {
public:
    std::vector<LocalizableText> tips;
    FIELDS(tips);
    std::string GetRandomTip() const;
};

class LoadingProgressPanel : public Behaviour {
public:
    float speed = 0.6f;  // of the bar, in fills a second
    Weak<ProgressBar> picture;
    FIELDS(speed, picture);
    void SetLoadingData(const LoadingData& data);
    void Reset();

private:
    void OnUpdate(float seconds) override;
    float target = 0;
};

class LoadingPanel : public ElementOf<LoadingData> {
public:
    Ref<LoadingTips> tips;
    Weak<LoadingProgressPanel> progress;
    Weak<Label> text;
    MORE_FIELDS(UIElement, tips, progress, text);

private:
    void OnShow(const LoadingData& data) override;
    void OnHide(TransitionMode) override;
};

// What a running download tells of itself.
struct DownloadProgress {
    std::function<float()> part;  // 0..1
};
class DownloadProgressPanel : public ElementOf<DownloadProgress> {
public:
    Weak<SceneObject> downloadingLabel;
    Weak<Label> downloadProgressText;
    MORE_FIELDS(UIElement, downloadingLabel, downloadProgressText);

private:
    void OnShow(const DownloadProgress& download) override;
    void OnHide(TransitionMode) override { SetVisible(false); }
    void SetVisible(bool on);
    void SetPercentage(int percentage);
};

class LoadingScreen : public UiElementsRoot {
public:
    Weak<DownloadProgressPanel> downloadProgressPanel;
    MORE_FIELDS(UiElementsRoot, downloadProgressPanel);
    ::UiElementType UiElementType() const override { return ::UiElementType::Loading; }
    void SetDownloadMode(DownloadProgress download);

private:
    void ShowSelf(const UiContext&, TransitionMode) override {}
    void HideSelf(TransitionMode) override { downloadProgressPanel->Hide(); }
};

// Keeps the loading screen in the first scene, for the whole run. It is loaded when it is first needed.
class LoadingScreenInScene : public Behaviour {
public:
    Weak<::Canvas> canvas;
    Weak<Raycaster> graphicRaycaster;
    Weak<::CanvasGroup> canvasGroup;
    Address<Template> loadingScreenAsset;
    FIELDS(canvas, graphicRaycaster, canvasGroup, loadingScreenAsset);

    static const Weak<LoadingScreenInScene>& Instance() { return instance; }
    void Show(LoadingData data);
    void Hide();  // it fades, but the game can be touched at once
    void SetDownloadMode(DownloadProgress download);

private:
    void OnAwake() override { instance = this; }
    Task<> Load();
    static inline Weak<LoadingScreenInScene> instance;
    Weak<LoadingScreen> loadingScreen;
    Subscription untilWorldIsDrawn;
    Ref<Tween> fade;
    std::optional<LoadingData> loadingData;  // of the latest `Show`
    bool isLoadingStarted = false, isShowing = false;
};

class HideLoadingScreen : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
