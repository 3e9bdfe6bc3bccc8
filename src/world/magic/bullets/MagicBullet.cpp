/*
 * Flies in physics steps and settles its hits once a frame. OnFixedUpdate spends leftLength,
 * contacts collect new targets in hitTarget, and OnUpdate empties that list and deals the harm.
 * Each way to end here calls OnUpdate before Destroy, or the hits still waiting would be lost.
 */
#include "world/magic/bullets/MagicBullet.h"

#include "engine/physics/Physics.h"
#include "world/magic/bullets/MagicCollierCheck.h"

void MagicBullet::OnBorn() {
    hitedTarget.clear();
    hitTarget.clear();
    leftLength = _data->maxMoveLength;
    stepStart = bornPos;
    if (engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID))
        AddCheck(*body, _data->isTrigger, _data->hitWallDestroy, true, _data->radiusuCorrect);
}

void MagicBullet::OnFixedUpdate() {
    const engine::Node* body = BulletTrans();
    if (!body || leftLength <= 0) return;
    // The last step is cut to what is left: with steps of 0.6 and 0.5 to go it moves 0.5, and
    // leftLength becomes exactly 0, which OnStepsDone waits for.
    const float step = std::min(_data->moveSpeed * engine::Time::FixedDelta(), leftLength);
    leftLength -= step;
    stepStart = body->Position();
    check->rigidBodyCom->MovePosition(stepStart + body->Forward() * step);
}

// Its last step ends it, when it has met what lies at the end of its path.
void MagicBullet::OnStepsDone() {
    if (!BulletTrans() || leftLength > 0) return;
    OnUpdate();
    Destroy();
}

void MagicBullet::OnUpdate() {
    if (hitTarget.empty()) return;
    const TargetList targets = std::exchange(hitTarget, {});
    const Vec3 pos = Position();
    if (_harmInfo) _harmInfo->harmSoureTrans = BulletTrans();
    HandleTarget(targets, pos);
    Harm(GetEnemyTarget(targets), hitStart); // by now it may be past them
}

bool MagicBullet::AvoidTarget(const ITargetable& target) const {
    // True for the side that it doesn't look for: friends when it checks enemies, enemies when it
    // checks friends.
    return _checkType == (IsFriendly(target) ? CheckTargetType::Enemy : CheckTargetType::Friend);
}

void MagicBullet::OnHitEnterTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) {
    // A solid bullet would be stopped or pushed aside by them.
    if (!_data->isTrigger && AvoidTarget(target) && target.GetCollider())
        engine::Physics::IgnoreCollision(check->colliderCom.Get(), target.GetCollider());
    SendTargetMsg(target);
    // Compared by owner and kept for the whole flight, so a second contact with the same one
    // doesn't count.
    if (!IsValidTarget(&target) || std::ranges::find(hitedTarget, target.Owner()) != hitedTarget.end()) return;
    ShowHit(hitPos, hitNormal);
    if (hitTarget.empty()) hitStart = stepStart;
    hitTarget.emplace_back(&target);
    hitedTarget.push_back(target.Owner());
    if (!_data->hitTargetDestroy) return;
    OnUpdate();
    Destroy();
}

void MagicBullet::OnHitWall(Vec3 hitPos, Vec3 hitNormal) {
    if (!_data->hitWallDestroy) return;
    ShowHit(hitPos, hitNormal);
    OnUpdate(); // those that it has passed on its way there
    Destroy();
}

void MagicBullet::ShowHit(Vec3 hitPos, Vec3 hitNormal) const {
    // A zero point counts as unknown.
    MagicEffect::PlayOn(_data->collisonEffectID, hitPos == Vec3::Zero ? Position() : hitPos, hitNormal);
}
