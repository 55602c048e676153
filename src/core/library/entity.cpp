/*
 * Makes library entities from blueprints and wakes saved ones; both ways end in SetupController,
 * which needs the components in place before OnCreate runs.
 */
#include "core/library/entity.h"

namespace Utilities {

// Finds a wrong controller id when the content loads, not when the first entity is made.
void EntityBlueprint::OnLoaded() {
    if (std::ranges::count(Serializer::GetIDsOfType<EntityController>(), controller) == 0)
        throw Error("The blueprint '{}' needs a registered controller, not {}.", Name(), controller);
}

Ref<EntityController> EntityBlueprint::GenerateController() {
    Ref<Entity> entity = Make<Entity>(Blueprint(Ref(this)));
    // Only state is copied, so entities never share it; other records stay on the blueprint.
    for (const Ref<Component>& component : components)
        if (Ref<EntityComponent> state = As<EntityComponent>(component)) entity->AddComponent(Serializer::Copy(*state));
    return entity->SetupController();
}

void Entity::SaveBinary(BinaryWriter& writer) const { writer.Write(blueprint.ID(), components); }

void Entity::LoadBinary(BinaryReader& reader) {
    blueprint = Utilities::Blueprint(reader.Read<int32_t>());
    reader.Read(components);
}

Ref<EntityController> Entity::SetupController() {
    if (!blueprint.Config()) return nullptr;
    Ref<EntityController> controller = Serializer::CreateInstance<EntityController>(blueprint.Config()->controller);
    // Set before OnCreate, which may already use the entity.
    controller->entity = Ref(this);
    controller->OnCreate();
    return controller;
}

}  // namespace Utilities
