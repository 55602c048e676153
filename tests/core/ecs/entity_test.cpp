/*
 * Builds entities and their components by hand, from bytes and from blueprints, and checks that
 * each way leads to the same rules. Components sit in a store under their class number, which is
 * also what the save writes in front of them. Read-only components stay on the blueprint and are
 * shared, while the others belong to the entity and are copied with it.
 */
#include "core/ecs/entity.h"

#include "core/core_test.h"
#include "core/ecs/core_components.h"
#include "core/ecs/entity_builder.h"
#include "engine/base/name_hash.h"

namespace {

class EntityTest : public CoreTest {};

TEST_F(EntityTest, ComponentsSaveAsTheFormatSays) {
    Ref<InitializedComponent> initialized = Make<InitializedComponent>();
    initialized->mode = WorldObjectInitializationMode::Template;
    initialized->initializedControllers = {TypeAlias::RxController, TypeAlias::CenterController};
    // The list is the count 02 and then two bytes per alias, low byte first: B8 0B is 3000 and 18
    // 27 is 10008.
    EXPECT_EQ(Saved(*initialized), "01 00 02 02 B8 0B 18 27");
    // Text has its length in front: 06, then the six letters of Cancel.
    EXPECT_EQ(Saved(InterruptionComponent("Cancel")), "06 43 61 6E 63 65 6C");

    Ref<LockComponent> lock = Make<LockComponent>();
    lock->lockSource = {10001, DimensionName::Center1};
    EXPECT_EQ(Saved(*lock), "EA 03 11 27 00 00 28");
}

TEST_F(EntityTest, StoresSaveTheirCapacityAndTheirComponentsInOrder) {
    ComponentsStructure store;
    // An empty store has room for 20 (14) and holds 00 components.
    EXPECT_EQ(Saved(store), "14 00");

    Ref<BlueprintComponent> blueprint = Make<BlueprintComponent>();
    blueprint->blueprintHash = 7;
    store.Add(blueprint->TypeAlias(), blueprint);
    Ref<TypeComponent> type = Make<TypeComponent>(TypeAlias::GameInstance);
    store.Add(type->TypeAlias(), type);
    // The blueprint was added first but is written second: the order is that of the class numbers,
    // 88 13 (5000) before 89 13 (5001). The bytes thus do not depend on the order of adding.
    EXPECT_EQ(Saved(store), "14 02 88 13 BC 0B 89 13 07 00 00 00");

    // Add refuses a number that is already there; AddOrReplace is the call that overwrites.
    EXPECT_THROW(store.Add(type->TypeAlias(), type), Error);
    store.EnsureCapacity(21);
    // Room grows by doubling, so asking for 21 turns 20 into 40.
    EXPECT_EQ(store.Capacity(), 40);
    store.EnsureCapacity(256);  // the save has one byte for it
    EXPECT_THROW(Saved(store), SerializationError);
}

TEST_F(EntityTest, SavesAndLoadsTheSameBytes) {
    // 15 27 00 00 is the number 10005 and 29 is 41, Center2. The store at the end is empty.
    std::string_view hex = "15 27 00 00 29 00 EE 03 14 00";
    Ref<Entity> loaded = Loaded<Entity>(hex);
    EXPECT_EQ(loaded->EntityId(), (EntityId{10005, DimensionName::Center2}));
    EXPECT_EQ(loaded->Type(), TypeAlias::None);
    EXPECT_EQ(Saved(*loaded), hex);

    loaded->AddInstanceComponent<InitializedComponent>()->initializedControllers = {TypeAlias::RxController};
    loaded->AddOrReplace(Make<TypeComponent>(TypeAlias::CenterController));
    Ref<Entity> copy = loaded->Clone();
    EXPECT_EQ(Saved(*copy), Saved(*loaded));
    // The clone has components of its own, so emptying its list must leave the loaded entity as it
    // was.
    copy->GetComponent<InitializedComponent>()->initializedControllers.clear();
    EXPECT_NE(Saved(*copy), Saved(*loaded));
}

TEST_F(EntityTest, RefusesDamagedStores) {
    for (std::string_view hex : {
             "15 27 00 00 29 00 EF 03 14 00",                    // no store at all
             "15 27 00 00 29 00 EE 03 00 01 89 13 07 00 00 00",  // more components than room
             "15 27 00 00 29 00 EE 03 14 01 E9 03 00 00 00 00",  // an entity as a component
             "15 27 00 00 29 00 EE 03 14 01 8A 13",              // a number that no class has
             "15 27 00 00 29 00 EE 03 14 01 93 13",              // a read-only component
         })
        EXPECT_THROW(Loaded<Entity>(hex), SerializationError) << hex;
}

TEST_F(EntityTest, AClassOfItsOwnNeedsANumberOfItsOwn) {
    // Inherits the alias of TypeComponent without declaring one. An entity accepts it, but saving
    // throws, because it would come back as a plain TypeComponent.
    struct Special : TypeComponent {};
    static_assert(HasTypeAlias<TypeComponent> && !HasTypeAlias<Special>);
    static_assert(SavedComponent<TypeComponent> && !SavedComponent<PictureComponent>);
    Entity entity;
    // Passed as a plain Component, its class is known at run time only, and the refusal has to
    // come there.
    EXPECT_THROW(entity.AddOrReplace(Ref<Component>(Make<PictureComponent>())), Error);
    entity.AddOrReplace(Make<Special>());
    EXPECT_THROW(Saved(entity), SerializationError);
}

TEST_F(EntityTest, SharesTheReadOnlyComponentsOfItsBlueprint) {
    Author("Room", R"({ "is": "EntityBuilder", "components": [
        { "is": "TypeComponent", "alias": "CellController" },
        { "is": "DescriptionComponent", "description": "Four walls" } ] })");
    Author("Kitchen", R"({ "is": "EntityBuilder", "ancestor": "Room", "components": [
        { "is": "TypeComponent", "alias": "KitchenController" } ] })");

    Ref<Entity> kitchen = general->CreateEntity(NameHash("Kitchen"));
    EXPECT_EQ(kitchen->Type(), TypeAlias::KitchenController);
    EXPECT_EQ(kitchen->ToString(), "Kitchen KitchenController General");
    // The description comes from Room through the ancestor, and the entity itself does not hold
    // it.
    EXPECT_FALSE(kitchen->HasInstanceComponent(TypeAlias::DescriptionComponent));

    Ref<Entity> loaded = kitchen->Clone();
    Ref<DescriptionComponent> description = loaded->GetComponent<DescriptionComponent>();
    EXPECT_EQ(description->Description(), "Four walls");
    // Compares references, not texts: a clone of a kitchen and a new room share one and the same
    // object.
    EXPECT_EQ(description, general->CreateEntity(NameHash("Room"))->GetComponent(TypeAlias::DescriptionComponent));
    EXPECT_THROW(general->CreateEntity(NameHash("Cellar")), Error);
}

TEST_F(EntityTest, ToolsPatchTheTypeOnItsBlueprint) {
    Author("Room", R"({ "is": "EntityBuilder", "components": [
        { "is": "DescriptionComponent" }, { "is": "TypeComponent", "alias": "CellController" } ] })");
    Ref<EntityBuilder> room = Content::Get<EntityBuilder>("Room");
    std::string json = R"([{"component":"TypeComponent","value":{"alias":"CellController"}}])";
    // The tools see the type but not the read-only description.
    EXPECT_EQ(room->ToJson(), json);
    // Lock and description are refused with one error each, and the type that follows is still
    // applied. An unknown component name, below, throws instead.
    room->FromJson(R"([{"component":"LockComponent","value":{}}, {"component":"DescriptionComponent","value":{}},
                       {"component":"TypeComponent","value":{"alias":"YardController"}}])");
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_EQ(room->CreateEntity()->Type(), TypeAlias::YardController);
    EXPECT_THROW(room->FromJson(R"([{"component":"Unknown","value":{}}])"), Error);
}

TEST_F(EntityTest, IsFoundByItsId) {
    Ref<Entity> entity = Make<Entity>();
    general->AddEntity(entity);
    EXPECT_EQ(entity->EntityId().Entity(), entity);
    EXPECT_EQ(entity->EntityId().ToString(), "NoBlueprint None General");
    EXPECT_EQ(EntityId().ToString(), "None, 0");
    // The dimension counts in millions: 40 * 1000000 + 10001 = 40010001.
    EXPECT_EQ(std::hash<EntityId>()({10001, DimensionName::Center1}), 40010001u);
}

}  // namespace
