/*
 * Copies a blow's settings into the harm record, together with the striker's weapon material and
 * its position at that moment.
 */
#include "world/battle/HitSettings.h"

#include "world/roles/Role.h"

void HitSettings::Set(HarmInfo& info, const Role& striker) const {
    info.hitType = hitType;
    info.hitDis = hitDistance;
    info.hitHeight = vDis;
    info.timeScale = hitTimeScale;
    info.timeLength = timeLength;
    info.shakeID = hitShakeID;
    info.weaponMaterialType = striker.WeaponMaterialType();
    info.harmSourcePoint = striker.Position();
}
