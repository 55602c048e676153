#pragma once
#include <string>

#include "core/state_machines/states.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "ui/lesson_tags.h"

// A thing on the screen that a lesson waits for the player to touch. Found by its tag; `Await` makes the step.
class InputObject : public Behaviour {
public:
    LessonTag inputObjectTag;
    bool placeOnTop = false;  // above the rest of the interface while it waits
    bool usePointer = false;  // with a hand that points to it
    Weak<SceneObject> pointerRoot;
    Address<Template> pointerTemplate;
    FIELDS(inputObjectTag, placeOnTop, usePointer, pointerRoot, pointerTemplate);

    Ref<IStackState> Await();

protected:
    void OnStart() override;
    void OnDestroy() override;
    // Calls `done` once the player has done it. Ends with `until`. False: it can't be done.
    virtual bool Listen(Subscriptions& until, std::function<void()> done) = 0;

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
    bool Listen(Subscriptions& until, std::function<void()> done) override;
};

// So many clicks on whatever its object is: a button of any kind, or a thing in the world.
class ClickInputObject : public InputObject {
public:
    int clickCount = 1;
    MORE_FIELDS(InputObject, clickCount);

private:
    bool Listen(Subscriptions& until, std::function<void()> done) override;
};
