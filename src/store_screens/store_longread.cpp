/*
 * Runs the store's long page and the ways to it. Showing the page puts off Open() by a frame,
 * which then scrolls to a named element or to a tab; each StoreBlock passes show and hide on to
 * the panels below it. A button or a lesson step first looks for an open store and merely moves it
 * to a tab, and otherwise asks for the store screen with a StoreShowContext. Taps on chests arrive
 * through OnChildClick() and open a preview.
 */
#include "store_screens/store_longread.h"

#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "events/event_helper.h"
#include "events/event_screen_data.h"
#include "progression/tutorial_helper.h"
#include "services/game_event.h"
#include "store_screens/chest_popup.h"
#include "ui/screen_buttons.h"
#include "ui/tab_scroll.h"
#include "ui/ui_states.h"

template <class Visit>
void StoreBlock::ForEachPanel(Visit visit) const {
    // The first on each way down: it shows its own parts itself.
    auto walk = [&](auto&& self, const SceneObject& at) -> void {
        for (const Ref<SceneObject>& child : at.Children()) {
            if (Weak<UIElement> panel = child->Get<UIElement>()) visit(*panel);
            else self(self, *child);
        }
    };
    // The lambda is handed to itself because it has no name to call itself by. With a plain object
    // holding panel P, and P holding panel Q, only P is visited.
    walk(walk, Owner());
}

void StoreBlock::OnShow(const UiContext&, TransitionMode mode) {
    ForEachPanel([&](UIElement& panel) { panel.Show({}, mode); });
}

void StoreBlock::OnHide(TransitionMode mode) {
    ForEachPanel([&](UIElement& panel) { panel.Hide(mode); });
}

// ---- the page

void StoreLongread::ShowSelf(const UiContext& context, TransitionMode) {
    StoreShowContext where;
    context.Get(where);
    // Kept in a field so that HideSelf() can call it off if the page closes before the frame is
    // over.
    opening = AfterFrames(1, [this, where] { Open(where); });  // its blocks have found their places by then
}

void StoreLongread::Open(const StoreShowContext& where) {
    int tab = int(where.storeTab);
    tabScroll->SetActiveButton(tab);
    // The first element with the wanted name wins. If none has it, the page falls through to the
    // tab; an empty name is never compared, so elements left unnamed do not match.
    for (const Weak<StoreElementBehavior>& element : Owner().Below<StoreElementBehavior>(false))
        if (!where.storeElementId.empty() && element->storeElementId == where.storeElementId) {
            tabScroll->SetFocusOn(element->Owner());
            return tabScroll->EnableScroll();
        }
    tabScroll->SetTab(tab);
    tabScroll->EnableScroll();
}

void StoreLongread::HideSelf(TransitionMode) {
    opening.End();
    tabScroll->DisableScroll();
}

void StoreLongread::FocusOnTab(StoreTab tab) { tabScroll->EmulateTabClick(int(tab)); }

void StoreLongread::OnChildClick(ChildButton& button) {
    // The button's context is the number of the chest type.
    ChestPopupParam chest{ChestType(button.context), ItemSourceID::Store};
    Weak<BaseEventController> event = EventHelper::GetEventController(chest.chestType);
    // A chest that belongs to an event is shown in that event's own preview, any other in the
    // common popup.
    Ref<UiCommand> command =
        event ? UiCommand::FromInfo(event->Settings().chestPreviewElement, EventScreenData(*event, chest.source))
              : UiCommand::FromInfo(chestPopupInfo, chest);
    command->EnqueueCommand();
}

// ---- ways to it

void ShowStoreButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { Open(); });
}

void ShowStoreButton::Open() const {
    if (TutorialHelper::IsLessonSeen()) return;
    // An open store only changes its tab: no command is queued and no opening is logged.
    if (Weak<StoreLongread> store = UiManager::Instance()->GetActiveUiElement<StoreLongread>())
        return store->FocusOnTab(storeTab);
    StoreShowContext where = elementId.empty() ? StoreShowContext::Tab(storeTab) : StoreShowContext::Element(elementId);
    Ref<UiCommand> command = UiCommand::FromType(UiElementType::Store, where);
    // Only the main button waits its turn in the queue without Force().
    if (context != OpenStoreContext::main_button) command->Force();
    command->EnqueueCommand();
    QelAnalytics::Log(GameEvent("store_open", {{"context", std::string(NameOf(context))}}));
}

void ShowStoreStep::Enter(SequenceSSM& machine) {
    if (Weak<StoreLongread> store = UiManager::Instance()->GetActiveUiElement<StoreLongread>()) {
        store->FocusOnTab(storeTab);
        return machine.StateCompleted(*this);
    }
    // The step does not complete itself here: the state put in its place takes over.
    machine.ReplaceState(Make<ShowUiElements>(UiElementType::Store, StoreShowContext::Tab(storeTab)));
}
