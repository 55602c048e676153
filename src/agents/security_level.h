#pragma once
#include "engine/base/enum.h"

// How closely patients are watched, and what they are.
ENUM(SecurityLevel, Low, Medium, High);
