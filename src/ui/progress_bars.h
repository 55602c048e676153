#pragma once
#include "core/util/progress.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect.h"
#include "engine/scene/scene_object.h"
#include "ui/interface_effects.h"

class Label;
class Tween;

// Shows how far something is, from 0 to 1.
class ProgressBar : public Behaviour {
public:
    virtual void SetValue(float value) = 0;
    float Progress() const { return progress; }  // the value last set
    void ReachTo(const Label& number);           // in its row, where both hang at the left; before a value is set

    // Follows it in every frame; reversed: what is left.
    void SetProgressSource(Weak<IProgress> source, bool reverse = false);
    virtual void RemoveProgress() { perFrame.End(); }

protected:
    float progress = 0;

private:
    Subscription perFrame;
};

// Its fill reaches from one end to the value.
class StretchProgressBar : public ProgressBar {
public:
    Weak<Rect> progressPicture;
    Axis axis{};
    FIELDS(progressPicture, axis);
    void SetValue(float value) override;
};

// The same with round ends, also while the fill is shorter than it is high.
class RoundedProgressBar : public ProgressBar {
public:
    Weak<Image> progressPicture;
    FIELDS(progressPicture);
    void SetValue(float value) override;

protected:
    void Fill(float value);
    float shown = 0;
};

// Its picture appears bit by bit.
class FillImageProgressBar : public ProgressBar {
public:
    Weak<Image> progressPicture;
    FIELDS(progressPicture);
    void SetValue(float value) override;
};

// Swings into each new value.
class FacilitiesProgressBar : public RoundedProgressBar {
public:
    void SetValue(float value) override;

private:
    Ref<Tween> swing;
};

// Grows where everybody can see it, a moment later; shrinks at once.
class AnimationProgressBar : public RoundedProgressBar {
public:
    UiEffectInfo effect;             // when it grows,
    float minRepeatInterval = 0.4f;  // but not more often; seconds
    MORE_FIELDS(RoundedProgressBar, effect, minRepeatInterval);
    void SetValue(float value) override;
    void RemoveProgress() override;

private:
    void ShowEffect();
    Ref<Tween> growth;
    double lastEffect = -INFINITY;
    bool skippedFirstSetValue = false;
};
