/*
 * Drives a dimension through its public calls: it hands out numbers to entities, finds them by
 * type, number or blueprint, and writes and reads them as bytes. The tests compare exact numbers,
 * which works because a fresh dimension counts from 10000 and the fixture makes a new one per
 * test. Saves are checked as hex text, so a change of the format shows up here at once.
 */
#include "core/ecs/dimension.h"

#include "core/core_test.h"
#include "core/ecs/core_components.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/main_controller.h"
#include "engine/base/name_hash.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Stands in the bindings as a main controller, to mark an entity as taken.
struct Keeper : MainController {
    TYPE_ALIAS(ProjectController);
};

class DimensionTest : public CoreTest {
protected:
    Ref<Entity> Add(TypeAlias type) {
        Ref<Entity> entity = Make<Entity>();
        entity->AddOrReplace(Make<TypeComponent>(type));
        general->AddEntity(entity);
        return entity;
    }
};

TEST_F(DimensionTest, NeverGivesANumberTwice) {
    Ref<Entity> first = Add(TypeAlias::CellController), second = Add(TypeAlias::CellController);
    EXPECT_EQ(first->Guid(), 10000);
    general->DestroyEntity(*first);
    // The first two took 10000 and 10001. Destroying 10000 does not free it, so the third gets
    // 10002.
    EXPECT_EQ(Add(TypeAlias::YardController)->Guid(), 10002);
    EXPECT_THAT(general->GetEntitiesByType(TypeAlias::CellController), ElementsAre(second));
    EXPECT_THAT(general->GetEntitiesByType(TypeAlias::KitchenController), IsEmpty());
    EXPECT_EQ(general->ToString(), "General, 2 Entities");

    // A purge, unlike a destroyed entity, starts the count again.
    general->Purge();
    EXPECT_EQ(Add(TypeAlias::CellController)->Guid(), 10000);
}

TEST_F(DimensionTest, SavesAndLoadsTheSameBytes) {
    // After the dimension 28 (40, Center1) and an alias comes the next free number, 12 27 00 00 or
    // 10002. One entity follows, numbered 11 27 00 00 or 10001.
    std::string_view hex = "28 EB 03 12 27 00 00 01 00 00 00 11 27 00 00 28 00 EE 03 14 00";
    Ref<Dimension> center = Loaded<Dimension>(hex);
    EXPECT_EQ(Saved(*center), hex);
    // An entity without a blueprint is found under the hash 0.
    EXPECT_EQ(center->GetEntityByBlueprint(0), center->GetEntityById(10001));
    // The counter comes from the save, so the new entity gets 10002 and the dimension's own name.
    Ref<Entity> next = Make<Entity>();
    center->AddEntity(next);
    EXPECT_EQ(next->EntityId(), (EntityId{10002, DimensionName::Center1}));
}

TEST_F(DimensionTest, LeaksNothingHoweverOftenAWorldIsOpened) {
    for (int i = 0; i < 5000; i++) Add(TypeAlias::PatientController);
    BinaryWriter writer;
    general->SaveBinary(writer);
    for (int i = 0; i < 10; i++) {  // the sanitizer counts
        BinaryReader reader(writer.bytes);
        general->LoadBinary(reader);
        ASSERT_EQ(general->GetEntitiesByType(TypeAlias::PatientController).size(), 5000u);
    }
}

TEST_F(DimensionTest, RefusesDamagedEntities) {
    for (std::string_view hex : {
             "28 EB 03 12 27 00 00 FF FF FF 7F 11 27 00 00 28 00 EE 03 14 00",  // more than the file holds
             "28 EB 03 12 27 00 00 01 00 00 00 12 27 00 00 28 00 EE 03 14 00",  // a number of the future
             "28 EB 03 12 27 00 00 02 00 00 00 11 27 00 00 28 00 EE 03 14 00 11 27 00 00 28 00 EE 03 14 00",  // twins
         })
        EXPECT_THROW(Loaded<Dimension>(hex), SerializationError) << hex;
}

TEST_F(DimensionTest, GivesWhoeverClaimsASavedEntityOrANewOne) {
    for (const char* name : {"Kitchen", "Cell", "GoodCell"})
        Author(name,
               R"({ "is": "EntityBuilder", "components": [{ "is": "TypeComponent", "alias": "RxController" }] })");
    Author("RenamedBlueprints", R"({ "is": "RenamedBlueprints", "names": { "Hole": ["Cell", "Gone", "GoodCell"] } })");
    // The kitchen is 10000 and the hole 10001, so entities made further down start at 10002.
    Ref<Entity> kitchen = general->CreateEntity(NameHash("Kitchen")), hole = Add(TypeAlias::CellController);
    hole->SetBlueprint(NameHash("Hole"));

    EXPECT_EQ(general->ClaimEntity(NameHash("Kitchen")), kitchen);
    // Hole may become Cell, Gone or GoodCell, so claiming GoodCell finds the old hole. It also
    // takes over that blueprint's type, which is why two entities are RxController afterwards.
    EXPECT_EQ(general->ClaimEntity(NameHash("GoodCell")), hole);
    EXPECT_EQ(TakeErrors().size(), 1u);  // it is told that one is gone, and the others count
    EXPECT_EQ(general->GetEntitiesByType(TypeAlias::RxController).size(), 2u);
    // The hole is GoodCell by now and no longer free to become Cell, so a new entity is made.
    EXPECT_EQ(general->ClaimEntity(NameHash("Cell"))->Guid(), 10002);

    // With a main controller the kitchen is in use, and a second claim must not share it.
    general->Bindings()->presenters[kitchen->Guid()].mainController = Make<Keeper>();
    EXPECT_EQ(general->ClaimEntity(NameHash("Kitchen"))->Guid(), 10003);
}

TEST_F(DimensionTest, EntitiesOfABlueprintThatIsGoneLeave) {
    Author("RenamedBlueprints", R"({ "is": "RenamedBlueprints", "gone": ["Oven"] })");
    Add(TypeAlias::CellController)->SetBlueprint(NameHash("Oven"));
    Ref<Entity> unknown = Add(TypeAlias::CellController);  // may find its blueprint in the next release
    general->FollowBlueprints();
    EXPECT_THAT(general->GetAllEntities(), ElementsAre(unknown));
}

TEST_F(DimensionTest, SavesOnlySomeTypesWhenAsked) {
    Ref<Entity> cell = Add(TypeAlias::CellController), patient = Add(TypeAlias::PatientController);
    // Saves with one filter over PatientController, reads the bytes back and returns the numbers
    // of the entities that got through.
    auto savedWith = [&](std::string_view filter) {
        BinaryWriter writer({SerializationIntention::Custom, 0, {{filter, {TypeAlias::PatientController}}}});
        general->SaveBinary(writer);
        std::vector<int> numbers;
        for (const Ref<Entity>& entity : Loaded<Dimension>(Hex(writer.bytes))->GetAllEntities())
            numbers.push_back(entity->Guid());
        return numbers;
    };
    EXPECT_THAT(savedWith(EntityManager::ExceptTypes), ElementsAre(cell->Guid()));
    EXPECT_THAT(savedWith(EntityManager::StripToTypes), ElementsAre(patient->Guid()));
}

}  // namespace
