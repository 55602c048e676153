/*
 * Puts an event's key on the game view, counts down its time on a panel, and gives the chest offer
 * the event's skin. For the key, OnShow waits until the tutorial unlocks events, then Follow
 * subscribes, and ShowStatus decides on each status change and every second whether the key is
 * visible and what it shows.
 */
#include "screens/event_key.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "events/event_helper.h"
#include "progression/tutorial_helper.h"
#include "store_screens/card_panel.h"
#include "ui/skin_switcher.h"

using enum EventStatus;

// ---- the key

void Event_1GameViewPanel::OnShow(const UiContext&, TransitionMode) {
    // Starting inactive lets the first ShowStatus that finds the event near treat the key as newly
    // come, and so show its name.
    Owner().SetActive(false);
    event = EventHelper::GetEventController(eventCenterType);
    if (event) untilPurge += TutorialHelper::OnEventsStuffUnlocked().Subscribe([this] { Follow(); });
}

void Event_1GameViewPanel::Follow() {
    titleText->text = event->Name();
    untilPurge += button->OnClick().Subscribe([this] { Open(); });
    untilPurge += event->Status().Subscribe([this] { ShowStatus(); });
    untilPurge += Every(1, [this] { ShowStatus(); });
}

void Event_1GameViewPanel::ShowStatus() {
    TimeSpan left = event->TimeLeft();
    // With an alarm interval of 3 hours, a scheduled event appears when less than 3 hours are
    // left, not at exactly 3.
    bool isSoon = event->Status().Value() == Scheduled && left < event->Settings().alarmBeforeInterval.TimeSpan();
    bool isShown = isSoon || event->IsActive() || event->IsOver();
    // Has to be read before SetActive below changes the answer.
    bool hasCome = isShown && !Owner().Active();
    Owner().SetActive(isShown);
    if (!isShown) return;
    if (hasCome) ShowName();
    Ref<Card> current = Game::Cards->GetCard(event->RewardCard());
    // This runs every second, so the card is shown again only when it has changed.
    if (card->Card() != current) card->Show(CardShowContext{current, true});
    skinSwitcher->ActivateSkin(isSoon ? ScheduledSkin : ActiveSkin);
    attentionSign->SetActive(event->IsRewardAvailable());
    timerText->text =
        left > TimeSpan() ? CommonLocalizationKeys::TwoSectionsTime(left, true, true) : overText.Localize();
    // The color changes only in the last hour of a running event, not in the hour before it opens.
    timerText->color = event->IsActive() && left < std::chrono::hours(1) ? lastHour : White;
}

void Event_1GameViewPanel::ShowName() {
    // A window taller than wide gets no name plate.
    if (Canvas::WindowSize().x < Canvas::WindowSize().y) return namePlate->Hide();
    namePlate->Show();
    untilPurge += After(nameStays, [this] { namePlate->Hide(); });
}

void Event_1GameViewPanel::Open() {
    // Once the event is over, the key leads to its completion; before that it opens the event's
    // screen, even if the event is only scheduled.
    if (event->IsOver()) event->OnUserReadyToCompleteEvent();
    else UiManager::Instance()->ShowUiElement(::UiElementType::Event1, eventCenterType);
}

// ---- the countdown

void Event_1TimerPanel::OnShow(const EventScreenData& shown) {
    // The controller is captured by itself, because the reference shown need not outlive this
    // call, while the tick does.
    auto tick = [this, event = shown.eventController] {
        bool isOver = event->TimeLeft() <= TimeSpan();
        if (watchPicture) watchPicture->SetActive(!isOver);
        text->text =
            isOver ? readyText.Localize() : CommonLocalizationKeys::TwoSectionsTime(event->TimeLeft(), true, true);
    };
    // Called directly, so that the text does not depend on when Every first fires.
    tick();
    untilPurge += Every(1, tick);
}

// ---- among the offers

void Event_1ExtraChestTimerPanel::OnShow(const Ref<ICarouselOfferInstance>& offer) {
    CarouselOfferItem::OnShow(offer);
    // Without an active event the skin stays as it was.
    if (Weak<BaseEventController> event = EventHelper::LongestActive())
        skinSwitcher->ActivateSkin(CenterExtensions::EventSkinIndex(event->EventCenterType()));
}
