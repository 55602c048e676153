/*
 * Fills the panel of one piece of equipment and runs its purchase. OnShow takes the piece from the
 * context and writes name, stats, next model and price in turn; a piece that is done gets the next
 * button in place of a price. FitTo has to come before the panel is shown, since the spare space
 * is worked out there from the tallest height. A purchase, or a change in whether the piece can be
 * raised, goes out as a child click.
 */
#include "screens/facility_panel.h"

#include <algorithm>

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/library/services_registry.h"
#include "core/localization/common_localization_keys.h"
#include "economy/income.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/facilities_module.h"
#include "modules/facilities_view.h"
#include "modules/resource_modules.h"
#include "modules/room_events.h"
#include "modules/stat_widgets.h"
#include "modules/ui_helper.h"
#include "modules/workshop.h"
#include "screens/resource_buttons.h"
#include "screens/room_shortages.h"
#include "ui/child_click.h"
#include "ui/interface_effects.h"
#include "ui/progress_bars.h"
#include "world/center_controller.h"

namespace {
const FacilitiesViewConfig& View() { return *Utilities::ServicesRegistry::Get<FacilitiesViewConfig>(); }

bool HasEffect(const IFacility& piece) { return piece.IsAreaEffect() || piece.IsBoundSource(); }

// Null for a piece at its final tier and for one that isn't a tool; both the display and the
// height rely on this.
const ToolFacility* WithNextModel(const IFacility& piece) {
    return piece.IsFinalTier() ? nullptr : dynamic_cast<const ToolFacility*>(&piece);
}

// A piece that is done shows its current tier alone, a built one its current tier against the
// next, and an unbuilt one what its first purchase would bring. Income of cell equipment is
// counted for one patient, so it is turned into that of the ward.
std::vector<StatInfo> StatsOf(const IFacility& piece) {
    FacilityTier current = piece.CurrentTierInfo(), next = piece.NextTierInfo();
    std::vector<StatInfo> stats = IsDone(piece)     ? current.MeaningfulStatInfos(true)
                                  : piece.IsBuilt() ? current.MeaningfulStatInfos(next)
                                                    : next.MeaningfulStatInfos(false);
    for (StatInfo& info : stats)
        if (info.stat == Stat::Income && FacilitiesExtensions::IsCell(piece.FacilityType()))
            info.current = IncomeOfWard(info.current), info.delta = IncomeOfWard(info.delta);
    return stats;
}

// Of energy or water, for the next level.
Stat ShortageOf(const IFacility& piece) {
    // Energy is asked first, so when both are short just energy is reported.
    if (IsDone(piece)) return Stat::None;
    const CenterController& center = *Game::CurrentCenter;
    FacilityTier current = piece.CurrentTierInfo(), next = piece.NextTierInfo();
    return !center.Energy()->CanUpgrade(current, next)  ? Stat::EnergyConsumption
           : !center.Water()->CanUpgrade(current, next) ? Stat::WaterConsumption
                                                        : Stat::None;
}
}  // namespace

bool IsDone(const IFacility& piece) { return piece.IsFinalTier() || piece.IsUpgradeForbidden(); }

// The first cell module gives the number of beds, so the center must have one. With 4 patients at
// 2.5 each, 10 goes to the income controller.
float IncomeOfWard(float ofOnePatient) {
    const CenterController& center = *Game::CurrentCenter;
    auto ward = As<CellController>(center.GetModules(ModuleType::Cell).front());
    float ofAll = ofOnePatient * float(ward->Block().ModulesSettings().patientsInCell);
    return center.IncomeAndExpensesController()->LastingIncomeFromCells(ofAll);
}

bool FacilityPanel::CanShow(const UiContext& context) const {
    Ref<IFacility> shown;
    return context.Get(shown);
}

void FacilityPanel::OnShow(const UiContext& context, TransitionMode) {
    Ref<IFacility> last = facility;
    context.Get(facility);
    if (last != facility) upgradeButton->Hide();  // it may be held, for the last one
    // Comes before ShowPrice, which copies the name written here into the gems question.
    ShowWhatItIs();
    ShowStats();
    ShowNextModel();
    FillUp();
    bool isDone = IsDone(*facility), isForGems = FacilitiesExtensions::IsForGems(facility->FacilityType());
    upgradeButton->Owner().SetActive(!isDone && !isForGems);
    gemsButton->Owner().SetActive(!isDone && isForGems);
    nextButton->SetActive(isDone);
    nextText->text = (facility->IsFinalTier() ? finished : next).Localize();
    if (isDone) notEnoughGroup->Hide();
    else ShowPrice();
    // Has to follow the choice above, which decides whether the shortage group is on.
    description->Owner().SetActive(!notEnoughGroup->Owner().Active());  // it lies there, where it moves nothing
    // A shuttle may be back by now.
    untilPurge += Every(1, [this, isDone] {
        // isDone is the answer from when the panel was shown. The click is sent as long as the
        // present answer differs from it, in either direction.
        if (IsDone(*facility) != isDone && Owner().ActiveInHierarchy()) ChildClick(*this, Owner());
    });
}

void FacilityPanel::ShowWhatItIs() {
    const FacilityViewEntry& view = View().Of(facility->FacilityType());
    picture->sprite = View().PictureOf(*facility);
    std::string number = std::to_string(facility->FacilityInfo().number);
    facilityName->text = view.title.Localize();
    description->text = view.description.Localize();
    if (number != "0") facilityName->text += " " + number;
    // This compares text, which works for whole numbers from 0 up: "2" and "10" both come after
    // "1", while "0" and "1" don't. So number 0 adds nothing to the name, 1 is added but keeps the
    // usual description, and 2 or more gets the other one.
    if (number > "1") description->text = view.another.Localize({{"[number]", number}});
    levelText->Owner().Parent()->SetActive(facility->IsBuilt());
    levelText->text = fmt::format("{} {}", CommonLocalizationKeys::Level(), facility->CurrentTier());

    additionalEffect->SetActive(HasEffect(*facility));
    additionalEffectText->text =
        facility->IsAreaEffect()
            ? areaEffectText.Localize()
            : improves.Localize({{"[Thing]", View().Of(facility->BoundTarget()).title.Localize()}});
}

void FacilityPanel::ShowStats() {
    std::vector<StatInfo> stats = StatsOf(*facility);
    auto time = std::ranges::find(stats, Stat::Time, &StatInfo::stat);
    if (facility->FacilityType() == FacilityType::Admissions_Gateway && time != stats.end())
        time->current *= Game::Cards->GetCard<ValueCard>(CardId::RapidScanning)->Factor();
    // Two groups share a row, so all rows go off first and each shown group turns its own back on.
    // Switching a row off for an empty group inside the loop would hide its neighbour: with three
    // stats, the fourth group is empty but its row must stay.
    for (const Weak<StatInfoGroup>& group : statInfos) group->Owner().Parent()->SetActive(false);
    for (size_t index = 0; index < statInfos.size(); index++) {
        StatInfoGroup& group = *statInfos[index];
        if (index >= stats.size()) {
            group.Hide();
            continue;
        }
        group.Show(stats[index]);
        if (stats[index].stat == Stat::Time) group.nameText->text = View().Of(facility->FacilityType()).time.Localize();
        bool isWork = stats[index].stat == Stat::Repair && facility->FacilityType() == FacilityType::Garage_RaidersCar;
        if (isWork) group.deltaText->color = UiHelper::DeltaColor(Stat::Time, stats[index].delta);  // that it takes
        group.Owner().Parent()->SetActive(true);  // its row: an empty one takes no place
    }
}

void FacilityPanel::ShowNextModel() {
    const ToolFacility* tool = WithNextModel(*facility);
    nextModel->SetActive(tool);
    if (!tool) return;
    // An unbuilt tool has no current income, so its first tier is the base. From 200 to 250 the
    // gain is (1.25 - 1) * 100 = 25 percent; a base of 0 gives 0 instead of a division by zero.
    float now = (tool->IsBuilt() ? tool->CurrentTierInfo() : tool->NextTierInfo()).income;
    int gain = now > 0 ? ToInt((tool->NextThresholdTier().income / now - 1) * 100) : 0;  // percent
    modelProgress->SetValue(tool->Progress());
    modelGain->text = fmt::format("+{}%", gain);
}

void FacilityPanel::ShowPrice() {
    buttonText->text = gemsButtonText->text = (facility->IsBuilt() ? upgrade : build).Localize();
    Stat shortage = ShortageOf(*facility);
    if (shortage == Stat::None) notEnoughGroup->Hide();
    else notEnoughGroup->Show(shortage, ToInt(facility->CurrentTierInfo().Delta(facility->NextTierInfo(), shortage)));

    ResourceButton& button = Button();
    button.Show(facility->NextTierCost().cost);
    button.SetBlocked(shortage != Stat::None);
    // Name and action are copied, so the question keeps the words of this piece even if the labels
    // change later.
    gemsButton->question = [name = facilityName->text, act = buttonText->text] {
        return GemsQuestion{
            .title = LocalizableText("{gems.thing_question}").Localize({{"[act]", act}, {"[Thing]", name}}),
            .act = act};
    };
    // Must come after SetBlocked above, which would otherwise lift the block of a lesson when
    // nothing is short.
    CheckUpgradeButtonRestriction();
    untilPurge += button.OnClick().Subscribe([this] { UpgradeFacility().Forget(); });
}

// ---- its height

// Of the rows that only some pieces have.
float FacilityPanel::HeightOf(const IFacility& piece) const {
    // Counts the rows by the same conditions that the Show methods use, so a new optional row has
    // to be added in both places. Each row brings its gap along.
    float height = 0, gap = Owner().Get<LayoutGroup>()->spacing;
    auto add = [&](const SceneObject& row) { height += Rect::Of(row)->Size().y + gap; };
    if (HasEffect(piece)) add(*additionalEffect);
    if (WithNextModel(piece)) add(*nextModel);
    size_t stats = std::min(StatsOf(piece).size(), statInfos.size());
    // Three stats give indices 0 and 2, so two rows.
    for (size_t index = 0; index < stats; index += 2) add(*statInfos[index]->Owner().Parent());  // two in a row
    return height;
}

void FacilityPanel::FitTo(const FacilitiesModuleController& room) {
    for (const Weak<IFacility>& piece : room.Facilities()) tallest = std::max(tallest, HeightOf(*piece));
}

void FacilityPanel::FillUp() {
    // The spare object brings a gap of its own. With a tallest piece of 300, this one at 180 and a
    // gap of 10, 120 is left and the object gets 110. Without FitTo, tallest is 0 and the spare
    // stays off.
    float left = tallest - HeightOf(*facility), gap = Owner().Get<LayoutGroup>()->spacing;
    spare->SetActive(left > gap);
    Rect::Of(*spare)->SetSize(Axis::Y, left - gap);
}

void FacilityPanel::OnHide(TransitionMode) {
    facility = nullptr;
    tallest = 0;
    restrictionMode.reset();
    upgradeButton->Hide();
    gemsButton->Hide();
}

ResourceButton& FacilityPanel::Button() const {
    if (FacilitiesExtensions::IsForGems(facility->FacilityType())) return *gemsButton;
    return *upgradeButton;
}

// ---- lessons

void FacilityPanel::Restrict(ModuleScreenRestrictionMode mode) {
    // May be called before a piece is shown: the mode is then just stored, and ShowPrice applies
    // it.
    restrictionMode = std::move(mode);
    CheckUpgradeButtonRestriction();
}

bool FacilityPanel::IsAllowed(FacilityType type) const {
    // No mode allows everything, while a mode with an empty list allows nothing.
    if (!restrictionMode) return true;
    const auto& allowed = restrictionMode->allowedFacilitiesToUpgrade;
    return std::find(allowed.begin(), allowed.end(), type) != allowed.end();
}

void FacilityPanel::CheckUpgradeButtonRestriction() {
    // This can block but not unblock; a looser mode takes effect on the button at the next
    // ShowPrice.
    if (facility && !IsAllowed(facility->FacilityType())) Button().SetBlocked(true);
}

// ---- the purchase

Task<> FacilityPanel::UpgradeFacility() {
    Ref<IFacility> bought = facility;  // the panel may show another one before its model has come
    if (!bought || !IsAllowed(bought->FacilityType())) co_return;
    // Read before the upgrade, because afterwards the next tier would be a different one with its
    // own cost.
    CostInfo price = bought->NextTierCost();
    bool isDone = co_await bought->Upgrade(false);
    // Without a purchase there is no log entry, no click and no bounce.
    if (!isDone) co_return;
    if (price.currency == Currency::Gems)
        QelAnalytics::Log(CurrencySpentEvent(price, PremiumFacilityItem(bought->FacilityType())));
    ChildClick(*this, Owner());
    Bounce(picture->Owner());
}
