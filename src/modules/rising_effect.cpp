/*
 * Lets changes of stats float up over a target. The free functions pack what happened into a list
 * of changes and pass it to the effects manager; OnPlay takes the list out of the context, fills
 * the elements with it and restarts the tween sequence.
 */
#include "modules/rising_effect.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "modules/stat_widgets.h"
#include "modules/ui_helper.h"
#include "ui/effects_manager.h"

static void ShowRising(const EffectTarget& at, const RisingEffect::Changes& changes,
                       const char* effect = "RisingEffect") {
    if (EffectsManager::Instance()) EffectsManager::Instance()->ShowIfVisible(effect, at, changes);
}

void ShowMoneyEffect(const EffectTarget& at, float amount) { ShowRising(at, {{Stat::Income, amount}}, "MoneyEffect"); }

void ShowCraftFinishedEffect(const EffectTarget& at, Stat stat, int amount) { ShowRising(at, {{stat, float(amount)}}); }

void ShowNeedsAppliedEffect(const EffectTarget& at, const std::vector<NeedInfo>& needs) {
    RisingEffect::Changes changes;
    for (const NeedInfo& need : needs) changes.push_back({need.stat, need.delta});
    ShowRising(at, changes);
}

void RisingEffect::OnPlay(const UiContext& context) {
    Changes changes;
    context.Get(changes);
    for (size_t i = 0; i < elements.size(); i++) {
        // Changes beyond the last element are dropped, and spare elements are hidden: with three
        // elements and one change, two disappear.
        if (i < changes.size()) Show(*elements[i], changes[i]);
        else elements[i]->Hide();
    }
    if (!rising) {
        rising = Make<Sequence>(*this);
        // The end point is computed once, at the first play, from where the root rests then. Later
        // plays reuse the sequence, which is why OnStop rewinds it.
        vec3 up = tweenRoot->Local().position + vec3(0, flyUpDistance, 0);
        rising->Append(TweenPosition(*tweenRoot, up, flyTime)->SetEase(flyEase));
        rising->Join(TweenTo(*canvasGroup, &CanvasGroup::alpha, 0, flyTime)->SetEase(fadeEase));
        rising->OnComplete([this] { Stop(); });
    }
    rising->Restart();
}

void RisingEffect::Show(StatInfoGroup& element, const Change& change) {
    auto [stat, delta] = change;
    element.Show(
        stat, stat == Stat::Income ? UiHelper::AsMoneyInteger(delta, true).text : UiHelper::DeltaFormat(stat, delta));
    element.currentText->color = UiHelper::IsGoodDelta(stat, delta) ? goodColor : badColor;
}
