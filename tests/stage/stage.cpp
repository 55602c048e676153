/*
 * Runs the engine in a test window and lets a test use it as a person would, by texts and names on
 * the screen. A touch goes through `Where`, which finds the object, checks that the pointer would
 * reach it and gives a pixel; the pointer event is then sent and a frame run, so that the game
 * reacts before the call returns. `finger` keeps the place between press, drag and release.
 * Searching covers active objects that are visible, and a failure throws an error that says what
 * is in the way or on the screen.
 */
#include "stage/stage.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/engine.h"
#include "engine/input/pointer_event.h"
#include "engine/input/pointer_input.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "stage/test_window.h"
#include "start/all_types.h"

namespace {

// What a person reads: without tags.
std::string Plain(std::string_view text) {
    // "<b>Tips</b>" gives "Tips". A "<" that is never closed swallows the rest; a lone ">" stays.
    std::string plain;
    bool inTag = false;
    for (char letter : text) {
        if (letter == '<') inTag = true;
        if (!inTag) plain += letter;
        if (letter == '>') inTag = false;
    }
    return plain;
}

template <class Visit>
void EachActive(const SceneObject& object, Visit& visit) {
    // An inactive object hides all below it, so the walk stops here. Parents are visited before
    // their children.
    if (!object.ActiveInHierarchy()) return;
    visit(const_cast<SceneObject&>(object));
    for (const Ref<SceneObject>& child : object.Children()) EachActive(*child, visit);
}

template <class Visit>
void EachActive(Visit visit) {
    for (const Ref<SceneObject>& root : SceneObject::Roots()) EachActive(*root, visit);
}

// On a canvas that is on, and not faded out.
bool IsVisible(const SceneObject& object) {
    // Looks at the object and everything above it. Each group's alpha is judged alone, not
    // multiplied: two groups at 0.1 still count as visible.
    for (const SceneObject* at = &object; at; at = at->Parent().Get()) {
        if (Weak<Canvas> canvas = at->Get<Canvas>(); canvas && !canvas->Running()) return false;
        if (Weak<CanvasGroup> group = at->Get<CanvasGroup>(); group && group->Running() && group->alpha < .05f)
            return false;
    }
    return true;
}

// The nearest object, from the given one upwards, that takes clicks, presses or drags; null if
// there is none, or nothing was given.
const SceneObject* ReceiverAbove(const SceneObject* from) {
    for (; from; from = from->Parent().Get())
        if (from->Get<IPointerClick>() || from->Get<IPointerPress>() || from->Get<IPointerDrag>()) return from;
    return nullptr;
}

std::string PathOf(const SceneObject& object) {
    std::string path = object.Name();
    for (Weak<SceneObject> above = object.Parent(); above; above = above->Parent()) path = above->Name() + "/" + path;
    return path;
}

}  // namespace

Stage::Stage(ivec2 window) {
    OpenTestWindow(window);
    static bool registered = false;
    // `exchange` returns the old value, so only the first stage in the process registers the
    // types.
    if (!std::exchange(registered, true)) RegisterAllTypes();
    StartEngine();
}

void Stage::StartEngine(bool isSeen) {
    constexpr int betweenGlances = 300;  // frames
    Engine::Start(isSeen);
    Engine::DrawOnRequest();
    // Static, so a further start replaces the subscription instead of adding a second one.
    static Subscription glances;
    glances = Loop::On(Phase::Late).Subscribe([] {
        // Frames are drawn on request only, so this has one drawn now and then even if no test
        // looks.
        if (Loop::FrameCount() % betweenGlances == 0) Window::OnDrawn();  // wants the next frame
    });
}

// ---- touching

void Stage::Tap(const Spot& spot) {
    Press(spot);
    Release();
}

void Stage::Press(const Spot& spot) {
    finger = Where(spot);
    PointerInput::Down(finger);
    RunFrames(1);
}

void Stage::DragBy(vec2 pixels) {
    constexpr int frames = 6;
    vec2 from = finger;
    for (int i = 1; i <= frames; i++) {
        // Reckoned from the start each time, so the last step lands exactly: 60 pixels go 10, 20
        // and so on up to 60.
        finger = from + pixels * float(i) / float(frames);
        PointerInput::Move(finger);
        RunFrames(1);
    }
}

void Stage::Release() {
    PointerInput::Up(finger);
    RunFrames(1);
}

void Stage::Drag(const Spot& spot, vec2 pixels) {
    Press(spot);
    DragBy(pixels);
    Release();
}

void Stage::Wheel(const Spot& spot, float notches) {
    PointerInput::Wheel(Where(spot), notches);
    RunFrames(1);
}

void Stage::Back() {
    PointerInput::Key(PointerInput::Escape);
    RunFrames(1);
}

// ---- looking

vec2 Stage::Where(const Spot& spot) {
    // A spot without a thing is taken as a bare pixel, and nothing is checked.
    if (spot.thing.empty()) return spot.pixel;
    const SceneObject& object = Find(spot.thing);
    Rect* rect = Rect::Of(object);
    // Without a `Rect` the thing stands in the world, and the camera tells its pixel. A canvas
    // object there blocks the touch, unless its raycaster is of the world too.
    if (!rect) {
        Camera* camera = Camera::Newest();
        if (!camera) throw Error("'{}' stands in the world, which is not in sight.", spot.thing);
        vec2 pixel = vec2(camera->ToViewport(object.World().position)) * vec2(Window::Size());
        if (Weak<SceneObject> hit = Canvas::Pick(pixel); hit && !hit->Above<Raycaster>()->ofWorld)
            throw Error("'{}' can't be touched: it lies behind {}.", spot.thing, PathOf(*hit));
        return pixel;
    }
    Box box = rect->World();
    vec2 middle = vec2(box.x + box.width / 2, box.y + box.height / 2);
    Weak<SceneObject> hit = Canvas::Pick(middle);
    const SceneObject* receiver = ReceiverAbove(hit.Get());
    // Either way round will do: a label inside the button that takes the touch, or a panel that
    // contains it. Anything else means that the touch would go elsewhere.
    if (!receiver || !(object.IsWithin(*receiver) || receiver->IsWithin(object)))
        throw Error("'{}' can't be touched at {:.0f}, {:.0f}: {}.", spot.thing, middle.x, middle.y,
                    hit ? "there is " + PathOf(*hit) : "nothing takes the pointer there");
    return middle;
}

SceneObject* Stage::Search(std::string_view textOrName) {
    SceneObject *byText = nullptr, *byName = nullptr;
    EachActive([&](SceneObject& object) {
        bool isNamed = object.Name() == textOrName;
        Weak<Label> label = object.Get<Label>();
        bool says = label && Plain(label->text) == textOrName;
        // A later match replaces an earlier one, so the last in the walk wins. A text is preferred
        // to a name.
        if ((!isNamed && !says) || !IsVisible(object)) return;
        (says ? byText : byName) = &object;
    });
    return byText ? byText : byName;
}

SceneObject& Stage::Find(std::string_view textOrName) {
    if (SceneObject* found = Search(textOrName)) return *found;
    throw Error("There is no '{}'. The screen says: {}.", textOrName, fmt::join(Texts(), " | "));
}

bool Stage::Sees(std::string_view textOrName) { return Search(textOrName); }

std::vector<std::string> Stage::Texts() {
    std::vector<std::string> texts;
    EachActive([&](SceneObject& object) {
        if (Weak<Label> label = object.Get<Label>(); label && !label->text.empty() && IsVisible(object))
            texts.push_back(Plain(label->text));
    });
    return texts;
}

bool Stage::RunUntil(const std::function<bool()>& happens, double seconds) {
    // Asked before each frame and once more after the last. With 0 seconds it is asked once and no
    // frame runs.
    for (double end = Loop::FrameTime() + seconds; Loop::FrameTime() < end; RunFrames(1, 0.05))
        if (happens()) return true;
    return happens();
}

Picture Stage::Look() {
    Picture picture{Window::Size(), {}};
    // Subscribing requests the drawing, so it must come before the frame; the pixels are copied
    // while that frame is drawn.
    Subscription drawn = Window::OnDrawn().Subscribe([&] { picture.pixels = Window::Pixels(); });
    RunFrames(1);
    return picture;
}

void Stage::Keep(const std::string& name) {
    // Looking runs a frame, so a test goes one frame further when pictures are wanted.
    if (Picture::AreWanted()) Look().Keep(name);
}
