/*
 * Shows how the patients fare, with one panel for each security level, a gauge for the angriest
 * built sector, and totals for the whole center. RegularPatientsPanel hands each SecurityPanel its
 * sectors, then refreshes them all on a timer and whenever a community changes. A SecurityPanel
 * keeps its sectors only while shown, and works its numbers out anew at each Refresh.
 * PatientsScreen updates its two labels separately, from the center's counters and from game
 * messages.
 */
#include "screens/patients_screen.h"

#include <algorithm>

#include "agents/agent_indicators.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "core/library/services_registry.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/modules_extensions.h"
#include "modules/progress_effect.h"
#include "patients/patients_fellowship.h"
#include "screens/security_look.h"
#include "screens/special_patients.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

static const AggressionIndicatorConfig& Moods() {
    return *Utilities::ServicesRegistry::Get<AggressionIndicatorConfig>();
}

// ---- a level of security

void SecurityPanel::OnStart() {
    untilDestroyed += showButton->OnClick().Subscribe([this] { GoThere(); });
}

void SecurityPanel::OnShow(const std::vector<Ref<SectorController>>& shown) {
    sectors = shown;
    Owner().SetActive(!sectors.empty());
    if (sectors.empty()) return;
    // The first sector speaks for all, as they share one level.
    const SecurityLook& look = SecurityUiConfig::Of(sectors.front()->PatientsCommunity()->Settings().securityLevel);
    titleText->text = look.title.Localize();
    securityIcon->sprite = look.picture;
    plate->color = look.plate;
    // Paired by index: needs, needStats and the rates in Refresh must keep the same order, and
    // needs may not be longer than either.
    for (size_t i = 0; i < needs.size(); i++) needs[i]->Show({.stat = needStats[i]});
    Refresh();
}

void SecurityPanel::Refresh() {
    // One built sector is enough. With no sectors this is false, so a panel without any stops at
    // the unbuilt look.
    bool isBuilt = std::ranges::any_of(sectors, &SectorController::IsBuilt);
    mainState->SetActive(isBuilt);
    notBuilt->SetActive(!isBuilt);
    background->color = isBuilt ? builtColor : notBuiltColor;
    Rect::Of(Owner())->SetSize(Axis::Y, isBuilt ? builtHeight : notBuiltHeight);
    if (!isBuilt) return;

    int amount = 0, cap = 0, cured = 0, inhabited = 0;
    float aggression = 0;
    NeedRates rates{};
    // Patients, beds and cured points are summed over all the sectors, while aggression and needs
    // are averaged over the inhabited ones. Sectors at 0.2 and 0.6 with a third one empty give 0.8
    // / 2 = 0.4. Each inhabited sector weighs the same, however many patients it has.
    for (const Ref<SectorController>& sector : sectors) {
        const PatientsCommunity& community = *sector->PatientsCommunity();
        amount += int(community.Patients().size());
        cap += community.PatientsCap();
        cured += community.CuredPoints();
        if (community.Patients().empty()) continue;  // nobody there is hungry
        inhabited++;
        aggression += community.Aggression();
        NeedRates own = community.AverageNeedRates();
        for (size_t i = 0; i < rates.size(); i++) rates[i] += own[i];
    }
    // At least 1, so that with nobody there the division gives zeros.
    float sharers = float(std::max(inhabited, 1));
    for (float& rate : rates) rate /= sharers;
    // Replaces the averages after they are made, and keeps the row visible even without patients.
    if (fixedNeeds) rates = *fixedNeeds;
    needsRow->SetActive(inhabited > 0 || fixedNeeds);
    nobodyText->SetActive(!needsRow->Active());
    amountText->text = fmt::format("{}/{}", amount, cap);
    curedText->text = Grouped(cured);
    const AggressionEntry& mood = Moods().Of(aggression / sharers);
    aggressionText->text = mood.word.Localize();
    aggressionIndicator->color = mood.color;
    for (size_t i = 0; i < needs.size(); i++) needs[i]->ShowLevel(rates[i]);
}

// The rates stay through hiding and showing until this is called with nothing. It may be called
// before the panel is shown, as the next Refresh picks them up.
void SecurityPanel::FixNeeds(std::optional<NeedRates> rates) {
    fixedNeeds = rates;
    if (!sectors.empty()) Refresh();
}

void SecurityPanel::GoThere() {
    if (sectors.empty()) return;
    // Found before the screen is hidden, because OnHide empties the sectors.
    Ref<ModuleController> first = ModulesExtensions::FirstToBuild(sectors.front());
    UiManager::Instance()->HideUiElement(::UiElementType::Patients);
    first->FocusOnModule();
    first->OpenModuleScreen();
}

// ---- the danger

void StressLevelView::Show(float aggression) {
    float at = std::clamp(aggression, 0.f, 1.f);
    // Both anchors get the same value, so the knob sits at that share of its parent's width: 0.25
    // is a quarter of the way.
    knob->anchorMin.x = knob->anchorMax.x = at;
    const AggressionEntry& mood = Moods().Of(at);
    word->text = mood.word.Localize();
    word->color = mood.color;
}

// ---- the wards

void RegularPatientsPanel::OnShow(const UiContext&, TransitionMode mode) {
    // The index is the level itself, so the panels must be listed in the order of SecurityLevel.
    for (size_t level = 0; level < securityPanels.size(); level++)
        securityPanels[level]->Show(SectorsUnder(SecurityLevel(level)), mode);
    Refresh();
    // Catches what drifts without a community reporting a change.
    untilPurge += Every(3, [this] { Refresh(); });
    for (const Ref<PatientsCommunity>& community : Game::CurrentCenter->PatientsFellowship()->Communities())
        untilPurge += community->OnChanged().Subscribe([this] { Refresh(); });
}

void RegularPatientsPanel::OnHide(TransitionMode mode) {
    for (const Weak<SecurityPanel>& panel : securityPanels) panel->Hide(mode);
}

void RegularPatientsPanel::Refresh() {
    // The highest aggression and not the average: built sectors at 0.3 and 0.9 show 0.9. Unbuilt
    // ones are passed over, and with none built it stays 0.
    float worst = 0;
    for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors())
        if (sector->IsBuilt()) worst = std::max(worst, sector->PatientsCommunity()->Aggression());
    stressLevelView->Show(worst);
    for (const Weak<SecurityPanel>& panel : securityPanels) panel->Refresh();
}

// ---- the screen

void PatientsScreen::ShowSelf(const UiContext& context, TransitionMode mode) {
    TabbedScreen::ShowSelf(context, mode);
    untilPurge += Game::CurrentCenter->PatientsFellowship()->PatientsAmount().Subscribe([this] { ShowBeds(); });
    untilPurge += Game::CurrentCenter->Cured().Subscribe([this] { ShowBeds(); });
    // Reads the numbers a frame after the message, so whoever else listens to it has had time to
    // count.
    auto onceCounted = [this] { untilPurge += AfterFrames(1, [this] { ShowBeds(); }); };
    untilPurge += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(onceCounted);
    untilPurge += Game::MessageBroker.Receive<SpecialPatientGenerated>().Subscribe(onceCounted);
}

// Reads every total afresh, so it makes no difference which of the subscriptions calls it.
void PatientsScreen::ShowBeds() {
    const PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    bedsText->text = LocalizableText("{patients.beds}")
                         .Localize({{"[amount]", std::to_string(patients.PatientsAmount().Value())},
                                    {"[limit]", std::to_string(patients.PatientsCap())},
                                    {"[cured]", Grouped(Game::CurrentCenter->Cured().Value())}});
    specialText->text = SpecialPatientsPanel::CountText();
}
