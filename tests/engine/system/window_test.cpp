/*
 * Queues window events by hand and checks in which order the loop reports them. The event that
 * ends the rest must be queued before the frame runs, because a minimised game waits inside that
 * frame.
 */
#include "engine/system/window.h"

#include <SDL.h>

#include "stage/engine_test.h"
#include "stage/test_window.h"

using testing::ElementsAre;

namespace {
void Happen(SDL_EventType type, SDL_WindowEventID what = SDL_WINDOWEVENT_NONE) {
    SDL_Event event{};
    event.type = type;
    event.window.event = what;
    SDL_PushEvent(&event);
}
}  // namespace

using WindowTest = EngineTest;

TEST_F(WindowTest, MinimisedGameRestsUntilItIsBackOrShallClose) {
    OpenTestWindow({64, 48});
    Window::Start();
    std::vector<std::string> story;
    Subscriptions subscriptions;
    subscriptions += Loop::OnFocus().Subscribe([&](bool focused) {
        story.push_back(focused ? "back" : "away");
        // Makes the rest last at least 30 ms, so that the real clock can be seen to go on in a
        // frame of 0 s.
        if (!focused) SDL_Delay(30);
    });
    subscriptions += Loop::OnCloseRequest().Subscribe([&] { story.push_back("close"); });

    Happen(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
    Happen(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED);
    double before = Loop::RealTime();
    RunFrames(1, 0);
    EXPECT_THAT(story, ElementsAre("away", "back"));
    EXPECT_GT(Loop::RealTime() - before, .02);

    story.clear();
    Happen(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
    // Closing ends the rest too, and focus is reported back before the request to close.
    Happen(SDL_QUIT);
    RunFrames(1, 0);
    EXPECT_THAT(story, ElementsAre("away", "back", "close"));
}
