#pragma once

#include "logic/records/CharModel.h"
#include "world/framework/LogicObject.h"

#include <vector>

namespace ClientLogic {
class PDCreateCharResult;
}

/// The choice and the making of a character, in their scenes. No scene plays there yet.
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

private:
    std::vector<ClientLogic::CharModel> mCharList;
};
