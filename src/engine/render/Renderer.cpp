#include "engine/render/Renderer.h"

namespace engine {

Renderer::~Renderer() {
    for (const Copy& own : copies_) DestroyNow(own.copy);
}

void Renderer::SetSharedMaterial(Material* material) {
    if (materials_.empty()) materials_.emplace_back();
    materials_[0] = material;
}

bool Renderer::IsShown(const Ref<Material>& material) const {
    return std::find(materials_.begin(), materials_.end(), material) != materials_.end();
}

const Renderer::MaterialList& Renderer::OwnMaterials() {
    for (Ref<Material>& material : materials_) {
        const auto isOwn = [&](const Copy& own) { return own.copy == material; };
        if (material && std::none_of(copies_.begin(), copies_.end(), isOwn)) material = OwnCopy(*material);
    }
    return materials_;
}

// Overlays come and go all the time. So a copy that was taken off serves again when its source comes back, and goes
// when that is gone for good.
Material* Renderer::OwnCopy(Material& source) {
    std::erase_if(copies_, [&](const Copy& own) {
        if (own.source || IsShown(own.copy)) return false;
        DestroyNow(own.copy);
        return true;
    });
    for (const Copy& own : copies_) {
        if (own.source != &source || !own.copy || IsShown(own.copy)) continue;
        own.copy->CopyFrom(source);
        return own.copy.Get();
    }
    copies_.push_back({&source, source.Copy()});
    return copies_.back().copy.Get();
}

} // namespace engine
