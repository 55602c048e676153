#pragma once
#include "ui/world_space_effect.h"

class IAgent;
class InteractionInfo;
class ProgressBar;

// Over somebody at work: fills while he is at it. Shown with the seconds that takes.
class ProgressEffect : public WorldSpaceEffect {
public:
    Weak<ProgressBar> progress;
    MORE_FIELDS(WorldSpaceEffect, progress);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { refresh.End(); }
    Subscription refresh;
};

// For the visit that begins at the spot, if it is worth showing and anybody sees it. It stops with the visit.
void ShowProgress(IAgent& agent, InteractionInfo& spot);
