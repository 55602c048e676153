#pragma once

// The picture of the scene: what the newest camera sees, in the window and below the interface.
namespace World {
void Start();          // from now on it is drawn in every frame
void RegisterTypes();  // the classes that content may name
void Draw();           // now
}  // namespace World
