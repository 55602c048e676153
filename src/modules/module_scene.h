#pragma once
#include "app/assets/world_object_source.h"
#include "core/ecs/entity_controller.h"
#include "modules/model_slot.h"
#include "modules/module_type.h"
#include "ui/child_click.h"
#include "ui/click_triggers.h"
#include "ui/ui_element_type.h"
#include "ui/visual_effect.h"

class IAgent;
class IStackState;
class Material;
class UIElement;

// Shows a room as it is: a plot, a building site, or built.
class ConstructionBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(ConstructionBehaviour);
    Ref<WorldObjectSource> available, constructing, built;  // none: nothing is seen
    FIELDS(available, constructing, built);

    Task<> Initialize() override;
    void ChangeState(ModuleState to);
    void Disable() override;
    // At a spot of the building site: an InteractionInfo below its model. He works there until somebody calls him away.
    Ref<IStackState> AccomodateBuilder(IAgent& builder);

    // A free plot shows what the room will look like, with the equipment that comes with it.
    void ShowPreview(const Ref<Material>& room, const Ref<Material>& equipment);
    void HidePreview();

private:
    Task<> LoadState(ModuleState state, bool showEffect);
    const Ref<WorldObjectSource>& SourceOf(ModuleState state) const;
    Task<> LoadPreview(Ref<Material> material);

    ModelSlot current, preview;
    ModuleState currentState{};
    bool isPreviewed = false;
};

// Opens the screen of a room by a click on anything in it, or on its sign. Lessons hear of it, also when a list has led
// there.
class ModuleInputHandler : public EntityBehaviour, public IChildClickHandler<IClickDispatcher>, public IClickable {
public:
    TYPE_ALIAS(ModuleInputHandler);
    UiElementType available = UiElementType::ModuleAvailableOrUnderConstruction;
    UiElementType built = UiElementType::ModuleBuiltGeneric;
    FIELDS(available, built);

    UiElementType GetElementType(ModuleState state) const;  // `Unknown`: no screen
    void OpenModuleScreen(std::function<void(UIElement*)> callback = {});
    void OnChildClick(IClickDispatcher&) override;  // at what the room lacks, if it says so
    Observable<>& OnClick() override { return onClick; }

private:
    Subject<> onClick;
};
