/*
 * Draws the populated hospital from several places and in several window sizes, and keeps each
 * picture under its title. One small picture is drawn in any case, so the test also runs the
 * painter when nobody wants pictures.
 */
#include "engine/content/content.h"
#include "engine/world/painter.h"
#include "engine/world/world_test.h"
#include "stage/picture.h"
#include "stage/test_content.h"
#include "stage/test_window.h"
#include "start/all_types.h"

// The first hospital with all its people. To look at it, by day and night and near and far:
// WARDKEEPER_PICTURES=folder ./wardkeeper_tests --gtest_filter=WorldGallery*
class WorldGalleryTest : public WorldTest {
protected:
    TestContent content;

    WorldGalleryTest() {
        RegisterAllTypes();
        Instantiate(Content::Get<Template>("HospitalStage")->Root());
    }

    void Show(const std::string& title, ivec2 window, vec3 at, float size) {
        OpenTestWindow(window);
        Weak<Camera> camera = Look(at, size);
        Painter painter;
        // The pixels are read once, after the third frame.
        for (int frame = 0; frame < 3; frame++) painter.Prepare(*camera, window), painter.Draw();
        Picture{window, Window::Pixels()}.Keep(title);
        Destroy(camera->Owner());
    }
};

TEST_F(WorldGalleryTest, ShowsTheFirstHospital) {
    const vec3 hospital(55, 0, -53);
    Show("Hospital", {270, 480}, hospital, 104);
    if (!Picture::AreWanted()) return;
    Show("Play", {1080, 1920}, {38, 0, -41}, 43);
    Show("Hospital", {540, 960}, hospital, 104);
    Show("Hospital", {1080, 1920}, hospital, 104);
    Show("Hospital", {1920, 1080}, {50, 0, -50}, 70);
    Ref<Material> world = Content::Get<Material>("World");
    // The tint and saturation stay on this material, so the pictures by day have to be drawn
    // before.
    ReadColor("#6680B6", world->tintColor);
    world->saturation = 0.9f;
    Show("Night", {1080, 1920}, hospital, 104);
}
