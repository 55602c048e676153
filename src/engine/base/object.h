#pragma once
#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

class Object;

namespace detail {
// Outlives its object, so that a `Weak` can ask whether the object still counts as living.
struct Life {
    bool alive = true;
    int watchers = 0;
};
inline void Keep(const Object* object);
inline void Release(const Object* object);
Life* Watch(const Object* object);
void Unwatch(Life* life);
[[noreturn]] void ThrowNullReference(const std::type_info& type);
template <class T>
const Object* ObjectBehind(T* pointer) {
    if constexpr (std::derived_from<std::remove_cv_t<T>, Object>) return pointer;
    else return dynamic_cast<const Object*>(pointer);  // an interface
}
}  // namespace detail

// Base of everything that is shared: counted, on the main thread only.
// `Ref` owns, `Weak` refers; both throw `NullReference` where a raw pointer would crash.
class Object {
public:
    virtual ~Object();
    Object(const Object&) : Object() {}  // a copy has its own owners
    Object& operator=(const Object&) { return *this; }

protected:
    Object() = default;
    // From now on every `Weak` to this reads as none, though the memory may live on.
    void EndLife();

private:
    friend void detail::Keep(const Object*);
    friend void detail::Release(const Object*);
    friend detail::Life* detail::Watch(const Object*);
    mutable int owners = 1;  // the first is the maker: `Make`, or the scope of a local object
    mutable detail::Life* life = nullptr;
};

inline void detail::Keep(const Object* object) {
    if (object) object->owners++;
}
inline void detail::Release(const Object* object) {
    if (object && --object->owners == 0) delete object;
}

template <class T>
class Weak;

// Owns an object together with the other `Ref`s to it. T may be an interface, or only declared so far.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(T* to) : pointer(to), object(to ? detail::ObjectBehind(to) : nullptr) { detail::Keep(object); }
    explicit Ref(T& to) : Ref(&to) {}
    Ref(const Ref& other) : pointer(other.pointer), object(other.object) { detail::Keep(object); }
    Ref(Ref&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), object(std::exchange(other.object, nullptr)) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : pointer(other.pointer), object(other.object) {
        detail::Keep(object);
    }
    ~Ref() { detail::Release(object); }
    Ref& operator=(Ref other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(object, other.object);
        return *this;
    }

    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!pointer) detail::ThrowNullReference(typeid(T));
        return *pointer;
    }
    T* Get() const { return pointer; }
    explicit operator bool() const { return pointer; }
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return object == other.object;
    }
    bool operator==(std::nullptr_t) const { return !pointer; }

private:
    template <class U>
    friend class Ref;
    template <class U>
    friend class Weak;
    template <class U, class... Args>
    friend Ref<U> Make(Args&&... args);
    T* pointer = nullptr;
    const Object* object = nullptr;
};

template <class T, class... Args>
Ref<T> Make(Args&&... args) {
    Ref<T> made;
    made.pointer = new T(std::forward<Args>(args)...);  // born with one owner: this one
    made.object = made.pointer;
    return made;
}

// The same object by another of its types; none when it has not that type.
template <class U, class T>
Ref<U> As(const Ref<T>& ref) {
    return Ref<U>(dynamic_cast<U*>(ref.Get()));
}

// Refers to an object without keeping it; reads as none once it is gone or destroyed in the scene.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* to) : pointer(to), life(to ? detail::Watch(detail::ObjectBehind(to)) : nullptr) {}
    Weak(T& to) : Weak(&to) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Weak(const Ref<U>& to) : pointer(to.pointer), life(to.object ? detail::Watch(to.object) : nullptr) {}
    Weak(const Weak& other) : pointer(other.pointer), life(other.life) {
        if (life) life->watchers++;
    }
    Weak(Weak&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), life(std::exchange(other.life, nullptr)) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Weak(const Weak<U>& other) : pointer(other.Get()), life(pointer ? other.life : nullptr) {
        if (life) life->watchers++;
    }
    ~Weak() {
        if (life) detail::Unwatch(life);
    }
    Weak& operator=(Weak other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(life, other.life);
        return *this;
    }

    T* Get() const { return life && life->alive ? pointer : nullptr; }
    T& operator*() const {
        T* found = Get();
        if (!found) detail::ThrowNullReference(typeid(T));
        return *found;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return Get(); }
    template <class U>
    bool operator==(const Weak<U>& other) const {
        return Get() && other.Get() ? life == other.life : !Get() && !other.Get();
    }
    bool operator==(std::nullptr_t) const { return !Get(); }

private:
    template <class U>
    friend class Weak;
    T* pointer = nullptr;
    detail::Life* life = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<const void*>()(ref.Get()); }
};
