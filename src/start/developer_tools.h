#pragma once
#include "engine/scene/scene_object.h"

class Label;

// Writes the frames of a second into the label beside it, now and then.
class DraftFpsCounter : public Behaviour {
public:
    int framesBuffer = 80;  // it counts over so many
    FIELDS(framesBuffer);
    void ResetCounters() { elapsedTime = 0, elapsedFrames = 0; }

private:
    void OnEnable() override { ResetCounters(); }
    void OnUpdate(float seconds) override;
    float elapsedTime = 0;
    int elapsedFrames = 0;
};

// Makes a scene without the game a program of its own, to be framed and shot. Its camera is authored beside it.
class ScreenshotRig : public Behaviour {
    void OnAwake() override;
};

// Tells the log how fine the model on its object is.
class MeshInfoTool : public Behaviour {
public:
    void DisplayInfo();
    CALLS(DisplayInfo);
};
