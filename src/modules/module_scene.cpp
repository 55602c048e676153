/*
 * A room's model is swapped here as its state changes, builders are given places at its site, and
 * clicks on it open the matching screen. The model in use sits in one slot and a preview of the
 * built room in another, so a plot can be hidden while its preview is seen and come back
 * afterwards. Loading is asynchronous and not awaited by ChangeState or ShowPreview, so code after
 * an await checks that the object exists.
 */
#include "modules/module_scene.h"

#include <algorithm>

#include "core/ecs/entity_bindings.h"
#include "core/util/collections.h"
#include "engine/flow/task.h"
#include "engine/world/material.h"
#include "engine/world/renderer.h"
#include "modules/facility_behaviour.h"
#include "modules/module_controller.h"
#include "modules/room_needs.h"
#include "ui/effects_manager.h"
#include "ui/ui_manager.h"
#include "world/interaction.h"

// ---- what is seen

Task<> ConstructionBehaviour::Initialize() {
    currentState = MainControllerOf<ModuleController>(Entity())->CurrentState();
    return LoadState(currentState, false);
}

// Asking again for the present state does nothing. The new state is stored before loading starts,
// so a repeated call in the meantime doesn't load twice. The effect accompanies only Constructing
// and Built, and Initialize leaves it out because nothing has changed then.
void ConstructionBehaviour::ChangeState(ModuleState to) {
    if (to == currentState) return;
    currentState = to;
    LoadState(to, to >= ModuleState::Constructing).Forget();
}

// The result is a reference, so the empty source has to be static to outlive the call. None and
// NotAvailable end there.
const Ref<WorldObjectSource>& ConstructionBehaviour::SourceOf(ModuleState state) const {
    static const Ref<WorldObjectSource> none;
    return state == ModuleState::Available      ? available
           : state == ModuleState::Constructing ? constructing
           : state == ModuleState::Built        ? built
                                                : none;
}

Task<> ConstructionBehaviour::LoadState(ModuleState state, bool showEffect) {
    Weak<SceneObject> object = co_await current.Fill(SourceOf(state), Owner());
    if (object && showEffect && EffectsManager::Instance())
        EffectsManager::Instance()->ShowConstructionEffect(*object, state == ModuleState::Built);
}

void ConstructionBehaviour::Disable() {
    HidePreview();
    current.Clear();
}

// The site's model must already be loaded, since the spots are looked for below it; having none is
// an error. The first unoccupied spot is preferred. When all are taken, the builder shares a
// random one without occupying it, so there can be more builders than spots.
Ref<IStackState> ConstructionBehaviour::AccomodateBuilder(IAgent& builder) {
    std::vector<Weak<InteractionInfo>> spots;
    if (current.Model()) spots = current.Model()->Below<InteractionInfo>(false);
    if (spots.empty()) throw Error("{} can't be built: its building site has no InteractionInfo.", Owner().Name());
    auto free = std::ranges::find_if(spots, [](const auto& spot) { return !spot->IsOccupied(); });
    if (free != spots.end()) return InteractionBuilder(**free).WaitForever().Build(builder);
    return InteractionBuilder(*RandomElement(spots)).NoOccupation().WaitForever().Build(builder);
}

// ---- what it could be

void ConstructionBehaviour::ShowPreview(const Ref<Material>& room, const Ref<Material>& equipment) {
    // Ending an earlier preview first brings the current model and the facilities back to normal
    // before they are changed again.
    HidePreview();
    if (!built) return;
    isPreviewed = true;
    if (current.Model()) current.Model()->SetActive(false);
    LoadPreview(room).Forget();
    for (const Weak<FacilityBehaviour>& facility : Owner().Below<FacilityBehaviour>(false))
        if (facility->Owner().Above<ConstructionBehaviour>().Get() == this)
            facility->ShowPreview(equipment, facility->CurrentTier()).Forget();
}

Task<> ConstructionBehaviour::LoadPreview(Ref<Material> material) {
    Weak<SceneObject> object = co_await preview.Fill(built, Owner());
    if (!object) co_return;
    // See-through parts keep their own material; the others, and those without one, get the
    // preview's.
    for (const Weak<Renderer>& renderer : object->Below<Renderer>(true))
        if (!renderer->material || !renderer->material->SeeThrough()) renderer->material = material;
}

void ConstructionBehaviour::HidePreview() {
    // The flag is cleared as it is read, so calling this without a preview, as Disable may,
    // changes nothing.
    if (!std::exchange(isPreviewed, false)) return;
    if (current.Model()) current.Model()->SetActive(true);
    preview.Clear();
    for (const Weak<FacilityBehaviour>& facility : Owner().Below<FacilityBehaviour>(false)) facility->OnDeselected();
}

// ---- clicks

UiElementType ModuleInputHandler::GetElementType(ModuleState state) const {
    // Available and Constructing share one screen. NotAvailable and None lie below Available and
    // have none.
    if (state == ModuleState::Built) return built;
    return state >= ModuleState::Available ? available : UiElementType::Unknown;
}

void ModuleInputHandler::OnChildClick(IClickDispatcher&) {
    std::optional<RoomLack> lack = LackOf(*MainControllerOf<ModuleController>(Entity()));
    OpenModuleScreen(SelectEquipment(lack ? lack->piece : 0));
}

void ModuleInputHandler::OpenModuleScreen(std::function<void(UIElement*)> callback) {
    Ref<ModuleController> module = MainControllerOf<ModuleController>(Entity());
    UiElementType type = GetElementType(module->CurrentState());
    if (type != UiElementType::Unknown)
        UiCommand::FromType(type, module)->Callback(std::move(callback))->EnqueueCommand();
    // Published even when the state has no screen to open.
    onClick.Publish();
}
