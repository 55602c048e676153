/*
 * Keeps the list of enabled canvases, scales the root ones to the window and finds the object
 * under a pixel. OnEnable and OnDisable maintain the list, Roots filters and sorts it by
 * hierarchy, and FitWindow applies one common scale to the result. Pick works separately, on a
 * freshly collected draw order.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/draw_order.h"
#include "engine/canvas/graphic.h"
#include "engine/system/window.h"

namespace {
// Plain pointers that own nothing: a canvas must leave through OnDisable before it is destroyed.
std::vector<Canvas*> running;

int Depth(const SceneObject& object) {
    int depth = 0;
    for (Weak<SceneObject> above = object.Parent(); above; above = above->Parent()) depth++;
    return depth;
}

// By place in the hierarchy.
bool Earlier(const Canvas* left, const Canvas* right) {
    const SceneObject *a = &left->Owner(), *b = &right->Owner();
    // Lifts the deeper object to the level of the other, so that both can then climb in step to
    // siblings.
    int deeper = Depth(*a) - Depth(*b);
    for (int i = 0; i < deeper; i++) a = a->Parent().Get();
    for (int i = 0; i < -deeper; i++) b = b->Parent().Get();
    // One contains the other, or they are the same: the ancestor comes first, and an object is not
    // earlier than itself, as sorting requires.
    if (a == b) return deeper < 0;
    while (a->Parent() != b->Parent()) a = a->Parent().Get(), b = b->Parent().Get();
    return a->SiblingIndex() < b->SiblingIndex();
}

bool Contains(const Placed& placed, vec2 pixel) {
    vec2 from = pixel - placed.place.at;
    float area = placed.place.x.x * placed.place.y.y - placed.place.x.y * placed.place.y.x;
    // The axes span no area, so the graphic is flattened to a line or point and the division below
    // would fail.
    if (area == 0) return false;
    const auto& [x, y, origin] = placed.place;
    // Inverts the two axes to bring the pixel into the graphic's own coordinates. With axes (2, 0)
    // and (0, 2), an offset of (4, 6) gives (2, 3).
    vec2 at = vec2(from.x * y.y - from.y * y.x, x.x * from.y - x.y * from.x) / area;
    const Box& box = placed.box;
    // Lower edges belong to the box and upper ones do not, so boxes that touch never share a
    // pixel.
    return at.x >= box.x && at.y >= box.y && at.x < box.x + box.width && at.y < box.y + box.height;
}

bool Contains(const Clip& clip, vec2 pixel) {
    return pixel.x >= clip.edges.x && pixel.y >= clip.edges.y && pixel.x < clip.edges.z && pixel.y < clip.edges.w;
}
}  // namespace

// At least one pixel each way, which keeps the scale above zero even for a window without size.
vec2 Canvas::WindowSize() { return glm::max(vec2(Window::Size()), vec2(1)); }

float Canvas::PixelsPerUnit() {
    vec2 window = WindowSize();
    // The smaller ratio lets an area of 1080 by 1920 units fit entirely: a window of 1920 by 1080
    // gives 0.5625.
    return std::min(window.x / 1080, window.y / 1920);
}

Weak<SceneObject> Canvas::Pick(vec2 pixel) {
    static DrawOrder order;
    order.Collect();
    // Walks layers and their graphics from last to first, so the last one in draw order that
    // accepts the pixel wins.
    for (size_t i = order.layers.size(); i-- > 0;) {
        const std::vector<Placed>& graphics = order.layers[i]->graphics;
        for (size_t k = graphics.size(); k-- > 0;) {
            const Placed& placed = graphics[k];
            if (placed.takesPointer && Contains(placed, pixel) && Contains(order.clips[placed.clip], pixel))
                return placed.graphic->Owner();
        }
    }
    return nullptr;
}

// The returned list is shared and refilled by each call, so don't keep it across another one.
// Canvases without a Rect, or whose Rect has a parent, are left out.
const std::vector<Canvas*>& Canvas::Roots() {
    static std::vector<Canvas*> roots;
    roots.clear();
    for (Canvas* canvas : running)
        if (Rect* rect = Rect::Of(canvas->Owner()); rect && !rect->Parent()) roots.push_back(canvas);
    if (!std::is_sorted(roots.begin(), roots.end(), Earlier)) std::sort(roots.begin(), roots.end(), Earlier);
    return roots;
}

void Canvas::FitWindow() {
    for (Canvas* canvas : Roots()) {
        vec3 scale(vec2(PixelsPerUnit()), 1);
        // Sets the scale only when it differs, sparing unchanged canvases the call.
        if (canvas->Owner().Scale() != scale) canvas->Owner().SetScale(scale);
    }
}

void Canvas::OnEnable() {
    // Must come before FitWindow, which would otherwise miss this canvas.
    running.push_back(this);
    FitWindow();
}

void Canvas::OnDisable() { std::erase(running, this); }
