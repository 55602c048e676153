/*
 * Answers the show and hide events of an element by switching objects, canvases and behaviours, or
 * by setting up ways to close it. Delayed work sits in a `pending` subscription of the handler, so
 * a later event can drop it. Handlers of the back key register with the input controller on show,
 * leave it on hide, and register again after a press when they want the next one too. Closing by a
 * click or a button subscribes on show and ends in `Hide`.
 */
#include "ui/element_handlers.h"

#include <algorithm>

#include "core/util/world_object_extensions.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/input/input.h"
#include "engine/input/pointer_input.h"
#include "services/game_event.h"
#include "ui/gradients.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"

namespace {
// At once without a delay; else kept in `pending`.
void Do(float delay, Subscription& pending, std::function<void()> action) {
    // Ending the old wait first means that a repeated event restarts the delay instead of queueing
    // the work twice: with a delay of 0.5, shows at 0 and 0.3 apply once, at 0.8.
    pending.End();
    if (delay <= 0) action();
    else pending = After(delay, std::move(action));
}

void SetActive(const std::vector<Weak<SceneObject>>& objects, bool active) {
    for (const Weak<SceneObject>& object : objects)
        if (object) object->SetActive(active);
}

void EnableAll(const std::vector<Weak<Behaviour>>& behaviours, bool enabled) {
    for (const Weak<Behaviour>& behaviour : behaviours)
        if (behaviour) behaviour->SetEnabled(enabled);
}

// By more than an edge.
bool Overlaps(const Rect& target, const Rect& area) {
    Box a = target.World(), b = area.World();
    // Strict on all four sides, so touching is not enough: a box from x 0 with width 10 and one
    // starting at 10 fail on 10 < 10.
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}
}  // namespace

void SendShowScreenEventShowHandler::OnShow(UIElement& element, TransitionMode) {
    bool isNamed = element.UiElementType() != UiElementType::Unknown;  // many small ones share that type
    std::string name = isNamed ? std::string(NameOf(element.UiElementType())) : element.Owner().Name();
    QelAnalytics::Log(GameEvent("screen_opened", {{"screen", name}}));
}

void DelayedShowHandler::OnShow(UIElement&, TransitionMode) {
    // A hide during the wait drops `Apply` but does not undo `Prepare`: an object switched off
    // here then stays off.
    Prepare();
    Do(delay, pending, [this] { Apply(); });
}
void DelayedHideHandler::OnHide(UIElement&, TransitionMode) {
    Prepare();
    Do(delay, pending, [this] { Apply(); });
}

void WorldObjectsShowHideHandler::OnShow(UIElement&, TransitionMode) { SetActive(worldObjects, true); }
void WorldObjectsShowHideHandler::OnHide(UIElement&, TransitionMode) { SetActive(worldObjects, false); }

void UiParticlesShowHideHandler::OnShow(UIElement&, TransitionMode) { SetActive(uiParticles, true); }
void UiParticlesShowHideHandler::OnHide(UIElement&, TransitionMode) { SetActive(uiParticles, false); }

void CanvasShowHideHandler::OnShow(UIElement&, TransitionMode) {
    // An earlier hide may still be waiting to turn the canvas off, which would blank the element
    // just shown.
    pending.End();
    canvas->SetEnabled(true);
    if (raycaster) raycaster->SetEnabled(true);
}
void CanvasShowHideHandler::OnHide(UIElement&, TransitionMode) {
    if (raycaster) raycaster->SetEnabled(false);
    // With the default of -1 the canvas goes off within this call; with 0.3 it stays visible that
    // long, already deaf to touches.
    Do(hideDelay, pending, [this] { canvas->SetEnabled(false); });
}
void CanvasShowHandler::Apply() {
    canvas->SetEnabled(true);
    if (raycaster) raycaster->SetEnabled(true);
}
void CanvasHideHandler::Prepare() {
    if (raycaster) raycaster->SetEnabled(false);
}
void CanvasHideHandler::Apply() { canvas->SetEnabled(false); }

void BehavioursEnablerShowHandler::OnShow(UIElement&, TransitionMode) { EnableAll(components, true); }
void BehavioursDisablerHideHandler::OnHide(UIElement&, TransitionMode) { EnableAll(components, false); }
void UiGradientShowHandler::OnShow(UIElement&, TransitionMode) {
    gradient->color1 = color1;
    gradient->color2 = color2;
}
void RebuildLayoutShowHandler::OnShow(UIElement&, TransitionMode) {
    // The target is looked at only when the wait is over, as it may be gone by then.
    pending = AfterFrames(2, [this] {
        if (target) target->RebuildLayout();
    });
}

void OverlapTarget::OnAwake() {
    if (!trigger) trigger = Owner().Get<Rect>();
}
void OverlapTarget::Show(bool on) { SetActive(targets, on); }

void OverlapShowHideHandler::OnShow(UIElement&, TransitionMode) {
    // Tested every frame, because scrolling moves the rectangles without a show or hide event.
    perFrame = EveryFrames(1, [this] {
        for (const Weak<OverlapTarget>& target : targets)
            if (target) target->Show(Overlaps(*target->trigger, *frame));
    });
}
void OverlapShowHideHandler::OnHide(UIElement&, TransitionMode) {
    // Ended before the targets go off, so that no later frame switches them on again.
    perFrame.End();
    for (const Weak<OverlapTarget>& target : targets)
        if (target) target->Show(false);
}

void HideOnBackButton::OnShow(UIElement& element, TransitionMode) {
    // Kept because `OnBackButton` is not told which element it is for.
    uiElement = element;
    InputController::Instance()->AddBackButtonHandler(*this);
}
void HideOnBackButton::OnHide(UIElement&, TransitionMode) {
    InputController::Instance()->RemoveBackButtonHandler(*this);
}
void HideOnBackButton::OnBackButton() {
    // One press does one thing: an open list closes first, else the element decides for itself,
    // else it hides. With a list open, a plain element therefore takes two presses to close.
    std::vector<Weak<Dropdown>> lists = uiElement->Owner().Below<Dropdown>(false);
    auto open = std::ranges::find_if(lists, [](const Weak<Dropdown>& list) { return list->IsOpen(); });
    if (open != lists.end()) (*open)->Close();
    else if (auto* decides = dynamic_cast<IBackButtonHandler*>(uiElement.Get())) decides->OnBackButton();
    else uiElement->Hide();
    // Still there: the next press is for it too, not for what lies below.
    if (uiElement && uiElement->IsShowing()) InputController::Instance()->AddBackButtonHandler(*this);
}

void BackOnTapBeside::OnPointerClick(PointerEvent event) {
    Box box = panel->World();
    vec2 way = event.now - vec2(box.x, box.y);
    // The lower edges belong to the panel, the upper ones don't: from x 100 with width 50, a tap
    // at 100 is on it and one at 150 beside it.
    bool isOnPanel = way.x >= 0 && way.y >= 0 && way.x < box.width && way.y < box.height;
    // Sends the key instead of hiding anything, so the handler that holds the back key decides
    // what closes.
    if (!isOnPanel && AnswersPointer(Owner())) PointerInput::Key(PointerInput::Escape);
}

void WaitForClickBehaviour::OnUpdate(float) {
    if (Input::PointerDown()) onClick.Publish();
}

void HideOnAnyClick::OnShow(UIElement& element, TransitionMode) {
    // Holds the element by reference, so both subscriptions below must end with its purge. Shown
    // in frame 200, it can be closed from frame 201 on.
    auto hide = [&element, shown = Loop::FrameCount()] {
        if (Loop::FrameCount() > shown) element.Hide();  // not the click that opened it
    };
    // A second show would otherwise add another pair of watchers to the first.
    watch.Clear();
    watch += WorldObjectExtensions::GetOrAddComponent<WaitForClickBehaviour>(Owner())
                 ->OnClick()
                 .Until(element.OnPurge())
                 .Subscribe(hide);
    // Late: until then the back key finds it, and leaves what lies below open.
    watch += Loop::On(Phase::Late).Until(element.OnPurge()).Subscribe([hide, window = Canvas::WindowSize()] {
        if (Input::AnyKeyDown() || Canvas::WindowSize() != window) hide();  // it would hang in the wrong place
    });
}

void ReplaceShowHandler::OnShow(UIElement& element, TransitionMode) {
    // Shared by all handlers of this class, whichever element they stand beside.
    static Weak<UIElement> latest;
    // `latest` is replaced before the old element hides, so whatever that hide sets off already
    // finds the new one here. Showing the same element twice must not close it, hence the
    // comparison.
    Weak<UIElement> last = std::exchange(latest, element);
    if (last && last != latest && last->IsShowing()) last->Hide();
}

void BlockBackButton::OnShow(UIElement&, TransitionMode) { InputController::Instance()->AddBackButtonHandler(*this); }
void BlockBackButton::OnHide(UIElement&, TransitionMode) {
    InputController::Instance()->RemoveBackButtonHandler(*this);
}
// Takes its place again after each press, so that the next one ends here too.
void BlockBackButton::OnBackButton() { InputController::Instance()->AddBackButtonHandler(*this); }

void UiElementTypeShowHideHandler::OnShow(UIElement&, TransitionMode mode) {
    UiManager::Instance()->ShowUiElement(uiElementType, {}, mode);
}
void UiElementTypeShowHideHandler::OnHide(UIElement&, TransitionMode mode) {
    UiManager::Instance()->HideUiElement(uiElementType, mode);
}

void DelayedHideElementShowHideHandler::OnShow(UIElement& element, TransitionMode) {
    // Each show notes its own time, so the wait starts anew: shown at 10 with a delay of 2, clicks
    // before 12 do nothing.
    clicks = hideButton->OnClick().Subscribe([this, shown = FrameTime(), element = Weak(element)] {
        if (FrameTime() - shown >= delay) element->Hide();
    });
}
