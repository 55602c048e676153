/*
 * Fills the cards that tell about a room: its phases of the day, what its food or meds do, what
 * its mentors bring, and how its orderlies stand against the patients. `ModuleInfoPanel::ShowSelf`
 * writes the description and hides the old cards; each card reads its own room in `OnShow`. What
 * may change while a card is open hangs on `untilPurge`: a subscription for the effect of food and
 * meds, a repeating timer for mentors and forces. The other values are read once per show.
 */
#include "screens/room_panels.h"

#include <algorithm>
#include <cmath>

#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/library/services_registry.h"
#include "economy/cash_transport.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "modules/portions.h"
#include "modules/sector.h"
#include "modules/stat_widgets.h"
#include "modules/ui_helper.h"
#include "modules/workshop.h"
#include "patients/patients_community.h"
#include "screens/modules_list.h"
#include "ui/progress_bars.h"
#include "world/center_controller.h"

void ModuleInfoPanel::ShowSelf(const UiContext& context, TransitionMode) {
    Ref<ModuleController> room;
    context.Get(room);
    descriptionText->text = room->ModuleDetailedDescription();
    HideChildren(TransitionMode::Force);  // the cards of another room
}

// ---- its day

std::vector<SchedulePhaseInfo> RoomPhasesPanel::PhasesIn(const UiContext& context) const {
    Ref<ModuleController> room;
    context.Get(room);
    auto line = rooms.find(room->ModuleType());
    if (line == rooms.end()) return {};
    // Patients' phases come first, then those of the staff. The merging below looks only at the
    // last phase found, so this order decides which ones can join.
    std::vector<SchedulePhaseInfo> all = AndFake(PatientsPhases()), ofStaff = StaffPhases(), found;
    all.insert(all.end(), ofStaff.begin(), ofStaff.end());
    for (SchedulePhaseInfo phase : all) {
        auto here = std::ranges::find(line->second, phase.schedulePhaseCreator, &RoomPhase::phase);
        if (here == line->second.end()) continue;
        // Replaced before the comparison below, so that two different phases shown as the same one
        // can merge. `phase` is a copy; the lists of the day stay as they are.
        if (here->shownAs) phase.schedulePhaseCreator = here->shownAs;
        // Taken anew in each round, because `push_back` may move the elements.
        SchedulePhaseInfo* last = found.empty() ? nullptr : &found.back();
        // Phases of 8 to 10 and 10 to 12 with the same creator become one of 8 to 12; with a gap,
        // as in 8 to 10 and 11 to 12, they stay two.
        bool goesOn =
            last && last->schedulePhaseCreator == phase.schedulePhaseCreator && last->finishTime == phase.startTime;
        if (goesOn) last->finishTime = phase.finishTime;
        else found.push_back(phase);
    }
    return found;
}

void RoomCardHead::Show(const ModuleController& room) {
    plate->color = Utilities::ServicesRegistry::Get<ModulesListUiConfig>()->PlateOf(room.ModuleType());
    picture.LoadImmediate(room.Settings().modulePicture);
    roomName->text = room.ModuleName();
}

// ---- kitchen and laboratory

void AdditionalModulePanel::OnShow(const Ref<ProductionRoomController>& room) {
    head->Show(*room);
    title->text = (room->CraftedStat() == Stat::CraftedFood ? food : meds).Localize();
    untilPurge += room->Effect().Subscribe([this](const FacilityTier& effect) {
        std::vector<NeedInfo> needs = effect.Needs();
        for (size_t i = 0; i < stats.size(); i++) {
            // Needs beyond the number of widgets are not shown.
            if (i < needs.size()) stats[i]->Show(StatInfo::NoDelta(needs[i].stat, needs[i].delta));
            else stats[i]->Hide();
            // Two neighbours share a row, and the even one decides for both. With three needs,
            // index 2 keeps the second row on while index 3 is hidden in it; with two needs that
            // row goes off.
            if (i % 2 == 0) stats[i]->Owner().Parent()->SetActive(i < needs.size());  // the row of both
        }
    });
}

// ---- workshops

void MentorsPanel::OnShow(const Ref<WorkshopController>& room) {
    head->Show(*room);
    ShowValues(*room);
    // The timer holds its own `Ref`, since the parameter is only a reference and may be gone at
    // the next tick.
    untilPurge += Every(1, [this, room] { ShowValues(*room); });
}

void MentorsPanel::ShowValues(const WorkshopController& room) {
    int amount = room.MentorsAmount();
    // A factor of 0.75 gives 25, shown below as minus 25 percent of time. Without mentors the
    // factor is not asked.
    int faster = amount > 0 ? ToInt(std::nearbyint((1 - room.MentorsFactor()) * 100)) : 0;  // percent
    mentors->text = mentorsText.Localize({{"[amount]", std::to_string(amount)}});
    effect->Show(Stat::Time, Grouped(-faster) + "%");
    const StatsUiConfig& look = *Utilities::ServicesRegistry::Get<StatsUiConfig>();
    // Having no mentors is marked as bad, while mentors whose gain rounds to 0, as with a factor
    // of 0.996, get the neutral colour.
    effect->currentText->color = amount <= 0  ? look.negativeDeltaColor
                                 : faster > 0 ? look.positiveDeltaColor
                                              : look.zeroColor;
    // Rounded down: an income of 0.33 makes 19.8 and is shown as 19.
    production->Show(Stat::Income, fmt::format("{} / {}", Grouped(std::floor(room.EffectiveIncome() * 60)),
                                               LocalizableText("{common.minutes}").Localize()));
}

// ---- orderlies

void OrderliesSkillsPanel::OnShow(const Ref<OrderliesRoomController>& room) {
    auto show = [](StatInfoGroup& group, Stat stat, float value) {
        group.Show(StatInfo::NoDelta(stat, std::nearbyint(value)));
    };
    show(*hp, Stat::Hp, room->HpTotal());
    show(*damage, Stat::Damage, room->DamageTotal());
    show(*speed, Stat::Speed, room->RunSpeedTotal());
    show(*perception, Stat::Perception, room->PerceptionTotal());
}

// The room itself is not needed: both sides are counted over the whole center.
void ForcesBalancePanel::OnShow(const Ref<OrderliesRoomController>&) {
    SetProgressBars();
    untilPurge += Every(1, [this] { SetProgressBars(); });
}

// Works in two passes, because no bar can be set before the common scale is known. The first finds
// the scale and the strongest built sector of each level, the second sets the bars.
void ForcesBalancePanel::SetProgressBars() {
    float orderlies = OrderliesForce(), scale = orderlies;
    std::vector<std::optional<Force>> forces(levels.size());
    for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors()) {
        const PatientsCommunity& community = *sector->PatientsCommunity();
        size_t level = size_t(community.Settings().securityLevel);
        Force force = CalculatePatientForce(community);
        // Stands before the check for `IsBuilt`, so a sector that is not built has no bar but
        // still counts in the scale.
        scale = std::max(scale, force.most);
        if (!sector->IsBuilt()) continue;
        // On a tie the first sector stays. `at` throws if `levels` has no entry for the security
        // level of a built sector.
        if (forces.at(level) && forces[level]->now >= force.now) continue;
        forces[level] = force;
        levels[level]->hpText->text = Grouped(community.Settings().hpBase);
        levels[level]->damageText->text = Grouped(community.Settings().damageBase);
    }
    // Keeps the divisions below from dividing by zero when neither side has any force.
    scale = std::max(scale, 1.f);
    // With orderlies at 300, a sector at 150 now and a scale of 600, the bars stand at 0.5 and
    // 0.25.
    orderlyPb->SetValue(orderlies / scale);
    for (size_t level = 0; level < levels.size(); level++) {
        levels[level]->Owner().SetActive(forces[level].has_value());
        if (forces[level]) levels[level]->force->SetValue(forces[level]->now / scale);
    }
}

// Also writes the count label, which shows the whole guild, while the force adds up only those
// capable of an outbreak. With the default factors, an orderly of 100 hit points, damage 5 and
// speed 3 counts 100 + 50 + 3 = 153.
float ForcesBalancePanel::OrderliesForce() const {
    Ref<OrderliesGuild> guild = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    orderlyCountText->text = fmt::format("× {}", guild->CurrentTotal());
    float force = 0;
    for (const OrderlyController& orderly : guild->Workers()) {
        if (!orderly.IsCapableOfOutbreak()) continue;
        force += orderly.MaxHp() + k1 * orderly.HitDamage() + k2 * orderly.RunSpeed() + k3;
    }
    return force;
}

ForcesBalancePanel::Force ForcesBalancePanel::CalculatePatientForce(const PatientsCommunity& community) const {
    const std::vector<Ref<PatientController>>& patients = community.Patients();
    float each = community.Settings().hpBase + k1 * community.Settings().damageBase;
    // Speed is read from the first patient and stands for all; an empty community is reckoned
    // without it.
    if (!patients.empty()) each += k2 * patients.front()->RunSpeed();
    // Special patients are already in `amount`, so only `k4 - 1` is added for each. Ten patients,
    // two of them special, count as 10 + 2 * 2 = 14 with `k4` at 3.
    auto of = [&](int amount, int special) { return (float(amount) + (k4 - 1) * float(special)) * each; };
    return {of(int(patients.size()), community.ExistingSpecialPatientsCount()),
            of(community.PatientsMaxCap(), community.PossibleSpecialPatientsCount())};
}
