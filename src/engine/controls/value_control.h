#pragma once
#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"

// A control that holds a value. The field may be written directly: that is shown, but tells nobody.
template <class T>
class ValueControl : public Behaviour {
public:
    T value{};
    void Set(T to) {  // tells the subscribers
        if (value == to) return;
        value = std::move(to);
        Show();
        onChange.Publish(value);
    }
    Observable<T>& OnChange() { return onChange; }

protected:
    virtual void Show() = 0;  // brings the look in line with the value
    void OnEnable() override { Show(); }
    void OnLateUpdate(float) override { Show(); }

private:
    Subject<T> onChange;
};
