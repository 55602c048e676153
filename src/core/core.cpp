/*
 * Registers the classes on which entities, saves, scene links and localization rest. Loading reads
 * an entity's components through references to their base class, so the concrete classes must be
 * known by then. Call it once, ahead of any load.
 */
#include "core/core.h"

#include "core/ecs/core_components.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_builder.h"
#include "core/ecs/entity_references.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/library/entity.h"
#include "core/localization/localization.h"
#include "core/localization/localization_dropdown.h"
#include "core/register_type.h"
#include "core/scene/asset_pool.h"
#include "core/scene/scene_object_links.h"
#include "core/scene/starter.h"
#include "core/util/big_numbers_calculator.h"

void Core::RegisterTypes() {
    Register<EntityBuilder>();
    // Dimension asks this table which blueprints are gone and what the others are called now, when
    // it brings an older save up to date.
    Register<RenamedBlueprints>();
    RegisterType<Dimension>();
    RegisterType<Entity>();

    RegisterType<TypeComponent>();
    RegisterType<BlueprintComponent>();
    RegisterType<InitializedComponent>();
    RegisterType<InterruptionComponent>();
    RegisterType<LockComponent>();
    // This and the picture component are read-only: no save holds them, but blueprints in content
    // do.
    RegisterType<DescriptionComponent>();
    RegisterType<PictureComponent>();
    RegisterType<TemplateComponent>();
    RegisterType<AddressableAssetComponent>();
    RegisterType<WorldObjectSourceComponent>();
    RegisterType<ReferencesComponent>();
    RegisterType<MultiReferencesComponent>();
    RegisterType<ObjectReferences>();

    RegisterType<RxController>();
    RegisterType<DisposableController>();

    RegisterType<SceneObjectLink>();
    RegisterType<SceneObjectLinkComponent>();
    Register<SceneObjectLinkBehaviour>();
    Register<SceneObjectsLinkController>();
    Register<Starter>();
    Register<BigNumbersCalculator>();

    Register<Utilities::EntityBlueprint>();
    // A second class called Entity, apart from the global one above. It is registered under an
    // explicit class id.
    RegisterType<Utilities::Entity>(Utilities::ClassID::Entity);

    Register<AssetPool>();
    Register<AutoReleaseToDatabase>();
    Register<LocalizationSettings>();
    Register<LocalizationSourceConfig>();
    Register<LocalizationDropdown>();
}
