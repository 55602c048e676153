/*
 * Reports a type that was never set as an error, so callers need not test for none.
 */
#include "core/ecs/core_components.h"

::TypeAlias TypeComponent::Alias() const {
    if (alias == ::TypeAlias::None) throw Error("Не задан TypeAlias");
    return alias;
}
