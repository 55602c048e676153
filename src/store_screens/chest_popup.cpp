/*
 * Tells what a chest may contain and sells it if its type is one that goes for gems. `OnShow`
 * fills the labels from the chest's config and listens to the gems button; a click to spend goes
 * through `Buy` to `BuyChest`, which opens the chest from the callback of the sale.
 */
#include "store_screens/chest_popup.h"

#include <climits>

#include "app/game.h"
#include "app/saves/game_saver.h"
#include "collection/chest_mechanic.h"
#include "economy/gem_sale.h"
#include "engine/canvas/label.h"
#include "screens/resource_buttons.h"
#include "store_screens/chest_picture.h"

void ShowCardsIn(const ChestConfig& chest, Label& label, const char* text, Rarity rarity) {
    // Amounts of 28, 32 and 30 give "28-32", and 3 and 3 give "3". Without contents `most` stays
    // 0, which hides the label.
    int least = INT_MAX, most = 0;
    for (const ChestContentInfo& content : chest.contents) {
        int amount = content.contentConfig.CardsAmount()[size_t(rarity)];
        least = std::min(least, amount);
        most = std::max(most, amount);
    }
    label.Owner().SetActive(most > 0);
    std::string amount = least == most ? std::to_string(most) : fmt::format("{}-{}", least, most);
    label.text = LocalizableText(text).Localize({{"[amount]", amount}});
}

static AnalyticsItem ChestItem(const ChestPopupParam& chest) {
    AnalyticsItem item{"gem_chest", std::string(ChestTypeExtensions::ToAnalytics(chest.chestType))};
    // An unknown source adds no parameter; any other than the store is reported as the event's.
    if (chest.source != ItemSourceID::Unknown)
        item.stringParams.push_back(chest.source == ItemSourceID::Store ? "store" : "event_UI");
    return item;
}

bool BuyChest(const ChestPopupParam& chest) {
    return SellForGems(Game::Chests->ChestConfig(chest.chestType).gemsCost, ChestItem(chest),
                       [&] { Game::Chests->OpenTheChest(chest.chestType, false); });
}

void ChestPopup::OnShow(const ChestPopupParam& shown) {
    param = shown;
    const ChestConfig& chest = Game::Chests->ChestConfig(param.chestType);
    picture->Show(param.chestType);
    titleText->text = chest.title.Localize();
    ShowCardsIn(chest, *totalText, "{chest.cards}");
    ShowCardsIn(chest, *rareText, "{chest.rare}", Rarity::Rare);
    ShowCardsIn(chest, *epicText, "{chest.epic}", Rarity::Epic);
    bool isForSale = ChestTypeExtensions::ForGems(param.chestType);
    gemsButton->Owner().SetActive(isForSale);
    // Without a price there is nothing to click, so no subscription is made.
    if (!isForSale) return;
    gemsButton->Show(chest.gemsCost);
    untilPurge += gemsButton->OnEveryClick().Subscribe([this](GemsButtonContext click) {
        if (click == GemsButtonContext::Spend) Buy();
        if (click == GemsButtonContext::ToStore && hideSelfOnGemsButton) Hide();
    });
}

void ChestPopup::OnHide(TransitionMode) { gemsButton->Hide(); }

void ChestPopup::Buy() {
    // After a failed sale the popup stays open, whatever `hideSelfOnGemsButton` says.
    if (BuyChest(param) && hideSelfOnGemsButton) Hide();
}
