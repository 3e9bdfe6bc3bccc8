#pragma once

#include "base/Delegate.h"
#include "engine/core/Easing.h"
#include "engine/render/Material.h"
#include "media/effects/EffectBodies.h"

// Bodies that draw a line between two nodes.

namespace engine {
class LineRenderer;
}

/// A bolt of lightning: an arc, shaken by noise. It fades out when its time is up or an end is lost.
class Lighting final : public EffectBase {
public:
    Lighting() { state = State::Live; }
    void Reborn() override;

    base::Ref<engine::Node> StartTrans, EndTrans;
    base::Vec3 PositionOffset; // at both ends, in their spaces
    int VerticleAmount = 10;   // inner points at most
    float minDis = 0.2f;       // between them
    float LightingScale = 1, Speed = 10;
    float fadeTime = 0.5f;
    float angle = 0;      // of the arc about the bolt
    float MiddHeight = 2; // of the arc
    bool heightUseLenth = false, scaleUseLength = false;
    float heightLengthValue = 0.3f, scaleLengthValue = 0.1f;
    engine::EaseType scaleEasyType = engine::EaseType::easeOutCirc; // how the noise grows from the ends
    base::Ref<engine::LineRenderer> lineRenderer;

    template<class V>
    void Fields(V& v) {
        EffectBase::Fields(v);
        v("StartTrans", StartTrans);
        v("EndTrans", EndTrans);
        v("PositionOffset", PositionOffset);
        v("VerticleAmount", VerticleAmount);
        v("minDis", minDis);
        v("LightingScale", LightingScale);
        v("Speed", Speed);
        v("fadeTime", fadeTime);
        v("angle", angle);
        v("MiddHeight", MiddHeight);
        v("heightUseLenth", heightUseLenth);
        v("heightLengthValue", heightLengthValue);
        v("scaleUseLength", scaleUseLength);
        v("scaleLengthValue", scaleLengthValue);
        v("scaleEasyType", scaleEasyType);
        v("lineRenderer", lineRenderer);
    }

private:
    void Step() override;
    void Draw();

    struct Unfaded {
        base::Ref<engine::Material> material;
        engine::ShaderValues values;
    };
    std::vector<Unfaded> unfaded_; // how it looked before its ending
};

/// Several bolts between the same ends.
class LightingCombine final : public EffectBase {
public:
    void SetStartEndTrans(base::Ref<engine::Node> start, base::Ref<engine::Node> end);
    void SetEndPosition(base::Vec3 position) { EndTrans->SetPosition(position); }
    void Reborn() override;

    base::Ref<engine::Node> StartTrans, EndTrans;
    List<Lighting> lighting;

    template<class V>
    void Fields(V& v) {
        EffectBase::Fields(v);
        v("StartTrans", StartTrans);
        v("EndTrans", EndTrans);
        v("lighting", lighting);
    }

private:
    void OnFirstFrame() override { SetStartEndTrans(StartTrans, EndTrans); }
    void Step() override;
    void OnDie() override;
};

/// A chain that flies to a target in waves, holds it, and is pulled back. It ends with that, or with its target.
class EffectConnectChain final : public EffectFadeCombine {
public:
    void MoveToTarget(base::Ref<engine::Node> target, float seconds, base::Delegate<void()> callback);
    void StartPull(float seconds);
    void Reborn() override;

    base::Ref<engine::Node> StartTrans, EndTrans, ArrowTrans;
    int VerticleAmount = 20;
    base::Ref<engine::LineRenderer> lineRenderer;
    base::Ref<engine::TrailRenderer> ArrowTrail;
    float TilingScale = 0.2f;
    float FloatForwardSpeed = 50, FloatBackSpeed = 30;
    float ForwardWaveAmount = 5, BackWaveAmount = 5;
    float ForwardHeightScale = 1, BackHeightScale = 0.2f;
    base::Delegate<void()> OnConnect;

    template<class V>
    void Fields(V& v) {
        EffectFadeCombine::Fields(v);
        v("StartTrans", StartTrans);
        v("EndTrans", EndTrans);
        v("VerticleAmount", VerticleAmount);
        v("lineRenderer", lineRenderer);
        v("ArrowTrans", ArrowTrans);
        v("ArrowTrail", ArrowTrail);
        v("TilingScale", TilingScale);
        v("FloatForwardSpeed", FloatForwardSpeed);
        v("FloatBackSpeed", FloatBackSpeed);
        v("ForwardWaveAmount", ForwardWaveAmount);
        v("BackWaveAmount", BackWaveAmount);
        v("ForwardHeightScale", ForwardHeightScale);
        v("BackHeightScale", BackHeightScale);
    }

private:
    enum class MoveState { Idle, Out, Back, Connected };

    void OnFirstFrame() override;
    void Step() override;
    void FlyOut();
    void PullBack();
    float Length() const { return Distance(StartTrans->Position(), EndTrans->Position()); }
    float Progress() const { return moveTimecount >= moveCostTime ? 1 : moveTimecount / moveCostTime; }
    /// From start to end, raised at each share of the way by so much.
    template<class F>
    void Draw(F&& height);

    base::Ref<engine::Node> targetTrans;
    MoveState moveState = MoveState::Idle;
    float moveCostTime = 0, moveTimecount = 0;
};
