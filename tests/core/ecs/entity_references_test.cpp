/*
 * Links entities to each other under a context and checks what survives saving, cloning and
 * destruction. References to entities are kept as ids and looked up when asked for, while
 * references to objects are weak and live in memory alone. Picks, which describe how to find an
 * entity, are written as a kind followed by the data of that kind.
 */
#include "core/ecs/entity_references.h"

#include "core/core_test.h"
#include "core/ecs/entity_pick.h"

using testing::ElementsAre;

namespace {

class EntityReferencesTest : public CoreTest {
protected:
    Ref<Entity> NewEntity() {
        Ref<Entity> entity = Make<Entity>();
        general->AddEntity(entity);
        return entity;
    }
    Ref<Entity> room = NewEntity(), kitchen = NewEntity(), yard = NewEntity();
};

TEST_F(EntityReferencesTest, AreSavedByNumberAndLeadToWhatStillExists) {
    AddRef(*room, nullptr, RefContext::Kitchen);
    // A null target leaves no trace, not even an empty component.
    EXPECT_FALSE(room->GetComponent<ReferencesComponent>());
    AddRef(*room, kitchen, RefContext::Kitchen);
    AddRef(*room, yard, RefContext::Kitchen);  // replaces it
    EXPECT_EQ(GetRef(*room, RefContext::Kitchen), yard);
    EXPECT_FALSE(GetRef(*room, RefContext::Yard));
    // One entry, since the yard replaced the kitchen. Its target is 12 27 00 00, or 10002, the
    // third entity of the fixture.
    EXPECT_EQ(Saved(*room->GetComponent<ReferencesComponent>()), "01 EC 03 69 00 00 00 EA 03 12 27 00 00 1E");
    general->DestroyEntity(*yard);
    // The fixture still holds the yard, so the empty result comes from the lookup in the
    // dimension, not from a dead object.
    EXPECT_FALSE(GetRef(*room, RefContext::Kitchen));
    EXPECT_EQ(Saved(ReferencesComponent()), "00");

    // Several references under one context keep duplicates, and a clone carries them along.
    AddMultiRefs(*room, {kitchen, kitchen}, RefContext::Block);
    EXPECT_THAT(GetContextReferences(*room->Clone(), RefContext::Block),
                ElementsAre(kitchen->EntityId(), kitchen->EntityId()));
}

TEST_F(EntityReferencesTest, ObjectsAreNeitherKeptNorSaved) {
    AddObjectRef(*room, *kitchen, RefContext::Facility);
    EXPECT_EQ(GetObjectRef<Entity>(*room, RefContext::Facility), Weak(*kitchen));
    // Asking for the wrong class is an error, not an empty result.
    EXPECT_THROW(GetObjectRef<Component>(*room, RefContext::Facility), Error);
    EXPECT_FALSE(GetObjectRef<Entity>(*room->Clone(), RefContext::Facility));
    general->DestroyEntity(*kitchen);
    // Lets go of the fixture's own reference, as the weak one stays valid while somebody holds the
    // object.
    kitchen = nullptr;
    EXPECT_FALSE(GetObjectRef<Entity>(*room, RefContext::Facility));
}

TEST_F(EntityReferencesTest, APickSavesOnlyWhatItsKindNeeds) {
    const std::pair<EntityPick, std::string_view> cases[] = {
        {{PickType::Context}, "01 00 00 00"},
        {{PickType::Reference, RefContext::Facility}, "02 00 00 00 F4 01 00 00"},
        {{PickType::Specific, {}, "Yard"}, "03 00 00 00 01 04 59 61 72 64"},
        {{PickType::EntityId, {}, {}, {10001, DimensionName::Center1}}, "04 00 00 00 EA 03 11 27 00 00 28"},
    };
    for (const auto& [pick, hex] : cases) {
        EXPECT_EQ(Saved(pick), hex);
        std::string bytes = Bytes(hex);
        BinaryReader reader(bytes);
        EntityPick again;
        again.LoadBinary(reader);
        EXPECT_EQ(Saved(again), hex);
    }
    EXPECT_THROW(Saved(EntityPick{PickType::Strategy}), SerializationError);
}

}  // namespace
