/*
 * Gives tests a window, a camera aimed at a point, and objects and materials to look at.
 */
#include "engine/world/world_test.h"

#include "stage/picture.h"

WorldTest::WorldTest(ivec2 window) { OpenWindow(window); }

Weak<Camera> WorldTest::Look(vec3 at, float size) {
    Weak<SceneObject> object = SceneObject::New("Camera");
    quat rotation = Turn({45, 135, 0});
    // Stepping back 500 along the camera's own z axis keeps the point on that axis, whatever the
    // rotation.
    object->SetLocal({at - rotation * vec3(0, 0, 500), rotation});
    Weak<Camera> camera = object->Add<Camera>();
    camera->size = size;
    return camera;
}

Weak<Renderer> WorldTest::Put(std::vector<Shape> shapes, vec3 at) {
    Ref<SceneObject> object = SceneObject::Build("Thing");
    object->SetPosition(at);
    object->Add<Shapes>()->shapes = std::move(shapes);
    Weak<Renderer> renderer = object->Add<Renderer>();
    // Enters the world last, with its place, shapes and renderer already set.
    SceneObject::Enter(object, nullptr);
    return renderer;
}

Ref<Material> WorldTest::NewMaterial(Color tint, float brightness) {
    Ref<Material> made = Make<Material>();
    made->tintColor = tint;
    made->brightness = brightness;
    return made;
}
