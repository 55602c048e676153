/*
 * Checks how the time of day and the fog change the materials of a center, on a scene of a single
 * object with one land and one mist material. A test sets the clock, activates the controller and
 * reads the materials, which the fixture holds itself. It can therefore still look at them once
 * the controller is destroyed, when they must be as they were at first.
 */
#include "world/day_night.h"

#include "app/game.h"
#include "core/core_test.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/name_hash.h"
#include "stage/stage.h"
#include "world/center_time.h"

struct DayNightTest : Stage {
    DayNightTest() : Stage({64, 64}) {
        Shell::GetDimension = [this](DimensionName) { return general; };
        Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return Game::MessageBroker; };
        clock = GetOrCreateController<CenterTimeController>(*general->CreateEntity(NameHash("Center1Blueprint")));

        // The controller gets its presets and materials before it enters the scene, so it never
        // starts without them. The land serves both as start and as shadow material.
        Ref<SceneObject> built = SceneObject::Build("Center");
        Ref<DayNightMaterialsController> made = Make<DayNightMaterialsController>();
        made->config = config;
        made->fogConfig = Make<FogPresetConfig>();
        made->startMaterials = made->shadowMaterials = {land};
        made->mistMaterials = {mist};
        built->Attach(made, FindClass(typeid(DayNightMaterialsController)));
        SceneObject::Enter(built, nullptr);
        // A weak reference, since the scene keeps the controller and a test destroys it there.
        controller = made;
    }
    ~DayNightTest() override { Shell::GetDimension = {}; }

    // Activating applies the light at once, so the color can be read without running a frame.
    Color TintAt(TimeSpan timeOfDay) {
        clock->SetTime(timeOfDay);
        controller->Activate(*clock);
        return land->tintColor;
    }
    // What a material looks like when neither light nor fog has touched it.
    void ExpectNeutral(const Material& material) {
        EXPECT_EQ(material.tintColor, White);
        EXPECT_EQ(material.saturation, 1);
        EXPECT_EQ(material.brightness, 0);
        EXPECT_EQ(material.fogYStartPos, -90);
        EXPECT_EQ(material.fogHeight, -20);
    }

    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    Ref<Dimension> general = Make<Dimension>(DimensionName::General);
    Ref<CenterTimeController> clock;
    Ref<DayNightPresetsConfig> config = Make<DayNightPresetsConfig>();
    Ref<Material> land = Make<Material>(), mist = Make<Material>();
    Weak<DayNightMaterialsController> controller;
};

TEST_F(DayNightTest, LightBlendsFromPresetToPresetAlsoOverMidnight) {
    using std::chrono::hours;
    // Each preset has a time, a color and a saturation. Twelve lies halfway from 6 to 18. From 22
    // to 6 are eight hours, of which four have passed at 2:00, so blue and red mix evenly, and the
    // saturation is halfway from 0 to 1.
    config->presets = {{{6, 0}, red, 1}, {{18, 0}, green, 1}, {{22, 0}, blue, 0}};
    EXPECT_EQ(TintAt(hours(6)), red);
    EXPECT_EQ(TintAt(hours(12)), glm::mix(red, green, 0.5f));
    EXPECT_EQ(TintAt(hours(22)), blue);
    EXPECT_EQ(TintAt(hours(2)), glm::mix(blue, red, 0.5f));
    EXPECT_EQ(land->saturation, 0.5f);

    config->presets = {{{6, 0}, red, 1}};  // no way from one to the next: its colour throughout
    for (int hour : {0, 6, 13}) EXPECT_EQ(TintAt(hours(hour)), red) << hour;
}

TEST_F(DayNightTest, WhoeverComesOnAFoggyMorningFindsTheFogThere) {
    // The controller hasn't been activated yet, unlike in the next test, so the fog stands at its
    // full height within moments instead of rising over seconds.
    controller->EnableFog();
    RunSeconds(0.2);
    EXPECT_EQ(land->fogYStartPos, -28.5f);
}

TEST_F(DayNightTest, FogRisesFallsAndLeavesNothingBehind) {
    config->presets = {{{6, 0}, red, 1}};
    Ref<Material> coat = controller->OutdoorsMaterial(Make<Material>());
    TintAt({});
    // White and red at 0.6 give 1, 0.4, 0.4, where the land itself would be plain red.
    EXPECT_EQ(coat->tintColor, glm::mix(White, red, 0.6f))
        << "outdoors one wears the light of the hour, but stays bright";

    controller->EnableFog();
    RunSeconds(2.5);
    float halfway = land->fogYStartPos;
    EXPECT_NEAR(halfway, -63.5f, 2);
    // Turned round in mid-rise, the fog must go on from its present height. A jump to full height
    // would be about 35 away, far more than the 5 allowed.
    controller->DisableFog();  // from where it stands
    RunSeconds(0.2);
    EXPECT_NEAR(land->fogYStartPos, halfway, 5);
    controller->EnableFog();
    RunSeconds(6);
    EXPECT_EQ(land->fogYStartPos, -28.5f);
    EXPECT_EQ(coat->fogHeight, 50);
    EXPECT_EQ(land->brightness, -0.884f);
    EXPECT_EQ(mist->tintColor.a, 1);
    controller->DisableFog();
    RunSeconds(6);
    EXPECT_EQ(mist->tintColor.a, 0);

    // Materials outlast the scene, so the controller has to put them back when it goes, including
    // the coat it took on later.
    Destroy(controller->Owner());
    ExpectNeutral(*land);
    ExpectNeutral(*mist);
    ExpectNeutral(*coat);
}
