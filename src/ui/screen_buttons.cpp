/*
 * Each component subscribes once, on start, and passes clicks on: to the UiManager directly,
 * through a queued command, to the element on the same object, or to a handler above. Fields are
 * read at the click, so changes made after the start still count.
 */
#include "ui/screen_buttons.h"

#include "engine/flow/loop.h"

UiContext ShowElementsButton::GetContext() const {
    // The other two modes both pass the number.
    if (contextMode == ContextMode::Object) return objectContext;
    return context;
}

void ShowElementsButton::SetTutorialMode(bool on) {
    // A click within these two frames still meets the old mode.
    untilDestroyed += AfterFrames(2, [this, on] { isTutorialMode = on; });
}

void ShowElementsButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        if (isTutorialMode) return;
        // The info, if there is one, wins over the type.
        Ref<UiCommand> command = elementInfo ? UiCommand::FromInfo(*elementInfo, GetContext())
                                             : UiCommand::FromType(elementType, GetContext());
        if (forceMode) command->Force();
        command->EnqueueCommand();
    });
}

void HideAndShowButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        UiManager::Instance()->HideUiElement(hideElement);
        UiManager::Instance()->ShowUiElement(showElement, context);
    });
}

void HideInvoker::OnStart() {
    untilDestroyed += hideButton->OnClick().Subscribe([this] {
        // Without an element on this object the click does nothing.
        if (Weak<UIElement> element = Owner().Get<UIElement>()) element->Hide();
    });
}

void GenericInputHandler::OnStart() {
    untilDestroyed += clickTrigger->OnClick().Subscribe([this] { UiManager::Instance()->ShowUiElement(elementType); });
}

void ChildButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}
