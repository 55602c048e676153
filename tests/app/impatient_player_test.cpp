#include <cstdlib>

#include <SDL.h>

#include "app/cycle/game_cycle.h"
#include "app/game_test.h"
#include "economy/money.h"
#include "engine/base/random.h"
#include "engine/system/window.h"
#include "world/center_type.h"

// Touches whatever there is, turns the window, looks away, moves and leaves, all in quick order. No error may be logged
// on the way, and the game must go on. To meet more of his kind:
//   WARDKEEPER_PLAYERS=50 build/test/wardkeeper_tests --gtest_filter=*Impatient*
class ImpatientPlayerTest : public GameTest, public testing::WithParamInterface<int> {
protected:
    ~ImpatientPlayerTest() override { Resize(window); }

    void DoAnything() {
        const vec2 size(Window::Size()), spot = size * vec2(mood.Float(0, 1), mood.Float(0, 1));
        const std::vector<std::string> texts = Texts();
        const std::string text = texts.empty() ? "" : texts[mood.Int(0, int(texts.size()))];
        const std::tuple<int, std::string, std::function<void()>> ideas[] = {
            {40, "tap " + text, [&] { Tap(std::string_view(text)); }},
            {20, fmt::format("tap {:.0f} {:.0f}", spot.x, spot.y), [&] { Tap(spot); }},
            {10, "back", [&] { Back(); }},
            {10, "wait", [&] { RunSeconds(mood.Float(0, 2), 0.1); }},
            {5, "drag",
             [&] {
                 Drag(spot, {mood.Float(-90, 90), mood.Float(-90, 90)});
             }},
            {5, "zoom", [&] { Wheel(spot, mood.Float(-9, 9)); }},
            {4, "turn the window",
             [&] {
                 Resize({size.y, size.x});
             }},
            {3, "look away", [&] { LookAway(mood.Float(0, 400)); }},
            {2, "become rich", [&] { Game::MoneyController->AddMoney(5000); }},
            {1, "move", [&] { App::GameCycleController->SwitchToCenter(CenterType(mood.Int(40, 46))); }},
        };
        int choice = mood.Int(0, 100);
        for (const auto& [weight, title, act] : ideas) {
            choice -= weight;
            if (choice >= 0) continue;
            story += title + "; ";
            try {
                act();
            } catch (const Error&) {  // it lies behind something, or there is no game just now
            }
            return;
        }
    }
    static void Resize(ivec2 to) { SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), to.x, to.y); }
    static void LookAway(double seconds) {
        Loop::SetFocus(false);
        Loop::PassRealTime(seconds);
        Loop::SetFocus(true);
    }

    const ivec2 window = Window::Size();
    Random mood{uint64_t(GetParam())};
    std::string story;
};

static int Players() {
    const char* players = std::getenv("WARDKEEPER_PLAYERS");
    return players ? std::atoi(players) : 1;
}
INSTANTIATE_TEST_SUITE_P(, ImpatientPlayerTest, testing::Range(0, Players()));

TEST_P(ImpatientPlayerTest, BreaksNothing) {
    Start();
    for (int i = 0; i < 100 && !HasFailure(); i++) {
        DoAnything();
        if (Loop::Quitting()) Start();
        for (const std::string& error : TakeErrors()) ADD_FAILURE() << error << "\nafter " << story;
    }
    EXPECT_TRUE(EntersGame() || Loop::Quitting()) << story;
}
