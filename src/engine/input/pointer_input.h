#pragma once
#include <functional>

#include "engine/base/math.h"
#include "engine/base/object.h"

class SceneObject;

// The way in for what fingers, mouse and keys do: the window reports here, and tests do it by hand.
// Positions are window pixels, y up. Everything takes effect in the input phase of the next frame, in its order.
namespace PointerInput {
constexpr int64_t Mouse = -1;
constexpr int Escape = 27;

void Down(vec2 pixel, int64_t finger = Mouse);
void Move(vec2 pixel, int64_t finger = Mouse);
void Up(vec2 pixel, int64_t finger = Mouse);
void Cancel(int64_t finger = Mouse);  // taken away by the system: no click
void Wheel(vec2 pixel, float notches);
void Key(int key);

// What pointers meet.
struct Surroundings {
    std::function<Weak<SceneObject>(vec2 pixel)> interface;  // the topmost thing there
    std::function<Weak<SceneObject>(vec2 pixel)> world;      // asked where no interface is
    std::function<ivec2()> windowSize;
};
void Start(Surroundings around);
void ListenToWindow();  // its events arrive in the frame in which it tells them
}  // namespace PointerInput
