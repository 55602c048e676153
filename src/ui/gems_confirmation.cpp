/*
 * Shows a handler's question, its price and the gems left, then passes back one answer for each
 * showing.
 */
#include "ui/gems_confirmation.h"

#include "app/game.h"
#include "app/localization/localizable_text.h"
#include "economy/money.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "ui/screen_buttons.h"

void GemsSpendConfirmationScreen::OnShow(const Ref<IGemsConfirmationHandler>& asking) {
    handler = asking;
    question->text = asking->GemsQuestion();
    price->text = fmt::format("{}", asking->GemsPrice());
    balance->text =
        LocalizableText("{gems.balance}").Localize({{"[amount]", Grouped(Game::GemsController->GemsLeft())}});
}

void GemsSpendConfirmationScreen::OnChildClick(ChildButton& button) {
    Decide(button.context == 1);
    Hide();
}

void GemsSpendConfirmationScreen::Decide(bool confirmed) {
    // The handler is taken out before it is called, so the `Decide(false)` that hiding brings
    // after a click finds none and a yes stands.
    if (Weak<IGemsConfirmationHandler> asking = std::exchange(handler, nullptr)) asking->OnDecision(confirmed);
}
