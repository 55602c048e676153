#pragma once
#include "engine/base/error.h"

// Thrown by `Ref` and `Weak` where a raw pointer would crash.
class NullReference : public Error {
    using Error::Error;
};
