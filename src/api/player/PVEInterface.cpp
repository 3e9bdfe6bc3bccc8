/*
 * Passes the presses and releases of the stage buttons on to the running stage, and tells scripts
 * the cooldowns to show. Each function asks for the stage's instance anew, so without the stage a
 * press does nothing and a query gives a fixed value.
 */
#include "api/player/PlayerFacades.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi2.h"
#include "world/content/dungeons/CheckpointXiagulieche_paotai.h"

// The buttons of the special stages. An index names one: 0 is the turret, 1 and 2 are those with a substitute. A rune
// id of 0 stands for the normal attack.

namespace LuaInterfaces::Facade {

namespace {

using Turret = CheckpointXiagulieche_paotai;

// Index 0 gives null here, as the turret is no SubstituteStage, so functions that rely on this
// alone treat it like a missing stage.
SubstituteStage* StageOf(int index) {
    if (index == 1) return CheckpointLonghaihuangdi1::Instance();
    return index == 2 ? CheckpointLonghaihuangdi2::Instance() : nullptr;
}

void StartAttack() {
    if (Turret* turret = Turret::Instance()) turret->GunCallback();
}

void StartBombSkill() {
    if (Turret* turret = Turret::Instance()) turret->BombCallback();
}

float SkillCDTime(int index) {
    constexpr float WithoutStage = 10;
    // Without a turret, index 0 falls through to StageOf, which gives null, and ends at 10.
    if (index == 0 && Turret::Instance()) return Turret::Instance()->CannonballInterval();
    return StageOf(index) ? StageOf(index)->FuwenSkillCD : WithoutStage;
}

float SkillPublickCDTime(int index) { return StageOf(index) ? StageOf(index)->PublicCoolDownTime : 1; }

void StartSkill(int index, int id) {
    SubstituteStage* stage = StageOf(index);
    if (!stage) return;
    // The rune is chosen before the button goes down; a normal attack has none to choose.
    if (id != 0) stage->OnClickFuwen(id);
    stage->OnClickSkillDown(id != 0);
}

// Needs the same id as StartSkill, so that press and release agree on rune or normal attack.
void StopSkill(int index, int id) {
    if (SubstituteStage* stage = StageOf(index)) stage->OnClickSkillUp(id != 0);
}

// Without a stage nothing forbids the spell, so the answer is true, for the turret too.
bool IsSpellAvalible(int index, int id) { return !StageOf(index) || StageOf(index)->IsSpellAvalible(id); }

void OnBossFullEnergy() {
    if (auto* stage = CheckpointLonghaihuangdi1::Instance()) stage->OnBossFullEnergy();
}

} // namespace

void BindPVEInterface(script::State& state) {
    state.GetModule("LuaInterfaces.PVEInterface")
        .Function("StartAttack", &StartAttack)
        .Function("StartBombSkill", &StartBombSkill)
        .Function("SkillCDTime", &SkillCDTime)
        .Function("SkillPublickCDTime", &SkillPublickCDTime)
        .Function("StartSkill", &StartSkill)
        .Function("IsSpellAvalible", &IsSpellAvalible)
        .Function("StopSkill", &StopSkill)
        .Function("OnBossFullEnergy", &OnBossFullEnergy);
}

} // namespace LuaInterfaces::Facade
