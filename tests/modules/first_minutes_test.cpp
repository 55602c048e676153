#include "engine/flow/task.h"
#include "modules/facility_behaviour.h"
#include "screens/hospital_test.h"

namespace {

// A new player who takes whatever can be had: rooms first, then the cheapest equipment.
struct FirstMinutesTest : HospitalTest {
    bool BuysSomething() {
        Weak<IFacility> cheapest;
        for (const Ref<ModuleController>& room : center->InnerModules()) {
            if (!room->IsBlocked().Value() && room->StartConstruction()) return true;
            auto equipped = As<FacilitiesModuleController>(room);
            if (!equipped || !room->IsBuilt()) continue;
            for (const Weak<IFacility>& facility : equipped->Facilities())
                if (facility->IsUpgradePossible() && facility->NextTierCost().currency == Currency::Cash)
                    if (!cheapest || facility->NextTierCost() < cheapest->NextTierCost()) cheapest = facility;
        }
        if (cheapest) cheapest->Upgrade(false).Forget();
        return bool(cheapest);
    }
};

}  // namespace

TEST_F(FirstMinutesTest, TheNextThingIsNeverFarAway) {
    Ref<Entity> untouched = Content::Get<EntityBuilder>("Center1Blueprint")->CreateEntity();
    center->MoneyController()->AddMoney(untouched->GetComponent<MoneyStatusComponent>()->money - 2500);
    constexpr int look = 5, hour = 30;  // seconds between two looks around, and in an hour of the hospital's clock
    int sinceLast = 0, longest = 0, bought = 0;
    for (int now = look; now <= 600; now += look) {
        RunSeconds(look, 1);
        if (now % hour == 0) center->MoneyController()->AddMoney(center->Settings().subsidy);
        sinceLast += look;
        if (!BuysSomething()) continue;
        bought++;
        longest = std::max(longest, std::exchange(sinceLast, 0));
    }
    // Until there are patients who pay, one waits.
    EXPECT_LE(std::max(longest, sinceLast), 180);
    EXPECT_GT(bought, 10);
    EXPECT_FALSE(center->GetAvailableModules().empty());  // and there is more to come
}
