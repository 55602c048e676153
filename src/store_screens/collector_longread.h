#pragma once
#include "collection/card_id.h"
#include "collection/staff_skin.h"
#include "ui/child_click.h"
#include "ui/ui_element.h"

class ChildButton;
class GridBuilder;
class Label;
class VerticalTabScroll;

// ---- any collection

// A part of a collection: a tile for each thing, found or not.
class CollectionSection : public UIElement {
public:
    Weak<GridBuilder> cardPanels;
    Weak<Label> countText;
    MORE_FIELDS(UIElement, cardPanels, countText);
    virtual std::vector<UiContext> Tiles() const = 0;  // what each is shown with
    virtual size_t Found() const = 0;

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// A collection on a long page with a tab for each section. A tap on a tile tells more about it.
class CollectionLongread : public GenericUIScreen, public IChildClickHandler<ChildButton> {
public:
    Weak<VerticalTabScroll> tabScroll;
    Weak<Label> foundText;
    std::vector<Weak<CollectionSection>> sections;  // in the order of their tabs
    MORE_FIELDS(GenericUIScreen, tabScroll, foundText, sections);

protected:
    virtual Subscription OnFound(std::function<void()> call) = 0;  // also while one looks: a chest may open above

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void ShowSections();
};

// ---- cards

class RarityPanel : public CollectionSection {
public:
    ::Rarity rarity = ::Rarity::Common;
    MORE_FIELDS(CollectionSection, rarity);
    std::vector<UiContext> Tiles() const override;
    size_t Found() const override;
};

class CollectorLongread : public CollectionLongread {
public:
    ::UiElementType UiElementType() const override { return ::UiElementType::Collector; }
    void OnChildClick(ChildButton& button) override;

private:
    Subscription OnFound(std::function<void()> call) override;
};

// ---- looks of the staff

class SkinGroupPanel : public CollectionSection {
public:
    StaffSkinRarity rarity = StaffSkinRarity::Progress;
    MORE_FIELDS(CollectionSection, rarity);
    std::vector<UiContext> Tiles() const override;
    size_t Found() const override;
};

class SkinsLongread : public CollectionLongread {
public:
    ::UiElementType UiElementType() const override { return ::UiElementType::Skins; }
    void OnChildClick(ChildButton& button) override;

private:
    Subscription OnFound(std::function<void()> call) override;
};
