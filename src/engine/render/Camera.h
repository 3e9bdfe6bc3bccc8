#pragma once

#include "engine/core/Component.h"
#include "engine/core/Matrix.h"

namespace engine {

class CommandBuffer;
class RenderTexture;
class Shader;

enum class CameraClear { Skybox = 1, Color = 2, Depth = 3, Nothing = 4 };

/// Looks along the forward axis of its node. It draws nothing, but its arithmetic is real: what is tapped, aimed at or
/// named above a head goes through it.
///
/// Screen points are pixels of its target from the lower left corner, viewport points the same from 0 to 1; their z is
/// the distance from the camera along its view, negative for points behind it.
class Camera : public Component {
public:
    float fieldOfView = 60; // upright, in degrees
    bool orthographic = false;
    float orthographicSize = 5; // half the height of the view
    float nearPlane = 0.3f, farPlane = 1000;
    float aspect = 0; // width by height; 0: that of the target

    // Recorded only.
    float depth = 0; // lower ones draw first
    int cullingMask = -1;
    CameraClear clear = CameraClear::Skybox;
    base::Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    bool depthTexture = false;
    Ref<RenderTexture> target; // none: the screen
    Ref<Shader> replacementShader;
    std::string replacementTag; // of the shaders whose place it takes
    std::vector<Ref<CommandBuffer>> afterOpaque;

    /// The first enabled one whose node has the tag "MainCamera"; null when there is none.
    static Camera* Main();

    Vec2 PixelSize() const;
    float Aspect() const;

    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const { return FromViewport(WorldToViewport(point)); }
    Vec3 ScreenToWorld(Vec3 point) const { return ViewportToWorld(ToViewport(point)); }
    /// Through the point, from the near plane on.
    base::Ray ViewportRay(Vec2 point) const;
    base::Ray ScreenRay(Vec2 point) const;

    // As shaders take them: the view runs along -z, clip space from -1 to 1.
    Matrix ViewMatrix() const;
    Matrix ProjectionMatrix() const;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("fieldOfView", fieldOfView);
        v("orthographic", orthographic);
        v("orthographicSize", orthographicSize);
        v("nearPlane", nearPlane);
        v("farPlane", farPlane);
        v("aspect", aspect);
        v("depth", depth);
        v("cullingMask", cullingMask);
        v("clear", clear);
        v("backgroundColor", backgroundColor);
        v("depthTexture", depthTexture);
        v("target", target);
        v("replacementShader", replacementShader);
        v("replacementTag", replacementTag);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    /// Half the width and height of the view at a distance.
    Vec2 HalfSizeAt(float distance) const;
    Vec3 ToViewport(Vec3 screen) const;
    Vec3 FromViewport(Vec3 viewport) const;
};

} // namespace engine
