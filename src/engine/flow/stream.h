#pragma once
#include <functional>
#include <source_location>
#include <vector>

#include "engine/flow/subscription.h"

// The untyped half of `Observable`, so that each type of value costs only a cast.
namespace detail {

struct Receiver {
    void Hear(const void* value) const;  // guarded: for values said outside a delivery
    std::function<void(const void*)> next;
    std::function<void()> completed;
    std::source_location place;  // where `Subscribe` was called, for the log
};

class Stream : public Object {
public:
    virtual Subscription Connect(Receiver receiver) = 0;
};

// A stream made from another by an operator.
class DerivedStream : public Stream {
public:
    explicit DerivedStream(std::function<Subscription(Receiver)> connect) : connect(std::move(connect)) {}
    Subscription Connect(Receiver receiver) override { return connect(std::move(receiver)); }

private:
    std::function<Subscription(Receiver)> connect;
};

// The stream behind a `Subject` or a `Reactive`: a list of subscribers.
//
// Inside a delivery everybody may subscribe, end and publish: whoever comes new waits for the next value,
// whoever ended hears nothing more, and a value published meanwhile is delivered completely first.
class Source : public Stream {
public:
    Subscription Connect(Receiver receiver) override;
    void Publish(const void* value);
    void Complete();  // tells the subscribers that nothing more will come
    void Close();     // lets them go without a word
    // Set by a `Reactive`: says the present value to a new subscriber. Newer values then overtake older ones.
    std::function<void(const Receiver&)> sayPresent;

private:
    struct Slot;
    void Sweep();
    std::vector<Ref<Slot>> slots;
    int delivering = 0;
    unsigned newest = 0;  // counts the values, so that a delivery sees that it was overtaken
    bool closed = false, ended = false;
};

// Ends what it holds; for operators that need several connections, or that end themselves.
class Link : public Connection {
public:
    void End() override {
        over = true;
        held.Close();
    }
    Subscriptions held;
};

}  // namespace detail
