#include "app/game.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "modules/facility_behaviour.h"
#include "modules/modules_extensions.h"
#include "screens/hospital_test.h"

using testing::ElementsAre;
using enum Stat;

namespace {

struct RoomRulesTest : HospitalTest {
    FacilityBehaviour& Equipment(const std::string& room, int index) {
        auto facilities = static_cast<FacilitiesModuleController&>(Room(room)).Facilities();
        return dynamic_cast<FacilityBehaviour&>(*facilities[index]);
    }
    int Cash() const { return center->MoneyController()->MoneyLeftInt(); }
    ModuleController& laboratory = Room("Laboratory");
};

// Hands out nothing but errors.
class FailingSource : public IWorldObjectSource {
public:
    Task<Weak<SceneObject>> GetWorldObjectAsync(InstantiationInfo) override {
        co_await Frames(2);
        throw Error("This model is broken.");
    }
    void Release(SceneObject&) override {}
};

}  // namespace

TEST_F(RoomRulesTest, NothingIsPaidForWhatDoesNotHappen) {
    EXPECT_FALSE(Room("EnergyPlant").StartConstruction());  // stands already
    center->MoneyController()->AddMoney(-2000);
    EXPECT_FALSE(laboratory.StartConstruction());  // too dear
    EXPECT_EQ(Cash(), 500);

    center->MoneyController()->AddMoney(100);
    EXPECT_TRUE(laboratory.StartConstruction());  // the balance equals the price
    EXPECT_EQ(Cash(), 0);
    EXPECT_FALSE(laboratory.StartConstruction());

    EXPECT_TRUE(gems->TrySpendGems(40));
    laboratory.ForceCompleteConstruction();
    EXPECT_EQ(laboratory.CurrentState(), ModuleState::Constructing);
    RunSeconds(60.5, 0.5);
    EXPECT_TRUE(laboratory.IsBuilt());
}

TEST_F(RoomRulesTest, ABrokenModelEatsNoPrice) {
    laboratory.ForceBuild();
    FacilityBehaviour& bench = Equipment("Laboratory", 0);
    bench.tiers[1] = Make<FailingSource>();
    bool isDone = false, isDoneTwice = false;
    auto buy = [&](bool& to) -> Subscription { return After(0, [&] { bench.Upgrade(false).Forget(), to = true; }); };
    Subscription first = buy(isDone), second = buy(isDoneTwice);
    RunFrames(5);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(bench.CurrentTier(), 1);  // once, although it was asked for twice
    EXPECT_EQ(Cash(), 2500 - 90);
    EXPECT_TRUE(bench.IsUpgradePossible());
}

TEST_F(RoomRulesTest, WhatIsPaidIsInTheSave) {
    EXPECT_TRUE(laboratory.StartConstruction());
    RunSeconds(10, 0.5);
    std::string saved = BinarySerializerRuntime::GetBytes(*rooms);
    Reload(saved);
    center->RestartConstruction(std::chrono::seconds(20));
    EXPECT_EQ(Room("Laboratory").CurrentState(), ModuleState::Constructing);
    EXPECT_NEAR(Room("Laboratory").ConstructingComponent()->timer->Progress(), 0.5, 0.02);

    Loop::PassRealTime(9 * 3600);  // the next morning
    Reload(saved);
    center->RestartConstruction(std::chrono::hours(9));
    RunFrames(2);
    EXPECT_TRUE(Room("Laboratory").IsBuilt());
}

TEST_F(RoomRulesTest, BudgetsRefuseWhatDoesNotFit) {
    const EnergyModuleController& energy = *center->Energy();
    int left = energy.ResourceLeft();
    auto takes = [](int more) { return FacilityTier{.energyConsumption = more}; };
    EXPECT_TRUE(energy.CanUpgrade({}, takes(left)));
    EXPECT_FALSE(energy.CanUpgrade({}, takes(left + 1)));
    EXPECT_TRUE(energy.CanUpgrade(takes(left + 9), takes(left + 9)));  // no more than before

    Equipment("EnergyPlant", 0).Upgrade(false).Forget();
    EXPECT_EQ(energy.ResourceLeft(), left + 8);
    laboratory.ForceBuild();
    EXPECT_EQ(energy.ResourceLeft(), left + 8 - laboratory.SelfEnergyConsumption());
}

TEST_F(RoomRulesTest, ABlockedRoomWaitsForTheLastRoomThatWasNamed) {
    ModuleController &kitchen = Room("Kitchen"), &energy = Room("EnergyPlant");
    EXPECT_TRUE(kitchen.IsBlocked().Value());
    kitchen.SetBlockingModule(Ref(&energy));
    EXPECT_FALSE(kitchen.IsBlocked().Value());
    kitchen.SetBlockingModule(Ref(&laboratory));
    EXPECT_TRUE(kitchen.IsBlocked().Value());
    laboratory.ForceBuild();
    EXPECT_FALSE(kitchen.IsBlocked().Value());
}

TEST(FacilityTierTest, SaysWhatIsWorthSaying) {
    FacilityTier now{.income = 3, .energyConsumption = 2, .health = 4}, next = now;
    next.health = 6;
    next.joy = 1;
    EXPECT_THAT(
        now.MeaningfulStatInfos(next),
        ElementsAre(StatInfo::NoDelta(Income, 3), StatInfo::WithDelta(Health, 4, 2), StatInfo::WithDelta(Joy, 0, 1)));
    EXPECT_THAT(now.MeaningfulStatInfos(true), ElementsAre(StatInfo::NoDelta(Income, 3), StatInfo::NoDelta(Health, 4)));
    EXPECT_THAT(now.MeaningfulStatInfos(false),
                ElementsAre(StatInfo::WithDelta(Income, 0, 3), StatInfo::NoDelta(Health, 4)));
    EXPECT_THROW(now.GetCurrent(Outbreak), Error);

    FacilityTier strong = now.WithBound(next);
    EXPECT_EQ(strong.health, 10);
    EXPECT_EQ(strong.energyConsumption, 2);
}

TEST(PriceOperatorTest, RaisesInWholeSteps) {
    struct {
        PriceOperator by;
        bool second;
        int price, expected;
    } cases[] = {{{0.1f, 5, 0, 0}, false, 1234, 1354},
                 {{0, 0, -0.25f, 10}, true, 1000, 750},
                 {{0, 0, -0.1f, 7}, true, 100, 93},
                 {{0.1f, 0, 0, 0}, false, 1234, 1234}};
    for (const auto& [by, second, price, expected] : cases) EXPECT_EQ(by.Operate(price, second), expected);
}
