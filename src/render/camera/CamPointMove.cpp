#include "render/camera/CamPointMove.h"

#include "base/Log.h"
#include "common/framework/EventManager.h"
#include "engine/core/Node.h"
#include "render/effects/CamPostEffects.h"
#include "render/camera/GameCamera.h"

using base::Quat;
using base::Vec3;
using engine::AbstractTween;
using engine::Node;
using engine::TweenChainPtr;

namespace Engine::Camera {

namespace {

float DistanceToSegment(Vec3 point, Vec3 from, Vec3 to) {
    const Vec3 way = to - from;
    const float squared = way.SquaredLength();
    return Distance(point, Lerp(from, to, squared > 0 ? Dot(point - from, way) / squared : 0));
}

} // namespace

Node& CameraFlights::Father() const { return base::Deref(Rig().CameraFatherTrans(), "camera"); }

bool CameraFlights::IsRunning() const {
    const TweenChainPtr chain = running_.lock();
    return chain && chain->IsPlaying();
}

void CameraFlights::PlaceAt(const Node& baseTran) {
    Father().SetPosition(baseTran.Position());
    Father().SetRotation(baseTran.Rotation());
}

GoPath::Handler CameraFlights::EndHandler(CallBack onEnd) {
    return GoPath::Handler::Guarded(this, [this, onEnd](AbstractTween&) {
        HandleEnd();
        onEnd();
    });
}

TweenChainPtr CameraFlights::Build(int id, CallBack onFirst, CallBack onEnd) {
    if (id == 0) return nullptr;
    return GoPath::CreatePath(
        &Father(), id, [onFirst](AbstractTween&) { onFirst(); }, EndHandler(onEnd),
        GoSpline::DofHandler::ThisLife(this, &CameraFlights::OnDOF));
}

TweenChainPtr CameraFlights::Start(TweenChainPtr chain) {
    if (!chain) return nullptr;
    running_ = chain;
    chain->Restart();
    return chain;
}

TweenChainPtr CameraFlights::StartMoveAnimator(int id, CallBack onFirst, CallBack onEnd) {
    return Start(Build(id, onFirst, onEnd));
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelative(int id, Node* baseTran, CallBack onFirst, CallBack onEnd) {
    if (id == 0 || !baseTran) return nullptr;
    PlaceAt(*baseTran);
    return StartMoveAnimator(id, onFirst, onEnd);
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelativeCustom(float duration, GoSpline::Points positions, Node* baseTran,
                                                             CallBack onEnd) {
    if (!positions || positions->size() < 2 || !baseTran) return nullptr;
    PlaceAt(*baseTran);
    return Start(GoPath::CreatePathFromPoints(&Father(), duration, GoSplineType::CatmullRom, positions, {}, true,
                                              GoLookAtType::None, EndHandler(onEnd)));
}

TweenChainPtr CameraFlights::StartMoveAnimatorSmooth(int id, CallBack onFirst, CallBack onEnd, bool insertCameraTrans) {
    const TweenChainPtr chain = Build(id, onFirst, onEnd);
    if (!chain) return nullptr;
    if (insertCameraTrans) GoPath::InsertFirst(*chain, Father().Position(), Father().Rotation());
    tweenMessage = GoPath::GetTweenMessage(id);
    reached_ = sent_ = 0;
    // The way begins at the first node, however far the first frame takes the camera.
    lastPosition_ = insertCameraTrans || tweenMessage.empty() ? Father().Position() : tweenMessage.front().node;
    chain->onUpdate = GoPath::Handler::ThisLife(this, &CameraFlights::OnUpdateHandler);
    return Start(chain);
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelativeSmoothCustom(float duration, GoSpline::Points positions,
                                                                   GoSpline::Rotations rotations, Node* baseTran,
                                                                   CallBack onEnd) {
    if (!positions || positions->empty() || !rotations || !baseTran) return nullptr;
    const Quat toBase = baseTran->Rotation().Inverse();
    rotations->insert(rotations->begin(), toBase * Father().Rotation());
    positions->insert(positions->begin(), toBase * (Father().Position() - baseTran->Position()));
    PlaceAt(*baseTran);
    return Start(GoPath::CreatePathFromPoints(&Father(), duration, GoSplineType::CatmullRom, positions, rotations, true,
                                              GoLookAtType::Custom, EndHandler(onEnd)));
}

void CameraFlights::OnUpdateHandler(AbstractTween& tween) {
    // A fast flight steps over its nodes, so the whole way since the last frame counts.
    constexpr float Reach = 0.35f;
    const Vec3 to = Father().Position(), from = std::exchange(lastPosition_, to);
    while (reached_ < tweenMessage.size() && DistanceToSegment(tweenMessage[reached_].node, from, to) < Reach)
        ++reached_;

    // One node in each frame, but the last frame leaves none behind.
    if (sent_ < reached_) SendNextMessages();
    while (sent_ < reached_ && tween.Elapsed() >= tween.Duration()) SendNextMessages();
}

void CameraFlights::SendNextMessages() {
    for (const std::string& message : tweenMessage[sent_++].messages) {
        base::Log::Warning(message);
        if (!message.empty()) base::Guard("path message", [&] { EventManager::Instance().Send(message); });
    }
}

void CamPointMove::HandleEnd() {
    if (m_Controller->GetCameraMod() != CAMERA_MOD::NONE) m_Controller->ResetCameraFatherTrans();
}

void CamPointMove::OnDOF(Vec3 dof) { m_Controller->DOF().SetEffectValue(dof.x, dof.y, dof.z); }

} // namespace Engine::Camera
