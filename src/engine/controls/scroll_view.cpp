/*
 * Scrolls by shifting the content's position, with all measures taken in the view's local space. A
 * drag keeps the content at a fixed distance from the finger while OnLateUpdate measures its
 * speed; after the release that speed carries it on and fades. Drag, wheel and swing go through
 * Move, which holds the limits, and AfterLayout reports the result.
 */
#include "engine/controls/scroll_view.h"

#include "engine/flow/loop.h"

namespace {
constexpr float wheelStep = 160;   // units a notch
constexpr float swingLeft = 0.1f;  // of the speed, after a second
constexpr float slowest = 10;      // units a second

vec2 Corner(const Box& box) { return {box.x, box.y}; }
vec2 Size(const Box& box) { return {box.width, box.height}; }
}  // namespace

Box ScrollView::Content() const {
    Box box = content->Local();
    // With position 10, left edge -50 and scale 2 the content begins at -90.
    vec2 scale(content->Owner().Scale()), at = vec2(content->Owner().Local().position) + Corner(box) * scale;
    return {at.x, at.y, box.width * scale.x, box.height * scale.y};
}

vec2 ScrollView::NormalizedPosition() const {
    if (!content) return {0, 1};
    Box view = Rect::Of(Owner())->Local(), inside = Content();
    // Content 1000 wide in a view of 600 hides 400; moved 100 to the left, it stands at 0.25.
    vec2 hidden = Size(inside) - Size(view), before = Corner(view) - Corner(inside);
    return {hidden.x > 0 ? before.x / hidden.x : 0, hidden.y > 0 ? before.y / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(vec2 to) {
    if (!content) return;
    Box view = Rect::Of(Owner())->Local(), inside = Content();
    vec2 hidden = Size(inside) - Size(view);
    if (hidden.x < 0) to.x = 0;  // what is short hangs in the upper left corner
    if (hidden.y < 0) to.y = 1;
    vec2 by = Corner(view) - hidden * to - Corner(inside);
    content->position += vec2(horizontal ? by.x : 0, vertical ? by.y : 0);
    velocity = vec2(0);
}

// As far as the content reaches. Where code has put it outside, it may only come back.
void ScrollView::Move(vec2 by) {
    Box view = Rect::Of(Owner())->Local(), inside = Content();
    // The shifts that bring the far and the near edges together. For a view from 0 to 600 and
    // content from -100 to 900 they are -300 and 100.
    vec2 low = Corner(view) + Size(view) - Corner(inside) - Size(inside), high = Corner(view) - Corner(inside);
    for (int axis = 0; axis < 2; axis++) {
        bool fits = Size(inside)[axis] <= Size(view)[axis];
        if (fits || !(axis == 0 ? horizontal : vertical)) by[axis] = 0;
        else by[axis] = std::clamp(by[axis], std::min(low[axis], 0.f), std::max(high[axis], 0.f));
    }
    content->position += by;
}

vec2 ScrollView::Finger(vec2 pixel) const { return vec2(glm::inverse(Owner().WorldMatrix()) * vec4(pixel, 0, 1)); }

void ScrollView::OnBeginDrag(PointerEvent event) {
    if (!content) return;
    dragging = true;
    // Measured from where the press began, so the first OnDrag makes up for the way to event.now.
    grip = Corner(Content()) - Finger(event.pressed);
    before = Corner(Content());
}

void ScrollView::OnDrag(PointerEvent event) {
    if (dragging && content) Move(Finger(event.now) + grip - Corner(Content()));
}

void ScrollView::OnWheel(PointerEvent, float notches) {
    if (!content) return;
    velocity = vec2(0);
    Move(vertical ? vec2(0, -notches * wheelStep) : vec2(notches * wheelStep, 0));
}

void ScrollView::OnEnable() {
    firstFrames = 2;
    velocity = vec2(0);
}

void ScrollView::OnDisable() { dragging = false; }

void ScrollView::OnLateUpdate(float seconds) {
    if (!content || seconds <= 0) return;
    if (dragging) {
        vec2 now = Corner(Content());
        // At 60 frames a second a third of the new speed is mixed in, from 0.05 seconds on all of
        // it. A finger that rests lets the speed die away, so no swing follows.
        velocity = glm::mix(velocity, (now - before) / seconds, std::min(seconds * 20, 1.f));
        before = now;
        return;
    }
    if (velocity == vec2(0)) return;
    Move(velocity * seconds);
    // The power makes the fading independent of the frame rate: two half seconds leave the same
    // tenth as one whole.
    velocity *= std::pow(swingLeft, seconds);
    if (glm::length(velocity) < slowest) velocity = vec2(0);
}

bool ScrollView::AfterLayout() {
    // The first reports come without a move, so toldIn limits them to one a frame.
    if (!content || toldIn == Loop::FrameCount()) return false;
    Box now = Content();
    if (now == told && firstFrames == 0) return false;
    if (firstFrames > 0) {
        firstFrames--;
        toldIn = Loop::FrameCount();
    }
    told = now;
    onMove.Publish();
    return true;
}
