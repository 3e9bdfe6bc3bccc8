#pragma once

#include "base/Variant.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleElement.h"

class ITargetable;
namespace ClientLogic {
class PDPlayerModelInfo;
}

/// What changes when a role takes another body or weapon.
struct RoleModeData {
    std::string idleAni = "idle", runAni = "run";
    int moveMod = 1;
    float orignMoveSpeed = 0;
    std::vector<int> hitNormalSound, hitFlySound;

    /// Its clips move the role, not its speed.
    bool IsAnimationMove() const { return moveMod == 2; }
    /// All but the names of the clips.
    void SetData(const RoleLocalData& data);
};

/// The row of a role, and the values that its input, its AI, its skills and the level scripts hand to each other.
class RoleDataElement final : public RoleElement {
public:
    /// Null before SetTable and after the release.
    const base::Shared<RoleLocalData>& LocalDatas() const { return mLocalDatas; }
    void SetLocalDatas(base::Shared<RoleLocalData> row) { mLocalDatas = std::move(row); }

    base::Ref<ITargetable> CurrentSkillTarget;
    base::Vec3 CurrentTargetPos;        // where a patrol or a flight goes
    base::Vec3 CurrentDirection;        // where it wants to run; zero for nowhere
    base::Vec3 CurrentSkillTargetPoint; // for the next skill, as the two below
    std::string CurrentSkillMessage;
    base::ObjectRef CurrentSharedObj;
    RoleModeData ModeData;
    int ClusterID = 0; // the group that a script has made it in

    int AI() const { return ai; }
    void SetAI(int aiScript) { ai = aiScript; }
    std::uint8_t WeaponInUse() const { return weaponInUse; }
    void SetWeaponInUse(std::uint8_t slot) { weaponInUse = slot; }

    /// The items of a player by slot; empty when he wears nothing, or nothing is known of it.
    const std::vector<std::uint32_t>& EquipID() const { return equipID; }
    /// 0 for a slot that is empty or not known.
    std::uint32_t EquipAt(int slot) const;
    /// Whether somebody has told what the player wears, if only that it is nothing.
    bool IsEquipKnown() const { return isEquipKnown; }
    void CleanUpEquip();
    void SetEquip(int pos, std::uint32_t itemID);
    void SetEquip(const ClientLogic::PDPlayerModelInfo& modelInfo);

    void OnSpwan() override;
    void OnRelease() override;

private:
    base::Shared<RoleLocalData> mLocalDatas;
    std::vector<std::uint32_t> equipID;
    bool isEquipKnown = false;
    std::uint8_t weaponInUse = 0;
    int ai = 0;
};

/// The hit points that the server tells of a role.
class RoleClientAttribute final : public RoleElement {
public:
    float GetMaxHP() const { return m_MaxHP; }
    float GetCurHP() const { return m_CurHP; }
    void SetMaxHP(float maxHP);
    /// At 0 all but the main player die; another player who goes from 0 to full is revived.
    void SetHP(float hp);
    void UpdateClientInfo(const ClientLogic::ClientObj& logic_ob);

    void OnSpwan() override { m_CurHP = m_MaxHP = 0; }
    void OnScene(const MapInfo& mapData, int type) override;

private:
    float m_CurHP = 0, m_MaxHP = 0;
};
