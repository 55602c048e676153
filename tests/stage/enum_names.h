#pragma once
#include <ostream>

#include "engine/base/enum.h"

// So that a failed comparison says "Tips", not "4-byte object <07-00 00-00>".
template <NamedEnum E>
void PrintTo(const E& value, std::ostream* to) {
    *to << fmt::format("{}", value);
}
