#pragma once

#include "engine/core/Component.h"
#include "engine/render/Material.h"

namespace engine {

/// Shows something with materials, one for each part. A slot may be empty.
class Renderer : public Component {
public:
    ~Renderer() override;

    // Recorded only.
    int sortingOrder = 0;
    bool castShadows = true, receiveShadows = true;
    int lightmapIndex = -1;
    base::Vec4 lightmapScaleOffset{1, 1, 0, 0};

    using MaterialList = std::vector<Ref<Material>>;
    /// As they stand in the slots.
    const MaterialList& SharedMaterials() const { return materials_; }
    void SetSharedMaterials(MaterialList materials) { materials_ = std::move(materials); }
    /// The first slot.
    Material* SharedMaterial() const { return materials_.empty() ? nullptr : materials_[0].Get(); }
    void SetSharedMaterial(Material* material);

    /// Copies that only this renderer has, so that they can be changed without changing others. They take the places of
    /// the materials that they were made from, and go with the renderer.
    const MaterialList& OwnMaterials();
    Material* OwnMaterial() { return OwnMaterials().empty() ? nullptr : materials_[0].Get(); }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("sortingOrder", sortingOrder);
        v("castShadows", castShadows);
        v("receiveShadows", receiveShadows);
        v("lightmapIndex", lightmapIndex);
        v("lightmapScaleOffset", lightmapScaleOffset);
        v("materials", materials_);
    }

protected:
    Renderer() = default;

private:
    Material* OwnCopy(Material& source);
    bool IsShown(const Ref<Material>& material) const;

    struct Copy {
        Ref<Material> source, copy;
    };
    MaterialList materials_;
    std::vector<Copy> copies_;
};

class MeshRenderer : public Renderer {};

/// Names the mesh that the renderer beside it shows.
class MeshFilter : public Component {
public:
    Ref<Mesh> sharedMesh;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("sharedMesh", sharedMesh);
    }
};

class SkinnedMeshRenderer : public Renderer {
public:
    Ref<Mesh> sharedMesh;
    bool updateWhenOffscreen = false;
    bool motionVectors = true;

    template<class V>
    void Fields(V& v) {
        Renderer::Fields(v);
        v("sharedMesh", sharedMesh);
        v("updateWhenOffscreen", updateWhenOffscreen);
        v("motionVectors", motionVectors);
    }
};

class SpriteRenderer : public Renderer {
public:
    Ref<Sprite> sprite;
    base::Color color{1, 1, 1, 1};

    template<class V>
    void Fields(V& v) {
        Renderer::Fields(v);
        v("sprite", sprite);
        v("color", color);
    }
};

/// A ribbon through points, whose width and colour change evenly from the first to the last.
class LineRenderer : public Renderer {
public:
    bool useWorldSpace = true;
    std::vector<Vec3> points{2};
    float startWidth = 1, endWidth = 1;
    base::Color startColor{1, 1, 1, 1}, endColor{1, 1, 1, 1};

    void SetPointCount(int count) { points.resize(static_cast<std::size_t>(std::max(count, 0))); }
    void SetPoint(int index, Vec3 point) { base::At(points, index) = point; }

    template<class V>
    void Fields(V& v) {
        Renderer::Fields(v);
        v("useWorldSpace", useWorldSpace);
        v("points", points);
        v("startWidth", startWidth);
        v("endWidth", endWidth);
        v("startColor", startColor);
        v("endColor", endColor);
    }
};

/// A ribbon along the way of its node.
class TrailRenderer : public Renderer {
public:
    float time = 5; // seconds until a piece is gone

    void Clear() { ++clearCount_; }
    int ClearCount() const { return clearCount_; }

    template<class V>
    void Fields(V& v) {
        Renderer::Fields(v);
        v("time", time);
    }

private:
    int clearCount_ = 0;
};

/// A softer trail, which fades as a whole.
class SmoothTrail : public Component {
public:
    float alpha = 1;
    bool emit = true;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("alpha", alpha);
        v("emit", emit);
    }
};

} // namespace engine
