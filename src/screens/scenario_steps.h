#pragma once
#include "core/state_machines/states.h"
#include "screens/tutorial_screen.h"
#include "ui/ui_manager.h"

// What lessons are made of: messages, screens and waits. Input and camera have theirs in `src/world`.

// Says something. The click that ends it counts when the message can have been seen.
class ShowMessage : public InstantState {
public:
    static constexpr float minShowTime = 0.3f;  // seconds
    bool completeWithAnyClick = true;
    bool hideAfterClick = false;
    TutorialInfo info;
    FIELDS(completeWithAnyClick, hideAfterClick, info);
    void Enter(SequenceSSM& machine) override;
};

class ShowUiStep : public InstantState {
public:
    UiElementType uiElementType = UiElementType::Unknown;
    bool addContext = false;
    int context = 0;
    FIELDS(uiElementType, addContext, context);
    void Enter(SequenceSSM& machine) override;
};
class ShowUiElementInfoStep : public InstantState {
public:
    UiElementInfo uiElementInfo;
    bool addContext = false;
    int context = 0;
    FIELDS(uiElementInfo, addContext, context);
    void Enter(SequenceSSM& machine) override;
};
class HideUiStep : public InstantState {
public:
    UiElementType uiElementType = UiElementType::Unknown;
    FIELDS(uiElementType);
    void Enter(SequenceSSM& machine) override;
};

// Ends the lesson for who has bought the game free of ads.
class CheckOnNoAdsStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

class DebugMessageStep : public InstantState {
public:
    std::string message;
    FIELDS(message);
    void Enter(SequenceSSM& machine) override;
};

// ---- waits

class WaitForFramesStep : public InterruptibleState {
public:
    int frames = 1;
    FIELDS(frames);

private:
    void PerformState() override;
};
class WaitInRealTimeScenarioStep : public InterruptibleState {
public:
    float realSeconds = 5;
    FIELDS(realSeconds);

private:
    void PerformState() override;
};
// Until nobody reads a screen. A room may be open.
class WaitForNoScreensOpened : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};
// Until the player sees the hospital and nothing else: he may be furnishing a room.
class WaitForGameView : public InterruptibleState {
public:
    FIELDS();
    static bool IsSeen();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};
// Until an ad between two jobs has ended, or there are none any more.
class WaitForAdsWatchedStep : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};
