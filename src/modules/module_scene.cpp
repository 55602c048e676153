#include "modules/module_scene.h"

#include "core/ecs/entity_bindings.h"
#include "engine/flow/task.h"
#include "modules/module_controller.h"
#include "ui/effects_manager.h"
#include "ui/ui_manager.h"

// ---- what is seen

Task<> ConstructionBehaviour::Initialize() {
    currentState = MainControllerOf<ModuleController>(Entity())->CurrentState();
    return LoadState(currentState, false);
}

void ConstructionBehaviour::ChangeState(ModuleState to) {
    if (to == currentState) return;
    Release();
    currentState = to;
    LoadState(to, to >= ModuleState::Constructing).Forget();
}

const Ref<IWorldObjectSource>& ConstructionBehaviour::SourceOf(ModuleState state) const {
    static const Ref<IWorldObjectSource> none;
    return state == ModuleState::Available      ? available
           : state == ModuleState::Constructing ? constructing
           : state == ModuleState::Built        ? built
                                                : none;
}

Task<> ConstructionBehaviour::LoadState(ModuleState state, bool showEffect) {
    Ref<IWorldObjectSource> source = SourceOf(state);
    if (!source) co_return;
    int mine = ++changes;
    InstantiationInfo place{Owner().World(), Owner()};
    Weak<SceneObject> object = co_await source->GetWorldObjectAsync(place);
    if (!object) co_return;
    if (mine != changes) {
        source->Release(*object);
        co_return;
    }
    current = object;
    if (showEffect && EffectsManager::Instance()) EffectsManager::Instance()->ShowConstructionEffect(*object);
}

void ConstructionBehaviour::Release() {
    changes++;
    if (current) SourceOf(currentState)->Release(*current);
    current = nullptr;
}

// ---- clicks

UiElementType ModuleInputHandler::GetElementType(ModuleState state) const {
    if (state == ModuleState::Built) return built;
    return state >= ModuleState::Available ? available : UiElementType::Unknown;
}

void ModuleInputHandler::OpenModuleScreen(std::function<void(UIElement*)> callback) {
    Ref<ModuleController> module = MainControllerOf<ModuleController>(Entity());
    UiElementType type = GetElementType(module->CurrentState());
    if (type != UiElementType::Unknown)
        UiCommand::FromType(type, module)->Callback(std::move(callback))->EnqueueCommand();
}
