#pragma once

// The picture of the scene: what the newest camera sees, in the window and below the interface.
namespace World {
void Start();
void RegisterTypes();   // the classes that content may name
void SetCovered(bool);  // by a picture over the whole window: then nothing of it is drawn
bool Prepare();         // true when it looks different from what was drawn
void Draw();            // into the window
}  // namespace World
