#pragma once
#include <typeinfo>
#include <unordered_map>

#include "core/serialization/type_alias.h"
#include "engine/base/object.h"
#include "engine/base/type_name.h"

// Classes by the numbers under which saves know them: the game's by `TypeAlias`, the library's by `ClassID`.
template <class Id>
class ClassTable {
public:
    struct Class {
        const std::type_info* type;
        Ref<Object> (*create)();
    };

    void Add(Id id, Class added) {
        auto [at, isNew] = classes.try_emplace(id, added);
        if (!isNew && *at->second.type != *added.type)
            throw Error("{} and {} both claim {}. Give each class a number of its own.", TypeName(*at->second.type),
                        TypeName(*added.type), id);
    }
    const Class* Find(Id id) const {
        auto found = classes.find(id);
        return found == classes.end() ? nullptr : &found->second;
    }
    // None for a number without a class.
    Ref<Object> Create(Id id) const {
        const Class* found = Find(id);
        return found ? found->create() : nullptr;
    }
    auto begin() const { return classes.begin(); }
    auto end() const { return classes.end(); }

private:
    std::unordered_map<Id, Class> classes;
};

namespace TypeUtilities {
ClassTable<TypeAlias>& Classes();

// A new object of the class behind the number, made by its constructor; none for a number without a class.
inline Ref<Object> GetTypeAliasInstance(TypeAlias alias) { return Classes().Create(alias); }
}  // namespace TypeUtilities

// The object as a T: a wrong class is a mistake, no object at all is not.
template <class T>
Ref<T> CastTo(const Ref<Object>& object) {
    if (!object) return nullptr;
    Object& found = *object;
    if (T* cast = dynamic_cast<T*>(&found)) return Ref<T>(cast);
    throw Error("{} is no {}.", TypeName(typeid(found)), TypeName<T>());
}
