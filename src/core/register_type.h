#pragma once
// For the .cpp files that register classes. Heavy: keep it out of headers.
#include "core/ecs/component.h"
#include "core/library/object_database_reference.h"
#include "core/library/serializer.h"
#include "core/serialization/type_utilities.h"
#include "engine/content/register.h"

// Makes a class known to saves by its TYPE_ALIAS and, when designers write it, to content by its name.
template <class T>
void RegisterType() {
    if constexpr (detail::HasFields<T> || std::derived_from<T, Behaviour>) Register<T>();
    if constexpr (std::derived_from<T, ReadOnlyComponent>) Component::ReadOnlyAliases().insert(T::ClassAlias);
    if constexpr (!std::derived_from<T, Behaviour>)  // those come with their scene objects
        TypeUtilities::Classes().Add(T::ClassAlias, {&typeid(T), [] { return Ref<Object>(Make<T>()); }});
}

// The same for a class of the library, which saves know by an id of their own.
template <class T>
void RegisterType(Utilities::ClassID id) {
    if constexpr (detail::HasFields<T>) Register<T>();
    Utilities::Serializer::Classes().Add(id, {&typeid(T), [] { return Ref<Object>(Make<T>()); }});
}

template <class T>
struct detail::Chooser<Utilities::ObjectDatabaseReference<T>> {
    struct Type final : NameIdType {
        void Read(const Json& json, void* field, ReadContext& context) const override {
            NameIdType::Read(json, field, context);
            ExpectAsset<T>(json);
        }
    };
    static const FieldType& Get() {
        static const Type type;
        return type;
    }
};
