#pragma once
#include "engine/controls/button.h"
#include "ui/child_click.h"
#include "ui/click_triggers.h"
#include "ui/ui_manager.h"

// Buttons that open and close screens without code, and clicks that a screen hears from its children.

ENUM(ContextMode, NoContext, Int, Object);
class ShowElementsButton : public Behaviour {
public:
    Weak<::Button> button;
    std::optional<UiElementInfo> elementInfo;  // instead of the type
    UiElementType elementType = UiElementType::Unknown;
    bool forceMode = false;
    ContextMode contextMode{};
    int context = 0;
    Ref<Asset> objectContext;
    FIELDS(button, elementInfo, elementType, forceMode, contextMode, context, objectContext);

    UiContext GetContext() const;
    bool IsTutorialMode() const { return isTutorialMode; }
    void SetTutorialMode(bool on);  // clicks are for the lesson alone; from two frames later on

private:
    void OnStart() override;
    bool isTutorialMode = false;
};

class HideAndShowButton : public Behaviour {
public:
    Weak<::Button> button;
    UiElementType hideElement = UiElementType::Unknown, showElement = UiElementType::Unknown;
    int context = 0;
    FIELDS(button, hideElement, showElement, context);

private:
    void OnStart() override;
};

// Closes the element beside it.
class HideInvoker : public Behaviour {
public:
    Weak<::Button> hideButton;
    FIELDS(hideButton);

private:
    void OnStart() override;
};

// Opens a screen by a click on something in the world.
class GenericInputHandler : public Behaviour {
public:
    Weak<ObservablePointerClickWithinThresholdTrigger> clickTrigger;
    UiElementType elementType = UiElementType::Unknown;
    FIELDS(clickTrigger, elementType);

private:
    void OnStart() override;
};

// Tells the screen above which of its buttons was clicked.
class ChildButton : public Behaviour {
public:
    Weak<::Button> button;
    int context = -1;
    FIELDS(button, context);

private:
    void OnStart() override;
};
class ChildPointerClickHandler : public Behaviour, public IPointerClick {
public:
    void OnPointerClick(PointerEvent) override { ChildClick(*this, Owner()); }
};

// Keeps drags from whatever could scroll behind it.
class DragBlocker : public Behaviour, public IPointerDrag {};
