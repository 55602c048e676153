/*
 * Fills the long pages of cards and of staff skins, which differ just in where their tiles and
 * counts come from and in which message reports a new find. The page shows its sections, each
 * section builds its grid from `Tiles`, and the page then adds up their counts. A find while the
 * page is open runs the same `ShowSections` again.
 */
#include "store_screens/collector_longread.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "engine/canvas/label.h"
#include "store_screens/card_panel.h"
#include "store_screens/skin_panel.h"
#include "ui/layout_elements.h"
#include "ui/screen_buttons.h"
#include "ui/tab_scroll.h"

// ---- any collection

namespace {
std::string SomeOf(const char* text, size_t some, size_t all) {
    return LocalizableText(text).Localize({{"[amount]", std::to_string(some)}, {"[limit]", std::to_string(all)}});
}
}  // namespace

void CollectionSection::OnShow(const UiContext&, TransitionMode) {
    // Collected anew at each show, so a refresh picks up what was unlocked since.
    std::vector<UiContext> tiles = Tiles();
    const auto& panels = cardPanels->Build(int(tiles.size()));
    for (size_t i = 0; i < tiles.size(); i++) panels[i]->Show(tiles[i]);
    cardPanels->AdjustContentHeight();
    // There is one tile for each thing, found or not, so the number of tiles serves as the limit.
    countText->text = SomeOf("{screen.some_of}", Found(), tiles.size());
}

void CollectionSection::OnHide(TransitionMode) {
    for (const Weak<UIElement>& panel : cardPanels->CurrentElements()) panel->Hide();
}

void CollectionLongread::ShowSelf(const UiContext&, TransitionMode) {
    untilPurge += OnFound([this] { ShowSections(); });
    ShowSections();
    // When it is shown again while open, the player keeps the current tab and scroll position;
    // only a fresh opening starts at the first tab.
    if (IsShowing()) return;
    tabScroll->SetActiveButton(0);
    tabScroll->SetTab(0);
    tabScroll->EnableScroll();
}

void CollectionLongread::HideSelf(TransitionMode) {
    tabScroll->DisableScroll();
    for (const Weak<CollectionSection>& section : sections) section->Hide();
}

void CollectionLongread::ShowSections() {
    size_t found = 0, all = 0;
    for (const Weak<CollectionSection>& section : sections) {
        // The section has to be shown before its elements are counted, since showing it builds
        // them. Sections with 3 of 10 and 2 of 5 add up to 5 of 15.
        section->Show();
        found += section->Found();
        all += section->cardPanels->CurrentElements().size();
    }
    foundText->text = SomeOf("{screen.found}", found, all);
}

// ---- cards

std::vector<UiContext> RarityPanel::Tiles() const {
    std::vector<UiContext> tiles;
    for (const Ref<Card>& card : Game::Cards->GetRarityGroup(rarity))
        tiles.push_back(CardShowContext{card, false, true});
    return tiles;
}

size_t RarityPanel::Found() const { return Game::Cards->CardsOpened(rarity); }

Subscription CollectorLongread::OnFound(std::function<void()> call) {
    return Game::MessageBroker.Receive<CardCollectMessage>().Subscribe(std::move(call));
}

void CollectorLongread::OnChildClick(ChildButton& button) {
    // A child button that does not sit on a card tile has no `CardPanel`, and its click is
    // ignored.
    if (Weak<CardPanel> panel = button.Owner().Get<CardPanel>())
        UiManager::Instance()->ShowUiElement(::UiElementType::CardInfoPopup, CardShowContext{panel->Card()});
}

// ---- looks of the staff

std::vector<UiContext> SkinGroupPanel::Tiles() const {
    std::vector<UiContext> tiles;
    for (const Ref<StaffSkinInstance>& skin : ControllerOfGame<SkinsMechanicController>()->GetStaffSkinGroup(rarity))
        tiles.push_back(SkinShowContext{skin});
    return tiles;
}

size_t SkinGroupPanel::Found() const {
    // Counted from the same group that `Tiles` lists, so the count cannot exceed the number of
    // tiles.
    return size_t(std::ranges::count_if(ControllerOfGame<SkinsMechanicController>()->GetStaffSkinGroup(rarity),
                                        [](const Ref<StaffSkinInstance>& skin) { return !skin->IsLocked(); }));
}

Subscription SkinsLongread::OnFound(std::function<void()> call) {
    return Game::MessageBroker.Receive<SkinUnlockedMessage>().Subscribe(std::move(call));
}

void SkinsLongread::OnChildClick(ChildButton& button) {
    if (Weak<SkinPanel> panel = button.Owner().Get<SkinPanel>())
        UiManager::Instance()->ShowUiElement(::UiElementType::SkinInfoPopup, SkinShowContext{panel->Skin()});
}
