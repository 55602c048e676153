/*
 * Turns C++ classes into ClassInfo records that content can look up, and carries values between
 * JSON text and C++ types. Register makes one sample object and lets its VisitFields and
 * VisitCalls hand their members to collectors, which append them to the record before AddClass
 * takes it. FromJson and ToJson need no registered class: both go through TypeOf.
 */
#pragma once
// For the .cpp files that register classes, and for those that read or write JSON. Heavy: keep it out of headers.
#include "engine/base/log.h"
#include "engine/content/field_types.h"

namespace detail {

struct CallCollector {
    std::vector<CallInfo>& calls;
    template <class C, class Result>
    void operator()(std::string_view name, Result (C::*method)()) {
        // The cast to a reference throws std::bad_cast when the object is of another class.
        calls.push_back(
            {name, CallKind::Nothing, [method](Object& on, std::string_view) { (dynamic_cast<C&>(on).*method)(); }});
    }
    template <class C, class Result, class Argument>
    void operator()(std::string_view name, Result (C::*method)(Argument)) {
        using A = std::decay_t<Argument>;
        if constexpr (std::is_same_v<A, bool>) {
            // Just the exact text "true" gives true; "True" and "1" give false.
            calls.push_back({name, CallKind::Bool, [method](Object& on, std::string_view with) {
                                 (dynamic_cast<C&>(on).*method)(with == "true");
                             }});
        } else if constexpr (std::is_arithmetic_v<A>) {
            // The number passes through double, so "2.7" calls a method that takes an int with 2.
            // Text that is no number makes std::stod throw.
            calls.push_back({name, CallKind::Number, [method](Object& on, std::string_view with) {
                                 (dynamic_cast<C&>(on).*method)(A(std::stod(std::string(with))));
                             }});
        } else {
            calls.push_back({name, CallKind::Text,
                             [method](Object& on, std::string_view with) { (dynamic_cast<C&>(on).*method)(A(with)); }});
        }
    }
};

template <class T>
concept HasCalls = requires(T& value, CallCollector& collector) { value.VisitCalls(collector); };

}  // namespace detail

// Makes a class known to content: its name there is its own name without the namespace.
template <class T>
void Register() {
    ClassInfo info;
    info.name = TypeName<T>();
    info.type = &typeid(T);
    info.isBehaviour = std::derived_from<T, Behaviour>;
    // An abstract class is still added, but without create, fields or calls; TemplateReader tests
    // create to refuse it.
    if constexpr (!std::is_abstract_v<T>) {
        info.create = [] { return Ref<Object>(Make<T>()); };
        Ref<T> sample = Make<T>();
        if constexpr (detail::HasFields<T>) {
            detail::FieldCollector collector{static_cast<const Object*>(sample.Get()), info.fields};
            sample->VisitFields(collector);
        }
        if constexpr (detail::HasOnRead<T>)
            info.onRead = [](const Object& read) { dynamic_cast<const T&>(read).OnRead(); };
        if constexpr (detail::HasCalls<T>) {
            detail::CallCollector collector{info.calls};
            sample->VisitCalls(collector);
        }
    }
    AddClass(std::move(info));
}

template <class... T>
void RegisterAll() {
    (Register<T>(), ...);
}

// For data of others: missing and unknown fields are no error, broken text reads as nothing.
template <class T>
std::optional<T> FromJson(std::string_view text) {
    // A failure halfway drops the partly filled value. Exceptions other than Error pass through to
    // the caller.
    try {
        JsonFile file("data", std::string(text));
        T value{};
        ReadContext context{.outside = true};
        TypeOf<T>().Read(file.Root(), &value, context);
        return value;
    } catch (const Error& error) {
        Log::Warning("Not read: {}", error.what());
        return {};
    }
}

template <class T>
std::string ToJson(const T& value) {
    std::string json;
    TypeOf<T>().Write(&value, json);
    return json;
}
