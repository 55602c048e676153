#include "store_screens/collector_longread.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "engine/canvas/label.h"
#include "store_screens/card_panel.h"
#include "ui/layout_elements.h"
#include "ui/screen_buttons.h"
#include "ui/tab_scroll.h"

namespace {
std::string SomeOf(const char* text, size_t some, size_t all) {
    return LocalizableText(text).Localize({{"[amount]", std::to_string(some)}, {"[limit]", std::to_string(all)}});
}
}  // namespace

void RarityPanel::OnShow(const UiContext&, TransitionMode) {
    const auto& cards = Game::Cards->GetRarityGroup(rarity);
    const auto& panels = cardPanels->Build(int(cards.size()));
    for (size_t i = 0; i < cards.size(); i++) panels[i]->Show(CardShowContext{cards[i], false, true});
    cardPanels->AdjustContentHeight();
    countText->text = SomeOf("{screen.some_of}", Game::Cards->CardsOpened(rarity), cards.size());
}

void RarityPanel::OnHide(TransitionMode) {
    for (const Weak<UIElement>& panel : cardPanels->CurrentElements()) panel->Hide();
}

void CollectorLongread::ShowSelf(const UiContext&, TransitionMode) {
    // Also while one looks: a chest may open above this screen.
    untilPurge += Game::MessageBroker.Receive<CardCollectMessage>().Subscribe([this] { UpdateCards(); });
    UpdateCards();
    if (IsShowing()) return;
    tabScroll->SetActiveButton(0);
    tabScroll->SetTab(0);
    tabScroll->EnableScroll();
}

void CollectorLongread::HideSelf(TransitionMode) {
    tabScroll->DisableScroll();
    for (const Weak<RarityPanel>& panel : rarityPanels) panel->Hide();
}

void CollectorLongread::UpdateCards() {
    size_t found = 0, all = 0;
    for (const Weak<RarityPanel>& panel : rarityPanels) {
        panel->Show();
        found += Game::Cards->CardsOpened(panel->rarity);
        all += Game::Cards->GetRarityGroup(panel->rarity).size();
    }
    foundText->text = SomeOf("{screen.found}", found, all);
}

void CollectorLongread::OnChildClick(ChildButton& button) {
    if (Weak<CardPanel> panel = button.Owner().Get<CardPanel>())
        UiManager::Instance()->ShowUiElement(::UiElementType::CardInfoPopup, CardShowContext{panel->Card()});
}
