/*
 * Keeps the subscribers of a stream as slots and runs their callbacks guarded. During a delivery
 * slots are only marked as over, since erasing would shift the indexes; the outermost `Publish`
 * sweeps them afterwards. `Complete` tells the subscribers of the end, `Close` drops them
 * silently, and both are final.
 */
#include "engine/flow/stream.h"

#include "engine/base/log.h"

namespace detail {

void Receiver::Hear(const void* value) const {
    Guard("a subscriber", place, [&] { next(value); });
}

struct Source::Slot : Connection {
    void End() override {
        over = true;
        if (running == 0) receiver = {};  // a running callback must not lose its captures
    }
    template <class Call>
    void Run(const char* what, Call&& call) {
        // A count, not a flag: a callback that publishes may be entered again before it returns.
        running++;
        Guard(what, receiver.place, call);
        running--;
        if (over && running == 0) receiver = {};
    }

    Receiver receiver;
    int running = 0;
};

Subscription Source::Connect(Receiver receiver) {
    Ref<Slot> slot = Make<Slot>();
    slot->receiver = std::move(receiver);
    // Whoever comes after `Complete` still hears of the end, but gets an empty subscription.
    if (ended && slot->receiver.completed) slot->Run("the end of a stream", slot->receiver.completed);
    if (closed) return {};
    // Sweeping only when the vector is full spares a search on each new subscription.
    if (delivering == 0 && slots.size() == slots.capacity()) Sweep();
    slots.push_back(slot);  // first: hearing the present value it may set the next one
    if (sayPresent) slot->Run("a subscriber", [&] { sayPresent(slot->receiver); });
    return Subscription(slot);
}

void Source::Publish(const void* value) {
    if (slots.empty() || closed) return;
    Ref<Source> alive(this);  // a subscriber may destroy the owner
    unsigned mine = ++newest;
    delivering++;
    // `count` is fixed beforehand, so newcomers wait. `closed` is asked each round because
    // `Complete` empties `slots` even during a delivery.
    for (size_t i = 0, count = slots.size(); i < count && !closed; i++) {
        if (slots[i]->over) continue;
        Ref<Slot> slot = slots[i];
        slot->Run("a subscriber", [&] { slot->receiver.next(value); });
        // If the first of two subscribers sets 2 while hearing 1, both hear 2 inside that call,
        // and the second never hears 1.
        if (sayPresent && newest != mine) break;  // all have heard the newer value
    }
    if (--delivering == 0) Sweep();
}

void Source::Complete() {
    if (closed) return;
    Ref<Source> alive(this);
    std::vector<Ref<Slot>> hearing = std::exchange(slots, {});
    closed = ended = true;
    for (const Ref<Slot>& slot : hearing) {
        if (!slot->over && slot->receiver.completed) slot->Run("the end of a stream", slot->receiver.completed);
        slot->End();
    }
}

void Source::Close() {
    closed = true;
    if (delivering == 0) Sweep();
}

void Source::Sweep() {
    if (!closed) {
        std::erase_if(slots, [](const Ref<Slot>& slot) { return slot->over; });
        return;
    }
    for (const Ref<Slot>& slot : std::exchange(slots, {})) slot->End();
}

}  // namespace detail
