/*
 * Runs the life of one effect and keeps its settings apart from the body that shows it. Creat
 * requests the body, OnGetSceneNode receives it, and Install fits it in and replays through
 * ApplyWishes what was set meanwhile. Die lets the body play its ending, while Destroy goes
 * through the manager to put the effect to sleep. Recycle and Spwan are the way into sleep and
 * back with the same body; Release gives the body away and returns the bare object. currentState
 * decides which of these steps still have an effect.
 */
#include "media/effects/EffectObject.h"

#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectComponents.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"

using Com::Res::GORequestManager;
using Com::Res::SceneNodeManager;

// A life time set by the caller outranks the row: 3 makes a looping row end, 0 makes a plain one
// loop.
bool EffectObject::IsLoop() const { return lifeTime ? *lifeTime <= 0 : effectData && effectData->loop; }
float EffectObject::Time() const { return effectBase ? effectBase->Time() : 0; }

// The manager must be set before ClearParent, which takes the parent node from it, and the id
// before BeginLife, which requests the body by it.
void EffectObject::Creat(EffectManager& manager, base::Shared<EffectData> data) {
    manager_ = &manager;
    effectData = std::move(data);
    effectID = effectData->ID;
    settingQuality = selfQuality = 1;
    ClearParent();
    BeginLife();
}

// Also one whose template could not be had the last time asks for it.
void EffectObject::BeginLife() {
    currentState = State::Live;
    selfActive = enableEffectRender = true;
    ResKeepTime = -1;
    lifeTime.reset();
    effectColor.reset();
    delayDeactiveTime = 0;
    GetNode()->SetActive(true);
    Scale(1);
    SetLayer(EffectLayer);
    // An effect that fell asleep while its body was still loading keeps its request, so no second
    // one is started on waking.
    if (!effectBase && m_RequestId == 0)
        m_RequestId = GORequestManager::Instance().StartCreatSceneNode(effectID, 0, this);
}

// The body still carries the settings of its former life. BeginLife has cleared the caller's life
// time, so ApplyLifeTime puts back the body's own.
void EffectObject::Spwan() {
    BeginLife();
    SetSelfQuality(1);
    if (!effectBase) return;
    effectBase->SetController(this);
    effectBase->EnableRender(true);
    if (effectBase->TimeScale() != 1) effectBase->SetLocalTimeScale(1);
    ApplyLifeTime();
}

void EffectObject::Recycle() {
    if (IsInRecycle()) return;
    // Set before the callbacks in ClearRefrence, so that one which destroys this effect again
    // finds it inactive and does nothing.
    currentState = State::Dead;
    delayDeactiveTime = 0;
    ClearRefrence();
    if (effectBase) effectBase->OnRelease();
    SetPos(RecyclePos);
}

void EffectObject::Release() {
    if (std::exchange(currentState, State::NotExist) == State::NotExist) return;
    if (effectBase) {
        // The field is emptied first, so nothing reaches the body through this object once it is
        // being destroyed.
        base::Ref<engine::Node> body = std::exchange(effectBase, nullptr)->GetNode();
        SceneNodeManager::Instance().Destroy(body, ResKeepTime);
    }
    GORequestManager::Instance().StopCreat(m_RequestId);
    effectData = nullptr;
    ClearRefrence();
    // Comes last, because the pool may hand the object out again as another effect.
    if (manager_) manager_->RecycleEffectObject(*this);
}

// With a node that a caller had put it under.
void EffectObject::OnDestroyed() {
    // Without this the manager's map would keep the entry and count it towards the limit. Sleepers
    // have left the map already.
    if (IsActive() && manager_) manager_->RemoveEffect(*this);
    currentState = State::NotExist;
}

void EffectObject::ClearRefrence() {
    // The delegate is taken out before it is called, so it runs once even if the callback leads
    // back here.
    std::exchange(OnRecycled, nullptr)();
    messageData.clear();
    OnFirstCreatEffectBase = nullptr;
    creatPar = {};
    followTrans = nullptr;
    for (; !addKemo.empty(); addKemo.pop_back()) engine::Destroy(addKemo.back());
    ClearParent();
}

// Brings the effect back from a caller's node to the common one, so that it doesn't go down with
// that node.
void EffectObject::ClearParent() {
    engine::Node* top = manager_ ? manager_->effectTopTrans.Get() : nullptr;
    if (top && GetNode()->Parent() != top) SetParent(top);
}

void EffectObject::OnGetSceneNode(engine::Node* node, int /*id*/) {
    // Cleared before anything else, so that after a failure BeginLife can make a new request.
    m_RequestId = 0;
    node ? Install(*node) : Destroy();
}

void EffectObject::Install(engine::Node& node) {
    if (!node.Get<EffectBase>()) node.Add<EffectSimple>(); // whatever is shown has to end
    EffectBase& body = *node.Get<EffectBase>();
    effectBase = &body;
    body.Init();
    node.SetParent(GetNode(), false);
    node.SetLocalPosition({});
    node.SetLocalRotation({});
    node.SetLocalScale(Vec3::One);
    body.InitData(*effectData);
    body.SetController(this);
    // Read after InitData has filled it in. ApplyLifeTime returns to this value when no caller's
    // time is set.
    bodyLifeTime = body.lifeTime;
    // The body came while the effect slept. It is kept and put to rest, and the next CreatEffect
    // starts it with Reborn.
    if (currentState == State::Dead) return body.OnRelease();

    const base::Ref<EffectObject> self = this; // the caller may end it
    // The handle gets a copy of creatPar, since ending the effect inside the handle clears the
    // original.
    std::exchange(OnFirstCreatEffectBase, nullptr)(body, base::Variant(creatPar));
    if (self && effectBase) ApplyWishes(body);
}

void EffectObject::ApplyWishes(EffectBase& body) {
    // The queue is taken out before the walk. effectBase is set by now, so a message sent from
    // within one of these goes straight to the body.
    for (const KemoMessageData& message : std::exchange(messageData, {}))
        SendEffectMessage(message.funcName, message.value, message.isChildMessage);
    body.SetMinParticle(m_MinParticle);
    if (GetQuality() != 1) ApplyQuality();
    if (effectColor) body.SetColor(*effectColor);
    body.SetRenderLayer(layer, false);
    // Without a caller's time the body keeps what InitData gave it.
    if (lifeTime) ApplyLifeTime();
    body.EnableRender(enableEffectRender);
}

// Only a live effect can start to die, so a second call doesn't restart the ending. While dying it
// stays in the manager's map, and Destroy can still cut it short.
void EffectObject::Die() {
    if (!IsLive()) return;
    currentState = State::Dying;
    if (effectBase && !EffectManager::TheMap().IsServerMap())
        effectBase->Die();
    else
        Destroy();
}

void EffectObject::Destroy() {
    if (manager_) manager_->DestroyEffect(this);
}

void EffectObject::SetLifeTime(float seconds) {
    lifeTime = seconds;
    ApplyLifeTime();
}

// With a body time of 5, SetLifeTime(0) gives loop and 0; once lifeTime is cleared, 5 and the
// row's own loop flag return.
void EffectObject::ApplyLifeTime() {
    if (!effectBase) return;
    effectBase->loop = IsLoop();
    effectBase->lifeTime = lifeTime.value_or(bodyLifeTime);
}

void EffectObject::SetFollowTrans(base::Ref<Common::ITransformObject> target, Vec3 posOffset, Vec3 angleOffset,
                                  bool rotate) {
    followTrans = target;
    followPosOffset = posOffset;
    followAngleOffset = base::Quat::Euler(angleOffset);
    followRotate = rotate;
    // Moves it at once, so it isn't shown at its old place until the next frame.
    UpdateFollow();
}

// The node is wrapped in a member that each such call reuses, so a later call replaces the earlier
// target.
void EffectObject::SetFollowTrans(engine::Node* target, Vec3 posOffset, bool rotate) {
    followedNode_.ClearTrans();
    if (target) followedNode_.SetTrans(target);
    SetFollowTrans(&followedNode_, posOffset, rotate);
}

void EffectObject::UpdateFollow() {
    const engine::Node* target = followTrans ? followTrans->GetTrans() : nullptr;
    // When the target is gone, the effect stays at its last place.
    if (!target) return;
    SetPos(target->TransformPoint(followPosOffset));
    if (followRotate) GetNode()->SetRotation(target->Rotation() * followAngleOffset);
}

// Asleep it stays visible for a while, far below the world, since it is often wanted again at once.
void EffectObject::OnFrame() {
    constexpr float HideDelay = 2, LongestWait = 10; // seconds
    if (currentState != State::Dead) {
        // One that comes too late is of no use, and would keep out others until then.
        const bool waits = !effectBase && !IsLoop();
        // The time adds up only while the body is missing. Loops wait without limit, since they
        // are still wanted when the body comes late.
        if (waits && (delayDeactiveTime += engine::Time::UnscaledDelta()) >= LongestWait) return Destroy();
        return UpdateFollow();
    }
    if ((delayDeactiveTime += engine::Time::UnscaledDelta()) < HideDelay) return;
    // Keeps SetActive(true) from showing a sleeper; BeginLife sets it back.
    selfActive = false;
    GetNode()->SetActive(false);
}

void EffectObject::Scale(float scale) {
    currentScale = scale;
    Scale(Vec3::One * scale);
}

void EffectObject::SetLayer(int newLayer, bool /*clearTrail*/) {
    GetNode()->SetLayer(layer = newLayer);
    if (effectBase) effectBase->SetRenderLayer(layer, false);
}

void EffectObject::SetActive(bool isactive) { GetNode()->SetActive(selfActive && isactive); }

void EffectObject::EnableEffect(bool enable) {
    enableEffectRender = enable;
    if (effectBase) effectBase->EnableRender(enable);
}

// Before the body is there, opaque black stands for no colour.
void EffectObject::SetColor(base::Color color) {
    effectColor = color == base::Color{0, 0, 0, 1} ? std::nullopt : std::optional(color);
    if (effectBase) effectBase->SetColor(color);
}

void EffectObject::SetQuality(float value) {
    if (std::exchange(settingQuality, value) != value) ApplyQuality();
}

void EffectObject::SetSelfQuality(float value) {
    if (std::exchange(selfQuality, value) != value) ApplyQuality();
}

void EffectObject::ApplyQuality() {
    if (effectBase) effectBase->SetQuality(GetQuality());
}

void EffectObject::SetMinParticle(int count) {
    m_MinParticle = count;
    if (effectBase) effectBase->SetMinParticle(count);
}

// Dropped while asleep, and queued in order until the body is there.
void EffectObject::SendEffectMessage(const std::string& funcName, const base::Variant& value, bool child) {
    if (IsInRecycle()) return;
    if (!effectBase) return messageData.push_back({funcName, value, child});
    if (!child) {
        effectBase->GetNode()->Call(funcName, {value});
        return;
    }
    for (const auto& component : effectBase->effectComponents) {
        if (component)
            component->GetNode()->Call(funcName, {value});
        else
            ClientLogic::Debug::LogWarning("特效组件需要重新生成", effectID);
    }
}

// Only one handle is remembered; a later call before the body arrives replaces the earlier one.
void EffectObject::SetEffectBaseCreatHandle(CreatHandle handle, const base::Variant& par) {
    if (effectBase) return handle(*effectBase, par);
    OnFirstCreatEffectBase = std::move(handle);
    creatPar = par;
}
