#pragma once
#include "core/ecs/entity_controller.h"
#include "engine/canvas/rect.h"
#include "engine/content/content.h"
#include "engine/input/pointer_event.h"
#include "ui/ui_context.h"

// Bubbles: small panels that open beside what was tapped, inside a frame, with an arrow that points at it.
// All boxes are in window pixels.

class LayoutElement;

ENUM(AlignMode, Top, Bottom, Left, Right);  // the side on which the bubble opens

// How a bubble lies to its anchor. `Align` writes back the side it chose and both boxes as it took them.
struct AlignData {
    AlignMode mode{};
    Box anchorRect;
    float anchorOffset = 0;  // kept free around the anchor
    Box screenRect;          // the frame
    float screenEdgeOffset = 0;
};

// The gaps between what all bubbles keep to.
class BubbleService : public Asset {
public:
    float anchorOffset = 0, screenEdgeOffset = 0;  // units
    FIELDS(anchorOffset, screenEdgeOffset);
    AlignData DefaultAlignment(AlignMode mode, const Box& anchor) const;
};

// Whoever knows the frame in which bubbles stay, in the `ServicesRegistry`. Without one they go anywhere.
class IBubbleMasterFrame {
public:
    virtual Box Rect() const = 0;

protected:
    ~IBubbleMasterFrame() = default;
};

// The game's frame: what the camera fills of the window.
class BubbleMasterFrameService : public EntityController, public IBubbleMasterFrame {
public:
    TYPE_ALIAS(BubbleMasterFrameService);
    Task<> Initialize() override;
    void Disable() override;
    Box Rect() const override;
};

// Opens a bubble when its object is clicked.
class BubbleInvoker : public Behaviour, public IPointerClick {
public:
    AlignMode mode{};     // wished for
    Weak<::Rect> anchor;  // none: its own
    Address<Template> bubble;
    FIELDS(mode, anchor, bubble);
    void SetCustomContext(UiContext to) { customContext = std::move(to); }  // what the bubble is shown with
    void OnPointerClick(PointerEvent) override;

private:
    void Align(const SceneObject& shown) const;
    UiContext customContext;
};

// On a bubble, told how it came to lie.
struct IAlignDataHandler {
    virtual void Handle(const AlignData& data) = 0;
};

// On a bubble: puts it beside its anchor, on the side wished for or on that with the most room.
class BubbleAlignBehaviour : public Behaviour {
public:
    Weak<Rect> frame;  // none: its own
    FIELDS(frame);
    void Align(AlignData& data);
};

// Shows the one arrow that points at the anchor, and lets it.
class ArrowPositionHandler : public Behaviour, public IAlignDataHandler {
public:
    Weak<SceneObject> upperArrow, bottomArrow, leftArrow, rightArrow;
    FIELDS(upperArrow, bottomArrow, leftArrow, rightArrow);
    void Handle(const AlignData& data) override;
};

// Makes what is outside as long as what is inside, within limits.
class OuterContentFitter : public Behaviour {
public:
    Weak<Rect> outer, inner;            // `outer`, when none: its own
    Weak<LayoutElement> layoutElement;  // named: asks the layout for the size instead
    Axis axis{};
    float min = 0, max = 0, paddings = 0;
    FIELDS(outer, inner, layoutElement, axis, min, max, paddings);
    void ForceUpdate();

private:
    void OnAwake() override;
};
