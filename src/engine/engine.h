#pragma once

// The engine as a whole: its parts in their order.
namespace Engine {
void RegisterTypes();  // every class that content may name; once
void Start();  // with a window open and a fresh loop: from now on each frame reads the input and shows a picture
}  // namespace Engine
