/*
 * Turns the window's SDL events into calls of `PointerInput`. `ListenToWindow` subscribes
 * `Receive`, which drops what `IsReal` refuses, converts positions to pixels counted from the
 * lower left corner and passes the event on. Wheel and motion share the mouse's conversion, while
 * fingers have their own.
 */
#include <SDL.h>

#include "engine/input/pointer_input.h"
#include "engine/system/window.h"

namespace {
Subscription listening;

// The window counts from its upper left corner.
vec2 Upwards(vec2 pixel) { return {pixel.x, float(Window::Size().y) - pixel.y}; }

// The half aims at the middle of the mouse's unit before scaling. With a scale of 2 and a window
// 100 pixels high, (10, 20) becomes (21, 41) and, counted upwards, (21, 59).
vec2 MousePixel(int x, int y) { return Upwards((vec2(x, y) + .5f) * Window::Scale()); }

// Mouse events made of touches, touches made by trackpads and repeated keys are none of ours.
bool IsReal(const SDL_Event& event) {
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT;
        case SDL_MOUSEMOTION: return event.motion.which != SDL_TOUCH_MOUSEID;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return SDL_GetTouchDeviceType(event.tfinger.touchId) == SDL_TOUCH_DEVICE_DIRECT;
        case SDL_KEYDOWN: return !event.key.repeat;
        default: return true;
    }
}

void Receive(const SDL_Event& event) {
    if (!IsReal(event)) return;
    // An SDL event is a union, so the positions are lambdas: each is read only in a case whose
    // event has that member.
    auto button = [&] { return MousePixel(event.button.x, event.button.y); };
    // SDL gives fingers as fractions of the window, so they need its size and not the scale: .25
    // of 800 pixels is 200 from the top, 600 from below.
    auto touch = [&] { return Upwards(vec2(event.tfinger.x, event.tfinger.y) * vec2(Window::Size())); };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN: return PointerInput::Down(button());
        case SDL_MOUSEMOTION: return PointerInput::Move(MousePixel(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONUP: return PointerInput::Up(button());
        case SDL_FINGERDOWN: return PointerInput::Down(touch(), event.tfinger.fingerId);
        case SDL_FINGERMOTION: return PointerInput::Move(touch(), event.tfinger.fingerId);
        case SDL_FINGERUP: return PointerInput::Up(touch(), event.tfinger.fingerId);
        case SDL_KEYDOWN: return PointerInput::Key(event.key.keysym.sym);
        case SDL_MOUSEWHEEL:
            return PointerInput::Wheel(MousePixel(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) PointerInput::Cancel();
    }
}
}  // namespace

void PointerInput::ListenToWindow() {
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window forward counts too
    listening = Window::OnEvent().Subscribe(Receive);
}
