#include "world/skills/PlayerSkill.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "world/battle/Battle.h"
#include "world/roles/Player.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/RoleSkillInstance.h"

using ClientLogic::Debug;

namespace {

auto& Tables() { return *ClientLogic::LogicClient::GetSingleton().GetClientConfig(); }

/// The arguments of the first entry of a set cell.
std::vector<int> FirstArray(const ClientLogic::RowPtr& row, const char* column) {
    const ClientLogic::DBCPtr entry = row ? row->GetSubFirstDBC(column) : nullptr;
    return entry ? entry->IntArray : std::vector<int>();
}

/// What one skill hands over to the one that takes its place.
class CoolDown {
public:
    explicit CoolDown(const RoleSkillInstance* from) {
        if (!from) return;
        start_ = from->LastCoolDownStartTime();
        length_ = from->CoolDownTime();
        left_ = from->LeftCoolDownTime();
    }
    void GiveTo(RoleSkillInstance& to) const { to.SetCoolDownTime(start_, length_, left_); }

private:
    float start_ = 0, length_ = 0, left_ = 0;
};

} // namespace

void PlayerSkill::OnRender(bool bIsRender) {
    RoleSkill::OnRender(bIsRender);
    if (!bIsRender) return;
    AddSpecialSkill(rollSkill);
    rushSkill = _Role->Data().LocalDatas()->RushSkillID;
    AddSpecialSkill(rushSkill);
    for (const int type : FirstArray(static_cast<Player*>(_Role)->PlayerLocalData(), "WeaponType"))
        if (const ClientLogic::RowPtr weapon = Tables().GetRow("WeaponAttack", type))
            InitLocalSkill(type, FirstArray(weapon, "Skill"));
}

void PlayerSkill::InitLocalSkill(int type, std::span<const int> skill) {
    Debug::LogFormat("Role ID:{0},Count:{1}", _Role->ID(), static_cast<int>(skill.size()));
    std::uint8_t pos = 0;
    for (const int id : skill)
        UpdateSkillDic({.uiSkillType = ClientSkillInfo::NormalSkill,
                        .uiSkillPos = ++pos,
                        .uiWeaponType = static_cast<std::uint16_t>(type),
                        .uiSkillID = static_cast<std::uint32_t>(id),
                        .uiSkillLevel = 1});
    if (Instances* skills = normalSkillInfo.Find(type)) {
        std::ranges::stable_sort(*skills, {}, &RoleSkillInstance::Index);
        orignNormalSkillInfo[type] = *skills;
    }
    localInited.insert(type);
}

void PlayerSkill::UpdateSkillDic(const ClientSkillInfo& info) {
    const InstancePtr instance = CreatSkillInstance(static_cast<int>(info.uiSkillID));
    if (!instance) return;
    Instances& skills = normalSkillInfo[info.uiWeaponType];
    const auto inSlot = std::ranges::find(skills, int{info.uiSkillPos}, &RoleSkillInstance::Index);
    (inSlot == skills.end() ? skills.emplace_back() : *inSlot) = instance;
    instance->SetSkillInfo(info);
}

void PlayerSkill::SetCurrentUseSkill(int type, std::span<const int> attack, std::span<const int> skill) {
    if (type < 0 || type == currentUseWeaponSkill) return;
    if (!localInited.contains(type)) InitLocalSkill(type, skill);
    currentUseWeaponSkill = type;
    if (const Instances* skills = normalSkillInfo.Find(type)) SetNormalSkills(*skills);
    if (!attack.empty() && !normalAttackInfo.Contains(type)) normalAttackInfo[type] = CreatSkillInstances(attack);
    if (const Instances* chain = normalAttackInfo.Find(type)) SetNormalAttacks(*chain);
    UpdateLocalSkill();
}

void PlayerSkill::UpdateLocalSkill() {
    const auto* combat = ClientLogic::LogicClient::GetSingleton().GetLogicBox().GetLogic<ClientLogic::CombatLogic>();
    int sum = 0, count = 0;
    for (int k = 0; k < std::ssize(normalSkillInstance); ++k) {
        RoleSkillInstance* instance = GetCurrentSkillInstanceByIndex(k);
        if (!instance) continue;
        const auto* slot = combat && k < NormalPosCount
                               ? combat->GetSkillSlotBySkillPos(static_cast<ClientLogic::SKILL_POS>(FirstNormalPos + k))
                               : nullptr;
        instance->SetSkillValid(slot && slot->CanUse());
        if (!slot || !combat->GetSkill(slot->SkillID).IsValid()) continue;
        const int level = combat->GetSkill(slot->SkillID).Level;
        instance->SetLevel(level);
        sum += level;
        ++count;
    }
    for (const InstancePtr& attack : normalAttackInstance) attack->SetLevel(count == 0 ? 1 : (sum + count - 1) / count);
}

RoleSkillInstance* PlayerSkill::GetWeaponSkill(int type, int index) const {
    const Instances* skills = normalSkillInfo.Find(type);
    return skills && index >= 1 && index <= std::ssize(*skills) ? base::At(*skills, index - 1).get() : nullptr;
}

RoleSkill::Instances PlayerSkill::GetAllWeaonSkill() const {
    Instances all;
    for (const auto& [type, skills] : normalSkillInfo) all.insert(all.end(), skills.begin(), skills.end());
    return all;
}

std::vector<int> PlayerSkill::GetAllSkillID() const {
    std::vector<int> ids;
    for (const InstancePtr& instance : GetAllWeaonSkill()) ids.push_back(instance->ID());
    return ids;
}

base::OrderedMap<int, std::vector<SkillUIInfo>> PlayerSkill::GetNormalSkillUiInfo() const {
    base::OrderedMap<int, std::vector<SkillUIInfo>> infos;
    for (const auto& [type, skills] : normalSkillInfo)
        for (const InstancePtr& instance : skills) infos[type].emplace_back(*instance);
    return infos;
}

bool PlayerSkill::ReplaceSkill(int weapon, int index, const ClientFuWenData& fuwen) {
    RoleSkillInstance* old = GetWeaponSkill(weapon, index);
    if (!old) return false;
    const CoolDown coolDown(old);
    TakeAway(old->shared_from_this(), false);
    const InstancePtr instance = CreatSkillInstance(fuwen.data->skillID);
    if (!instance) return false;

    instance->SetSkillRuneInfo(old->Level(), old->Index());
    base::At(normalSkillInfo.At(weapon), index - 1) = instance;
    const bool isInHand = weapon == currentUseWeaponSkill;
    if (isInHand) {
        base::At(normalSkills, index - 1) = instance->ID();
        base::At(normalSkillInstance, index - 1) = instance;
    }
    AddSkill(instance, isInHand);
    coolDown.GiveTo(*instance);
    Tell(EventNotify::NormalSkillReplace, instance.get());
    return true;
}

void PlayerSkill::ResetWeaponSkill() {
    normalSkillInfo = orignNormalSkillInfo;
    for (const InstancePtr& instance : GetAllWeaonSkill()) instance->ResetCoolDown();
    if (const Instances* skills = normalSkillInfo.Find(currentUseWeaponSkill)) SetNormalSkills(*skills);
}

int PlayerSkill::CommonSkill() const { return commonSkillInstance ? commonSkillInstance->ID() : 0; }

RoleSkillInstance* PlayerSkill::SetCommonSkill(const ClientFuWenData& fuwen) {
    const CoolDown coolDown(commonSkillInstance.get());
    TakeAway(std::exchange(commonSkillInstance, nullptr), false);
    const InstancePtr instance = CreatSkillInstance(fuwen.data->skillID);
    if (!instance) return nullptr;
    instance->SetSkillRuneInfo(fuwen.level, 0);
    AddSkill(instance, true);
    commonSkillInstance = instance;
    coolDown.GiveTo(*instance);
    Tell(EventNotify::CommonSkillUpdate, instance.get());
    return instance.get();
}

void PlayerSkill::RemoveCommonSkill(bool destroy) {
    if (!commonSkillInstance) return;
    TakeAway(std::exchange(commonSkillInstance, nullptr), destroy);
    _Role->OnEvent(EventNotify::CommonSkillUpdate);
}

void PlayerSkill::ChangeAttack(std::span<const int> attack) { SetNormalAttacks(attack); }
void PlayerSkill::RecoverAttack() { SetNormalAttacks(normalAttackInfo.At(currentUseWeaponSkill)); }

void PlayerSkill::OnUpdateBody(const RoleLocalData& localData) {
    if (&localData == _Role->Data().LocalDatas().get()) {
        if (lastAttack) ChangeAttack(*std::exchange(lastAttack, std::nullopt));
    } else if (!localData.AttackID.empty()) {
        if (!lastAttack) lastAttack = normalAttacks; // from one strange body to the next it stays its own
        ChangeAttack(localData.AttackID);
    }
}

void PlayerSkill::UpdateRushSkill(std::uint8_t role, std::uint8_t branch) {
    const ClientLogic::RowPtr player = Tables().GetPlayerConfig(role, branch);
    if (!player) return Debug::LogWarning("player jop config is empty,cant creat player:", role, "branchType", branch);
    const int model = player->GetInt("Model", 0);
    if (model == 0)
        return Debug::LogWarning("player local render info is empty,cant creat player:", role, "branchType", branch);
    const auto row = RoleBaseConfig::Instance().GetData(model);
    if (!row) return Debug::LogWarning("player creat fail,because local config is null,ID:", model);
    rushSkill = row->RushSkillID;
    AddSpecialSkill(rushSkill);
}

void PlayerSkill::OnScene(const MapInfo&, int type) {
    if (type == SceneEntered && !Battle::IsPVPBattle()) UpdateLocalSkill();
    if (type != SceneLeft) return;
    ResetWeaponSkill();
    RemoveCommonSkill(true);
    RemoveTempSkill(true);
    RefreshAddedSkill();
}

void PlayerSkill::OnRelease() {
    RoleSkill::OnRelease();
    for (ByWeapon* sets : {&normalSkillInfo, &normalAttackInfo, &orignNormalSkillInfo}) sets->clear();
    localInited.clear();
    currentUseWeaponSkill = -1;
    commonSkillInstance = nullptr;
    lastAttack.reset();
}
