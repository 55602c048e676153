/*
 * Checks how rooms and their equipment are paid for, built, upgraded, saved and counted against
 * energy and water, by driving a simulated hospital and comparing its money, states and messages.
 * Most tests start or force a construction, let simulated time pass and read the result. The main
 * fixture holds a reference to the laboratory, bound before a test begins; after a reload the
 * tests look rooms up by name again. Figures that an upgrade or a construction will change are
 * read beforehand, since the same calls answer for the next level afterwards. The last two tests
 * need no hospital and check plain values.
 */
#include <algorithm>

#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/game.h"
#include "core/ecs/entity_bindings.h"
#include "core/serialization/binary_serializer.h"
#include "engine/draw/sprite.h"
#include "engine/draw/text/font_face.h"
#include "engine/flow/task.h"
#include "modules/facilities_view.h"
#include "modules/facility_behaviour.h"
#include "modules/modules_extensions.h"
#include "modules/rails.h"
#include "screens/hospital_test.h"
#include "services/analytics.h"
#include "stage/test_content.h"

using testing::ElementsAre;
using enum Stat;

namespace {

// The laboratory reference is a member with an initializer, so it is bound before the constructor
// body runs and clears its blocking room.
struct RoomRulesTest : HospitalTest {
    RoomRulesTest() { laboratory.SetBlockingModule(nullptr); }  // else the kitchen has to come first
    // The static_cast is unchecked, so the caller must pass a room that has facilities, and an
    // index that exists. The dynamic_cast to a reference throws if the piece is not a
    // FacilityBehaviour.
    static FacilityBehaviour& Equipment(const ModuleController& room, int index) {
        auto facilities = static_cast<const FacilitiesModuleController&>(room).Facilities();
        return dynamic_cast<FacilityBehaviour&>(*facilities[index]);
    }
    int Cash() const { return center->MoneyController()->MoneyLeftInt(); }
    ModuleController& laboratory = Room("Laboratory");
};

// Hands out nothing but errors.
class FailingSource : public WorldObjectSource {
public:
    // Lets two frames go by before it throws, so the failure comes while an upgrade is under way
    // and a second request can arrive in between.
    Task<Weak<SceneObject>> GetWorldObjectAsync(InstantiationInfo) override {
        co_await Frames(2);
        throw Error("This model is broken.");
    }
    // Nothing was ever handed out, so there is nothing to take back.
    void Release(SceneObject&) override {}
};

}  // namespace

TEST_F(RoomRulesTest, NothingIsPaidForWhatDoesNotHappen) {
    EXPECT_FALSE(Room("EnergyPlant").StartConstruction());  // stands already
    int price = laboratory.ConstructionCostInfo().cost;
    // Brings the balance to one below the price, whatever it was: with a price of 500 and 300 in
    // hand it adds 199. If there is more in hand than that, the amount is negative.
    center->MoneyController()->AddMoney(price - 1 - Cash());
    EXPECT_FALSE(laboratory.StartConstruction());  // too dear
    EXPECT_EQ(Cash(), price - 1);

    center->MoneyController()->AddMoney(1);
    EXPECT_TRUE(laboratory.StartConstruction());  // the balance equals the price
    EXPECT_EQ(Cash(), 0);
    // It is under construction by now, and a second start is refused.
    EXPECT_FALSE(laboratory.StartConstruction());

    // With these gems gone, ForceCompleteConstruction leaves the room in Constructing and time has
    // to finish it. In AnalyticsHearOfAConstruction the same call, without this spending,
    // completes the room.
    EXPECT_TRUE(gems->TrySpendGems(40));
    laboratory.ForceCompleteConstruction();
    EXPECT_EQ(laboratory.CurrentState(), ModuleState::Constructing);
    // Half a second more than needed, so that the check does not hang on the very last step of the
    // timer.
    RunSeconds(laboratory.ConstructionTime() + 0.5, 0.5);
    EXPECT_TRUE(laboratory.IsBuilt());
}

TEST_F(RoomRulesTest, ABrokenModelEatsNoPrice) {
    laboratory.ForceBuild();
    center->MoneyController()->AddMoney(1e6f);
    FacilityBehaviour& bench = Equipment(laboratory, 0);
    // Read before the upgrade: once the level has risen, NextTierCost speaks of the level after
    // it.
    int left = Cash() - bench.NextTierCost().cost;
    // The index is the level, with 0 for the model before any purchase, so this breaks the model
    // of the first upgrade.
    bench.tiers[1] = Make<FailingSource>();
    bool isDone = false, isDoneTwice = false;
    // The inner lambda captures the flag that the parameter refers to, not the parameter, so it
    // stays valid after buy has returned.
    auto buy = [&](bool& to) -> Subscription { return After(0, [&] { bench.Upgrade(false).Forget(), to = true; }); };
    Subscription first = buy(isDone), second = buy(isDoneTwice);
    // Five frames outlast the two that FailingSource waits.
    RunFrames(5);
    // One error means that the broken model was asked for once: the second request did not get
    // that far.
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(bench.CurrentTier(), 1);  // once, although it was asked for twice
    // The level is kept and so is its price: exactly one payment, neither refunded nor repeated.
    EXPECT_EQ(Cash(), left);
    // A failed model must not leave the bench stuck in an upgrade that never ends.
    EXPECT_TRUE(bench.IsUpgradePossible());
}

TEST_F(RoomRulesTest, WhatIsPaidIsInTheSave) {
    EXPECT_TRUE(laboratory.StartConstruction());
    RunSeconds(10, 0.5);
    std::string saved = BinarySerializerRuntime::GetBytes(*rooms);
    Reload(saved, std::chrono::seconds(20));
    EXPECT_EQ(Room("Laboratory").CurrentState(), ModuleState::Constructing);
    ModuleController& again = Room("Laboratory");
    // Ten seconds were played before the save and twenty passed while away, so thirty count. With
    // a construction time of 60 the progress would be 0.5.
    EXPECT_NEAR(again.ConstructingComponent()->timer->Progress(), 30 / again.ConstructionTime(), 0.02);

    // Moves the clock by 32400 seconds, the same nine hours that the reload below is told of.
    Loop::PassRealTime(9 * 3600);  // the next morning
    // The same bytes as before, so this starts again from ten seconds of progress and not from
    // thirty.
    Reload(saved, std::chrono::hours(9));
    RunFrames(2);
    EXPECT_TRUE(Room("Laboratory").IsBuilt());
}

TEST_F(RoomRulesTest, BudgetsRefuseWhatDoesNotFit) {
    const EnergyModuleController& energy = *center->Energy();
    int left = energy.ResourceLeft();
    auto takes = [](int more) { return FacilityTier{.energyConsumption = more}; };
    // The limit itself still fits: with 5 left, a level that takes 5 more is allowed and one that
    // takes 6 is not.
    EXPECT_TRUE(energy.CanUpgrade({}, takes(left)));
    EXPECT_FALSE(energy.CanUpgrade({}, takes(left + 1)));
    // What counts is the difference between the two levels. It is zero here, so the upgrade passes
    // although both take more than is left.
    EXPECT_TRUE(energy.CanUpgrade(takes(left + 9), takes(left + 9)));  // no more than before

    FacilityBehaviour& generator = Equipment(Room("EnergyPlant"), 0);
    // The old level's profit goes when the new one comes, so the budget grows by the difference:
    // from 10 to 15 it gains 5.
    left += generator.NextTierInfo().energyProfit - generator.CurrentTierInfo().energyProfit;
    generator.Upgrade(false).Forget();
    // Read without running a frame: the budget has to follow within the call.
    EXPECT_EQ(energy.ResourceLeft(), left);
    laboratory.ForceBuild();
    EXPECT_EQ(energy.ResourceLeft(), left - laboratory.SelfEnergyConsumption());
}

TEST_F(RoomRulesTest, WithoutBuildersNothingIsBuilt) {
    int heard = 0;
    // The start of a construction is announced on App's broker, its end on Game's, as the next
    // test shows.
    Subscription listening = App::MessageBroker.Receive<ModuleConstructingMessage>().Subscribe([&] { heard++; });
    EXPECT_TRUE(laboratory.StartConstruction());
    EXPECT_EQ(heard, 1);
    // Refers to the timer of the construction site, so the test stops at half time and does not
    // finish the room.
    const ManagedTimer& timer = *laboratory.ConstructingComponent()->timer;
    // Fire does the work in the condition: it is called until it finds nobody left to dismiss.
    while (center->StaffController()->GetGuild(AgentType::Builder)->Fire()) {
    }
    // The number of builders must stop at zero. Were it to fall to -1, the AddBuilder below would
    // only bring it back to 0 and the progress would never reach a half.
    laboratory.RemoveBuilder();  // has none to lose
    RunSeconds(5, 0.5);
    EXPECT_EQ(timer.Progress(), 0);
    // Without builders the estimate stays at the full construction time, although nothing moves.
    EXPECT_NEAR(TotalSeconds(timer.EstimatedTimeLeft()), laboratory.ConstructionTime(), 0.1);
    laboratory.AddBuilder();
    RunSeconds(laboratory.ConstructionTime() / 2, 0.5);
    // One builder for half the time gives half the progress, so ConstructionTime is what a single
    // builder needs.
    EXPECT_NEAR(timer.Progress(), 0.5, 0.02);
}

TEST_F(RoomRulesTest, BuiltByForceItsSiteIsForgotten) {
    int built = 0;
    Subscription listening = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([&] { built++; });
    EXPECT_TRUE(laboratory.StartConstruction());
    laboratory.ForceBuild();
    // Runs past the time at which the abandoned site would have finished. A timer still alive
    // would announce the room a second time.
    RunSeconds(laboratory.ConstructionTime() + 5, 0.5);
    EXPECT_EQ(built, 1);
}

TEST_F(RoomRulesTest, AnalyticsHearOfAConstruction) {
    struct Recorder final : IAnalyticsEventHandler {
        AnalyticsMask EventMask() const override { return AnalyticsMask::Default; }
        void HandleEvent(const IAnalyticsEvent& event) override {
            // Keeps text and drops numbers. Each text overwrites the one before, so an event is
            // recorded by the last text that it carries.
            struct Last final : IEventParameters {
                void Add(std::string_view, int) override {}
                void Add(std::string_view, double) override {}
                void Add(std::string_view, std::string_view value) override { text = value; }
                std::string text;
            } last;
            event.FillParameters(last);
            heard.push_back(last.text);
        }
        std::vector<std::string> heard;
    } recorder;
    QelAnalytics::Start();
    QelAnalytics::Register(recorder);
    // Writes the game's own message into the same list, so that one comparison covers its order
    // among the analytics events.
    Subscription listening =
        Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([&] { recorder.heard.push_back("built"); });

    EXPECT_TRUE(laboratory.StartConstruction());
    laboratory.ForceCompleteConstruction();
    // The exchange empties the list as it reads it, so the check for Admissions below sees its own
    // entries alone.
    EXPECT_THAT(std::exchange(recorder.heard, {}), ElementsAre("start", "Laboratory", "built", "finish"));

    Room("Admissions").SetInitialState(ModuleState::Available);  // takes no time
    EXPECT_TRUE(Room("Admissions").StartConstruction());
    // With no time to wait, the room is finished inside StartConstruction. That puts "built"
    // before "start", and no "finish" follows.
    EXPECT_THAT(recorder.heard, ElementsAre("built", "start"));
    QelAnalytics::Start();
}

TEST_F(RoomRulesTest, AllEquipmentHasANameAPictureAndAModelForEachLevel) {
    auto view = Content::Only<FacilitiesViewConfig>();
    for (const auto& [type, entry] : view->entries) {
        const Glyph& picture = *entry.picture->Picture();  // throws without a model of that name
        // Takes the line halfway down the picture: with y at 10 and w at 30 it is row 20.
        const uint8_t* row = FontFace::Pictures().Row(ToInt(picture.place.y + picture.place.w) / 2);
        // There are four bytes to a pixel, so columns 16 to 48 become bytes 64 to 192 of the row.
        // One byte above zero among them is enough to show that something is drawn there.
        std::span<const uint8_t> middle(row + ToInt(picture.place.x) * 4, row + ToInt(picture.place.z) * 4);
        EXPECT_TRUE(std::ranges::any_of(middle, [](uint8_t part) { return part > 0; })) << NameOf(type);
    }
    for (const Ref<ModuleController>& room : center->InnerModules()) {
        auto equipped = As<FacilitiesModuleController>(room);
        // Rooms without equipment fail the cast and are passed over.
        if (!equipped) continue;
        for (const Weak<IFacility>& facility : equipped->Facilities()) {
            FacilityType type = facility->FacilityType();
            EXPECT_TRUE(FacilitiesExtensions::IsApplicable(type) && view->entries.contains(type))
                << NameOf(type) << " is missing in FacilitiesViewConfig.json";
            // Level 0 counts too: a piece that goes up to level 3 needs four models.
            EXPECT_EQ(dynamic_cast<FacilityBehaviour&>(*facility).tiers.size(), size_t(facility->MaxTier() + 1))
                << room->ModuleName() << ": " << NameOf(type) << " needs a model for 0 and for each level in its scene";
            for (const FacilityTier& tier : facility->FacilityInfo().tiers) EXPECT_EQ(tier.facilityType, type);
        }
    }
}

// What a damaged file or an older version may have left
TEST_F(RoomRulesTest, NoSaveLosesARoom) {
    EXPECT_TRUE(laboratory.StartConstruction());
    // A room in Constructing without a timer could never finish. It has to come back built.
    laboratory.ConstructingComponent()->timer = nullptr;
    // Both too high a level and too short a list, since the plant has four pieces.
    Room("EnergyPlant").Entity().GetComponent<FacilitiesStatus>()->facilityTiers = {99};
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    EXPECT_TRUE(Room("Laboratory").IsBuilt());
    // A number that names no state is read as Constructing.
    EXPECT_EQ(Known(ModuleState(10)), ModuleState::Constructing);
    EXPECT_TRUE(Equipment(Room("EnergyPlant"), 0).IsFinalTier());
    // The other three pieces stand at level 0 and add nothing, so the cap is the profit of the
    // first alone.
    EXPECT_EQ(center->Energy()->Cap().Value(), Equipment(Room("EnergyPlant"), 0).CurrentTierInfo().energyProfit);
    // The missing levels are filled with 0, but the 99 stays as stored: the limit applies where
    // the level is read, not to the data.
    EXPECT_EQ(Room("EnergyPlant").Entity().GetComponent<FacilitiesStatus>()->facilityTiers, (std::vector{99, 0, 0, 0}));
}

TEST_F(RoomRulesTest, OneWalksThroughAllBuiltRoomsAndComesBack) {
    laboratory.ForceBuild();
    std::vector<std::string> walk;
    Ref<ModuleController> room(&Room("Admissions"));
    // Notes the room before it moves on, so Admissions is in the list once, and ends when the walk
    // is back there or finds no further room.
    do {
        walk.push_back(room->ModuleInvariant());
        room = ModulesExtensions::AnotherModule(*room, true);
    } while (room && room.Get() != &Room("Admissions"));
    EXPECT_THAT(walk, ElementsAre("Admissions", "Laboratory", "OrderliesRoom", "Energy", "Water"));
    // Backwards from the first room leads to the last, so the ring closes in both directions.
    EXPECT_EQ(ModulesExtensions::AnotherModule(*room, false)->ModuleInvariant(), "Water");
    EXPECT_EQ(center->GetBuiltModulesForModulesList().size(), 6u);                 // and the block
    // For a room that exists once, the number in the id is disregarded.
    EXPECT_EQ(center->GetModule({ModuleType::Laboratory, 7}).Get(), &laboratory);  // there is but one
    EXPECT_TRUE(center->GetModule({ModuleType::Yard, 1}));
    EXPECT_FALSE(center->GetModule({ModuleType::Workshop, 1}));
}

TEST_F(RoomRulesTest, ABlockedRoomWaitsForTheLastRoomThatWasNamed) {
    ModuleController &kitchen = Room("Kitchen"), &energy = Room("EnergyPlant");
    kitchen.SetBlockingModule(Ref(&laboratory));
    EXPECT_TRUE(kitchen.IsBlocked().Value());
    // The plant stands already, so naming it in place of the laboratory frees the kitchen at once.
    // Had the second call added to the first, the laboratory would still block it.
    kitchen.SetBlockingModule(Ref(&energy));
    EXPECT_FALSE(kitchen.IsBlocked().Value());
    kitchen.SetBlockingModule(Ref(&laboratory));
    EXPECT_TRUE(kitchen.IsBlocked().Value());
    int cash = Cash();
    EXPECT_FALSE(kitchen.StartConstruction());
    EXPECT_EQ(Cash(), cash);
    // The laboratory being built is enough. The kitchen needs no further call to notice it.
    laboratory.ForceBuild();
    EXPECT_FALSE(kitchen.IsBlocked().Value());
    EXPECT_TRUE(kitchen.CanStartConstruction());
}

struct RoomsOfAHospitalTest : HospitalTest, testing::WithParamInterface<CenterType> {
    // The parameter is set before googletest constructs the fixture, so GetParam may be used here.
    RoomsOfAHospitalTest() : HospitalTest({270, 480}, GetParam()) {}
};

// With their equipment, and with the rooms that come with them: a sector brings a block, a block its first ward.
TEST_P(RoomsOfAHospitalTest, TakeTheEnergyAndWaterThatTheirSheetsSay) {
    auto taken = [this] { return std::pair(center->Energy()->Current().Value(), center->Water()->Current().Value()); };
    for (const Ref<ModuleController>& room : center->InnerModules()) {
        // Asked anew at each step, because a room forced earlier in this loop may have brought
        // this one with it.
        if (room->IsBuilt()) continue;
        auto [energy, water] = taken();
        // Worked out before the room is built: with 10 energy taken and a room that takes 3, there
        // must be 13 afterwards.
        std::pair expected(energy + room->SelfEnergyConsumption(), water + room->SelfWaterConsumption());
        room->ForceBuild();
        EXPECT_EQ(taken(), expected) << room->Entity().ToString()
                                     << ": the levels that it comes with take nothing, its ConstructionSettings all";
    }
}

INSTANTIATE_TEST_SUITE_P(Hospitals, RoomsOfAHospitalTest, eachHospital, NameOfHospital);
INSTANTIATE_TEST_SUITE_P(Events, RoomsOfAHospitalTest, testing::Values(CenterType::Event1, CenterType::Event2),
                         NameOfHospital);

// Base classes are constructed in the order written, so TestContent is in place before the
// hospital is set up.
struct RoomOfDataTest : TestContent, RoomRulesTest {};

TEST_F(RoomOfDataTest, TakesNoLineOfCode) {
    Ref<ModuleController> bakery = MainControllerOf<ModuleController>(*rooms->CreateEntity(NameHash("Bakery")));
    // State and scene are given by hand before Initialize, which finds both in place when it runs.
    bakery->SetInitialState(ModuleState::Available);
    bakery->InjectWorldObject(*Instantiate(Content::Get<Template>("BakeryScene")->Root()));
    bakery->Initialize().Forget();
    EXPECT_EQ(bakery->ModuleName(), "Bakery");
    EXPECT_TRUE(bakery->StartConstruction());
    RunSeconds(10.5, 0.5);
    EXPECT_TRUE(bakery->IsBuilt());

    // Herbs strengthen what the oven gives, and change neither its price nor what it takes.
    FacilityBehaviour &oven = Equipment(*bakery, 0), &herbs = Equipment(*bakery, 1);
    for (FacilityBehaviour* bought : {&oven, &herbs}) bought->Upgrade(false).Forget();
    // The room, the oven and the herbs have been paid for, which leaves 2340.
    EXPECT_EQ(Cash(), 2500 - 100 - 50 - 10);  // prices are in tens
    EXPECT_EQ(oven.CurrentTierInfo().food, 8);
    EXPECT_EQ(oven.NextTierCost(), CostInfo::Cash(90));
    // The total covers the room and both pieces, 4 in all, with nothing added for the
    // strengthening.
    EXPECT_EQ(bakery->TotalEnergyConsumption(), 2 + 1 + 1);
    // This test made and initialized the room itself, so it also shuts it down.
    bakery->Disable();
}

TEST(FacilityTypeTest, TellsEquipmentFromMarks) {
    using namespace FacilitiesExtensions;
    for (auto type : {FacilityType::None, Generic, Energy_First, Energy_Active_First, Energy_Final, Abilities_Final,
                      Workshop_First})
        EXPECT_FALSE(IsApplicable(type)) << NameOf(type);
    for (auto type : {Energy_OilDrill, Cell_Bed, Headquarters_Transport}) EXPECT_TRUE(IsApplicable(type));
    // Within energy, pieces that only support are told apart from those that are a source.
    EXPECT_TRUE(IsEnergyPassive(Energy_OilPump) && IsEnergySource(Energy_OilDrill));
    EXPECT_FALSE(IsEnergyPassive(Energy_OilDrill) || IsWaterSource(Energy_Final));
}

TEST(FacilityTierTest, SaysWhatIsWorthSaying) {
    // The copy is taken after now is filled, so the two differ just in what is changed below.
    FacilityTier now{.income = 3, .energyConsumption = 2, .health = 4}, next = now;
    next.health = 6;
    next.joy = 1;
    // Income is equal in both and appears without a change. Health goes from 4 to 6 and shows +2,
    // joy from 0 to 1 shows +1. Energy consumption is left out although it is not zero.
    EXPECT_THAT(
        now.MeaningfulStatInfos(next),
        ElementsAre(StatInfo::NoDelta(Income, 3), StatInfo::WithDelta(Health, 4, 2), StatInfo::WithDelta(Joy, 0, 1)));
    // With a flag in place of a second level, the flag decides whether income appears as a plain 3
    // or as a gain from 0 to 3. Health stays plain either way.
    EXPECT_THAT(now.MeaningfulStatInfos(true), ElementsAre(StatInfo::NoDelta(Income, 3), StatInfo::NoDelta(Health, 4)));
    EXPECT_THAT(now.MeaningfulStatInfos(false),
                ElementsAre(StatInfo::WithDelta(Income, 0, 3), StatInfo::NoDelta(Health, 4)));
    // A level holds no value of this kind, and the question is an error rather than a 0.
    EXPECT_THROW(now.GetCurrent(Outbreak), Error);

    // What is bound to a piece adds its stats, 4 + 6 health, but not its consumption, which stays
    // 2 instead of 4.
    FacilityTier strong = now.WithBound(next);
    EXPECT_EQ(strong.health, 10);
    EXPECT_EQ(strong.energyConsumption, 2);
}
