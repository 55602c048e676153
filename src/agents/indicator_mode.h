#pragma once
#include "engine/base/enum.h"

// What hangs above somebody's head.
FLAGS(IndicatorMode, Off = 0, Aggression = 1, Whine = 2, NeedsProgress = 4, NeedsApplied = 8, SpecialPatient = 16,
      Alarm = 32, SpecialWorker = 64,  //
      Default = 19, Interaction = 12, Sleep = 17, Arriving = 16, Orderly = 64);
