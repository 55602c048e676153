/*
 * Follows the fingers that are down and publishes what they do as swipes and pinches. One finger
 * can swipe, and two or more pinch, measured between the first two in the list. Down, Move and Up
 * keep that list, while Wheel plays a whole pinch with a finger that exists only during the call.
 * End must run before fingers are removed, because Say takes the positions from them and is silent
 * without any.
 */
#include "engine/input/gestures.h"

#include <algorithm>

namespace {
constexpr float swipeTravel = 0.02f;  // of the smaller window side
constexpr float pinchSide = 1080;     // pinches are told in a window of this smaller side
constexpr float wheelPinch = 60;      // one notch
}  // namespace

void Gestures::Down(vec2 pixel, int64_t finger, bool overInterface) {
    if (fingers.size() == 1) End();  // a second finger turns the swipe into a pinch
    fingers.push_back({finger, pixel, pixel, overInterface});
}

void Gestures::Move(vec2 pixel, int64_t finger, ivec2 window) {
    auto moved = std::find_if(fingers.begin(), fingers.end(), [&](const Finger& one) { return one.id == finger; });
    if (moved == fingers.end() || moved->now == pixel) return;
    float side = float(std::min(window.x, window.y));
    auto spread = [&] { return glm::distance(fingers[0].now, fingers[1].now); };
    if (fingers.size() > 1) {
        float before = spread();
        moved->now = pixel;
        pinching = true;
        // In a window with a smaller side of 540, a spread growing from 100 to 154 pixels gives 54
        // * 1080 / 540 = 108.
        return SayPinch((spread() - before) * pinchSide / std::max(side, 1.f));
    }
    moved->now = pixel;
    if (swiping) return Say(GestureKind::Swipe);
    // With a smaller side of 1000, the swipe starts beyond 20 pixels.
    if (glm::distance(moved->start, pixel) <= swipeTravel * side) return;
    swiping = true;
    Say(GestureKind::SwipeStart);
}

void Gestures::Up(int64_t finger) {
    auto gone = [&](const Finger& one) { return one.id == finger; };
    if (std::none_of(fingers.begin(), fingers.end(), gone)) return;
    // With three fingers down, the pinch outlives the lifting of one.
    if (fingers.size() <= 2) End();
    std::erase_if(fingers, gone);
    for (Finger& left : fingers) left.start = left.now;  // it may go on as a swipe of its own
}

void Gestures::Wheel(vec2 pixel, float notches, bool overInterface) {
    if (!fingers.empty()) return;
    fingers.push_back({0, pixel, pixel, overInterface});
    pinching = true;
    SayPinch(notches * wheelPinch);
    Clear();
}

void Gestures::Clear() {
    End();
    fingers.clear();
}

void Gestures::End() {
    // The flags fall before the event goes out, so a subscriber that calls Clear causes no second
    // end.
    if (std::exchange(swiping, false)) Say(GestureKind::SwipeEnd);
    if (std::exchange(pinching, false)) Say(GestureKind::PinchEnd);
}

void Gestures::SayPinch(float change) {
    Say(GestureKind::Pinch, std::abs(change));
    // A third finger moving changes no spread: it gives a Pinch of 0 and no direction.
    if (change != 0) Say(change < 0 ? GestureKind::PinchIn : GestureKind::PinchOut, std::abs(change));
}

void Gestures::Say(GestureKind kind, float delta) {
    if (fingers.empty()) return;  // a subscriber switched gestures off
    Gesture gesture{kind, fingers[0].start, fingers[0].now, delta, int(fingers.size()), fingers[0].overInterface};
    if (fingers.size() > 1) {
        gesture.start = (gesture.start + fingers[1].start) / 2.f;
        gesture.now = (gesture.now + fingers[1].now) / 2.f;
        gesture.overInterface |= fingers[1].overInterface;
    }
    onGesture.Publish(gesture);
}
