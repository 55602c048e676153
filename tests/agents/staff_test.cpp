/*
 * Checks the guilds that hire and fire staff, chiefly the builders, in a whole hospital.
 * Construction sites are started and the guild spreads its builders over them; the size of each
 * crew sets the speed of that site's timer, which the tests read back. Further tests follow one
 * builder on his way to work and home, and make sure that nobody is lost or doubled by a reload.
 */
#include <algorithm>

#include "agents/brain.h"
#include "agents/builders.h"
#include "agents/orderlies.h"
#include "agents/people_test.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/serialization/binary_serializer.h"
#include "core/util/world_object_extensions.h"
#include "engine/flow/task.h"
#include "engine/world/animator.h"
#include "engine/world/nav_agent.h"
#include "engine/world/renderer.h"
#include "screens/hospital_test.h"
#include "world/navigation_check.h"

using testing::ElementsAre;

namespace {

struct StaffTest : HospitalTest {
    // Enough that hiring doesn't fail for want of money, unless a test takes it away.
    StaffTest() { center->MoneyController()->AddMoney(100'000); }
    BuildersGuild& Builders() { return *center->StaffController()->GetGuild<BuildersGuild>(); }
    // Ends only when the amount is reached, so it must not be above the cap, and the money must
    // suffice. It never fires anybody.
    void HireUpTo(int amount) {
        while (Builders().CurrentRegular() < amount) Builders().Hire().Forget();
    }
    // The room must be under construction, since the timer belongs to its construction component.
    float Speed(const std::string& site) { return Room(site).ConstructingComponent()->timer->TimeScale(); }
    // The crews come in the order of the guild's list of sites; the expected lists depend on it.
    std::vector<int> Crews() {
        std::vector<int> crews;
        for (const auto& site : Builders().ConstructingModules())
            crews.push_back(site->ConstructingComponent()->buildersAmount);
        return crews;
    }
};

}  // namespace

TEST_F(StaffTest, WhoIsHiredIsPaidForOnce) {
    BuildersGuild& guild = Builders();
    int cash = center->MoneyController()->MoneyLeftInt(), heard = 0;
    Subscription listening = Game::MessageBroker.Receive<StaffHiredMessage>().Subscribe([&] { heard++; });
    EXPECT_EQ(guild.CurrentRegular(), guild.StaffInfo().startAmount);
    int staff = center->StaffController()->TotalStaff().Value();
    float wages = center->StaffController()->Wages().Value();
    guild.Hire().Forget();
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), cash - guild.HireCost());
    EXPECT_EQ(center->StaffController()->TotalStaff().Value(), staff + 1);
    EXPECT_EQ(center->StaffController()->Wages().Value(), wages + guild.Salary());

    HireUpTo(guild.Cap());
    // Passing true leaves the price out of account, but not the cap.
    EXPECT_FALSE(guild.CanHire(true));
    EXPECT_TRUE(guild.Fire());
    // Brings the money to exactly the price of one builder. The difference is negative when there
    // is more: with a price of 500 and 90,000 left, it adds -89,500.
    center->MoneyController()->AddMoney(float(guild.HireCost() - center->MoneyController()->MoneyLeftInt()));
    EXPECT_TRUE(guild.CanHire());  // exactly enough
    guild.Hire().Forget();
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 0);
    // Makes room below the cap again, so that only the missing money can stand in the way.
    guild.Fire();
    EXPECT_FALSE(guild.CanHire());
    EXPECT_TRUE(guild.CanHire(true));
}

TEST_F(StaffTest, BuildersShareTheSites) {
    HireUpTo(3);
    for (int level = 0; level < 2; level++) {  // enough for all of them
        center->Water()->Facilities()[0]->Upgrade(true).Forget();
        center->Energy()->Facilities()[0]->Upgrade(true).Forget();
    }
    // Three builders, and one more site with each step. They are spread anew each time: 3, then 2
    // and 1, then one for each, and the fourth site gets nobody.
    const std::vector<std::pair<std::string, std::vector<int>>> steps = {
        {"Maintenance", {3}}, {"Kitchen", {2, 1}}, {"Laboratory", {1, 1, 1}}, {"Infirmary", {1, 1, 1, 0}}};
    for (const auto& [site, crews] : steps) {
        // A room that waits for another one could not be started.
        Room(site).SetBlockingModule(nullptr);
        ASSERT_TRUE(Room(site).StartConstruction()) << site;
        EXPECT_EQ(Crews(), crews) << site;
    }
    EXPECT_EQ(Speed("Infirmary"), 0);
    Room("Kitchen").ForceBuild();
    // The kitchen's builder is free now and goes to the infirmary, which had none.
    EXPECT_THAT(Crews(), ElementsAre(1, 1, 1));
    Room("Laboratory").ForceBuild();
    Room("Infirmary").ForceBuild();
    // All three are on the last site. The first builder gives a speed of 1 and each further one
    // 0.4 more: 1.8, 1.4, 1, and 0 without anybody.
    EXPECT_FLOAT_EQ(Speed("Maintenance"), 1.8f);
    for (float speed : {1.4f, 1.f, 0.f}) {
        EXPECT_TRUE(Builders().Fire());
        EXPECT_FLOAT_EQ(Speed("Maintenance"), speed);
    }
    EXPECT_FALSE(Builders().Fire());
    HireUpTo(1);
    EXPECT_FLOAT_EQ(Speed("Maintenance"), 1);
}

TEST_F(StaffTest, ASiteWhoseOnlyBuilderLeavesGetsAnother) {
    HireUpTo(3);
    for (const char* site : {"Maintenance", "Kitchen"}) {
        Room(site).SetBlockingModule(nullptr);
        ASSERT_TRUE(Room(site).StartConstruction());
    }
    // The kitchen has one of the three builders. A task of priority 1000 without steps calls him
    // away and doesn't end by itself, so one of the two at the other site has to take his place.
    for (BuilderController& builder : Builders().Workers())
        if (builder.BuildingModule().Get() == &Room("Kitchen")) builder.Brain()->SetTask(Make<TestTask>(1000));
    RunSeconds(2);
    EXPECT_THAT(Crews(), ElementsAre(1, 1));
}

TEST_F(StaffTest, ABuilderRunsToHisSiteAndWalksHome) {
    BaseAgentController& builder = *Builders().Staff().front();
    auto isAt = [&](const std::string& room) {
        return glm::distance(builder.Transform().World().position, Room(room).WorldObject()->World().position) < 12;
    };
    // The material itself is compared, so going back indoors must bring back the same object and
    // not one that looks alike.
    auto worn = [&] { return builder.Transform().Below<Renderer>(false).front()->material; };
    Ref<Material> indoors = worn();
    Wait(2);
    EXPECT_TRUE(isAt("BuildersRoom"));
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    vec3 before = builder.Transform().World().position;
    // At most 200 steps of a tenth of a second, so he has about 20 seconds to arrive.
    for (int step = 0; step < 200 && !isAt("Maintenance"); step++) {
        RunSeconds(0.1, 0.05);  // or one step takes him past what his door tells him
        vec3 now = builder.Transform().World().position;
        // Short steps also make a jump visible: nobody walks three units in a tenth of a second.
        EXPECT_LT(glm::distance(before, now), 3) << "he jumps further than from a chair";
        before = now;
    }
    ASSERT_TRUE(isAt("Maintenance"));
    Wait(3);
    EXPECT_EQ(builder.Animator().State(), NameHash("Hammer"));
    Weak<SceneObject> hand = WorldObjectExtensions::FindGrandChild(builder.Transform(), "hand.R");
    // The hammer is a child of the hand and is switched on and off, so any active child counts as
    // holding it.
    auto hasHammer = [&] {
        return std::ranges::any_of(hand->Children(), [](const auto& one) { return one->Active(); });
    };
    EXPECT_TRUE(hasHammer());
    EXPECT_NE(worn(), indoors);  // or he would shine at night
    Room("Maintenance").ForceBuild();
    EXPECT_TRUE(RunUntil([&] { return isAt("BuildersRoom"); }, 30));
    EXPECT_TRUE(RunUntil([&] { return !hasHammer(); }, 30)) << "nobody drinks tea with a hammer";
    EXPECT_EQ(worn(), indoors);
}

// The wards, too: their rooms exist only in a hospital that runs.
TEST_F(StaffTest, PeopleGetToAllPlacesOfAWholeHospital) {
    // Each room is finished first, so that the places inside exist and can be checked from the
    // gate.
    for (const Ref<ModuleController>& room : center->InnerModules())
        if (!room->IsBuilt()) room->ForceBuild();
    Wait(1);
    vec3 gate = center->WorldObject()->Find("Gate")->World().position;
    EXPECT_THAT(NavMeshValidator::ValidateNavMesh(gate), testing::IsEmpty());
}

TEST_F(StaffTest, WorkersStayInTheSaveAndComeBackToTheirWork) {
    HireUpTo(2);
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    EXPECT_EQ(Builders().CurrentRegular(), 2);
    // The speed of two builders shows that they were put back to work on the site, and not merely
    // counted.
    EXPECT_FLOAT_EQ(Speed("Maintenance"), 1.4f);
    while (Builders().Fire()) {
    }
    Reload(BinarySerializerRuntime::GetBytes(*rooms));
    // A save without builders must not be taken for a new hospital, which would get its starting
    // crew.
    EXPECT_EQ(Builders().CurrentRegular(), 0);  // the first crew comes but once
}

TEST_F(StaffTest, NobodyIsLostWithABlueprint) {
    HireUpTo(3);
    // One of three builders gets a blueprint by another name. He must still be counted after
    // loading, and the second reload shows that no replacement is added on each visit.
    rooms->GetEntitiesByType(BuilderController::ClassAlias)[1]->SetBlueprint(NameHash("Retired"));
    for (int visit = 0; visit < 2; visit++) {
        Reload(BinarySerializerRuntime::GetBytes(*rooms));
        EXPECT_EQ(Builders().CurrentRegular(), 3);
        EXPECT_EQ(rooms->GetEntitiesByType(BuilderController::ClassAlias).size(), 3u);
    }
}

TEST_F(StaffTest, WhoIsOnATripIsNotFired) {
    // Has no steps, so it lasts until it is cancelled, and reports its owner as away for all that
    // time.
    struct Trip : AgentTask {
        int Priority() const override { return 1000; }
        bool IsAway() const override { return true; }
        void OnStart() override {}
    };
    OrderliesGuild& orderlies = *center->StaffController()->GetGuild<OrderliesGuild>();
    std::vector<Ref<Trip>> trips;
    // Sends the orderlies off one by one. As long as one is left, he can be sent or fired; after
    // the last, both must be refused.
    for (int regular = orderlies.CurrentRegular(); regular > 0; regular--) {
        EXPECT_TRUE(orderlies.IsAnyoneReadyForRaid());
        EXPECT_TRUE(orderlies.CanFireSomeone());
        EXPECT_TRUE(orderlies.TrySendToTrip(trips.emplace_back(Make<Trip>())));
    }
    EXPECT_FALSE(orderlies.TrySendToTrip(Make<Trip>()));
    EXPECT_FALSE(orderlies.IsAnyoneReadyForRaid());
    EXPECT_FALSE(orderlies.CanFireSomeone());
    EXPECT_FALSE(orderlies.Fire());
    // The first to return can be fired at once.
    trips.front()->Cancel();
    EXPECT_TRUE(orderlies.Fire());
}
