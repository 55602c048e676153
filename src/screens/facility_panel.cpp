#include "screens/facility_panel.h"

#include <algorithm>

#include "app/game.h"
#include "app/localization/common_localization_keys.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/library/services_registry.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/flow/task.h"
#include "modules/facilities_view.h"
#include "modules/resource_modules.h"
#include "modules/room_events.h"
#include "screens/room_shortages.h"
#include "screens/stat_widgets.h"
#include "ui/child_click.h"
#include "ui/resource_buttons.h"
#include "world/center_controller.h"

namespace {
const FacilityViewEntry& ViewOf(FacilityType type) {
    return Utilities::ServicesRegistry::Get<FacilitiesViewConfig>()->Of(type);
}
}  // namespace

bool FacilityPanel::CanShow(const UiContext& context) const {
    Ref<IFacility> shown;
    return context.Get(shown);
}

void FacilityPanel::OnShow(const UiContext& context, TransitionMode) {
    context.Get(facility);
    ShowWhatItIs();
    bool isDone = facility->IsFinalTier() || facility->IsUpgradeForbidden();
    bool isForGems = FacilitiesExtensions::IsForGems(facility->FacilityType());
    upgradeButton->Owner().SetActive(!isDone && !isForGems);
    gemsButton->Owner().SetActive(!isDone && isForGems);
    nextButton->SetActive(isDone);
    if (!isDone) return ShowNextLevel();
    notEnoughGroup->Hide();
    ShowStats(facility->CurrentTierInfo().MeaningfulStatInfos(true));
}

void FacilityPanel::ShowWhatItIs() {
    const FacilityViewEntry& view = ViewOf(facility->FacilityType());
    picture->sprite = view.picture;
    std::string number = std::to_string(facility->FacilityInfo().number);
    facilityName->text = view.title.Localize();
    description->text = view.description.Localize();
    if (number != "0") facilityName->text += " " + number;
    if (number > "1") description->text = view.another.Localize({{"[number]", number}});
    levelText->Owner().Parent()->SetActive(facility->IsBuilt());
    levelText->text = fmt::format("{} {}", CommonLocalizationKeys::Level(), facility->CurrentTier());

    additionalEffect->SetActive(facility->IsAreaEffect() || facility->IsBoundSource());
    additionalEffectText->text =
        facility->IsAreaEffect() ? areaEffectText.Localize() : ViewOf(facility->BoundTarget()).title.Localize();
}

void FacilityPanel::ShowStats(std::vector<StatInfo> stats) {
    auto time = std::ranges::find(stats, Stat::Time, &StatInfo::stat);
    if (facility->FacilityType() == FacilityType::Admissions_Gateway && time != stats.end())
        time->current *= Game::Cards->GetCard<ValueCard>(CardId::RapidScanning)->Factor();
    for (const Weak<StatInfoGroup>& group : statInfos) group->Owner().Parent()->SetActive(false);
    for (size_t index = 0; index < statInfos.size(); index++) {
        if (index >= stats.size()) {
            statInfos[index]->Hide();
            continue;
        }
        statInfos[index]->Show(stats[index]);
        statInfos[index]->Owner().Parent()->SetActive(true);  // its row: an empty one takes no place
    }
}

void FacilityPanel::ShowNextLevel() {
    FacilityTier current = facility->CurrentTierInfo(), next = facility->NextTierInfo();
    ShowStats(facility->IsBuilt() ? current.MeaningfulStatInfos(next) : next.MeaningfulStatInfos(false));
    buttonText->text = gemsButtonText->text = (facility->IsBuilt() ? upgrade : build).Localize();

    const CenterController& center = *Game::CurrentCenter;
    bool energyShort = !center.Energy()->CanUpgrade(current, next),
         waterShort = !center.Water()->CanUpgrade(current, next);
    if (energyShort) notEnoughGroup->Show(Stat::EnergyConsumption, next.energyConsumption - current.energyConsumption);
    else if (waterShort) notEnoughGroup->Show(Stat::WaterConsumption, next.waterConsumption - current.waterConsumption);
    else notEnoughGroup->Hide();

    ResourceButton& button = Button();
    button.Show(facility->NextTierCost().cost);
    button.SetBlocked(energyShort || waterShort, energyShort  ? notEnoughGroup->Title(Stat::EnergyConsumption)
                                                 : waterShort ? notEnoughGroup->Title(Stat::WaterConsumption)
                                                              : "");
    gemsButton->question = [name = facilityName->text, act = buttonText->text] {
        return GemsQuestion{
            .title = LocalizableText("{gems.thing_question}").Localize({{"[act]", act}, {"[Thing]", name}}),
            .act = act};
    };
    CheckUpgradeButtonRestriction();
    untilPurge += button.OnClick().Subscribe([this] { UpgradeFacility().Forget(); });
}

void FacilityPanel::OnHide(TransitionMode) {
    facility = nullptr;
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
    restrictionMode = std::move(mode);
    CheckUpgradeButtonRestriction();
}

bool FacilityPanel::IsAllowed(FacilityType type) const {
    if (!restrictionMode) return true;
    const auto& allowed = restrictionMode->allowedFacilitiesToUpgrade;
    return std::find(allowed.begin(), allowed.end(), type) != allowed.end();
}

void FacilityPanel::CheckUpgradeButtonRestriction() {
    if (facility && !IsAllowed(facility->FacilityType())) Button().SetBlocked(true);
}

// ---- the purchase

Task<> FacilityPanel::UpgradeFacility() {
    Ref<IFacility> bought = facility;  // the panel may show another one before its model has come
    if (!bought || !IsAllowed(bought->FacilityType())) co_return;
    CostInfo price = bought->NextTierCost();
    bool isDone = co_await bought->Upgrade(false);
    if (!isDone) co_return;
    if (price.currency == Currency::Gems)
        QelAnalytics::Log(CurrencySpentEvent(price, PremiumFacilityItem(bought->FacilityType())));
    ChildClick(*this, Owner());
}
