/*
 * Copies a tracker prototype and lets the copy report item amount changes through SendMessage.
 */
#include "services/item_tracker.h"

#include "core/library/messengers.h"

Ref<AnalyticsItemTracker> AnalyticsItemTracker::Open(const AnalyticsItemTracker& prototype,
                                                     Ref<IAnalyticsItemSource> source) {
    using Utilities::ItemAmountChangedMessage;
    Ref<AnalyticsItemTracker> scope = Copy(prototype);
    // The callback holds self as a plain pointer: a Ref would make the scope own itself through
    // its subscription.
    scope->sub = Utilities::GlobalMessenger<ItemAmountChangedMessage>::Listen().Subscribe(
        [self = scope.Get(), source](const ItemAmountChangedMessage& granted) {
            self->SendMessage(*source, *granted.item, granted.delta);
        });
    return scope;
}
