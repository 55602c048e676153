#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <utility>
#include <vector>

#include "engine/flow/fwd.h"
#include "engine/flow/stream.h"

// The value of streams that only say "now".
struct Unit {
    bool operator==(const Unit&) const = default;
};

double FrameTime();  // seconds: the sum of frame lengths

// Values over time. Delivery is synchronous and in order of subscription. Copies are the same stream.
//   subscriptions += wallet.OnCash().Subscribe([this](float cash) { Show(cash); });
template <class T = Unit>
class Observable {
public:
    Observable() = default;
    Observable(const Observable& other) : stream(other.Stream()) {}
    Observable& operator=(const Observable& other) {
        stream = other.Stream();
        return *this;
    }
    explicit Observable(std::function<Subscription(detail::Receiver)> connect)
        : stream(Make<detail::DerivedStream>(std::move(connect))) {}
    virtual ~Observable() = default;

    // `next` takes the value, or nothing.
    template <class Next>
    Subscription Subscribe(Next next, std::function<void()> completed = {},
                           std::source_location place = std::source_location::current()) const {
        return Stream()->Connect({Untyped(std::move(next)), std::move(completed), place});
    }

    template <class Convert>
    auto Map(Convert convert) const {
        using U = std::decay_t<std::invoke_result_t<Convert, const T&>>;
        return Observable<U>([source = Stream(), convert](detail::Receiver to) {
            auto next = [next = std::move(to.next), convert](const void* value) {
                U converted = convert(*static_cast<const T*>(value));
                next(&converted);
            };
            return source->Connect({next, std::move(to.completed), to.place});
        });
    }
    Observable Filter(std::function<bool(const T&)> passes) const {
        return Passing([passes](const T& value) { return passes(value); });
    }
    Observable StartWith(T first) const {
        return Observable([source = Stream(), first](detail::Receiver to) {
            to.Hear(&first);
            return source->Connect(std::move(to));
        });
    }
    Observable Skip(int count) const {
        return Passing([count](const T&) mutable { return count-- <= 0; });
    }
    // Lets one value through, then none for so long.
    Observable Throttle(double seconds) const {
        return Passing([seconds, open = -1.0](const T&) mutable {
            if (FrameTime() < open) return false;
            open = FrameTime() + seconds;
            return true;
        });
    }
    Observable Take(int count) const;  // completes after so many values
    template <class U>
    Observable Until(const Observable<U>& end) const;  // completes when `end` speaks
    Task<T> Next(CancelToken cancel) const;            // needs task.h
    Task<T> Next() const;

    // For operators; made on first use, since most streams never find a subscriber.
    virtual const Ref<detail::Stream>& Stream() const {
        if (!stream) stream = Make<detail::Source>();
        return stream;
    }

protected:
    mutable Ref<detail::Stream> stream;

private:
    template <class Next>
    static std::function<void(const void*)> Untyped(Next next) {
        return [next = std::move(next)](const void* value) mutable {
            if constexpr (std::is_invocable_v<Next&, const T&>) next(*static_cast<const T*>(value));
            else next();
        };
    }
    // Each subscriber gets its own copy of `passes` and of what it counts.
    template <class Passes>
    Observable Passing(Passes passes) const {
        return Observable([source = Stream(), passes](detail::Receiver to) {
            auto next = [next = std::move(to.next), passes](const void* value) mutable {
                if (passes(*static_cast<const T*>(value))) next(value);
            };
            return source->Connect({next, std::move(to.completed), to.place});
        });
    }
};

// A stream with its speaker; the owner keeps it and hands it out as an `Observable`.
template <class T = Unit>
class Subject : public Observable<T> {
public:
    Subject() = default;
    Subject(const Subject&) : Observable<T>() {}  // a copied owner speaks for itself
    Subject& operator=(const Subject&) { return *this; }
    ~Subject() override {
        if (this->stream) Speaker().Close();
    }
    void Publish(const T& value = {}) {
        if (this->stream) Speaker().Publish(&value);
    }
    void Complete() {
        this->Stream();
        Speaker().Complete();
    }

private:
    detail::Source& Speaker() { return static_cast<detail::Source&>(*this->stream); }
};

// A value that tells of its changes: a new subscriber hears the present value at once.
// A copy takes the value, not the subscribers.
template <class T>
class Reactive : public Observable<T> {
public:
    Reactive(T value = {}) : value(std::move(value)) {}
    Reactive(const Reactive& other) : Observable<T>(), value(other.value) {}
    Reactive& operator=(const Reactive& other) { return *this = other.value; }
    ~Reactive() override {
        if (this->stream) Speaker().Close();
    }
    const T& Value() const { return value; }
    Reactive& operator=(T next) {
        if (value == next) return *this;
        value = std::move(next);
        Notify();
        return *this;
    }
    // Says the value again, changed or not.
    void Notify() {
        if (!this->stream) return;
        T said = value;  // a subscriber may change it while others still listen
        Speaker().Publish(&said);
    }
    const Ref<detail::Stream>& Stream() const override {
        if (!this->stream) {
            Observable<T>::Stream();
            Speaker().sayPresent = [this](const detail::Receiver& to) {
                T said = value;
                to.next(&said);
            };
        }
        return this->stream;
    }

private:
    detail::Source& Speaker() const { return static_cast<detail::Source&>(*this->stream); }
    T value;
};

template <class T>
Observable<T> Observable<T>::Take(int count) const {
    return Observable([source = Stream(), count](detail::Receiver to) {
        if (count <= 0) {
            if (to.completed) to.completed();
            return Subscription();
        }
        Ref<detail::Link> link = Make<detail::Link>();
        detail::Link* self = link.Get();  // the connection below dies with the link, so this cannot dangle
        auto next = [self, to, left = count](const void* value) mutable {
            if (left <= 0) return;  // counted before the call: it may publish the next value
            bool last = --left == 0;
            Ref<detail::Link> alive(self);
            to.next(value);
            if (!last || self->over) return;
            if (to.completed) to.completed();
            self->End();
        };
        link->held += source->Connect({next, to.completed, to.place});
        return Subscription(link);
    });
}

template <class T>
template <class U>
Observable<T> Observable<T>::Until(const Observable<U>& end) const {
    return Observable([source = Stream(), stop = end.Stream()](detail::Receiver to) {
        Ref<detail::Link> link = Make<detail::Link>();
        detail::Link* self = link.Get();
        auto finish = [self, completed = to.completed](const void*) {
            if (self->over) return;
            Ref<detail::Link> alive(self);
            self->End();
            if (completed) completed();
        };
        link->held += stop->Connect({finish, {}, to.place});
        if (!link->over) link->held += source->Connect({to.next, [finish] { finish(nullptr); }, to.place});
        return Subscription(link);
    });
}

// Every value of every stream; completes with the last of them.
template <class T>
Observable<T> Merge(std::vector<Observable<T>> streams) {
    return Observable<T>([streams = std::move(streams)](detail::Receiver to) {
        Ref<detail::Link> link = Make<detail::Link>();
        // One receiver for all of them: it may count what it hears.
        auto next = [shared = std::make_shared<decltype(to.next)>(to.next)](const void* value) { (*shared)(value); };
        auto completed = [left = std::make_shared<size_t>(streams.size()), done = to.completed] {
            if (--*left == 0 && done) done();
        };
        for (const Observable<T>& one : streams) link->held += one.Stream()->Connect({next, completed, to.place});
        return Subscription(link);
    });
}
