/*
 * Flies the camera's parent node along configured paths or given points. A flight is built as a
 * tween chain, then Start lists it, hooks its updates and sets it going; each update ends in
 * OnMoved, and the end runs HandleEnd before the caller's callback. The lists hold weak
 * references, so a chain may vanish and is locked before use. Smooth flights begin where the
 * camera is and also send the messages of their path's nodes; one set of message fields serves the
 * latest of them.
 */
#include "render/camera/CamPointMove.h"

#include "base/Log.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "render/camera/CameraStates.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "render/paths/GoPathConfig.h"
#include "render/paths/TweenProperties.h"

using base::Quat;
using base::Vec3;
using engine::AbstractTween;
using engine::Node;
using engine::TweenChainPtr;

namespace Engine::Camera {

namespace {

/// When the chain of a configured path passes each of that path's nodes. It may have got more nodes in front.
std::vector<float> NodeTimes(int id, const engine::TweenChain& chain) {
    std::vector<float> times;
    const auto properties = chain.AllProperties();
    auto property = properties.begin();
    float start = 0;
    // Goes through the configured items and the chain's properties side by side. An item with
    // positions uses up one property, while a delay uses none and just moves the start time on.
    for (const auto& item : GoPathConfig::Instance()[id]->paths) {
        const auto* stretch = dynamic_cast<const GoTweenConfigItem*>(item.get());
        if (stretch && !stretch->Positions.empty()) {
            AbstractGoSplineSolver& way = dynamic_cast<TransformPathTweenProperty&>(**property++).Path().Solver();
            // The solver must be built before it can tell at which share of the way a node lies.
            way.buildPath();
            // Counts back from the end to leave out nodes put in front: with 4 configured and 5 in
            // the solver it begins at node 1. A stretch that starts at 2 and lasts 4 passes a node
            // at share 0.5 at time 4.
            for (int node = way.Count() - static_cast<int>(stretch->Positions.size()); node < way.Count(); ++node)
                times.push_back(start + item->duration * way.getPointConstantPercent(node));
        }
        if (item) start += item->duration;
    }
    return times;
}

} // namespace

Node& CameraFlights::Father() const { return base::Deref(Rig().CameraFatherTrans(), "camera"); }

// Looks at the last flight alone. When that has ended the answer is null, even if an earlier one
// still plays.
TweenChainPtr CameraFlights::Newest() const {
    const TweenChainPtr chain = running_.empty() ? nullptr : running_.back().lock();
    return chain && chain->IsPlaying() ? chain : nullptr;
}

bool CameraFlights::IsRunning() const { return Newest() != nullptr; }

void CameraFlights::StopAll() {
    // The list is emptied before the first chain is destroyed. A flight started by a callback
    // meanwhile goes into the new list and isn't stopped by this loop.
    for (const auto& flight : std::exchange(running_, {}))
        if (const TweenChainPtr chain = flight.lock()) chain->Destroy();
}

void CameraFlights::PlaceAt(const Node& baseTran) {
    Father().SetPosition(baseTran.Position());
    Father().SetRotation(baseTran.Rotation());
}

GoPath::Handler CameraFlights::EndHandler(CallBack onEnd) {
    return GoPath::Handler::Guarded(this, [this, onEnd](AbstractTween&) {
        // The camera is put in order first, so onEnd may move it or start the next flight without
        // HandleEnd undoing that.
        HandleEnd();
        onEnd();
    });
}

TweenChainPtr CameraFlights::Build(int id, CallBack onFirst, CallBack onEnd) {
    // Id 0 stands for no path. Start takes the null as it is, so callers can pass the result
    // straight on.
    if (id == 0) return nullptr;
    return GoPath::CreatePath(
        &Father(), id, [onFirst](AbstractTween&) { onFirst(); }, EndHandler(onEnd),
        GoSpline::DofHandler::ThisLife(this, &CameraFlights::OnDOF));
}

TweenChainPtr CameraFlights::Start(TweenChainPtr chain) {
    if (!chain) return nullptr;
    // Drops what has ended, so the list doesn't grow with each flight. Those still playing stay,
    // and the new one goes last, where Newest looks.
    std::erase_if(running_, [](const auto& flight) {
        const TweenChainPtr before = flight.lock();
        return !before || !before->IsPlaying();
    });
    running_.push_back(chain);
    // Set before Restart, so that no update of the new run goes by without the handler.
    chain->onUpdate = GoPath::Handler::ThisLife(this, &CameraFlights::OnUpdateHandler);
    chain->Restart();
    return chain;
}

TweenChainPtr CameraFlights::StartMoveAnimator(int id, CallBack onFirst, CallBack onEnd) {
    return Start(Build(id, onFirst, onEnd));
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelative(int id, Node* baseTran, CallBack onFirst, CallBack onEnd) {
    if (id == 0 || !baseTran) return nullptr;
    // Before the path is built, because the nodes of a relative path stand in the axes that the
    // camera has at that time.
    PlaceAt(*baseTran);
    return StartMoveAnimator(id, onFirst, onEnd);
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelativeCustom(float duration, GoSpline::Points positions, Node* baseTran,
                                                             CallBack onEnd) {
    // A curve needs two points, and here the camera's own place isn't added as one.
    if (!positions || positions->size() < 2 || !baseTran) return nullptr;
    PlaceAt(*baseTran);
    return Start(GoPath::CreatePathFromPoints(&Father(), duration, GoSplineType::CatmullRom, positions, {}, true,
                                              GoLookAtType::None, EndHandler(onEnd)));
}

TweenChainPtr CameraFlights::StartMoveAnimatorSmooth(int id, CallBack onFirst, CallBack onEnd, bool insertCameraTrans) {
    const TweenChainPtr chain = Build(id, onFirst, onEnd);
    if (!chain) return nullptr;
    if (insertCameraTrans) {
        // The nodes of a relative path stand in the axes of the camera as it is now.
        const GoPathConfigItem& row = *GoPathConfig::Instance()[id];
        // In the camera's own axes its present place is zero and its rotation the identity;
        // otherwise the world values are needed. Position and rotation are chosen separately, as a
        // row may have just one of them relative.
        GoPath::InsertFirst(*chain, row.relativePosition ? Vec3() : Father().Position(),
                            row.relativeRotation ? Quat() : Father().Rotation());
    }
    // The flight before may have its last frame still before it. What it has left to tell isn't lost with its list.
    if (const auto before = smooth_.lock(); before && before->IsArriving()) SendAllMessages();
    tweenMessage = GoPath::GetTweenMessage(id);
    // Must follow InsertFirst, since an extra node in front shifts the share of the way at which
    // the others lie. These times and tweenMessage are read with the same index, sent_.
    nodeTimes_ = NodeTimes(id, *chain);
    sent_ = 0;
    smooth_ = chain;
    return Start(chain);
}

TweenChainPtr CameraFlights::StartMoveAnimatorRelativeSmoothCustom(float duration, GoSpline::Points positions,
                                                                   GoSpline::Rotations rotations, Node* baseTran,
                                                                   CallBack onEnd) {
    // One point is enough here, as the camera's own place becomes the first.
    if (!positions || positions->empty() || !rotations || !baseTran) return nullptr;
    // The present view is turned into the axes of baseTran before PlaceAt moves the camera and the
    // old values are lost. With an unrotated base at (10, 0, 0) and the camera at (10, 0, -5), the
    // first point is (0, 0, -5), so the flight begins where the camera was.
    const Quat toBase = baseTran->Rotation().Inverse();
    rotations->insert(rotations->begin(), toBase * Father().Rotation());
    positions->insert(positions->begin(), toBase * (Father().Position() - baseTran->Position()));
    PlaceAt(*baseTran);
    return Start(GoPath::CreatePathFromPoints(&Father(), duration, GoSplineType::CatmullRom, positions, rotations, true,
                                              GoLookAtType::Custom, EndHandler(onEnd)));
}

void CameraFlights::OnUpdateHandler(AbstractTween& tween) {
    // Earlier flights may still be playing and update as well, but they must not send the messages
    // of the latest smooth one. The test of sent_ also guards the indexing in SendDueMessages.
    if (&tween == smooth_.lock().get() && sent_ < tweenMessage.size()) SendDueMessages(tween);
    OnMoved();
}

void CameraFlights::SendDueMessages(const AbstractTween& tween) {
    // One node in each frame: when the camera is near it, or has stepped over it in a long frame.
    constexpr float Reach = 0.35f;
    // The time catches what the distance misses: a node due at 2.0 is sent at 2.1 even if the
    // camera is already far beyond it.
    if (Distance(tweenMessage[sent_].node, Father().Position()) < Reach || nodeTimes_[sent_] <= tween.Elapsed())
        SendNextMessages();
    // The last frame leaves none behind.
    if (tween.Elapsed() >= tween.Duration()) SendAllMessages();
}

void CameraFlights::SendAllMessages() {
    while (sent_ < tweenMessage.size()) SendNextMessages();
}

void CameraFlights::SendNextMessages() {
    // sent_ moves on before the first message goes out, so a listener that causes another send
    // gets the next node and not this one again.
    for (const std::string& message : tweenMessage[sent_++].messages) {
        base::Log::Warning(message);
        if (!message.empty()) base::Guard("path message", [&] { Man::Event().Send(message); });
    }
}

void CamPointMove::HandleEnd() {
    // With mode NONE, or while the camera is taken, it stays where the flight has left it.
    if (m_Controller->GetCameraMod() != CAMERA_MOD::NONE && !m_Controller->IsTaken())
        m_Controller->ResetCameraFatherTrans();
}

void CamPointMove::OnMoved() {
    CamStateAnimation& film = m_Controller->States().AnimationState();
    const TweenChainPtr hidden = m_Controller->IsFrozen() ? hidden_.lock() : nullptr;
    if (film.IsShown())
        film.Tick(0);
    else if (m_Controller->IsTaken() || (hidden && hidden == Newest()))
        m_Controller->ResetCameraFatherTrans();
}

// The path hands over the three depth of field values as one vector, in the order of the arguments
// here.
void CamPointMove::OnDOF(Vec3 dof) { m_Controller->DOF().SetEffectValue(dof.x, dof.y, dof.z); }

} // namespace Engine::Camera
