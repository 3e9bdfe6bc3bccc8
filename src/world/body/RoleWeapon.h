#pragma once

#include "common/nodes/BodyPoints.h"
#include "engine/core/Node.h"
#include "logic/config/ConfigFwd.h"
#include "resources/bundles/Requests.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleTypes.h"

class Player;
class WeaponInfo;
namespace Com::Res {
class SingleAssetsLoader;
}

/// One kind of weapon that a player has, from the table "WeaponAttack".
struct WeaponBindInfo {
    std::vector<int> modelID, bindPos; // each model, and its CHILD_ARM_POINT
    int weaponType = 0;
    std::uint8_t weaponSlot = 0;
    bool isRemote = false;
    std::string idleAni, runAni;
    std::uint32_t itemID = 0; // of the item whose models these are, else the type
    ClientLogic::RowPtr data;

    void Clear() {
        itemID = 0;
        data = nullptr;
    }
};

/// The weapons of a player. The current one decides the models in the hands, the way to stand and run, and the skills.
class RoleWeapon final : public RoleElement, public Com::Res::IResourceRequestEvent {
public:
    using WeaponBindInfo = ::WeaponBindInfo;
    using Weapon = base::Shared<WeaponBindInfo>;

    explicit RoleWeapon(::Player& player);
    ~RoleWeapon() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// Null when there is none.
    const Weapon& CurrentWeapon() const { return mCurrentWeapon; }
    // -1 without a weapon.
    int WeaponType() const { return mCurrentWeapon ? mCurrentWeapon->weaponType : -1; }
    int CurrentUseWeaponType() const { return mCurrentUseWeaponType; }
    /// A change hands the clips and the skills of the current weapon to the player.
    void SetCurrentUseWeaponType(int type);
    WEAPON_MATERIAL_TYPE WeaponMaterialType() const;
    std::string WeaponIdleAni() const { return mCurrentWeapon ? mCurrentWeapon->idleAni : "idle"; }
    std::string WeaponRunAni() const { return mCurrentWeapon ? mCurrentWeapon->runAni : "run"; }
    /// The weapon is a ranged one.
    bool IsYuangCheng() const { return mCurrentWeapon && mCurrentWeapon->isRemote; }
    ClientLogic::RowPtr CurrentWeaponAttackInfo() const { return mCurrentWeapon ? mCurrentWeapon->data : nullptr; }

    // Null where there is none.
    Weapon FindWeaponByType(int type) const;
    Weapon FindWeaponByBranch(int branch) const;
    static Weapon CreatWeaponBindInfoByWeaTye(int weaponType);
    /// Takes the kinds of weapon of the player's job.
    void UpdateDefaultWeapon();
    /// Takes the models of the equipped items, and the branch in use.
    void UpdateWeaponRender();
    void UpdateWeaponRender(std::vector<Weapon> list);

    void SetCurrentWeapon(Weapon weapon);
    void ClearCurrentWeapon();
    // The player's choice: once in five seconds at most, and not while it is forbidden.
    void ChangeWeapon(const Weapon& weapon);
    void ChangeWeapon(int branch);
    /// To the next one.
    void ChangeWeapon();
    bool WeaponChangeAvailable() const;
    float LastChangeTime() const { return mLastChangeTime; }

    /// Only shows another kind, or none for a negative one, until RecoverLastWeapon.
    void ChangeWeaponForRecover(int weaponType);
    void RecoverLastWeapon();
    /// Every false needs one true.
    void EnableWeapon(bool enable) { ActiveRender(enable); }
    bool IsDisplayWeapon() const { return RenderEnable(); }
    /// Whether the role has another body for a time, which holds none.
    bool IsTransformed() const { return hideWeapon; }
    bool HasWeaponModel(CHILD_ARM_POINT pos) const;
    void SetWeanponSacal(float scale);

    void OnSetRenderLayer(int layer) override;
    void DestroyRender() override;
    void OnRelease() override;
    void OnRender(bool bIsRender) override;
    void OnBeforeBodyChange() override;
    void OnBodyChanged() override;
    void OnRenderActive(bool active) override;
    void OnChangeNewBody() override;

private:
    struct WeaponModel {
        base::Ref<engine::Node> go;
        base::Ref<WeaponInfo> weaponInfo;
        CHILD_ARM_POINT bindPosType;
    };

    void ShowWeaponType(int type);
    template<class F>
    void ForEachModel(F change);
    void CreatWeaponModel(const WeaponBindInfo& weapon);
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int id, const base::Variant& par) override;
    void MonuntOnModel(const WeaponModel& model);
    /// Destroys the models, those still to come too.
    void DestroyWeaponModel();

    ::Player& _Player;
    std::vector<Weapon> bindInfo; // by branch; null for a kind that the table lacks
    Weapon mCurrentWeapon;
    std::optional<std::uint32_t> currentItemID; // whose models were made for it
    int mCurrentUseWeaponType = -1, tempUseWeaponType = 0;
    float mLastChangeTime = 0;
    bool hideWeapon = false;
    std::vector<WeaponModel> weaponModel;
    std::vector<std::unique_ptr<Com::Res::SingleAssetsLoader>> m_LoaderLst;
};
