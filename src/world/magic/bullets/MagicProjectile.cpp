/*
 * Starts, watches and ends the body of a flying magic object. Fire plays flash and sound and
 * creates the body; AddCheck puts a collider check on it and routes its contacts through OnWall
 * and OnTarget to the hooks that subclasses override. OnEnded takes the check off before the body
 * goes.
 */
#include "world/magic/bullets/MagicProjectile.h"

#include "media/effects/EffectObject.h"
#include "world/magic/bullets/MagicCollierCheck.h"

engine::Node* MagicProjectile::Fire(int fireEffectID, int fireSoundID, int bulletID) {
    MagicEffect::Play(fireEffectID, bornPos, bornAngle);
    MagicEffect::PlaySound(fireSoundID, bornPos);
    bullet.Creat(bulletID, bornPos, bornAngle);
    return BulletTrans();
}

void MagicSolidProjectile::AddCheck(engine::Node& body, bool isTrigger, bool checkWall, bool checkTarget,
                                    float radius) {
    check = MagicCollierCheck::Creat(body, isTrigger, checkWall, checkTarget, radius > 0, radius);
    check->OnHitWall = {this, &MagicSolidProjectile::OnWall};
    check->OnHitTargetEnter = {this, &MagicSolidProjectile::OnTarget};
    // Also when the effect ends by itself and goes to somebody else.
    bullet.Get()->OnRecycled = {check.Get(), &MagicCollierCheck::Restore};
}

void MagicSolidProjectile::OnWall(engine::Collider&, Vec3 hitPos, Vec3 hitNormal) { OnHitWall(hitPos, hitNormal); }

void MagicSolidProjectile::OnTarget(ITargetable& target, Vec3 hitPos, Vec3 hitNormal) {
    OnHitEnterTarget(target, hitPos, hitNormal);
}

void MagicSolidProjectile::Explode(Vec3 pos, Vec3 normal, int effectID, int soundID, float radius) {
    MagicEffect::PlaySound(soundID, pos);
    MagicEffect::PlayOn(effectID, pos, normal);
    Harm(GetEnemyTarget(TargetsInSphere(pos, radius)), pos);
}

void MagicSolidProjectile::OnEnded(bool fade) {
    // Without a body there is nothing left to restore here, as the OnRecycled hook has seen to it.
    // The check has to let go before the base class ends the effect.
    if (check && bullet.Get()) check->Restore();
    check = nullptr;
    MagicProjectile::OnEnded(fade);
}
