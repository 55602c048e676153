/*
 * Loads items from their sources, hangs them on bones of the armature and gives them back later.
 * While a hand is busy, the tools that belong to the look itself are hidden, and they return only
 * when everything is released. Loading is asynchronous, so a counter of releases decides whether
 * an item that arrives is still wanted. The two sequence states only start these actions and
 * complete at once, without waiting for the items to load.
 */
#include "world/equipment.h"

#include <algorithm>

#include "agents/agent.h"
#include "core/util/world_object_extensions.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "world/doors.h"

void Item::Release() {
    OnRelease();
    if (source) source->Release(Owner());
}

void EquipmentController::Bind(SceneObject& armature) {
    rightHand = WorldObjectExtensions::FindGrandChild(armature, "hand.R");
    leftHand = WorldObjectExtensions::FindGrandChild(armature, "hand.L");
    lowerChest = WorldObjectExtensions::FindGrandChild(armature, "lower_chest");
    // The hidden tools of the former armature are forgotten, not shown again; the busy hands of
    // the new one are emptied instead, and the held items move over.
    putAside.clear();
    for (SlotType hand : busyHands) PutToolAside(hand);
    for (const Weak<Item>& item : equipped)
        if (SceneObject* bone = item ? BoneOf(item->slotType) : nullptr) Hang(*item, *bone);
}

void EquipmentController::Hang(Item& item, SceneObject& bone) {
    item.Owner().SetParent(&bone, Keep::Local);
    item.Owner().SetLocal({item.offset, item.rotation});
}

SceneObject* EquipmentController::BoneOf(SlotType slot) const {
    switch (slot) {
        case SlotType::RightHand: return rightHand.Get();
        case SlotType::LeftHand: return leftHand.Get();
        case SlotType::LowerChest: return lowerChest.Get();
        case SlotType::Pivot: return &Owner();
        case SlotType::None: break;
    }
    return nullptr;
}

void EquipmentController::Equip(const Ref<WorldObjectSource>& source) { Take(source).Forget(); }

Task<> EquipmentController::Take(Ref<WorldObjectSource> source) {
    // Remembered across the wait: if this is 0 and everything is released during loading,
    // `changes` is 1 on arrival and the item goes straight back to its source.
    int before = changes;
    InstantiationInfo place{Owner().World(), Owner()};
    Weak<SceneObject> object = co_await source->GetWorldObjectAsync(place);
    if (!object) co_return;
    Weak<Item> item = WorldObjectExtensions::GetOrAddComponent<Item>(*object);
    SceneObject* bone = BoneOf(item->slotType);
    if (!bone) Log::Warning("{} has no {} to hold {}.", Owner().Name(), item->slotType, object->Name());
    if (!bone || before != changes) {
        source->Release(*object);
        co_return;
    }
    // None also compares below LeftHand, but it has no bone and was sent back above.
    if (item->slotType == SlotType::LowerChest) PutToolsAside();  // both hands hold it
    else if (item->slotType <= SlotType::LeftHand) PutToolAside(item->slotType);
    item->source = source;
    Hang(*item, *bone);
    object->SetActive(true);
    equipped.push_back(item);
    // The new item brings its own renderers, which must take on the outdoor material, too.
    if (Weak<BaseOutdoorsHandler> look = Owner().Get<BaseOutdoorsHandler>()) look->Dress();
}

void EquipmentController::PutToolsAside() {
    for (SlotType hand : {SlotType::RightHand, SlotType::LeftHand}) PutToolAside(hand);
}

void EquipmentController::PutToolAside(SlotType hand) {
    // Noted even when the bone is missing, so that a later Bind can hide the tools of that hand.
    busyHands.insert(hand);
    SceneObject* bone = BoneOf(hand);
    if (!bone) return;
    for (const Ref<SceneObject>& own : bone->Children()) {
        // Tools that are already inactive are left out, or the release would switch on something
        // that was hidden before.
        if (!own->Active() || own->Get<Item>()) continue;
        own->SetActive(false);
        putAside.push_back(own);
    }
}

Weak<Item> EquipmentController::Disarm(SlotType slot) {
    auto last = std::find_if(equipped.rbegin(), equipped.rend(),
                             [slot](const Weak<Item>& item) { return item && item->slotType == slot; });
    if (last == equipped.rend()) return nullptr;
    Weak<Item> item = *last;
    // A reverse iterator's base() lies one element further on, so it is advanced first: for the
    // last of three items, next(last).base() points to index 2.
    equipped.erase(std::next(last).base());
    item->OnDisarm();
    return item;
}

void EquipmentController::DisarmAndReleaseAll() {
    // Counted even when nothing is held, since an item may still be loading.
    changes++;
    // The list is emptied before any item is released, so code run by OnRelease finds nothing
    // equipped. The newest item goes first.
    std::vector<Weak<Item>> items = std::exchange(equipped, {});
    for (size_t i = items.size(); i-- > 0;)
        if (items[i]) items[i]->Release();
    busyHands.clear();
    for (const Weak<SceneObject>& own : std::exchange(putAside, {}))
        if (own) own->SetActive(true);
}

void EquipState::Enter(SequenceSSM& machine) {
    for (const Ref<WorldObjectSource>& source : sources) agent->EquipmentController()->Equip(source);
    machine.StateCompleted(*this);
}

void DisarmAllState::Enter(SequenceSSM& machine) {
    agent->EquipmentController()->DisarmAndReleaseAll();
    machine.StateCompleted(*this);
}
