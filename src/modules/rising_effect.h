#pragma once
#include "engine/tween/tween.h"
#include "modules/facility_tier.h"
#include "ui/world_space_effect.h"

class CanvasGroup;
class StatInfoGroup;

// What somebody has just earned, made or gained rises over him and fades. Nothing is shown where nobody looks.
void ShowMoneyEffect(const EffectTarget& at, float amount);
void ShowCraftFinishedEffect(const EffectTarget& at, Stat stat, int amount);
void ShowNeedsAppliedEffect(const EffectTarget& at, const std::vector<NeedInfo>& needs);

class RisingEffect : public WorldSpaceEffect {
public:
    struct Change {
        Stat stat{};
        float delta = 0;
    };
    using Changes = std::vector<Change>;  // it is shown with them

    std::vector<Weak<StatInfoGroup>> elements;
    Weak<SceneObject> tweenRoot;
    Weak<CanvasGroup> canvasGroup;
    Color goodColor = White, badColor = White;
    float flyUpDistance = 70, flyTime = 1;  // units, seconds
    Ease flyEase = Ease::OutCubic, fadeEase = Ease::InBack;
    MORE_FIELDS(WorldSpaceEffect, elements, tweenRoot, canvasGroup, goodColor, badColor, flyUpDistance, flyTime,
                flyEase, fadeEase);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override { rising->Rewind(); }  // ready for the next one
    void Show(StatInfoGroup& element, const Change& change);
    Ref<Sequence> rising;
};
