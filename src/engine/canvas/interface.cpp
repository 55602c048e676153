/*
 * Ties the canvases to the frame. `Start` hooks window size, particles and layout into the phases
 * of the loop; `Prepare` then collects the draw order and hands each visible graphic to the
 * renderer, and `Draw` brings the result into the window, so it has to follow `Prepare`. The
 * order, the renderer and the cover are shared by all functions here.
 */
#include "engine/canvas/interface.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/draw_order.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/model_view.h"
#include "engine/canvas/particles.h"
#include "engine/canvas/role.h"
#include "engine/content/palette.h"
#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "engine/world/world.h"

namespace {

Subscriptions running;
DrawOrder order;
CanvasRenderer renderer;
Weak<Canvas> cover;

// The pen holds only a pointer to the local `effects`, so it is good for this one graphic; the
// next one must set its own pen before it draws. Several effects work one after another, in the
// order of the behaviours.
void DrawWithEffects(const Placed& placed) {
    std::function<void(std::span<Vertex>)> effects = [&](std::span<Vertex> vertices) {
        for (const Ref<Behaviour>& behaviour : placed.graphic->Owner().Behaviours())
            if (RoleOf(*behaviour) == Role::MeshEffect && behaviour->Running())
                static_cast<MeshEffect&>(*behaviour).Modify(vertices, placed.box);
    };
    renderer.SetPen({placed.place, placed.alpha, placed.clip, placed.grey, &effects});
    placed.graphic->Draw(renderer, placed.box);
}

}  // namespace

void Interface::Stop() { running.Clear(); }

void Interface::Start() {
    // Drops earlier subscriptions, so that a second start doesn't run each phase twice.
    Stop();
    cover = nullptr;
    running += Loop::On(Phase::Input).Subscribe(Canvas::FitWindow);
    running += Loop::On(Phase::Motion).Subscribe(Particles::AdvanceAll);
    running += Loop::On(Phase::Layout).Subscribe(Layout::Run);
}

void Interface::SetCover(Weak<Canvas> canvas) {
    cover = canvas;
    World::SetCovered(bool(canvas));
}

bool Interface::IsCovered() { return bool(cover); }

bool Interface::Prepare() {
    // Before `Collect`, which computes all places from the size of the window.
    Canvas::FitWindow();
    order.Collect();
    renderer.Begin(order.clips);
    if (!cover) Particles::DrawInWorld(renderer);
    for (const DrawOrder::Layer* layer : order.layers) {
        // With a cover of order 100, a layer of order 99 is left out, while 100 and above are
        // drawn. A cover without an order counts as 0.
        if (cover && layer->order < cover->sortingOrder.value_or(0)) continue;
        for (const Placed& placed : layer->graphics) {
            // Only the drawing is skipped; the graphic stays in the order with its `takesPointer`.
            if (placed.alpha <= 0 || placed.graphic->color.a <= 0) continue;
            if (placed.hasMeshEffects) {
                DrawWithEffects(placed);
                continue;
            }
            renderer.SetPen({placed.place, placed.alpha, placed.clip, placed.grey});
            placed.graphic->Draw(renderer, placed.box);
        }
    }
    // Asked last, when everything has been handed over.
    return renderer.Changed();
}

void Interface::Draw() { renderer.End(Window::Size()); }

int Interface::DrawCalls() { return renderer.DrawCalls(); }

void Interface::RegisterTypes() {
    Register<Palette>();
    Register<Rect>();
    Register<Canvas>();
    Register<Raycaster>();
    Register<CanvasGroup>();
    Register<RectMask>();
    Register<UiEffect>();
    Register<LayoutElement>();
    Register<LayoutGroup>();
    Register<Image>();
    Register<Label>();
    Register<ModelView>();
    Register<Particles>();
    Register<Sprite>();
    Register<SpriteSheet>();
    Register<Font>();
    Register<FontMaterial>();
    Register<TextSprites>();
}
