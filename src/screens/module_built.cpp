#include "screens/module_built.h"

#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/world/renderer.h"
#include "modules/facilities_module.h"
#include "modules/facility_behaviour.h"
#include "modules/module_scene.h"
#include "modules/modules_extensions.h"
#include "screens/facility_panel.h"
#include "screens/facility_tiles.h"
#include "screens/stat_widgets.h"
#include "ui/progress_bars.h"
#include "world/camera_controller.h"

// ---- the header

void ModuleHeaderPanel::Show(const FacilitiesModuleController& module, const IFacility& facility) {
    moduleName->text = module.ModuleName();
    if (ModulesExtensions::GeneratesIncome(module.ModuleType()))
        SetGroup(module.BaseIncome(), facility, Stat::Income, *incomeGroup);
    else incomeGroup->Hide();
    SetGroup(module.TotalEnergyConsumption(), facility, Stat::EnergyConsumption, *energyGroup);
    SetGroup(module.TotalWaterConsumption(), facility, Stat::WaterConsumption, *waterGroup);
}

void ModuleHeaderPanel::SetGroup(float current, const IFacility& facility, Stat stat, StatInfoGroup& group) {
    float delta = facility.IsFinalTier() ? 0 : facility.CurrentTierInfo().Delta(facility.NextTierInfo(), stat);
    group.Show(delta != 0 ? StatInfo::WithDelta(stat, current, delta) : StatInfo::NoDelta(stat, current));
}

// ---- coming and going

void ModuleBuiltScreen::OnStart() {
    untilDestroyed += nextButton->OnClick().Subscribe([this] { TryGoToAnotherModule(true); });
    untilDestroyed += previousButton->OnClick().Subscribe([this] { TryGoToAnotherModule(false); });
    untilDestroyed += info_button->OnClick().Subscribe([this] { SetInfoState(true); });
    untilDestroyed += close_info_button->OnClick().Subscribe([this] { SetInfoState(false); });
}

bool ModuleBuiltScreen::CanShow(const UiContext& context) const {
    Ref<FacilitiesModuleController> room;
    return context.Get(room) && !room->Facilities().empty();
}

void ModuleBuiltScreen::ShowSelf(const UiContext& context, TransitionMode) {
    if (selected) Highlight(false);
    context.Get(module);
    CameraController::SetZoomSpeedBased(config->GetZoom(module->ModuleType()), zoomSpeed);
    SetInfoState(false);
    selectedIndex = 0;
    selected = Ref(module->Facilities().front().Get());
    ShowPanels();
    facilityCollectionPanel->Show(*module, selectedIndex);
    ShowProgress();
}

void ModuleBuiltScreen::HideSelf(TransitionMode) {
    if (selected) Highlight(false);
    facilityPanel->Hide();
    selected = nullptr;
    module = nullptr;
}

void ModuleBuiltScreen::TryGoToAnotherModule(bool next) {
    if (!module) return;
    Ref<ModuleController> neighbour = ModulesExtensions::AnotherModule(*module, next);
    if (!neighbour || neighbour == module) return;
    Weak<ModuleInputHandler> handler = neighbour->WorldObject()->Get<ModuleInputHandler>();
    if (!handler || handler->built == elementType) return Show(neighbour);
    Hide();
    handler->OpenModuleScreen();
}

// ---- what is chosen

void ModuleBuiltScreen::ShowPanels() {
    Highlight(true);
    moduleHeaderPanel->Show(*module, *selected);
    facilityPanel->Show(selected);
}

void ModuleBuiltScreen::ShowProgress() {
    facilitiesProgress->SetValue(module->FacilitiesRate());
    facilitiesProgressText->text = fmt::format("{}%", ToInt(module->FacilitiesRate() * 100));
}

void ModuleBuiltScreen::Highlight(bool on) {
    auto* facility = dynamic_cast<FacilityBehaviour*>(selected.Get());
    if (shownFrame) Destroy(*shownFrame);
    if (!facility) return;
    if (!on) return facility->OnDeselected();
    facility->OnSelected(buildMaterial, selectedMaterial);
    vec3 focus = ShowFrame(*facility) + config->GetOffset(module->ModuleType());
    CameraController::SetPositionSpeedBased({focus.x, 0, focus.z}, focusSpeed, Ease::OutQuad);
}

vec3 ModuleBuiltScreen::ShowFrame(const FacilityBehaviour& facility) {
    std::vector<Weak<Renderer>> bodies = facility.Owner().Below<Renderer>(false);
    if (bodies.empty()) return facility.FocusTarget();
    Bounds whole = bodies[0]->WorldBounds();
    for (const Weak<Renderer>& body : bodies) whole = whole.With(body->WorldBounds());
    if (whole.size.y <= 0) return facility.FocusTarget();
    Pose place{{whole.center.x, whole.Low().y + 0.15f, whole.center.z}};  // above the floor
    shownFrame = Instantiate(frame->Root(), {.world = place});
    shownFrame->SetScale(whole.Grown(0.2f).size);
    return whole.center;
}

void ModuleBuiltScreen::Select(int index) {
    if (!module || index == selectedIndex) return;
    Highlight(false);
    bool marksOthers = selected->IsBoundSource();
    int last = std::exchange(selectedIndex, index);
    selected = Ref(module->Facilities()[index].Get());
    if (marksOthers || selected->IsBoundSource()) {
        facilityCollectionPanel->Show(*module, index);
    } else {
        facilityCollectionPanel->SetSelected(last, false);
        facilityCollectionPanel->SetSelected(index, true);
    }
    ShowPanels();
}

void ModuleBuiltScreen::Restrict(ModuleScreenRestrictionMode mode) { facilityPanel->Restrict(std::move(mode)); }

void ModuleBuiltScreen::OnChildClick(FacilityMiniPanel& tile) { Select(facilityCollectionPanel->Index(tile)); }

void ModuleBuiltScreen::OnChildClick(ChildButton&) {
    if (module) Select((selectedIndex + 1) % module->FacilitiesAmount());
}

void ModuleBuiltScreen::OnChildClick(::FacilityPanel&) {
    if (!module) return;  // closed while the new model was on its way
    ShowPanels();
    ShowProgress();
    facilityCollectionPanel->SetSelected(selectedIndex, true);
}

void ModuleBuiltScreen::SetInfoState(bool on) {
    infoStatePanel->SetActive(on);
    normalState->SetActive(!on);
    info_button->Owner().SetActive(!on);
    if (on) infoText->text = module->ModuleDetailedDescription();
}
