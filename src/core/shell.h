#pragma once
#include <functional>

#include "core/ecs/dimension_name.h"
#include "engine/base/object.h"

class Dimension;
class MessageBroker;

// What core must ask of the shell above it, which fills this in at its start; tests do it for themselves.
struct Shell {
    // None while the dimension does not exist; throws for a name that never has one.
    static inline std::function<Ref<Dimension>(DimensionName)> GetDimension;
    static inline std::function<MessageBroker&(DimensionName)> GetDimensionBroker;
    static inline std::function<int32_t()> Version = [] { return 0; };  // major * 10000 + minor * 100 + build
};
