/*
 * Fills the list of rooms of the current center and leads from a row to its room. `UpdateValues`
 * sorts the rooms into building sites, built rooms and plots; a section makes rows of its vector,
 * and a row dresses itself by the state of its room. While the list is open, messages about rooms
 * begun or finished ask for a refill, put off until the finger rests. A tap goes from the row's
 * button to `OnChildClick`, which closes the list before it opens the room.
 */
#include "screens/modules_list.h"

#include <cmath>

#include "agents/builders.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "modules/facilities_module.h"
#include "modules/stat_widgets.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/tap_guard.h"
#include "world/center_controller.h"

// A type without a plate of its own takes the one of `None`. That entry has to exist as soon as
// one type is missing, since `at` throws without it.
Color ModulesListUiConfig::PlateOf(ModuleType type) const {
    auto found = plates.find(type);
    return found == plates.end() ? plates.at(ModuleType::None) : found->second;
}

// ---- a room

void ModulesListElement::OnStart() {
    // Subscribed once for the life of the row, not with each showing, so a row that is used again
    // does not answer twice. Between `OnHide` and the next `OnShow` there is no module, and a tap
    // does nothing.
    untilDestroyed += button->OnClick().Subscribe([this] {
        if (module) ChildClick(*this, Owner());
    });
}

void ModulesListElement::OnShow(const Ref<ModuleController>& shown) {
    module = shown;
    const BasicModuleSettings& settings = module->Settings();
    title->text = module->ModuleName();
    picture.LoadImmediate(settings.modulePicture);
    primaryStat->Show(settings.primaryStat);
    secondaryStat->Show(settings.secondaryStat);

    ModuleState state = module->CurrentState();
    // Only a plot gets the colors of `available`; a building site already looks like a built room,
    // with the plate of its type.
    bool isPlot = state == ModuleState::Available;
    background->color = isPlot ? config->availableColor : config->builtColor;
    plate->color = isPlot ? config->availablePlate : config->PlateOf(module->ModuleType());
    available->SetActive(isPlot);
    constructing->SetActive(state == ModuleState::Constructing);
    built->SetActive(state == ModuleState::Built);
    // Cleared for all states, as the row may have shown a blocked plot before. This has to come
    // before `ShowPrice`, whose subscription sets the lock.
    lock->SetActive(false);
    if (isPlot) ShowPrice();
    if (state == ModuleState::Built) ShowBuilt();
    if (state != ModuleState::Constructing) return;
    ShowTimeLeft();
    untilPurge += Every(1, [this] { ShowTimeLeft(); });
}

void ModulesListElement::OnHide(TransitionMode) {
    picture.Purge();
    module = nullptr;
    Owner().SetActive(false);
}

void ModulesListElement::ShowBuilt() {
    auto* equipped = dynamic_cast<const FacilitiesModuleController*>(module.Get());
    // `OnShow` has just turned this on for the state alone; a built room without equipment has no
    // rate to tell, so it goes off again.
    built->SetActive(equipped);
    if (!equipped) return;
    // The rate is a fraction: 0.456 reads as 46%, while the bar gets it unrounded.
    rateText->text = fmt::format("{}%", std::rint(equipped->FacilitiesRate() * 100));
    rate->SetValue(equipped->FacilitiesRate());
}

void ModulesListElement::ShowTimeLeft() {
    const Ref<ManagedTimer>& timer = module->ConstructingComponent()->timer;
    // Without a timer the text and the bar stay as they were.
    if (!timer) return;
    timerText->text = CommonLocalizationKeys::FromTimespan(timer->EstimatedTimeLeft());
    constructionProgress->SetValue(timer->Progress());
}

void ModulesListElement::ShowPrice() {
    CostInfo price = module->ConstructionCostInfo();
    money->Show(price.currency == Currency::Gems ? Stat::Gems : Stat::Income, Grouped(price.cost));
    energy->Show(fmt::format("{}", module->SelfEnergyConsumption()));
    water->Show(fmt::format("{}", module->SelfWaterConsumption()));
    untilPurge += module->IsBlocked().Subscribe([this](bool isBlocked) { lock->SetActive(isBlocked); });
}

// ---- a heading with its rooms

void ModulesListSection::OnShow(const std::vector<Ref<ModuleController>>& modules) {
    // An empty section disappears as a whole, its heading included.
    Owner().SetActive(!modules.empty());
    ShowPanels(elements, modules, elementTemplate, Owner());
}

void ModulesListSection::OnHide(TransitionMode mode) {
    for (const Weak<ModulesListElement>& element : elements) element->Hide(mode);
}

// ---- the list

void ModulesListScreen::ShowSelf(const UiContext&, TransitionMode) {
    UpdateValues();
    auto soon = [this] { later = OnceFingerRests([this] { UpdateValues(); }); };  // others become free by it
    untilPurge += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(soon);
    untilPurge += Game::MessageBroker.Receive<ModuleConstructingMessage>().Subscribe(soon);
}

void ModulesListScreen::HideSelf(TransitionMode mode) {
    // This wait is not part of `untilPurge`, so it is ended by hand; otherwise a refill could
    // still come after the list has closed.
    later.End();
    for (const Weak<ModulesListSection>& section : {constructing, built, available}) section->Hide(mode);
}

void ModulesListScreen::UpdateValues() {
    const CenterController& center = *Game::CurrentCenter;
    Ref<BuildersGuild> builders = center.StaffController()->GetGuild<BuildersGuild>();
    // Without a guild of builders `sites` stays empty, and its section hides like any other empty
    // one.
    std::vector<Ref<ModuleController>> sites, plots = center.GetAvailableModules();
    if (builders) sites = builders->ConstructingModules();
    constructing->Show(sites);
    built->Show(center.GetBuiltModulesForModulesList());
    available->Show(plots);
    // Building sites count as well: with no plots but one site the note stays away.
    allBuilt->SetActive(sites.empty() && plots.empty());
}

void ModulesListScreen::OnChildClick(ModulesListElement& element) {
    // A copy of the reference, because `Hide` reaches the row's `OnHide`, which clears its module
    // before the room is used below.
    Ref<ModuleController> room = element.Module();
    // A built block is entered through its first cell, so it must have one; a block that is not
    // built yet is opened itself.
    if (auto block = As<BlockController>(room); block && block->IsBuilt()) room = block->Cells().front();
    Hide();
    room->FocusOnModule();
    room->OpenModuleScreen();
}
