#include "engine/flow/subscription.h"

void Subscriptions::operator+=(Subscription one) {
    if (closed) return;
    if (all.size() == all.capacity()) std::erase_if(all, [](const Subscription& old) { return old.Over(); });
    all.push_back(std::move(one));
}

void Subscriptions::Clear() {
    // An ending callback may add to this group or clear it again.
    std::vector<Subscription> ending = std::exchange(all, {});
    for (Subscription& one : ending) one.End();
}

void Subscriptions::Close() {
    closed = true;
    Clear();
}
