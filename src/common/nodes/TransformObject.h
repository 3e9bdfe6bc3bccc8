#pragma once

#include "engine/core/Node.h"

namespace Common {

/// Something with a place that others follow. Its node may be missing.
class ITransformObject {
public:
    virtual ~ITransformObject() = default;
    virtual base::Life Life() const = 0;
    virtual engine::Node* GetTrans() const = 0;
};

/// Something that the camera follows or looks at.
class ICameraTarget {
public:
    virtual ~ICameraTarget() = default;
    virtual base::Life Life() const = 0;
    virtual base::Vec3 GetLookTargetPosition() const = 0;
    virtual base::Vec3 GetLookTargetAngle() const = 0;
};

} // namespace Common

/// Carries the place of something whose node comes and goes. While there is none, it answers from what it last saw.
class TransformObject : public base::Tracked, public Common::ITransformObject, public Common::ICameraTarget {
    using Vec3 = base::Vec3;

public:
    TransformObject() = default;
    explicit TransformObject(base::Ref<engine::Node> t) { SetTrans(t); }
    base::Life Life() const override { return Tracked::Life(); }

    /// Takes over the node's place and hangs it below the parent, when there is one.
    void SetTrans(base::Ref<engine::Node> t);
    void ClearTrans() { trans = nullptr; }
    engine::Node* GetTrans() const override { return trans.Get(); }
    bool IsValid() const { return static_cast<bool>(trans); }
    /// Holds for later nodes, too.
    void SetParent(base::Ref<engine::Node> par);
    void SetChild(base::Ref<engine::Node> child);
    void AddChild(TransformObject& /*obj*/) {}

    Vec3 Position() const;
    void SetPosition(Vec3 value);
    Vec3 EulerAngles() const { return trans ? trans->EulerAngles() : lastAngle; }
    void SetEulerAngles(Vec3 value);
    base::Quat Rotation() const { return trans ? trans->Rotation() : lastRotation; }
    Vec3 Forward() const { return Rotation() * Vec3::Forward; }
    Vec3 Up() const { return Rotation() * Vec3::Up; }
    Vec3 Right() const { return Rotation() * Vec3::Right; }
    void TurnY180() { SetEulerAngles(EulerAngles() + Vec3{0, 180, 0}); }

    /// As last read or written.
    Vec3 LastPos() const { return lastPos; }
    /// As last written.
    Vec3 LastAngle() const { return lastAngle; }

    /// To the world. Without a node any point becomes the last position.
    Vec3 TransformPoint(Vec3 pos) const { return trans ? trans->TransformPoint(pos) : lastPos; }

    Vec3 GetLookTargetPosition() const override { return Position(); }
    Vec3 GetLookTargetAngle() const override { return EulerAngles(); }

private:
    base::Ref<engine::Node> trans, parent;
    mutable Vec3 lastPos;
    Vec3 lastAngle;
    base::Quat lastRotation{0, 0, 0, 0}; // turns nothing
};
