#pragma once
#include "engine/base/name_hash.h"
#include "engine/content/content.h"

namespace Utilities {

// An asset by the id that saves know: the hash of its name, which stays while the asset is missing. It is looked up
// when first needed. Designers write the name.
template <class T>
class ObjectDatabaseReference {
public:
    ObjectDatabaseReference() = default;
    explicit ObjectDatabaseReference(int32_t id) : id{id} {}
    explicit ObjectDatabaseReference(Ref<T> config) : id{NameHash(config->Name())}, config(std::move(config)) {}
    int32_t ID() const { return id; }
    const Ref<T>& Config() const {
        if (!config) config = Content::Get<T>(Content::NameOf(id));
        return config;
    }
    bool operator==(const ObjectDatabaseReference& other) const { return id == other.id; }

private:
    NameId id;  // first: content writes it as a plain `NameId`
    mutable Ref<T> config;
};

}  // namespace Utilities
