/*
 * Fills the previews of an event's card, chest and wheel from its settings and present state. The
 * wheel's panel hands its event to two chest buttons, and a click there queues the preview element
 * named in that event's settings. The chest popup and the wheel's panel both listen for
 * WeGotTheWheelMessage, so winning the wheel switches their objects while they are open.
 */
#include "screens/event_previews.h"

#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "core/util/math_helper.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "events/event_helper.h"
#include "screens/resource_buttons.h"
#include "store_screens/card_panel.h"
#include "store_screens/chest_picture.h"
#include "store_screens/chest_popup.h"

// ---- the card

void CardPreviewPanel::OnShow(const UiContext& context, TransitionMode) {
    Ref<Card> card;
    context.Get(card);
    // The card stays null when the context holds none, and the whole panel is then switched off.
    Owner().SetActive(bool(card));
    if (!card) return;
    pass->Show(CardShowContext{card, true});
    descriptionText->text = card->Config().description.Localize();
    // A card at level 0 shows the effect of level 1; one at level 3 shows its own.
    effectText->text = EffectAt(*card, std::max(card->Level(), 1));
}

// ---- the chest

void Event_1ChestPreviewButton::OnStart() {
    untilDestroyed += showChestPreviewButton->OnClick().Subscribe([this] {
        // Looked up at each click, because Event_1WheelPreviewPanel may set eventCenterType after
        // OnStart has run.
        Weak<BaseEventController> event = EventHelper::GetEventController(eventCenterType);
        UiCommand::FromInfo(event->Settings().chestPreviewElement, EventScreenData(*event, ItemSourceID::EventUI))
            ->EnqueueCommand();
    });
}

static void Toggle(const std::vector<Weak<SceneObject>>& objects, bool on) {
    for (const Weak<SceneObject>& object : objects) object->SetActive(on);
}

void Event_1ChestPreviewPopup::ShowSelf(const EventScreenData& shown) {
    Weak<BaseEventController> event = shown.eventController;
    if (!event->IsActive()) return Hide();  // nobody pays for a wheel that will never turn
    // The present status was tested just above, so the first value is skipped and only later
    // changes can close the popup.
    untilPurge += event->Status().Skip(1).Subscribe([this, event] {
        if (!event->IsActive()) Hide();
    });
    chestPopup->Show(ChestPopupParam{event->ChestType(), shown.source});
    // StartWith runs the handler once right away, so the objects are right before any message
    // comes.
    untilPurge += Game::MessageBroker.Receive<WeGotTheWheelMessage>().StartWith({}).Subscribe([this, event] {
        Toggle(noWheelGOs, !event->HasWheel());
        Toggle(hasWheelGOs, event->HasWheel());
    });
    // Only a click that leads to the store closes the popup; after others it stays open.
    untilPurge += gemsButton->OnEveryClick().Subscribe([this](GemsButtonContext click) {
        if (click == GemsButtonContext::ToStore) Hide();
    });
}

// ShowSelf shows chestPopup by a call of its own, so it has to be hidden the same way.
void Event_1ChestPreviewPopup::HideSelf(TransitionMode) { chestPopup->Hide(); }

// ---- the wheel

void WheelInfoElement::OnShow(const EventScreenData& shown) {
    const Event_1SettingsComponent& wheel = shown.eventController->Settings();
    // The settings are of different kinds: cured and income are multipliers, shards is a factor
    // turned into an added percentage, and offline is a number of hours, so 8 becomes 8 with the
    // short word for hours right after it.
    curedEffect->text = fmt::format("×{}", wheel.wheelCuredFactor);
    incomeEffect->text = "×" + UpTo(wheel.wheelIncomeFactor, 2);
    shardsEffect->text = fmt::format("+{}%", MathHelper::PercentageFromFactor(wheel.wheelShardsFactor));
    offlineEffect->text = fmt::format("{}{}", wheel.wheelOfflineHoursLimit, CommonLocalizationKeys::HoursShort());
}

void Event_1WheelPreviewPanel::OnShow(const EventScreenData& shown) {
    // Both buttons need this before a click, or they would open the chest of their preset event.
    noWheelChestPreviewButton->eventCenterType = hasWheelChestPreviewButton->eventCenterType = shown.eventCenterType;
    wheelInfo->Show(shown);
    Weak<BaseEventController> event = shown.eventController;
    chest->Show(event->ChestType());
    // Exactly one of the two panels is active, from the first run that StartWith causes.
    untilPurge += Game::MessageBroker.Receive<WeGotTheWheelMessage>().StartWith({}).Subscribe([this, event] {
        noWheelPanel->SetActive(!event->HasWheel());
        hasWheelPanel->SetActive(event->HasWheel());
    });
}
