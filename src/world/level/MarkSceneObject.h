#pragma once

#include "base/Delegate.h"
#include "common/objects/ICleanup.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animation.h"
#include "engine/playback/Animator.h"

namespace engine {
class Renderer;
}

/// A door, a crate, a trap: something in a map's scene that level scripts and stories know by a number. `Cleanup` makes
/// it again what it was when the scene was loaded.
class MarkSceneObject : public engine::Component, public ICleanup {
public:
    using Listener = base::Delegate<void(engine::Collider& own, engine::Collider& other)>;

    int ID = 0;
    bool orgIsActive = true;
    std::string triggerLayer = "Player"; // whose colliders the listeners hear of; empty for all

    /// Where it stood at first.
    base::Vec3 Position() const { return orgPosition; }
    engine::Animation* CurrentAni() const { return currentAni.Get(); }
    engine::Animator* CurrentAnimator() const { return currentAnimator.Get(); }

    void SetActive(bool bo) { GetNode()->SetActive(bo); }
    /// As events call it: hidden by a first text "0".
    void SetActiveByText(const std::vector<std::string>& bos);
    void Play(const std::string& animName, engine::WrapMode wrapMode);
    /// Backwards, from its end; an animator can't.
    void PlayBack(const std::string& animName, engine::WrapMode wrapMode);
    void SetShaderColor(base::Color color);

    /// Makes its collider a trigger, for as long as somebody listens. Either listener may be empty.
    void EnableCollider(const Listener& enter, const Listener& exit);
    void DisableCollider(const Listener& enter, const Listener& exit);

    /// Takes the present state as the one to return to.
    void Init();
    void Active() override {}
    void Cleanup() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ID", ID);
        v("orgIsActive", orgIsActive);
        v("triggerLayer", triggerLayer);
    }

private:
    using Listeners = base::EventList<engine::Collider&, engine::Collider&>;

    void OnAdded() override;
    void OnDestroyed() override;
    void OnTriggerEnter(engine::Collider& other) override { Tell(eventEnter, other); }
    void OnTriggerExit(engine::Collider& other) override { Tell(eventExit, other); }
    void Tell(Listeners& listeners, engine::Collider& other);

    bool orgIsColliderTrigger = false, orgColliderEnable = false;
    int orgLayer = 0;
    std::string orgClipName;
    base::Vec3 orgPosition;
    base::Quat orgRotation;
    Listeners eventEnter, eventExit;
    base::Ref<engine::Animation> currentAni;
    base::Ref<engine::Animator> currentAnimator;
};

/// A marked object whose scene also names the parts by which it could be hit.
class MarkSceneHurtObject final : public MarkSceneObject {
public:
    base::Ref<engine::Node> hurtTrans;
    base::Ref<engine::Collider> bodyCollider;
    base::Ref<engine::CapsuleCollider> hurCollider;
    std::vector<base::Ref<engine::Renderer>> bodyRender;
    base::Ref<engine::Animation> oldAnimation;

    template<class V>
    void Fields(V& v) {
        MarkSceneObject::Fields(v);
        v("hurtTrans", hurtTrans);
        v("bodyCollider", bodyCollider);
        v("hurCollider", hurCollider);
        v("bodyRender", bodyRender);
        v("oldAnimation", oldAnimation);
    }
};
