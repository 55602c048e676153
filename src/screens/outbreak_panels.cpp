#include "screens/outbreak_panels.h"

#include <algorithm>

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/sound/sounds.h"
#include "engine/system/window.h"
#include "modules/stat_widgets.h"
#include "progression/lead_to.h"
#include "ui/child_click.h"
#include "ui/clickable.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

namespace {

// What makes orderlies stronger and isn't there yet; -1: all of it is.
int MissingGear(const OrderliesRoomController& room) {
    const std::vector<Weak<IFacility>>& pieces = room.Facilities();
    auto isMissing = [](const Weak<IFacility>& piece) {
        FacilityTier first = piece->NextTierInfo();
        return !piece->IsBuilt() && !piece->IsForGems() && (first.hp > 0 || first.damage > 0);
    };
    auto found = std::ranges::find_if(pieces, isMissing);
    return found == pieces.end() ? -1 : int(found - pieces.begin());
}

}  // namespace

// Who has nobody needs somebody first. The others win by equipment, and then by number.
void LeadToHelpAgainstOutbreaks() {
    auto room = Game::CurrentCenter->GetModule<OrderliesRoomController>();
    bool isAnybodyLeft = !Game::CurrentCenter->StaffController()->GetGuild(AgentType::Orderly)->Staff().empty();
    int gear = room && isAnybodyLeft ? MissingGear(*room) : -1;
    if (gear >= 0) LeadTo(*room, gear);
    else UiManager::Instance()->ShowUiElement(UiElementType::Staff);
}

void OutbreakVignette::OnShow(const UiContext&, TransitionMode) {
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    for (const Weak<SceneObject>& edge : edges) edge->SetActive(false);
    if (!outbreaks) return;
    untilPurge += outbreaks->OutbreakActive().Subscribe([this](bool isActive) {
        for (const Weak<SceneObject>& edge : edges) edge->SetActive(isActive);
        if (flash) std::exchange(flash, nullptr)->Pause();
        if (!isActive) return;
        group->alpha = 1;
        flash = TweenTo<float>(
            *group, [this] { return group->alpha; }, [this](float to) { group->alpha = to; }, minAlpha, flashTime);
        flash->SetEase(Ease::InQuad)->SetLoops(-1, true)->Play();
    });
}

void OutbreakNotificationElement::OnShow(const UiContext& context, TransitionMode mode) {
    NotificationElement::OnShow(context, mode);
    auto showTime = [this, start = Loop::FrameTime()] {
        Write(CommonLocalizationKeys::TwoSectionsTime(Seconds(Loop::FrameTime() - start), false, true));
    };
    showTime();
    untilPurge += Every(0.25, showTime);
}

static std::optional<vec3> PlaceOfOutbreak() {
    if (!OutbreakController::IsOutbreakHere()) return {};
    return Game::CurrentCenter->GetMechanic<OutbreakController>()->OutbreakInstance()->TryFindEpicenter();
}

void FocusOnOutbreak::OnAwake() {
    if (Observable<>* clicks = ClicksOf(Owner())) untilDestroyed += clicks->Subscribe([this] { Look(); });
}

void FocusOnOutbreak::Look() {
    std::optional<vec3> place = PlaceOfOutbreak();
    if (!place) return;
    bool isUpright = Window::Size().y > Window::Size().x;  // it sees less of a long row of fights
    CameraController::LookClosely(*place, isUpright ? 42 : 30);
    following = Every(1.5, [this, place = *place]() mutable {
        bool isLedAway =
            UiManager::Instance()->IsInRoom() || glm::distance(CameraController::PointInPlane(), place) > 3;
        std::optional<vec3> next = isLedAway ? std::nullopt : PlaceOfOutbreak();
        if (!next) return following.End();
        place = *next;
        CameraController::SetPositionSpeedBased(place, 20, Ease::InOutQuad);
    });
}

void OutbreakResultScreen::OnShow(const Ref<OutbreakController>& outbreaks) {
    outbreakController = outbreaks;
    const Ref<OutbreakInstance>& outbreak = outbreaks->OutbreakInstance();
    if (!outbreak) return Hide();
    const Look& look = outbreak->State() == OutbreakState::OrderliesWon ? won : lost;
    title->text = look.title.Localize();
    description->text = look.description.Localize({{"[amount]", std::to_string(outbreak->Escaped())}});
    bool isAnybodyLeft = !Game::CurrentCenter->StaffController()->GetGuild(AgentType::Orderly)->Staff().empty();
    hint->text = (isAnybodyLeft ? look.hint : nobodyIsLeft).Localize();
    resultPicture->sprite = look.picture;
    plate->color = look.plate;
    bool hasCasualties = outbreak->OrderliesCasualties() > 0;
    casualties->SetActive(hasCasualties);
    panel->SetSize(Axis::Y, hasCasualties ? height : heightWithoutCasualties);
    casualtiesText->text = fmt::format("{}", outbreak->OrderliesCasualties());
    reason->Show(outbreak->Reason());
    bool hadLosses = outbreak->State() != OutbreakState::OrderliesWon || hasCasualties;
    ok->Owner().SetActive(!hadLosses);
    later->Owner().SetActive(hadLosses);
    help->Owner().SetActive(hadLosses);
    untilPurge += later->OnClick().Subscribe([this] { Hide(); });
    untilPurge += help->OnClick().Subscribe([this] {
        Hide();
        LeadToHelpAgainstOutbreaks();
    });
    Sounds::PlayOnce(look.sound);
}

void OutbreakResultScreen::OnHide(TransitionMode) {
    if (Ref<OutbreakController> outbreaks = std::exchange(outbreakController, nullptr))
        outbreaks->ProceedFinishedOutbreak();
}
