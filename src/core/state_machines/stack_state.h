#pragma once
#include "engine/base/enum.h"
#include "engine/base/object.h"

class SequenceSSM;

ENUM(InterruptionMode, NotInterrupted = 0, Cancel = 5, Complete = 10);

// One step of a sequence. Entered, it ends its turn with one call on the machine: `StateCompleted`, `StateFailed` or
// `ReplaceState`, at once or later. Or it pushes sub-steps and is entered again after them.
class IStackState : public Object {
public:
    virtual void Enter(SequenceSSM& machine) = 0;
};

// A step that takes time and can be cut short.
class IInterruptibleState : public IStackState {
public:
    virtual void Interrupt(SequenceSSM& machine, InterruptionMode mode) = 0;
};
