#pragma once
#include "engine/base/enum.h"

// The hospital's locations: six to move through, and two that open for an event. Numbered as their dimensions.
ENUM(CenterType, Center1 = 40, Center2, Center3, Center4, Center5, Center6, Event1 = 50, Event2);
