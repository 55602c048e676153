#pragma once

// The interface of the scene: its canvases, above the world.
namespace Interface {
void Start();          // lays it out in every frame from now on
void Stop();           // nobody needs that any more
void RegisterTypes();  // the classes that content may name
bool Prepare();        // lists what there is to draw; true when that looks different from what was drawn
void Draw();           // into the window
int DrawCalls();       // of the last frame
}  // namespace Interface
