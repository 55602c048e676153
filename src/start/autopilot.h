#pragma once
#include "app/cycle/stand_in_player.h"
#include "engine/content/content.h"
#include "engine/flow/subscription.h"

class ModuleController;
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
    float tickTime = 2;   // seconds of the faster game
    float visitTime = 0;  // seconds of the viewer: he looks into a room, then over the land; 0: nobody watches
    std::vector<Ref<ActionConfig>> actions;
    FIELDS(timeScale, tickTime, visitTime, actions);
};

// For developers and for balancing: plays by itself, and fast. `./play --autopilot Name`
class MorlowAutopilot : public IStandInPlayer {
public:
    explicit MorlowAutopilot(Ref<AutopilotConfig> config) : config(std::move(config)) {}
    void OnCenterLoad() override;
    void OnCenterUnload() override;

private:
    void PerformAction();
    void Watch();
    void VisitNews();
    Ref<AutopilotConfig> config;
    Subscription actionSub, answering;
    Subscriptions watching;

    struct News {
        Weak<ModuleController> room;
        int equipment = -1;  // none: the room itself is new
    };
    std::vector<News> news;  // not seen yet
    Weak<UIElement> visited;
};
