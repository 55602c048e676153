/*
 * Lays out signs so that they overlap neither each other, nor the counters, nor the window's edge.
 * Signs are placed one by one in order of priority, and each place taken is an obstacle to those
 * after it. A first pass gives each its least form or hides it; a second tries the whole form for
 * those that also have a brief one. Forms from the last call decide order and gaps, so the same
 * signs should be passed again.
 */
#include "ui/sign_board.h"

#include <algorithm>

namespace {
constexpr float gapBetween = 8;  // units
constexpr float gapToGrow = 24;  // more room than it needs to stay: nothing flickers at the limit

Box Moved(const Box& box, vec2 by) { return {box.x + by.x, box.y + by.y, box.width, box.height}; }

bool Meet(const Box& a, const Box& b, float gap) {
    return a.x < b.x + b.width + gap && b.x < a.x + a.width + gap && a.y < b.y + b.height + gap &&
           b.y < a.y + a.height + gap;
}

bool Contains(vec2 window, vec2 point) { return point == glm::clamp(point, vec2(0), window); }
}  // namespace

void SignBoard::Arrange(std::span<Sign* const> signs, std::span<const Box> counters, vec2 window) {
    order.resize(signs.size());
    for (size_t i = 0; i < signs.size(); i++) order[i] = int(i);
    // Equal priorities are settled by the present form and then by index, so ties do not change
    // places between calls.
    std::sort(order.begin(), order.end(), [&](int a, int b) {
        const Sign &one = *signs[a], &other = *signs[b];
        if (one.priority != other.priority) return one.priority > other.priority;
        return one.form != other.form ? one.form > other.form : a < b;
    });

    constexpr float far = 10'000;
    // The first entries match `signs` by index and stay empty until a sign is placed. Behind them
    // come the counters and four huge boxes around the window, which act as walls.
    places.assign(signs.size(), Box{});
    places.insert(places.end(), counters.begin(), counters.end());
    places.insert(places.end(), {{-far, -far, far, 3 * far},
                                 {window.x, -far, far, 3 * far},
                                 {-far, -far, 3 * far, far},
                                 {-far, window.y, 3 * far, far}});

    // Everybody gets the least first, then some get more.
    for (int i : order) {
        Sign& sign = *signs[i];
        bool hasBrief = !IsEmpty(sign.brief);
        SignForm before = sign.form, least = hasBrief ? SignForm::Brief : SignForm::Whole;
        bool stands = Contains(window, sign.tip) && Stands(sign, hasBrief ? sign.brief : sign.whole, least, places[i]);
        // The former form is kept for the second pass, where it sets the gap: a sign that was
        // whole needs 8 units to remain so, a brief one 24 to grow.
        sign.form = !stands ? SignForm::Hidden : hasBrief ? std::max(before, least) : least;
    }
    for (int i : order) {
        Sign& sign = *signs[i];
        if (sign.form == SignForm::Hidden || IsEmpty(sign.brief)) continue;
        // If this fails, the place and the step aside from the first pass still hold for the brief
        // form.
        bool isWhole = !IsEmpty(sign.whole) && Stands(sign, sign.whole, SignForm::Whole, places[i]);
        sign.form = isWhole ? SignForm::Whole : SignForm::Brief;
    }
}

// Takes the place if there is one; otherwise it keeps what it has.
bool SignBoard::Stands(Sign& sign, const Box& wanted, SignForm form, Box& place) {
    // Emptied first, or the sign's own brief box would stand in the way of its whole one.
    Box kept = std::exchange(place, Box{});
    Box box = Moved(wanted, sign.tip);
    float gap = sign.form >= form ? gapBetween : gapToGrow;
    // The box moves no farther than `reach` in all, so what lies beyond that and the gap can never
    // matter. The pointers go into `places`, which must not grow while they are used.
    around.clear();
    for (const Box& other : places)
        if (!IsEmpty(other) && Meet(box, other, sign.reach + gap)) around.push_back(&other);
    std::optional<vec2> aside = Aside(box, gap, sign.reach, 2);
    if (aside) sign.aside = *aside;
    place = aside ? Moved(box, *aside) : kept;
    return bool(aside);
}

const Box* SignBoard::Obstacle(const Box& box, float gap) const {
    for (const Box* other : around)
        if (Meet(box, *other, gap - 0.01f)) return other;  // who stepped aside stands exactly at the gap
    return nullptr;
}

// The shortest way to where the box is free, around one obstacle after the other.
std::optional<vec2> SignBoard::Aside(Box box, float gap, float reach, int steps) const {
    const Box* other = Obstacle(box, gap);
    if (!other) return vec2(0);
    // No second obstacle may be left after the last step, and every step uses up some of the
    // reach.
    if (steps == 0 || reach <= 0) return {};
    std::optional<vec2> shortest;
    // Each step ends exactly at the gap on one side of the obstacle. For a box from 0 to 10, an
    // obstacle from 5 to 15 and a gap of 8, the ways along x are -13 and 23.
    for (vec2 step : {vec2(other->x - gap - box.x - box.width, 0), vec2(other->x + other->width + gap - box.x, 0),
                      vec2(0, other->y - gap - box.y - box.height), vec2(0, other->y + other->height + gap - box.y)}) {
        // One part of the step is zero, so the sum is its length.
        float length = std::abs(step.x + step.y);
        if (length > reach) continue;
        std::optional<vec2> rest = Aside(Moved(box, step), gap, reach - length, steps - 1);
        if (!rest) continue;
        vec2 way = step + *rest;
        // Ways are compared in a straight line, while the reach counts the steps: 3 across and 4
        // up use 7 of it but compare as 5.
        if (!shortest || glm::length(way) < glm::length(*shortest)) shortest = way;
    }
    return shortest;
}
