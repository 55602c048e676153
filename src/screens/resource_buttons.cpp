/*
 * Keeps the price buttons in step with what the player owns, in cash or gems. SetPrice subscribes
 * to the purse of its currency, and a change of purse, price or block ends in ShowState of the
 * derived button. Cash buttons publish a click on release or repeatedly while held; the gems
 * button goes from Click, through a question if one is required, to Spend. The price is not
 * deducted here: the buttons only publish.
 */
#include "screens/resource_buttons.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "economy/money.h"
#include "economy/store_show_context.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/sound/sounds.h"
#include "progression/skinable_battle_pass.h"
#include "ui/control_looks.h"
#include "ui/ui_manager.h"

// ---- what they share

::Button& ResourceButton::Button() const { return *Owner().Get<::Button>(); }

void ResourceButton::SetPrice(int to) {
    bool isCash = price.currency == Currency::Cash;
    price.cost = to;
    // A running subscription is kept and only the estimate is renewed. The currency therefore must
    // not change until OnHide has ended the purse.
    if (purse) return Estimate();
    auto estimate = [this] { Estimate(); };
    purse =
        isCash ? Game::MoneyController->Money().Subscribe(estimate) : Game::GemsController->Gems().Subscribe(estimate);
}

void ResourceButton::Estimate() {
    isEnough = PlayerResources::CanSpendCost(price);
    ShowState();
}

void ResourceButton::SetBlocked(bool on) {
    isBlocked = on;
    ShowState();
}

void ResourceButton::OnHide(TransitionMode) {
    // Ending the purse lets the next SetPrice subscribe afresh.
    isEnough = false;
    purse.End();
}

// ---- cash

void PriceButton::ShowState() {
    text->text = Grouped(price.cost);
    Button().SetInteractable(isEnough && !IsBlocked());
}

void PriceButton::OnPointerDown(PointerEvent) {
    if (!AnswersPointer(Owner())) return;
    isPressed = true;
    OnClickStart();
}

void PriceButton::OnPointerUp(PointerEvent) {
    // The press is cleared even when the button is blocked, so it can't count later.
    if (std::exchange(isPressed, false) && !IsBlocked() && AnswersPointer(Owner())) OnClickReleased();
}

void PriceButton::OnRestricted() {
    isPressed = false;
    Button().CancelPress();
}

void PriceButton::OnHide(TransitionMode mode) {
    ResourceButton::OnHide(mode);
    isPressed = false;
}

void RegularPriceButton::OnClickReleased() { onClick.Publish(); }

// Whoever taps and then holds is heard as soon as the button answers again. What he can't pay he has not pressed.
void StickyPriceButton::OnPointerDown(PointerEvent event) {
    PriceButton::OnPointerDown(event);
    if (isPressed || !isEnough || IsBlocked()) return;
    isPressed = true;
    repeat.Start();
}

// Publishes at the touch itself, where the regular button waits for the release.
void StickyPriceButton::OnClickStart() {
    repeat.Start();
    onClick.Publish();
}

void StickyPriceButton::OnUpdate(float seconds) {
    bool canBuy = isPressed && isEnough && !IsBlocked() && AnswersPointer(Owner());
    // The repeat advances only while buying is possible. A held press survives a lack of cash and
    // goes on once there is enough.
    if (canBuy && repeat.Advance(seconds)) onClick.Publish();
}

// ---- gems

void GemsButton::OnShow(const int& to) {
    ResourceButton::OnShow(to);
    untilPurge += Button().OnClick().Subscribe([this] { Click(); });
}

void GemsButton::OnHide(TransitionMode mode) {
    ResourceButton::OnHide(mode);
    if (!asking) return;
    // Emptied before Cancel, so that whatever Cancel calls back finds no open question.
    std::exchange(asking, nullptr)->Cancel();
    UiManager::Instance()->HideUiElement(UiElementType::GemsSpendConfirmation);
}

void GemsButton::ShowState() {
    bool leadsToStore = redirectToStore && !isEnough;
    text->text = fmt::format("{}", price.cost);
    if (leadsToStore) text->text = notEnoughText.Localize({{"[price]", text->text}});
    Button().SetLooksPossible(!leadsToStore);
    // Stays tappable without enough gems, since the tap may lead to the store.
    Button().SetInteractable(!IsBlocked());
}

void GemsButton::Click() {
    // A second tap while the question is open does nothing.
    if (asking) return;
    if (isEnough) return confirmationRequired ? AskFirst() : Spend();
    if (!redirectToStore) return;
    UiCommand::FromType(UiElementType::Store, StoreShowContext::Tab(StoreTab::Gems))->Force()->EnqueueCommand();
    Sounds::PlayOnce(onNotEnoughGemsSound);
    onClick.Publish(GemsButtonContext::ToStore);
}

void GemsButton::AskFirst() {
    asking = UiCommand::FromType(UiElementType::GemsSpendConfirmation, Ref<IGemsConfirmationHandler>(this));
    asking->Callback([button = Weak(this)](UIElement* shown) {
        // No screen came, so the next tap may ask again. The weak reference covers a button that
        // is gone by then.
        if (!shown && button) button->asking = nullptr;
    });
    asking->EnqueueCommand();
    onClick.Publish(GemsButtonContext::Confirmation);
}

void GemsButton::OnDecision(bool confirmed) {
    // A decision that arrives after OnHide has cleared the question spends nothing.
    if (std::exchange(asking, nullptr) && confirmed) Spend();
}

void GemsButton::Spend() {
    if (Game::GameInstanceController) {
        const auto& pass = Game::GameInstanceController->BattlePass();
        // The effect plays only while the pass still has room to fill.
        if (pass->IsActive() && !pass->IsFull()) skinableBattlePassEffect.Show();
    }
    onClick.Publish(GemsButtonContext::Spend);
    onSpend.Publish();
}
