#pragma once
#include "core/state_machines/states.h"
#include "economy/store_show_context.h"
#include "ui/child_click.h"
#include "ui/ui_element.h"
#include "ui/ui_manager.h"

class Button;
class ChildButton;
class VerticalTabScroll;

// A part of the store's page: shows the panels below it, however deep they stand.
class StoreBlock : public UIElement {
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void OnHide(TransitionMode mode) override;
    template <class Visit>
    void ForEachPanel(Visit visit) const;
};

// On whatever can be named as the place where the store opens.
class StoreElementBehavior : public Behaviour {
public:
    std::string storeElementId;
    FIELDS(storeElementId);
};

// The store: one long page with a tab for each block.
class StoreLongread : public GenericUIScreen, public IChildClickHandler<ChildButton> {
public:
    Weak<VerticalTabScroll> tabScroll;
    UiElementInfo chestPopupInfo;  // what is in a chest: its picture is a `ChildButton`
    MORE_FIELDS(GenericUIScreen, tabScroll, chestPopupInfo);
    ::UiElementType UiElementType() const override { return ::UiElementType::Store; }
    void FocusOnTab(StoreTab tab);  // as if the player had tapped it
    void OnChildClick(ChildButton& button) override;

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void Open(const StoreShowContext& where);
    Subscription opening;
};

// Where the player came from, for analytics.
ENUM(OpenStoreContext, main_button, hard_button, welcome_back, sponsor_button, x2_button, collector_button,
     skins_button);

class ShowStoreButton : public Behaviour {
public:
    Weak<Button> button;
    StoreTab storeTab{};
    std::string elementId;  // instead of a tab
    OpenStoreContext context{};
    FIELDS(button, storeTab, elementId, context);

private:
    void OnStart() override;
    void Open() const;
};

// In lessons.
class ShowStoreStep : public InstantState {
public:
    StoreTab storeTab = StoreTab::Chests;
    FIELDS(storeTab);
    void Enter(SequenceSSM& machine) override;
};
