#pragma once
#include <string>

#include "core/state_machines/states.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"

// A thing on the screen that a lesson waits for the player to touch. Found by its tag; `Await` makes the step.
class InputObject : public Behaviour {
public:
    std::string inputObjectTag;
    bool placeOnTop = false;  // above the rest of the interface while it waits
    bool usePointer = false;  // with a hand that points to it
    Weak<SceneObject> pointerRoot;
    Address<Template> pointerTemplate;
    FIELDS(inputObjectTag, placeOnTop, usePointer, pointerRoot, pointerTemplate);

    Ref<IStackState> Await();

protected:
    void OnStart() override;
    // Calls `done` once the player has done it. Ends with `until`.
    virtual void Listen(Subscriptions& until, std::function<void()> done) = 0;

private:
    friend class AwaitInputObject;
};

// Clicks on the object itself, so many in all; the back key may count as one.
class ButtonInputObject : public InputObject {
public:
    int interactionsCount = 1;
    bool backButtonCounts = false;
    MORE_FIELDS(InputObject, interactionsCount, backButtonCounts);

private:
    void Listen(Subscriptions& until, std::function<void()> done) override;
};
