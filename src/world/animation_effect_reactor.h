#pragma once
#include "engine/scene/scene_object.h"
#include "ui/world_effects.h"

class AnimationsCallbackReceiver;

// Shows an effect where it stands when a clip calls out its text.
//   "events": [ { "at": 0.47, "call": "AnimationEvent", "with": "blow" } ]
//   "AnimationEffectReactor": { "context": "blow", "effectInfo": { "effect": "HammerChips" } }
class AnimationEffectReactor : public Behaviour {
public:
    Weak<AnimationsCallbackReceiver> receiver;  // none: the nearest above, such as that of who holds this
    std::string context;
    WorldEffectInfo effectInfo;
    FIELDS(receiver, context, effectInfo);

private:
    void OnEnable() override;
};
