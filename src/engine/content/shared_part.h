#pragma once
#include "engine/content/content.h"

// What a file holds whose object is no asset: all who name the file share the object.
class SharedPart : public Asset {
public:
    explicit SharedPart(Ref<Object> part) : part(std::move(part)) {}
    const Ref<Object> part;
};

// A new object of the same class with the same field values. What it refers to is shared.
Ref<Object> CopyObject(const Object& original);
template <class T>
Ref<T> CopyPart(const T& original) {
    return As<T>(CopyObject(original));
}
