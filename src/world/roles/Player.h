#pragma once

#include "logic/config/ConfigFwd.h"
#include "world/roles/Role.h"

class RoleBattle;
class RoleBuff;
class RoleWeapon;
namespace ClientLogic {
class ClientMainPlayer;
class ClientPlayer;
class FashionInfo;
} // namespace ClientLogic

/// The role of a player's character, with skills, weapons and buffs.
class Player : public Role {
public:
    Player();

    RoleType Type() const override { return RoleType::PLAYER; }
    std::uint8_t JopType() const override { return jopType; }
    void SetJopType(std::uint8_t jop) { jopType = jop; }
    int Level() const override;
    const std::string& UserName() const;

    RoleWeapon& Weapons() const { return *weapons; }
    RoleBattle& PlayerBattle() const { return *battle; }
    RoleBuff& Buff() const { return *buff; }

    ClientLogic::ClientPlayer* ClientPlayerInfo() const { return clientPlayer.Get(); }
    void SetClientPlayerInfo(ClientLogic::ClientPlayer& playerInfo);
    /// Its row of the logic's table of players.
    const ClientLogic::RowPtr& PlayerLocalData() const { return playerLocalConfig; }
    void SetPlayerLocalConfig(ClientLogic::RowPtr data) { playerLocalConfig = std::move(data); }

    // Its looks.
    /// For the body that it gets next.
    void SetFashion(const ClientLogic::FashionInfo& info);
    void UpdatePlayerRender(const ClientLogic::ClientPlayer& playerInfo);
    void UpdatePlayerRender();
    static int GetInitModelID();
    /// Takes the animations of its job on a map; null stands for the present one.
    void UpdateController(const MapInfo* mapData = nullptr);

    /// Every false needs one true.
    static void SetFightInput(bool bOpen);
    bool IsAutoGaming() const { return isAutoGaming; }
    /// Whether that was a change.
    bool SetAutoGame(bool bAuto);
    void StopFight();

    void Hurt(HarmInfo& info) override;
    using Role::Die;
    void Die() override { PVPDie(); }
    void OnScene(const MapInfo& mapData, int type) override;

    // Nobody tells the client what other players own.
    int VIPLevel() const { return 1; }
    virtual std::int64_t Experience() const { return 100; }
    virtual std::int64_t Crystal() const { return 0; }
    virtual std::int64_t Diamond() const { return 0; }
    virtual std::int64_t BindDiamond() const { return 0; }
    virtual std::int64_t Coins() const { return 100; }
    virtual std::int64_t Gene() const { return 100; }
    virtual int CurrentVigor() const { return 0; }
    virtual int MaxVigor() const { return 0; }
    virtual int CurSkillPoint() const { return 0; }
    virtual int MaxSkillPoint() const { return 0; }

protected:
    void OnSpwan() override;
    void OnRender(bool on) override;
    void OnResurrection() override;
    void OnRecoverOldBody() override;

private:
    /// The model that its body fashion asks for, if any.
    std::optional<int> FashionModel() const;

    base::Ref<ClientLogic::ClientPlayer> clientPlayer;
    std::uint8_t jopType = 0;
    ClientLogic::RowPtr playerLocalConfig;
    RoleWeapon* weapons = nullptr;
    RoleBattle* battle = nullptr;
    RoleBuff* buff = nullptr;
    bool isAutoGaming = false;
};

/// The role of the player's own character. It has quick-time events and runes, too, and is never pooled.
class MainPlayer final : public Player {
public:
    MainPlayer();

    RoleType Type() const override { return RoleType::MAIN_PLAYER; }
    void SetClientMainPlayerInfo(ClientLogic::ClientMainPlayer& clientMainPlayerInfo);
    /// Takes the attributes that the server has told.
    void UpdateAtt();

    using Role::Die;
    void Die() override;
    bool IsSelectable() const override { return false; }

    int CurrentArea() const { return currentArea; }
    void SetCurrentArea(int areaID) { currentArea = areaID; }
    const std::vector<int>& CurrentAreaLst() const { return currentAreaLst; }
    void SetAreaLst(std::vector<int> area) { currentAreaLst = std::move(area); }

    // From the record of the server; 0 without one.
    std::int64_t Coins() const override;
    std::int64_t Diamond() const override;
    std::int64_t BindDiamond() const override;
    std::int64_t BindCoins() const;
    std::int64_t VirtualCoins() const { return Coins() + BindCoins(); }
    int CurrentVigor() const override;
    int FightNum() const;
    std::int64_t Exp() const { return ExtProp(0); }
    std::int64_t RuneEnergy() const { return ExtProp(1); }
    std::int64_t RuneMasterExp() const { return ExtProp(2); }
    std::int64_t RuneMasterLevel() const { return ExtProp(3); }
    int SpiritCoreLevel() const { return 0; }
    std::uint8_t GetAccountAuth() const;

private:
    void OnCreate() override { UpdateAtt(); }
    void OnResurrection() override;
    std::int64_t Currency(int type) const;
    int BaseProp(int index) const;
    std::int64_t ExtProp(int index) const;

    base::Ref<ClientLogic::ClientMainPlayer> mainPlayer;
    int currentArea = 0;
    std::vector<int> currentAreaLst;
};
