/*
 * Holds the behaviours to be called in three lists, whose Refs keep them alive while listed.
 * `Behaviour::SwitchOn` queues those not yet started through `AwaitStart`; `RunStarts` starts them
 * and merges them into both update lists, which `CallAll` walks and thins out.
 */
#include "engine/scene/scene_loop.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/type_name.h"

namespace {
using Calls = std::vector<Ref<Behaviour>>;
Calls starting, updating, updatingLate;

// Sorted by age, whenever they were switched on first.
template <class Older>
void Merge(Calls& calls, const Calls& more, Older older) {
    size_t before = calls.size();
    calls.insert(calls.end(), more.begin(), more.end());
    // Both halves must be sorted already: ages 1, 4 and 2, 7 become 1, 2, 4, 7.
    std::inplace_merge(calls.begin(), calls.begin() + ptrdiff_t(before), calls.end(), older);
}
}  // namespace

void SceneLoop::AwaitStart(Behaviour& behaviour) { starting.push_back(Ref(behaviour)); }

void SceneLoop::RunStarts() {
    if (starting.empty()) return;
    Calls started;
    // The queue is emptied first, so whoever is switched on by an `OnStart` waits for the next
    // run. One switched off and on again stands here twice, and `started` stops the second call;
    // one still off is queued again by its next `SwitchOn`.
    for (const Ref<Behaviour>& behaviour : std::exchange(starting, {})) {
        if (!behaviour->on || behaviour->started) continue;
        behaviour->started = true;
        Guard(TypeName(typeid(*behaviour)) + "::OnStart", {}, [&] { behaviour->OnStart(); });
        started.push_back(behaviour);
    }
    auto older = [](const Ref<Behaviour>& a, const Ref<Behaviour>& b) { return a->age < b->age; };
    std::sort(started.begin(), started.end(), older);
    Merge(updating, started, older);
    Merge(updatingLate, started, older);
}

void SceneLoop::CallAll(Calls& calls, const char* name, void (Behaviour::*method)(float), bool Behaviour::*wanted,
                        float seconds) {
    // The base methods clear the wanted flag, so a class without its own is called once and then
    // dropped. One merely switched off stays listed.
    auto idle = [wanted](const Ref<Behaviour>& one) { return one->ended || !((*one).*wanted); };
    bool anyIdle = false;
    for (const Ref<Behaviour>& behaviour : calls) {
        if (behaviour->on) {
            try {
                (*behaviour.*method)(seconds);
            } catch (...) {
                ReportException(TypeName(typeid(*behaviour)) + name);
            }
        }
        anyIdle |= idle(behaviour);
    }
    if (anyIdle) std::erase_if(calls, idle);
}

void SceneLoop::RunUpdates(float seconds) {
    CallAll(updating, "::OnUpdate", &Behaviour::OnUpdate, &Behaviour::wantsUpdate, seconds);
}

void SceneLoop::RunLateUpdates(float seconds) {
    CallAll(updatingLate, "::OnLateUpdate", &Behaviour::OnLateUpdate, &Behaviour::wantsLateUpdate, seconds);
}

void SceneLoop::Start() { Stop(); }

void SceneLoop::Stop() {
    while (!SceneObject::Roots().empty()) Destroy(*SceneObject::Roots().back());
    starting.clear();
    updating.clear();
    updatingLate.clear();
}
