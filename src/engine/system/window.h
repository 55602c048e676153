#pragma once
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/flow/observable.h"

union SDL_Event;

// The program's one window and its OpenGL 3.3 context. Sizes are pixels of the picture, however much the desktop
// enlarges it. Nothing is smoothed here, and there is no depth: the renderer brings its own framebuffer.
namespace Window {
// The context is current from here on. Throws without a display; one too small is filled. Nobody makes the window
// smaller than `smallest`.
void Open(const std::string& title, ivec2 size, ivec2 smallest = ivec2(1));
void Close();
void Start();  // reports events, close requests and focus in the input phase, until the loop stops

void ComeForward();        // before all others; from any thread
void SetUnsaved(bool on);  // something would be lost: the program tells of a failure if it ends with its display now

ivec2 Size();  // 0 when there is no window
void Resize(ivec2 to);
float Scale();  // pixels per unit of the positions that events tell

Observable<SDL_Event>& OnEvent();
Observable<>& OnDrawn();  // the frame is complete; right after it is shown. Whoever asks gets a frame

bool WantsFrame();  // even if it looks like the last: that may be lost
void Present();
std::vector<uint8_t> Pixels();  // red, green, blue, alpha, from the upper left corner; within `OnDrawn` only
}  // namespace Window
