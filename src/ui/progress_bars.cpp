/*
 * Bars that turn a value into the extent of a picture, either at once or through a tween. A
 * source, if set, is read in every update and goes through the same SetValue as a value set by
 * hand, so the animated bars must bear the same value many times over. `progress` is the value
 * asked for, while `shown` in the rounded bars is what the picture has reached, and new tweens
 * start from there.
 */
#include "ui/progress_bars.h"

#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "engine/tween/tween.h"

namespace {
float Clamped(float value) { return value > 0 ? std::min(value, 1.f) : 0; }  // "not a number" is nothing
}  // namespace

void ProgressBar::SetProgressSource(Weak<IProgress> source, bool reverse) {
    auto show = [this, source, reverse] {
        // Once the source is gone, the bar stays at its last value.
        if (source) SetValue(reverse ? 1 - source->Progress() : source->Progress());
    };
    show();
    perFrame = Loop::On(Phase::Update).Subscribe(show);
}

void ProgressBar::ReachTo(const Label& number) {
    constexpr float gap = 24;
    const Rect& place = *Rect::Of(number.Owner());
    Rect& own = *Rect::Of(Owner());
    float width = std::min(number.PreferredWidth(), place.Size().x);
    // A number at 500 that needs 60 units, beside a bar at 20, leaves the bar 500 - 60 - 24 - 20 =
    // 396.
    own.SetSize(Axis::X, place.position.x - width - gap - own.position.x);
}

void StretchProgressBar::SetValue(float value) {
    progress = value;
    progressPicture->anchorMax[int(axis)] = Clamped(value);
}

void RoundedProgressBar::SetValue(float value) {
    progress = value;
    Fill(value);
}

void RoundedProgressBar::Fill(float value) {
    shown = Clamped(value);
    Rect& rect = *Rect::Of(progressPicture->Owner());
    vec2 whole = rect.Parent()->Size();
    // In a parent of 200 by 20 this is 0.1. A value of 0.05 then keeps the picture 0.1 wide and
    // fills half of it; from 0.1 on the picture itself grows and is filled whole.
    float roundEnds = whole.x > 0 ? std::min(whole.y / whole.x, 1.f) : 1;  // the shortest fill with both
    rect.anchorMax.x = std::max(shown, roundEnds);
    progressPicture->type = ImageType::FilledRight;
    progressPicture->fillAmount = shown / rect.anchorMax.x;
}

void FillImageProgressBar::SetValue(float value) { progressPicture->fillAmount = progress = Clamped(value); }

void FacilitiesProgressBar::SetValue(float value) {
    // A source repeats its value every frame, and without this the swing would start anew each
    // time. The test of `swing` lets a first value of 0 through.
    if (swing && value == progress) return;
    progress = value;
    if (swing) swing->Pause();
    auto fill = [this](float to) { Fill(to); };
    // OutBack runs past the target before it settles; Fill clamps what goes beyond 1.
    swing = TweenTo<float>(
                *this, [this] { return shown; }, fill, value, 0.1f)
                ->SetEase(Ease::OutBack)
                ->Play();
}

void AnimationProgressBar::SetValue(float value) {
    // The exchange stands first so that it runs on every call. The first value after creation or
    // RemoveProgress therefore appears at once, without growing.
    bool grows = std::exchange(skippedFirstSetValue, true) && value > progress + 1e-5f && value <= 1;
    if (value == progress && growth) return;  // on its way
    // Otherwise the old sequence would go on writing its own fill over the new value.
    if (growth) std::exchange(growth, nullptr)->Pause();
    if (!grows) return RoundedProgressBar::SetValue(value);
    progress = value;
    auto fill = [this](float to) { Fill(to); };
    Ref<Sequence> sequence = Make<Sequence>(*this);
    sequence->Wait(1);
    sequence->Call([this] { ShowEffect(); });
    sequence->Append(TweenTo<float>(
                         *this, [this] { return shown; }, fill, value, 0.3f)
                         ->SetEase(Ease::OutBack));
    growth = sequence;
    growth->Play();
}

void AnimationProgressBar::ShowEffect() {
    // `lastEffect` starts at minus infinity, so the first effect always passes.
    if (Loop::RealTime() - lastEffect <= minRepeatInterval) return;
    lastEffect = Loop::RealTime();
    effect.Show();
}

void AnimationProgressBar::RemoveProgress() {
    ProgressBar::RemoveProgress();
    if (growth) std::exchange(growth, nullptr)->Pause();
    skippedFirstSetValue = false;
}
