#pragma once
#include "core/ecs/world_object_source.h"

// A place in a room for one model at a time. What was asked for last is what stands there: a model that comes too late
// is given back.
class ModelSlot {
public:
    // None when its source has none, or something else was asked for meanwhile.
    Task<Weak<SceneObject>> Fill(Ref<IWorldObjectSource> source, Weak<SceneObject> root);
    void Clear();
    const Weak<SceneObject>& Model() const { return model; }

private:
    Weak<SceneObject> model;
    Ref<IWorldObjectSource> source;  // takes it back
    int changes = 0;                 // counts them
};
