/*
 * Shows special patients from their blueprints, as a collection and one by one in a popup.
 * SpecialPatientsPanel turns the ids of those met into blueprints and hands one, or an empty
 * context, to each panel of the grid. A filled panel shows its info view and opens the popup on a
 * tap, and the popup uses the same kind of view. Numbers pass through the cards at the moment of
 * showing, so they are as current as the last Show.
 */
#include "screens/special_patients.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_builder.h"
#include "core/ecs/world_object_source.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/ui_helper.h"
#include "patients/patient.h"
#include "screens/security_look.h"
#include "ui/layout_elements.h"
#include "ui/standing_model.h"
#include "ui/ui_manager.h"

// Reads the blueprint, so no living patient is needed. The result is used unchecked: a blueprint
// without this component must not get here.
static const SpecialPatientComponent& ComponentOf(const SpecialPatient& who) {
    return *As<SpecialPatientComponent>(who->GetComponent(SpecialPatientComponent::ClassAlias));
}

// ---- what is said about him

void SpecialPatientInfoView::Show(const SpecialPatient& who) {
    const SpecialPatientComponent& his = ComponentOf(who);
    // The factors scale what the blueprint says: 200 hp at a factor of 1.5 shows as 300.
    float subsidyFactor = Game::Cards->GetCard<ValueCard>(CardId::SpecialCare)->Factor();
    float hpFactor = Game::Cards->GetCard<ValueCard>(CardId::Equality)->Factor();
    title->text = his.title.Localize();
    if (description) description->text = his.description.Localize();
    hp->text = fmt::format("{}", ToInt(float(his.hp) * hpFactor));
    damage->text =
        fmt::format("{}", Game::Cards->GetCard<XavierScientistCard>(CardId::Xavier)->ModifiedDamage(his.damage));
    subsidy->text = "+" + Grouped(std::nearbyint(float(his.subsidy) * subsidyFactor));
    securityIcon->sprite = SecurityUiConfig::Of(his.securityLevel).picture;
    // Stat is touched only in here, so a view without a triangle needs no stat either.
    if (triangle) {
        triangle->SetActive(his.damageStat != Stat::None);
        if (his.damageStat != Stat::None) stat->sprite = UiHelper::StatIcon(his.damageStat);
    }
    ShowBody(who);
}

void SpecialPatientInfoView::ShowBody(const SpecialPatient& who) {
    // Values are rewritten at each Show, but the model is built again only for a different
    // patient.
    if (standing == who) return;
    standing = who;
    // The height comes from the parent of the portrait, not from the portrait itself.
    LetStand(*As<TemplateComponent>(who->GetComponent(TemplateComponent::ClassAlias))->worldObject, *portrait,
             Rect::Of(*portrait->Parent())->Size().y, Portion::HeadAndShoulders);
}

// ---- the collection

void SpecialPatientPanel::OnShow(const UiContext& context, TransitionMode) {
    SpecialPatient who;
    context.Get(who);
    known->Owner().SetActive(bool(who));
    unknown->SetActive(!who);
    buttonForPopup->SetInteractable(bool(who));
    // An empty context leaves nothing to describe and no tap to listen for; the unknown side is
    // already on.
    if (!who) return;
    known->Show(who);
    // The patient is captured by value, so the tap does not depend on the context given to OnShow.
    untilPurge += buttonForPopup->OnClick().Subscribe(
        [who] { UiManager::Instance()->ShowUiElement(::UiElementType::SpecialPatientsPopup, who); });
}

std::string SpecialPatientsPanel::CountText() {
    return fmt::format("{}/{}", Game::GameInstanceController->ExistingSpecialPatients().size(), Total);
}

void SpecialPatientsPanel::OnShow(const UiContext&, TransitionMode) {
    ShowAll();
    untilPurge += Game::MessageBroker.Receive<SpecialPatientGenerated>().Subscribe(
        [this] { untilPurge += AfterFrames(1, [this] { ShowAll(); }); });  // the game remembers him first
}

void SpecialPatientsPanel::ShowAll() {
    std::vector<int32_t> met = Game::GameInstanceController->ExistingSpecialPatients();
    // Has to happen before the loop below, which finds each blueprint by that name.
    std::erase_if(met, [](int32_t id) { return Content::NameOf(id).empty(); });  // of a newer game
    nobody->SetActive(met.empty());
    // Three met patients still give 15 panels, the last 12 of them unknown; 17 met would give 17,
    // so nobody is cut off.
    const std::vector<Weak<UIElement>>& all = panels->Build(std::max(Total, int(met.size())));
    for (size_t i = 0; i < all.size(); i++)
        all[i]->Show(i < met.size() ? UiContext(Content::Get<EntityBuilder>(Content::NameOf(met[i]))) : UiContext());
    panels->AdjustContentHeight();
}

void SpecialPatientsPanel::OnHide(TransitionMode mode) {
    // The panels were shown by hand in ShowAll, so their hiding is passed on by hand too.
    for (const Weak<UIElement>& panel : panels->CurrentElements()) panel->Hide(mode);
}

// ---- one of them

void SpecialPatientPopup::OnShow(const SpecialPatient& who) {
    info->Show(who);
    // The view shows the level only as a picture; its title is added here.
    security->text = SecurityUiConfig::Of(ComponentOf(who).securityLevel).title.Localize();
}
