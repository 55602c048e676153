/*
 * Walks the hierarchy below each outermost canvas and flattens it into layers of graphics, each
 * with its final place, alpha and clip. `Visit` reads the behaviours of an object, adds its
 * graphics and then goes on to its children, so within a layer a parent comes before its children.
 * The state goes down by value: what an object changes holds for itself and those below it, not
 * for its siblings. At the end the layers are sorted by their order.
 */
#include "engine/canvas/draw_order.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/role.h"

void DrawOrder::Collect() {
    used = 0;
    layers.clear();
    // Clip 0 is the one in force outside all masks; every state starts with it.
    clips.assign(1, Clip{});
    for (const Canvas* canvas : Canvas::Roots()) VisitRoot(*canvas);
    // Equal orders fall back on the place in the hierarchy, so no two layers compare equal and the
    // result is that of a stable sort.
    auto lower = [](const Layer* a, const Layer* b) {
        return a->order != b->order ? a->order < b->order : a->place < b->place;
    };
    std::sort(layers.begin(), layers.end(), lower);  // a stable sort would take memory
}

DrawOrder::Layer& DrawOrder::NewLayer(int order) {
    // The pool holds pointers, so a layer stays where it is when the pool grows; `layers` and the
    // states of the walk point to it.
    if (used == pool.size()) pool.push_back(std::make_unique<Layer>());
    Layer& layer = *pool[used++];
    layer.order = order;
    layer.place = used;
    layer.graphics.clear();
    layers.push_back(&layer);
    return layer;
}

void DrawOrder::VisitRoot(const Canvas& canvas) {
    const Rect& rect = *Rect::Of(canvas.Owner());
    const float scale = Canvas::PixelsPerUnit();
    State state{.size = rect.Size(), .pivot = rect.pivot};
    // The pivot of a root lies at the same fraction of the window: 0.5 in a window 1080 wide is
    // pixel 540.
    state.place = {{scale, 0}, {0, scale}, rect.pivot * Canvas::WindowSize()};
    state.layer = &NewLayer(canvas.sortingOrder.value_or(0));
    Visit(canvas.Owner(), state);
}

int DrawOrder::Narrow(int clip, const State& state, float softness) {
    // Two opposite corners in pixels. A negative scale can swap them, hence the min and max below.
    vec2 a = state.place(-state.pivot * state.size), b = state.place((1.f - state.pivot) * state.size);
    const Clip& outer = clips[clip];
    vec2 outerLow(outer.edges), outerHigh(outer.edges.z, outer.edges.w);
    vec2 low = glm::max(outerLow, glm::min(a, b)), high = glm::min(outerHigh, glm::max(a, b));
    float own = softness * glm::length(state.place.x);
    // A clip has one softness for all its edges. With an outer mask from 0 to 100 and softness 10,
    // an inner one from 20 to 80 keeps its own; one from 5 to 80 reaches into the soft edge and
    // gets at least 10.
    bool isWellInside = glm::all(glm::greaterThanEqual(low, outerLow + outer.softness)) &&
                        glm::all(glm::lessThanEqual(high, outerHigh - outer.softness));
    // `outer` points into `clips`, so it must not be used after this line.
    clips.push_back({vec4(low, high), isWellInside ? own : std::max(outer.softness, own)});
    return int(clips.size()) - 1;
}

void DrawOrder::Visit(const SceneObject& object, State state) {
    bool graphics = false, hasMeshEffects = false;
    const Canvas* canvas = nullptr;
    const RectMask* mask = nullptr;
    bool raycaster = false;
    for (const Ref<Behaviour>& behaviour : object.Behaviours()) {
        Role role = RoleOf(*behaviour);
        if (!behaviour->Running()) {
            // A canvas that is off hides everything below it, while other behaviours that are off
            // are merely passed over.
            if (role == Role::Canvas) return;
            continue;
        }
        if (IsGraphic(role)) graphics = true;
        else if (role == Role::Canvas) canvas = static_cast<const Canvas*>(behaviour.Get());
        else if (role == Role::Raycaster) raycaster = true;
        else if (role == Role::Mask) mask = static_cast<const RectMask*>(behaviour.Get());
        else if (role == Role::MeshEffect) hasMeshEffects = true;
        else if (role == Role::UiEffect)
            state.grey |= static_cast<const UiEffect&>(*behaviour).mode == EffectMode::Grayscale;
        else if (role == Role::Group) {
            // Groups only add up: one further down can't undo the fading or the blocking of one
            // above.
            auto& group = static_cast<const CanvasGroup&>(*behaviour);
            state.alpha *= group.alpha;
            state.blocks &= group.blocksPointer;
        }
    }
    // Each canvas decides anew: a nested one without a raycaster beside it takes no pointer,
    // whatever the one above has.
    if (canvas) {
        state.raycaster = raycaster;
        // The outermost canvas already has its layer from `VisitRoot`.
        if (canvas->sortingOrder && Rect::Of(object)->Parent()) {
            state.layer = &NewLayer(*canvas->sortingOrder);
            state.clip = 0;
        }
    }
    // After the canvas, so that a mask beside a canvas with its own order still cuts, starting
    // from clip 0.
    if (mask) state.clip = Narrow(state.clip, state, mask->softness);

    if (graphics) AddGraphics(object, state, hasMeshEffects);
    VisitChildren(object, state);
}

// A second pass over the behaviours, because alpha, grey and mesh effects must be known from all
// of them first, whatever their order on the object.
void DrawOrder::AddGraphics(const SceneObject& object, const State& state, bool hasMeshEffects) {
    Box box{-state.pivot.x * state.size.x, -state.pivot.y * state.size.y, state.size.x, state.size.y};
    for (const Ref<Behaviour>& behaviour : object.Behaviours()) {
        if (!IsGraphic(RoleOf(*behaviour)) || !behaviour->Running()) continue;
        auto& graphic = static_cast<Graphic&>(*behaviour);
        bool takesPointer = graphic.takesPointer && state.raycaster && state.blocks;
        state.layer->graphics.push_back(
            {&graphic, state.place, box, state.alpha, state.clip, takesPointer, state.grey, hasMeshEffects});
    }
}

void DrawOrder::VisitChildren(const SceneObject& object, const State& state) {
    for (const Ref<SceneObject>& child : object.Children()) {
        const Rect* rect = Rect::Of(*child);
        vec3 scale = child->Scale();
        if (!child->Active() || !rect || scale.x == 0 || scale.y == 0) continue;
        State inner = state;
        // Anchors are fractions of the parent: 400 wide, anchors at 0.25 and 0.75 and a
        // `sizeDelta` of -20 make 180.
        inner.size = state.size * (rect->anchorMax - rect->anchorMin) + rect->sizeDelta;
        inner.pivot = rect->pivot;
        inner.place.at = state.place(rect->Offset(state.size, state.pivot) + rect->position);

        quat turn = child->Rotation();
        vec2 x(scale.x, 0), y(0, scale.y);
        // Without a turn, these three are 0 and the costlier way is skipped. Otherwise the depth
        // is dropped, so something turned away from the viewer looks narrower.
        if (turn.x != 0 || turn.y != 0 || turn.z != 0) {
            x = vec2(turn * vec3(x, 0));
            y = vec2(turn * vec3(y, 0));
        }
        inner.place.x = state.place.x * x.x + state.place.y * x.y;
        inner.place.y = state.place.x * y.x + state.place.y * y.y;
        Visit(*child, inner);
    }
}
