/*
 * Enters the configuration tables of roles, their row types and some components into the class
 * registry, each under its name as text. RegisterTable handles the pairs of table and row; types
 * without such a pair are registered one by one. RegisterRoles calls this before it registers the
 * roles themselves.
 */
#include "world/Register.h"
#include "world/behaviour/BornRuleConfig.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RagdollComponent.h"
#include "world/body/RoleModelInfo.h"
#include "world/roles/AttributeConfig.h"
#include "world/roles/HarmInfo.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/RoleBaseConfig.h"

namespace {

// The table gets ILocalConfig as its base, the row none. The names are plain text that the
// compiler can't compare with the types, so a renamed class needs its string changed by hand.
template<class Table, class Row>
void RegisterTable(const char* table, const char* row) {
    // The word template is needed because the result depends on Table; without it the compiler
    // would take the < for a comparison.
    base::ClassRegistry::Register<Table>(table).template Base<ILocalConfig>();
    base::ClassRegistry::Register<Row>(row);
}

} // namespace

void RegisterRoleTables() {
    using Classes = base::ClassRegistry;
    RegisterTable<RoleBaseConfig, RoleLocalData>("RoleBaseConfig", "RoleLocalData");
    RegisterTable<PlayerMapConfig, PlayerMapInfo>("PlayerMapConfig", "PlayerMapInfo");
    RegisterTable<AttributeConfig, AttributeSet>("AttributeConfig", "AttributeSet");
    RegisterTable<MonsterLevelAttrConfig, MonsterLevelAttrData>("MonsterLevelAttrConfig", "MonsterLevelAttrData");
    // Registered alone, as no table class is paired with it here.
    Classes::Register<MonsterAttrRefixData>("MonsterAttrRefixData");
    RegisterTable<MapFightConfig, MapFightConfigData>("MapFightConfig", "MapFightConfigData");
    RegisterTable<HurtRuleConfig, HurtBevData>("HurtRuleConfig", "HurtBevData");
    RegisterTable<ImpactConfig, ImpactEffectData>("ImpactConfig", "ImpactEffectData");
    RegisterTable<AnimationConfig, AnimationData>("AnimationConfig", "AnimationData");
    RegisterTable<RoleAnimationConfig, RoleAnimationContainerItem>("RoleAnimationConfig", "RoleAnimationContainerItem");
    Classes::Register<RoleAnimationItem>("RoleAnimationItem");
    RegisterTable<BornRuleConfig, BornRule>("BornRuleConfig", "BornRule");
    RegisterTable<DieRuleConfig, DieRule>("DieRuleConfig", "DieRule");
    Classes::Register<HurtInfoConfigItem>("HurtInfoConfigItem");

    // What the templates of bodies and weapons carry.
    Classes::Register<WeaponInfo>("WeaponInfo").Base<engine::Component>();
    // With engine::Component as their base, these are known to the registry as components.
    Classes::Register<RoleModelInfo>("RoleModelInfo").Base<engine::Component>();
    Classes::Register<RagdollComponent>("RagdollComponent").Base<engine::Component>();
    Classes::Register<ModelComponent>("ModelComponent").Base<engine::Component>();
}
