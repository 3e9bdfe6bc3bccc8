#pragma once

#include "common/nodes/TransformObject.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectComponent.h"

/// Clears trails, so that none is drawn from the effect's last place to its next.
class TrailRenderEnable final : public EffectComponent {
public:
    void OnRelease() override;

    std::vector<base::Ref<engine::TrailRenderer>> tr;
    // Templates have them; nothing reads them.
    std::vector<float> time;
    std::vector<base::Ref<engine::Node>> parent;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("tr", tr);
        v("time", time);
        v("parent", parent);
    }
};

/// A short flash: of a shield that is hit.
class EffectHighLight final : public EffectComponent {
public:
    EffectHighLight() { Wants(EachFrame); }
    void StartHighLight();
    void OnSpwan() override;

    float HighTime = 0.05f;
    base::Color HighColor, StartColor{1, 1, 1, 1};
    base::Ref<engine::Renderer> Renderer;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("HighTime", HighTime);
        v("HighColor", HighColor);
        v("StartColor", StartColor);
        v("Renderer", Renderer);
    }

private:
    void OnFrame() override;
    void Show(base::Color color);

    float mStartTime = 0;
    bool isHighLight = false;
};

/// A line through points of the world.
class LineRenderMultPoint final : public EffectComponent {
public:
    void SetPoints(std::vector<base::Vec3> points) { linerender->points = std::move(points); }

    base::Ref<engine::LineRenderer> linerender;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("linerender", linerender);
    }

private:
    void OnAdded() override;
};

/// A line between two things that move.
class LineRenderTwoPoint final : public EffectComponent {
public:
    LineRenderTwoPoint() { Wants(EachFrame); }
    void SetStartEndTrans(base::Ref<TransformObject> start, base::Ref<TransformObject> end);
    /// The first two; nothing happens with fewer.
    void SetStartEnd(const std::vector<base::Ref<TransformObject>>& ends);
    void UpdatePoint();
    void OnRelease() override;

    base::Ref<engine::LineRenderer> linerender;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("linerender", linerender);
    }

private:
    void OnAdded() override { OnRelease(); }
    void OnFrame() override { UpdatePoint(); }

    base::Ref<TransformObject> startTrans, endTrans;
};

/// The mesh of a rectangle on the ground, ahead of its node, whose border keeps its width at any size.
class RectWarning final : public EffectComponent {
public:
    void SetRange(float newWidth, float newHeight);

    base::Ref<engine::MeshFilter> filter;
    float edigeWidth = 0.1f;
    float width = 1, height = 1; // templates have them; nothing reads them

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("filter", filter);
        v("edigeWidth", edigeWidth);
        v("width", width);
        v("height", height);
    }

private:
    void CreatMesh();
    void OnDestroyed() override { engine::Destroy(mesh_); }

    float currentWidth = 1, currentHeight = 1;
    base::Ref<engine::Mesh> mesh_; // its own: that of the template is shared with other marks of other sizes
};
