/*
 * Enters the types behind fighting into the class registry under string names, so that they can be
 * found by name. RegisterFighting is the way in from outside: it registers a few shared records
 * itself, then hands over to one function per area. Where a class and its Base are both registered
 * in this code, the parent goes in first, and new entries should keep that order. The string is
 * the key of an entry, so renaming a class in C++ leaves its key as it was.
 */
#include "world/ai/BaseFightAI.h"
#include "world/battle/BattleTarget.h"
#include "world/battle/ChuJueBev.h"
#include "world/battle/Register.h"
#include "world/buffs/Register.h"
#include "world/motion/EffectPlayRole.h"
#include "world/qte/BeQTEBase.h"
#include "world/qte/QTEBase.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/timelines/TimeLineAction.h"

namespace {

using Classes = base::ClassRegistry;

// The nested RoleSkill::Instances gets the flat key RoleSkillInstances, one letter away from the
// RoleSkillInstance entry above it.
void RegisterSkills() {
    Classes::Register<SkillConfig>("SkillConfig").Base<ILocalConfig>();
    Classes::Register<SkillBaseData>("SkillBaseData");
    Classes::Register<FuWenData>("FuWenData");
    Classes::Register<RoleSkillInstance>("RoleSkillInstance");
    Classes::Register<RoleSkill::Instances>("RoleSkillInstances");
    Classes::Register<Skill>("Skill").Base<CSScriptBase>();
    Classes::Register<SkillLogicBaseData>("SkillLogicBaseData").Base<LocalLogicData>();
}

// Effects and the one-off attribute change are registered directly; control, harm modifier, shield
// and health buffs come from a function per group, so a new buff of those kinds belongs there.
void RegisterBuffs() {
    Classes::Register<BuffDataConfig>("BuffDataConfig").Base<ILocalConfig>();
    Classes::Register<BuffData>("BuffData");
    Classes::Register<BuffLocalConfig>("BuffLocalConfig").Base<ILocalConfig>();
    Classes::Register<BuffLocalData>("BuffLocalData");
    Classes::Register<BuffBase>("BuffBase");
    RegisterBuff<BuffOneEffect>("BuffOneEffect");
    RegisterBuff<BuffMuiltyEffect>("BuffMuiltyEffect");
    RegisterBuff<BuffAttChangeOnce>("BuffAttChangeOnce");
    RegisterBuff<BuffLoopEffect>("BuffLoopEffect");
    RegisterControlBuffs();
    RegisterHarmModifierBuffs();
    RegisterShieldBuffs();
    RegisterHealthBuffs();
}

// The scripts name BaseAI as their base in the template arguments, where the plain entries chain
// Base instead.
void RegisterAI() {
    Classes::Register<AIConfigX>("AIConfigX").Base<ILocalConfig>();
    Classes::Register<BaseFightAIData>("BaseFightAIData").Base<LocalLogicData>();
    Classes::Register<AICommonData>("AICommonData").Base<BaseFightAIData>();
    Classes::Register<BaseAI>("BaseAI").Base<CSScriptBase>();
    RegisterScript<AIDefault, BaseAI>("AIDefault");
    RegisterScript<BaseFightAI, BaseAI>("BaseFightAI");
    RegisterScript<AIExample, BaseAI>("AIExample");
}

void RegisterQuickTimeEvents() {
    Classes::Register<QTEConfig>("QTEConfig").Base<ILocalConfig>();
    Classes::Register<QTEConfigItem>("QTEConfigItem");
    Classes::Register<QTEBase>("QTEBase");
    Classes::Register<BeQTEConfig>("BeQTEConfig").Base<ILocalConfig>();
    Classes::Register<BeQTEConfigItem>("BeQTEConfigItem");
    Classes::Register<BeQTESubConfigItem>("BeQTESubConfigItem").Base<BeQTEConfigItem>();
    Classes::Register<BeQTEBase>("BeQTEBase");
    // Besides its base, this entry publishes ToString as an operation under that name.
    Classes::Register<BeQTESub>("BeQTESub").Base<BeQTEBase>().Operation("ToString", &BeQTESub::ToString);
}

} // namespace

void RegisterFighting() {
    Classes::Register<HarmInfo>("HarmInfo");
    Classes::Register<BattleTarget>("BattleTarget").Base<engine::Component>();
    Classes::Register<EffectPlayConfig>("EffectPlayConfig").Base<ILocalConfig>();
    Classes::Register<EffectLogicData>("EffectLogicData");
    RegisterSkills();
    RegisterBuffs();
    RegisterFinishers();
    RegisterTimeLines();
    RegisterAI();
    RegisterQuickTimeEvents();
}
