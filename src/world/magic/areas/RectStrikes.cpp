/*
 * Harms the enemies of the owner inside a rectangle on the ground. MagicRectArea strikes several
 * times over its life, either ahead of its birthplace or between four corners given by
 * SetRectPosition; MagicHand strikes once, along the direction of its effect. Both share the
 * search, the warning and the clean-up of MagicRectStrike.
 */
#include "world/magic/areas/RectStrikes.h"

#include "base/Random.h"
#include "media/effects/EffectObject.h"
#include "world/battle/Battle.h"
#include "world/targeting/TargetCollector.h"

using base::Vec2;
using base::Vec3;

void MagicRectStrike::SetHarmInfo(HarmInfo::Ptr info) {
    if (info) info->weaponMaterialType = WEAPON_MATERIAL_TYPE::Blade;
    MagicObject::SetHarmInfo(std::move(info));
}

TargetList MagicRectStrike::EnemiesAhead(Vec3 start, Vec3 direction, float length, float width) const {
    if (!OwnerTarget()) return {};
    // The search takes half the width, to each side of the middle line.
    return TargetCollector::Instance().FindEnemyTargetByRect(*OwnerTarget(), start, direction, width / 2, length,
                                                             AnyHeight);
}

void MagicRectStrike::ShowWarning(int effectID, Vec3 pos) {
    if (EffectObject* warning = waringEffect.Creat(effectID, pos, bornAngle)) warning->SetColor(GetWaringAreaColor());
}

void MagicRectStrike::OnEnded(bool fade) {
    areaEffect.End(fade);
    waringEffect.End(fade);
}

void MagicRectArea::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) {
    WithRow::LoadConfigFromObject(row);
    _times = _data->checkTimes;
    // Corners from an earlier life are dropped, so without a new SetRectPosition the strikes use
    // length and width.
    mPoints.reset();
}

void MagicRectArea::SetRectPosition(float x1, float z1, float x2, float z2, float x3, float z3, float x4, float z4) {
    mPoints = Corners{{{x1, z1}, {x2, z2}, {x3, z3}, {x4, z4}}};
    // The centre is halfway between the first and third corners, so the corners have to be given
    // in order round the edge. (0, 0), (4, 0), (4, 2), (0, 2) give x 2 and z 1.
    bornPos = {(x1 + x3) / 2, 0, (z1 + z3) / 2};
    if (EffectObject* effect = areaEffect.Get()) effect->SetPos(bornPos);
    ShowWarning(_data->warningEffectID, bornPos);
}

bool MagicRectArea::IsContain(const Corners& corners, Vec2 point) {
    const auto side = [point](Vec2 from, Vec2 to) {
        return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
    };
    const auto& [a, b, c, d] = corners;
    // Opposite edges are taken in the same direction, so a point between them has them on
    // different sides and the product is negative. In a 4 by 2 rectangle from the origin, (1, 1)
    // gives -16 and -12 and is inside; (5, 1) gives 20 for the second pair and is outside. Points
    // on an edge count as inside.
    return side(b, a) * side(c, d) <= 0 && side(a, d) * side(b, c) <= 0;
}

void MagicRectArea::OnBorn() {
    MagicEffect::PlaySound(_data->bornSound, bornPos);
    areaEffect.Creat(_data->areaEffectID, bornPos, bornAngle);
    DoShake(0, bornPos);
    checkCount = 0;
    // Seconds between strikes: a life of 5, a delay of 1 and 4 times give 1, so they fall at 1, 2,
    // 3 and 4.
    frequency = (lifeTime - _data->delayTime) / static_cast<float>(std::max(_times, 1));
}

void MagicRectArea::OnUpdate() {
    // At most one strike in each update, so strikes that are late follow in the next frames.
    if (checkCount >= _times || timeCount < static_cast<float>(checkCount) * frequency + _data->delayTime) return;
    ++checkCount;
    Harm(mPoints ? GetTargets()
                 : EnemiesAhead(bornPos, base::Quat::Euler(bornAngle) * Vec3::Forward, _data->length, _data->width));
}

TargetList MagicRectArea::GetTargets() const {
    const ITargetable* owner = OwnerTarget();
    TargetList targets;
    for (const auto& target : TargetCollector::Instance().Targets()) {
        if (!owner || !target || target->IsDead() || !target->IsTargetAvailable() || !target->GetTargetTrans() ||
            Battle::IsFriendly(owner->Group(), *target))
            continue;
        const Vec3 centre = CentreOf(*target);
        // Only the centre of the target counts, and its height is ignored.
        if (IsContain(*mPoints, {centre.x, centre.z})) targets.push_back(target);
    }
    return targets;
}

Vec3 MagicHand::Direction() const { return areaEffect.Trans() ? areaEffect.Trans()->Forward() : Vec3::Zero; }

void MagicHand::OnBorn() {
    mTimeCount = 0;
    mIsHurt = false;
    // From the hand to the middle of its rectangle: length 8 and rectDis 1 give 5, as the
    // rectangle reaches from 1 to 9.
    const float toMiddle = _data->length / 2 + _data->rectDis;
    if (Battle::IsPVPBattle()) bornAngle.y = static_cast<float>(base::Random::Range(0, 360));
    EffectObject* hand = areaEffect.Creat(_data->handEffectID, bornPos, bornAngle);
    // The hand is moved back so that the middle of its rectangle lies on the original birthplace.
    // This needs the effect first, since Direction is read from it.
    if (hand && Battle::IsPVPBattle()) hand->SetPos(bornPos -= Direction() * toMiddle);
    MagicEffect::PlaySound(_data->bornSound, bornPos);
    ShowWarning(_data->warningEffectID, bornPos + Direction() * toMiddle);
}

void MagicHand::OnUpdate() {
    // The time stops counting after the one strike, as mIsHurt is tested first.
    if (mIsHurt || (mTimeCount += DeltaTime()) < _data->harmTime) return;
    mIsHurt = true;
    waringEffect.End(false);
    if (OwnerTarget()) {
        const TargetList targets =
            EnemiesAhead(bornPos + Direction() * _data->rectDis, Direction(), _data->length, _data->width);
        HandleTarget(targets, bornPos);
        Harm(targets, bornPos);
    }
    DoShake(0, bornPos);
}
