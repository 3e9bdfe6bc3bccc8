#pragma once

#include "base/Enums.h"
#include "common/objects/BaseKemoBehaviour.h"

// Small components that templates carry and that run by themselves.

namespace engine {
class Animation;
}

/// Faces the main camera.
class LookAtCamera : public Com::Base::BaseKemoBehaviour {
public:
    LookAtCamera() { Wants(EachFrame); }

private:
    void OnFrame() final;
    virtual void Face(base::Vec3 camera);

    base::Ref<engine::Node> camTrans;
};

/// Faces the main camera, but stays upright.
class LookAtCameraY final : public LookAtCamera {
    void Face(base::Vec3 camera) override;
};

#define TWEEN_AXES(X_) X_(None, 0) X_(X, 1) X_(Y, 2) X_(Z, 3)
BASE_ENUM(TweenAxisType, int, TWEEN_AXES)

/// Moves along one axis of its parent and turns about one: back and forth, or ever on.
class TransformTween final : public Com::Base::BaseKemoBehaviour {
public:
    using AxisType = TweenAxisType;

    TransformTween() { Wants(EachFrame); }

    AxisType rotType = AxisType::Y, moveType = AxisType::Y;
    float rotateSpeed = 10, moveSpeed = 0.5f;
    float Angle = 90, Distance = 2; // the present targets
    bool isRotLoop = true, isMoveLoop = true;
    bool isStart = true;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("rotType", rotType);
        v("rotateSpeed", rotateSpeed);
        v("Angle", Angle);
        v("isRotLoop", isRotLoop);
        v("moveType", moveType);
        v("moveSpeed", moveSpeed);
        v("Distance", Distance);
        v("isMoveLoop", isMoveLoop);
        v("isStart", isStart);
    }

private:
    void OnAdded() override { SetPositon(), SetRotation(); }
    void OnFrame() override;
    // Choose the next targets.
    void SetPositon();
    void SetRotation();

    base::Vec3 Pos;
    base::Quat Quat;
};

/// Starts a clip as a loop at any point, so that the copies of a template don't move in step.
class AnimationRandomStartTime final : public Com::Base::BaseKemoBehaviour {
public:
    base::Ref<engine::Animation> animationCom;
    std::string animationName;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("animationCom", animationCom);
        v("animationName", animationName);
    }

private:
    void OnFirstFrame() override;
};
