/*
 * Small parts of effect templates: trails, a flash, lines and a ground mark. Their body calls
 * OnSpwan when an effect begins again and OnRelease when it goes to sleep, and there some of them
 * drop what belonged to the last use. In between, the flash and the line between two things work
 * each frame by themselves, while the others change only when they are told to.
 */
#include "media/effects/EffectComponents.h"

#include "engine/core/Time.h"

namespace {

void ResetLine(const base::Ref<engine::LineRenderer>& line) {
    if (!line) return;
    line->useWorldSpace = true;
    // Two equal points give a line without length, and UpdatePoint needs both to exist.
    line->points.assign(2, {});
}

} // namespace

void TrailRenderEnable::OnRelease() {
    for (const auto& trail : tr)
        if (trail) trail->Clear();
}

void EffectHighLight::StartHighLight() {
    // A new hit during the flash starts its time again.
    mStartTime = engine::Time::Now();
    isHighLight = true;
    Show(HighColor);
}

void EffectHighLight::OnSpwan() {
    isHighLight = false;
    Show(StartColor);
}

void EffectHighLight::OnFrame() {
    if (isHighLight && engine::Time::Now() - mStartTime >= HighTime) OnSpwan();
}

void EffectHighLight::Show(base::Color color) {
    if (engine::Material* material = Renderer ? Renderer->OwnMaterial() : nullptr) material->SetColor("_Color", color);
}

void LineRenderMultPoint::OnAdded() { ResetLine(linerender); }

void LineRenderTwoPoint::SetStartEndTrans(base::Ref<TransformObject> start, base::Ref<TransformObject> end) {
    startTrans = start;
    endTrans = end;
    UpdatePoint();
}

void LineRenderTwoPoint::SetStartEnd(const std::vector<base::Ref<TransformObject>>& ends) {
    if (ends.size() >= 2) SetStartEndTrans(ends[0], ends[1]);
}

void LineRenderTwoPoint::UpdatePoint() {
    if (!linerender) return;
    // An end that is null leaves its point where it was.
    if (startTrans) linerender->SetPoint(0, startTrans->Position());
    if (endTrans) linerender->SetPoint(1, endTrans->Position());
}

void LineRenderTwoPoint::OnRelease() {
    ResetLine(linerender);
    startTrans = endTrans = nullptr;
}

void RectWarning::SetRange(float newWidth, float newHeight) {
    // Without a mesh even the size 1 by 1, which the fields start with, must be built.
    if (mesh_ && newWidth == currentWidth && newHeight == currentHeight) return;
    currentWidth = newWidth;
    currentHeight = newHeight;
    CreatMesh();
}

// Four rows of four points, from the far side to the near one.
void RectWarning::CreatMesh() {
    if (!filter) return;
    if (!mesh_) {
        filter->sharedMesh = mesh_ = engine::NewAsset<engine::Mesh>();
        mesh_->SetName("custom");
    }
    const float e = edigeWidth, half = currentWidth / 2;
    // With width 4, height 6 and edge 0.1, x is -2, -1.9, 1.9, 2 and z is 6, 5.9, 0.1, 0.
    const float x[] = {-half, e - half, half - e, half}, z[] = {currentHeight, currentHeight - e, e, 0};
    const float u[] = {0, e, 1 - e, 1};
    engine::Mesh& mesh = *mesh_;
    mesh.Clear();
    for (int k = 0; k < 16; ++k) {
        const int row = k / 4, column = k % 4;
        mesh.vertices.push_back({x[column], 0, z[row]});
        mesh.uv.push_back({u[column], u[3 - row]});
        mesh.normals.push_back(base::Vec3::Up);
        // The last row and column start no cell, which leaves 9 cells of two triangles.
        if (row < 3 && column < 3) mesh.triangles.insert(mesh.triangles.end(), {k, k + 1, k + 4, k + 1, k + 5, k + 4});
    }
}
