#pragma once
#include "core/state_machines/states.h"
#include "engine/content/asset_name.h"
#include "engine/scene/singleton.h"
#include "engine/world/shape.h"
#include "ui/world_effects.h"
#include "ui/world_space_effect.h"

class Rect;
class Sound;

// Shows what happens in the hospital: indicators over rooms and people, bursts over what is new.
//   indicator = EffectsManager::Instance()->Show("ConstructingIndicator", door, module);
//   indicator->Stop();
class EffectsManager : public SingletonBehaviour<EffectsManager> {
public:
    // By the name of its template, whose root is a `WorldSpaceEffect`.
    Shown<WorldSpaceEffect> Show(const std::string& effect, const EffectTarget& target, const UiContext& context = {});
    // For what is over at once: none when nobody would see it.
    Shown<WorldSpaceEffect> ShowIfVisible(const std::string& effect, const EffectTarget& target,
                                          const UiContext& context = {});

    void ShowArriveEffect(SceneObject& head) { arriveEffect.Show(head); }  // somebody is washed and registered,
    void ShowCuredEffect(SceneObject& head) { curedEffect.Show(head); }    // and well
    void ShowFacilityUpgrade(const SceneObject& tier);                     // over each of its bodies
    void ShowConstructionEffect(const SceneObject& module, bool isBuilt);  // over the whole room or building site
    void ReleaseEffects();                                                 // every `WorldSpaceEffect`
    void SetIndicatorsAlpha(float alpha);                                  // of all of them

    Weak<Rect> worldSpaceEffects;  // fills the window
    WorldEffectInfo arriveEffect, curedEffect, facilityUpgrade, constructionEffect;
    AssetName<Sound> upgradeSound, siteSound, builtSound;
    FIELDS(worldSpaceEffects, arriveEffect, curedEffect, facilityUpgrade, constructionEffect, upgradeSound, siteSound,
           builtSound);

private:
    void OnAwake() override;
};

class TurnOffEffects : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
