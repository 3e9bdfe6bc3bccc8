#pragma once

#include "base/Enums.h"
#include "base/OrderedMap.h"

#include <span>

namespace ClientLogic {

// The numeric attributes of world objects and, in a numbering of their own, those that only the main player has:
// enumerator, id, name shown to players; then the width on the wire where it isn't 4 bytes, and the property whose
// value caps this one.
// clang-format off
#define CLIENT_BASE_PROPERTIES(X) \
    X(MAX_HP_PCT, 0, "最大生命百分比") \
    X(MAX_HP, 1, "最大生命") \
    X(PHY_ATK_PCT, 2, "物理攻击百分比") \
    X(PHY_DEF_PCT, 3, "物理防御百分比") \
    X(MAG_ATK_PCT, 4, "魔法攻击百分比") \
    X(MAG_DEF_PCT, 5, "魔法防御百分比") \
    X(PHY_ATK, 6, "物理攻击") \
    X(PHY_DEF, 7, "物理防御") \
    X(MAG_ATK, 8, "魔法攻击") \
    X(MAG_DEF, 9, "魔法防御") \
    X(PHY_IGNDEF, 10, "破甲") \
    X(MAG_IGNDEF, 11, "穿透") \
    X(CRIT, 12, "暴击") \
    X(CRIT_DMG, 13, "暴击伤害") \
    X(DEC_CRIT, 14, "暴击抗性") \
    X(DEC_CRIT_DMG, 15, "暴伤减免") \
    X(ELEM_ATK, 16, "元素伤害") \
    X(ELEM_DEF, 17, "元素抗性") \
    X(FIRE_ATK, 18, "火焰伤害") \
    X(FIRE_DEF, 19, "火焰抗性") \
    X(FROS_ATK, 20, "冰霜伤害") \
    X(FROS_DEF, 21, "冰霜抗性") \
    X(ELEC_ATK, 22, "雷电伤害") \
    X(ELEC_DEF, 23, "雷电抗性") \
    X(POSI_ATK, 24, "毒素伤害") \
    X(POSI_DEF, 25, "毒素抗性") \
    X(HOLY_ATK, 26, "神圣伤害") \
    X(HOLY_DEF, 27, "神圣抗性") \
    X(REDUCE_CD_PCT, 28, "减少CD百分比") \
    X(ADD_EXP_PCT, 29, "增加经验百分比") \
    X(CRIT_FIX_DEF, 30, "暴击减免修正") \
    X(CRIT_DMG_FIX_DEF, 31, "暴击伤害减免修正") \
    X(LAST_DMG_FIX, 32, "伤害修正") \
    X(LAST_DMG_FIXED, 33, "受到伤害修正") \
    X(LAST_HEAL_FIXED, 34, "受到治疗修正") \
    X(DIZZY, 35, "眩晕") \
    X(DIZZY_DEF, 36, "眩晕抗性") \
    X(FROZEN, 37, "冰冻") \
    X(FROZEN_DEF, 38, "冰冻抗性") \
    X(SLOW_DOWN, 39, "减速") \
    X(SLOW_DOWN_DEF, 40, "减速抗性") \
    X(IMPRISON, 41, "禁锢") \
    X(IMPRISON_DEF, 42, "禁锢抗性") \
    X(BEAT_BACK, 43, "击退") \
    X(BEAT_BACK_DEF, 44, "击退抗性") \
    X(BEAT_FLY, 45, "击飞") \
    X(BEAT_FLY_DEF, 46, "击飞抗性") \
    X(PULL, 47, "拉拽") \
    X(PULL_DEF, 48, "拉拽抗性") \
    X(CRIT_FIX, 49, "暴击修正") \
    X(CRIT_DMG_FIX, 50, "暴击伤害修正") \
    X(SKILL_DMG_FIX, 51, "技能伤害修正") \
    X(SKILL_HEAL_FIX, 52, "技能治疗修正") \
    X(POWER_ADD, 53, "能量增加") \
    X(POWER_ADD_PCT, 54, "能量增加百分比") \
    X(MOVE_SPEED, 55, "行走速度") \
    X(RUN_SPEED, 56, "速度") \
    X(MODEL_ID, 57, "模型id") \
    X(MAX_VIGOR, 58, "最大体力") \
    X(HP_STORE, 59, "血库数") \
    X(MAX_HP_STORE, 60, "血库最大值") \
    X(PROP_EXTEND3, 61, "预留属性3") \
    X(PROP_EXTEND4, 62, "预留属性4") \
    X(PROP_EXTEND5, 63, "预留属性5") \
    X(PROP_EXTEND6, 64, "预留属性6") \
    X(PROP_EXTEND7, 65, "预留属性7") \
    X(PROP_EXTEND8, 66, "预留属性8") \
    X(BASE_PROP_END, 67, "LogicObj基础属性结束", 1) \
    X(REAL_TIME_PROP_BEGIN, 68, "及时类属性起始定义", 1) \
    X(HP, 69, "生命", 4, PropertyType::MAX_HP) \
    X(VIGOR, 70, "体力") \
    X(REAL_TIME_PROP_END, 71, "及时类属性结束定义", 1) \
    X(FIGHTING, 72, "战斗力") \
    X(LEVEL_US, 73, "等级", 2) \
    X(ROLE_B, 74, "职业", 1) \
    X(BRANCH_B, 75, "分支", 1) \
    X(CAMP_TID, 76, "阵营ID", 2) \
    X(LOGIC_OBJ_DETAIL_END, 77, "logicobj详细属性结束", 1)

#define CLIENT_PLAYER_PROPERTIES(X) \
    X(EXP, 0, "经验值") \
    X(RUNE_ENERGY, 1, "符能") \
    X(RUNE_MASTER_EXP, 2, "符文精通") \
    X(RUNE_MASTER_LEVEL, 3, "符文精通等级") \
    X(APPEARANCE_EXP, 4, "外观精通") \
    X(APPEARANCE_LEVEL, 5, "外观精通等级") \
    X(LOGOUT_TIME_T, 6, "登出时间") \
    X(ALTER_CAMP_TIME, 7, "改变阵营时间") \
    X(TOTAL_HONOR, 8, "总荣誉值") \
    X(HONOR_LEVEL, 9, "荣誉等级") \
    X(WEEK_HONOR, 10, "每周荣誉值") \
    X(VIP_LEVEL, 11, "VIP等级") \
    X(PVP_STAR, 12, "竞技星级") \
    X(PVP_LEVEL, 13, "竞技等级") \
    X(PVP_EXP, 14, "竞技经验") \
    X(PVP_DAILY_FRIST_WIN_TIME, 15, "竞技场每日首胜时间") \
    X(ACHIEVE_EXP, 16, "成就点") \
    X(ACHIEVE_LEVEL, 17, "成就等级") \
    X(GUILD_POS, 18, "公会职务") \
    X(VIP_ACC_MONEY, 19, "vip钻石累计") \
    X(VIP_EXP, 20, "vip经验") \
    X(EXCHANGE_GOLD_COUNT, 21, "金币兑换次数") \
    X(EXCHANGE_ACC_COUNT, 22, "金钻兑换次数") \
    X(SITUATION_LEVEL, 23, "境界等级") \
    X(PLAYER_DETAIL_PROP_END, 24, "Player详细属性结束", 1)
// clang-format on

// The enumerators stand in a namespace of their own: PropertyType::HP is an int, and HP alone is free for others.
namespace Properties {
BASE_PLAIN_ENUM(PropertyType, int32_t, CLIENT_BASE_PROPERTIES)
BASE_PLAIN_ENUM(PlayerPropertyType, int32_t, CLIENT_PLAYER_PROPERTIES)
} // namespace Properties
using Properties::PlayerPropertyType;
using Properties::PropertyType;

struct PropertyInfo {
    int32_t Type = -1;
    int32_t MaxType = -1; // the property that caps this one, -1 for none
    int32_t TypeSize = -1;
    int32_t PtrOffset = -1; // in the server's packed layout
    std::string_view Name;
};

/// All properties, by id and by name. An entry found by its enumerator's name carries the shown name, and one found by
/// the shown name the enumerator's.
class GameProperyInfo {
public:
    using NameMap = base::OrderedMap<std::string, PropertyInfo>;
    static const NameMap& PropList();
    static const NameMap& PlayerPropList();
    static std::span<const PropertyInfo> PropIntList();
    static std::span<const PropertyInfo> PlayerPropIntList();
};

/// Look-ups that answer null for what is unknown.
class GamePropertyHelper {
public:
    static const PropertyInfo* GetBasePropertyInfo(std::string_view prop_name);
    static const PropertyInfo* GetBasePropertyInfoByInt(int32_t prop_name);
    static const PropertyInfo* GetPlayerPropertyInfoByInt(int32_t prop_name);
    /// The object property of that id, else the player's, else one whose numbers are all -1.
    static const PropertyInfo& GetAllPropertyInfoByInt(int32_t prop_name);
};

} // namespace ClientLogic
