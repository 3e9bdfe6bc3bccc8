/*
 * Keeps a player's skills by type of weapon and brings those of the weapon in hand into the groups
 * of RoleSkill. OnRender prepares the sets from the config, SetCurrentUseSkill picks one, and
 * UpdateLocalSkill gives its skills their levels and validity from CombatLogic. Runes alter
 * normalSkillInfo but not orignNormalSkillInfo, from which ResetWeaponSkill restores it. A skill
 * has to leave its group, or its place as the common skill, before TakeAway is called for it,
 * since that searches these places through FindHeld.
 */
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

/// What one skill hands over to the one that takes its place.
class CoolDown {
public:
    // The values are copied at once, because the old skill is taken away before they are handed
    // on. Without an old skill three zeros are handed on.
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
    // rollSkill has just been set by the OnRender of the base, which therefore comes first.
    AddSpecialSkill(rollSkill);
    rushSkill = _Role->Data().LocalDatas()->RushSkillID;
    AddSpecialSkill(rushSkill);
    for (const int type : FirstNumbers(static_cast<Player*>(_Role)->PlayerLocalData(), "WeaponType"))
        if (const ClientLogic::RowPtr weapon = ClientLogic::Config().GetRow("WeaponAttack", type))
            InitLocalSkill(type, FirstNumbers(weapon, "Skill"));
    if (currentUseWeaponSkill < 0) return;
    // He was only hidden for a while.
    PlaceSkills();
    UpdateLocalSkill();
}

// Makes the set of one weapon as two parallel lists, the instances and their slots. A slot is the
// place of the id in the config, from 1, and an id that gives no instance still uses up its
// number: if the second of three ids fails, two instances remain, with the slots 1 and 3.
void PlayerSkill::InitLocalSkill(int type, std::span<const int> skill) {
    Debug::LogFormat("Role ID:{0},Count:{1}", _Role->ID(), static_cast<int>(skill.size()));
    Instances skills;
    std::vector<int> slots;
    for (std::uint8_t slot = 0; const int id : skill) {
        ++slot;
        const InstancePtr instance = CreatSkillInstance(id);
        if (!instance) continue;
        instance->SetSkillInfo({.uiSkillType = ClientSkillInfo::NormalSkill,
                                .uiSkillPos = slot,
                                .uiWeaponType = static_cast<std::uint16_t>(type),
                                .uiSkillID = static_cast<std::uint32_t>(id),
                                .uiSkillLevel = 1});
        skills.push_back(instance);
        slots.push_back(slot);
    }
    if (!skills.empty()) {
        // Two lists that share their instances: a rune later replaces an entry of the first, and
        // the second stays as it was.
        normalSkillInfo[type] = orignNormalSkillInfo[type] = std::move(skills);
        slots_[type] = std::move(slots);
    }
    // Noted even if no skill could be made, so that SetCurrentUseSkill doesn't try again.
    localInited.insert(type);
}

// The common skill goes first: if the same instance is also in the set of the weapon, the weapon's
// slot is written last and holds.
void PlayerSkill::PlaceSkills() {
    if (commonSkillInstance) commonSkillInstance->SetIndex(CommonSlot);
    const Instances* skills = normalSkillInfo.Find(currentUseWeaponSkill);
    for (std::size_t i = 0; skills && i < skills->size(); ++i)
        (*skills)[i]->SetIndex(slots_.At(currentUseWeaponSkill)[i]);
}

void PlayerSkill::SetCurrentUseSkill(int type, std::span<const int> attack, std::span<const int> skill) {
    if (type < 0 || type == currentUseWeaponSkill) return;
    if (!localInited.contains(type)) InitLocalSkill(type, skill);
    currentUseWeaponSkill = type;
    // The slots have to be right before SetNormalSkills tells the role of the change.
    PlaceSkills();
    if (const Instances* skills = normalSkillInfo.Find(type)) SetNormalSkills(*skills);
    // A chain is made once for a type of weapon; other ids in a later call for that type change
    // nothing.
    if (!attack.empty() && !normalAttackInfo.Contains(type)) normalAttackInfo[type] = CreatSkillInstances(attack);
    // In the body of another role it waits until he is himself again.
    if (const Instances* chain = normalAttackInfo.Find(type))
        lastAttack ? void(lastAttack = *chain) : SetNormalAttacks(*chain);
    UpdateLocalSkill();
}

void PlayerSkill::UpdateLocalSkill() {
    using ClientLogic::CombatLogic;
    const auto* combat = ClientLogic::FindLogicModule<CombatLogic>();
    // Here the player changes his weapon without the server.
    const auto slotOf = [&, branch = _Role->Data().WeaponInUse()](int k) {
        return combat->GetSkillSlot(
            CombatLogic::Get_SKILL_NORMAL_SLOT_2_POS(branch, static_cast<std::uint8_t>(FirstNormalPos + k)));
    };
    int sum = 0, count = 0;
    for (int k = 0; k < std::ssize(normalSkillInstance); ++k) {
        RoleSkillInstance* instance = GetCurrentSkillInstanceByIndex(k);
        if (!instance) continue;
        // Without CombatLogic, or beyond the places that it has, there is no slot, and the skill
        // becomes invalid. A skill that is not known there keeps its level and is left out of the
        // mean below.
        const auto* slot = combat && k < NormalPosCount ? slotOf(k) : nullptr;
        instance->SetSkillValid(slot && slot->CanUse());
        if (!slot || !combat->GetSkill(slot->SkillID).IsValid()) continue;
        const int level = combat->GetSkill(slot->SkillID).Level;
        instance->SetLevel(level);
        sum += level;
        ++count;
    }
    // The mean level, rounded up: 2, 2 and 3 give (7 + 2) / 3 = 3. If no skill counts, the attacks
    // get level 1.
    const int attackLevel = count == 0 ? 1 : (sum + count - 1) / count;
    for (const InstancePtr& attack : normalAttackInstance)
        isTransformed_ ? attack->SetLevelOnly(attackLevel) : attack->SetLevel(attackLevel);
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
    // The list has no gaps but the slots may have some, so the index shown comes from slots_ and
    // not from i.
    for (const auto& [type, skills] : normalSkillInfo)
        for (std::size_t i = 0; i < skills.size(); ++i) infos[type].emplace_back(*skills[i]).index = slots_.At(type)[i];
    return infos;
}

// The index is the place in the list of the set, from 1, and not the slot: the two differ once an
// id of the config gave no instance.
bool PlayerSkill::ReplaceSkill(int weapon, int index, const ClientFuWenData& fuwen) {
    if (!GetWeaponSkill(weapon, index)) return false;
    // Holds the old skill while the lists let go of it.
    const InstancePtr old = GetWeaponSkill(weapon, index)->shared_from_this();
    const CoolDown coolDown(old.get());
    const InstancePtr instance = CreatSkillInstance(fuwen.data->skillID);
    if (!instance) {
        Drop(old, false);
        return false;
    }

    instance->SetSkillRuneInfo(old->Level(), base::At(slots_.At(weapon), index - 1));
    base::At(normalSkillInfo.At(weapon), index - 1) = instance;
    // The lists in use run parallel to the set of the weapon in hand, so the same index fits both.
    // They have to change before TakeAway, which would otherwise find the old skill still held and
    // leave it where it is.
    const bool isInHand = weapon == currentUseWeaponSkill;
    if (isInHand) {
        base::At(normalSkills, index - 1) = instance->ID();
        base::At(normalSkillInstance, index - 1) = instance;
    }
    TakeAway(old, false);
    AddSkill(instance, isInHand);
    // The rune may bring an instance that is also on the weapon in hand; it then gets that slot
    // instead of the one set above.
    PlaceSkills();
    coolDown.GiveTo(*instance);
    Tell(EventNotify::NormalSkillReplace, instance.get());
    return true;
}

void PlayerSkill::ResetWeaponSkill() {
    normalSkillInfo = orignNormalSkillInfo;
    PlaceSkills();
    for (const InstancePtr& instance : GetAllWeaonSkill()) instance->ResetCoolDown();
    // The group in use still has the skills of the runes; SetNormalSkills takes them away as it
    // puts the first ones back.
    if (const Instances* skills = normalSkillInfo.Find(currentUseWeaponSkill)) SetNormalSkills(*skills);
}

int PlayerSkill::CommonSkill() const { return commonSkillInstance ? commonSkillInstance->ID() : 0; }

RoleSkillInstance* PlayerSkill::SetCommonSkill(const ClientFuWenData& fuwen) {
    const CoolDown coolDown(commonSkillInstance.get());
    // The member is emptied first, or FindHeld would come upon this very skill and TakeAway would
    // keep it.
    TakeAway(std::exchange(commonSkillInstance, nullptr), false);
    const InstancePtr instance = CreatSkillInstance(fuwen.data->skillID);
    // The former skill has gone by now, so after a failure there is no common skill.
    if (!instance) return nullptr;
    instance->SetSkillRuneInfo(fuwen.level, CommonSlot);
    AddSkill(instance, true);
    commonSkillInstance = instance;
    PlaceSkills();
    coolDown.GiveTo(*instance);
    Tell(EventNotify::CommonSkillUpdate, instance.get());
    return instance.get();
}

// Adds the common skill to the holders that TakeAway looks through, ahead of the groups.
RoleSkill::InstancePtr PlayerSkill::FindHeld(int id) const {
    return id == CommonSkill() ? commonSkillInstance : RoleSkill::FindHeld(id);
}

void PlayerSkill::RemoveCommonSkill(bool destroy) {
    if (!commonSkillInstance) return;
    TakeAway(std::exchange(commonSkillInstance, nullptr), destroy);
    _Role->OnEvent(EventNotify::CommonSkillUpdate);
}

void PlayerSkill::ChangeAttack(std::span<const int> attack) { SetNormalAttacks(attack); }
void PlayerSkill::RecoverAttack() { SetNormalAttacks(normalAttackInfo.At(currentUseWeaponSkill)); }

// His own data is told from that of a strange body by its address, not by its content. A strange
// body without attacks leaves the present chain in use.
void PlayerSkill::OnUpdateBody(const RoleLocalData& localData) {
    const bool isOwn = &localData == _Role->Data().LocalDatas().get();
    if (isOwn && lastAttack) {
        SetNormalAttacks(*std::exchange(lastAttack, std::nullopt));
        UpdateLocalSkill(); // before he counts as himself again: his blows keep the values that they have
    } else if (!isOwn && !localData.AttackID.empty()) {
        if (!lastAttack) lastAttack = normalAttackInstance; // from one strange body to the next it stays its own
        ChangeAttack(localData.AttackID);
    }
    isTransformed_ = !isOwn;
}

// Goes from the row of the player to its model and from there to the rush skill. If one of these
// is lacking, a warning is logged and the former rush skill stays.
void PlayerSkill::UpdateRushSkill(std::uint8_t role, std::uint8_t branch) {
    const ClientLogic::RowPtr player = ClientLogic::Config().GetPlayerConfig(role, branch);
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
    // These three removals note the ids of what they drop, so RefreshAddedSkill has to come after
    // them to forget those skills for good.
    ResetWeaponSkill();
    RemoveCommonSkill(true);
    RemoveTempSkill(true);
    RefreshAddedSkill();
}

void PlayerSkill::OnRelease() {
    RoleSkill::OnRelease();
    for (ByWeapon* sets : {&normalSkillInfo, &normalAttackInfo, &orignNormalSkillInfo}) sets->clear();
    slots_.clear();
    localInited.clear();
    // With -1 the next OnRender ends before PlaceSkills, and SetCurrentUseSkill accepts the former
    // type of weapon again.
    currentUseWeaponSkill = -1;
    commonSkillInstance = nullptr;
    lastAttack.reset();
    isTransformed_ = false;
}
