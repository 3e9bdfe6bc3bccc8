#pragma once

#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"
#include "common/objects/CallBack.h"
#include "common/pools/AbstractPool.h"
#include "world/roles/Player.h"

class MSGArgs;
class Monster;
namespace ClientLogic {
class ClientMonster;
}

enum class DeleteClusterType { DeleteDirect = 0, DeleteRule = 1 };

/// Makes the roles of the local world, owns them, finds them and beats them. Look-ups and makers give null where there
/// is no such role.
class RoleManager : public LogicObject {
    using Vec3 = base::Vec3;
    std::unique_ptr<ClientLogic::ClientMainPlayer> tempRecord_;

public:
    using RoleList = std::vector<base::Ref<Role>>;

    RoleManager();
    ~RoleManager() override;

    /// A monster or an NPC of the role table. Without `autoPlay` the caller wakes it.
    Role* CreatRole(int staticID, bool autoPlay);
    Role* CreatRole(int staticID, Vec3 pos, Vec3 angle, bool autoPlay);
    /// A monster of the server. It is not listed, so it is neither found nor beaten.
    Monster* CreatMonster(ClientLogic::ClientMonster& monsterInfo);
    /// A monster of the server with its birth, unless that is long past.
    void CreateMonster(ClientLogic::ClientMonster& mon);
    std::uint32_t GenerateID() const;

    // The main player.
    MainPlayer* Current() const { return mCurrentPlayer.Get(); }
    bool IsCurrentRole(std::uint32_t playerID) const { return mCurrentPlayer && mCurrentPlayer->ID() == playerID; }
    /// Current at once, but without a row or a record.
    MainPlayer& CreatMainPlayerRole();
    void CreatMainPlayer(ClientLogic::ClientMainPlayer& playerInfo);
    /// Keeps the role of the same character with the same job; any other is replaced where it stands.
    void UpdateMainPlayer(ClientLogic::ClientMainPlayer& mainPlayer);
    void CreatDefaultMainPlayer();
    void SetCurrentPlayer(MainPlayer* player);
    /// Hands it to the camera and the input.
    void SetCurrentPlayerEx();
    /// To the entry of the map; out of sight where the server runs it.
    static void SetRolePosition(MainPlayer& player);
    /// For a main player of whom the server has not told yet, as one who was just created.
    ClientLogic::ClientMainPlayer& m_TempClientMainPlayer;

    // The list, in the order of registration. Whoever may end roles on the way walks a copy.
    const RoleList& Roles() const { return mRoles; }
    void AddRole(Role& r);
    void RemoveRole(Role& role);
    Role* FindRole(std::uint32_t id) const;
    /// By the row of the role table. A corpse comes only where nobody else is left.
    Role* FindRoleByStaticID(int roleStaticID) const;
    Role* FindAlive(int roleStaticID) const;
    RoleList FindRolesByStaticID(int roleStaticID) const;
    RoleList GetCluster(int clusterID) const;
    static int StringToClusterID(std::string_view name);
    /// The role whose body the node is, or null.
    static Role* GetRoleByGameObject(const engine::Node* go);
    /// Players other than the main one.
    static bool IsPlayerType(RoleType type) { return type == RoleType::PLAYER || type == RoleType::OTHER_PLAYER; }
    /// 0 when no table names one.
    static int GetPlayerControlerID(std::uint8_t jopType, int mapID);
    template<class T>
    static T* Convert(Role* re) {
        return dynamic_cast<T*>(re);
    }
    /// Whether the client moves the role itself; null stands for the main player. On maps of the server it does so only
    /// in stories and quick-time events.
    bool IsUpdateClient(const Role* cur_role) const;
    /// Whether it lives on from frame to frame. On maps of the server others do, to follow their objects there.
    bool IsBeaten(const Role& role) const { return !role.IsMainPlayer() || IsUpdateClient(&role); }
    /// The parent of all bodies.
    engine::Node* RoleRoot();
    void SetGoRoot(Role& re);

    void Destroy(Role& r);
    /// Destroys the roles that go with the scene.
    void ClearRole();
    void ClearAll();
    void DestroyCurrentyMainPlayer();
    void ClearPool() { pool.Clear(); }
    /// Every role of the cluster dies.
    void DeleteRoleByHashID(int hashid, DeleteClusterType deleteType);

    // For stories. Each of these counts: what was switched off has to be switched on as often.
    void ReSetPlayer(bool reSet);
    void ShowOtherPlayer(bool show);
    void SetMonsterAction(bool active);
    void ActiveRoleUIRender(bool active);
    void ActiveMonsterRender(bool active);
    /// Whether ActiveMonsterRender means the role.
    static bool IsHiddenInStories(const Role& role);
    /// Other players go with the monsters.
    void ActiveOtherPlayerRender(bool /*active*/) {}

    void AdjustRoleYPos();
    /// No trigger spawns any more.
    static void DisableCreat();
    /// Turns an NPC of the server to the main player. The result, if any, turns it back.
    CallBack AdjustRoleAngle(int templateid);

    int OnCreate() override;
    int OnUpdate() override;
    void OnLateUpdate() override;
    void OnRelease() override;

private:
    template<class T>
    T& CreatRole();
    void OnHandleCreatRole(std::unique_ptr<Role> role);
    void OnHandleRoleAwake(EventNotify type, Role& role, const RoleEventParam* param);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);
    /// Listens to the level scripts.
    void RegisterPurview();
    void OnEventHandle(EventDefine id, const base::VariantList& param);
    template<class Fits>
    RoleList Select(Fits fits) const;

    Common::AbstractPool pool;
    base::Ref<MainPlayer> mCurrentPlayer;
    base::Ref<engine::Node> _roleRoot;
    RoleList mRoles;
    std::vector<std::unique_ptr<Role>> living_; // listed or not
    int monsterHides_ = 0;                      // how many stories and events hide them, also those to come
};
