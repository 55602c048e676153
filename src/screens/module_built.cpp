/*
 * Runs the screen of a finished room, where one piece of equipment is chosen at a time or an info
 * state takes its place. `selected` and `selectedIndex` describe the same piece and change
 * together; header, equipment panel, tiles and the highlight in the world are then redrawn from
 * them. Taps on tiles and on the child button go through `Select`, while a change reported by the
 * equipment panel redraws the same piece. `module` is null while the screen is closed, so handlers
 * that may run late test it first.
 */
#include "screens/module_built.h"

#include <algorithm>
#include <cmath>

#include "app/game.h"
#include "economy/interstitial_message.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/world/renderer.h"
#include "modules/facilities_module.h"
#include "modules/facility_behaviour.h"
#include "modules/module_scene.h"
#include "modules/modules_extensions.h"
#include "modules/stat_widgets.h"
#include "screens/facility_panel.h"
#include "screens/facility_tiles.h"
#include "screens/room_panels.h"
#include "screens/room_view.h"
#include "ui/progress_bars.h"
#include "ui/tap_guard.h"
#include "ui/ui_manager.h"

// ---- the header

void ModuleHeaderPanel::Show(const FacilitiesModuleController& module, const IFacility* facility) {
    moduleName->text = module.ModuleName();
    bool earns = ModulesExtensions::GeneratesIncome(module.ModuleType());
    if (earns) SetGroup(IncomeOfWard(module.BaseIncome()), facility, Stat::Income, *incomeGroup);
    else incomeGroup->Hide();
    uses->SetActive(!earns);
    SetGroup(module.TotalEnergyConsumption(), facility, Stat::EnergyConsumption, *energyGroup);
    SetGroup(module.TotalWaterConsumption(), facility, Stat::WaterConsumption, *waterGroup);
}

void ModuleHeaderPanel::SetGroup(float current, const IFacility* facility, Stat stat, StatInfoGroup& group) {
    // Without a piece, as in the info state, or at the last tier there is no next tier to read.
    // The delta is then 0, and the value is shown without one.
    bool canGrow = facility && !facility->IsFinalTier();
    float delta = canGrow ? facility->CurrentTierInfo().Delta(facility->NextTierInfo(), stat) : 0;
    // `Show` passes the current income already converted, so the gain has to go through
    // `IncomeOfWard` too, or the two would be on different scales.
    if (stat == Stat::Income) delta = IncomeOfWard(delta);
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
    return context.Get(room);
}

void ModuleBuiltScreen::ShowSelf(const UiContext& context, TransitionMode) {
    // The screen can be shown again for another room without closing. The old piece must lose its
    // highlight while `selected` still points to it.
    if (selected) Highlight(false);
    context.Get(module);
    Owner().Get<RoomView>()->Show(*module);
    const std::vector<Weak<IFacility>>& equipment = module->Facilities();
    selectedIndex = 0;
    selected = equipment.empty() ? nullptr : Ref(equipment[0].Get());
    SetInfoState(!selected);  // which is all that there is to say about a room without equipment
    if (!selected) return;
    ShowPanels();
    facilityCollectionPanel->Show(*module, selectedIndex);
}

// Some equipment could be raised, but he has not the cash for any.
static bool IsShortOfCash(const FacilitiesModuleController& module) {
    std::vector<CostInfo> prices;
    for (const Weak<IFacility>& facility : module.Facilities())
        if (!facility->IsFinalTier() && !facility->IsForGems()) prices.push_back(facility->NextTierCost());
    // `none_of` is true for an empty list, so a room with nothing left to buy for cash has to be
    // ruled out first. With prices of 50 and 80, a player with 60 isn't short, as one piece is
    // within reach.
    return !prices.empty() && std::ranges::none_of(prices, PlayerResources::CanSpendCost);
}

// `module` and `selected` are cleared last, since the message and the highlight still need them.
void ModuleBuiltScreen::HideSelf(TransitionMode) {
    if (module && IsShortOfCash(*module))
        Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::CashNotEnoughOnFacility});
    Owner().Get<RoomView>()->End();
    if (selected) Highlight(false);
    facilityPanel->Hide();
    infoStatePanel->Hide();
    selected = nullptr;
    module = nullptr;
}

void ModuleBuiltScreen::TryGoToAnotherModule(bool next) {
    Ref<ModuleController> neighbour = module ? ModulesExtensions::AnotherModule(*module, next) : nullptr;
    if (!neighbour || neighbour == module) return;
    Weak<ModuleInputHandler> handler = neighbour->WorldObject()->Get<ModuleInputHandler>();
    // A neighbour that uses this kind of screen, or has no input handler, is shown in place. For
    // any other, this screen closes and the handler opens the right one.
    if (!handler || handler->built == elementType) {
        int last = selectedIndex;
        // The index and this comparison are taken before `Show`, which replaces `module` and sets
        // `selectedIndex` back to 0.
        bool isAlike = module->ModuleType() == neighbour->ModuleType();
        Show(neighbour);
        // `module` is the new room by now. Index 3 carries over to a room with 5 pieces, but not
        // to one with 3, where the first piece stays chosen.
        if (isAlike && last < module->FacilitiesAmount()) Select(last);  // he furnishes one ward after the other
        return;
    }
    Hide();
    handler->OpenModuleScreen();
}

// ---- what is chosen

void ModuleBuiltScreen::ShowPanels() {
    Highlight(true);
    moduleHeaderPanel->Show(*module, selected.Get());
    facilityPanel->FitTo(*module);
    facilityPanel->Show(selected);
}

void ModuleBuiltScreen::ShowProgress() {
    // The bar and the sign for a finished room exclude each other, and neither is seen in the info
    // state. A rate of 0.456 is rounded to 46 for the text.
    bool isSeen = selected && !infoStatePanel->IsShowing(), isDone = module->FacilitiesRate() >= 1;
    allDone->SetActive(isSeen && isDone);
    facilitiesProgress->Owner().Parent()->SetActive(isSeen && !isDone);
    facilitiesProgress->SetValue(module->FacilitiesRate());
    facilitiesProgressText->text = fmt::format("{}%", std::rint(module->FacilitiesRate() * 100));
}

void ModuleBuiltScreen::Highlight(bool on) {
    auto* facility = dynamic_cast<FacilityBehaviour*>(selected.Get());
    // The old frame goes whether the highlight is turned on or off, so turning it on twice in a
    // row, as happens while the screen opens, still leaves one frame.
    if (shownFrame) Destroy(*shownFrame);
    if (!facility) return;
    if (!on) return facility->OnDeselected();
    facility->OnSelected(buildMaterial, selectedMaterial);
    ShowFrame(*facility);
}

void ModuleBuiltScreen::ShowFrame(const FacilityBehaviour& facility) {
    std::vector<Weak<Renderer>> bodies = facility.Owner().Below<Renderer>(false);
    // Renderers that wear the selection material are left out, so that they don't count towards
    // the size of the piece.
    std::erase_if(bodies, [this](const Weak<Renderer>& body) { return body->material == selectedMaterial; });
    if (bodies.empty()) return;
    Bounds whole = bodies[0]->WorldBounds();
    for (const Weak<Renderer>& body : bodies) whole = whole.With(body->WorldBounds());
    if (whole.size.y <= 0) return;
    Pose place{{whole.center.x, whole.Low().y + 0.15f, whole.center.z}};  // above the floor
    shownFrame = Instantiate(frame->Root(), {.world = place});
    // The frame is larger than the piece, while the room view below gets the bounds without that
    // margin.
    shownFrame->SetScale(whole.Grown(0.2f).size);
    Owner().Get<RoomView>()->Show(whole);
}

void ModuleBuiltScreen::Select(int index) {
    if (!module || index == selectedIndex) return;
    // Works on `selected`, so it has to come before the new piece is stored.
    Highlight(false);
    bool marksOthers = selected->IsBoundSource();
    int last = std::exchange(selectedIndex, index);
    // The index isn't checked here; callers must keep it below `FacilitiesAmount`.
    selected = Ref(module->Facilities()[index].Get());
    // If the old or the new piece is a bound source, other tiles may change their marks too, so
    // the whole collection is shown again. Otherwise only two tiles differ.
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
    if (!module) return;
    // Wraps around: with 4 pieces, index 3 is followed by 0. With a single piece the index stays
    // the same and `Select` does nothing.
    Select((selectedIndex + 1) % module->FacilitiesAmount());
    if (!IsDone(*selected)) guard->Begin();  // its price lies where the button for the next was
}

void ModuleBuiltScreen::OnChildClick(::FacilityPanel&) {
    if (!module) return;  // closed while the new model was on its way
    // The next piece is offered there now, or only the next price.
    IsDone(*selected) ? guard->Begin() : guard->Pause();
    // The index is unchanged, so `Select` would return early; the parts are therefore redrawn
    // directly.
    ShowPanels();
    ShowProgress();
    facilityCollectionPanel->Show(*module, selectedIndex);
}

void ModuleBuiltScreen::OnBackButton() {
    // A room without equipment has no normal state to go back to, so there the back button closes
    // the screen.
    if (selected && infoStatePanel->IsShowing()) SetInfoState(false);
    else Hide();
}

void ModuleBuiltScreen::SetInfoState(bool on) {
    // The info panel is switched first because `ShowProgress`, at the end, asks whether it is
    // showing.
    if (on) infoStatePanel->Show(module);
    else infoStatePanel->Hide();
    normalState->SetActive(!on);
    info_button->Owner().SetActive(!on);
    close_info_button->Owner().SetActive(on && selected);
    if (selected) Highlight(!on);
    moduleHeaderPanel->Show(*module, on ? nullptr : selected.Get());
    ShowProgress();
}
