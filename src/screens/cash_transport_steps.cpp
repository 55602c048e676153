/*
 * Provides two lesson steps around the workers who carry cash. The first gives shards of a
 * worker's card and stores the card on the machine's entity as its Agent; the second looks that
 * reference up and points at his panel in the open CashTransportationScreen. They therefore have
 * to run on the same entity in this order. Both finish by replacing themselves with the states
 * that do the actual waiting.
 */
#include "screens/cash_transport_steps.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/core_components.h"
#include "core/ecs/entity_references.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/world_object_extensions.h"
#include "screens/cash_transport_screens.h"
#include "screens/scenario_steps.h"
#include "store_screens/card_panel.h"
#include "ui/input_states.h"
#include "ui/layout_elements.h"
#include "ui/ui_manager.h"

void GrantPlayerSpecialWorker::Enter(SequenceSSM& machine) {
    Ref<ISpecialWorkerCard> card = Game::Cards->GetCard<ISpecialWorkerCard>(cardId);
    // Outside the condition below, because ClickOnSpecialWorker needs the reference also when the
    // shards were given earlier.
    AddObjectRef(machine.Entity(), *card, RefContext::Agent);
    if (!machine.Entity().GetComponent<InterruptionComponent>()) {  // else he came before the lesson was cut off
        // This component is the mark that the condition above looks for, so entering again on the
        // same entity gives no second helping.
        machine.Entity().AddInstanceComponent(Ref<Component>(Make<InterruptionComponent>("granted")));
        Game::Chests->AddShards({{cardId, shards}});
    }
    machine.ReplaceState(
        {Make<WaitState>(1), Make<EnableInput>(), Make<WaitForNoScreensOpened>(), Make<DisableInput>()});
}

void ClickOnSpecialWorker::Enter(SequenceSSM& machine) {
    Weak<Card> card = GetObjectRef<Card>(machine.Entity(), RefContext::Agent);
    auto screen = UiManager::Instance()->GetActiveUiElement<CashTransportationScreen>();
    // Fails the step when there is nothing to point at; past this line the list has at least one
    // panel, which the fallback to index 0 relies on.
    if (!card || !screen || screen->agents->CurrentElements().empty()) return machine.StateFailed(*this);
    const auto& panels = screen->agents->CurrentElements();
    auto isHis = [&](const Weak<UIElement>& panel) {
        return static_cast<const CardPanel&>(*panel).Card().Get() == card.Get();
    };
    constexpr size_t withoutScrolling = 6;
    size_t index = size_t(std::ranges::find_if(panels, isHis) - panels.begin());
    // Only the first six panels count as reachable without scrolling. His at index 3 gets the
    // pointer; at index 7 of 8 the first panel gets it instead, and so it does when he is not
    // found, as the index then equals the size.
    SceneObject& touched = panels[index < std::min(panels.size(), withoutScrolling) ? index : 0]->Owner();
    Weak<ClickInputObject> tap = WorldObjectExtensions::GetOrAddComponent<ClickInputObject>(touched);
    tap->usePointer = true;
    tap->pointerRoot = touched;
    tap->pointerTemplate = pointer;
    machine.ReplaceState({Make<WaitForFramesState>(2), Make<InteractWithObjectState>(*tap, true)});
}
