/*
 * Shows an event as a card among the hospitals, with its time, its cured count and the button that
 * leads there. OnStart binds the button once, while OnShow looks the event up anew and has Refresh
 * run on status changes and every second. Refresh works everything out from the present state of
 * the event and its hospital, so the card itself remembers nothing but the event.
 */
#include "screens/event_hospital_card.h"

#include "agents/outbreak.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "progression/tutorial_helper.h"
#include "screens/relocation_screen.h"
#include "world/center_controller.h"

void Event_1CenterPanel::OnStart() {
    untilDestroyed += travelButton->OnClick().Subscribe([this] {
        // This handler outlives a single showing, so the event may be missing when it runs.
        if (!event) return;
        // Must agree with ShowWay, which labels the button as a claim in this same case.
        if (event->IsOver()) event->OnUserReadyToCompleteEvent();
        else event->TravelToEventCenter();
    });
}

void Event_1CenterPanel::OnShow(const UiContext&, TransitionMode) {
    event = EventHelper::GetEventController(eventCenterType);
    if (!event || !TutorialHelper::IsEvent_1RelocationPanelUnlocked()) return Hide();
    untilPurge += event->Status().Subscribe([this] { Refresh(); });
    // The tick moves the countdown, and also picks up what has no subscription here, such as an
    // outbreak or the cured count.
    untilPurge += Every(1, [this] { Refresh(); });
}

void Event_1CenterPanel::Refresh() {
    bool isRunning = event->IsActive();
    background->color = isRunning ? unlockedColor : lockedColor;
    ShowTime();
    ShowWay();
    Weak<CenterController> hospital = event->EventCenter();
    // A running event whose hospital does not exist yet counts 0; one that is not running shows
    // the count of the last time.
    int cured = !isRunning ? event->Statistics().lastCured : hospital ? hospital->Cured().Value() : 0;
    // One that has just ended is counted when its last screen is answered.
    bool isNext = event->Status().Value() == EventStatus::Scheduled;
    // Before the first event was completed there is no earlier count, so the panel stays hidden.
    statusPanel->SetActive(isRunning || (isNext && event->Statistics().eventsCompleted > 0));
    curedLabel->SetActive(isRunning);
    previousHighScoreLabel->SetActive(!isRunning);
    curedCounter->text = Grouped(cured);
}

void Event_1CenterPanel::ShowTime() {
    bool isPlanned = event->Status().Value() == EventStatus::Scheduled;
    opens->SetActive(isPlanned);
    closes->SetActive(event->IsActive());
    timerText->Owner().SetActive(isPlanned || event->IsActive());
    timerText->text = CommonLocalizationKeys::TwoSectionsTime(event->TimeLeft(), true, true);
}

void Event_1CenterPanel::ShowWay() {
    Weak<CenterController> hospital = event->EventCenter();
    bool isRunning = event->IsActive(), isHere = hospital && hospital == Game::CurrentCenter;
    bool isKnown = hospital && hospital->EverLoaded(), isOutbreak = OutbreakController::IsOutbreakHere();
    bool isOver = event->IsOver();  // what he won there waits
    youAreHereState->SetActive(isHere);
    travelButton->Owner().SetActive(!isHere);
    // An outbreak here blocks travel but not the claim of an event that is over.
    travelButton->SetInteractable(isOver || (isRunning && !isOutbreak));
    // The order decides: over comes before outbreak, and outbreak before known. A running event
    // with a known hospital still says no travel during an outbreak.
    const char* way = isOver                    ? "{screen.claim}"
                      : isRunning && isOutbreak ? "{hospitals.no_travel}"
                      : isKnown                 ? "{hospitals.travel}"
                                                : "{hospitals.open}";
    travelText->text = LocalizableText(way).Localize();

    bool isEarning = isRunning && isKnown && !isHere;
    // Hidden when the event is over, and while it runs if the player is there or has never loaded
    // that hospital. isKnown also guarantees that hospital can be dereferenced below.
    status->Owner().SetActive((!isRunning && !isOver) || isEarning);
    if (!isRunning) status->ShowLocked();
    else if (isEarning) status->ShowEarning(*hospital);
}
