/*
 * These signs float over rooms and tell what can be built there, what a built room lacks, or how
 * long construction will take. A requester finds the room above itself in the scene and shows its
 * effect with that room as context, from being enabled until being disabled. The base sign fills
 * in name and picture, then hands over to the OnPlay of the particular sign. Signs that change
 * while they are up keep their subscription or repeating call in watch, which ends when the sign
 * stops.
 */
#include "modules/module_indicators.h"

#include "core/ecs/entity_bindings.h"
#include "core/library/services_registry.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "modules/facilities_module.h"
#include "modules/facilities_view.h"
#include "modules/module_scene.h"
#include "modules/room_needs.h"
#include "modules/ui_helper.h"
#include "ui/effects_manager.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"

Ref<ModuleController> ModuleAbove(const SceneObject& object) {
    Weak<ModuleInputHandler> room = object.Above<ModuleInputHandler>();
    return room && room->HasEntity() ? MainControllerOf<ModuleController>(room->Entity()) : nullptr;
}

void ModuleIndicatorRequester::OnEnable() {
    Ref<ModuleController> module = ModuleAbove(Owner());
    if (module && EffectsManager::Instance()) shown = EffectsManager::Instance()->Show(effect, Owner(), module);
}
void ModuleIndicatorRequester::OnDisable() {
    if (shown) shown->Stop();
}

void ModuleIndicator::OnPlay(const UiContext& context) {
    Ref<ModuleController> module;
    if (!context.Get(module)) return Stop();
    moduleName->text = module->ModuleName();
    const SpriteSource& source = module->Settings().modulePicture;
    if (!source.name.empty()) picture.LoadImmediate(source);
    OnPlay(module);
}

// The sign's own width is overwritten here, so the first call stores the authored one in widest as
// the upper limit. The label's sizeDelta is negative by the margins around it: with -20, a text
// 100 wide gives 102 + 20 = 122, and one 300 wide is held at widest.
void ModuleIndicator::Say(const std::string& words, float least) {
    moduleName->text = words;
    Rect& sign = *Rect::Of(Owner());
    if (widest == 0) widest = sign.Size().x;
    float margins = -Rect::Of(moduleName->Owner())->sizeDelta.x;
    sign.SetSize(Axis::X, std::min(std::max(moduleName->PreferredWidth() + 2, least) + margins, widest));
}

void AvailableModuleIndicator::OnPlay(const Ref<ModuleController>& module) {
    CostInfo cost = module->ConstructionCostInfo();
    price->text = Grouped(cost.cost);
    currency->sprite = UiHelper::StatIcon(cost.currency == Currency::Gems ? Stat::Gems : Stat::Income);
    // A blocked plot asks for no least width, so its name alone decides. Otherwise the icon and
    // price must fit too: a price 40 wide asks for 92, which wins over a name 60 wide.
    watch = module->IsBlocked().Subscribe([this](bool isBlocked) {
        priority = isBlocked ? SignPriority::Locked : SignPriority::Plot;
        availableState->SetActive(!isBlocked);
        blockedState->SetActive(isBlocked);
        looks->ActivateSkin(isBlocked);
        constexpr float icon = 52;
        Say(moduleName->text, isBlocked ? 0 : icon + price->PreferredWidth());
    });
}

void ModuleLackIndicator::OnPlay(const Ref<ModuleController>& module) {
    std::optional<RoomLack> lack = LackOf(*module);
    if (!lack) return Stop();
    Say(lack->needed.Localize());
    // The lack's piece is an index into the room's facilities, so the picture shown is that of the
    // facility that is missing something.
    const IFacility& needed = *As<FacilitiesModuleController>(module)->Facilities()[lack->piece];
    piece->sprite = Utilities::ServicesRegistry::Get<FacilitiesViewConfig>()->PictureOf(needed);
}

void ConstructingIndicator::OnPlay(const Ref<ModuleController>& module) {
    ShowTime(*module);
    watch = Every(0.5, [this, module] { ShowTime(*module); });
}

void ConstructingIndicator::ShowTime(const ModuleController& module) {
    const Ref<ManagedTimer>& timer = module.ConstructingComponent()->timer;
    // Without a timer the last text and progress stay as they are.
    if (!timer) return;
    timerText->text = CommonLocalizationKeys::FromTimespan(timer->EstimatedTimeLeft());
    progress->SetValue(timer->Progress());
}
