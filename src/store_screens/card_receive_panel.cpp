#include "store_screens/card_receive_panel.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "engine/canvas/label.h"
#include "ui/audio.h"

void CardReceivePanel::OnShow(const ShardResult& shown) {
    result = shown;
    bool isNew = result.previous.level == 0;
    newLabel->SetActive(isNew);
    levelLabel->SetActive(!isNew);
    card->Show(CardShowContext{Game::Cards->GetCard(result.cardId), true});
    card->SetLevelData(result.previous);
    effectText->text = EffectAt(*card->Card(), result.current.level);
}

void CardReceivePanel::OnHide(TransitionMode) {
    EndTween();
    card->Hide();
}

// From what it was to the end of its level, through all levels between, into the last one.
void CardReceivePanel::PlayLevelProgress(std::function<void()> completed) {
    tween = Make<Sequence>(*this);
    for (int level = result.previous.level; level <= result.current.level; level++) {
        bool isFirst = level == result.previous.level, isLast = level == result.current.level;
        LevelData from = isFirst ? result.previous : LevelData::FromLevel(level);
        int to = isLast ? result.current.tier : from.threshold;
        tween->Call([this, from] { card->SetLevelData(from); });
        if (!isFirst) tween->Append(levelUpTween.GetBrandNewTween(*this));
        if (to == from.tier) continue;
        auto show = [this, from](float tier) { card->SetTier(tier, from.threshold); };
        tween->Append(TweenTo<float>(
            *this, [from] { return float(from.tier); }, show, float(to), levelProgressDuration));
    }
    tween->OnComplete(std::move(completed))->Play();
}

void CardReceivePanel::ForceCompleteLevelProgress() {
    EndTween();
    card->SetLevelData(result.current);
}

// In its last state: what it shows of a new level must not stay for the next card.
void CardReceivePanel::EndTween() {
    if (tween) std::exchange(tween, nullptr)->OnComplete({})->Complete();
}

void CardReceivePanel::PlayLevelUpSound() { Audio::Instance()->PlaySound(SoundType::CardLeveledUp); }
