/*
 * Checks that chips come from the hammer's animation and from nothing else that happens to the
 * body: an event of another name makes no effect, while the played blow makes exactly one within
 * 0.6 seconds.
 */
#include "world/animation_effect_reactor.h"

#include "engine/base/name_hash.h"
#include "ui/effects_manager.h"
#include "ui/ui_test.h"
#include "world/animation_commands.h"

TEST_F(UiTest, ChipsFlyWhereAHammerHits) {
    Weak<SceneObject> builder = Instantiate(Content::Get<Template>("Body")->Root());
    Weak<SceneObject> hammer = Instantiate(Content::Get<Template>("HeldHammer")->Root(), {&*builder});
    // No camera is placed here, so the effect must not depend on being seen.
    for (Weak<AnimationEffectReactor> head : hammer->Below<AnimationEffectReactor>(true))
        head->effectInfo.showOnlyIfVisible = false;
    auto chips = [] { return EffectsManager::Instance()->Owner().Below<WorldVisualEffect>(false).size(); };
    builder->Get<AnimationsCallbackReceiver>()->AnimationEvent("football_hit");
    EXPECT_EQ(chips(), 0);
    builder->Get<Animator>()->Play(NameHash("Hammer"));
    RunSeconds(0.6, 0.05);
    EXPECT_EQ(chips(), 1);
}
