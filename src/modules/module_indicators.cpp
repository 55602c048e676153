#include "modules/module_indicators.h"

#include "app/localization/common_localization_keys.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/number_text.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "modules/module_controller.h"
#include "modules/module_scene.h"
#include "ui/effects_manager.h"
#include "ui/progress_bars.h"
#include "ui/ui_helper.h"

Ref<ModuleController> ModuleAbove(const SceneObject& object) {
    Weak<ModuleInputHandler> room = object.Above<ModuleInputHandler>();
    return room ? MainControllerOf<ModuleController>(room->Entity()) : nullptr;
}

void ModuleIndicatorRequester::OnEnable() {
    Ref<ModuleController> module = ModuleAbove(Owner());
    if (module && EffectsManager::Instance()) shown = EffectsManager::Instance()->Show(effect, Owner(), module);
}
void ModuleIndicatorRequester::OnDisable() {
    if (shown) shown->Stop();
}

void AvailableModuleIndicator::OnPlay(const UiContext& context) {
    Ref<ModuleController> module;
    if (!context.Get(module)) return Stop();
    moduleName->text = module->ModuleName();
    CostInfo cost = module->ConstructionCostInfo();
    price->text = Grouped(cost.cost);
    currency->sprite = UiHelper::StatIcon(cost.currency == Currency::Gems ? Stat::Gems : Stat::Income);
    blocking = module->IsBlocked().Subscribe([this](bool isBlocked) {
        availableState->SetActive(!isBlocked);
        blockedState->SetActive(isBlocked);
    });
}

void ConstructingIndicator::OnPlay(const UiContext& context) {
    Ref<ModuleController> module;
    if (!context.Get(module)) return Stop();
    moduleNameText->text = module->ModuleName();
    ShowTime(*module);
    refresh = Every(0.5, [this, module] { ShowTime(*module); });
}

void ConstructingIndicator::ShowTime(const ModuleController& module) {
    const Ref<ManagedTimer>& timer = module.ConstructingComponent()->timer;
    if (!timer) return;
    timerText->text = CommonLocalizationKeys::FromTimespan(timer->EstimatedTimeLeft());
    progress->SetValue(timer->Progress());
}
