#pragma once

// The engine as a whole: its parts in their order.
namespace Engine {
void RegisterTypes();  // every class that content may name; once
// With a window open and a fresh loop: from now on each frame reads the input and, if somebody sees it, shows a
// picture.
void Start(bool isSeen = true);
bool IsSeen();      // else nobody misses what is only there to be looked at or heard
void LeaveAlone();  // unseen, nobody touches anything either: nothing needs its place in the picture
bool IsAlone();
void DrawOnRequest(bool on = true);  // only frames that somebody asks the window for: long ways take a tenth
}  // namespace Engine
