#include "engine/physics/Physics.h"
#include "world/actions/CastMoves.h"

using base::Vec3;

void BulletMoveCheckTarget::SetData(base::Ref<engine::Node> bulletTrans, float bulletRadius, float bulletHalfLength) {
    trans = bulletTrans;
    CheckRadius = bulletRadius;
    MoveRadius = CheckLength = bulletHalfLength;
}

void BulletMoveCheckTarget::SetLayer() {
    using enum engine::Layer;
    checkLayer = HitWallStop ? engine::LayerMask({Ground, Wall, Hurt}) : CheckTarget ? engine::LayerMask({Hurt}) : 0;
}

std::vector<engine::RayHit> BulletMoveCheckTarget::RayCheckTarget(Vec3 moveDelta, float deltaLength) {
    return engine::Physics::SphereCastAll(trans->Position(), CheckRadius, moveDelta, CheckLength + deltaLength,
                                          checkLayer);
}
