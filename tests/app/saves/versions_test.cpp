/*
 * Checks how the game's version becomes a number and decides which saves can be read, and how
 * balance values are found by name and by center. Both tests write small JSON assets with `Author`
 * and put what is made from them into the statics of `App`, where the code under test looks.
 */
#include "app/saves/versions.h"

#include "app/app.h"
#include "app/app_test.h"
#include "app/saves/config_values.h"
#include "world/center_type.h"

using VersionsTest = AppTest;

TEST_F(VersionsTest, OlderSavesAreReadAndNewerOnesAreNot) {
    Author("ProjectVersion", R"({ "is": "ProjectVersion", "major": 2, "minor": 17, "build": 1 })");
    EXPECT_EQ(App::Version(), 0);
    App::VersionsController = Make<VersionsController>();
    // 2 * 10000 + 17 * 100 + 1 = 21701. A save may have this number or a lower one.
    EXPECT_EQ(App::Version(), 21701);
    EXPECT_EQ(App::VersionsController->VersionComponent()->ToString(), "2-17-1");
    EXPECT_EQ(Saved(*App::VersionsController->VersionComponent()), "02 11 01");
    for (auto [save, readable] : {std::pair(21700, true), {21701, true}, {21702, false}})
        EXPECT_EQ(App::VersionsController->IsCompatibleSaveVersion(save), readable) << save;
    App::VersionsController = nullptr;

    Author("ProjectVersion", R"({ "is": "ProjectVersion", "major": 2, "minor": 100 })");
    // The minor part has two digits in that number: 2.100 would give 30000, the same as 3.0, so it
    // is refused.
    EXPECT_THROW(VersionsController(), std::exception);
}

TEST_F(VersionsTest, BalanceValuesAreFoundByCenter) {
    Author("Preset", R"({ "is": "RemoteValuesPreset", "vipHoursCap": 24,
        "centers": { "Event2": { "curedTarget": 1, "totalFactor": 2, "analystCuredTerm": 3, "cfoCuredTerm": 4,
            "noAdsCuredTerm": 5, "oneAdCuredTerm": 6, "adsCapTerm": 7, "x3IncomeCost": 8, "k1": 9, "m1": 10,
            "k2": 11, "m2": 12.0 } } })");
    App::Config = Content::Only<RemoteValuesPreset>();
    // Names in snake case lead to the fields of the preset, with "e2" for `Event2`. An unknown
    // name gives 0.
    EXPECT_EQ(App::Config->IntValue("vip_hours_cap"), 24);
    EXPECT_EQ(App::Config->IntValue("e2_cured_target"), 1);
    EXPECT_EQ(App::Config->IntValue("event_1_start"), 0);

    using namespace RemoteHelper;
    CenterType event = CenterType::Event2;
    // Each field holds a different number, so two that were mixed up would show. The casts are
    // there because braces allow no narrowing from int to float.
    EXPECT_THAT((std::vector<float>{float(CuredTarget(event)), TotalFactor(event), AnalystTerm(event), CfoTerm(event),
                                    NoAdsTerm(event), OneAdTerm(event), AdsCapTerm(event), float(X3IncomeCost(event)),
                                    K1(event), float(M1(event)), K2(event), float(M2(event))}),
                testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
    EXPECT_EQ(CenterSuffix(CenterType::Center6), "c6");
    EXPECT_THROW(CenterSuffix(CenterType(49)), std::exception);
}
