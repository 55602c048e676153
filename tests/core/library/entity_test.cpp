/*
 * Builds entities from an authored blueprint and follows them through granting, saving, loading
 * and copying. The fixture empties the shared class table, fills it with small test types and
 * authors the blueprint "Payday", from which most tests generate their controllers. State moves
 * from the blueprint into the entity's own components, from there to bytes by way of the class
 * table, and back. The remaining tests put saved versions, unreadable data and granted amounts to
 * the proof.
 */
#include "core/library/entity.h"

#include "core/core_test.h"
#include "core/library/item_amounts.h"
#include "core/library/messengers.h"
#include "core/register_type.h"

using testing::ElementsAre;

namespace {

using namespace Utilities;

// Authored but not saved, as it has FIELDS without SAVED. Entities of one blueprint point to the
// same Wages object.
struct Wages : Utilities::Component {
    int cash = 0;
    FIELDS(cash);
};
// Both authored and saved. The default of 5 differs from the 7 in the blueprint, so a test can
// tell a copied purse from a newly added one.
struct Purse : EntityComponent {
    int cash = 5;
    FIELDS(cash);
    SAVED(cash);
};
struct GoldenPurse : Purse {};
struct Pay : Utilities::EntityController, IItem, IAnalyticsItem {
    std::string ID() const override { return "pay"; }
    int foundOnCreate = 0;
    // GetOrAddComponent returns the purse that came with the blueprint, so foundOnCreate becomes
    // 7. If the components were filled in after OnCreate, a new purse with 5 would be found
    // instead.
    void OnCreate() override { foundOnCreate = Entity()->GetOrAddComponent<Purse>()->cash; }
    void Grant(int amount) override { Entity()->GetComponent<Purse>()->cash += amount; }
    int Priority() const override { return 1; }
};
struct Version : Object, ISerializable {
    int version = 21600;
    SAVED(version);
};
// Its only field belongs to version 21600 and later, so a copy made under an earlier version could
// not carry it.
struct Savings : EntityComponent {
    int cash = 0;
    SAVED(Since(21600, cash));
};
struct Nest : EntityComponent {
    std::vector<Ref<Nest>> inside;
    SAVED(inside);
};

class LibraryEntityTest : public CoreTest {
protected:
    // The test types take IDs from the game's own ClassID list. That works because the table was
    // emptied before this body runs.
    LibraryEntityTest() {
        RegisterType<Utilities::Entity>(ClassID::Entity);
        Register<Wages>();
        RegisterType<Purse>(ClassID::IntQuestCommonStatus);
        RegisterType<GoldenPurse>(ClassID::ListIntQuestCommonStatus);
        RegisterType<Pay>(ClassID::CurrencyItemController);
        RegisterType<Nest>(ClassID::QuestsStatus);
        RegisterType<Savings>(ClassID::BattlePassStatus);
        RegisterType<Version>(ClassID::SerializationContext);
        Author("Payday", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController", "components": [
            { "is": "Wages", "cash": 100 }, { "is": "Purse", "cash": 7 } ] })");
        payday = Content::Get<EntityBlueprint>("Payday");
    }
    ~LibraryEntityTest() override { Serializer::Classes() = ofTheGame; }
    // Default member initializers run before the constructor body, so the game's table is set
    // aside and replaced by an empty one before the first RegisterType. The destructor puts it
    // back for later tests.
    ClassTable<ClassID> ofTheGame = std::exchange(Serializer::Classes(), {});
    Ref<EntityBlueprint> payday;
};

TEST_F(LibraryEntityTest, EntitiesShareRecordsAndOwnTheirState) {
    Ref<Pay> one = payday->Generate<Pay>(), other = payday->Generate<Pay>();
    EXPECT_EQ(one->foundOnCreate, 7);
    one->Grant(3);
    EXPECT_EQ(other->Entity()->GetComponent<Purse>()->cash, 7);
    EXPECT_EQ(one->Entity()->GetBlueprintComponent<Wages>(), other->Entity()->GetBlueprintComponent<Wages>());
    EXPECT_EQ(one->Entity()->GetBlueprintComponent<Wages>()->cash, 100);
    // The blueprint's controller is a Pay, so asking for another type gives null.
    EXPECT_FALSE(payday->Generate<Nest>());
}

TEST_F(LibraryEntityTest, ControllersComeBackWithTheirState) {
    Ref<Pay> paid = payday->Generate<Pay>();
    paid->Grant(3);
    BinaryWriter writer;
    writer.Write(paid);
    // foundOnCreate is not saved, so the 10 shows that OnCreate ran again after loading and found
    // the saved purse, 7 + 3.
    EXPECT_EQ(BinaryReader(writer.bytes).Read<Ref<Pay>>()->foundOnCreate, 10);

    ForgetContent();  // the blueprint is gone from the game, the state of the player is not
    BinaryReader reader(writer.bytes);
    auto entity = reader.Read<Ref<Utilities::Entity>>();
    // Without its blueprint the entity gets no controller, yet it keeps its data and must write
    // exactly the same bytes again.
    EXPECT_FALSE(entity->SetupController());
    BinaryWriter again;
    again.Write(entity);
    EXPECT_EQ(Hex(again.bytes), Hex(writer.bytes));
}

TEST_F(LibraryEntityTest, SavesAsTheFormatSays) {
    BinaryWriter writer;
    writer.Write(Make<Utilities::Entity>(), Make<Version>());
    // Each object starts with its class ID as four bytes, lowest first: 7D FC FF FF is -899 and 7C
    // FC FF FF is -900. The empty entity adds eight zero bytes, and 60 54 00 00 is 0x5460, or
    // 21600.
    EXPECT_EQ(Hex(writer.bytes), "7D FC FF FF 00 00 00 00 00 00 00 00 7C FC FF FF 60 54 00 00");
}

TEST_F(LibraryEntityTest, OnlyTheExactClassIsFound) {
    Utilities::Entity entity;
    Ref<GoldenPurse> golden = entity.AddComponent<GoldenPurse>();
    EXPECT_FALSE(entity.GetComponent<Purse>());
    // The golden purse does not count as a Purse here either, so a second component is added
    // beside it. Copying, in contrast, keeps the dynamic class even when called through the base
    // type.
    EXPECT_NE(entity.GetOrAddComponent<Purse>(), golden);
    EXPECT_EQ(typeid(*Serializer::Copy<Purse>(*golden)), typeid(GoldenPurse));
    EXPECT_THAT(Serializer::GetIDsOfType<IItem>(), ElementsAre(ClassID::CurrencyItemController));
}

TEST_F(LibraryEntityTest, CopiesWhatOnlyTheNewestVersionHas) {
    Shell::Version = [] { return 21600; };
    Savings savings;
    savings.cash = 7;
    EXPECT_EQ(Serializer::Copy(savings)->cash, 7);
}

TEST_F(LibraryEntityTest, RefusesWhatCouldNotBeReadBack) {
    // Derived from a registered class but not registered itself. The refusal has to come before
    // the first byte, or the writer would be left with half an object.
    struct Unknown : Purse {};
    BinaryWriter writer;
    EXPECT_THROW(Serializer::Serialize(Unknown(), writer), SerializationError);
    EXPECT_EQ(writer.bytes, "");

    // Every level is well formed, a class ID and a count of 1, and the last count is 0. Only the
    // depth of the nesting can cause the refusal.
    for (int i = 0; i < 1000; i++) writer.Write(ClassID::QuestsStatus, 1);  // one inside the other
    writer.Write(ClassID::QuestsStatus, 0);
    EXPECT_THROW(BinaryReader(writer.bytes).Read<Ref<Nest>>(), SerializationError);
}

TEST_F(LibraryEntityTest, GrantedItemsAreCounted) {
    std::vector<int> heard;
    Subscription counting = GlobalMessenger<ItemAmountChangedMessage>::Listen().Subscribe(
        [&](const ItemAmountChangedMessage& message) { heard.push_back(message.delta); });
    ItemInstanceData(Blueprint(payday), {.value = 4}).Grant();
    // With both ends of the range at 3 the amount can only be 3, which keeps the result
    // predictable.
    ItemInstanceData(Blueprint(payday), {.mode = AmountMode::Range, .minValue = 3, .maxValue = 3}).Grant();
    EXPECT_THAT(heard, ElementsAre(4, 3));
    EXPECT_EQ((AmountData{.mode = AmountMode::Range, .minValue = 5, .maxValue = 10}).DisplayedValue(), "5-10");
}

}  // namespace
