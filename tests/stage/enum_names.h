#pragma once
#include <gtest/gtest-printers.h>

#include "engine/base/enum.h"

// So that a failed comparison says "Tips", not "4-byte object <07-00 00-00>". A `PrintTo` would be needed in each
// namespace.
template <NamedEnum E>
class testing::internal::UniversalPrinter<E> {
public:
    static void Print(const E& value, std::ostream* to) { *to << fmt::format("{}", value); }
};
