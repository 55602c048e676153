/*
 * Makes and ends the streams: `Clear` empties the map first, so later receivers get new streams,
 * while `Close` leaves closed ones in place.
 */
#include "engine/flow/message_broker.h"

Ref<detail::Stream> MessageBroker::NewStream() const {
    Ref<detail::Source> made = Make<detail::Source>();
    if (closed) made->Close();
    return made;
}

void MessageBroker::Clear() {
    auto ending = std::exchange(streams, {});
    for (auto& [type, stream] : ending) static_cast<detail::Source&>(*stream).Close();
}

void MessageBroker::Close() {
    closed = true;
    for (auto& [type, stream] : streams) static_cast<detail::Source&>(*stream).Close();
}
