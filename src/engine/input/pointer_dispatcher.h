#pragma once
#include <functional>
#include <vector>

#include "engine/base/object.h"
#include "engine/input/pointer_event.h"
#include "engine/input/pointer_input.h"

// Turns fingers into presses, clicks and drags of scene objects.
//
//   down           OnPointerDown
//   up             OnPointerUp, then OnPointerClick if it never left the object
//   leaves         OnPointerExit; no click
//   moves 10 px    OnBeginDrag, OnDrag...; taken by another object, the pressed one gets exit and up first
//   switched off, or no longer allowed: exit and up, or OnEndDrag
//   down again at once where a click was: only for what that click hit. Nobody aims so fast at what it has opened,
//                  or at what lay below what it has closed. A drag may begin there
class PointerDispatcher {
public:
    explicit PointerDispatcher(const PointerInput::Surroundings& around) : around(around) {}
    void BeginFrame(float length);  // before its events: ends what can't be held any more
    void Down(vec2 pixel, int64_t finger);
    void Move(vec2 pixel, int64_t finger);
    void Up(vec2 pixel, int64_t finger);
    void Cancel(int64_t finger);
    void Wheel(vec2 pixel, float notches);
    bool Holding() const { return !all.empty(); }

    std::function<bool(const SceneObject&)> gate;

private:
    struct Held {
        int64_t finger = 0;
        PointerEvent event;
        Weak<SceneObject> hit, press, click, drag;
        bool left = false, mayDrag = true;
    };
    struct Click {
        Weak<SceneObject> on;
        vec2 pixel{0};
        double at = -1;
    };
    bool IsAimedAt(const Weak<SceneObject>& click, vec2 pixel) const;
    Weak<SceneObject> Pick(vec2 pixel) const;
    Held* Find(int64_t finger);
    bool Allows(const Weak<SceneObject>& object) const;
    void EndPress(Held& held);
    void EndDrag(Held& held);
    void BeginDrag(Held& held);
    template <class Receiver>
    Weak<SceneObject> Nearest(const Weak<SceneObject>& from) const;

    const PointerInput::Surroundings& around;
    std::vector<Held> all;
    Click last;
    double eventsSince = 0;  // when the earliest of this frame's events may have happened
};
