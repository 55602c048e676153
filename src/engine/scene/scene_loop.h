#pragma once
#include <vector>

#include "engine/scene/scene_object.h"

// Calls the behaviours of the scene, oldest first; the frame loop turns it.
class SceneLoop {
public:
    static void Start();  // an empty scene
    static void Stop();   // destroys everything in it
    static void RunStarts();
    static void RunUpdates(float seconds);
    static void RunLateUpdates(float seconds);

private:
    friend class Behaviour;
    friend class SceneObject;
    static void AwaitStart(Behaviour& behaviour);
    static void CallAll(std::vector<Ref<Behaviour>>& calls, const char* name, void (Behaviour::*method)(float),
                        bool Behaviour::*wanted, float seconds);
};
