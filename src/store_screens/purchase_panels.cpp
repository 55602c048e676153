#include "store_screens/purchase_panels.h"

#include "app/app.h"
#include "app/game.h"
#include "app/localization/common_localization_keys.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/util/game_messages.h"
#include "economy/ads_controller.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "progression/tutorial_helper.h"
#include "store_screens/chest_popup.h"
#include "store_screens/purchase_button.h"
#include "ui/resource_buttons.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

void GemsPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    purchaseButton->Show(config->Name());
    untilPurge += Game::Cards->GetCard(CardId::ReliableSeller)->OnChanged().StartWith({}).Subscribe([this] {
        gemsText->text = std::to_string(config->TotalGems());
    });
}

void GemsPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

// ---- managers

void ManagerPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    title->text = config->Title();
    effectText->text = config->DisplayedManagerEffect();
    untilPurge += infoButton->OnClick().Subscribe([this] {
        UiCommand::FromType(::UiElementType::ManagerScreen, config)->Force()->IgnorePreparing()->EnqueueCommand();
    });
    untilPurge += config->ManagerStatus().Subscribe([this](bool isHere) {
        purchaseButton->Owner().SetActive(!isHere);
        finalState->SetActive(isHere);
        if (!isHere) purchaseButton->Show(config->Name());
    });
}

void ManagerPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

void ManagersComboPanel::OnShow(const UiContext&, TransitionMode) {
    Owner().SetActive(config->IsActive());
    if (!config->IsActive()) return;
    purchaseButton->Show(config->Name());
    fakeProfitText->text = fmt::format("{}%", config->fakeProfit);
    for (const Weak<UIElement>& description : shortDescriptions) description->Show(config);
    untilPurge += App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe(
        [this] { Owner().SetActive(config->IsActive()); });
}

void ManagersComboPanel::OnHide(TransitionMode) {
    purchaseButton->Hide();
    for (const Weak<UIElement>& description : shortDescriptions) description->Hide();
}

void ManagerComboDescription::OnShow(const Ref<ManagersComboPurchaseConfig>& product) {
    const std::vector<FinancialManagerType>& financials = product->financials;
    if (isIdle) effect->text = IdleManagersController::DisplayedManagerEffect(product->idles);
    else if (financials.size() > 1) effect->text = MasterOfCoins::DisplayedCapEffect();
    else if (!financials.empty()) effect->text = MasterOfCoins::DisplayedManagerEffect(financials.front());
}

void GemsShortDescription::OnShow(const Ref<ManagersComboPurchaseConfig>& product) {
    gemsText->text = std::to_string(product->gems);
}

void FinancialManagersTitle::OnShow(const UiContext&, TransitionMode) {
    untilPurge += Game::MasterOfCoins->GlobalFactor().Subscribe(
        [this] { effect->text = Game::MasterOfCoins->DisplayedTotalEffect(); });
}

void IdleManagersTitle::OnShow(const UiContext&, TransitionMode) {
    untilPurge += Game::IdleManagersController->OfflineHoursLimit().Subscribe(
        [this](int hours) { effect->text = fmt::format("{}{}", hours, CommonLocalizationKeys::HoursShort()); });
}

void NoAdsPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    purchaseButton->Show(config->Name());
    untilPurge += Game::AdsController->NoAdsStatus().Subscribe([this] { Owner().SetActive(config->IsActive()); });
}

void NoAdsPurchasePanel::OnHide(TransitionMode) { purchaseButton->Hide(); }

// ---- for gems

void TimeSkipPanel::OnShow(const UiContext&, TransitionMode) {
    title->text = config->Title();
    gemsButton->Show(config->cost);
    untilPurge += gemsButton->OnClick().Subscribe([this] {
        config->TryGrant();
        Refresh();
    });
    untilPurge += config->OnViewUpdate().Subscribe([this] { Refresh(); });
    Refresh();
}

void TimeSkipPanel::OnHide(TransitionMode) { gemsButton->Hide(); }

void TimeSkipPanel::Refresh() {
    rewardValue->text = config->DisplayValue();
    gemsButton->SetBlocked(!config->CanGrant());
}

void TimeSkipPanels::OnShow(const UiContext&, TransitionMode) {
    bool isRegular = CenterExtensions::IsRegular(Game::CurrentCenter->CenterType());
    Owner().SetActive(isRegular);
    if (isRegular)
        for (const Weak<TimeSkipPanel>& panel : panels) panel->Show();
}

void TimeSkipPanels::OnHide(TransitionMode) {
    for (const Weak<TimeSkipPanel>& panel : panels) panel->Hide();
}

void ChestPurchasePanel::OnShow(const UiContext&, TransitionMode) {
    titleText->text = chestConfig->title.Localize();
    gemsButton->Show(chestConfig->gemsCost);
    untilPurge += gemsButton->OnClick().Subscribe([this] { BuyChest({chestConfig->chestType, ItemSourceID::Store}); });
}

void ChestPurchasePanel::OnHide(TransitionMode) { gemsButton->Hide(); }

void StoreChestsPanel::OnShow(const UiContext&, TransitionMode) {
    Owner().SetActive(TutorialHelper::IsCollectorUnlocked());
    if (TutorialHelper::IsCollectorUnlocked())
        for (const Weak<ChestPurchasePanel>& chest : regularChests) chest->Show();
}

void StoreChestsPanel::OnHide(TransitionMode) {
    for (const Weak<ChestPurchasePanel>& chest : regularChests) chest->Hide();
}

void StoreChestsTab::OnShow(const UiContext&, TransitionMode) {
    bool isOpen = TutorialHelper::IsCollectorUnlocked();
    button->SetInteractable(isOpen);
    unlockedState->SetActive(isOpen);
    lockedState->SetActive(!isOpen);
}
