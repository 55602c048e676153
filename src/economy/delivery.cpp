/*
 * Gives one part of a purchase and notes it, so that a repeated delivery skips it.
 */
#include "economy/delivery.h"

#include "economy/in_apps.h"
#include "engine/base/log.h"

void Delivery::Part(const std::function<void()>& give) {
    auto tryTo = [&] { return Guard("a part of what was bought", std::source_location::current(), give); };
    Delivery* delivery = running;
    if (!delivery) {
        tryTo();
        return;
    }
    // Parts are known by their order alone: the second part of payment A is A/2. The order must
    // therefore be the same at each delivery.
    std::string note = fmt::format("{}/{}", delivery->id, ++delivery->parts);
    InAppsStatusComponent& notes = *InAppsStatusComponent::Current();
    if (notes.TransactionCompleted(note)) return;
    // This is the running delivery while give runs, so parts within it get notes such as A/2/1.
    Delivery part(note);
    if (tryTo() && part.isWhole) notes.OnTransactionCompleted(note);
    else delivery->isWhole = false;
}
