#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/math.h"

// Of what hangs over the hospital, from the first that gives way to the last.
ENUM(SignPriority, Passing, Mood, Need, Locked, Plot, Site, Ready, Alarm);
ENUM(SignForm, Hidden, Brief, Whole);

// What wants to be seen in the window, and the answer. In units of the interface, y up.
struct Sign {
    SignPriority priority{};
    vec2 tip{0};           // the place that it points at
    Box whole{}, brief{};  // around the tip; reduced to its icon. Empty: it has no such form
    float reach = 0;       // how far it may step aside to make room

    SignForm form{};
    vec2 aside{0};
};
inline bool IsEmpty(const Box& box) { return box.width <= 0 || box.height <= 0; }

// The one place that decides what may stand where over the hospital. No sign covers another one or a counter, and the
// rim cuts none: they step aside, shrink to their icon, and where even that does not fit the less urgent one hides.
// Among equals whoever is seen stays, so that people who pass one another do not flicker.
class SignBoard {
public:
    void Arrange(std::span<Sign* const> signs, std::span<const Box> counters, vec2 window);

private:
    bool Stands(Sign& sign, const Box& wanted, SignForm form, Box& place);
    const Box* Obstacle(const Box& box, float gap) const;
    std::optional<vec2> Aside(Box box, float gap, float reach, int steps) const;

    std::vector<int> order;          // of the signs, the most urgent first
    std::vector<Box> places;         // of the signs, in their own order; then what is never free
    std::vector<const Box*> around;  // of those, what the present sign could meet
};
