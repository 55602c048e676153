#pragma once
#include <typeindex>
#include <unordered_map>

#include "engine/flow/observable.h"

// Carries messages between parts that do not know each other, by their exact class.
class MessageBroker : public Object {
public:
    template <class M>
    void Publish(const M& message) {
        auto found = streams.find(typeid(M));
        if (found != streams.end()) static_cast<detail::Source&>(*found->second).Publish(&message);
    }
    template <class M>
    Observable<M> Receive() const {
        Ref<detail::Stream>& stream = streams[typeid(M)];
        if (!stream) stream = NewStream();
        return Observable<M>([stream](detail::Receiver to) { return stream->Connect(std::move(to)); });
    }
    void Clear();  // ends all subscriptions
    void Close();  // ends all subscriptions, and what is asked for later stays silent
    ~MessageBroker() override { Close(); }

private:
    Ref<detail::Stream> NewStream() const;
    mutable std::unordered_map<std::type_index, Ref<detail::Stream>> streams;
    bool closed = false;
};
