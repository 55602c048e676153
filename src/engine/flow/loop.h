#pragma once
#include <functional>
#include <source_location>

#include "engine/base/enum.h"
#include "engine/flow/observable.h"

// What happens in a frame, in this order. Game code listens to Update, Late and End; the engine's own parts hang on
// the others.
//   Input   window, keys, pointer, clicks          Late    late streams, then OnLateUpdate
//   Update  OnStart, streams, timers, OnUpdate     End     end-of-frame streams
//   Motion  tweens, animators, agents, particles   Layout, Draw
ENUM(Phase, Input, Update, Motion, Late, End, Layout, Draw);

// The frame loop and its clocks. One thread; every call into game code is guarded.
namespace Loop {
void Start();  // fresh clocks, nobody subscribed; the test stage does it for each test
void Stop();   // cancels every wait, ends every stream and timer; called in a frame, at its end
void Run();    // frames until `Quit`
void Quit();   // after the present frame
bool Quitting();
void Frame(double seconds);  // one turn; tests call it

Observable<float>& On(Phase phase);  // the length of the frame
double FrameTime();                  // sum of frame lengths, in seconds
double RealTime();                   // since the start, sleep and pauses included; moves between frames only
int64_t FrameCount();

Observable<bool>& OnFocus();  // lost when minimised or asleep, not when merely covered
bool Focused();
Observable<>& OnCloseRequest();
Observable<>& OnEnd();  // the loop stops: waits end here
bool Ended();           // what begins from now on would never be finished

// The platform's side: the window and the sleep watch report here.
double Uptime();                          // of the machine, in seconds, its sleep included
void Turn(double seconds, double slept);  // a frame after so long; sleep is seen as a loss of focus
void PassRealTime(double seconds);        // time that no frame shall see
void SetFocus(bool focused);
void RequestClose();
}  // namespace Loop

// Timers run on frame time, in the update phase, earliest first; one made in a frame fires in a later one.
// They do not ask whether an object is active: keep them in its `untilDisabled` where they should.
Subscription After(double seconds, std::function<void()> call,
                   std::source_location place = std::source_location::current());
Subscription AfterFrames(int frames, std::function<void()> call,
                         std::source_location place = std::source_location::current());
// A long frame gives one tick; missed ones are dropped.
Subscription Every(double seconds, std::function<void()> call,
                   std::source_location place = std::source_location::current());
Subscription EveryFrames(int frames, std::function<void()> call,
                         std::source_location place = std::source_location::current());

// From any thread: the call runs in the next update phase.
void Post(std::function<void()> call);
