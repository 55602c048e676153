/*
 * Plays the game by chance to bring out errors and places with no way back. TapUnseen runs the
 * loop: Act draws one kind of input, sends it through PointerInput and drives the frames itself,
 * so game time passes only as fast as frames are asked for. Every 250 taps, and after the last,
 * FindsHome tries to get back to the main view. What he did is kept as a story, which is printed
 * when an error is logged or when he can't get home.
 */
#include "start/random_tapper.h"

#include <atomic>
#include <set>

#include <fmt/core.h>
#include <fmt/ranges.h>
#include <malloc.h>

#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/input/pointer_input.h"
#include "engine/system/window.h"
#include "screens/game_view.h"
#include "screens/quit_game.h"
#include "ui/input_controller.h"

namespace {

// A fixed step, whatever a frame really takes: Wait(0.5) is 10 frames, and Wait(0) none.
constexpr float moment = 0.05f;  // seconds a frame

void Wait(double seconds) {
    for (double passed = 0; passed < seconds; passed += moment) Loop::Frame(moment);
}

vec2 MiddleOf(const SceneObject& object) {
    Box box = Rect::Of(object)->World();
    return {box.x + box.width / 2, box.y + box.height / 2};
}

// What is picked at the middle may be a child of the object, such as its label, so being within it
// is enough. If something else covers the middle, it can't be tapped.
bool CanBeTapped(const SceneObject& object) {
    Weak<InputController> input = InputController::Instance();
    bool isAllowed = !input || !input->RestrictedMode() || input->IsAllowed(object);
    Weak<SceneObject> hit = Canvas::Pick(MiddleOf(object));
    return isAllowed && hit && hit->IsWithin(object);
}

// He stays in the game.
bool WouldLeave(vec2 pixel) {
    Weak<SceneObject> hit = Canvas::Pick(pixel);
    Weak<QuitGameScreen> question = hit ? hit->Above<QuitGameScreen>() : nullptr;
    // Only the button that quits is barred; the rest of the question can be tapped.
    return question && hit->IsWithin(question->quitGameButton->Owner());
}

// The view being active is not enough: the game status must hold with the tutorial left aside,
// input must be unrestricted, and the view's first button must not be covered.
bool IsHome() {
    Weak<UiManager> screens = UiManager::Instance();
    Weak<GameViewScreen> view = screens ? screens->GetActiveUiElement<GameViewScreen>() : nullptr;
    return view && GameStatusBuilder::Default().IgnoreTutorial().BuildAsResult() &&
           !InputController::Instance()->RestrictedMode() && CanBeTapped(*view->buttons.front());
}

std::string WhatIsOpen() {
    std::string open;
    for (const Weak<UIElement>& one : UiManager::Instance()->Owner().Below<UIElement>(false))
        if (one->IsShowing() && one->UiElementType() != UiElementType::Unknown)
            open += fmt::format("{} ", one->UiElementType());
    return open + (InputController::Instance()->RestrictedMode() ? "in a lesson" : "");
}

std::string TextOf(const SceneObject& button) {
    std::string text;
    for (const Weak<Label>& label : button.Below<Label>(false)) text += " " + label->text;
    return text;
}

}  // namespace

void RandomTapper::Tell(std::string what) {
    constexpr size_t longest = 4000;
    story += what + "; ";
    // Cuts at the end of an entry, so the story begins with a whole one. At 4010 characters the
    // search starts at 10 and everything through the next "; " goes. One is always found, as the
    // story ends with it.
    if (story.size() > longest) story.erase(0, story.find("; ", story.size() - longest) + 2);
}

vec2 RandomTapper::Anywhere() { return vec2(Window::Size()) * vec2(mood.Float(0, 1), mood.Float(0, 1)); }

// Press and release each get a frame of their own. A tap that would quit is dropped without a
// frame.
void RandomTapper::Tap(vec2 pixel) {
    if (WouldLeave(pixel)) return;
    PointerInput::Down(pixel);
    Loop::Frame(moment);
    PointerInput::Up(pixel);
    Loop::Frame(moment);
}

void RandomTapper::Drag(vec2 from, vec2 way) {
    constexpr int steps = 4;
    PointerInput::Down(from);
    for (int i = 1; i <= steps; i++) {
        // Quarters of the way, a frame for each: a drag by 80 passes 20, 40, 60 and 80.
        PointerInput::Move(from + way * float(i) / float(steps));
        Loop::Frame(moment);
    }
    PointerInput::Up(from + way);
    Loop::Frame(moment);
}

// Whatever can be clicked on the interface, each as often as the others.
void RandomTapper::TapSomething() {
    // Gathered anew for each call, since the last tap may have changed what is there.
    std::vector<Weak<SceneObject>> things;
    for (const Ref<SceneObject>& root : SceneObject::Roots())
        for (const Weak<IPointerClick>& one : root->Below<IPointerClick>(false))
            if (SceneObject& thing = dynamic_cast<Behaviour&>(*one).Owner(); Rect::Of(thing)) things.push_back(thing);
    // A thing that can't be tapped costs a try. After 50 he gives up, and nothing is tapped.
    for (int tries = 0; tries < 50 && !things.empty(); tries++) {
        const SceneObject& thing = *things[mood.Int(0, int(things.size()))];
        if (!CanBeTapped(thing)) continue;
        int times = mood.Int(0, 5) == 0 ? 2 : 1;  // some tap everything twice
        Tell(fmt::format("tap {}{}{}", thing.Name(), TextOf(thing), times == 2 ? " twice" : ""));
        // The place is taken once, so a second tap hits the same pixel even if the first moved the
        // thing or closed its screen.
        for (vec2 place = MiddleOf(thing); times > 0; times--) Tap(place);
        return;
    }
}

void RandomTapper::Act() {
    // Of 100 draws, 60 go to things, 20 to bare places, 7 to the back key, 6 to drags, 2 each to
    // the wheel, the window and waiting, and 1 to money.
    int choice = mood.Int(0, 100);
    if (choice < 60) {
        TapSomething();
    } else if (choice < 80) {
        vec2 spot = Anywhere();
        Tell(fmt::format("tap {:.0f} {:.0f}", spot.x, spot.y));
        Tap(spot);
    } else if (choice < 87) {
        Tell("back");
        PointerInput::Key(PointerInput::Escape);
    } else if (choice < 93) {
        // The way leads to another place in the window, so a drag ends inside it.
        vec2 from = Anywhere(), way = Anywhere() - from;
        Tell(fmt::format("drag {:.0f} {:.0f} by {:.0f} {:.0f}", from.x, from.y, way.x, way.y));
        Drag(from, way);
    } else if (choice < 95) {
        Tell("wheel");
        PointerInput::Wheel(Anywhere(), mood.Float(-9, 9));
    } else if (choice < 97) {
        constexpr vec2 shapes[] = {{0.56f, 1}, {0.6f, 1}, {1, 0.62f}, {1, 0.56f}};
        // One side of each shape is 1, so the longer side is kept and the window doesn't shrink
        // from one resize to the next: 1000 may give 1000 x 620.
        float longer = float(std::max(Window::Size().x, Window::Size().y));
        ivec2 size = shapes[mood.Int(0, int(std::size(shapes)))] * longer;
        Tell(fmt::format("window {} x {}", size.x, size.y));
        Window::Resize(size);
    } else if (choice < 99) {
        Tell("wait");
        Wait(mood.Float(0, 5));
    } else if (Game::MoneyController) {
        Tell("become rich");  // or he would soon see nothing new
        Game::MoneyController->AddMoney(5000);
    }
    Wait(mood.Float(0, 0.4f));
}

bool RandomTapper::FindsHome() {
    for (int tries = 0; tries < 100; tries++) {
        if (IsHome()) return true;
        Weak<UiManager> screens = UiManager::Instance();
        // A screen that came by itself is answered first; only if there was none does he press
        // back. Where that doesn't lead home either, a tap on something may.
        if (!screens || !screens->AnswerWhatCameByItself()) PointerInput::Key(PointerInput::Escape);
        Wait(0.5);
        if (!IsHome()) TapSomething();
    }
    return false;
}

void TapUnseen(int taps) {
    constexpr int walk = 250;  // until he goes home
    // Static, because the listener below stays set after this function returns and still counts
    // into it.
    static std::atomic<int> errors;
    // The capture takes the earlier listener out before the new one is set, so its lines are still
    // passed on.
    Log::SetListener([before = Log::SetListener({})](LogLevel level, std::string_view text) {
        errors += level == LogLevel::Error;
        if (before) before(level, text);
    });
    std::set<UiElementType> seen;
    Subscription screens;
    RandomTapper tapper(uint64_t(Chance().Int(0, INT32_MAX)));
    Wait(10);
    fmt::print("taps\terrors\tMB\tscreens\n");
    for (int tap = 1; tap <= taps && !Loop::Quitting(); tap++) {
        // Looked at before each tap: as long as there is no UiManager it waits, and once the
        // subscription is over it is made again.
        if (screens.Over() && UiManager::Instance())
            screens = UiManager::Instance()->OnAfterShow().Subscribe(
                [&](const Ref<UIElement>& screen) { seen.insert(screen->UiElementType()); });
        int before = errors;
        tapper.Act();
        // Only errors during Act bring out the story. Those on the way home just add to the total.
        if (errors > before) fmt::print("an error after: {}\n", tapper.Story());
        if (tap % walk > 0 && tap < taps) continue;
        if (!tapper.FindsHome()) fmt::print("locked by {} after: {}\n", WhatIsOpen(), tapper.Story());
        // A row each 5000 taps and one at the end: with 600 taps he goes home at 250, 500 and 600,
        // and the only row is for 600.
        if (tap % (walk * 20) == 0 || tap == taps)
            fmt::print("{}\t{}\t{}\t{}\n", tap, errors.load(), mallinfo2().uordblks >> 20, seen.size());
        std::fflush(stdout);
    }
    fmt::print("seen: {}\n", fmt::join(seen, ", "));
}
