#pragma once

#include "base/OrderedMap.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/LocalMapConfig.h"
#include "world/roles/RoleTypes.h"
#include "world/skills/FuWenData.h"

#define SKILL_TARGET_TYPES(X) X(None, 1) X(Target_Direction, 2) X(Target, 3) X(Direction, 4) X(Point, 5)
BASE_ENUM(Skill_Target_Type, int, SKILL_TARGET_TYPES)
#define SKILL_USE_TYPES(X) X(Once, 1) X(Constant, 2) X(Passive, 3)
BASE_ENUM(Skill_Use_Type, int, SKILL_USE_TYPES)

/// What every skill has, whatever its script does. Times are in seconds.
struct SkillBaseData {
    int id = 0;
    std::string name, description, icon;
    ElementType elementType{}; // not for normal attacks
    Skill_Target_Type targetType{};
    Skill_Use_Type useType{};
    int weaponUseType = 0;
    int hitEffectID = 0; // 0 leaves it to the material of the weapon
    int dieEffectID = 0;
    float dieForce = 0;
    bool useHitHeightLight = false;
    bool isAttackSkill = false, isDefendSkill = false, isCureSkill = false, allowMuilty = false;
    bool hasAnimation = false;
    bool isNormalAttack = false;
    bool ignoreHitBev = false; // blows don't move the caster
    bool isActiveCamera = false;
    std::vector<std::string> activeMessage; // text events; a use sends one of them
    float spellDistance = 0;
    float spellAngle = 0;        // how far an AI may face away from its target
    float battlePrepareTime = 0; // from getting the skill to its first use
    float publicCoolDownTime = 0;
    float coolDownTime = 0;
    float delayCoolTime = 0;
    int activeCount = 0;
    float energyCost = 0;
    int maxLevel = 0;
    std::vector<int> deBuffID;   // come with each of its harms
    std::vector<float> attValue; // see SkillAttObject

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("name", name);
        v("description", description);
        v("icon", icon);
        v("elementType", elementType);
        v("targetType", targetType);
        v("useType", useType);
        v("weaponUseType", weaponUseType);
        v("hitEffectID", hitEffectID);
        v("dieEffectID", dieEffectID);
        v("dieForce", dieForce);
        v("useHitHeightLight", useHitHeightLight);
        v("isAttackSkill", isAttackSkill);
        v("isDefendSkill", isDefendSkill);
        v("isCureSkill", isCureSkill);
        v("allowMuilty", allowMuilty);
        v("hasAnimation", hasAnimation);
        v("isNormalAttack", isNormalAttack);
        v("ignoreHitBev", ignoreHitBev);
        v("isActiveCamera", isActiveCamera);
        v("activeMessage", activeMessage, base::StoredArray());
        v("spellDistance", spellDistance);
        v("spellAngle", spellAngle);
        v("battlePrepareTime", battlePrepareTime);
        v("publicCoolDownTime", publicCoolDownTime);
        v("coolDownTime", coolDownTime);
        v("delayCoolTime", delayCoolTime);
        v("activeCount", activeCount);
        v("energyCost", energyCost);
        v("maxLevel", maxLevel);
        v("deBuffID", deBuffID, base::StoredArray());
        v("attValue", attValue, base::StoredArray());
    }
};

/// The skills of the local world. Each has two rows: a base row, and in `data` that of its script.
class SkillConfig : public LocalMapConfig<SkillConfig, LocalLogicData> {
public:
    std::unordered_map<int, base::Shared<SkillBaseData>> baseData;
    base::OrderedMap<int, base::Shared<FuWenData>> fuWenData2;

    // Null for an unknown id.
    const base::Shared<SkillBaseData>& GetBaseData(int id) const { return FindRow(baseData, id); }
    base::Shared<FuWenData> GetFuWenData2(int id) const {
        const auto* row = fuWenData2.Find(id);
        return row ? *row : nullptr;
    }
    /// No skill has rows for the values of its buffs.
    static std::nullptr_t GetBuffData(int /*id*/) { return nullptr; }
    base::VariantList GetDataObject(int id) const override {
        return {base::ToVariant(GetBaseData(id)), base::ToVariant(GetData(id))};
    }
    const base::OrderedMap<int, base::Shared<FuWenData>>& RuneInfo() const { return fuWenData2; }

    template<class V>
    void Fields(V& v) {
        LocalMapConfig::Fields(v);
        v("baseData", baseData);
        v("fuWenData2", fuWenData2);
    }
};
