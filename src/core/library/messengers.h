#pragma once
#include "engine/flow/observable.h"
#include "engine/scene/wired_event.h"

namespace Utilities {

// One stream for each type of message, for the whole program.
template <class T>
class GlobalMessenger {
public:
    static Observable<T>& Listen() { return Bus(); }
    static void Send(const T& message) { Bus().Publish(message); }

private:
    static Subject<T>& Bus() {
        static Subject<T> bus;
        return bus;
    }
};

// For behaviours that answer messages from below.
template <class T>
class IMessageHandler {
public:
    virtual void OnMessage(const T& message) = 0;

protected:
    ~IMessageHandler() = default;
};

// Only the nearest object with a handler hears the message, the start included.
template <class T>
void SendHierarchy(const SceneObject& from, const T& message) {
    SendUp<IMessageHandler<T>>(from, [&](IMessageHandler<T>& handler) { handler.OnMessage(message); });
}

}  // namespace Utilities
