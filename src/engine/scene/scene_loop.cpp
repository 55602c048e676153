#include "engine/scene/scene_loop.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/type_name.h"

namespace {
using Calls = std::vector<Ref<Behaviour>>;
Calls starting, updating, updatingLate;

// Sorted by age, whenever it was switched on first.
template <class Age>
void Insert(Calls& calls, const Ref<Behaviour>& behaviour, Age age) {
    auto younger = [&](uint64_t mine, const Ref<Behaviour>& other) { return mine < age(*other); };
    calls.insert(std::upper_bound(calls.begin(), calls.end(), age(*behaviour), younger), behaviour);
}
}  // namespace

void SceneLoop::AwaitStart(Behaviour& behaviour) { starting.push_back(Ref(behaviour)); }

void SceneLoop::RunStarts() {
    auto age = [](const Behaviour& behaviour) { return behaviour.age; };
    for (const Ref<Behaviour>& behaviour : std::exchange(starting, {})) {
        if (!behaviour->on || behaviour->started) continue;
        behaviour->started = true;
        Guard(TypeName(typeid(*behaviour)) + "::OnStart", {}, [&] { behaviour->OnStart(); });
        Insert(updating, behaviour, age);
        Insert(updatingLate, behaviour, age);
    }
}

void SceneLoop::CallAll(Calls& calls, const char* name, void (Behaviour::*method)(float), bool Behaviour::*wanted,
                        float seconds) {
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
