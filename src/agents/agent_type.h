#pragma once
#include "engine/base/enum.h"

// Who somebody in the hospital is. Managers that walk about are none of these.
ENUM(AgentType, None = 0, Patient = 1, Orderly = 10, Scientist = 15, Janitor = 20, Builder = 25, Cook = 30,
     Therapist = 35, Psych = 40, Mentor = 45);
