#pragma once
#include "engine/tween/tween.h"
#include "modules/facility_tier.h"
#include "ui/world_space_effect.h"

class IAgent;
class Image;
class InteractionInfo;
class Label;
class PatientController;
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

// A need of a patient, as a plate that fills from below.
class NeedProgressGroup : public Behaviour {
public:
    Weak<Image> needPic, fillPicture;
    Weak<SceneObject> level;  // its upper anchor is how well the need is met
    Weak<Label> value;        // the same in percent, where there is room for it
    FIELDS(needPic, fillPicture, level, value);
    void Show(const NeedInfo& need);
    void ShowLevel(float rate);  // 0 to 1
    void Hide() { Owner().SetActive(false); }
};

// Over a patient who does himself good: his needs fill meanwhile.
class NeedsProgressEffect : public WorldSpaceEffect {
public:
    struct Visit {  // it is shown with one
        std::vector<NeedInfo> needs;
        float seconds = 0;
    };
    std::vector<Weak<NeedProgressGroup>> elements;
    Weak<SceneObject> tweenRoot;  // as small as it begins
    float tweenTime = 0.2f;       // seconds in which it grows, and shrinks at the end
    MORE_FIELDS(WorldSpaceEffect, elements, tweenRoot, tweenTime);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override;
    void ShowNeeds(const Visit& visit, float share);
    Subscription refresh;
    Ref<Tween> growing;
};

// For the visit that begins at the spot, if it is worth showing and anybody sees it. It stops with the visit.
void ShowProgress(IAgent& agent, InteractionInfo& spot);
void ShowNeedsProgress(PatientController& patient, InteractionInfo& spot, const FacilityTier& tier);

// And when it is done: it did him good, and one sees that.
void ApplyNeedsEffect(PatientController& patient, const FacilityTier& tier);
