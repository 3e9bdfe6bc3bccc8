/*
 * Draws a line that grows between two moving points, and runs a chain of strikes that uses such
 * lines to jump between targets. The chain strikes in HarmAndEffectHandle, waits for its timer,
 * and LinkNext then makes a line to the next target. When the line arrives it calls back into
 * HarmAndEffectHandle, and the round starts again. Since a line is born a frame after it is made,
 * its ends and callbacks can still be set in LinkNext.
 */
#include "world/magic/areas/MagicLine.h"

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/NodeMoves.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectComponents.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/Role.h"
#include "world/targeting/TargetCollector.h"

// The ends and the callback belong to one life. Whoever takes the line next has to set both ends
// before its birth, or OnBorn ends it.
void MagicLine::Recycle() {
    WithRow::Recycle();
    startTrans = endTrans = nullptr;
    OnReachTargetTrans = nullptr;
}

void MagicLine::OnBorn() {
    if (!startTrans || !endTrans) return Destroy();
    isConnected = false;
    // It has to exist before the effects are made, since the tip follows it and SetTrans gives it
    // to the drawn line as its end.
    moveEndTrans = std::make_unique<TransformObject>(engine::Node::Create("tempObj"));
    moveEndTrans->SetPosition(startTrans->Position());
    EffectObject* atStart = source.Creat(_data->sourceEffect, bornPos);
    EffectObject* atEnd = tip.Creat(_data->endEffect, bornPos);
    const auto onBody = EffectManager::CreatHandle::ThisLife(this, &MagicLine::SetTrans);
    if (!line.Hold(Man::Effect()->CreatEffect(_data->lineEffect, bornPos, {}, onBody))) return Destroy();
    if (atStart) atStart->SetFollowTrans(startTrans, {}, false);
    if (atEnd) atEnd->SetFollowTrans(moveEndTrans.get(), {}, false);
}

void MagicLine::SetTrans(EffectBase& body, const base::Variant&) {
    if (auto* drawn = body.GetEffectComponent<LineRenderTwoPoint>())
        drawn->SetStartEndTrans(startTrans, moveEndTrans.get());
}

void MagicLine::OnUpdate() {
    // An end that has gone keeps its last seen position, so the line stays where it was instead of
    // failing.
    if (startTrans) startPos = startTrans->Position();
    if (endTrans) endPos = endTrans->Position();
    // With a connectCostTime of 0.5, the tip is at 0.2 / 0.5 = 0.4 of the way 0.2 seconds after
    // birth. Once connected, progress stays 1 and the tip sticks to the moving end.
    const float progress =
        isConnected || _data->connectCostTime == 0 ? 1 : (Time() - bornTime) / _data->connectCostTime;
    moveEndTrans->SetPosition(Lerp(startPos, endPos, progress));
    // The exchange lets the lines below run once in a life, in the frame of arrival.
    if (progress < 1 || std::exchange(isConnected, true)) return;
    DoShake(0, endPos);
    // The receiver may end this line during the call, as MagicSputtering does through EndLine.
    // What follows therefore uses only the row and endPos, not moveEndTrans.
    OnReachTargetTrans(*this);
    MagicEffect::Play(_data->touchEffect, endPos, engine::RandomRotation().EulerAngles());
}

void MagicLine::OnEnable(bool on) {
    for (const MagicEffect* effect : {&source, &tip, &line}) effect->EnableEffect(on);
}

void MagicLine::OnEnded(bool fade) {
    for (MagicEffect* effect : {&source, &tip, &line}) effect->End(fade);
    // It is still null if OnBorn gave up for want of an end.
    if (moveEndTrans) engine::Destroy(std::exchange(moveEndTrans, nullptr)->GetTrans());
}

void MagicSputtering::SetCurrentTarget(base::Ref<ITargetable> target) {
    mCurrentTarget = target;
    mTimeCount = 0;
    HarmAndEffectHandle();
}

// Runs for the first target from SetCurrentTarget and for later ones when their line arrives. It
// first clears the mark on the target before and lets the line fade.
void MagicSputtering::HarmAndEffectHandle() {
    mark.End(false);
    EndLine(true);
    if (IsDead() || !mCurrentTarget || !Mark(*mCurrentTarget)) return Destroy();
    Harm({mCurrentTarget});
    // Tested again because the harm may have killed the target or ended this chain.
    if (IsDead() || !mCurrentTarget || mCurrentTarget->IsDead()) return Destroy();
    // Only one wait may run, or a second SetCurrentTarget would leave two timers making jumps.
    if (mDelayTimer) mDelayTimer->Cleanup();
    mDelayTimer = Utils::DelayTimer::Create(static_cast<float>(_data->delayTime),
                                            Utils::Timer::OnTimer::ThisLife(this, &MagicSputtering::OnTimer));
}

// False only for a target with neither a role nor a transform. A mark that could not be made does
// not stop the chain.
bool MagicSputtering::Mark(ITargetable& target) {
    const Vec3 offset(_data->bindOffset), angles(_data->bindRot);
    if (Role* role = target.OwnerRole()) {
        mark.Hold(role->Body().BindEffect(_data->bindEffectID, static_cast<CHILD_EFFECT_POINT>(_data->bindType), offset,
                                          angles));
    } else if (!target.GetTargetTrans()) {
        ClientLogic::Debug::LogWarning("TargetTrans is null");
        return false;
    } else if (mark.Creat(_data->bindEffectID, {})) {
        // The parent comes first, since offset and angles are relative to the target.
        target.GetTargetTrans()->SetChild(mark.Trans());
        mark.Trans()->SetLocalPosition(offset);
        mark.Trans()->SetLocalEulerAngles(angles);
    }
    return true;
}

void MagicSputtering::OnTimer(Utils::Timer&) {
    // With 2 sputteringTimes the timer jumps at counts 0 and 1 and ends the chain at 2, so up to
    // three strikes are made, the first one included.
    if (mTimeCount++ >= _data->sputteringTimes || !mCurrentTarget) return Destroy();
    LinkNext();
}

void MagicSputtering::LinkNext() {
    mMagicLine = Man::Magic()->CreatMagicObject<MagicLine>(_owner, _data->magicLineID, mCurrentTarget->Position(), {});
    if (!mMagicLine) return Destroy();
    ITargetable& next = GetNextTarget();
    mMagicLine->startTrans = LinkPoint(*mCurrentTarget);
    mMagicLine->endTrans = LinkPoint(next);
    mMagicLine->OnReachTargetTrans =
        base::Delegate<void(MagicObject&)>::ThisLife(this, &MagicSputtering::OnReachHandle);
    mMagicLine->AddEndHandle(MagicObjectHandle::ThisLife(this, &MagicSputtering::OnLineEnd));
    // Moved on only after the line's start was taken from the old target. From here on the arrival
    // of the line strikes the new one.
    mCurrentTarget = &next;
}

// The same one again where there is no other.
ITargetable& MagicSputtering::GetNextTarget() const {
    if (!OwnerTarget()) return *mCurrentTarget;
    TargetList others = TargetCollector::Instance().FindEnemy(*OwnerTarget(), mCurrentTarget->Position(), _data->radius,
                                                              {}, TargetCollector::AnyDirection, AnyHeight, false);
    // The search is centred on the current target and may find it too.
    std::erase(others, mCurrentTarget);
    return others.empty() ? *mCurrentTarget
                          : *base::At(others, base::Random::Range(0, static_cast<int>(others.size())));
}

// Null for a target with neither a role nor a transform; MagicLine::OnBorn then ends the line.
TransformObject* MagicSputtering::LinkPoint(ITargetable& target) const {
    Role* role = target.OwnerRole();
    return role ? &role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->effectPoint))
                : target.GetTargetTrans();
}

void MagicSputtering::OnEnable(bool on) {
    mark.EnableEffect(on);
    if (mMagicLine) mMagicLine->Enable(on);
}

// The reference is cleared before the line is ended. OnLineEnd thus sees null and knows that the
// chain itself let the line go; otherwise it would destroy the chain.
void MagicSputtering::EndLine(bool fade) {
    if (MagicLine* link = std::exchange(mMagicLine, nullptr).Get()) fade ? link->Die() : link->Destroy();
}

void MagicSputtering::OnEnded(bool fade) {
    mark.End(fade);
    EndLine(fade);
    if (mDelayTimer) std::exchange(mDelayTimer, nullptr)->Cleanup();
}
