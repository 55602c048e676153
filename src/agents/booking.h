#pragma once
#include <functional>

#include "engine/base/object.h"

// Something that somebody has taken and others would like too: a place, a bed, a seat, a visit. It is given back once:
// by `GiveBack`, or when nobody holds it any more.
//
//   agent.Brain()->CurrentTask()->Hold(bed->Occupy([this] { OnBedFree(); }));
//
// A task gives back what it holds when it ends, whichever way, or hands it on to its follow-up. A step of a sequence
// that keeps one in a member gives it back when it is dropped. So nothing stays taken because somebody forgot it.
class Booking final : public Object {
public:
    explicit Booking(std::function<void()> whenFree = {}) : whenFree(std::move(whenFree)) {}
    ~Booking() override { GiveBack(); }
    void GiveBack();
    bool IsOver() const { return over; }

private:
    std::function<void()> whenFree;
    bool over = false;
};
