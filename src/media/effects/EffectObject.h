#pragma once

#include "base/Math.h"
#include "common/objects/BaseKemoBehaviour.h"

/// Stand-in: one effect in the scene: a node of its own, which lives for a time or until it is ended.
class EffectObject final : public Com::Base::BaseKemoBehaviour {
public:
    EffectObject() { Wants(EachFrame); }

    int ID() const { return effectID; }
    int UniqueID() const { return uniqueID; }
    bool IsActive() const override { return !IsDoomed(); }

    void SetPos(base::Vec3 position);
    void SetAngle(base::Vec3 degrees);
    void Scale(float scale) { Scale(base::Vec3(scale, scale, scale)); }
    void Scale(base::Vec3 scale);
    void SetLayer(int layer, bool clearTrail = false);
    void EnableEffect(bool enable) { enableEffectRender = enable; }
    /// In seconds; 0 or less for one that lasts until it is ended.
    void SetLifeTime(float seconds) { lifeTime = seconds; }
    void SetFollowTrans(engine::Node* target, base::Vec3 offset, bool rotate);
    void Die() { Destroy(); }
    void Destroy();

    float ResKeepTime = -1;

private:
    friend class EffectManager;
    void OnFrame() override;

    int effectID = 0, uniqueID = 0;
    float lifeTime = 0, age = 0;
    bool enableEffectRender = true;
    base::Ref<engine::Node> followTrans;
    base::Vec3 followPosOffset;
    bool followRotate = false;
};
