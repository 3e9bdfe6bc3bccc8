#pragma once

#include "common/framework/LogicObject.h"
#include "logic/records/player/CharModel.h"
#include "world/login/RoleStage.h"

#include <string>
#include <vector>

namespace ClientLogic {
class PDCreateCharResult;
}

/// The way into the game and back: the choice and the making of a character, and what follows a lost connection.
class LoginManager : public LogicObject {
public:
    /// Adds what is new in the account's list: one character for each role and branch.
    void UpdateRoleList();
    const std::vector<ClientLogic::CharModel>& GetCharList() const { return mCharList; }
    void OnCreateRoleResult(const ClientLogic::PDCreateCharResult& success);

    void OnConnect(int err);
    /// A connection that broke leads back to the login, unless the player is in the world: there the client waits for
    /// the way back.
    void OnDisconnect(int err);
    void NetStop();

    void OnAccountEnterGame(std::uint64_t guid);
    /// Leaves the server and shows the panels of the login again.
    void BackToLoginScene();
    /// From the table "NickName"; empty without one.
    std::string GetRadomName() const;

    /// Logs the character out, and goes back to the stage of the login.
    void BackToLogin();
    /// 1 hides the loading panel. Nothing happens during a patch.
    static void SetDefaultLoadBar(float value);

    // The scene of the professions, see RoleStage. Scripts that stage it by themselves switch these off.
    void EnableOldProcess(bool enable) { m_EnableOldRole = enable; }
    void OnEnter();
    void ShowRoleChoose();
    void OnChangeRole();
    void ShowSelectRole(int role_type, int fashionIndex);
    void ShowFashion(int roleType, int fashionIndex);
    void ChangeFashion(int roleType, int fashionIndex);
    void ShowWeapon(int roleType, int weaponIndex, bool playAni);
    void OnEnterGame() { stage_.Finish(); }
    RoleStage::STEP ActStep() const { return stage_.ActStep(); }

    // Each ends the flight before, and calls back at its own end.
    void PlayCameraPath(int id, CallBack func) { stage_.Fly(id, std::move(func)); }
    void PlayStory(int id, CallBack func);

    void OnRelease() override { stage_.Release(); }

private:
    std::vector<ClientLogic::CharModel> mCharList;
    RoleStage stage_;
    bool m_EnableOldRole = true;
};
