/*
 * Checks that a camera's way from world to viewport and its rays back undo each other, and which
 * of several cameras counts as newest as they are switched or destroyed.
 */
#include "engine/world/world_test.h"

struct CameraTest : WorldTest {
    CameraTest() : WorldTest({1920, 1080}) {}
};

TEST_F(CameraTest, PointsOfTheWindowAndOfTheWorldBelongTogether) {
    Weak<Camera> camera = Look({20, 0, -30}, 30);
    camera->SetEnabled(false);  // it answers all the same
    vec3 up = camera->Owner().World().rotation * vec3(0, 1, 0);
    vec3 middle(20, 0, -30);

    struct {
        vec3 world;
        vec2 viewport;
    } cases[] = {
        {middle, {0.5f, 0.5f}},
        {middle + up * 30.f, {0.5f, 1}},
        {middle + up * 30.1f, {0.5f, 1.00167f}},
        {middle + vec3(-1, 0, -1), {0.5f + std::sqrt(2.f) / 60 * 1080 / 1920, 0.5f}},  // to the right
    };
    for (auto [world, viewport] : cases) {
        vec3 seen = camera->ToViewport(world);
        EXPECT_NEAR(seen.x, viewport.x, 1e-4);
        EXPECT_NEAR(seen.y, viewport.y, 1e-4);
        Ray ray = camera->PixelRay(vec2(seen) * vec2(1920, 1080));
        // The depth in seen.z is the distance along the ray that leads back to the point.
        EXPECT_LT(glm::length(ray.origin + ray.direction * seen.z - world), 0.01f);
    }
    EXPECT_NEAR(camera->ToViewport(middle).z, 500, 0.01);
    EXPECT_NEAR(camera->Owner().World().position.y, 353.55, 0.01);
}

TEST_F(CameraTest, OfSeveralTheNewestThatIsOnIsSeen) {
    Weak<Camera> first = Look(vec3(0), 30), second = Look(vec3(0), 10);
    EXPECT_EQ(Camera::Newest(), second.Get());
    first->SetEnabled(false);
    // Switching a camera off and on does not make it newer than the second.
    first->SetEnabled(true);
    EXPECT_EQ(Camera::Newest(), second.Get());
    Destroy(second->Owner());
    EXPECT_EQ(Camera::Newest(), first.Get());
    first->SetEnabled(false);
    EXPECT_EQ(Camera::Newest(), nullptr);
}
