#pragma once
#include "engine/base/for_each.h"

// Inside a class, in its public part: FIELDS(price, time, stats) names what designers write in `content/`.
// A derived class repeats nothing: MORE_FIELDS(Graphic, sprite, type).
// The classes that content names are registered once, see content/register.h.
#define VISIT_FIELD(field) visit(#field, field);
#define FIELDS(...)                                     \
    template <class Visitor>                            \
    void VisitFields([[maybe_unused]] Visitor& visit) { \
        FOR_EACH(VISIT_FIELD, __VA_ARGS__)              \
    }
#define MORE_FIELDS(Base, ...)             \
    template <class Visitor>               \
    void VisitFields(Visitor& visit) {     \
        Base::VisitFields(visit);          \
        FOR_EACH(VISIT_FIELD, __VA_ARGS__) \
    }

// CALLS(OnHit, FocusOnTab) lists the methods that authored events may call by name, with nothing, a bool, a number
// or a text.
#define VISIT_CALL(method) visit(#method, &std::remove_reference_t<decltype(*this)>::method);
#define CALLS(...)                        \
    template <class Visitor>              \
    void VisitCalls(Visitor& visit) {     \
        FOR_EACH(VISIT_CALL, __VA_ARGS__) \
    }
#define MORE_CALLS(Base, ...)             \
    template <class Visitor>              \
    void VisitCalls(Visitor& visit) {     \
        Base::VisitCalls(visit);          \
        FOR_EACH(VISIT_CALL, __VA_ARGS__) \
    }
