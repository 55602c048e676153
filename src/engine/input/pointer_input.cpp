/*
 * Collects reports of pointers, wheel and keys in a queue and works through them once a frame, in
 * the input phase of the loop. Pass resets the flags of the frame, lets the dispatcher end holds
 * that are no longer possible, and then gives the queued events to Handle in order. Handle tells
 * the gestures first and the dispatcher second. Start replaces the whole State, but `gestures`
 * lives outside it, so subscribers of OnGesture stay connected.
 */
#include "engine/input/pointer_input.h"

#include <optional>
#include <vector>

#include "engine/flow/loop.h"
#include "engine/input/gestures.h"
#include "engine/input/input.h"
#include "engine/input/pointer_dispatcher.h"
#include "engine/scene/scene_object.h"

namespace {

struct Event {
    enum Kind { Down, Move, Up, Cancel, Wheel, Key } kind;
    vec2 pixel{0};
    int64_t finger = 0;
    float notches = 0;
    int key = 0;
};

struct State {
    PointerInput::Surroundings around;
    // Keeps a reference to `around` above, so Start can fill that in after construction.
    PointerDispatcher dispatcher{around};
    std::vector<Event> events;
    bool gesturesOn = true;
    bool back = false, anyKey = false, down = false, up = false;
    // Last member, so it dies first: no pass can reach a State that is half gone.
    Subscription pass;
};
std::unique_ptr<State> state = std::make_unique<State>();
Gestures gestures;

bool OverInterface(vec2 pixel) { return bool(state->around.interface(pixel)); }

void Handle(const Event& event) {
    PointerDispatcher& dispatcher = state->dispatcher;
    switch (event.kind) {
        case Event::Down:
            // The mouse's later move and up then find no hold and reach no object, though the up
            // still sets its flag.
            if (event.finger == PointerInput::Mouse && dispatcher.Holding()) return;  // fingers count first
            state->down = true;
            if (state->gesturesOn) gestures.Down(event.pixel, event.finger, OverInterface(event.pixel));
            return dispatcher.Down(event.pixel, event.finger);
        case Event::Move:
            // Needs no check of gesturesOn: switching off emptied the finger list, and a finger
            // unknown there is ignored. After switching on again, a finger counts from its next
            // down.
            gestures.Move(event.pixel, event.finger, state->around.windowSize());
            return dispatcher.Move(event.pixel, event.finger);
        case Event::Up:
            state->up = true;
            gestures.Up(event.finger);
            return dispatcher.Up(event.pixel, event.finger);
        // For gestures this is a normal end, but PointerUp stays false.
        case Event::Cancel: gestures.Up(event.finger); return dispatcher.Cancel(event.finger);
        case Event::Wheel:
            if (state->gesturesOn) gestures.Wheel(event.pixel, event.notches, OverInterface(event.pixel));
            return dispatcher.Wheel(event.pixel, event.notches);
        case Event::Key: state->anyKey = true; state->back |= event.key == PointerInput::Escape;
    }
}

void Pass(float length) {
    // The flags hold until the next pass. A down and an up in the same frame leave both set.
    state->back = state->anyKey = state->down = state->up = false;
    state->dispatcher.BeginFrame(length);
    // The queue is taken out first: what a callback reports meanwhile waits for the next frame.
    for (const Event& event : std::exchange(state->events, {})) Handle(event);
}

}  // namespace

void PointerInput::Start(Surroundings around) {
    // Events still queued, the gate and the gestures switch go with the old State, so SetGate and
    // SetGestures belong after Start.
    state = std::make_unique<State>();
    state->around = std::move(around);
    state->pass = Loop::On(Phase::Input).Subscribe(Pass);
    gestures.Clear();
}

void PointerInput::Down(vec2 pixel, int64_t finger) { state->events.push_back({Event::Down, pixel, finger}); }
void PointerInput::Move(vec2 pixel, int64_t finger) { state->events.push_back({Event::Move, pixel, finger}); }
void PointerInput::Up(vec2 pixel, int64_t finger) { state->events.push_back({Event::Up, pixel, finger}); }
void PointerInput::Cancel(int64_t finger) { state->events.push_back({Event::Cancel, {}, finger}); }
void PointerInput::Wheel(vec2 pixel, float notches) { state->events.push_back({Event::Wheel, pixel, Mouse, notches}); }
void PointerInput::Key(int key) { state->events.push_back({.kind = Event::Key, .key = key}); }

void Input::SetGate(std::function<bool(const SceneObject&)> allows) { state->dispatcher.gate = std::move(allows); }

void Input::SetGestures(bool on) {
    state->gesturesOn = on;
    // Ends a running swipe or pinch at once, without waiting for the next pass.
    if (!on) gestures.Clear();
}

Observable<Gesture>& Input::OnGesture() { return gestures.onGesture; }
bool Input::BackDown() { return state->back; }
bool Input::AnyKeyDown() { return state->anyKey; }
bool Input::PointerDown() { return state->down; }
bool Input::PointerUp() { return state->up; }
