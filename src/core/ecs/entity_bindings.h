#pragma once
#include "engine/base/object.h"

// The links of a dimension's entities to their controllers and scene objects.
class EntityBindings : public Object {};
