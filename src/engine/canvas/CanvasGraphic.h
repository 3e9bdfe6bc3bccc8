#pragma once

#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"
#include "engine/render/Material.h"

#include <vector>

namespace engine {

struct UiVertex {
    Vec3 position; // in the space of the graphic's node
    base::Color color{1, 1, 1, 1};
    Vec2 uv;
};

/// The mesh of a graphic while it is made.
struct UiMesh {
    std::vector<UiVertex> vertices;
    std::vector<int> triangles; // three places in `vertices` each

    void Clear() { vertices.clear(), triangles.clear(); }
    /// Corners: upper left, upper right, lower right, lower left.
    void AddQuad(const UiVertex (&corners)[4]);
    void AddRect(const base::Rect& place, base::Color color, const base::Rect& uv = {0, 0, 1, 1});
    void AddTriangle(int a, int b, int c);
    /// One vertex for each corner of each triangle, six for a quad.
    std::vector<UiVertex> Corners() const;
};

/// What of a graphic has reached its canvas.
class CanvasRenderer : public Component {
public:
    /// From then on the graphic makes none.
    void SetMesh(const Mesh& mesh);
    const UiMesh& GetMesh() const { return mesh_; }
    void SetMaterial(Material* material) { material_ = material; }
    Material* GetMaterial() const { return material_.Get(); }
    /// Colours everything once more; what fades move.
    base::Color color{1, 1, 1, 1};

private:
    friend class Graphic;
    UiMesh mesh_;
    bool isGiven_ = false; // by SetMesh
    Ref<Material> material_;
};

/// A component that changes the mesh of the graphic beside it.
class MeshModifier {
public:
    virtual ~MeshModifier() = default;
    virtual void ModifyMesh(UiMesh& mesh) = 0;
};

/// A component that decides where graphics beside and below it take hits.
class RaycastFilter {
public:
    virtual ~RaycastFilter() = default;
    virtual bool TakesHit(Vec2 screenPoint, const Camera* camera) = 0;
};

/// Something visible on a canvas, filling the rectangle of its node. What it shows is made anew at the end of a frame
/// in which it was marked.
class Graphic : public Component {
public:
    bool raycastTarget = true;

    base::Color GetColor() const { return color_; }
    void SetColor(base::Color color);
    Material* GetMaterial() const { return material_.Get(); }
    void SetMaterial(Material* material);

    /// The nearest canvas above; null when there is none.
    Canvas* GetCanvas() const;
    RectTransform& GetRectTransform() const;
    /// Added when it is missing.
    CanvasRenderer& GetRenderer();

    virtual void SetVerticesDirty();
    virtual void SetMaterialDirty();
    /// The graphic wants another size.
    virtual void SetLayoutDirty();
    void SetAllDirty() { SetLayoutDirty(), SetVerticesDirty(), SetMaterialDirty(); }

    /// Moves the renderer's colour there. Another call takes over from the last one.
    void CrossFadeAlpha(float alpha, float seconds, bool ignoreTimeScale);
    void CrossFadeColor(base::Color color, float seconds, bool ignoreTimeScale, bool useAlpha);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("color", color_);
        v("material", material_);
        v("raycastTarget", raycastTarget);
    }

protected:
    Graphic() = default;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

    /// A plain rectangle, where a class makes nothing else.
    virtual void PopulateMesh(UiMesh& mesh);

private:
    friend class CanvasUpdates;
    void Rebuild();
    /// False when the fade is over.
    bool StepFade();
    void StartFade(base::Color to, float seconds, bool ignoreTimeScale);

    struct Fade {
        base::Color from, to;
        float elapsed = 0, seconds = 0;
        bool ignoreTimeScale = false;
        bool running = false;
    };

    base::Color color_{1, 1, 1, 1};
    Ref<Material> material_;
    Ref<CanvasRenderer> renderer_;
    Fade fade_;
    mutable Ref<Canvas> canvas_;
    mutable unsigned canvasVersion_ = 0;
    std::size_t place_ = 0; // among the enabled ones
    bool verticesDirty_ = false, materialDirty_ = false;
};

/// A graphic that masks above it can cut.
class MaskableGraphic : public Graphic {
public:
    bool maskable = true;

    template<class V>
    void Fields(V& v) {
        Graphic::Fields(v);
        v("maskable", maskable);
    }
};

/// Takes hits and shows nothing.
class EmptyGraphic : public MaskableGraphic {
protected:
    void PopulateMesh(UiMesh&) override {}
};

/// Draws pictures of an atlas, as a mesh that others give its renderer.
class SpriteGraphic : public EmptyGraphic {
public:
    Ref<SpriteAtlas> atlas;

    template<class V>
    void Fields(V& v) {
        EmptyGraphic::Fields(v);
        v("atlas", atlas);
    }
};

class Image : public MaskableGraphic {
public:
    enum class Type { Simple = 0, Sliced = 1, Tiled = 2, Filled = 3 };
    enum class Fill { Horizontal = 0, Vertical = 1, Radial90 = 2, Radial180 = 3, Radial360 = 4 };

    Type type = Type::Simple;
    Fill fillMethod = Fill::Horizontal;

    Sprite* GetSprite() const { return sprite_.Get(); }
    void SetSprite(Sprite* sprite);
    float FillAmount() const { return fillAmount_; }
    void SetFillAmount(float amount);
    /// The rectangle becomes as large as the sprite.
    void SetNativeSize();

    template<class V>
    void Fields(V& v) {
        MaskableGraphic::Fields(v);
        v("sprite", sprite_);
        v("type", type);
        v("fillMethod", fillMethod);
        v("fillAmount", fillAmount_);
    }

protected:
    void PopulateMesh(UiMesh& mesh) override;

private:
    Ref<Sprite> sprite_;
    float fillAmount_ = 1;
};

class RawImage : public MaskableGraphic {
public:
    Texture* GetTexture() const { return texture_.Get(); }
    void SetTexture(Texture* texture);
    base::Rect uvRect{0, 0, 1, 1};

    template<class V>
    void Fields(V& v) {
        MaskableGraphic::Fields(v);
        v("texture", texture_);
        v("uvRect", uvRect);
    }

protected:
    void PopulateMesh(UiMesh& mesh) override;

private:
    Ref<Texture> texture_;
};

/// Cuts what lies below its node to the node's rectangle; nothing outside takes hits.
class Mask : public Component, public RaycastFilter {
public:
    bool showMaskGraphic = true;
    bool TakesHit(Vec2 screenPoint, const Camera* camera) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("showMaskGraphic", showMaskGraphic);
    }
};
class RectMask2D : public Mask {};

} // namespace engine
