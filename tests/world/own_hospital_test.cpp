/*
 * Builds a game whose first hospital gets its own mechanic and offline controller through its
 * blueprint, then leaves that hospital and comes back. The two types count in static fields, so
 * the test can see what the game did to them without holding the objects. The blueprint has to be
 * changed before the game is entered; everything afterwards goes through the reference to the
 * first centre, which must outlive the switch.
 */
#include "app/game_test.h"
#include "core/register_type.h"
#include "economy/income.h"
#include "economy/money.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "stage/test_content.h"
#include "world/center_controller.h"
#include "world/center_life.h"
#include "world/center_offline.h"

namespace {

// What a later release could give to one hospital alone. Their numbers belong to no class of the game.
struct NightWatch : MainController, ICenterLife {
    TYPE_ALIAS(CloudReminderController);
    void Activate() override { watches++; }
    void Deactivate() override { watches--; }
    // Up on activation and down on deactivation, so 0 also proves that the calls were paired.
    static inline int watches = 0;
};
struct ThriftyNights : BaseOfflineController {
    TYPE_ALIAS(SaveController);
    const Reactive<float>& TotalFactor() const override { return factor; }
    float OfflineHoursLimit() const override { return 2; }
    float OfflineFactor() const override { return 1; }
    std::vector<float> DailyCured() override { return {30}; }
    // Counts the hours after the limit: nine hours away add 2, not 9.
    void PayMore() override { candles += int(LimitedOfflineHours()); }
    Reactive<float> factor{5};
    static inline int candles = 0;
};

class OwnHospitalTest : TestContent, public GameTest {
protected:
    OwnHospitalTest() {
        RegisterType<NightWatch>();
        RegisterType<ThriftyNights>();
    }
};

}  // namespace

TEST_F(OwnHospitalTest, ABlueprintAloneBringsAMechanicAFactorAndNightsOfItsOwn) {
    Start();
    auto hospital = Content::Get<EntityBuilder>("Center1Blueprint");  // changed as long as somebody holds it
    auto lives = CastTo<InitializedComponent>(hospital->GetComponent(InitializedComponent::ClassAlias));
    // Swapped in its place, so the list keeps its length and order.
    std::ranges::replace(lives->initializedControllers, TypeAlias::RegularOfflineController, ThriftyNights::ClassAlias);
    auto modules = CastTo<CenterModulesSettings>(hospital->GetComponent(CenterModulesSettings::ClassAlias));
    modules->mechanics.emplace_back(Content::Get<EntityBuilder>("NightWatch"));
    ASSERT_TRUE(EntersGame());

    CenterController& first = *Game::CurrentCenter;
    EXPECT_TRUE(first.GetMechanic<NightWatch>());
    EXPECT_EQ(NightWatch::watches, 1);
    EXPECT_EQ(first.IncomeAndExpensesController()->TotalFactor().Value(), 5);
    // The factor of 5 must reach the subsidy too, not just be reported.
    EXPECT_EQ(first.IncomeAndExpensesController()->CenterSubsidy(), 5 * first.Settings().subsidy);

    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(RunUntil([&] { return IsInGame() && Game::CurrentCenter.Get() != &first; }));
    EXPECT_EQ(NightWatch::watches, 0);
    EXPECT_FALSE(Game::CurrentCenter->GetMechanic<NightWatch>());
    webTime += std::chrono::hours(1);
    first.OfflineController()->SetLastSeen(App::Time() - std::chrono::hours(1));
    EXPECT_NEAR(first.OfflineController()->EarningHours(App::Time()), 1, 0.01);  // though it sleeps
    // Ten hours since last seen by then, cut to the limit of 2.
    EXPECT_EQ(first.OfflineController()->EarningHours(App::Time() + std::chrono::hours(9)), 2);

    first.OfflineController()->SetLastSeen(App::Time() - std::chrono::hours(9));
    // Static and added to, so it starts from zero before the return that is measured.
    ThriftyNights::candles = 0;
    int cured = first.Cured().Value();
    App::GameCycleController->SwitchToCenter(CenterType::Center1);
    ASSERT_TRUE(RunUntil([&] { return IsInGame() && Game::CurrentCenter.Get() == &first; }));
    EXPECT_EQ(ThriftyNights::candles, 2);
    // Whole numbers: 30 * 2 * 120 / 36 is 200, with the 2 coming from the limit, not from the nine
    // hours.
    EXPECT_NEAR(first.Cured().Value() - cured, 30 * 2 * 120 / 36, 1);
}
