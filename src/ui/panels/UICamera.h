#pragma once

#include "base/Tracked.h"
#include "engine/canvas/Canvas.h"
#include "engine/render/Camera.h"

#include <memory>

class TouchAndMouseInput;
class UAutoMask;
namespace Utils {
class DelayTimer;
}

/// One of the client's two cameras, with the canvas that it shows. Both hang below the client's node "Main" and come
/// from templates that are built into the program, where the scene doesn't have them.
class BaseCamera : public base::Tracked {
public:
    virtual ~BaseCamera() = default;
    virtual void Init();
    virtual void Update() {}
    void OnDestroy() const;

    /// 1 on screens as wide as 16:9 and wider, more on higher ones.
    static float GetFOVScale();

    base::Ref<engine::Camera> camera;
    base::Ref<engine::Canvas> canvas;
    base::Ref<engine::Node> CanvasTrans, CameraTrans;

protected:
    /// The node of that name; null, with an error in the log, when its template is missing.
    static engine::Node* FindOrMake(const char* name, const char* path);
};

/// Shows the panels, and watches the touches: the game draws less while there are none.
class UICamera final : public BaseCamera {
public:
    UICamera();
    ~UICamera() override;
    /// That of the application; null before its start.
    static UICamera* Current();
    /// Where a place among the panels lies on their canvas; zero before the start.
    static base::Vec2 PlaceOnCanvas(base::Vec3 place);

    void Init() override;
    void Update() override;

    /// From sizes on the canvas to those of things in the world that are shown among the panels.
    float GetScaleFactor() const;
    /// Takes the present size of the screen for its full one.
    void InitReslution();
    /// Sets the screen to a share of that: half of it at least with force, else 0.7.
    void SetScreenReslution(float aspect, bool force);
    void ResetReslution();

    /// The dimming of the power saving mode.
    void FadeAutoMask(bool fade);
    bool IsFade() const { return isFade; }
    /// The time until that mode counts from now.
    static void ResetPowerSavingMode();
    void MatchScreen(bool isMatch);

private:
    void InitCamera();
    void OnTouch(base::Vec2 position);
    void OnHold(base::Vec2 /*position*/, base::Vec2 /*delta*/) { CleanupTimer(); }
    void AutoDelaySleep();
    void CleanupTimer();

    std::unique_ptr<TouchAndMouseInput> uiTouch;
    base::Ref<UAutoMask> uAutoMask;
    std::shared_ptr<Utils::DelayTimer> _autoRrameDelay;
    int landed_ = 0; // the frame in which the followed finger went down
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
