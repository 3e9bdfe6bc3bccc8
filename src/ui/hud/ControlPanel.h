#pragma once

#include "ui/panels/BaseUI.h"

#include <memory>

class TouchAndMouseInput;

/// The joystick. It comes to where a finger goes down beside the widgets, and steers the main player in every frame
/// until the finger goes up.
class ControlPanel final : public BaseUI {
public:
    ControlPanel();
    ~ControlPanel() override;

    void Initialize() override;
    /// Listens to the finger and shows, or neither.
    void InitListener(bool isShow);
    /// No direction outlasts this, but a finger that steers already goes on.
    void SetRender(bool isShow) override;
    void ShowJoystick(bool active);

    /// Of length 1, or zero.
    base::Vec2 GetCurrentDirection() const { return m_currentDir; }
    /// 0 at rest, 1 at the rim.
    float GetCurrentDistance() const { return m_currentDistance / m_radius; }
    /// The direction times `m_radiusP`, which it stays until the next frame.
    base::Vec3 GetCurrentDirectionValue();
    /// As the game camera sees it, not laid on the ground. Zero outside the world.
    base::Vec3 GetCurrentGameDirection3D() const;

    /// As if the finger had gone up.
    void InterruptTouch();
    /// The base comes under the stick.
    void ResetControl();
    void DoReset() { ResetControl(); }
    /// Takes the direction back from the main player.
    void FadeOut();
    TouchAndMouseInput& Touch() const { return *touch; }

    float offsetX = 140, offsetY = 140; // its resting place, from the lower left
    float m_radius = 1;                 // how far the stick goes, in the world of the UI camera
    float m_radiusP = 1;

    template<class V>
    void Fields(V& v) {
        BaseUI::Fields(v);
        v("offsetX", offsetX);
        v("offsetY", offsetY);
        v("m_radius", m_radius);
        v("m_radiusP", m_radiusP);
    }

protected:
    void OnFrame() override;

private:
    void OnJoystickStart(base::Vec2 pos);
    void OnJoystickHold(base::Vec2 pos, base::Vec2 delta);
    void OnJoystickEnd(base::Vec2 pos);
    void FadeIn();
    void ResetPos(base::Vec2 pos);
    void SetCurrentPos(base::Vec2 pos);
    void SetEndPos();
    void Rest();

    base::Vec2 m_currentDir;
    float m_currentDistance = 0;
    base::Ref<engine::Node> m_panel, m_buttonTrans, m_backTrans;
    std::unique_ptr<TouchAndMouseInput> touch;
};
