/*
 * Counts newly won pass points up on a panel that shows and hides through its alpha. Add holds a
 * gain in `unseen` until the UI manager reports that nothing is read; Count then turns it into one
 * timed sequence of points and levels. When the pass type changes, the waiting gain and the
 * running sequence are both dropped.
 */
#include "store_screens/battle_pass_progress_panel.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/tween/tween.h"
#include "ui/progress_bars.h"
#include "ui/ui_manager.h"

void BattlePassProgressPanel::OnShow(const UiContext&, TransitionMode) {
    canvasGroup->alpha = 0;
    shine->SetActive(false);
    const Utilities::SkinableBattlePassController& pass = *Game::GameInstanceController->BattlePass();
    untilPurge += pass.OnProgressChanged().Subscribe([this](const auto& gain) { Add(gain); });
    untilPurge += pass.CurrentEventType().Skip(1).Subscribe([this] { OnHide({}); });  // the next one begins at 0
}

void BattlePassProgressPanel::OnHide(TransitionMode) {
    if (sequence) std::exchange(sequence, nullptr)->Pause();
    canvasGroup->alpha = 0;
    untilSeen.End();
    unseen.reset();
}

void BattlePassProgressPanel::Add(const Utilities::SkinableBattlePassProgressMessage& gain) {
    // Gains that arrive while one waits are merged: the previous values stay those of the first,
    // the current ones come from the latest. 10 to 15 and then 15 to 30 is counted once, from 10
    // to 30.
    if (unseen) {
        unseen->currentPoints = gain.currentPoints;
        unseen->currentProgression = gain.currentProgression;
        return;
    }
    unseen = gain;
    untilSeen =
        UiManager::Instance()->OnNothingRead().Subscribe([this] { Count(*std::exchange(unseen, std::nullopt)); });
}

void BattlePassProgressPanel::Count(const Utilities::SkinableBattlePassProgressMessage& gain) {
    const auto& steps = Game::GameInstanceController->BattlePass()->Simple()->Progression();
    if (sequence) sequence->Pause();
    auto showing = [this, &steps](int value, int level) {
        // Steps hold total points, so the start of the level is subtracted: with steps at 100 and
        // 250, 130 points on level 1 show as 30/150.
        int start = level > 0 ? steps[level - 1]->points : 0;
        return [this, gained = value - start, wanted = steps[level]->points - start] { ShowPoints(gained, wanted); };
    };
    ShowLevel(gain.previousProgression);
    showing(gain.previousPoints, gain.previousProgression)();

    float perPoint = animationTime / float(std::max(gain.currentPoints - gain.previousPoints, 1));
    auto counting = Make<Sequence>(*this);
    counting->Wait(1);
    int value = gain.previousPoints;
    // `value` runs on across levels, and the threshold itself is counted so that the bar fills
    // first: from 90 to 110 with a step at 100, level 0 counts 90 to 100 and level 1 goes on at
    // 101.
    for (int level = gain.previousProgression; level <= gain.currentProgression; level++) {
        if (level > gain.previousProgression) Celebrate(*counting, level, std::max(perPoint, 0.1f));
        for (; value <= std::min(gain.currentPoints, steps[level]->points); value++) {
            counting->Call(showing(value, level));
            counting->Wait(perPoint);
        }
    }
    // Landing exactly on a step leaves nothing to count in the new level; this call then shows its
    // 0 points.
    counting->Call(showing(gain.currentPoints, gain.currentProgression));
    counting->Wait(0.5f);  // to be read
    counting->Insert(0, TweenTo(*canvasGroup, &CanvasGroup::alpha, 1, 0.1f));
    counting->Append(TweenTo(*canvasGroup, &CanvasGroup::alpha, 0, 0.2f));
    sequence = counting->Play();
}

void BattlePassProgressPanel::Celebrate(Sequence& counting, int level, float step) {
    SceneObject& number = progressionLevel->Owner();
    counting.Call([this, level] {
        ShowLevel(level);
        shine->SetActive(true);
    });
    counting.Append(TweenScale(number, vec3(1.4f), 2 * step));
    counting.Append(TweenScale(number, vec3(1), 0.5f * step));
    counting.Call([this] { shine->SetActive(false); });
}

void BattlePassProgressPanel::ShowLevel(int level) {
    // A sequence paused midway can leave the number enlarged and the shine on, so both are reset
    // here.
    progressionLevel->Owner().SetScale(vec3(1));
    progressionLevel->text = std::to_string(level + 1);
    shine->SetActive(false);
}

void BattlePassProgressPanel::ShowPoints(int gained, int wanted) {
    points->text = fmt::format("{}/{}", gained, wanted);
    progressBar->SetValue(float(gained) / float(std::max(wanted, 1)));
}
