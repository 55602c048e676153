/*
 * Turns news of the game into banners in a column. `NotificationsPanel` listens for outbreaks,
 * trucks, income and cures, takes a banner from the pool, shows it and calls `Arrange`, which
 * reads from the order of the siblings who stands and who lies behind. A banner moves by two
 * tweens, one for the height of its place and one for the slide of its view, and returns to the
 * pool when its place has closed. The derived banners call the base `OnShow` first, then write
 * their text and settle when they leave.
 */
#include "screens/notifications.h"

#include <algorithm>
#include <ranges>

#include "agents/outbreak.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "core/scene/asset_pool.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/flow/loop.h"
#include "modules/module_controller.h"
#include "patients/discharge.h"
#include "patients/patient.h"
#include "progression/tutorial_helper.h"
#include "ui/clickable.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"
#include "world/center_time.h"

// ---- a banner

void NotificationElement::OnShow(const UiContext&, TransitionMode) {
    // Only a banner that was away starts closed and outside. One called back on its way out is
    // still active and turns around from where it is, without a jump.
    if (!IsActive()) {
        layoutElement->preferred.y = 0;
        Rect::Of(*viewRectTransform)->position.x = hideOffset;
        Owner().SetActive(true);
    }
    Slide(showOffset, transitionDuration);  // into the room that `Arrange` gives it
}

void NotificationElement::OnHide(TransitionMode) {
    if (!IsActive()) return;
    Slide(hideOffset);
    // The place closes after the view has left: with 0.2 seconds and no `emptyFor`, it slides
    // until 0.2, closes until 0.4 and is then released. A new `MakeRoom` before that pauses this
    // tween, and the release with it.
    MakeRoom(0, transitionDuration + emptyFor)->OnComplete([this] { AssetPool::Instance()->Release(Owner()); });
    if (auto panel = Owner().Above<NotificationsPanel>()) panel->Arrange();
}

void NotificationElement::Stand() {
    // A fold may still be waiting from the time it lay behind; it would take the words from a
    // banner that stands again.
    untilCovered.End();
    MakeRoom(preferredHeight);
    Fold(INFINITY);
}

// One can read it until the one in front has slid over it.
void NotificationElement::LieBehind(const NotificationElement& front, float edge) {
    MakeRoom(edge);
    // Twice the duration, since the one in front first gets its room and then slides in. Its width
    // is copied now, so the wait does not depend on that banner still being there.
    untilCovered = After(transitionDuration * 2, [this, most = front.width] { Fold(most); });
}

void NotificationElement::Fold(float most) {
    mostWidth = most;
    FitWidth();
    // Infinity means no limit; with any finite width the words are hidden, even if they would fit.
    for (const Weak<Label>& text : {titleText, valueText}) text->Owner().SetActive(most == INFINITY);
}

Ref<Tween> NotificationElement::MakeRoom(float height, float delay) {
    // Two tweens must not write the same height. The new one begins at the present height, so a
    // change halfway stays smooth.
    if (room) room->Pause();
    room = TweenTo<float>(
        *layoutElement, [this] { return layoutElement->preferred.y; },
        [this](float to) { layoutElement->preferred.y = to; }, height, transitionDuration);
    room->SetDelay(delay)->Play();
    return room;
}

void NotificationElement::Slide(float offset, float delay) {
    if (slide) slide->Pause();
    Rect& view = *Rect::Of(*viewRectTransform);
    slide = TweenTo<float>(
        view, [&view] { return view.position.x; }, [&view](float to) { view.position.x = to; }, offset,
        transitionDuration);
    slide->SetEase(transitionEase)->SetDelay(delay)->Play();
}

void NotificationElement::Write(const std::string& value) {
    constexpr float besideText = 164;  // the picture and the margins
    valueText->text = value;
    // The longer text decides: 100 and 60 give 164 + 100 = 264.
    width = besideText + std::max(titleText->PreferredWidth(), valueText->PreferredWidth());
    FitWidth();
}

void NotificationElement::FitWidth() {
    // The place and the view keep the same width. Behind a banner of 264 one of 300 shrinks to
    // 264, while one of 200 stays as it is.
    for (const SceneObject* part : {&Owner(), &*viewRectTransform})
        Rect::Of(*part)->SetSize(Axis::X, std::min(width, mostWidth));
}

// ---- the next patients

void TruckNotificationElement::OnShow(const UiContext& context, TransitionMode mode) {
    NotificationElement::OnShow(context, mode);
    TimeSpan truckTime{};
    context.Get(truckTime);
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    untilPurge += Subscription(clock.Schedule(truckTime, false, [this](IntradayTimestamp&) { Hide(); }));
    auto showLeft = [this, truckTime, &clock] {
        TimeSpan left = truckTime - clock.CenterTimeOfDay();
        // The time is one of the day, so the truck may come after midnight: at 22:00 a truck at
        // 6:00 gives -16 hours, and with a day added 8.
        if (left < TimeSpan::zero()) left += std::chrono::hours(24);
        Write(CommonLocalizationKeys::TwoSectionsTime(clock.ToRealTime(left), false, true));
    };
    showLeft();
    untilPurge += Every(0.25, showLeft);
}

// ---- money

void IncomeNotificationElement::OnShow(const UiContext& context, TransitionMode mode) {
    NotificationElement::OnShow(context, mode);
    IncomeMessage message;
    context.Get(message);
    const Look& look = LookOf(message);
    bool isGain = message.amount >= 0, isSpecial = !message.special.empty();
    picture->sprite = look.picture;
    background->color = isGain ? positiveColor : negativeColor;
    // Set anew for each message, since the banner may come from the pool. `ShowNotification` reads
    // it right after `Show`, so it cannot be set later.
    staysInFront = isSpecial;
    titleText->text = isSpecial ? message.special : look.title.Localize();
    valueText->color = isGain ? positiveTextColor : negativeTextColor;
    // Zero counts as a gain and gets the plus sign and the positive colors.
    Write((isGain ? "+" : "") + Grouped(message.amount));
    untilPurge += After(isSpecial ? durationOfSpecial : duration, [this] { Hide(); });
}

const IncomeNotificationElement::Look& IncomeNotificationElement::LookOf(const IncomeMessage& message) const {
    switch (message.context) {
        case IncomeContext::Balance: return message.amount < 0 ? losses : profits;
        case IncomeContext::NewPatient: return message.special.empty() ? newPatient : specialPatient;
        case IncomeContext::PatientFree: return patientFree;
    }
    // A context without a look is an error, not a banner with empty text.
    throw Error("There is no banner for the income '{}'.", message.context);
}

// ---- a cure

void CuredNotificationElement::OnShow(const UiContext& context, TransitionMode mode) {
    NotificationElement::OnShow(context, mode);
    PatientReadyForCureMessage message;
    context.Get(message);
    Write(invitation.Localize());
    HideAfter(duration);
    // Only the first tap counts, so the reaction to the cure cannot run twice while the banner
    // leaves.
    untilPurge += ClicksOf(*viewRectTransform)->Take(1).Subscribe([this, message] { SayGoodbye(message); });
}

void CuredNotificationElement::HideAfter(float seconds) {
    patience = After(seconds, [this] { Hide(); });
}

void CuredNotificationElement::SayGoodbye(const PatientReadyForCureMessage& message) {
    // Replaces the longer wait, and also starts one where `CancelHideTimer` had ended it, so a
    // tapped banner leaves in either case.
    HideAfter(0.5);
    if (!message.cure) return;  // he has gone without the player
    CameraController::SetPositionSpeedBased(message.patient->Transform().World().position, 1000, Ease::OutQuad);
    message.cure->OnCuredReaction();
    curedEffect.Show();
}

// ---- the column

void NotificationsPanel::OnShow(const UiContext&, TransitionMode) {
    if (auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>())
        untilPurge += outbreaks->OutbreakActive().Subscribe([this](bool isActive) { ShowOutbreak(isActive); });
    untilPurge += Game::MessageBroker.Receive<TruckMessage>().Subscribe([this](const TruckMessage& message) {
        // A banner that is still sliding out counts as there, and the message is dropped then.
        if (!truck || !truck->IsActive()) truck = ShowNotification(truckElement, message.truckTime);
    });
    untilPurge += Game::MessageBroker.Receive<IncomeMessage>().Subscribe(
        [this](const IncomeMessage& message) { ShowNotification(incomeElement, message); });
    auto listen = [this] {  // a lesson shows the first one itself
        untilPurge += Game::MessageBroker.Receive<PatientReadyForCureMessage>().Subscribe(
            [this](const PatientReadyForCureMessage& message) { ShowNotification(curedElement, message); });
    };
    untilPurge +=
        TutorialHelper::OnFirstCenterTutorialCompleted(AuxiliaryTutorialType::new_game_cured).Subscribe(listen);
}

void NotificationsPanel::OnHide(TransitionMode) {
    for (const Weak<NotificationElement>& banner : notificationRoot->Below<NotificationElement>(false)) banner->Hide();
}

void NotificationsPanel::ShowOutbreak(bool isActive) {
    bool isThere = outbreak && outbreak->IsActive();
    if (!isActive && isThere) outbreak->Hide();
    if (!isActive) return;
    if (!isThere) outbreak = ShowNotification(outbreakElement, {});
    else if (!outbreak->IsShowing()) {  // on its way out
        // `Show` only brings the view back. `Arrange` has to follow: through `Stand` or
        // `LieBehind` it replaces the tween that closes the place and would release the banner.
        outbreak->Show();
        Arrange();
    }
}

Ref<CuredNotificationElement> NotificationsPanel::ShowTutorialCuredNotification(
    const PatientReadyForCureMessage& message) {
    return As<CuredNotificationElement>(ShowNotification(curedElement, message));
}

Ref<NotificationElement> NotificationsPanel::ShowNotification(const AssetName<Template>& banner,
                                                              const UiContext& context) {
    Ref<NotificationElement> element(
        AssetPool::Instance()->GetAsset<NotificationElement>(banner, *notificationRoot).Get());
    // Whoever is moved last ends up in front: first the new banner, then those that stay in front,
    // then the outbreak. If income arrives while a special patient and an outbreak are showing,
    // these two stand and the income lies behind.
    element->Owner().SetSiblingIndex(-1);
    element->Show(context);
    for (const Weak<NotificationElement>& one : notificationRoot->Below<NotificationElement>(false))
        if (one->staysInFront && one->IsShowing()) one->Owner().SetSiblingIndex(-1);
    if (outbreak && outbreak->IsShowing()) outbreak->Owner().SetSiblingIndex(-1);
    Arrange();
    return element;
}

// Goes from the newest to the oldest and counts only banners that are showing; those on their way
// out close by themselves. Of seven, two stand at full height, the next three look out by 14 each,
// and the last two get no height. `front` is the second one by then, and its width limits those
// behind.
void NotificationsPanel::Arrange() {
    constexpr int standing = 2, visible = 5;
    constexpr float edge = 14;
    int count = 0;
    Weak<NotificationElement> front;
    for (const Ref<SceneObject>& object : notificationRoot->Children() | std::views::reverse) {
        Weak<NotificationElement> banner = object->Get<NotificationElement>();
        if (!banner || !banner->IsShowing()) continue;
        if (++count > standing) {
            banner->LieBehind(*front, count > visible ? 0 : edge);
            continue;
        }
        banner->Stand();
        front = banner;
    }
}

void FocusOnEntrance::OnAwake() {
    if (Observable<>* clicks = ClicksOf(Owner()))
        untilDestroyed += clicks->Subscribe([this] {
            // Looked up at the tap, so it follows the current center; without admissions the
            // camera stays where it is.
            auto admissions = Game::CurrentCenter->GetModules(ModuleType::Admissions);
            if (admissions.empty()) return;
            CameraController::SetPositionSpeedBased(admissions.front()->WorldObject()->World().position + offset, 1000,
                                                    Ease::OutQuad);
        });
}
