#pragma once
#include <vector>

#include "engine/base/object.h"

// What a subscription ends: a subscriber's place in a stream, a timer, a group of others.
class Connection : public Object {
public:
    virtual void End() = 0;  // harmless when ended already, also from inside its own callback
    bool over = false;       // nothing will come any more: groups may let go of it
};

// One running callback; ends when this dies. Keep it in a `Subscriptions` member of whatever the callback uses.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(Ref<Connection> connection) : connection(std::move(connection)) {}
    Subscription(Subscription&&) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept {
        Subscription old(std::exchange(connection, std::move(other.connection)));
        return *this;
    }
    ~Subscription() { End(); }
    void End() {
        if (Ref<Connection> ending = std::exchange(connection, {})) ending->End();
    }
    explicit operator bool() const { return bool(connection); }
    bool Over() const { return !connection || connection->over; }

private:
    Ref<Connection> connection;
};

// A group of subscriptions that end together.
class Subscriptions {
public:
    Subscriptions() = default;
    Subscriptions(const Subscriptions&) {}  // a copy of the owner has made none yet
    Subscriptions& operator=(const Subscriptions&) { return *this; }
    ~Subscriptions() { Close(); }
    void operator+=(Subscription one);
    void Clear();  // ends all; can be used again
    void Close();  // ends all, and at once whatever is added later
    bool Closed() const { return closed; }

private:
    std::vector<Subscription> all;
    bool closed = false;
};
