/*
 * Shows the state of a room with a vehicle in two places: as a sign over the room and as a panel
 * in its sheet. Both draw everything anew in `ShowState`, when the room reports a change and also
 * on a timer, which keeps the time left and the readiness of an orderly current. The keys of the
 * panel send the vehicle off or claim its reward, and then close the screen.
 */
#include "screens/transport_screens.h"

#include "agents/agent.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "ui/progress_bars.h"
#include "world/camera_controller.h"

static Tokens TokensOf(const TransportModule& room) {
    return {{"[filled]", std::to_string(room.Filled())},
            {"[capacity]", std::to_string(room.Capacity())},
            {"[timeLeft]", CommonLocalizationKeys::FromTimespan(room.TripTimeLeft())}};
}

// A missing orderly matters only when the vehicle could leave; in any other state this is false.
static bool IsOrderlyMissing(const TransportModule& room) {
    return room.Status() == TransportStatus::ReadyForTrip && !room.IsOrderlyReady();
}

// ---- the sign

void TransportIndicator::OnPlay(const Ref<ModuleController>& module) {
    room = As<TransportModule>(module);
    ShowState();
    watch = room->OnChanged().Subscribe([this] { ShowState(); });
    refresh = Every(0.5, [this] { ShowState(); });
}

void TransportIndicator::OnStop() {
    ModuleIndicator::OnStop();
    // The timer reads `room`, so it has to end before the pointer is cleared.
    refresh.End();
    room = nullptr;
}

void TransportIndicator::ShowState() {
    // Later choices win over the panel of the status. Filled 4 of 4 with an orderly ready gives
    // `fullPanel`; without one it gives `noOrderlyPanel`, or stays with the status if there is no
    // such panel.
    Weak<SceneObject> wanted = panels[room->Status()];
    bool isFull = room->Status() == TransportStatus::ReadyForTrip && room->Filled() >= room->Capacity();
    if (fullPanel && isFull && room->IsOrderlyReady()) wanted = fullPanel;
    if (noOrderlyPanel && IsOrderlyMissing(*room)) wanted = noOrderlyPanel;
    for (const Weak<SceneObject>& panel : {fullPanel, noOrderlyPanel})
        if (panel) panel->SetActive(panel == wanted);
    for (const auto& [status, panel] : panels) panel->SetActive(panel == wanted);
    filledText->text = fmt::format("{}/{}", room->Filled(), room->Capacity());
    // With a capacity of 0 the bar keeps its last value instead of dividing by zero.
    if (room->Capacity() > 0) filledBar->SetValue(float(room->Filled()) / float(room->Capacity()));
    tripText->text = CommonLocalizationKeys::FromTimespan(room->TripTimeLeft());
}

// ---- in the sheet

bool TransportPanel::CanShow(const UiContext& context) const {
    // `OnShow` takes the room without a check of its own and relies on this one.
    Ref<TransportModule> shown;
    return context.Get(shown) && shown->ModuleType() == moduleType;
}

void TransportPanel::OnShow(const UiContext& context, TransitionMode) {
    context.Get(room);
    untilPurge += tripButton->OnClick().Subscribe([this] { TryGo(); });
    if (claimButton) untilPurge += claimButton->OnClick().Subscribe([this] { TryClaim(); });
    untilPurge += room->OnChanged().Subscribe([this] { ShowState(); });
    untilPurge += Every(1, [this] { ShowState(); });  // somebody may be free again
    ShowState();
}

void TransportPanel::ShowState() {
    bool isOrderlyMissing = IsOrderlyMissing(*room);
    const LocalizableText& line = isOrderlyMissing ? noOrderly : descriptions[room->Status()];
    descriptionText->text = line.Localize(TokensOf(*room));
    descriptionText->color = isOrderlyMissing ? noOrderlyColor : color;
    noOrderlyPicture->SetActive(isOrderlyMissing);
    tripButton->Owner().SetActive(room->Status() == TransportStatus::ReadyForTrip);
    tripButton->SetInteractable(!isOrderlyMissing);
    if (claimButton) claimButton->Owner().SetActive(room->Status() == TransportStatus::ReadyForClaim);
    reward->text = fmt::format("+{}", room->Reward());

    // Without a key the words have its place, too.
    bool hasKey = tripButton->Owner().Active() || (claimButton && claimButton->Owner().Active());
    constexpr float margins = 44;
    Rect& words = *Rect::Of(descriptionText->Owner());
    // With the words at x = 20 and a key 160 wide this gives -20 - 44 - 160 = -224, and without a
    // key -64.
    words.sizeDelta.x = -words.position.x - margins - (hasKey ? Rect::Of(tripButton->Owner())->sizeDelta.x : 0);
}

void TransportPanel::TryGo() {
    // The room may refuse; then the screen stays open and only draws the present state.
    if (!room->SendToTrip()) return ShowState();
    if (!claimButton) paid.Show();  // passengers pay when they leave
    // `OnHide` clears `room`, so the place is read before the screen is hidden.
    vec3 place = room->WorldObject()->World().position;
    screen->Hide();
    CameraController::EndVisitAt(place);  // so that one sees it leave
}

void TransportPanel::TryClaim() {
    // A press that comes when no reward is waiting claims nothing, but closes the screen all the
    // same.
    if (room->Status() == TransportStatus::ReadyForClaim) {
        paid.Show();
        room->ClaimReward();
    }
    screen->Hide();
}
