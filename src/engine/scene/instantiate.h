#pragma once
#include <optional>

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

// Where a copy goes: under a parent with the original's local placement, or at a pose of the world.
struct Place {
    SceneObject* parent = nullptr;
    std::optional<Pose> world;
    bool asleep = false;  // switched off; whoever takes it switches it on
};

// Copies a template or a living object. The copy is awake when the call returns; references inside the tree point
// into the copy, all others stay as they are.
Weak<SceneObject> Instantiate(const SceneObject& original, const Place& place = {});

// The copy alone, outside the scene.
Ref<SceneObject> CopyTree(const SceneObject& original);
