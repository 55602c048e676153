#pragma once
// For the .cpp files that register classes. Heavy: keep it out of headers.
#include "core/ecs/component.h"
#include "core/library/object_database_reference.h"
#include "core/serialization/type_utilities.h"
#include "engine/content/register.h"

// Makes a class known to saves, by its TYPE_ALIAS, and to content, by its name.
template <class T>
void RegisterType() {
    Register<T>();
    if constexpr (std::derived_from<T, ReadOnlyComponent>) Component::ReadOnlyAliases().insert(T::ClassAlias);
    if constexpr (!std::derived_from<T, Behaviour>)  // those come with their scene objects
        TypeUtilities::Classes().Add(T::ClassAlias, {&typeid(T), [] { return Ref<Object>(Make<T>()); }});
}

template <class T>
struct detail::Chooser<Utilities::ObjectDatabaseReference<T>> : detail::Chooser<NameId> {};
