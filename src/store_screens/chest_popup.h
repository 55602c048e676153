#pragma once
#include "collection/chest_config.h"
#include "economy/store_show_context.h"
#include "ui/ui_element.h"

class ChestPicture;
class GemsButton;
class Label;

// Which chest, and where the player found it.
struct ChestPopupParam {
    ::ChestType chestType{};
    ItemSourceID source{};
};

// "Cards: 28-32" where it differs from chest to chest. `None` counts those of all rarities; without any it hides.
void ShowCardsIn(const ChestConfig& chest, Label& label, const char* text, Rarity rarity = Rarity::None);

// Sells it for gems and opens it. False: there are too few.
bool BuyChest(const ChestPopupParam& chest);

// What is in a chest; those that cost gems are sold here, too.
class ChestPopup : public ElementOf<ChestPopupParam> {
public:
    Weak<ChestPicture> picture;
    Weak<Label> titleText, totalText, rareText, epicText;
    Weak<GemsButton> gemsButton;
    bool hideSelfOnGemsButton = true;
    MORE_FIELDS(UIElement, picture, titleText, totalText, rareText, epicText, gemsButton, hideSelfOnGemsButton);

private:
    void OnShow(const ChestPopupParam& shown) override;
    void OnHide(TransitionMode) override;
    void Buy();
    ChestPopupParam param;
};
