/*
 * Shows the offer of the premium track: its price, its timer, the rewards it would give at once
 * and those still to be reached. ShowSelf closes the screen if there is nothing to sell, otherwise
 * subscribes to the changes that end the offer and fills both lists. ShowRewards splits the track
 * by points and sends the reached part through Unpack and Merged before it is laid out; HideSelf
 * clears both grids.
 */
#include "store_screens/battle_pass_offer.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/canvas/label.h"
#include "progression/monthly_pass.h"
#include "screens/item_panels.h"
#include "store_screens/purchase_button.h"
#include "ui/rich_text.h"
#include "ui/timer_text.h"

using Utilities::AmountMode;
using Utilities::ItemInstanceData;

void BattlePassOfferScreen::ShowSelf(const UiContext&, TransitionMode) {
    Utilities::SkinableBattlePassController& pass = *Game::GameInstanceController->BattlePass();
    if (!pass.IsActive() || pass.HasPremium().Value()) return Hide();
    // The first value is skipped because it is the one just tested; only a later change closes the
    // screen.
    untilPurge += pass.HasPremium().Skip(1).Subscribe([this] { Hide(); });  // bought, here or elsewhere
    untilPurge += pass.CurrentEventType().Skip(1).Subscribe([this] { Hide(); });
    purchaseButton->Show(std::string(MorlowSkinableBattlePassController::PremiumProduct));
    timer->Show(pass.Timer());
    ShowRewards();
}

void BattlePassOfferScreen::HideSelf(TransitionMode) {
    purchaseButton->Hide();
    timer->Hide();
    for (const Weak<GridBuilder>& grid : {currentRewards, futureRewards}) grid->Build(0);
}

// A parcel by what it holds.
static void Unpack(const ItemInstanceData& reward, BattlePassOfferScreen::Rewards& into) {
    // Opens one layer: a parcel inside a parcel is listed as it is.
    if (auto parcel = As<IContainerItem>(reward.item))
        into.insert(into.end(), parcel->Rewards().begin(), parcel->Rewards().end());
    else into.push_back(reward);
}

void BattlePassOfferScreen::ShowRewards() {
    const Utilities::SkinableBattlePassController& pass = *Game::GameInstanceController->BattlePass();
    const auto& track = pass.Vip()->Progression();
    Rewards current;
    std::vector<const Utilities::BattlePassRewardEntry*> future;
    // Entries beyond the present points go to the later list, reached ones to the current list
    // unless already claimed.
    for (const auto& entry : track)
        if (entry->points > pass.Points().Value()) future.push_back(entry.Get());
        else if (!pass.Vip()->IsClaimed(*entry)) Unpack(entry->reward, current);

    currentRewardsBlock->SetActive(!current.empty());
    // Counts every step reached, claimed or not: with 22 of 30 still ahead it says 8.
    reachedText->text = reachedLocal.Localize({{"[amount]", std::to_string(track.size() - future.size())}});
    current = Merged(current, rarityBlueprints);
    const auto& currentPanels = currentRewards->Build(int(current.size()));
    for (size_t i = 0; i < current.size(); i++) currentPanels[i]->Show(current[i]);
    currentRewards->AdjustContentHeight();

    futureRewardsBlock->SetActive(!future.empty());
    std::string count = fmt::format("{}{}</color>", TextFormat::ColorTag(countColor), future.size());
    rewardCountText->text = rewardCountLocal.Localize({{"[amount]", count}});
    const auto& futurePanels = futureRewards->Build(int(future.size()));
    for (size_t i = 0; i < future.size(); i++) futurePanels[i]->Show(future[i]->reward);
    futureRewards->AdjustContentHeight();
}

// Amounts that are drawn stay a range: what will be given is drawn later.
static void Add(Utilities::AmountData& sum, const Utilities::AmountData& more) {
    // A fixed amount is treated as a range whose ends are equal. Fixed 5 and a range of 2 to 4
    // make 7 to 9; fixed 5 and fixed 3 stay fixed at 8.
    auto least = [](const auto& amount) { return amount.mode == AmountMode::Fixed ? amount.value : amount.minValue; };
    auto most = [](const auto& amount) { return amount.mode == AmountMode::Fixed ? amount.value : amount.maxValue; };
    int from = least(sum) + least(more), to = most(sum) + most(more);
    sum = {from == to ? AmountMode::Fixed : AmountMode::Range, from, from, to};
}

BattlePassOfferScreen::Rewards BattlePassOfferScreen::Merged(
    const Rewards& rewards, const std::vector<Utilities::Blueprint>& rarityBlueprints) {
    Rewards merged;
    for (const ItemInstanceData& reward : rewards) {
        auto card = As<ICardItem>(reward.item);
        size_t rarity = card ? size_t(card->Rarity()) : 0;  // `None`: shown as itself
        bool hasPicture = rarity > 0 && rarity <= rarityBlueprints.size();
        // Rarities count from 1 and the pictures from 0, so rarity 3 takes the picture at index 2.
        // A rarity beyond the list keeps its own blueprint.
        const Utilities::Blueprint& shown = hasPicture ? rarityBlueprints[rarity - 1] : reward.blueprint;
        auto same = std::ranges::find(merged, shown, &ItemInstanceData::blueprint);
        if (same != merged.end()) Add(same->amount, reward.amount);
        else merged.emplace_back(shown, reward.amount);
    }
    // Stable, so that rewards of equal priority stay in the order in which the track first gives
    // them.
    std::ranges::stable_sort(merged, std::greater(), [](const auto& reward) { return reward.item->Priority(); });
    return merged;
}
