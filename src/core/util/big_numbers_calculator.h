#pragma once
#include "core/util/big_number.h"
#include "engine/scene/scene_object.h"

// For developers: put on any object, it logs what two amounts make of each other.
class BigNumbersCalculator : public Behaviour {
public:
    FIELDS(first, second, factor);
    CALLS(Add, Subtract, Multiply, Divide, MultiplyByFactor, DivideByFactor, CompareBigNumbers,
          CompareBigNumberWithFloat);
    void Add();
    void Subtract();
    void Multiply();
    void Divide();
    void MultiplyByFactor();
    void DivideByFactor();
    void CompareBigNumbers();
    void CompareBigNumberWithFloat();

private:
    BigNumber first, second;
    float factor = 1;
};
