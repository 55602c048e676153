/*
 * Plays a cross face over a head through the effects manager, jolts it and stops it after its
 * duration.
 */
#include "ui/angry_smile.h"

#include "engine/flow/loop.h"
#include "ui/effects_manager.h"

void AngrySmileEffect::ShowOver(SceneObject& head) {
    if (EffectsManager::Instance()) EffectsManager::Instance()->ShowIfVisible("AngrySmile", head);
}

void AngrySmileEffect::OnPlay(const UiContext&) {
    end = After(duration, [this] { Stop(); });
    // Built on the first play and restarted later, so the rest position is read once and a replay
    // in mid-jolt cannot shift it.
    if (!jolt)
        jolt = TweenTo<float>(
                   *tweenRoot, [] { return 0; },
                   [root = tweenRoot, rest = tweenRoot->Local().position](float time) {
                       constexpr vec3 width(9, 4, 0);  // units
                       root->SetPosition(rest + width * Punch(time, 10, 1));
                   },
                   1, 1)
                   ->SetEase(Ease::Linear);
    jolt->Restart();
}
