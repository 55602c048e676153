/*
 * Fills, refreshes and hides interface elements, and tells the handlers beside them when they come
 * or go. Each `Show` or `Hide` first ends the subscriptions of the one before and advances `turn`,
 * which lets an outer call notice that a nested one overtook it. Roots pass both calls on to their
 * children.
 */
#include "ui/ui_element.h"

#include "engine/controls/button.h"

bool IsGameViewRelevant(UiElementType type) {
    using enum UiElementType;
    return type == ModuleBuiltGeneric || type == ModuleBuiltWithAdditionalPanel || type == WorkshopBuilt ||
           type == TransportModuleBuilt || type == OrderliesRoomModuleScreen || type == HeadquartersScreen;
}

namespace {
// Those beside it that are on: a template may switch off what it has from another.
template <class Handler>
std::vector<Weak<Handler>> HandlersOf(const SceneObject& object) {
    std::vector<Weak<Handler>> handlers = object.All<Handler>();
    std::erase_if(handlers, [](const Weak<Handler>& one) { return !dynamic_cast<Behaviour&>(*one).Enabled(); });
    return handlers;
}
}  // namespace

void UIElement::Show(const UiContext& context, TransitionMode mode) {
    if (!CanShow(context)) return Hide(mode);  // rather than what it showed before
    Ref<UIElement> alive(this);
    Purge();
    unsigned mine = ++turn;
    OnShow(context, mode);
    if (isShowing || turn != mine) return;  // refreshed, or hidden meanwhile

    isShowing = true;
    if (!useElementHandlers) return;
    // The list is a copy of weak references, as a handler may destroy its neighbours. Once one
    // hides the element, the rest are skipped.
    for (const Weak<IElementShowHandler>& handler : HandlersOf<IElementShowHandler>(Owner()))
        if (handler && turn == mine && handler->CanHandleShow(mode)) handler->OnShow(*this, mode);
}

void UIElement::Hide(TransitionMode mode) {
    Ref<UIElement> alive(this);
    Purge();
    turn++;
    // The first `Hide` runs the handlers even if the element was never shown.
    if (isShowing || !everHidden) {
        everHidden = true;
        isShowing = false;
        if (useElementHandlers)
            for (const Weak<IElementHideHandler>& handler : HandlersOf<IElementHideHandler>(Owner()))
                if (handler && handler->CanHandleHide(mode)) handler->OnHide(*this, mode);
    }
    // Runs on every `Hide`, also when the element is hidden already.
    OnHide(mode);
}

void UIElement::Purge() {
    untilPurge.Clear();
    onPurge.Publish();
}

void UiElementsRoot::OnShow(const UiContext& context, TransitionMode mode) {
    ShowSelf(context, mode);
    ShowChildren(context, mode);
}

void UiElementsRoot::ShowChildren(const UiContext& context, TransitionMode mode) {
    for (const Weak<UIElement>& element : uiElements) element->Show(context, mode);
}

void UiElementsRoot::OnHide(TransitionMode mode) {
    HideChildren(mode);
    HideSelf(mode);
}

void UiElementsRoot::HideChildren(TransitionMode mode) {
    for (const Weak<UIElement>& element : uiElements) element->Hide(mode);
}

void GenericUIScreen::OnAwake() {
    // Held until destruction and not in `untilPurge`, which the next `Show` would clear, leaving
    // the button dead.
    if (closeButton) untilDestroyed += closeButton->OnClick().Subscribe([this] { Hide(); });
}
