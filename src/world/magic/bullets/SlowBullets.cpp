/*
 * Runs zones that drift forward and harm whoever is inside at intervals. OnUpdate first refreshes
 * the area, then sets the speed and deals a due round from what the area found, and moves the body
 * last. BulletExplode ends such a zone from outside and harms enemies around its last position.
 */
#include "world/magic/bullets/SlowBullets.h"

#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/targeting/TargetCollector.h"

void MagicSlowAreaBullet::OnBorn() {
    move.Reset();
    if (engine::Node* body = Fire(_data->fireEffectID, _data->fireSoundID, _data->bulletID)) {
        move.SetValue(body, _data->moveSpeed, _data->addSpeed, _data->maxMoveLength);
        bullet.Get()->Scale(currentScale);
    }
    const float radius = currentScale * _data->radiusuCorrect;
    check.Start();
    check.SetCheckRadius(radius, radius * ExitMargin);
    check.Check = {this, &MagicSlowAreaBullet::Accepts};
    myTimeCount = 0;
    isDue = true;
}

void MagicSlowAreaBullet::OnUpdate() {
    if (!BulletTrans()) return Die();
    check.CenterPos = Position();
    check.CheckInUpdate();
    move.ScaleSpeed(check.InAreaTarget().empty() ? 1 : _data->speedSlowScale);
    // isDue is set at birth, so the first round comes with the first update. The round may end the
    // bullet, hence the second look at the body.
    if (std::exchange(isDue, false)) DoAction();
    if (!BulletTrans()) return;
    // A round falls due one update after its time is up, and the excess is dropped: with 0.5 s and
    // frames of 0.2 s, the third frame reaches 0.6 and resets to 0, and the fourth harms.
    if (DeltaTime() > 0 && (myTimeCount += DeltaTime()) >= _data->checkFreuency) {
        myTimeCount = 0;
        isDue = true;
    }
    move.Update();
    if (move.IsFinished()) Die();
}

void MagicSlowAreaBullet::DoAction() {
    const TargetList targets = check.InAreaTarget();
    if (targets.empty()) return;
    HandleTarget(targets, Position());
    if (_harmInfo) _harmInfo->hitEffectID = _data->collisonEffectID;
    Harm(targets);
}

void MagicSlowExplodeBullet::BulletExplode() {
    // Taken out before Die, so that the harm can still be dealt from it afterwards.
    const HarmInfo::Ptr record = std::move(_harmInfo);
    // On a change of maps the world and the stage notice the server's one after the other.
    const bool explodes = BulletTrans() && !Battle::IsPVPBattle() && !EffectManager::TheMap().IsServerMap();
    const Vec3 pos = Position(); // some bodies are gone with the end
    Die();
    if (!explodes) return;
    MagicEffect::Play(_data->explodeEffectID, pos);
    if (record && OwnerTarget())
        Battle::Harm(*record, TargetCollector::Instance().FindEnemy(*OwnerTarget(), pos, _data->radius, {},
                                                                    TargetCollector::AnyDirection, AnyHeight, false));
}
