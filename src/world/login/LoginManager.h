#pragma once

#include "common/framework/LogicObject.h"
#include "logic/records/player/CharModel.h"

#include <functional>
#include <string>
#include <vector>

namespace ClientLogic {
class PDCreateCharResult;
}

/// Stand-in: the choice and the making of a character, in their scenes. No scene plays there yet.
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

    // What would be seen in the scene. Flights and stories end at once.
    void ShowRoleChoose() {}
    void OnChangeRole() {}
    void ShowSelectRole(int /*role_type*/, int /*fashionIndex*/) {}
    void ShowFashion(int /*roleType*/, int /*fashionIndex*/) {}
    void ShowWeapon(int /*roleType*/, int /*weaponIndex*/, bool /*playAni*/) {}
    void EnableOldProcess(bool /*enable*/) {}
    void PlayCameraPath(int /*id*/, const std::function<void()>& func) { func ? func() : void(); }
    void PlayStory(int /*id*/, const std::function<void()>& func) { func ? func() : void(); }

private:
    std::vector<ClientLogic::CharModel> mCharList;
};
