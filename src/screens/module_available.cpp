/*
 * Runs the screen of a room that isn't built yet, first as a plot, then as a building site.
 * `ShowSelf` fills in what stays the same and subscribes to the room's state; each change drops
 * the old button and blocking subscriptions before the panels are set up anew, because the gems
 * button can serve both phases. On a site, a tick each second refreshes builders, time and the
 * price of finishing. `HideSelf` clears `module` only after the price and the preview have been
 * dealt with, as both need it.
 */
#include "screens/module_available.h"

#include <cmath>

#include "agents/builders.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "economy/interstitial_message.h"
#include "engine/base/error.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "engine/scene/instantiate.h"
#include "engine/world/box_area.h"
#include "engine/world/material.h"
#include "modules/cell.h"
#include "modules/module_scene.h"
#include "modules/resource_modules.h"
#include "modules/stat_widgets.h"
#include "screens/facility_panel.h"
#include "screens/resource_buttons.h"
#include "screens/room_shortages.h"
#include "screens/room_view.h"
#include "ui/click_triggers.h"
#include "ui/progress_bars.h"
#include "ui/tap_guard.h"
#include "world/center_controller.h"

namespace {
// Gives null when there is no module or no world object, so `HidePreview` can run before the first
// room is set.
Weak<ConstructionBehaviour> SceneOf(const Ref<ModuleController>& module) {
    Weak<SceneObject> object = module ? module->WorldObject() : nullptr;
    return object ? object->Get<ConstructionBehaviour>() : nullptr;
}

// What a ward earns with all that comes with it, an hour.
std::string IncomeToCome(const ModuleController& room) {
    // A room that is no ward leaves `[income]` empty. For a ward, the income of its pieces at
    // their current tiers is added up for one patient, say 2 + 3 = 5, and `IncomeOfWard` then
    // converts the sum.
    auto* ward = dynamic_cast<const CellController*>(&room);
    if (!ward) return "";
    float ofOnePatient = 0;
    for (const Weak<IFacility>& piece : ward->Facilities()) ofOnePatient += piece->CurrentTierInfo().income;
    return Grouped(IncomeOfWard(ofOnePatient));
}
}  // namespace

bool ModuleAvailableScreen::CanShow(const UiContext& context) const {
    Ref<ModuleController> room;
    return context.Get(room);
}

void ModuleAvailableScreen::ShowSelf(const UiContext& context, TransitionMode) {
    // Has to come before `module` is replaced: the preview to take down belongs to the room shown
    // until now.
    HidePreview();
    context.Get(module);
    ShowRoom();
    Owner().Get<RoomView>()->Show(*module);
    // The panels are chosen nowhere else, so the screen relies on this subscription to report the
    // current state as well as later changes.
    untilPurge += module->State().Subscribe([this](ModuleState state) {
        // Read before `blocking` ends. Only `ShowAvailable` sets it, so it tells a plot that has
        // just become a site from a site that was opened as one.
        bool wasPlot = bool(blocking);
        click.End();
        blocking.End();
        if (state == ModuleState::Available) return ShowAvailable();
        if (state == ModuleState::Constructing) return ShowConstructing(wasPlot);
        if (state == ModuleState::Built) return Hide(TransitionMode::Inner3);
        throw Error("A room that is '{}' has no screen to build it.", state);
    });
}

void ModuleAvailableScreen::ShowRoom() {
    const BasicModuleSettings& settings = module->Settings();
    moduleName->text = module->ModuleName();
    description->text = settings.moduleDescription.Localize({{"[income]", IncomeToCome(*module)}});
    picture.LoadImmediate(settings.modulePicture);
    primaryStat->Show(settings.primaryStat);
    secondaryStat->Show(settings.secondaryStat);
    energy->Show(StatInfo::NoDelta(Stat::EnergyConsumption, module->SelfEnergyConsumption()));
    water->Show(StatInfo::NoDelta(Stat::WaterConsumption, module->SelfWaterConsumption()));
    float speed = Game::CurrentCenter->GetModule<BuildersRoomController>()->BuildersGuild()->SpeedOfNextSite();
    // The time at the speed the next site would get, not the bare construction time: 100 at a
    // speed of 1.5 is 66.7 and shows as 67.
    time->Show(StatInfo::NoDelta(Stat::Time, std::round(module->ConstructionTime() / speed)));
}

void ModuleAvailableScreen::ShowPreview() {
    Weak<ConstructionBehaviour> scene = SceneOf(module);
    if (!scene) return;
    scene->ShowPreview(previewMaterial, equipmentMaterial);
    Weak<BoxArea> ground = ClickedBox(scene->Owner());
    if (!ground) return;
    Bounds whole = ground->WorldBounds();
    // The template measures one unit, so the size of the ground serves directly as its scale: a
    // ground of 6 by 4 gives {6, 1, 4}. It lies at a height of 0.05, whatever the height of the
    // ground's center.
    shownOutline = Instantiate(outline->Root(), {.world = Pose{{whole.center.x, 0.05f, whole.center.z}}});
    shownOutline->SetScale({whole.size.x, 1, whole.size.z});
}

void ModuleAvailableScreen::HidePreview() {
    if (shownOutline) Destroy(*shownOutline);
    if (Weak<ConstructionBehaviour> scene = SceneOf(module)) scene->HidePreview();
}

// ---- a plot

void ModuleAvailableScreen::ShowAvailable() {
    ShowPreview();
    requirementsPanel->SetActive(true);
    timeLeftPanel->SetActive(false);
    ResourceButton& build = ShowPrice();
    // `build` is captured by reference. That works because it is one of the screen's own two
    // buttons and not a local object.
    blocking = module->IsBlocked().Subscribe([this, &build](bool isBlocked) { CheckRequirements(build, isBlocked); });
    // Nothing is redrawn here: when the room's state changes, the subscription in `ShowSelf`
    // switches the panels.
    click = build.OnClick().Subscribe([this] { module->StartConstruction(); });
}

ResourceButton& ModuleAvailableScreen::ShowPrice() {
    CostInfo price = module->ConstructionCostInfo();
    bool isCash = price.currency == Currency::Cash;
    cashButton->Owner().SetActive(isCash);
    gemsButton->Owner().SetActive(!isCash);
    gemsButtonText->text = buildText.Localize();
    // The cast gives both branches one common type, without which the two kinds of button couldn't
    // stand in one conditional expression.
    ResourceButton& build = isCash ? static_cast<ResourceButton&>(*cashButton) : *gemsButton;
    build.Show(price.cost);
    return build;
}

void ModuleAvailableScreen::CheckRequirements(ResourceButton& build, bool isBlocked) {
    const CenterController& center = *Game::CurrentCenter;
    auto showLeft = [](Label& label, int left) {
        label.text = LocalizableText("{room.left}").Localize({{"[left]", std::to_string(left)}});
    };
    showLeft(*energyLeft, center.Energy()->EnergyLeft());
    showLeft(*waterLeft, center.Water()->WaterLeft());

    bool energyShort = !center.Energy()->CanConstruct(*module), waterShort = !center.Water()->CanConstruct(*module);
    if (isBlocked) blockedPanel->Show(module->BlockingModule());
    else blockedPanel->Hide();
    // Only one obstacle is named at a time. A blocking room hides any shortage, and energy goes
    // before water, so a room short of both mentions only energy.
    if (isBlocked || (!energyShort && !waterShort)) notEnoughGroup->Hide();
    else if (energyShort) notEnoughGroup->Show(Stat::EnergyConsumption, module->SelfEnergyConsumption());
    else notEnoughGroup->Show(Stat::WaterConsumption, module->SelfWaterConsumption());
    // The room itself decides whether building can start; the panels above only explain.
    build.SetBlocked(!module->CanStartConstruction());
}

// ---- a building site

void ModuleAvailableScreen::ShowConstructing(bool wasPlot) {
    HidePreview();
    requirementsPanel->SetActive(false);
    timeLeftPanel->SetActive(true);
    blockedPanel->Hide();
    notEnoughGroup->Hide();
    cashButton->Hide();
    cashButton->Owner().SetActive(false);
    gemsButton->Owner().SetActive(true);
    gemsButtonText->text = speedUpText.Localize();

    // No count of builders is -1, so the first `ShowWork` writes the count even if it is 0.
    shownBuilders = -1;
    untilPurge += After(0, [this] { ShowWork(); });  // once the clock runs, a price at a round minute is one lower
    // `ShowWork` is deferred, so time and price are filled in here to keep old values from showing
    // until then.
    ShowTimeLeft();
    untilPurge += Every(1, [this] { ShowWork(); });
    // Stored as a function, so that the question is put together when it is needed and quotes the
    // latest time written by `ShowTimeLeft`.
    gemsButton->question = [this] { return FinishQuestion(); };
    click = gemsButton->OnClick().Subscribe([this] { module->ForceCompleteConstruction(); });
    if (wasPlot) guard->Begin();  // it lies where the one to build was
}

GemsQuestion ModuleAvailableScreen::FinishQuestion() const {
    return {.title = LocalizableText("{room.finish_question}").Localize({{"[Thing]", module->ModuleName()}}),
            .details = LocalizableText("{room.time_saved}").Localize({{"[time]", timerTMP->text}}),
            .act = LocalizableText("{room.finish}").Localize(),
            .picture = module->Settings().modulePicture};
}

void ModuleAvailableScreen::ShowWork() {
    const BuildersGuild& guild = *Game::CurrentCenter->GetModule<BuildersRoomController>()->BuildersGuild();
    size_t sites = guild.ConstructingModules().size();
    shared->Owner().SetActive(sites > 1);
    shared->text = LocalizableText("{room.builders_shared}").Localize({{"[amount]", std::to_string(sites)}});
    int builders = module->ConstructingComponent()->buildersAmount;
    // `exchange` stores the new count and returns the old one, so text and warning are touched
    // only on a change. Going from 2 builders to 0 rewrites the count and shows the warning; a
    // further tick at 0 does nothing here.
    if (std::exchange(shownBuilders, builders) != builders) {
        buildersCountTMP->text = fmt::format("{}/{}", builders, guild.CurrentTotal());  // the others are elsewhere
        if (builders > 0) notEnoughGroup->Hide();
        else notEnoughGroup->Show(Stat::Attention);
    }
    ShowTimeLeft();
}

void ModuleAvailableScreen::ShowTimeLeft() {
    const Ref<ManagedTimer>& timer = module->ConstructingComponent()->timer;
    if (!timer) return;
    timerTMP->text = CommonLocalizationKeys::FromTimespan(timer->EstimatedTimeLeft());
    constructionProgress->SetValue(timer->Progress());
    int gems = module->SpeedUpCost();
    // A price of 0 or less isn't shown: the button keeps its last price and is blocked.
    if (gems > 0) gemsButton->Show(gems);
    gemsButton->SetBlocked(gems <= 0);
}

void ModuleAvailableScreen::HideSelf(TransitionMode) {
    CostInfo price = module->ConstructionCostInfo();
    if (price.currency == Currency::Cash && !PlayerResources::CanSpendCost(price))
        Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::CashNotEnoughOnModule});
    Owner().Get<RoomView>()->End();
    HidePreview();
    module = nullptr;
    click.End();
    blocking.End();
    picture.Purge();
    cashButton->Hide();
    gemsButton->Hide();
}
