/*
 * Loads a model into a slot and returns to its source whatever has to leave or arrives too late.
 */
#include "modules/model_slot.h"

#include "engine/flow/task.h"

Task<Weak<SceneObject>> ModelSlot::Fill(Ref<IWorldObjectSource> from, Weak<SceneObject> root) {
    Clear();
    if (!from) co_return nullptr;
    // Read after Clear has counted up: any Fill or Clear during the loading makes the two numbers
    // differ.
    int mine = changes;
    InstantiationInfo place{root->World(), root};
    Weak<SceneObject> made = co_await from->GetWorldObjectAsync(place);
    if (!made) co_return nullptr;
    if (mine != changes || !root) {
        from->Release(*made);
        co_return nullptr;
    }
    model = made;
    source = from;
    co_return model;
}

void ModelSlot::Clear() {
    changes++;
    if (model) source->Release(*model);
    model = nullptr;
}
