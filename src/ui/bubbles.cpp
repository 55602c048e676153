/*
 * Opens a bubble on a click and places it beside its anchor within a frame. The invoker queues the
 * bubble's command, and once it is shown asks BubbleService for the alignment data: wished side,
 * anchor box, frame and gaps in pixels. BubbleAlignBehaviour then picks the side, moves the bubble
 * and passes the finished data to the handlers on it, such as the one that sets the arrow. The
 * small functions at the top do the geometry, with y growing upwards, and their tables follow the
 * order of AlignMode.
 */
#include "ui/bubbles.h"

#include "core/library/services_registry.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/flow/task.h"
#include "ui/ui_manager.h"

using Utilities::ServicesRegistry;

namespace {
constexpr Box infinityRect{-250000, -250000, 500000, 500000};

Box Expand(const Box& box, float by) { return {box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by}; }
float Right(const Box& box) { return box.x + box.width; }
float Top(const Box& box) { return box.y + box.height; }

// The side wished for when the bubble fits there with some space to spare, else that with the most room.
AlignMode ChooseSide(AlignMode desired, const Box& bubble, const Box& anchor, const Box& frame) {
    // With a frame of 1000 by 2000 from the origin and an anchor 200 by 100 at (400, 1500), the
    // rooms are 400, 1500, 400 and 400. A bubble 500 high that wishes for Top does not fit in 400
    // and goes to Bottom.
    const float room[] = {Top(frame) - Top(anchor), anchor.y - frame.y, anchor.x - frame.x,
                          Right(frame) - Right(anchor)};
    bool isUpright = desired == AlignMode::Top || desired == AlignMode::Bottom;
    if ((isUpright ? bubble.height : bubble.width) < room[int(desired)]) return desired;
    // Rooms that differ only by rounding count as equal, and then the earlier side wins, so the
    // choice does not flicker between them.
    auto isMore = [](float a, float b) { return a < b && b - a > std::max(std::abs(a), std::abs(b)) * 1e-6f; };
    return AlignMode(std::max_element(std::begin(room), std::end(room), isMore) - room);
}

vec2 PivotOf(AlignMode mode) {
    constexpr vec2 pivots[] = {{0.5f, 0}, {0.5f, 1}, {1, 0.5f}, {0, 0.5f}};  // it grows away from the anchor
    return pivots[int(mode)];
}

// The middle of the anchor, or as near to it as the frame lets the bubble be.
float Centre(float anchor, float length, float low, float high) {
    // In a frame from 0 to 1000 a bubble 300 long over an anchor at 50 is centred at 150. One
    // longer than the frame keeps to the low edge, because the outer max has the last word.
    return std::max(std::min(anchor, high - length / 2), low + length / 2);
}

vec2 PlaceOf(AlignMode mode, const Box& bubble, const Box& anchor, const Box& frame) {
    vec2 centre{Centre(anchor.x + anchor.width / 2, bubble.width, frame.x, Right(frame)),
                Centre(anchor.y + anchor.height / 2, bubble.height, frame.y, Top(frame))};
    if (mode == AlignMode::Top) return {centre.x, Top(anchor)};
    if (mode == AlignMode::Bottom) return {centre.x, anchor.y};
    return {mode == AlignMode::Left ? anchor.x : Right(anchor), centre.y};
}

void MoveTo(SceneObject& object, vec2 at) {
    Pose pose = object.World();
    // Only x and y change; depth and rotation stay.
    object.SetWorld({{at, pose.position.z}, pose.rotation});
}
}  // namespace

AlignData BubbleService::DefaultAlignment(AlignMode mode, const Box& anchor) const {
    const Ref<IBubbleMasterFrame>& frame = ServicesRegistry::Get<IBubbleMasterFrame>();
    // The offsets are authored in units, the boxes are in pixels.
    float pixels = Canvas::PixelsPerUnit();
    return {mode, anchor, anchorOffset * pixels, frame ? frame->Rect() : infinityRect, screenEdgeOffset * pixels};
}

Task<> BubbleMasterFrameService::Initialize() {
    ServicesRegistry::Register<IBubbleMasterFrame>(Ref<IBubbleMasterFrame>(this));
    return EntityController::Initialize();
}
void BubbleMasterFrameService::Disable() { ServicesRegistry::Unregister<IBubbleMasterFrame>(); }

// The camera fills the window, also while a full screen has switched it off.
Box BubbleMasterFrameService::Rect() const { return {0, 0, Canvas::WindowSize().x, Canvas::WindowSize().y}; }

void BubbleInvoker::OnPointerClick(PointerEvent) {
    // The bubble may appear after this invoker is gone, hence the weak pointer.
    auto align = [self = Weak(this)](UIElement* shown) {
        if (self && shown) self->Align(shown->Owner());
    };
    UiCommand::FromInfo({.source = bubble}, customContext)->Force()->Callback(align)->EnqueueCommand();
}

void BubbleInvoker::Align(const SceneObject& shown) const {
    Weak<BubbleAlignBehaviour> aligned = shown.Get<BubbleAlignBehaviour>();
    // A bubble without the behaviour stays where it was opened.
    if (!aligned) return;
    const ::Rect& beside = anchor ? *anchor : *::Rect::Of(Owner());
    AlignData data = ServicesRegistry::Get<BubbleService>()->DefaultAlignment(mode, beside.World());
    aligned->Align(data);
}

void BubbleAlignBehaviour::Align(AlignData& data) {
    Rect& own = frame ? *frame : *Rect::Of(Owner());
    own.RebuildLayout();  // its texts were written just now
    Box bubble = own.World();
    // The gaps go into the boxes themselves, so the steps below need not know of them: the anchor
    // grows, and the frame shrinks, a width of 1000 with an edge of 20 becoming 20 to 980.
    data.anchorRect = Expand(data.anchorRect, data.anchorOffset);
    data.screenRect = Expand(data.screenRect, -data.screenEdgeOffset);
    data.mode = ChooseSide(data.mode, bubble, data.anchorRect, data.screenRect);
    // The place computed next is that of the pivot, so the pivot is set before the move.
    own.pivot = PivotOf(data.mode);
    MoveTo(own.Owner(), PlaceOf(data.mode, bubble, data.anchorRect, data.screenRect));
    for (const Weak<IAlignDataHandler>& handler : Owner().All<IAlignDataHandler>()) handler->Handle(data);
}

void ArrowPositionHandler::Handle(const AlignData& data) {
    // In the order of AlignMode: a bubble above its anchor shows its bottom arrow, one to the left
    // its right arrow.
    const Weak<SceneObject>* arrows[] = {&bottomArrow, &upperArrow, &rightArrow, &leftArrow};  // for each side
    for (const Weak<SceneObject>* arrow : arrows) (*arrow)->SetActive(arrow == arrows[int(data.mode)]);
    SceneObject& shown = **arrows[int(data.mode)];
    const Box& anchor = data.anchorRect;
    vec2 at = shown.World().position;
    // The arrow follows the middle of the anchor, even when the frame has pushed the bubble aside;
    // its other coordinate is kept.
    if (data.mode == AlignMode::Top || data.mode == AlignMode::Bottom) at.x = anchor.x + anchor.width / 2;
    else at.y = anchor.y + anchor.height / 2;
    MoveTo(shown, at);
}

void OuterContentFitter::OnAwake() {
    if (!outer) outer = *Rect::Of(Owner());
    untilDestroyed += inner->OnResize().Subscribe([this] { ForceUpdate(); });
}

void OuterContentFitter::ForceUpdate() {
    // The lower limit is applied last and wins if the two conflict. An inner size of 100 with
    // paddings of 20 and limits of 150 and 400 gives 150.
    float size = std::max(std::min(inner->Size()[int(axis)] + paddings, max), min);
    if (layoutElement) layoutElement->preferred[int(axis)] = size;
    else outer->SetSize(axis, size);
}
