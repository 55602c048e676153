#pragma once
#include "engine/base/object.h"

class Canvas;

// The interface of the scene: its canvases, above the world.
namespace Interface {
void Start();          // lays it out in every frame from now on
void Stop();           // nobody needs that any more
void RegisterTypes();  // the classes that content may name
bool Prepare();        // lists what there is to draw; true when that looks different from what was drawn
void Draw();           // into the window
int DrawCalls();       // of the last frame

// A picture that fills the window: until there is none, nobody draws the canvases below it, nor the world.
void SetCover(Weak<Canvas> canvas);
bool IsCovered();
}  // namespace Interface
