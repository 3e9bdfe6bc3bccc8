/*
 * Draws effects stretched between two nodes by setting the points of a line renderer step by step.
 * A Lighting bends an arc and shakes it with noise, and LightingCombine hands one pair of ends to
 * several bolts and lasts until they are all dead. EffectConnectChain moves its own end node:
 * MoveToTarget and StartPull only set the state and the clock, and Step then flies it out, holds
 * it on the target or pulls it back. Bolts and chains read the nodes anew when they draw, so the
 * line follows them.
 */
#include "media/effects/EffectLines.h"

#include "base/Numbers.h"
#include "common/geometry/VexaMathExpand.h"
#include "engine/core/Noise.h"
#include "engine/render/Renderer.h"

using base::Quat;
using base::Vec3;

void Lighting::Reborn() {
    EffectBase::Reborn();
    state = State::Live;
    // The exchange empties the list, so the next ending records afresh. The cast puts back only
    // the shader values and leaves the rest of the material alone.
    for (Unfaded& before : std::exchange(unfaded_, {}))
        if (before.material) static_cast<engine::ShaderValues&>(*before.material) = std::move(before.values);
}

void Lighting::Step() {
    if (!lineRenderer || IsDead()) return;
    if (Ages() && time >= lifeTime) state = State::Die;
    if (state == State::Die) {
        // Has to come before the first decrease of alpha; a filled list means the values are
        // already kept.
        if (unfaded_.empty())
            Each(lineRenderer->OwnMaterials(), [this](engine::Material& own) { unfaded_.push_back({&own, own}); });
        DecreaseRenderAlpha(*lineRenderer, 1 / fadeTime);
        if (IsRenderAlphaZero(*lineRenderer)) return Destroy();
    }
    if (StartTrans && EndTrans)
        Draw();
    else
        state = State::Die;
}

void Lighting::Draw() {
    if (StartTrans->Position() == EndTrans->Position()) MiddHeight = 0;
    const Vec3 start = StartTrans->TransformPoint(PositionOffset), end = EndTrans->TransformPoint(PositionOffset);
    const float length = Distance(start, end);
    const bool isShort = length < minDis * static_cast<float>(VerticleAmount + 1);
    // With the defaults a bolt under 2.2 long is short: at length 1 it gets 5 - 1 = 4 inner
    // points, 0.2 apart. The max leaves just the two ends on a tiny one.
    const int inner = std::max(isShort ? base::ToInt32(length / minDis) - 1 : VerticleAmount, 0);
    lineRenderer->SetPointCount(inner + 2);
    lineRenderer->points.front() = start;
    lineRenderer->points.back() = end;

    // By length, 10 long at 0.3 bends by 3. Otherwise the height is fixed, and a bolt with fewer
    // than three inner points stays straight.
    const float bend = heightUseLenth ? length * heightLengthValue : inner >= 3 ? MiddHeight : 0;
    // Up, in a frame that looks along the bolt and is turned about it by angle, so the bend is
    // square to the bolt.
    const Vec3 outward = Quat::Look(end - start) * Quat::Euler(0, 0, angle) * Vec3::Up;
    const Vec3 arc[] = {start, (start + end) / 2 + outward * bend, end};
    const float amplitude = scaleUseLength ? length * LightingScale * scaleLengthValue : LightingScale;
    const Vec3 drift = Vec3::One * (engine::Time::Now() * Speed);
    for (int i = 1; i <= inner; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(inner + 1);
        const Vec3 point = VexaMathExpand::PointOnPath(arc, share);
        // Each axis drifts through the noise at its own pace, so the three do not shake as one.
        const auto noise = [&](float frequency) { return engine::PerlinNoise(point + drift * frequency); };
        // Falls to 0 towards both ends, which keeps the bolt on its nodes: a share of 0.25 or of
        // 0.75 eases at 0.5, the middle at 1.
        const float taper = Ease(scaleEasyType, 0, 1, 2 * std::min(share, 1 - share));
        lineRenderer->SetPoint(i,
                               point + Vec3{noise(0.1365143f), noise(1.21688f), noise(2.5564f)} * (amplitude * taper));
    }
}

void LightingCombine::SetStartEndTrans(base::Ref<engine::Node> start, base::Ref<engine::Node> end) {
    // Kept here too, because OnFirstFrame hands these out again and would otherwise undo an
    // earlier call.
    StartTrans = start;
    EndTrans = end;
    Each(lighting, [&](Lighting& bolt) {
        bolt.StartTrans = start;
        bolt.EndTrans = end;
    });
}

void LightingCombine::Reborn() {
    EffectBase::Reborn();
    Each(lighting, [](Lighting& bolt) { bolt.Reborn(); });
}

void LightingCombine::Step() {
    // A missing bolt counts as dead, and an empty list ends the effect at its first step.
    if (std::ranges::all_of(lighting, [](const auto& bolt) { return !bolt || bolt->IsDead(); })) Destroy();
}

void LightingCombine::OnDie() {
    Each(lighting, [](Lighting& bolt) { bolt.Die(); });
}

void EffectConnectChain::OnFirstFrame() {
    EffectFadeCombine::OnFirstFrame();
    if (!lineRenderer) lineRenderer = GetNode()->Get<engine::LineRenderer>();
}

void EffectConnectChain::Reborn() {
    EffectFadeCombine::Reborn();
    moveState = MoveState::Idle;
    if (ArrowTrail) ArrowTrail->SetEnabled(true);
}

void EffectConnectChain::MoveToTarget(base::Ref<engine::Node> target, float seconds, base::Delegate<void()> callback) {
    moveState = MoveState::Out;
    targetTrans = target;
    // With 0 seconds Progress gives 1 without dividing, and the chain connects at its next step.
    moveCostTime = seconds;
    moveTimecount = 0;
    OnConnect = std::move(callback);
}

void EffectConnectChain::StartPull(float seconds) {
    if (!EndTrans) return;
    moveState = MoveState::Back;
    moveCostTime = seconds;
    moveTimecount = 0;
    if (ArrowTrail) ArrowTrail->SetEnabled(false);
}

template<class F>
void EffectConnectChain::Draw(F&& height) {
    const Vec3 start = StartTrans->Position(), end = EndTrans->Position();
    for (int i = 0; i < VerticleAmount; ++i) {
        // Runs from 0 to 1 with both ends included. Step turns away fewer than three points, so
        // the divisor is at least 2.
        const float t = static_cast<float>(i) / static_cast<float>(VerticleAmount - 1);
        lineRenderer->SetPoint(i, Lerp(start, end, t) + Vec3::Up * height(t));
    }
}

void EffectConnectChain::Step() {
    EffectFadeCombine::Step();
    if (state >= State::Die || VerticleAmount < 3 || !StartTrans || !EndTrans || !lineRenderer) return;
    lineRenderer->SetPointCount(VerticleAmount);
    if (moveState != MoveState::Idle && !targetTrans) return Die();

    // A copy, so that a change made in FlyOut or PullBack is acted on only in the next step, and
    // the last line can tell that the chain has just connected.
    const MoveState move = moveState;
    float length = Length();
    if (move == MoveState::Out) FlyOut();
    if (move == MoveState::Back) PullBack();
    if (move == MoveState::Connected) {
        EndTrans->SetPosition(targetTrans->Position());
        Draw([](float) { return 0.0f; });
    }
    if (move != MoveState::Back) length = Length();
    if (engine::Material* material = lineRenderer->OwnMaterial())
        material->SetTextureScale("_MainTex", {length * TilingScale, 1});
    if (move == MoveState::Out && moveState == MoveState::Connected) OnConnect(); // last: it may end the effect
}

void EffectConnectChain::FlyOut() {
    moveTimecount += DeltaTime();
    const float progress = Progress();
    const Vec3 target = targetTrans->Position();
    // Set to the target itself at the end, without relying on the interpolation to land there.
    EndTrans->SetPosition(progress < 1 ? Slerp(StartTrans->Position(), target, progress) : target);
    if (progress >= 1) moveState = MoveState::Connected;
    // The waves flatten on arrival. At length 10, half way and scale 1 this is 5, and the min
    // below, 0.5 at most, makes 2.5 the highest crest.
    const float height = Length() * (1 - progress) * ForwardHeightScale,
                phase = FloatForwardSpeed * engine::Time::Now();
    Draw([&](float t) { return height * std::min(t, 1 - t) * std::sin(t * ForwardWaveAmount + phase); });
    if (ArrowTrans) ArrowTrans->SetForward(EndTrans->Position() - StartTrans->Position());
}

void EffectConnectChain::PullBack() {
    const float height = Length() * BackHeightScale, progress = Progress();
    EndTrans->SetPosition(Slerp(targetTrans->Position(), StartTrans->Position(), progress));
    if (progress >= 1) {
        moveState = MoveState::Idle;
        lineRenderer->SetPointCount(0);
        // Has to leave here: the line has no points now, and the code below reads the last two.
        return Die();
    }
    Draw([&](float t) { return height * t * std::sin((1 - t) * BackWaveAmount + FloatBackSpeed * moveTimecount); });
    if (ArrowTrans) {
        auto& points = lineRenderer->points;
        // The wave is widest at this end, so the last point is put on the arrow, which then turns
        // along the last stretch.
        points.back() = ArrowTrans->Position();
        ArrowTrans->SetForward(points.back() - points[points.size() - 2]);
    }
    // Counted last, so the first step of the pull still starts at the target.
    moveTimecount += DeltaTime();
}
