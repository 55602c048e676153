#pragma once
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "engine/world/renderer.h"
#include "stage/engine_test.h"

// A world seen by the game's camera, in a window that nobody sees.
class WorldTest : public EngineTest {
protected:
    explicit WorldTest(ivec2 window = {400, 300});

    Weak<Camera> Look(vec3 at, float size);  // a camera that has this point of the ground in its middle
    Weak<Renderer> Put(std::vector<Shape> shapes, vec3 at = vec3(0));
    Ref<Material> NewMaterial(Color tint = White, float brightness = 0);
};
