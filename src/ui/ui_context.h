#pragma once
#include <any>

#include "engine/base/object.h"

// What a screen is shown with: a plain value, or an object by `Ref`. Nothing, when the screen needs none.
class UiContext {
public:
    UiContext() = default;
    template <class T>
        requires(!std::same_as<T, UiContext>)
    UiContext(T value) : value(std::move(value)) {}
    template <class T>
    UiContext(const Ref<T>& object) {
        if (object) value = As<Object>(object);
    }

    // Into `to` when it is one: a value of exactly this type, an object of this class or interface.
    template <class T>
    bool Get(T& to) const {
        const T* found = std::any_cast<T>(&value);
        if (found) to = *found;
        return found;
    }
    template <class T>
    bool Get(Ref<T>& to) const {
        const Ref<Object>* found = std::any_cast<Ref<Object>>(&value);
        if (found) to = As<T>(*found);
        return found && to;
    }
    bool IsEmpty() const { return !value.has_value(); }

private:
    std::any value;
};
