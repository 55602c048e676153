/*
 * Connects lessons to the sponsor: one step waits for his offer, the other brings it about at
 * once.
 */
#include "economy/patron_steps.h"

#include "app/game.h"
#include "economy/patron.h"
#include "world/center_controller.h"

void PatronCallTrigger::Enable(Entity&) {
    Ref<PatronMechanicController> patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    if (!patron) return;
    waiting += patron->State()
                   .Filter([](PromotionState state) { return state == PromotionState::Available; })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

// Completes even in a center without a sponsor, so the sequence goes on.
void EnsurePatronAvailable::Enter(SequenceSSM& machine) {
    if (auto patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>()) patron->ForceSetAvailableState();
    machine.StateCompleted(*this);
}
