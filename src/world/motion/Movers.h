#pragma once

#include "common/objects/CallBack.h"
#include "common/time/TimeActionBase.h"
#include "engine/core/Node.h"

namespace engine {
class CharacterController;
}

/// Runs timed moves on its node, the latest first.
class MoveObject : public engine::Component, public ILocalTime {
    using Vec3 = base::Vec3;

public:
    MoveObject() { Wants(EachFrame); }

    bool endDestroy = false; // the component goes when no move is left

    void AddMove(std::shared_ptr<TimeActionBase> move, CallBack endCall = {});
    void AddBezier3MoveMove(Vec3 start, Vec3 middle, Vec3 end, float speed);
    void AddRigidbodyCastMoveByHeight(Vec3 start, Vec3 end, float height, float gravity);
    /// The height is that share of the distance.
    void AddRigidbodyCastMoveAutoHeight(Vec3 start, Vec3 end, float heightValue, float gravity);
    void AddControllerPhyscisMove(Vec3 start, Vec3 end, float time, float gravity, float ariDamp, CallBack endCall);
    void CalearMove() { moveActions.clear(); }

    float TimeScale() const override { return localTimeScale; }
    void SetLocalTimeScale(float scale) override;

private:
    void OnFrame() override;
    void AddThrow(Vec3 force, float gravity);

    struct Entry {
        std::shared_ptr<TimeActionBase> move;
        CallBack finishCall;
    };
    std::vector<Entry> moveActions;
    float localTimeScale = 1;
};

/// Flies its node in an arc from one point to another, along the node's own axes.
class Parabola : public engine::Component {
public:
    using ParabolaHandle = base::Delegate<void(Parabola& parabola, const base::VariantList& pars)>;

    Parabola() { Wants(EachFixedStep); }
    /// Null, with a warning, without a node.
    static Parabola* CreateParabola(engine::Node* target, base::Vec3 startPos, base::Vec3 endPos);

    /// Gravity that pulls down is negative.
    void SetParams(float fTime, float gSpeed);
    /// For the landing.
    void AddHandle(ParabolaHandle OnHandle, base::VariantList par);
    /// On request the node goes when it has landed.
    void StartParabola(bool autoDestroy);

    base::Vec3 startPoint, endPoint;

private:
    void OnFixedStep() override;

    float flyTime = 3, gravitySpeed = -10, dTime = 0;
    base::Vec3 speed;
    bool isAutoDestroy = false, isFlying = false;
    ParabolaHandle onCallBack;
    base::VariantList pars;
};

/// Moves a controller once, late in the frame.
class LateMove : public engine::Component {
public:
    LateMove() { Wants(EachLateFrame); }

    base::Ref<engine::CharacterController> controller;
    void SetDelta(base::Vec3 delta) { _delta = delta; }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("controller", controller);
    }

private:
    void OnLateFrame() override;

    base::Vec3 _delta;
};

/// Passes on the IK passes of the animator beside it, with the layer.
class IKMove : public engine::Component {
public:
    base::Delegate<void(int)> OnIKMove;

private:
    void OnIkPass(int layer) override { OnIKMove(layer); }
};

/// Templates may carry it; it does nothing.
class MotionMoveToPoint : public engine::Component {};
