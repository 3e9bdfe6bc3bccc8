#pragma once

#include "engine/core/Component.h"

namespace engine {

class Camera;

enum class CanvasMode { Overlay = 0, Camera = 1, World = 2 };

/// The ground that graphics lie on. One without another canvas above it covers the screen, unless it stands in the
/// world: it sets size, scale and place of its node by itself. On an overlay canvas a unit of the world is a pixel.
class Canvas : public Component {
public:
    CanvasMode mode = CanvasMode::Overlay;
    Ref<Camera> worldCamera; // without one the camera mode is the overlay mode
    float planeDistance = 100;
    /// Of canvases below others only where they override it.
    int sortingOrder = 0;
    bool overrideSorting = false;

    bool IsRoot() const { return !Outer(); }
    Canvas* Root() const;
    /// Pixels for each unit of the canvas.
    float ScaleFactor() const;
    /// The camera that shows it; null for an overlay canvas.
    Camera* GetCamera() const;
    /// What it is sorted by.
    int ActualOrder() const;

    /// Brings all canvases up to date at once: sizes, layouts and the meshes of graphics. Else it happens at the end of
    /// each frame.
    static void UpdateAll();

    struct Hit {
        Node* node = nullptr;
        engine::Camera* camera = nullptr;
    };
    /// The uppermost graphic under a screen point, of canvases with a GraphicRaycaster.
    static Hit HitAt(Vec2 screenPoint);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("mode", mode);
        v("worldCamera", worldCamera);
        v("planeDistance", planeDistance);
        v("sortingOrder", sortingOrder);
        v("overrideSorting", overrideSorting);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void End() override;

private:
    friend class CanvasUpdates;
    /// Covers the screen.
    void Fit();
    /// What lies below may have another canvas now.
    void Changed();
    Canvas* Outer() const;

    float scaleFactor_ = 1;
};

/// Chooses how large the units of its canvas are.
class CanvasScaler : public Component {
public:
    enum class Mode { ConstantPixelSize = 0, ScaleWithScreenSize = 1 };
    /// What becomes of a screen of another shape than the reference: the scale follows the width, the height or
    /// something between (`match`), or the canvas never gets smaller, or never larger, than the reference.
    enum class Match { WidthOrHeight = 0, Expand = 1, Shrink = 2 };

    Mode mode = Mode::ConstantPixelSize;
    Match screenMatchMode = Match::WidthOrHeight;
    float scaleFactor = 1;
    Vec2 referenceResolution{800, 600};
    float match = 0; // 0 follows the width, 1 the height

    float ScaleFor(Vec2 screen) const;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("mode", mode);
        v("screenMatchMode", screenMatchMode);
        v("scaleFactor", scaleFactor);
        v("referenceResolution", referenceResolution);
        v("match", match);
    }
};

/// Fades, or switches off, everything below it.
class CanvasGroup : public Component {
public:
    bool ignoreParentGroups = false;

    float Alpha() const { return alpha_; }
    void SetAlpha(float alpha) { Set(alpha, interactable_, blocksRaycasts_); }
    bool Interactable() const { return interactable_; }
    void SetInteractable(bool interactable) { Set(alpha_, interactable, blocksRaycasts_); }
    bool BlocksRaycasts() const { return blocksRaycasts_; }
    void SetBlocksRaycasts(bool blocks) { Set(alpha_, interactable_, blocks); }

    /// False when a group at or above the node forbids it.
    static bool IsInteractable(const Node& node);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("alpha", alpha_);
        v("interactable", interactable_);
        v("blocksRaycasts", blocksRaycasts_);
        v("ignoreParentGroups", ignoreParentGroups);
    }

private:
    void Set(float alpha, bool interactable, bool blocksRaycasts);
    float alpha_ = 1;
    bool interactable_ = true, blocksRaycasts_ = true;
};

/// Lets the graphics of the canvas beside it take hits.
class GraphicRaycaster : public Component {};

} // namespace engine
