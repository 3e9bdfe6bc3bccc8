/*
 * Computes a role's effective attributes, hit points and speeds from a base set and a flow set.
 * The base set is filled from configuration tables, a ready set or the server's player details,
 * and almost every reading adds the flow to it before applying a rate. Loading a set or a table
 * row ends in StartForBattle, which drops the flow and fills the hit points, whereas UpdateAtt
 * replaces single base values and leaves both alone. Monsters load themselves when their rendering
 * is switched on, so their level and attributes depend on the table row and the map at that
 * moment.
 */
#include "world/roles/RoleAttribute.h"

#include "base/Numbers.h"
#include "common/framework/Man.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"
#include "world/battle/Battle.h"
#include "world/roles/AttributeConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::PropertyType;

namespace {

/// A property as the server has told it. Rates come in ten-thousandths.
float Told(ClientLogic::ClientMainPlayer& player, int index) {
    return static_cast<float>(player.GetPlayerDetail().Detail.BaseProp[index]);
}

} // namespace

// The rate is itself base plus flow, so a buff can raise either the value or its rate: 1000 with a
// rate of 0.2 gives 1200. Attributes without a case come back unchanged.
float RoleAttribute::CalculateAttr(std::uint32_t attr, float val) const {
    switch (attr) {
    case EnumComAttr_MAX_HP:
        return val * (1 + GetAllAttrByIndex(EnumComAttr_MAX_HP_RATE));
    case EnumComAttr_ATTACK:
        return val * (1 + GetAllAttrByIndex(EnumComAttr_ATTACK_RATE));
    case EnumComAttr_ARMOR:
        return val * (1 + GetAllAttrByIndex(EnumComAttr_ARMOR_RATE));
    default:
        return val;
    }
}

std::string RoleAttribute::GetAttributeDesc(std::uint32_t attr) const {
    return base::EnumOf<EnumComAttr>().Print(attr) + base::NumberText(GetAttrByIndex(attr));
}

float RoleAttribute::GetHPPercent() const {
    const float maxHP = GetMaxHP();
    return maxHP > 0 ? mHP / maxHP : 0;
}

// The maximum is read at the time of the call. When it changes later, mHP stays as it was until
// the next call here.
void RoleAttribute::SetHP(float hp) {
    mHP = std::max(0.0f, std::min(hp, GetMaxHP()));
    if (_Role->IsMainPlayer()) Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PLAYER_UPDATE);
}

void RoleAttribute::StartForBattle() {
    // The flow must go first, because GetMaxHP includes it. Otherwise a base of 1000 with a flow
    // of 200 would start the battle at 1200.
    FlowAttr.Clear();
    SetHP(GetMaxHP());
}

void RoleAttribute::LoadFromSet(const AttributeSet& set) {
    BaseAttr = set;
    StartForBattle();
}

void RoleAttribute::LoadFromConfig(std::uint32_t id) {
    if (const auto set = AttributeConfig::Instance().Item(id))
        BaseAttr = *set;
    else
        ClientLogic::Debug::LogWarningFormat("row:{0},id:{1}", "", id);
    // An unknown id only logs a warning: the base values already there stay, and the battle starts
    // with them.
    StartForBattle();
}

void RoleAttribute::UpdateAtt(ClientLogic::ClientMainPlayer& playerInfo) {
    const auto told = [&](int index) { return Told(playerInfo, index); };
    const bool isMage = _Role->IsMainPlayer() && _Role->IsThirdJob();
    SetBaseAttr(EnumComAttr_ARMOR, told(PropertyType::PHY_DEF));
    SetBaseAttr(EnumComAttr_ARMOR_RATE, told(PropertyType::PHY_DEF_PCT) * 1e-4f);
    SetBaseAttr(EnumComAttr_ARMORBREAK, told(isMage ? PropertyType::MAG_IGNDEF : PropertyType::PHY_IGNDEF));
    SetBaseAttr(EnumComAttr_ATTACK, told(isMage ? PropertyType::MAG_ATK : PropertyType::PHY_ATK));
    SetBaseAttr(EnumComAttr_ATTACK_RATE, told(PropertyType::PHY_ATK_PCT) * 1e-4f);
    SetBaseAttr(EnumComAttr_ELEDAMAGE, told(PropertyType::ELEM_ATK));
    SetBaseAttr(EnumComAttr_ELEDAMAGERESIST, told(PropertyType::ELEM_DEF));
    // While the maximum is still 0, the value comes from the player object itself instead of the
    // property list.
    SetBaseAttr(EnumComAttr_MAX_HP,
                GetMaxHP() != 0 ? told(PropertyType::MAX_HP) : static_cast<float>(playerInfo.GetMaxHP()));
    SetBaseAttr(EnumComAttr_MAX_HP_RATE, told(PropertyType::MAX_HP_PCT) * 1e-4f);
}

float RoleAttribute::ToldAttack(ClientLogic::ClientMainPlayer& playerInfo) {
    constexpr int ThirdJob = 2;
    return Told(playerInfo, playerInfo.GetRole() == ThirdJob ? PropertyType::MAG_ATK : PropertyType::PHY_ATK) *
           (1 + Told(playerInfo, PropertyType::PHY_ATK_PCT) * 1e-4f);
}

std::optional<AttributeSet> RoleAttribute::CalMonsterLevelAttr(int level) const {
    const MonsterLevelAttrConfig& table = MonsterLevelAttrConfig::Instance();
    const auto ofLevel = table.GetMonsterLevelAttr(level);
    const auto own = table.GetMonsterAttrRefix(static_cast<int>(_Role->Data().LocalDatas()->InitAttrID));
    const auto usual =
        ofLevel ? AttributeConfig::Instance().Item(static_cast<std::uint32_t>(ofLevel->attrID)) : nullptr;
    if (!usual || !own) return std::nullopt;
    AttributeSet set;
    // The factors are stored from index 0 while the attributes count from 1, hence attr - 1. A
    // usual value of 500 with a factor of 1.2 gives 600.
    for (std::uint32_t attr = EnumComAttr_MAX_HP; attr <= EnumComAttr_ELEDAMAGERESIST; ++attr)
        set.SetValue(attr, usual->GetValue(attr) * base::At(own->attrRefixs, attr - 1));
    return set;
}

void RoleAttribute::InitMonster() {
    const RoleLocalData& row = *_Role->Data().LocalDatas();
    _Role->SetLevel(0);
    // A negative InitLevel means the row's own attributes apply unscaled and the level stays 0.
    // Zero takes the level of the map, and a positive one is used as it is.
    if (row.InitLevel < 0) return LoadFromConfig(row.InitAttrID);
    const ScenesManager* scenes = Man::Scene();
    if (!scenes) return;
    const int level = row.InitLevel > 0 ? row.InitLevel : scenes->mapInfo.MapLevel;
    _Role->SetLevel(level);
    if (!Man::Roles()->Current()) return;
    if (const auto set = CalMonsterLevelAttr(level))
        LoadFromSet(*set);
    else
        LoadFromConfig(row.InitAttrID);
}

float RoleAttribute::SpeedFactor(EnumComAttr own, EnumComAttr suffered) const {
    const auto share = [this](EnumComAttr attr) {
        const float value = GetAllAttrByIndex(attr);
        // Gains flatten out: a value of 1 counts as 0.5 and one of 0.25 as 0.2, so having both,
        // one own and one suffered, gives a factor of 1.3. The check for -1 avoids a division by
        // zero.
        return value == -1 ? 0 : value / (value + 1);
    };
    return 1 + share(own) - share(suffered);
}

float RoleAttribute::GetMoveSpeed() const {
    constexpr float UnknownSpeed = 8;
    if (!Battle::IsPVPBattle())
        return _Role->Data().ModeData.orignMoveSpeed *
               SpeedFactor(EnumComAttr_SELF_MOVESPEEDRATE_REFIX, EnumComAttr_TARGET_MOVESPEEDRATE_REFIX);
    // In PVP the speed comes from the server's object, in hundredths (800 gives 8), and the flow
    // has no part in it.
    const auto mirrored = ClientLogic::LogicObjects().GetClientObj(_Role->ID());
    return mirrored ? mirrored->GetMoveSpeed() * 0.01f : UnknownSpeed;
}

float RoleAttribute::GetAttackSpeed() const {
    return _Role->Data().LocalDatas()->AttackSpeed *
           SpeedFactor(EnumComAttr_SELF_ATTACKSPEEDRATE_REFIX, EnumComAttr_TARGET_ATTACKSPEEDRATE_REFIX);
}

void RoleAttribute::OnSpwan() {
    FlowAttr.Clear();
    BaseAttr.Clear();
    // Set directly, since SetHP would raise the UI event for a main player.
    mHP = 0;
}

void RoleAttribute::OnRender(bool bIsRender) {
    // Runs each time rendering is switched on, so a monster that loads its attributes here also
    // loses its flow and regains full hit points.
    if (bIsRender && _Role->IsRoleType(RoleType::MONSTER)) InitMonster();
}

void RoleAttribute::OnScene(const MapInfo&, int type) {
    // Unlike StartForBattle this keeps the flow, so the refill goes up to the buffed maximum.
    if (type == SceneEntered) SetHP(GetMaxHP());
}
