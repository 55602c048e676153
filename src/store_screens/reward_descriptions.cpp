/*
 * Turns a reward into what the player reads about it. GetInfo picks the info for an item, LinesOf
 * pairs it with a copy of the entry and sorts by priority, and Place makes an object from a
 * template, which then reads the entry for itself. What was placed is remembered, so the next Show
 * of the column layout can clear it first. The other two layouts skip all this and fill places
 * that already exist.
 */
#include "store_screens/reward_descriptions.h"

#include <ranges>

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "store_screens/collector_ui_config.h"

using namespace Balancy;

// The result points into the reward's own list, so it is good only as long as that reward lives
// and its items stay put. Null when nothing of that kind is there.
template <class Kind>
static const ItemWithAmount* First(const Reward& reward) {
    auto found = std::ranges::find_if(reward.Items, [](const ItemWithAmount& one) { return bool(As<Kind>(one.Item)); });
    return found == reward.Items.end() ? nullptr : &*found;
}

static bool IsManager(const ItemWithAmount& entry) {
    return As<IdleManagerItem>(entry.Item) || As<FinancialManagerItem>(entry.Item);
}

// Whatever matches none of the casts, not just the item for ads, gets the line of noAds. A new
// kind of item needs its own test here.
const OfferDescriptionInfo& OfferDescriptionSettings::GetInfo(const Item& item) const {
    if (dynamic_cast<const CardItem*>(&item)) return card;
    if (dynamic_cast<const ChestItem*>(&item)) return chest;
    if (dynamic_cast<const FinancialManagerItem*>(&item)) return financialManager;
    if (dynamic_cast<const IdleManagerItem*>(&item)) return idleManager;
    return dynamic_cast<const GemsItem*>(&item) ? gems : noAds;
}

// ---- lines

void AllManagersOfferItemDescription::Show(const ItemWithAmount&, const OfferDescriptionSettings&) {
    idleEffectText->text = IdleManagersController::DisplayedCapEffect();
    financialEffectText->text = MasterOfCoins::DisplayedCapEffect();
}

void ManagerOfferItemDescription::Show(const ItemWithAmount& entry, const OfferDescriptionSettings& settings) {
    auto idle = As<IdleManagerItem>(entry.Item);
    // A null idle means the item has to be a financial manager, as the cast below isn't checked. A
    // manager without a look in the settings makes at() throw.
    const ManagerLook& look = idle ? settings.idles.at(idle->IdleManagerId)
                                   : settings.financials.at(As<FinancialManagerItem>(entry.Item)->FinancialManagerId);
    title->text = look.title.Localize();
    icon.LoadImmediate(look.icon);
    if (entry.Item->IsAlreadyPurchased()) effect->text = LocalizableText("{store.owned}").Localize();
    else
        effect->text =
            idle ? IdleManagersController::DisplayedManagerEffect(idle->IdleManagerId)
                 : MasterOfCoins::DisplayedManagerEffect(As<FinancialManagerItem>(entry.Item)->FinancialManagerId);
}

void CardOfferItemDescription::Show(const ItemWithAmount& entry, const OfferDescriptionSettings&) {
    const CardConfig& card = Game::Cards->GetCard(As<CardItem>(entry.Item)->CardId)->Config();
    title->text = card.title.Localize();
    shards->text = fmt::format("+{}", entry.SafeCount());
    icon.LoadImmediate(card.Icon());
    bg->color = CollectorUiConfig::GetRarityInfo(card.rarity).gradientColor;
}

void ChestOfferItemDescription::Show(const ItemWithAmount& entry, const OfferDescriptionSettings&) {
    label->text = Game::Chests->ChestConfig(As<ChestItem>(entry.Item)->ChestId).title.Localize();
    amount->text = fmt::format("×{}", entry.SafeCount());
}

void GemsOfferItemDescription::Show(const ItemWithAmount& entry, const OfferDescriptionSettings&) {
    amount->text = std::to_string(entry.SafeCount());
}

// ---- all lines of an offer

std::vector<RewardDescriptionLayout::Line> RewardDescriptionLayout::LinesOf(const Reward& reward,
                                                                            bool collapsesManagers) const {
    constexpr int most = 5;  // managers that have a line each
    // Five managers keep a line each, six become one.
    bool isCollapsed = collapsesManagers && std::ranges::count_if(reward.Items, IsManager) > most;
    std::vector<Line> lines;
    // The entry is left empty, so the template of this line must not read it.
    if (isCollapsed) lines.push_back({&settings->allYourFriends, {}});
    for (const ItemWithAmount& entry : reward.Items)
        if (!isCollapsed || !IsManager(entry)) lines.push_back({&settings->GetInfo(*entry.Item), entry});
    // Stable, so equal priorities keep the order of the reward, and the joint line, pushed first,
    // wins a tie.
    std::ranges::stable_sort(lines, std::greater(), [](const Line& line) { return line.info->priority; });
    return lines;
}

void RewardDescriptionLayout::Place(const Line& line, const TemplateOf<OfferItemDescription>& from,
                                    SceneObject& group) {
    Weak<OfferItemDescription> made = from.Make({.parent = &group});
    // Each new one goes before its siblings, so the line placed last ends up first in the group.
    made->Owner().SetSiblingIndex(0);
    Rect::Of(made->Owner())->SetSize(Axis::X, Rect::Of(group)->Size().x);
    made->Show(line.entry, *settings);
    activeDescriptions.push_back(made);
}

void RewardDescriptionLayout::Clear() {
    for (const Weak<OfferItemDescription>& one : activeDescriptions) Destroy(one->Owner());
    activeDescriptions.clear();
}

void OfferDescriptionLayout::Show(const Reward& reward) {
    Clear();
    std::vector<Line> lines = LinesOf(reward, true);
    emptyHeight = 0;
    if (lines.size() >= 2 && lines.size() <= 4) {
        // Placed from the lowest priority up, as Place puts each one in front: the most important
        // tile ends as the first child.
        for (const Line& line : lines | std::views::reverse) Place(line, line.info->tile, *tiles);
        return;
    }
    float scale = lines.size() == 1 ? scaleOfOne : 1;
    // Set on every pass through here, so a group enlarged for a lone line returns to 1 with the
    // next reward.
    leftGroup->SetScale(vec3(scale));
    int left = 0, right = 0;
    for (const Line& line : lines) {
        // A tie goes left, so a lone line lands in the scaled group. With heights of 100 and a
        // margin of 20, the first goes left (120), the second right (120), the third left again
        // (240).
        bool isLeft = left <= right;
        Place(line, isLeft ? *leftGroup : *rightGroup);
        (isLeft ? left : right) += line.info->height + margin;
    }
    // The margin after the last line doesn't count. A lone line of 100 at scale 1.6 takes 160,
    // which leaves 140 of a group 300 high.
    emptyHeight = std::max(Rect::Of(*leftGroup)->Size().y - scale * float(left - margin), 0.f);
}

void CustomOfferDescriptionLayout::Show(const Reward& reward) {
    // A null entry switches the place off, and a later reward that has the item switches it on
    // again.
    auto fill = [this](OfferItemDescription& place, const ItemWithAmount* entry) {
        place.Owner().SetActive(entry);
        if (entry) place.Show(*entry, *settings);
    };
    fill(*gems, First<GemsItem>(reward));
    fill(*income, First<FinancialManagerItem>(reward));
    fill(*offline, First<IdleManagerItem>(reward));
}

void NoAdsOfferDescriptionLayout::Show(const Reward& reward) {
    const ItemWithAmount* gems = First<GemsItem>(reward);
    // The space belongs to the number, so without gems the sentence starts clean.
    gemsText->text = (gems ? fmt::format("{} ", gems->SafeCount()) : "") + localizableText.Localize();
}
