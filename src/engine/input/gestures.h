#pragma once
#include <vector>

#include "engine/input/input.h"

// Recognises swipes and pinches in what the fingers do.
// A swipe begins after the travel that a click may have, so clicks never move the camera.
class Gestures {
public:
    void Down(vec2 pixel, int64_t finger, bool overInterface);
    void Move(vec2 pixel, int64_t finger, ivec2 window);
    void Up(int64_t finger);
    void Wheel(vec2 pixel, float notches, bool overInterface);
    void Clear();  // ends what is running

    Subject<Gesture> onGesture;

private:
    struct Finger {
        int64_t id;
        vec2 start, now;
        bool overInterface;
    };
    void Say(GestureKind kind, float delta = 0);
    void SayPinch(float change);
    void End();

    std::vector<Finger> fingers;
    bool swiping = false, pinching = false;
};
