/*
 * Makes buttons deaf for a moment after they change, by a countdown that holds the `CanvasGroup`
 * not interactable until it runs out. `GuardMovedButtons` starts it when a button has moved, and
 * `OnceFingerRests` offers the same wait for a single call.
 */
#include "ui/tap_guard.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/flow/loop.h"
#include "engine/input/input.h"

void TapGuard::Begin() {
    Pause();
    // After `Pause()`, which clears it.
    isForRest = true;
}

void TapGuard::Pause() {
    left = rest;
    isForRest = false;
    Owner().Get<CanvasGroup>()->interactable = false;
}

void TapGuard::OnUpdate(float seconds) {
    if (left <= 0) return;
    // With a rest of 0.4 seconds, a press after 0.3 starts the whole 0.4 again; after a mere
    // `Pause` it does not.
    left = isForRest && Input::PointerDown() ? rest : left - seconds;
    if (left <= 0) End();
}

void TapGuard::End() {
    left = 0;
    Owner().Get<CanvasGroup>()->interactable = true;
}

static void AddButtons(const SceneObject& column, std::vector<Weak<SceneObject>>& buttons) {
    for (const Ref<SceneObject>& one : column.Children())
        if (one->Get<LayoutGroup>()) AddButtons(*one, buttons);  // a column in a column
        else if (one->ActiveInHierarchy()) buttons.emplace_back(one.Get());
}

void GuardMovedButtons::OnUpdate(float) {
    now.clear();
    AddButtons(Owner(), now);
    size_t kept = std::min(now.size(), seen.size());  // whatever comes or goes behind them moves none
    // From A, B, C to A, C the second place differs and the guard begins; from A, B to A, B, C it
    // does not. In the first frame there is nothing to compare.
    if (!std::equal(now.begin(), now.begin() + kept, seen.begin())) Owner().Get<TapGuard>()->Begin();
    std::swap(seen, now);
}

Subscription OnceFingerRests(std::function<void()> call) {
    constexpr float rest = 0.4f;
    auto rests = [left = rest](float seconds) mutable {
        left = Input::PointerDown() ? rest : left - seconds;
        return left <= 0;
    };
    return Loop::On(Phase::Update).Filter(rests).Take(1).Subscribe(std::move(call));
}
