/*
 * Three small helpers: one averages the frame rate over a batch of frames, one quits when the
 * program is asked to close, one logs the size of a mesh built from shapes.
 */
#include "start/developer_tools.h"

#include "engine/base/log.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "engine/world/renderer.h"
#include "engine/world/shape_mesh.h"

void DraftFpsCounter::OnUpdate(float seconds) {
    elapsedTime += seconds;
    if (++elapsedFrames < framesBuffer) return;
    // 80 frames in 1.6 seconds give 50.00.
    Owner().Get<Label>()->text = fmt::format("{:.2f}", float(elapsedFrames) / elapsedTime);
    ResetCounters();
}

void ScreenshotRig::OnAwake() { untilDestroyed += Loop::OnCloseRequest().Subscribe(Loop::Quit); }

void MeshInfoTool::DisplayInfo() {
    constexpr float closeUp = 40;  // pixels a unit
    ShapeMesh mesh;
    for (const Weak<Shapes>& body : Owner().Below<Shapes>(true))
        for (const Shape& shape : body->shapes) AddShape(shape, {}, closeUp, mesh);
    if (mesh.vertices.empty()) return;
    Log::Info("Vertices: {}", mesh.vertices.size());
    Log::Info("Normals: {}", mesh.vertices.size());
}
