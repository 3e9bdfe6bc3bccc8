#include "media/effects/EffectObject.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"

void EffectObject::SetPos(base::Vec3 position) { GetNode()->SetPosition(position); }
void EffectObject::SetAngle(base::Vec3 degrees) { GetNode()->SetEulerAngles(degrees); }
void EffectObject::Scale(base::Vec3 scale) { GetNode()->SetLocalScale(scale); }
void EffectObject::SetLayer(int layer, bool /*clearTrail*/) { GetNode()->SetLayer(layer); }
void EffectObject::Destroy() { engine::Destroy(GetNode()); }

void EffectObject::SetFollowTrans(engine::Node* target, base::Vec3 offset, bool rotate) {
    followTrans = target;
    followPosOffset = offset;
    followRotate = rotate;
}

void EffectObject::OnFrame() {
    if (followTrans) {
        SetPos(followTrans->TransformPoint(followPosOffset));
        if (followRotate) GetNode()->SetRotation(followTrans->Rotation());
    }
    age += engine::Time::Delta();
    if (lifeTime > 0 && age >= lifeTime) Destroy();
}
