#pragma once
#include "engine/base/type_name.h"
#include "engine/content/content.h"

namespace Utilities {

// One object for each type, at hand everywhere. Whoever registers an object takes it out again when it goes.
class ServicesRegistry {
public:
    // By exactly this type. Settings need no registration: the asset named as its class is loaded when first asked for.
    template <class T>
    static const Ref<T>& Get() {
        Ref<T>& slot = Slot<T>();
        if constexpr (std::derived_from<T, Asset>)
            if (!slot) slot = Content::Get<T>(TypeName<T>());
        return slot;
    }
    template <class T>
    static void Register(Ref<T> service) {
        Slot<T>() = std::move(service);
    }
    template <class T>
    static void Unregister() {
        Slot<T>() = nullptr;
    }

private:
    template <class T>
    static Ref<T>& Slot() {
        static auto* slot = new Ref<T>;  // never destroyed: services outlive whatever static asks for them
        return *slot;
    }
};

}  // namespace Utilities
