#pragma once
#include <functional>

#include "engine/scene/scene_object.h"

// Beside a `CanvasGroup` with buttons that take one another's place. Whoever taps quickly means the button that was
// there: the new one looks ready, but hears nothing until the finger has rested.
class TapGuard : public Behaviour {
public:
    float rest = 0.4f;  // seconds
    FIELDS(rest);
    void Begin();
    void Pause();  // for buttons that only go on to their next price: it ends in time, however quickly one taps

private:
    void OnUpdate(float seconds) override;
    void OnDisable() override { End(); }
    void End();
    float left = 0;
    bool isForRest = false;
};

// Beside a `TapGuard` and a `LayoutGroup` whose buttons come and go: begins it when others move up or down for that.
class GuardMovedButtons : public Behaviour {
public:
    FIELDS();

private:
    void OnUpdate(float) override;
    std::vector<Weak<SceneObject>> seen, now;  // kept, to allocate nothing while nothing changes
};

// For rows that leave their list or change places: whoever taps on means the row that he sees.
Subscription OnceFingerRests(std::function<void()> call);
