/*
 * Shows one quest with its reward and progress, and lets the player claim the reward when the
 * quest is done. The panel holds the quest from OnShow until it hides and follows its count and
 * its state by subscription. The click handler is made once in OnStart and outlives each showing,
 * so it must check that there is a quest.
 */
#include "screens/quest_panel.h"

#include "app/game.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "ui/progress_bars.h"
#include "ui/rich_text.h"
#include "ui/tap_guard.h"

using Quests::QuestState;

void CurrencyGroup::Show(Currency currency, int amount) {
    if (currency != Currency::Cash && currency != Currency::Gems)
        throw Error("'{}' can't show the currency {}: it knows cash and gems.", Owner().Name(), int(currency));
    picture->sprite = currency == Currency::Cash ? cash : gems;
    text->text = Grouped(amount);
}
void CurrencyGroup::Show(const Quest& quest) {
    if (quest.IsCashReward()) Show(Currency::Cash, quest.EffectiveCashReward());
    else Show(Currency::Gems, quest.GemsReward());
}

void QuestClaim::Claim(Quest& quest, EInterstitialSource from) const {
    // A tap that comes after the state has moved on pays nothing.
    if (quest.State().Value() != QuestState::AwaitingForClaim) return;
    (quest.IsCashReward() ? cashEffect : gemsEffect).Show();
    quest.Claim();
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{from});
}

void QuestPanel::OnStart() {
    untilDestroyed += claim.button->OnClick().Subscribe([this] {
        // The local reference keeps the quest alive through Claim, even if the panel hides
        // meanwhile and drops its own.
        if (Ref<::Quest> claimed = quest) claim.Claim(*claimed, EInterstitialSource::QuestInContractScreen);
    });
}

void QuestPanel::OnShow(const Ref<::Quest>& shown) {
    quest = shown;
    descriptionText->text = quest->Description();
    reward->Show(*quest);
    untilPurge += quest->Current().Subscribe([this](int current) {
        // The count stops at the cap: 12 of 10 reads 10/10.
        progressText->text = fmt::format("{}/{}{}</color>", Grouped(std::min(current, quest->Cap())),
                                         TextFormat::ColorTag(progressColorText), Grouped(quest->Cap()));
        progressBar->ReachTo(*progressText);
        progressBar->SetValue(std::min(quest->Progress(), 1.f));
        fullBar->SetActive(quest->Progress() >= 1);
    });
    untilPurge += quest->State().Subscribe([this](QuestState state) { ShowState(state); });
}

void QuestPanel::ShowState(QuestState state) {
    claim.button->Owner().SetActive(state == QuestState::AwaitingForClaim);
    objectivesButton->SetActive(state == QuestState::Active);
    // The wait belongs to this showing, so it can't hide a later one.
    if (state == QuestState::RewardTaken) untilPurge += OnceFingerRests([this] { Hide(TransitionMode::Inner3); });
}
