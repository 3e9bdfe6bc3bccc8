#pragma once

#include "base/Tracked.h"
#include "engine/canvas/Canvas.h"
#include "engine/render/Camera.h"

/// One of the client's two cameras, with the canvas that it shows. Both hang below the client's node "Main" and come
/// from templates that are built into the program, where the scene doesn't have them.
class BaseCamera : public base::Tracked {
public:
    virtual ~BaseCamera() = default;
    virtual void Init() = 0;

    /// 1 on screens as wide as 16:9 and wider, more on higher ones.
    static float GetFOVScale();

    base::Ref<engine::Camera> camera;
    base::Ref<engine::Canvas> canvas;
    base::Ref<engine::Node> CanvasTrans, CameraTrans;

protected:
    /// The node of that name; null, with an error in the log, when its template is missing.
    static engine::Node* FindOrMake(const char* name, const char* path);
};

/// Shows the panels.
class UICamera final : public BaseCamera {
public:
    /// That of the application; null before its start.
    static UICamera* Current();
    void Init() override;

    /// From sizes on the canvas to those of things in the world that are shown among the panels.
    float GetScaleFactor() const;
    /// Sets the screen to a share of its size: half of it at least with force, else 0.7.
    void SetScreenReslution(float aspect, bool force);
    void ResetReslution();

    /// The dimming of the power saving mode.
    void FadeAutoMask(bool fade) { isFade = fade; }
    bool IsFade() const { return isFade; }
    void MatchScreen(bool /*isMatch*/) {} // Stand-in: the mask's
    void ResetPowerSavingMode() {}        // Stand-in: the battery job's reset

private:
    int DefaultWidth = 0, DefaultHeight = 0;
    float mAspect = 1;
    bool isFade = false;
};

namespace Com::Cameras {

/// Shows the world, with the canvas of what hangs there: names, numbers.
class GameCamera final : public BaseCamera {
public:
    void Init() override;
    void Reset();
};

} // namespace Com::Cameras
