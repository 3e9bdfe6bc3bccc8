/*
 * Remembers how a marked object stood and brings it back to that after scripts have used it. When
 * added, it registers with the checkpoint manager, finds its animation parts and takes a snapshot
 * in Init, which Cleanup writes back. In between, scripts can show, animate or colour it, and
 * listen to its collider through Tell.
 */
#include "world/level/MarkSceneObject.h"

#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/render/Renderer.h"
#include "world/level/CheckpointManager.h"

using engine::Collider;

void MarkSceneObject::OnAdded() {
    if (CheckpointManager* level = Man::Checkpoint()) level->RegisterObject(*this);
    currentAni = GetNode()->Get<engine::Animation>();
    currentAnimator = GetNode()->Get<engine::Animator>();
    // Comes last because it reads currentAni for the name of the default clip.
    Init();
}

void MarkSceneObject::OnDestroyed() {
    if (CheckpointManager* level = Man::Checkpoint()) level->UnregisterObject(*this);
}

void MarkSceneObject::Init() {
    engine::Node& node = *GetNode();
    // Only hides. An object with orgIsActive set is left as it is here, though Cleanup will show
    // it.
    if (!orgIsActive) SetActive(false);
    orgPosition = node.Position();
    orgRotation = node.Rotation();
    orgLayer = node.Layer();
    if (const Collider* collider = node.Get<Collider>()) {
        orgIsColliderTrigger = collider->IsTrigger();
        orgColliderEnable = collider->IsEnabled();
    }
    if (currentAni && currentAni->defaultClip) orgClipName = engine::AnimationState(currentAni->defaultClip).Name();
}

void MarkSceneObject::Cleanup() {
    engine::Node& node = *GetNode();
    node.SetPosition(orgPosition);
    node.SetRotation(orgRotation);
    node.SetLayer(orgLayer);
    // With both lists empty, the next EnableCollider sets the collider up anew.
    eventEnter.Clear();
    eventExit.Clear();
    if (Collider* collider = node.Get<Collider>()) {
        collider->SetTrigger(orgIsColliderTrigger);
        collider->SetEnabled(orgColliderEnable);
    }
    if (currentAni) {
        currentAni->Stop();
        // PlayBack leaves a speed of -1, which becomes 1 again.
        for (const auto& state : currentAni->States()) state->speed = std::abs(state->speed);
        if (!orgClipName.empty()) currentAni->Play(orgClipName);
    }
    SetActive(orgIsActive);
}

void MarkSceneObject::SetActiveByText(const std::vector<std::string>& bos) {
    // Only the first text counts: "0" hides, anything else shows, and an empty list changes
    // nothing.
    if (!bos.empty()) SetActive(bos.front() != "0");
}

void MarkSceneObject::Play(const std::string& animName, engine::WrapMode wrapMode) {
    // An animation takes precedence over an animator, and the animator isn't given the wrap mode.
    if (!currentAni) return currentAnimator ? currentAnimator->Play(animName) : void();
    engine::AnimationState* state = currentAni->State(animName);
    if (!state) return;
    state->wrapMode = wrapMode;
    state->speed = std::abs(state->speed); // it may have run backwards last time
    currentAni->Play(animName);
}

void MarkSceneObject::PlayBack(const std::string& animName, engine::WrapMode wrapMode) {
    engine::AnimationState* state = currentAni ? currentAni->State(animName) : nullptr;
    if (!state) return;
    currentAni->CrossFade(animName);
    // A clip of 2 seconds thus runs from 2 down to 0.
    state->time = state->Length();
    state->speed = -1;
    state->wrapMode = wrapMode;
}

void MarkSceneObject::SetShaderColor(base::Color color) {
    auto* renderer = GetNode()->GetBelow<engine::MeshRenderer>();
    if (engine::Material* material = renderer ? renderer->OwnMaterial() : nullptr) material->SetColor("_Color", color);
}

void MarkSceneObject::EnableCollider(const Listener& enter, const Listener& exit) {
    Collider* collider = GetNode()->Get<Collider>();
    if (!collider || (!enter && !exit)) return;
    // Only the first listener prepares the collider; later ones just join the lists.
    if (eventEnter.IsEmpty() && eventExit.IsEmpty()) {
        collider->SetEnabled(true);
        collider->SetTrigger(true);
        GetNode()->SetLayer(static_cast<int>(engine::Layer::ColAll));
    }
    if (enter) eventEnter.Add(enter);
    if (exit) eventExit.Add(exit);
}

void MarkSceneObject::DisableCollider(const Listener& enter, const Listener& exit) {
    if (!enter && !exit) return;
    eventEnter.Remove(enter);
    eventExit.Remove(exit);
    Collider* collider = GetNode()->Get<Collider>();
    // Switched off only when the last listener has left, so one script can't cut off another. The
    // trigger flag and the layer stay changed until Cleanup.
    if (collider && eventEnter.IsEmpty() && eventExit.IsEmpty()) collider->SetEnabled(false);
}

void MarkSceneObject::Tell(Listeners& listeners, Collider& other) {
    Collider* own = GetNode()->Get<Collider>();
    // A contact reported while the own collider is off isn't passed on.
    if (!own || !own->IsEnabled()) return;
    if (triggerLayer.empty() || other.GetNode()->Layer() == engine::LayerNamed(triggerLayer))
        listeners.Raise(*own, other);
}
