#pragma once
#include <vector>

#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"
#include "ui/ui_context.h"
#include "ui/ui_element_type.h"

class UIElement;

// Behaviours beside an element that make its coming and going visible. See element_handlers.h for those there are.
struct IElementShowHandler {
    virtual bool CanHandleShow(TransitionMode mode) const = 0;
    virtual void OnShow(UIElement& element, TransitionMode mode) = 0;
};
struct IElementHideHandler {
    virtual bool CanHandleHide(TransitionMode mode) const = 0;
    virtual void OnHide(UIElement& element, TransitionMode mode) = 0;
};

// A screen's own answer to the back key; without it the key closes the screen.
struct IBackButtonHandler {
    virtual void OnBackButton() = 0;
};

// A screen, popup, panel or widget. It is filled on every `Show`; its handlers run only when it comes into view and
// when it goes.
//
//   class QuitPanel : public UIElement {
//       void OnShow(const UiContext&, TransitionMode) override {
//           untilPurge += button->OnClick().Subscribe([this] { Hide(); });
//       }
//   };
class UIElement : public Behaviour {
public:
    void Show(const UiContext& context = {}, TransitionMode mode = TransitionMode::OpenOrClose);
    void Hide(TransitionMode mode = TransitionMode::OpenOrClose);
    bool IsShowing() const { return isShowing; }
    Observable<>& OnPurge() { return onPurge; }  // the next `Show` or `Hide`

    virtual ::UiElementType UiElementType() const { return ::UiElementType::Unknown; }
    virtual bool CanShow(const UiContext&) const { return true; }

    bool useElementHandlers = true;
    FIELDS(useElementHandlers);

protected:
    // Also for an element that is showing: fill it anew. It may hide itself here; then it was never shown.
    virtual void OnShow(const UiContext& context, TransitionMode mode) = 0;
    virtual void OnHide(TransitionMode) {}

    Subscriptions untilPurge;  // end with the next `Show` or `Hide`

private:
    void Purge();
    Subject<> onPurge;
    bool isShowing = false, everHidden = false;
    unsigned turn = 0;  // counts `Show` and `Hide`, so that an outer one sees that it was overtaken
};

// An element that needs a T to be shown, and refuses anything else.
template <class T>
class ElementOf : public UIElement {
public:
    bool CanShow(const UiContext& context) const override {
        T value{};
        return context.Get(value);
    }

protected:
    void OnShow(const UiContext& context, TransitionMode) final {
        T value{};
        context.Get(value);
        OnShow(value);
    }
    virtual void OnShow(const T& context) = 0;
};

// An element made of others: shown before them and hidden after them, all with one context.
class UiElementsRoot : public UIElement {
public:
    std::vector<Weak<UIElement>> uiElements;
    MORE_FIELDS(UIElement, uiElements);

protected:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void OnHide(TransitionMode mode) override;
    virtual void ShowSelf(const UiContext&, TransitionMode) = 0;
    virtual void ShowChildren(const UiContext& context, TransitionMode mode);
    virtual void HideChildren(TransitionMode mode);
    virtual void HideSelf(TransitionMode) = 0;
};

// A screen without code of its own.
class GenericElementsContainer : public UiElementsRoot {
public:
    ::UiElementType type = ::UiElementType::Unknown;
    ::UiElementType UiElementType() const override { return type; }
    MORE_FIELDS(UiElementsRoot, type);

protected:
    void ShowSelf(const UiContext&, TransitionMode) override {}
    void HideSelf(TransitionMode) override {}
};

class Button;

// A full screen with a button that closes it.
class GenericUIScreen : public UiElementsRoot {
public:
    Weak<Button> closeButton;
    MORE_FIELDS(UiElementsRoot, closeButton);

protected:
    void OnAwake() override;
};
