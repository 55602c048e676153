#pragma once
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "ui/ui_element.h"
#include "world/input_controller.h"

// A sheet over everything that is asked one thing, and is gone before anybody hears the answer. One can leave it also
// while all else is locked.
template <class Answer>
class AnsweringSheet : public Behaviour, public IBackButtonHandler {
public:
    Promise<Answer> answered;

protected:
    void OnStart() override {
        if (Weak<InputController> input = InputController::Instance()) {
            input->AddAllowed(Owner());
            input->AddBackButtonHandler(*this);
        }
    }
    void Close(Answer answer) {
        if (std::exchange(isClosing, true)) return;
        untilDestroyed += After(0.3, [this, answer] {  // a second tap is not for what lies below
            Promise<Answer> last = answered;           // this goes with its sheet
            Answer kept = answer;
            Destroy(Owner());
            last.Set(kept);
        });
    }

private:
    bool isClosing = false;
};
