/*
 * Puts the question of spending gems and hands the answer to whoever asked, once. A tapped button
 * decides first and hides the screen after that, so the refusal sent on hiding finds no handler
 * left.
 */
#include "screens/gems_confirmation.h"

#include "app/game.h"
#include "economy/money.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "ui/screen_buttons.h"

void GemsSpendConfirmationScreen::OnShow(const Ref<IGemsConfirmationHandler>& asking) {
    handler = asking;
    picture.LoadImmediate(asking->Question().picture);
    ShowQuestion();
    untilPurge += Every(0.1, [this] { ShowQuestion(); });  // as soon as the screen behind it changes
}

void GemsSpendConfirmationScreen::ShowQuestion() {
    if (!handler) return;
    GemsQuestion asked = handler->Question();
    question->text = asked.title;
    act->text = asked.act;
    price->text = fmt::format("{}", handler->GemsPrice());
    std::string gems =
        LocalizableText("{gems.balance}").Localize({{"[amount]", Grouped(Game::GemsController->GemsLeft())}});
    balance->text = asked.details.empty() ? gems : asked.details + "\n" + gems;
}

void GemsSpendConfirmationScreen::OnChildClick(ChildButton& button) {
    Decide(button.context == 1);
    Hide();
}

void GemsSpendConfirmationScreen::Decide(bool confirmed) {
    // The handler is taken out before it is called, so whatever the answer sets off, even a second
    // `Decide`, reaches nobody twice.
    if (Weak<IGemsConfirmationHandler> asking = std::exchange(handler, nullptr)) asking->OnDecision(confirmed);
}
