#pragma once

#include "base/Delegate.h"
#include "world/targeting/ITargetable.h"

class ColliderArea;
namespace engine {
class Node;
}

/// Keeps the targets that are inside an area, and tells its owner of those that come and go. One that dies inside goes
/// without a word. The calls get lists of their own, and may close the area.
class CheckTargetAreaBase : public base::Tracked {
public:
    virtual ~CheckTargetAreaBase() = default;

    base::Delegate<void(const TargetList&)> OnEnter, OnExit;
    /// What a target has to pass besides being alive and in the fight.
    base::Delegate<bool(ITargetable&)> Check;

    /// A new one has been started.
    void Start();
    /// Once per frame.
    void CheckInUpdate();
    /// Ends the check. Whoever is inside is told as leaving.
    void Close();
    void Destroy() { OnDestroy(); }
    void Clear() { inAreaTarget.clear(); }

    bool IsValidTarget(ITargetable* target) const;
    static bool IsUsefulTarget(const ITargetable* target) { return target && !target->IsDead(); }
    const TargetList& InAreaTarget() const { return inAreaTarget; }

protected:
    virtual void CheckOnce() {}
    virtual void OnClose() {}
    virtual void OnDestroy() {}

    bool IsInside(const ITargetable& target) const;

    bool enableCheck = true;
    TargetList inAreaTarget;
};

class CheckTargetNormalAreaBase : public CheckTargetAreaBase {
public:
    float Height = 0; // above and below the centre; no limit unless above 0
};

/// An area that finds nobody.
class CheckTargetRectArea : public CheckTargetNormalAreaBase {};

/// By the distance on the ground to the rim of a target. Between its two radii nothing changes.
class CheckTargetSphereArea : public CheckTargetNormalAreaBase {
public:
    void SetCheckRadius(float enter, float exit) { enterRadius = enter, exitRadius = exit; }

    base::Vec3 CenterPos;

protected:
    void CheckOnce() override;

private:
    float enterRadius = 0, exitRadius = 0;
};

/// By the triggers of an object. A target is inside while it touches any of them, and may be one only later.
class CheckTargetColliderArea : public CheckTargetAreaBase {
public:
    void SetArea(ColliderArea* area);
    void SetArea(ColliderArea& area, base::Vec3 pos, base::Vec3 angle);
    void SetArea(engine::Collider& collider, base::Vec3 pos, base::Vec3 angle);
    /// One that the manager of the magic objects lends, if it has any.
    void SetArea(int areaID, base::Vec3 pos, base::Vec3 angle);
    /// Holds for later areas, too.
    void SetParent(engine::Node* p, base::Vec3 pos, base::Vec3 angle);

protected:
    void CheckOnce() override;
    void OnClose() override;
    void OnDestroy() override;

private:
    struct Touch {
        base::Ref<engine::Collider> collider;
        base::Ref<ITargetable> target;
    };

    void EnterCollider(engine::Collider& col);
    void ExitCollider(engine::Collider& col);
    void TakeIn(ITargetable* target);
    void LetOut(base::Ref<ITargetable> target);
    bool Touches(const ITargetable* target) const;
    void Attach();

    std::vector<Touch> touches; // whoever it is, once for each of its colliders and the area's
    bool moved = false;
    int colliderAreaID = 0; // 0 unless it is lent
    base::Ref<ColliderArea> checkArea;
    base::Ref<engine::Node> parent;
    base::Vec3 localPos, localAngle;
};
