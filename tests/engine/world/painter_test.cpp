/*
 * Draws small scenes into a test window and reads single pixels back, so that light, shade, fog,
 * glass and motion are checked by their colours. Draw prepares and draws a number of frames, and
 * At turns a world point into the colour seen there. The painter keeps what stands still in tiles
 * between frames; the count of tiles drawn shows how much of that was reused. That kept picture
 * has to stay right when a thing, the light or the camera changes.
 */
#include "engine/world/painter.h"

#include "engine/world/world_test.h"
#include "stage/test_window.h"

// What a picture of the world shows, by the colours of its pixels.
struct PainterTest : WorldTest {
    Ref<Material> world = NewMaterial();
    Weak<Camera> camera = Look(vec3(0), 15);  // 10 pixels a unit
    // Optional so that a test can replace it once the window's context is gone.
    std::optional<Painter> painter{std::in_place};

    Weak<Renderer> PutIn(const Ref<Material>& material, Shape shape, vec3 at = vec3(0)) {
        Weak<Renderer> renderer = Put({shape}, at);
        renderer->material = material;
        return renderer;
    }
    void Draw(int frames = 4) {
        for (int i = 0; i < frames; i++) painter->Prepare(*camera, Window::Size()), painter->Draw();
    }
    // The colour at a point of the world, as content writes it.
    std::string At(vec3 point) {
        vec2 seen = vec2(camera->ToViewport(point));
        std::vector<uint8_t> pixels = Window::Pixels();
        ivec2 pixel = seen * vec2(Window::Size());
        // Viewport points count upwards but rows of pixels run from the top, so y is turned over.
        // Each pixel takes four bytes.
        const uint8_t* color = &pixels[size_t((Window::Size().y - 1 - pixel.y) * Window::Size().x + pixel.x) * 4];
        return fmt::format("#{:02X}{:02X}{:02X}", color[0], color[1], color[2]);
    }
    Shape ground{.size = {60, 1, 60}, .at = {0, -0.5f, 0}, .color = "#DDE4E7"};
    Shape tower{.size = {2, 6, 2}, .at = {0, 3, 0}, .color = "#E8762C"};
    // Comes to (-1.2, 0, -2.4): outside the tower, which reaches 1 to each side, but within its
    // shadow.
    const vec3 behindTower = vec3(-0.4f, 0, -0.8f) * 3.f;  // away from the sun
};

TEST_F(PainterTest, ASunnyFloorShowsItsColorAndShadeIsViolet) {
    PutIn(world, ground);
    PutIn(world, tower);
    Draw();
    EXPECT_EQ(At({8, 0, 0}), "#DDE4E7");
    EXPECT_EQ(At({0, 6, 0}), "#E8762C");
    // Shade multiplies the floor's color. For red, 0xDD * 0xB7 / 255 = 221 * 183 / 255 = 159 =
    // 0x9F.
    EXPECT_EQ(At(behindTower), "#9F9EB8");  // × #B7B1CB

    world->tintColor = {0.5f, 0.5f, 1, 1};
    Draw(1);
    EXPECT_EQ(At({8, 0, 0}), "#6F72E7");
    world->tintColor = White;
    // With this brightness the light no longer counts: the shaded spot shows the floor's own
    // color.
    world->brightness = -1;
    Draw(1);
    EXPECT_EQ(At(behindTower), "#DDE4E7");
    // Fog is full at the start height and gone 50 above it. The floor at 0 is 28.5 up, which
    // leaves (50 - 28.5) / 50 = 0.43 of it.
    world->fogYStartPos = -28.5f, world->fogHeight = 50;
    Draw(1);
    EXPECT_EQ(At({8, 0, 0}), "#CEDFCF");  // 0.43 of #B9D8B0
    world->fogYStartPos = 0;
    Draw(1);
    EXPECT_EQ(At({8, 0, 0}), "#B9D8B0");
}

TEST_F(PainterTest, WhatStandsIsDrawnOnceWhilePeopleWalkOverIt) {
    PutIn(world, ground);
    Weak<Renderer> walker = PutIn(world, tower);
    // These ten frames let the painter find out that the tower moves. From then on its steps may
    // not cause a single still tile to be drawn.
    for (int step = 1; step <= 10; step++) {
        walker->Owner().SetPosition({float(step) * 0.5f, 0, 0});
        Draw(1);
    }
    long pictures = painter->StillTilesDrawn();
    for (int step = 11; step <= 20; step++) {
        walker->Owner().SetPosition({float(step) * 0.5f, 0, 0});
        Draw(1);
    }
    EXPECT_EQ(painter->StillTilesDrawn(), pictures);
    EXPECT_EQ(At({10, 6, 0}), "#E8762C");
    EXPECT_EQ(At(vec3(10, 0, 0) + behindTower), "#9F9EB8");  // its shadow goes with it
    EXPECT_EQ(At({2, 6, 0}), "#DDE4E7");                     // and nothing stays behind

    Destroy(walker->Owner());
    Draw(1);
    EXPECT_EQ(At({10, 6, 0}), "#DDE4E7");
}

// Whatever is drawn anew meanwhile: the ground never shows an edge between the light of before and that of now.
TEST_F(PainterTest, TheHourColorsTheWholeGroundAtOnce) {
    PutIn(world, ground);
    Weak<Renderer> walker = PutIn(world, tower);
    Draw();
    const long whole = painter->StillTilesDrawn();
    const vec3 start = camera->Owner().Local().position;
    const std::vector<vec3> spots{{8, 0, 0}, {-9, 0, 9}, {9, 0, -9}, {0, 0, 9}, {-7, 0, 3}, {-11, 0, -3}};
    for (int step = 1; step <= 60; step++) {
        const long before = painter->StillTilesDrawn();
        // The tint falls by 0.003 a frame to 0.88 at step 40 and then rests, so that the last
        // frames can settle on the color checked at the end.
        world->tintColor = Color(vec3(1 - float(std::min(step, 40)) * 0.003f), 1);
        walker->Owner().SetPosition({0, 0, float(step % 2)});
        // A new thing here and a jump of the camera at step 25 force fresh tiles while the light
        // is changing, when old and new light could meet on the ground.
        if (step == 12) PutIn(world, {.size = {1, 1, 1}, .color = "#E8762C"}, {-7, 0, 5});
        if (step == 25) camera->Owner().SetPosition(start + vec3(1, 0, 2));
        Draw(1);
        for (vec3 spot : spots) EXPECT_EQ(At(spot), At(spots[0])) << "in frame " << step;
        // Drawing all tiles in each frame would also keep the color even; this limit rules that
        // out.
        if (step > 2) EXPECT_LT(painter->StillTilesDrawn() - before, whole / 3) << "in frame " << step;
    }
    EXPECT_EQ(At(spots[0]), "#C2C9CB");
}

// The same picture as somebody sees who looks for the first time.
TEST_F(PainterTest, ThePictureSlidesAlongWithTheCamera) {
    PutIn(world, ground);
    for (int i = 0; i < 9; i++) PutIn(world, tower, {i % 3 * 8 - 8, 0, i / 3 * 8 - 8});
    Draw();
    long whole = painter->StillTilesDrawn();
    const vec3 start = camera->Owner().Local().position;
    for (vec3 by : {vec3(0.7f, 0, 0), vec3(3, 0, 0.4f), vec3(-4, 0, 2), vec3(-4, 0, -5)}) {
        long before = painter->StillTilesDrawn();
        // Each shift is measured from the start and not from the last place.
        camera->Owner().SetPosition(start + by);
        Draw(1);
        EXPECT_LT(painter->StillTilesDrawn() - before, whole);
        Draw(9);  // what came in hurriedly is drawn well once the camera rests
        std::vector<uint8_t> slid = Window::Pixels();
        // A new painter has nothing kept from before, so its picture is the measure for the one
        // that slid.
        Painter fresh;
        fresh.Prepare(*camera, Window::Size()), fresh.Draw();
        std::vector<uint8_t> seen = Window::Pixels();
        long different = 0;
        // Counts color channels, not pixels, and lets small differences of up to 8 pass.
        for (size_t i = 0; i < seen.size(); i++) different += std::abs(seen[i] - slid[i]) > 8;
        EXPECT_LT(different, 100) << by.x << ", " << by.z;
    }
}

TEST_F(PainterTest, GlassStandsBeforeWhoPassesBehindIt) {
    PutIn(world, ground);
    Ref<Material> glass = NewMaterial({1, 1, 1, 0.6f}, -1), bright = NewMaterial(White, -1);
    PutIn(glass, {.size = {0.1f, 8, 8}, .at = {-3, 4, 0}, .color = "#FFFFFF"});
    Weak<Renderer> walker = PutIn(bright, tower);
    Draw();
    std::string clear = At({-3, 6, 3.5f});
    for (int step = 0; step < 5; step++) {
        // Steps of 0.01 make the tower a moving thing without carrying it away from the point
        // checked below.
        walker->Owner().SetPosition({0, 0, float(step) * 0.01f});
        Draw(1);
    }
    // For red, 0.4 * 232 + 0.6 * 255 = 246 = 0xF6. Drawn over the glass, the tower would show its
    // full color instead.
    EXPECT_EQ(At({-1, 3, 0}), "#F6C8AB") << "0.4 of the tower, 0.6 of the glass";
    EXPECT_EQ(At({-3, 6, 3.5f}), clear);
}

TEST_F(PainterTest, SurvivesALostContextAndANewSize) {
    PutIn(world, ground);
    Draw();
    OpenTestWindow({300, 600});
    EXPECT_FALSE(painter->ContextLives());
    // The old painter belongs to the lost context, so a new one must be there before the next
    // frame is drawn.
    painter.emplace();
    Draw();
    EXPECT_EQ(At({8, 0, 0}), "#DDE4E7");
}
