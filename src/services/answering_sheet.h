#pragma once
#include "engine/flow/task.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"

// A sheet over everything that is asked one thing, and is gone before anybody hears the answer. One can leave it also
// while all else is locked.
template <class Answer>
class AnsweringSheet : public Behaviour, public IBackButtonHandler {
public:
    Promise<Answer> answered;

protected:
    void OnStart() override {
        Weak<InputController> input = InputController::Instance();
        if (!input) return;
        untilDestroyed += input->Allow(Owner());
        input->AddBackButtonHandler(*this);
        UiManager::Instance()->SetSheet(Owner());
        untilDestroyed += UiManager::Instance()->OnAfterShow().Subscribe([this, input] {  // behind it
            input->RemoveBackButtonHandler(*this);
            input->AddBackButtonHandler(*this);
        });
    }
    void Close(Answer answer) {
        Promise<Answer> last = answered;  // this goes with its sheet
        Destroy(Owner());
        last.Set(answer);
    }
};
