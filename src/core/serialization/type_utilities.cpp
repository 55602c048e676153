/*
 * Keeps the one class table, built on first use, so static initialisers can already register.
 */
#include "core/serialization/type_utilities.h"

ClassTable<TypeAlias>& TypeUtilities::Classes() {
    static ClassTable<TypeAlias> classes;
    return classes;
}
