#include "screens/hud_panels.h"

#include "app/game.h"
#include "economy/money.h"
#include "ui/counting_number.h"

void MoneyPanel::OnShow(const UiContext&, TransitionMode) {
    money->ShowValue(Game::MoneyController->MoneyLeftInt());
    untilPurge += Game::MoneyController->Money().Subscribe([this](float cash) { money->SetValue(ToInt(cash)); });
}

void GemsPanel::OnShow(const UiContext&, TransitionMode) {
    gems->ShowValue(Game::GemsController->GemsLeft());
    untilPurge += Game::GemsController->Gems().Subscribe([this](int left) { gems->SetValue(left); });
}
