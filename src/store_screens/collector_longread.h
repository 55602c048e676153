#pragma once
#include "collection/card_id.h"
#include "ui/child_click.h"
#include "ui/ui_element.h"

class Card;
class ChildButton;
class GridBuilder;
class Label;
class VerticalTabScroll;

// All cards of one rarity.
class RarityPanel : public UIElement {
public:
    ::Rarity rarity = ::Rarity::Common;
    Weak<GridBuilder> cardPanels;
    Weak<Label> countText;
    MORE_FIELDS(UIElement, rarity, cardPanels, countText);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// The collection: found cards in their colours, the others grey. A tap on one tells more about it.
class CollectorLongread : public GenericUIScreen, public IChildClickHandler<ChildButton> {
public:
    Weak<VerticalTabScroll> tabScroll;
    Weak<Label> foundText;
    std::vector<Weak<RarityPanel>> rarityPanels;  // in the order of their tabs
    MORE_FIELDS(GenericUIScreen, tabScroll, foundText, rarityPanels);
    ::UiElementType UiElementType() const override { return ::UiElementType::Collector; }
    void UpdateCards();
    void OnChildClick(ChildButton& button) override;

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
};
