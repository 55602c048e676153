/*
 * Plays contracts through from quest to reward, and checks that the contracts in the content can
 * be fulfilled. The first tests drive single quests with messages, money and buildings, either as
 * part of a contract or on their own through Add. Then Stock adds up what a hospital can hold and
 * Wishes remembers what was asked before, and both are held against each quest in the order of the
 * chain. The last tests run once per hospital and go through its contracts by moving the active
 * index, which takes effect between Deactivate and Activate.
 */
#include "progression/contracts.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/app.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/serialization/binary_serializer.h"
#include "economy/price.h"
#include "engine/base/name_hash.h"
#include "engine/flow/task.h"
#include "modules/block.h"
#include "screens/hospital_test.h"
#include "screens/module_available.h"
#include "screens/module_built.h"

using Quests::QuestState;
using testing::ElementsAre;

namespace {

struct ContractsTest : HospitalTest {
    // Belongs to the loaded world, so it has to be fetched again after each load, as SaveAndLoad
    // does.
    Ref<ContractsController> contracts = center->GetMechanic<ContractsController>();
    // Empty once the last contract is claimed.
    Ref<Contract> Active() const { return contracts->ActiveContract().Value(); }
    float Cash() const { return center->MoneyController()->MoneyLeft(); }

    void SaveAndLoad() {
        Reload(BinarySerializerRuntime::GetBytes(*rooms));
        contracts = center->GetMechanic<ContractsController>();
    }
    // The index counts from 0 and the contract number from 1, so GoTo(7) leads to contract 8. The
    // index is set while nothing is active, and Activate then picks the contract by it.
    void GoTo(int index) {
        contracts->Deactivate();
        contracts->Status().activeContractIndex = index;
        contracts->Activate();
    }
    // Makes a quest outside of any contract. It is filled before Activate, because the quest
    // begins to count there and needs to know by then what it is asked for.
    template <class T>
    Ref<T> Add(const std::function<void(T&)>& fill) {
        Ref<T> quest = Make<T>();
        fill(*quest);
        quest->useToken = true;
        quest->Activate(*contracts, "Test", 0);
        return quest;
    }
};

}  // namespace

TEST_F(ContractsTest, PayQuestByQuestAndThenAsAWhole) {
    std::vector<std::string> told;
    Subscription heard = App::MessageBroker.Receive<RewardTakenMessage>().Subscribe([&](const RewardTakenMessage& one) {
        told.push_back(fmt::format("{} {} {}", one.contractIndex, one.questIndex, one.questsCompleted));
    });
    // A shard of this card raises the factor above 1, so that a payment which forgets the factor
    // shows.
    Game::Cards->GetCard(CardId::ProfitableContracts)->AddShards(1);
    float factor = contracts->CashCard()->Factor();
    ASSERT_GT(factor, 1);

    Ref<Contract> first = Active();
    ASSERT_EQ(first->ActiveQuests().size(), 3);
    EXPECT_FALSE(first->Claim());
    first->ForceCompleteQuests();
    // A copy, since claimed quests leave the list of the contract and the indexes below would
    // shift.
    std::vector<Ref<Quest>> quests = first->ActiveQuests();
    float before = Cash();
    for (int index : {1, 0, 2}) {
        quests[index]->Claim();
        quests[index]->Claim();  // a second tap pays nothing
    }
    // Each reward is rounded by itself before the three are added up. With a factor of 1.25, 390
    // would become 487.5, thus 488 each and 1464 in all.
    EXPECT_EQ(Cash() - before, 3 * std::nearbyint(390 * factor));
    EXPECT_EQ(first->State().Value(), QuestState::AwaitingForClaim);

    int gemsBefore = gems->GemsLeft();
    EXPECT_TRUE(first->Claim());
    EXPECT_FALSE(first->Claim());
    EXPECT_EQ(gems->GemsLeft() - gemsBefore, 3);
    EXPECT_EQ(contracts->BaseIncome().Value(), 10 * factor);
    EXPECT_EQ(Active()->ContractNum(), 2);
    // The quests were claimed in the order 1, 0, 2, with the number done rising from 1 to 3. The
    // contract as a whole is told as -1 -1, and the claims that were turned down aren't told at
    // all.
    EXPECT_THAT(told, ElementsAre("0 1 1", "0 0 2", "0 2 3", "0 -1 -1"));

    // Jumps to the last contract of the chain; once it is claimed, none follows.
    GoTo(int(contracts->Entity().GetComponent<ContractsSettingsComponent>()->contracts.size()) - 1);
    // Claiming takes a quest off the list, so the loop always takes the front one, and its Ref
    // keeps it alive while it is claimed.
    Active()->ForceCompleteQuests();
    while (!Active()->ActiveQuests().empty()) Ref(Active()->ActiveQuests().front())->Claim();
    EXPECT_TRUE(Active()->Claim());
    EXPECT_FALSE(Active());  // the town is happy
}

TEST_F(ContractsTest, GoOnWhereTheSaveLeftThem) {
    GoTo(7);
    std::vector<Ref<Quest>> quests = Active()->ActiveQuests();
    quests[1]->ForceComplete();
    quests[1]->Claim();
    // Two cures before the save and five after it must add up to 7. A quest that began anew on
    // loading would have only 5.
    Game::MessageBroker.Publish(CuredMessage{2});
    SaveAndLoad();
    EXPECT_EQ(Active()->ContractNum(), 8);
    ASSERT_EQ(Active()->ActiveQuests().size(), 3);
    Ref<Quest> cure = Active()->ActiveQuests().back();
    EXPECT_EQ(cure->QuestNum(), 4);
    EXPECT_EQ(cure->Id(), NameHash("Center1Contract08Quest4(Clone)"));  // stands in the saves of players
    EXPECT_EQ(cure->Current().Value(), 2);
    Game::MessageBroker.Publish(CuredMessage{5});
    EXPECT_EQ(contracts->Status().GetValue(cure->Id()), 7);
    EXPECT_EQ(cure->State().Value(), QuestState::AwaitingForClaim);

    // Saves at the point where each quest is claimed but the contract isn't. After loading it must
    // still wait for its claim, and claiming it clears the stored counts.
    Active()->ForceCompleteQuests();
    while (!Active()->ActiveQuests().empty()) Ref(Active()->ActiveQuests().front())->Claim();
    SaveAndLoad();
    EXPECT_EQ(Active()->State().Value(), QuestState::AwaitingForClaim);
    EXPECT_TRUE(Active()->Claim());
    EXPECT_TRUE(contracts->Status().data.empty());
}

TEST_F(ContractsTest, CashCountsOnlyAsLongAsItIsThere) {
    auto quest = Add<EarnCashQuest>([](EarnCashQuest& one) { one.cashRequired = 10000; });
    // Brings the cash to exactly 10,000, which is enough. One less and the quest is Active again,
    // so it follows the cash of the moment and not the highest ever reached.
    center->MoneyController()->AddMoney(10000 - Cash());
    EXPECT_EQ(quest->State().Value(), QuestState::AwaitingForClaim);
    center->MoneyController()->AddMoney(-1);
    EXPECT_EQ(quest->State().Value(), QuestState::Active);
    quest->description = LocalizableText("{quests.earn_cash}");
    EXPECT_EQ(quest->Description(), "Show the town 10,000 in cash");
}

TEST_F(ContractsTest, CountRoomsAndEquipmentOfOneKindAndLevel) {
    center->MoneyController()->AddMoney(1e6f);
    // Hides the rooms of the fixture within this test; from here on it is the quest.
    auto rooms = Add<BuildModuleQuest>([](BuildModuleQuest& one) { one.module = ModuleType::Cell; });
    int before = rooms->Current().Value();
    // The first value only gives the variable something to hold, as the loop replaces it with the
    // last available cell.
    Ref<ModuleController> cell = center->GetAvailableModules().back();
    for (const Ref<ModuleController>& room : center->GetAvailableModules())
        if (room->ModuleType() == ModuleType::Cell) cell = room;
    // A room of another kind must leave the count as it was.
    Room("Kitchen").ForceBuild();
    EXPECT_EQ(rooms->Current().Value(), before);
    cell->ForceBuild();
    EXPECT_EQ(rooms->Current().Value(), before + 1);

    auto beds = Add<UpgradeFacilityQuest>([](UpgradeFacilityQuest& one) {
        one.module = ModuleType::Cell;
        one.facility = FacilityType::Cell_Bed;
        one.facilitiesRequired = 2;
    });
    auto& equipped = dynamic_cast<FacilitiesModuleController&>(*cell);
    Weak<IFacility> bed;
    for (const Weak<IFacility>& one : equipped.Facilities())
        if (one->FacilityType() == FacilityType::Cell_Bed) bed = one;
    std::vector<int> counts;
    // The loop runs twice, up to tier 3, and the count stays at 1 both times: a bed is counted
    // once, whatever its tier.
    while (bed->CurrentTier() < 3) {
        bed->Upgrade(true).Forget();
        Wait(1);
        counts.push_back(beds->Current().Value());
    }
    EXPECT_THAT(counts, ElementsAre(1, 1));  // it comes with the cell
}

TEST_F(ContractsTest, CountWhatAWardBringsWithIt) {
    auto beds = Add<UpgradeFacilityQuest>([](UpgradeFacilityQuest& one) {
        one.module = ModuleType::Cell;
        one.facility = FacilityType::Cell_Bed;
        one.facilitiesRequired = 9;
    });
    for (const Ref<ModuleController>& ward : center->GetModules(ModuleType::Cell)) ward->ForceBuild();
    int furnished = beds->Current().Value();
    EXPECT_GT(furnished, 0);
    // Activating counts what already stands. The beds counted so far must not be added a second
    // time.
    beds->Activate(*contracts, "Test", 0);  // as after a load
    EXPECT_EQ(beds->Current().Value(), furnished);
}

TEST_F(ContractsTest, WhoeverBuildsTheSecondBlockIsNotLedToTheThird) {
    const auto& blocks = center->GetModules(ModuleType::Block);
    center->MoneyController()->AddMoney(1'000'000);
    // The second block is now under construction but not built. Asked for two blocks, the quest
    // leads to this one; asked for three, it goes on to the third.
    ASSERT_TRUE(blocks[1]->StartConstruction());
    auto lead = [&](int required) {
        auto quest = Add<BuildModuleQuest>([required](BuildModuleQuest& one) {
            one.module = ModuleType::Block;
            one.modulesRequired = required;
        });
        quest->FocusOnObjectives();
        RunFrames(3, 0.1);
        return ShownRoom();
    };
    EXPECT_EQ(lead(2), blocks[1]);
    EXPECT_EQ(lead(3), blocks[2]);
}

TEST_F(ContractsTest, WhoeverHasAllWardsIsLedToOneForCashAndToThePatientsForCures) {
    // From the outside in, so that a block finds its sector built, and a cell its block.
    for (ModuleType type : {ModuleType::Sector, ModuleType::Block, ModuleType::Cell})
        for (const Ref<ModuleController>& room : center->GetModules(type))
            if (!room->IsBuilt()) room->ForceBuild();
    Add<CurePatientsQuest>([](CurePatientsQuest&) {})->FocusOnObjectives();
    RunFrames(3, 0.1);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::Patients));
    // An amount that won't be reached, so the quest is still open and has somewhere to lead.
    Add<EarnCashQuest>([](EarnCashQuest& one) { one.cashRequired = INT_MAX; })->FocusOnObjectives();
    RunFrames(3, 0.1);
    ASSERT_TRUE(ShownRoom());
    EXPECT_EQ(ShownRoom()->ModuleType(), ModuleType::Cell);
}

namespace {

// How often a hospital can have each room, and each piece of equipment at each level.
struct Stock {
    // Not owned. It must outlive the Stock, which creates a room in it for each module it adds.
    Dimension& dimension;
    std::map<ModuleType, int> rooms;
    std::map<WorkshopType, int> workshops;
    // By kind of room, kind of equipment and tier.
    std::map<std::tuple<ModuleType, FacilityType, int>, int> equipment;
    int energyLeft = 0, waterLeft = 0;  // once all of it stands, at its highest level

    Stock(Dimension& dimension, const CenterModulesSettings& center) : dimension(dimension) {
        for (const ModuleInfo& info : center.modules) Add(info);
    }
    // Adds a room the given number of times, with its equipment, and then goes into the rooms
    // within it. Only cells come in more than once; the others are added one by one.
    void Add(const ModuleInfo& info, int times = 1) {
        // An entry without a blueprint stands for no room and adds nothing.
        if (!info.config.ID()) return;
        const EntityBuilder& blueprint = *info.config.Config();
        // Looks up a component by its alias. The pointer handed in is null and only tells the
        // type; the callers test the result, since most kinds of rooms lack most of these
        // components.
        auto component = [&](auto* type, TypeAlias alias) {
            return As<std::remove_pointer_t<decltype(type)>>(blueprint.GetComponent(alias));
        };
        // Kind and consumption are read from a living controller, so the room is really created.
        // It is disabled as soon as they are known.
        Ref<Entity> room = dimension.CreateEntity(info.config.ID());
        auto controller = MainControllerOf<ModuleController>(*room);
        ModuleType type = controller->ModuleType();
        rooms[type] += times;
        energyLeft -= controller->SelfEnergyConsumption() * times;
        waterLeft -= controller->SelfWaterConsumption() * times;
        room->Disable();
        if (auto workshop = component((WorkshopSettingsComponent*)0, TypeAlias::WorkshopSettingsComponent))
            workshops[workshop->workshopType] += times;
        if (auto settings = component((FacilitiesSettings*)0, TypeAlias::FacilitiesSettings))
            for (const FacilityInfo& one : settings->facilities) {
                // A piece counts at each tier it can pass through: with a MaxTier of 3, one bed
                // adds 1 to the tiers 1, 2 and 3.
                for (int tier = 1; tier <= one.MaxTier(); tier++) equipment[{type, one.facilityType, tier}] += times;
                const FacilityTier& best = one.tiers.back();
                bool givesEnergy = FacilitiesExtensions::IsEnergyPassive(one.facilityType);
                bool givesWater = FacilitiesExtensions::IsWaterPassive(one.facilityType);
                // Reckoned at the highest tier. A profit of 50 and a consumption of 10 give 80 for
                // two pieces. Where the kind gives no energy, the profit is left out and the same
                // two cost 20.
                energyLeft += ((givesEnergy ? best.energyProfit : 0) - best.energyConsumption) * times;
                waterLeft += ((givesWater ? best.waterProfit : 0) - best.waterConsumption) * times;
            }
        if (auto inner = component((SectorModulesSettings*)0, TypeAlias::SectorModulesSettings)) {
            for (const ModuleInfo& one : {inner->intensiveTherapy, inner->diningHall, inner->yard}) Add(one);
            for (const ModuleInfo& one : inner->blocks) Add(one);
        }
        if (auto inner = component((BlockModulesSettings*)0, TypeAlias::BlockModulesSettings)) {
            Add(inner->medicalOffice);
            // A blueprint and a number take the place of a list here: with a cellsAmount of 8,
            // rooms and beds of the cells are counted eight times, though only one cell is
            // created.
            Add({inner->cellConfig}, inner->cellsAmount);
        }
    }
    // How much of what a quest asks for can be had. Buildings and equipment are limited by their
    // number. What patients do can be repeated, so there the whole Cap counts as possible as soon
    // as one fitting room exists, and 0 if there is none.
    int Available(const Quest& quest) const {
        // Gives 0 for a key that isn't there. The [] of a map would insert it, which a const map
        // doesn't allow.
        auto of = [](const auto& map, const auto& key) {
            auto found = map.find(key);
            return found != map.end() ? found->second : 0;
        };
        if (auto* build = dynamic_cast<const BuildModuleQuest*>(&quest)) return of(rooms, build->module);
        if (auto* build = dynamic_cast<const BuildWorkshopQuest*>(&quest)) return of(workshops, build->workshopType);
        if (auto* equip = dynamic_cast<const FacilityQuest*>(&quest))
            return of(equipment, std::tuple(equip->module, equip->facility, equip->TierRequired()));
        // Food needs a kitchen, medicine a medical office, radiation an infirmary, and whatever is
        // left needs cells, for patients to live in.
        bool possible = dynamic_cast<const ServeFoodQuest*>(&quest)            ? of(rooms, ModuleType::Kitchen)
                        : dynamic_cast<const TakeMedsQuest*>(&quest)           ? of(rooms, ModuleType::MedicalOffice)
                        : dynamic_cast<const RadiationTreatmentQuest*>(&quest) ? of(rooms, ModuleType::Infirmary)
                                                                               : of(rooms, ModuleType::Cell);
        return possible ? quest.Cap() : 0;
    }
};

// What the contracts of a hospital have asked for so far, of all that stays once it is there.
class Wishes {
public:
    // Compares a quest with the earlier ones and remembers it too, so it has to be called once per
    // quest, in the order players meet them. Quests that are neither for building nor for
    // equipment are new each time and aren't kept.
    bool AreNew(const Quest& quest) {
        Wish wish{.amount = quest.Cap()};
        if (auto* build = dynamic_cast<const BuildModuleQuest*>(&quest)) wish.module = build->module;
        else if (auto* workshop = dynamic_cast<const BuildWorkshopQuest*>(&quest))
            wish.workshop = workshop->workshopType;
        else if (auto* equip = dynamic_cast<const FacilityQuest*>(&quest))
            wish = {equip->module, {}, equip->facility, equip->TierRequired(), quest.Cap()};
        else return true;
        // An earlier wish covers a later one of the same kind if neither its tier nor its amount
        // is lower. After 3 beds of tier 2, 2 beds of tier 1 are nothing new, but 4 of tier 1 or 1
        // of tier 3 are.
        bool isNew = std::ranges::none_of(earlier, [&](const Wish& one) {
            return one.module == wish.module && one.workshop == wish.workshop && one.facility == wish.facility &&
                   one.tier >= wish.tier && one.amount >= wish.amount;
        });
        // Added only after the comparison, or each wish would find itself.
        earlier.push_back(wish);
        return isNew;
    }

private:
    // Fields that don't apply stay empty, and empty ones equal each other. A wish for a cell thus
    // differs from one for a bed in a cell, which has its facility set.
    struct Wish {
        std::optional<ModuleType> module;
        std::optional<WorkshopType> workshop;
        std::optional<FacilityType> facility;
        int tier = 0, amount = 0;
    };
    std::vector<Wish> earlier;
};

}  // namespace

TEST_F(ContractsTest, AskForNothingThatCantBeDoneThere) {
    for (const EnumMember& member : MembersOf(CenterType{})) {
        // Begun anew for each hospital, as nothing built in one helps in another.
        Wishes wishes;
        auto blueprint = Content::Get<EntityBuilder>(fmt::format("{}Blueprint", member.name));
        auto settings = CastTo<CenterModulesSettings>(blueprint->GetComponent(TypeAlias::CenterModulesSettings));
        Stock stock(*rooms, *settings);
        EXPECT_GE(stock.energyLeft, 0) << member.name;
        EXPECT_GE(stock.waterLeft, 0) << member.name;
        bool hasPatients = stock.rooms.contains(ModuleType::Cell);
        bool isEvent = CenterExtensions::IsEvent(CenterType(member.value));
        Ref<ContractsSettingsComponent> chain;
        for (const auto& mechanic : settings->mechanics)
            if (Ref<Component> found = mechanic.Config()->GetComponent(TypeAlias::ContractsSettingsComponent))
                chain = CastTo<ContractsSettingsComponent>(found);
        // There must be contracts exactly where there are cells and no event; elsewhere a chain
        // would be as wrong as a missing one here.
        EXPECT_EQ(bool(chain), hasPatients && !isEvent) << member.name;
        if (!chain) continue;
        EXPECT_FALSE(chain->contracts.empty());
        for (const auto& reference : chain->contracts) {
            const Contract& contract = *reference.Config();
            // A text that comes out as its own key has no translation.
            EXPECT_TRUE(contract.title.Localize() != contract.title.LocalizationKey()) << contract.Name();
            for (const Ref<Quest>& quest : contract.quests) {
                std::string place = fmt::format("{}, {}", contract.Name(), quest->description.LocalizationKey());
                // The limit is the whole hospital with all of its rooms, whatever has been built
                // when the contract comes up.
                EXPECT_GE(stock.Available(*quest), quest->Cap()) << place;
                EXPECT_TRUE(wishes.AreNew(*quest)) << place << " was done for an earlier one";
            }
        }
    }
}

namespace {
struct EveryHospital : HospitalTest, testing::WithParamInterface<CenterType> {
    // GetParam is static, so it can be used here before the parameter interface itself is
    // constructed.
    EveryHospital() : HospitalTest({270, 480}, GetParam()) {}

    // With all that has to stand before.
    void Build(ModuleController& room) {
        // The parent comes first, then the room that blocks this one, each with what it needs in
        // turn. The room itself is looked at last, as it may have come with one of them.
        if (room.Parent() && !room.Parent()->IsBuilt()) Build(*room.Parent());
        if (room.IsBlocked().Value()) Build(*room.BlockingModule());
        if (!room.IsBuilt()) room.ForceBuild();
    }
    // Counts again before each room, because building one may bring others. With 2 of 3 standing,
    // one more Build can be enough; if there are fewer rooms than asked for, all of them get
    // built.
    void Build(ModuleType type, int amount) {
        for (const Ref<ModuleController>& room : center->GetModules(type))
            if (int(center->GetBuiltModules(type).size()) < amount) Build(*room);
    }
};
}  // namespace
// Runs each TEST_P of this suite once for each entry of eachHospital.
INSTANTIATE_TEST_SUITE_P(, EveryHospital, eachHospital, NameOfHospital);

// From the first day on, when most rooms are still missing.
TEST_P(EveryHospital, ShowsWhereEachQuestIsDone) {
    auto contracts = center->GetMechanic<ContractsController>();
    std::set<std::string> tried;
    // Has no end of its own: past the last contract there is no active one, and the loop breaks.
    for (int index = 0;; index++) {
        contracts->Deactivate();
        contracts->Status().activeContractIndex = index;
        contracts->Activate();
        Ref<Contract> contract = contracts->ActiveContract().Value();
        if (!contract) break;
        for (const Ref<Quest>& quest : contract->ActiveQuests()) {
            // Where a quest may lead. Wards and what they stand in are right for each quest, since
            // they may have to be built first; the kind of quest adds its own room at the end.
            std::vector<ModuleType> places = {ModuleType::Cell, ModuleType::Block, ModuleType::Sector};
            if (auto* build = dynamic_cast<BuildModuleQuest*>(quest.Get())) places.push_back(build->module);
            if (auto* equip = dynamic_cast<FacilityQuest*>(quest.Get())) places.push_back(equip->module);
            if (dynamic_cast<BuildWorkshopQuest*>(quest.Get())) places.push_back(ModuleType::Workshop);
            if (dynamic_cast<ServeFoodQuest*>(quest.Get())) places.push_back(ModuleType::Kitchen);
            if (dynamic_cast<TakeMedsQuest*>(quest.Get())) places.push_back(ModuleType::MedicalOffice);
            if (dynamic_cast<RadiationTreatmentQuest*>(quest.Get())) places.push_back(ModuleType::Infirmary);
            // Quests with the same text and the same last place are tried only once per hospital,
            // which spares many frames.
            if (!tried.insert(fmt::format("{} {}", quest->description.LocalizationKey(), places.back())).second)
                continue;
            quest->FocusOnObjectives();
            RunFrames(3, 0.1);
            Ref<ModuleController> room = ShownRoom();
            ASSERT_TRUE(room) << contract->Name() << ": " << quest->Description();
            EXPECT_TRUE(std::ranges::count(places, room->ModuleType()))
                << contract->Name() << ": " << quest->Description() << " leads to " << room->ModuleName();
            // Puts away what this quest has shown before the next one is asked.
            Manager().HideAllElements();
        }
    }
}

TEST_P(EveryHospital, BeginsWithWhatCanBeBuiltAtOnce) {
    ContractsController::ActiveContractOf(*center)->ActiveQuests().front()->FocusOnObjectives();
    RunFrames(3, 0.1);
    ASSERT_TRUE(ShownRoom());
    // On the first day the room has to be both ready for building and within the means of the
    // player, or he could not begin at all.
    EXPECT_TRUE(ShownRoom()->CanStartConstruction());
    EXPECT_TRUE(PlayerResources::CanSpendCost(ShownRoom()->ConstructionCostInfo()));
}

// Rooms come furnished, and bring others. Who builds no more than he is asked for must not find it done.
TEST_P(EveryHospital, AsksForNothingThatIsThereAlready) {
    auto contracts = center->GetMechanic<ContractsController>();
    while (Ref<Contract> contract = contracts->ActiveContract().Value()) {
        // Looks at all quests of the contract before anything is built for it, as building for one
        // may complete another.
        for (const Ref<Quest>& quest : contract->ActiveQuests())
            EXPECT_EQ(quest->State().Value(), QuestState::Active) << contract->Name() << ": " << quest->Description();
        for (const Ref<Quest>& quest : contract->ActiveQuests()) {
            if (auto* build = dynamic_cast<BuildModuleQuest*>(quest.Get()))
                Build(build->module, build->modulesRequired);
            // One room of the kind is enough: the equipment that comes with it is what may
            // complete a later quest unasked.
            if (auto* equip = dynamic_cast<FacilityQuest*>(quest.Get())) Build(equip->module, 1);
        }
        contracts->Deactivate();
        // Goes on without claiming anything, so the quests needn't be completed, and only what was
        // built carries over to the next contract.
        contracts->Status().activeContractIndex++;
        contracts->Activate();
    }
}
