#pragma once
#include "engine/content/content.h"
#include "engine/flow/subscription.h"

class UIElement;

ENUM(AutopilotActionResult, Fail, Success);

// One thing that the autopilot can do.
class ActionConfig : public Object {
public:
    int ticksInterval = 1;  // it acts only when it is asked for the n-th time
    FIELDS(ticksInterval);
    virtual void Init() {}  // a center is there
    AutopilotActionResult Perform();
    virtual void Stop() {}  // it goes

protected:
    virtual AutopilotActionResult Act() = 0;  // `Success`: the game has changed

private:
    int ticksCounter = 0;
};

// What an autopilot does, the most urgent first: an action that succeeds ends the tick.
class AutopilotConfig : public Asset {
public:
    float timeScale = 10;
    float tickTime = 2;  // seconds of the faster game
    std::vector<Ref<ActionConfig>> actions;
    FIELDS(timeScale, tickTime, actions);
};

// For developers and for balancing: plays by itself, and fast. `./play --autopilot Name`
class MorlowAutopilot : public Object {
public:
    explicit MorlowAutopilot(Ref<AutopilotConfig> config) : config(std::move(config)) {}
    void OnCenterLoad();
    void OnCenterUnload();

private:
    void PerformAction();
    void CloseSoon(const Ref<UIElement>& element);
    Ref<AutopilotConfig> config;
    Subscription actionSub, screenSub;
    Subscriptions closing;
};
