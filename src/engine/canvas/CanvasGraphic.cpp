/*
 * Builds the meshes of graphics and keeps track of when they need it. Setters mark vertices or
 * material as dirty, the first mark puts the graphic on the list of CanvasUpdates, and Rebuild
 * clears the marks, fills the renderer's mesh through PopulateMesh and lets the active modifiers
 * on the node change it. Fades go another way: they change the renderer's color step by step and
 * leave the graphic's own color and mesh alone.
 */
#include "engine/canvas/CanvasGraphic.h"

#include "engine/canvas/CanvasLayout.h"
#include "engine/canvas/CanvasUpdates.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"

namespace engine {

using base::Color;

// ---- meshes

void UiMesh::AddTriangle(int a, int b, int c) { triangles.insert(triangles.end(), {a, b, c}); }

// The corners must go round the edge, since both triangles share the diagonal from the first to
// the third. With 4 vertices already there, the indices are 4, 5, 6 and 6, 7, 4.
void UiMesh::AddQuad(const UiVertex (&corners)[4]) {
    const int first = static_cast<int>(vertices.size());
    vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void UiMesh::AddRect(const base::Rect& place, Color color, const base::Rect& uv) {
    const float right = place.x + place.width, top = place.y + place.height;
    const float uvRight = uv.x + uv.width, uvTop = uv.y + uv.height;
    AddQuad({{{place.x, top, 0}, color, {uv.x, uvTop}},
             {{right, top, 0}, color, {uvRight, uvTop}},
             {{right, place.y, 0}, color, {uvRight, uv.y}},
             {{place.x, place.y, 0}, color, {uv.x, uv.y}}});
}

// Unrolls the indices, so a quad with four vertices comes out as six corners, three for each
// triangle.
std::vector<UiVertex> UiMesh::Corners() const {
    std::vector<UiVertex> corners;
    corners.reserve(triangles.size());
    for (const int index : triangles) corners.push_back(base::At(vertices, index));
    return corners;
}

void CanvasRenderer::SetMesh(const Mesh& mesh) {
    // From now on Rebuild leaves this mesh alone; otherwise the next one would replace it with the
    // graphic's own.
    isGiven_ = true;
    mesh_.Clear();
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i)
        mesh_.vertices.push_back({mesh.vertices[i], {1, 1, 1, 1}, i < mesh.uv.size() ? mesh.uv[i] : Vec2()});
    mesh_.triangles = mesh.triangles;
}

// ---- graphics

Canvas* Graphic::GetCanvas() const {
    const unsigned version = RectTransform::treeVersion;
    // Searched again only after treeVersion has moved, so whatever puts another canvas above a
    // graphic has to raise it.
    if (std::exchange(canvasVersion_, version) != version) canvas_ = GetNode()->GetAbove<Canvas>();
    return canvas_.Get();
}

RectTransform& Graphic::GetRectTransform() const {
    return base::Deref(GetNode()->GetRect(), "the graphic's node has no rectangle");
}

CanvasRenderer& Graphic::GetRenderer() {
    if (!renderer_) renderer_ = GetNode()->GetOrAdd<CanvasRenderer>();
    return *renderer_;
}

void Graphic::OnEnabled() {
    auto& graphics = CanvasUpdates::Get().graphics;
    // The index is kept so that OnDisabled can take the graphic out without a search.
    place_ = graphics.size();
    graphics.push_back(this); // before any hook that could disable it again
    RectTransform::Of(*GetNode());
    SetAllDirty();
}

void Graphic::OnDisabled() {
    auto& graphics = CanvasUpdates::Get().graphics;
    // The last graphic fills the gap and learns its new index: of five, taking out index 1 moves
    // index 4 there. If this one is itself the last, it is written onto itself and then popped.
    // The order of the list changes, which HitAt does not depend on.
    graphics[place_] = graphics.back();
    graphics[place_]->place_ = place_;
    graphics.pop_back();
    SetLayoutDirty();
}

void Graphic::OnRectChanged() { SetVerticesDirty(); }

void Graphic::SetColor(Color color) {
    if (color == color_) return;
    color_ = color;
    SetVerticesDirty();
}

void Graphic::SetMaterial(Material* material) {
    if (material_ == material) return;
    material_ = material;
    SetMaterialDirty();
}

void Graphic::SetVerticesDirty() {
    if (!IsActiveAndEnabled()) return; // all is dirty when it becomes so
    // One entry serves both marks, so the graphic is listed only when neither is set yet.
    if (!verticesDirty_ && !materialDirty_) CanvasUpdates::Get().dirty.emplace_back(this);
    verticesDirty_ = true;
}

void Graphic::SetMaterialDirty() {
    if (!IsActiveAndEnabled()) return;
    if (!verticesDirty_ && !materialDirty_) CanvasUpdates::Get().dirty.emplace_back(this);
    materialDirty_ = true;
}

void Graphic::SetLayoutDirty() {
    if (GetNode()) MarkLayout(*GetNode());
}

void Graphic::Rebuild() {
    // Cleared before the work, so that a mark made during it lists the graphic again. They are
    // cleared for an inactive graphic too; a mark left standing would keep it off the list once it
    // is enabled again.
    const bool vertices = std::exchange(verticesDirty_, false), material = std::exchange(materialDirty_, false);
    if (!IsActiveAndEnabled()) return;
    CanvasRenderer& renderer = GetRenderer();
    if (material) renderer.SetMaterial(material_.Get());
    if (!vertices || renderer.isGiven_) return;
    renderer.mesh_.Clear();
    PopulateMesh(renderer.mesh_);
    const auto& components = GetNode()->Components();
    for (std::size_t i = 0; i < components.size(); ++i) // a modifier may add components
        if (auto* modifier = dynamic_cast<MeshModifier*>(components[i]);
            modifier && components[i]->IsActiveAndEnabled())
            modifier->ModifyMesh(renderer.mesh_);
}

void Graphic::PopulateMesh(UiMesh& mesh) { mesh.AddRect(GetRectTransform().GetRect(), color_); }

// ---- fades

void Graphic::CrossFadeAlpha(float alpha, float seconds, bool ignoreTimeScale) {
    Color to = GetRenderer().color;
    to.a = alpha;
    StartFade(to, seconds, ignoreTimeScale);
}

void Graphic::CrossFadeColor(Color color, float seconds, bool ignoreTimeScale, bool useAlpha) {
    if (!useAlpha) color.a = GetRenderer().color.a;
    StartFade(color, seconds, ignoreTimeScale);
}

void Graphic::StartFade(Color to, float seconds, bool ignoreTimeScale) {
    // A running fade is already listed, and a second entry would step it twice in a frame. The new
    // fade starts from the color reached so far.
    if (!fade_.running) CanvasUpdates::Get().fading.emplace_back(this);
    fade_ = {GetRenderer().color, to, 0, seconds, ignoreTimeScale, true};
    // Without a duration the color is there at once; the entry stays until the next StepFade,
    // which finds a share of 1 and ends it.
    if (seconds <= 0) GetRenderer().color = to;
}

bool Graphic::StepFade() {
    fade_.elapsed += fade_.ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta();
    const float share = fade_.seconds > 0 ? fade_.elapsed / fade_.seconds : 1;
    GetRenderer().color = Lerp(fade_.from, fade_.to, share);
    // The same answer clears the running flag and tells EachFrame to drop the entry, so the two
    // stay in step.
    return fade_.running = share < 1;
}

// ---- kinds of graphics

void Image::SetSprite(Sprite* sprite) {
    if (sprite_ == sprite) return;
    sprite_ = sprite;
    SetAllDirty();
}

void Image::SetFillAmount(float amount) {
    // Clamped before the comparison, so that 1.5 on a full image changes nothing.
    amount = base::Clamp01(amount);
    if (amount == fillAmount_) return;
    fillAmount_ = amount;
    SetVerticesDirty();
}

void Image::SetNativeSize() {
    if (sprite_) GetRectTransform().SetSize(sprite_->size);
}

void Image::PopulateMesh(UiMesh& mesh) {
    base::Rect place = GetRectTransform().GetRect();
    // Filling shortens the place and the part of the texture alike, so the picture is cut off and
    // not squeezed: 0.25 of a width of 200 leaves 50, with a uv width of 0.25. As x and y stay, it
    // grows from the left or from the bottom.
    base::Rect uv{0, 0, 1, 1};
    // circles are recorded as their amount only
    if (type == Type::Filled && fillMethod == Fill::Horizontal) place.width *= uv.width = fillAmount_;
    if (type == Type::Filled && fillMethod == Fill::Vertical) place.height *= uv.height = fillAmount_;
    mesh.AddRect(place, GetColor(), uv);
}

void RawImage::SetTexture(Texture* texture) {
    if (texture_ == texture) return;
    texture_ = texture;
    // The mesh holds no texture, so the vertices need not be built again.
    SetMaterialDirty();
}

void RawImage::PopulateMesh(UiMesh& mesh) { mesh.AddRect(GetRectTransform().GetRect(), GetColor(), uvRect); }

// PassesFilters asks this for graphics on and below the node, so a point outside the rectangle
// misses them too. Without a rectangle nothing is held back.
bool Mask::TakesHit(Vec2 screenPoint, const Camera* camera) {
    const RectTransform* rect = GetNode()->GetRect();
    return !rect || rect->ContainsScreenPoint(screenPoint, camera);
}

} // namespace engine
