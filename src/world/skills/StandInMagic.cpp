// Stand-in: all that skills and battles do with magic objects, until those are there.

#include "world/battle/Battle.h"
#include "world/skills/Skill.h"

MagicObject* Skill::CreatMagicObject(int, base::Vec3, base::Vec3) { return nullptr; }
MagicObject* Skill::Shoot(int, base::Vec3, base::Vec3, HarmInfo::Ptr) { return nullptr; }
void Skill::AimAtTarget(MagicObject*) const {}
void Skill::DestroyMagicObject(base::Ref<MagicObject>& obj, bool) { obj = nullptr; }

void Battle::CreatSingleEnergyBall(base::Vec3, base::Vec3, base::Vec3, int, int, int, const base::ObjectRef&,
                                   const EnergyHandle&) {}
