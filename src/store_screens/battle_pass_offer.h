#pragma once
#include "core/library/item_amounts.h"
#include "core/localization/localizable_text.h"
#include "ui/ui_element.h"

class GridBuilder;
class Label;
class PurchaseButton;
class TimerText;

// The second track of the pass of the month: what it gives at once, what it opens for later, and its price.
class BattlePassOfferScreen : public GenericUIScreen {
public:
    Weak<PurchaseButton> purchaseButton;
    Weak<TimerText> timer;
    Weak<SceneObject> currentRewardsBlock, futureRewardsBlock;  // the cards around the two lists
    Weak<GridBuilder> currentRewards, futureRewards;            // of `ItemDataPanel`s
    Weak<Label> reachedText, rewardCountText;
    LocalizableText reachedLocal, rewardCountLocal;
    Color countColor = White;
    std::vector<Utilities::Blueprint> rarityBlueprints;  // what stands for cards: common, rare, epic, legendary
    MORE_FIELDS(GenericUIScreen, purchaseButton, timer, currentRewardsBlock, futureRewardsBlock, currentRewards,
                futureRewards, reachedText, rewardCountText, reachedLocal, rewardCountLocal, countColor,
                rarityBlueprints);

    ::UiElementType UiElementType() const override { return ::UiElementType::BattlePassOfferScreen; }

    using Rewards = std::vector<Utilities::ItemInstanceData>;
    // Equal ones as one, cards by their rarity; the most precious first.
    static Rewards Merged(const Rewards& rewards, const std::vector<Utilities::Blueprint>& rarityBlueprints);

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void ShowRewards();
};
