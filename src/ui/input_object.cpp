/*
 * Makes the step in which a lesson waits for a touch. `Await` creates an `AwaitInputObject`, which
 * may lift the object and show a pointer, then has the object's own `Listen` count the clicks. The
 * last click, or the object becoming untouchable, leads to `Finish`, which tidies up and hands
 * over to the next state. Objects are on the controller's list from `OnStart` to `OnDestroy`.
 */
#include "ui/input_object.h"

#include "engine/base/log.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "ui/click_triggers.h"
#include "ui/clickable.h"
#include "ui/input_controller.h"
#include "ui/place_on_top.h"
#include "ui/ui_states.h"

// An object without a `Button` needs only to be active.
static bool CanBeTouched(const SceneObject& object) {
    Weak<Button> button = object.Get<Button>();
    return object.ActiveInHierarchy() && (!button || button->Interactable());
}

// The step that waits for one input object.
class AwaitInputObject : public InterruptibleState {
public:
    explicit AwaitInputObject(InputObject& object) : object(object) {}

private:
    void PerformState() override {
        InputObject& waiting = *object;
        if (waiting.placeOnTop) lifted.emplace(waiting.Owner());
        // If the content lacks the template, the step waits without a pointer. Otherwise
        // `pointerRoot` must be set.
        if (waiting.usePointer && Content::Has(waiting.pointerTemplate.name))
            pointer = Instantiate(Content::Get<Template>(waiting.pointerTemplate.name)->Root(),
                                  {.parent = &*waiting.pointerRoot});
        // Nothing to listen to means failure; `Cancel` also undoes the lifting and the pointer
        // made above.
        if (!waiting.Listen(work, [this] { Finish().Forget(); })) return Cancel();
        presence = EveryFrames(1, [this] {  // he was faster than the lesson, or can't touch it any more
            if (!object || !CanBeTouched(object->Owner())) Finish().Forget();
        });
    }
    Task<> Finish() {
        // Comes before the frames are awaited: it ends `presence`, which would otherwise call
        // `Finish` again in the next frame.
        TidyUp();
        co_await Frames(2);
        // Two frames have passed, so the machine may have let go of this state.
        if (stateMachine) stateMachine->ReplaceState(Make<WaitForUiManagerReady>());
    }
    void InterruptAndComplete() override { Cancel(); }
    void Cancel() override {
        TidyUp();
        Fail();
    }
    void TidyUp() {
        presence.End();
        lifted.reset();
        if (pointer) Destroy(*pointer);
    }

    Weak<InputObject> object;
    std::optional<PlacedOnTop> lifted;
    Weak<SceneObject> pointer;
    Subscription presence;
};

void InputObject::OnStart() { InputController::Instance()->AddInputObject(*this); }
void InputObject::OnDestroy() {
    // When the scene is torn down the controller may be gone before its objects.
    if (auto controller = InputController::Instance()) controller->RemoveInputObject(*this);
}

Ref<IStackState> InputObject::Await() { return Make<AwaitInputObject>(*this); }

// The number is shared by all copies of the returned function. With 2, one click and one back
// press make `done` run; later calls go below 0 and do nothing. `count` must be at least 1, or
// `done` isn't reached.
static std::function<void()> AfterCalls(int count, std::function<void()> done) {
    return [left = std::make_shared<int>(count), done = std::move(done)] {
        if (--*left == 0) done();
    };
}

bool ButtonInputObject::Listen(Subscriptions& until, std::function<void()> done) {
    auto count = AfterCalls(interactionsCount, std::move(done));
    until += ClicksOn(Owner()).Subscribe(count);
    // A copy of the same counter, so clicks and back presses add up instead of being counted
    // apart.
    if (backButtonCounts) until += InputController::Instance()->OnBackButton().Subscribe(count);
    return true;
}

bool ClickInputObject::Listen(Subscriptions& until, std::function<void()> done) {
    Observable<>* clicks = ClicksOf(Owner());
    if (clicks) until += clicks->Subscribe(AfterCalls(clickCount, std::move(done)));
    else Log::Error("{}, {} – нет компонента IClickable", inputObjectTag, Owner().Name());
    return clicks;
}
