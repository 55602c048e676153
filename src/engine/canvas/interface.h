#pragma once

// The interface of the scene: lays out and draws its canvases in every frame, above the world.
namespace Interface {
void Start();          // from now on
void RegisterTypes();  // the classes that content may name
void Prepare();        // lists what there is to draw
void Draw();           // now
int DrawCalls();       // of the last frame
}  // namespace Interface
