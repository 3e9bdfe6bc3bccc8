#pragma once

#include "engine/canvas/Widgets.h"

namespace engine {
class Camera;
}

// The game's own names for a toggle and its group: templates and scripts tell them from the plain ones.
class UToggle final : public engine::Toggle {};
class UToggleGroup final : public engine::ToggleGroup {};

/// Lets a finger turn the model that is the first child of its node.
class UIModelContrl final : public engine::Component {
public:
    float rotSpeed = 45; // degrees for each pixel and second

    UIModelContrl() { Wants(EachFrame); }
    /// Dragging begins where the point lies on a body among the panels.
    void StartDragModel(base::Vec3 screenPos);
    void DragRotationModel();
    void EndDragModel();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("rotSpeed", rotSpeed);
    }

protected:
    void OnAdded() override;
    void OnFrame() override;

private:
    bool canDrag = false;
    base::Ref<engine::Camera> uiCamera;
    base::Ref<engine::Node> targetGo;
};

/// Keeps a rectangle as wide as one other, and as high as another.
class UIFixSize final : public engine::Component {
public:
    UIFixSize() { Wants(EachFrame); }
    void SetWidth(engine::RectTransform* width_tran);
    void SetHeight(engine::RectTransform* height_tran);
    void FixHeight();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("m_HeightTran", m_HeightTran);
        v("m_WidthTran", m_WidthTran);
        v("m_OwnerTran", m_OwnerTran);
    }

protected:
    void OnFrame() override { FixHeight(); }

private:
    base::Ref<engine::RectTransform> m_HeightTran, m_WidthTran;
    base::Ref<engine::RectTransform> m_OwnerTran; // none: its own
};

/// For the events of widgets, which call it by name.
class UIEventFunc final : public engine::Component {
public:
    void SetActiveReverse(bool bo) { GetNode()->SetActive(!bo); }
};

namespace Client {

/// Makes the button beside it ask the scripts for the rules that have the name of its node.
class ButtonRule final : public engine::Component {
protected:
    void OnFirstFrame() override;

private:
    void OnClick();
};

} // namespace Client
