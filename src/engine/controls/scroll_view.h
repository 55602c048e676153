#pragma once
#include "engine/canvas/layout.h"
#include "engine/canvas/rect.h"
#include "engine/input/pointer_event.h"

// Lets the player move what is larger than its own rectangle: by drag, with a swing at the end, and by wheel.
// He cannot leave the range of the content; where code puts it, it stays.
class ScrollView : public Behaviour, public IPointerDrag, public IPointerWheel, public IAfterLayout {
public:
    Weak<Rect> content;  // a child
    bool horizontal = true, vertical = true;
    FIELDS(content, horizontal, vertical);

    vec2 NormalizedPosition() const;  // (0, 1): the upper left corner is seen
    void SetNormalizedPosition(vec2 to);
    Observable<>& OnMove() { return onMove; }  // also in the first two frames after enabling, moved or not

    void OnBeginDrag(PointerEvent event) override;
    void OnDrag(PointerEvent event) override;
    void OnEndDrag(PointerEvent) override { dragging = false; }
    void OnWheel(PointerEvent, float notches) override;
    bool AfterLayout() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate(float seconds) override;

private:
    Box Content() const;  // as it lies around the view's pivot
    vec2 Finger(vec2 pixel) const;
    void Move(vec2 by);

    Subject<> onMove;
    Box told;
    vec2 grip{0};      // from the finger to the content, while dragged
    vec2 before{0};    // where the content was in the last frame
    vec2 velocity{0};  // units a second
    int64_t toldIn = 0;
    int firstFrames = 0;
    bool dragging = false;
};
