#pragma once

#include "world/magic/MagicObject.h"

class MagicCollierCheck;

/// What the rows of bullets with a path of their own have in common.
struct BulletData : MagicObjectData {
    float maxMoveLength = 0;
    float radiusuCorrect = 0;
    int bulletID = 0, fireEffectID = 0, fireSoundID = 0, collisonEffectID = 0;
    float moveSpeed = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("maxMoveLength", maxMoveLength);
        v("radiusuCorrect", radiusuCorrect);
        v("bulletID", bulletID);
        v("fireEffectID", fireEffectID);
        v("fireSoundID", fireSoundID);
        v("collisonEffectID", collisonEffectID);
        v("moveSpeed", moveSpeed);
    }
};

/// A magic object whose body is an effect that flies. Without that body it does nothing until its time is up.
class MagicProjectile : public MagicObject {
public:
    Vec3 Position() const override { return bullet.Position(); }
    engine::Node* BulletTrans() const { return bullet.Trans(); }

protected:
    /// Flash, sound and body, where it is born. Null without a body.
    engine::Node* Fire(int fireEffectID, int fireSoundID, int bulletID);
    void OnEnded(bool fade) override { bullet.End(fade); }

    MagicEffect bullet;
};

/// One that the physics tells what it runs into.
class MagicSolidProjectile : public MagicProjectile {
protected:
    /// A radius of 0 leaves the body's own.
    void AddCheck(engine::Node& body, bool isTrigger, bool checkWall, bool checkTarget, float radius);
    virtual void OnHitWall(Vec3 /*hitPos*/, Vec3 /*hitNormal*/) {}
    virtual void OnHitEnterTarget(ITargetable& /*target*/, Vec3 /*hitPos*/, Vec3 /*hitNormal*/) {}
    /// Harms all in the sphere that are no friends; the effect stands on the normal, if there is one.
    void Explode(Vec3 pos, Vec3 normal, int effectID, int soundID, float radius);
    void OnEnded(bool fade) override;

    base::Ref<MagicCollierCheck> check;

private:
    void OnWall(engine::Collider& wall, Vec3 hitPos, Vec3 hitNormal);
    void OnTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal);
};
