#include <cstdlib>

#include "app/game.h"
#include "core/core_test.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "engine/content/content.h"
#include "engine/world/camera.h"
#include "modules/module_scene.h"
#include "stage/stage.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"
#include "world/center_time.h"
#include "world/day_night.h"

// The scenes of all centers, by day and by night. To look at them:
//   WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=*Centers*
struct CentersTest : Stage, testing::WithParamInterface<ivec2> {
    CentersTest() : Stage(GetParam()) {
        Shell::GetDimension = [this](DimensionName) { return general; };
        Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return Game::MessageBroker; };
    }
    ~CentersTest() override { Shell::GetDimension = {}; }
    Ref<Dimension> general = Make<Dimension>(DimensionName::General);

    void Keep(const std::string& center, const CenterBehaviour& scene) {
        const char* folder = std::getenv("WARDKEEPER_PICTURES");
        const char* only = std::getenv("ONLY");
        if (!folder) return;
        auto clock = GetOrCreateController<CenterTimeController>(*general->CreateEntity(NameHash("Center1Blueprint")));
        for (int size : {43, 104})
            for (int hour : {12, 19, 23}) {
                std::string name = fmt::format("{}-{}-{}-{}", center, GetParam().x, size, hour);
                if (only && name.find(only) == std::string::npos) continue;
                clock->SetTime(std::chrono::hours(hour));
                scene.Owner().Get<DayNightMaterialsController>()->Activate(*clock);
                Camera::Newest()->size = float(size);
                RunFrames(3);
                Look().Save(fmt::format("{}/{}.png", folder, name));
            }
    }
};
INSTANTIATE_TEST_SUITE_P(, CentersTest, testing::Values(ivec2(720, 1280), ivec2(1920, 1080)),
                         [](const auto& info) { return info.param.x > 1000 ? "Wide" : "Upright"; });

TEST_P(CentersTest, Stand) {
    for (const EnumMember& member : MembersOf(CenterType{})) {
        std::string name(member.name);
        if (!Content::Has(name)) continue;
        Weak<SceneObject> center = Instantiate(Content::Get<Template>(name)->Root());
        const CenterBehaviour& scene = *center->Get<CenterBehaviour>();
        for (const Weak<SceneObject>& room : scene.modules)
            room->Get<ConstructionBehaviour>()->ChangeState(ModuleState::Built);
        CameraController::SetBounds(*scene.cameraLeftBottomBound, *scene.cameraRightTopBound);
        Keep(name, scene);
        Destroy(*center);
    }
}
