/*
 * Keeps what changes about a role during its life: the values its parts share, the equipment of a
 * player, and the hit points told by the server. Spawning and releasing reset these, so that a
 * pooled role starts clean. A change of hit points runs through SetHP, which also sets off
 * revival, the HPChange event and death.
 */
#include "world/roles/RoleDataElement.h"

#include "logic/objects/ClientObj.h"
#include "logic/records/items/ItemBox.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"

void RoleModeData::SetData(const RoleLocalData& data) {
    moveMod = data.moveMod;
    orignMoveSpeed = data.MoveSpeed;
    hitNormalSound = data.HurtSoundNormal;
    hitFlySound = data.HurtSoundFly;
}

std::uint32_t RoleDataElement::EquipAt(int slot) const {
    return slot >= 0 && slot < std::ssize(equipID) ? base::At(equipID, slot) : 0;
}

void RoleDataElement::CleanUpEquip() {
    equipID.clear();
    isEquipKnown = false;
}

void RoleDataElement::SetEquip(int pos, std::uint32_t itemID) {
    isEquipKnown = true;
    // The first item sizes the list for all slots, so the others read 0 from EquipAt. pos must lie
    // below that size.
    if (equipID.empty()) equipID.resize(ClientLogic::PLAYER_ALL_EQUIP_SLOT_NUM);
    base::At(equipID, pos) = itemID;
}

void RoleDataElement::SetEquip(const ClientLogic::PDPlayerModelInfo& modelInfo) {
    isEquipKnown = true;
    equipID.clear();
    for (int slot = 0; slot < ClientLogic::PLAYER_ALL_EQUIP_SLOT_NUM; ++slot)
        equipID.push_back(modelInfo.ModelList.Model[slot].GetItemID());
    // With nothing but 0 and INVALID_ID the list becomes empty, while isEquipKnown stays true: he
    // is known to wear nothing.
    if (std::ranges::all_of(equipID, [](std::uint32_t id) { return id == 0 || id == ClientLogic::INVALID_ID; }))
        equipID.clear();
}

void RoleDataElement::OnSpwan() {
    CurrentSkillTarget = nullptr;
    CurrentTargetPos = CurrentDirection = CurrentSkillTargetPoint = {};
    CurrentSkillMessage.clear();
    CurrentSharedObj = {};
    // This also brings back the clip names idle and run, which SetData leaves alone.
    ModeData = {};
}

void RoleDataElement::OnRelease() {
    mLocalDatas = nullptr;
    CleanUpEquip();
    ClusterID = ai = 0;
    weaponInUse = 0;
}

void RoleClientAttribute::SetMaxHP(float maxHP) {
    if (maxHP == m_MaxHP) return;
    _Role->Attribute().SetBaseAttr(EnumComAttr_MAX_HP, maxHP);
    m_MaxHP = std::max(maxHP, 0.0f);
}

void RoleClientAttribute::SetHP(float hp) {
    if (hp == m_CurHP) return;
    hp = base::Clamp(hp, 0, m_MaxHP);
    // Tested before m_CurHP is overwritten, as the old 0 marks the dead. With a maximum of 100,
    // going from 0 to 120 is clamped to 100 and revives; going from 0 to 50 doesn't.
    if (m_CurHP == 0 && hp >= m_MaxHP && _Role->IsRoleType(RoleType::PLAYER)) _Role->Resurrection();
    m_CurHP = hp;
    _Role->OnEvent(EventNotify::HPChange);
    _Role->Attribute().SetHP(hp);
    if (hp == 0 && !_Role->IsMainPlayer()) _Role->Die();
}

void RoleClientAttribute::UpdateClientInfo(const ClientLogic::ClientObj& logic_ob) {
    const auto& info = base::Deref(logic_ob.GetBaseInfo(), "base information");
    // The maximum goes first, because SetHP clamps to it: after a spawn it is 0, and 80 points
    // would become 0.
    SetMaxHP(static_cast<float>(info.MaxHP));
    SetHP(static_cast<float>(info.CurHP));
}

void RoleClientAttribute::OnScene(const MapInfo&, int type) {
    if (type == SceneEntered) SetHP(m_MaxHP);
}
