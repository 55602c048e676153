/*
 * Shows one event in one of two states, scheduled or active, and closes once it is neither. The
 * context is turned into an event controller, whose data is kept while the screen is open and
 * handed to the state elements, which unpack it and apply its skin. Changes of the event's status
 * switch the states, and a check each second keeps the travel button up to date.
 */
#include "screens/event_screen.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "engine/canvas/particles.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/system/preferences.h"
#include "events/event_helper.h"
#include "ui/skin_switcher.h"
#include "world/center_controller.h"

bool EventElements::CanShow(const UiContext& context) const {
    EventScreenData shown;
    return context.Get(shown);
}

// Unpacks the context for derived classes, which override the other overload. The result of Get
// isn't tested here because CanShow has asked the same question.
void EventElements::ShowSelf(const UiContext& context, TransitionMode) {
    EventScreenData shown;
    context.Get(shown);
    if (skinSwitcher) skinSwitcher->ActivateSkin(shown.SkinIndex());
    ShowSelf(shown);
}

// ---- soon

void Event1ScheduledState::ShowSelf(const EventScreenData& shown) {
    for (const Weak<Particles>& particles : particleCardPics)
        particles->pictures = {Content::Get<Sprite>(shown.card->Config().PreviewPicture().name)};
    particlesMainObject->SetActive(false);  // it begins anew
    particlesMainObject->SetActive(true);
    cardElement->Hide(TransitionMode::Force);
    hideButton->SetInteractable(false);
    // Counts as shown from the start, even if the screen goes before the card appears.
    shown.eventController->SetCardPreviewShown();
    // The card is captured by value, because the reference to the data may not outlive this call.
    untilPurge += After(delay, [this, card = shown.card] {
        cardElement->Show(card);
        hideButton->SetInteractable(true);
    });
}

// ---- open

void EventActiveState::ShowSelf(const EventScreenData& shown) {
    constexpr const char* army_popup_shown = "army_popup_shown";
    cardElement->Show(shown.card);
    if (playArmyPopupInfo.source.name.empty() || Preference<int>(army_popup_shown)) return;
    untilPurge += Game::MessageBroker.Receive<RewardWasClaimed>().Subscribe([this](const RewardWasClaimed& message) {
        // Index 0 is the first reward of the road; later ones don't bring the popup.
        if (message.rewardIndex != 0) return;
        SetPreference(army_popup_shown, 1);
        UiCommand::FromInfo(playArmyPopupInfo)->Force()->EnqueueCommand();
    });
}

// ---- the screen

static Weak<BaseEventController> EventOf(const UiContext& context) {
    // A number goes before a CenterType. With neither in the context, the zero value of CenterType
    // is looked up.
    CenterType hospital{};
    int number = 0;
    if (context.Get(number)) hospital = CenterType(number);
    else context.Get(hospital);
    return EventHelper::GetEventController(hospital);
}

bool Event_1Screen::CanShow(const UiContext& context) const { return bool(EventOf(context)); }

void Event_1Screen::OnShow(const UiContext& context, TransitionMode) {
    Weak<BaseEventController> event = EventOf(context);
    // The event is told before its status is read, so a change made by this call already counts
    // below.
    event->OnUserReadyToCompleteEvent();
    if (event->Status().Value() != EventStatus::Scheduled && !event->IsActive()) return Hide();
    // Must be set before the subscriptions, as ShowState and ShowWay read the controller from it.
    data = EventScreenData(*event);
    skinSwitcher->ActivateSkin(data.SkinIndex());
    picture->SetActive(true);  // a lesson may have been cut off
    untilPurge += travelButton->OnClick().Subscribe([this] { Travel(); });
    untilPurge += scheduledState->hideButton->OnClick().Subscribe([this] { Hide(); });
    untilPurge += event->Status().Subscribe([this] { ShowState(); });
    untilPurge += Every(1, [this] { ShowWay(); });
}

void Event_1Screen::OnHide(TransitionMode) {
    scheduledState->Hide();
    activeState->Hide();
    data = {};
}

void Event_1Screen::OnBackButton() {
    if (!scheduledState->IsShowing() || scheduledState->hideButton->Interactable()) Hide();
}

void Event_1Screen::ShowState() {
    bool isActive = data.eventController->IsActive();
    if (!isActive && data.eventController->Status().Value() != EventStatus::Scheduled) return Hide();
    scheduledState->Owner().SetActive(!isActive);
    activeState->Owner().SetActive(isActive);
    if (isActive) {
        scheduledState->Hide();
        activeState->Show(data);
        // Sets the travel button now instead of leaving it to the next tick.
        ShowWay();
    } else {
        activeState->Hide();
        scheduledState->Show(data);
    }
}

// An outbreak may begin and end while one looks.
void Event_1Screen::ShowWay() {
    bool isHere = Game::CurrentCenter->CenterType() == data.eventCenterType;
    travelButton->Owner().SetActive(!isHere);
    travelButton->SetInteractable(App::GameCycleController->CanSwitchToCenter());
    crossPromoPanel->SetActive(isHere);
}

void Event_1Screen::Travel() {
    // Taken before Hide, because OnHide empties data and the controller would be lost with it.
    Weak<BaseEventController> event = data.eventController;
    Hide();
    event->TravelToEventCenter();
}
