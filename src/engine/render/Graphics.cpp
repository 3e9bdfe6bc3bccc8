/*
 * Lends out temporary textures and records draws and gizmo lines instead of showing them. A
 * texture moves from free to taken when it is lent, and back when it is returned. The recorders
 * are optional lists: while one is empty of a list, its draw calls leave no trace.
 */
#include "engine/render/Graphics.h"

#include "base/Statics.h"

namespace engine {

namespace {

/// Effects ask for the same few sizes in every frame, so the textures are kept.
struct Temporaries {
    // A texture is in one list at a time; free runs from the longest returned to the latest.
    std::vector<Ref<RenderTexture>> taken, free;
};
Temporaries& Kept() {
    static base::StaticSlot<Temporaries, base::ResetStage::Engine> slot;
    return slot.Get();
}
constexpr std::size_t MostFree = 16;

} // namespace

RenderTexture* RenderTexture::Temporary(int width, int height, int depthBits, TextureFormat format) {
    auto& [taken, free] = Kept();
    // All four properties must match exactly, since a larger texture doesn't serve for a smaller
    // one.
    const auto fitting = std::find_if(free.begin(), free.end(), [&](const Ref<RenderTexture>& t) {
        return t && t->width == width && t->height == height && t->depthBits == depthBits && t->format == format;
    });
    if (fitting == free.end()) {
        taken.push_back(NewAsset<RenderTexture>(width, height, depthBits, format));
    } else {
        taken.push_back(*fitting);
        free.erase(fitting);
    }
    return taken.back().Get();
}

void RenderTexture::GiveBack(Ref<RenderTexture> texture) {
    auto& [taken, free] = Kept();
    // Null and textures that aren't taken are ignored, so giving one back twice can't put it in
    // free twice.
    if (!texture || std::erase(taken, texture) == 0) return;
    free.push_back(texture);
    // The 17th free texture pushes out the one that was returned first.
    if (free.size() <= MostFree) return;
    DestroyNow(free.front());
    free.erase(free.begin());
}

int RenderTexture::TemporaryCount() { return static_cast<int>(Kept().taken.size()); }

void Graphics::Draw(Texture* source, RenderTexture* target, Material* material, int pass) {
    // The values are copied here, so later changes to the material don't alter what was recorded.
    if (auto& recorder = Recorder())
        recorder->push_back({source, target, material, pass, material ? *material : ShaderValues()});
}

std::optional<std::vector<Graphics::Drawing>>& Graphics::Recorder() {
    static base::StaticSlot<std::optional<std::vector<Drawing>>, base::ResetStage::Engine> slot;
    return slot.Get();
}

namespace {
struct GizmoState {
    base::Color color{1, 1, 1, 1};
    std::optional<std::vector<Gizmos::Line>> recorder;
};
base::StaticSlot<GizmoState, base::ResetStage::Engine> gizmos;
} // namespace

void Gizmos::SetColor(base::Color color) { gizmos.Get().color = color; }

void Gizmos::DrawLine(Vec3 from, Vec3 to) {
    if (auto& recorder = Recorder()) recorder->push_back({from, to, gizmos.Get().color});
}

std::optional<std::vector<Gizmos::Line>>& Gizmos::Recorder() { return gizmos.Get().recorder; }

} // namespace engine
