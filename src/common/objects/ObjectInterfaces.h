#pragma once

#include "base/Math.h"
#include "base/Tracked.h"
#include "common/objects/LogicScriptBase.h"

#include <cstdint>
#include <string>

enum class CHILD_EFFECT_POINT : int;

// What objects of any kind offer to the per-frame controllers, to actions and to the camera. ITransformObject and
// ICameraTarget are in common/nodes/TransformObject.h.

namespace Common {

class HunanBoneEventSender;
class ITransformObject;

/// Whatever can be offered to the InterfaceCenter, which then asks for the interfaces below.
class IControlledObject {
public:
    virtual ~IControlledObject() = default;
};

class ITickObject : public virtual IControlledObject {
public:
    virtual base::Life Life() const = 0;
    virtual void Tick(float delta) = 0;
};

class ITickLateObject : public virtual IControlledObject {
public:
    virtual base::Life Life() const = 0;
    virtual void TickLate(float delta) = 0;
};

class IGrawGizmosObject : public virtual IControlledObject {
public:
    virtual base::Life Life() const = 0;
    virtual void OnGrawGizmos() = 0;
};

/// A sphere that is hidden while it is far from the camera.
class ILodObject : public virtual IControlledObject {
public:
    virtual base::Life Life() const = 0;
    virtual bool IsVisiable() const = 0;
    virtual base::Vec3 Position() const = 0;
    virtual float Radius() const = 0;
    virtual bool EnableLOD() const = 0;
    /// Below 0 for the distance of the controller; 0 for never.
    virtual float CutDis() const = 0;
    virtual void SetVisiable(bool visible) = 0;
};

/// A walker that keeps clear of others: it tells the velocity that it wants and gets the one that it should take.
class ISteerObject : public virtual IControlledObject {
public:
    virtual base::Life Life() const = 0;
    virtual base::Vec3 CalculatedSpeed() const = 0;
    virtual void SetCalculatedSpeed(base::Vec3 speed) = 0;
    virtual float GetRadius() const = 0;
    /// Whether it takes part in this frame.
    virtual bool Available() const = 0;
    virtual base::Vec3 GetDesireSpeed() const = 0;
    virtual base::Vec3 GetFeetPos() const = 0;
    virtual base::Vec3 GetCurrentForward() const = 0;
    /// Whether it walks through the other one.
    virtual bool IsIgnore(const ISteerObject& target) const = 0;
    virtual float GetHeight() const = 0;
};

/// A circle that moves through areas.
class IDynamicObject {
public:
    virtual ~IDynamicObject() = default;
    virtual base::Life Life() const = 0;
    virtual float GetRadius() const = 0;
    virtual base::Vec3 GetPosition() const = 0;
    virtual std::uint32_t GetUniqueID() const = 0;
};

/// The actor of action stages: each action asks it for the part that it drives.
class IInterfaceObject {
public:
    virtual ~IInterfaceObject() = default;
    virtual base::Life Life() const = 0;

    /// The object itself or its first part that is a T; null when none is.
    template<class T>
    T* GetInterfaceObject() {
        if (T* self = dynamic_cast<T*>(this)) return self;
        for (std::size_t i = 0; LogicScriptBase* part = InterfacePart(i); ++i)
            if (T* found = dynamic_cast<T*>(part)) return found;
        return nullptr;
    }

protected:
    /// Its parts in the order in which they are asked; null after the last one.
    virtual LogicScriptBase* InterfacePart(std::size_t /*index*/) { return nullptr; }
};

/// Has places for effects.
class IHumanBoneObject {
public:
    virtual ~IHumanBoneObject() = default;
    virtual base::Life Life() const = 0;
    /// Null when the body has no such point. The holder moves on to the next body; keep it rather than its node.
    virtual ITransformObject* GetEffectTrans(CHILD_EFFECT_POINT pointType) = 0;
    /// Tells of each new body.
    virtual HunanBoneEventSender& BoneEvent() = 0;
};

/// Plays the states of an animator, by name or by its hash. Times are seconds; `costTime` stretches the clip.
class IAnimationObject {
public:
    virtual ~IAnimationObject() = default;
    virtual base::Life Life() const = 0;
    virtual void PlayAnimation(const std::string& name, float startTime, float crossTime) = 0;
    virtual void PlayAnimation(int id, float startTime, float crossTime) = 0;
    virtual void PlayAnimation(const std::string& name, float costTime, float startTime, float crossTime) = 0;
    virtual void PlayAnimation(int id, float costTime, float startTime, float crossTime) = 0;
    virtual bool IsPlaying(const std::string& name) const = 0;
    virtual bool IsPlaying() const = 0;
    virtual void SetAnimationSpeed(float speed) = 0;
    virtual void StopAnimation() = 0;
    virtual void PauseAnimation(bool pause) = 0;
};

} // namespace Common
