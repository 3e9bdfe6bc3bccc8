#pragma once

#include "script/binding/Reference.h"

#include <cstdint>
#include <string>

namespace LuaInterfaces {

/// The player's account and choice of server, which outlast the program, and the way into the game. The stored password
/// is enciphered with a key of this installation.
struct AccountInterface {
    static void SelectServer(const std::string& id, const std::string& ip, const std::string& port);
    static void SaveHasServer(const std::string& id);
    static std::string GetHasServerId();
    static std::string GetServerId();
    static std::string GetUserName();
    static std::string GetPassWord();
    static void SetCharGUID(const std::string& mCharGUID);
    /// "null" when there is none.
    static std::string GetCharGUID();

    /// Keeps the account for the logins to come, and starts one on request.
    static void RegAccountLogin(const std::string& userName, const std::string& passWord, bool auto_login);
    static void AccountLogin(const std::string& userName, const std::string& passWord);
    /// Logs in with what is stored, or as a new guest. Only from the login stage, and once the publisher's SDK has
    /// logged in. The waiting panel then shows until somebody ends it; an address that can't be had is logged and ends
    /// it at once.
    static void AccountLogin();
    /// Ends a login that still waits for the address of its server. One that has begun to connect is the client's.
    static void CallOffLogin();
    static void RandRegAccount();

    // The screens of the characters.
    static void NetStop();
    static void OnAccountCreate(std::uint8_t role_type, const std::string& name, std::uint8_t sex,
                                std::uint8_t branch_type);
    static void OnAccountEnterGame(std::uint64_t guid);
    static void ShowRoleChoose();
    static void OnChangeRole();
    static void OnClickRole(int role_type);
    static void OnReturnLogin();
    static std::string GetRandomName();
    static void ShowFashion(int roleType, int fashionIndex);
    static void ShowWeapon(int roleType, int weaponIndex);
    static void PlayCameraPath(int id, const script::LuaFunction& func);
    static void EnableOldCreatRoleProcess(bool enable);
    static void PlayStory(int id, const script::LuaFunction& func);
    static void StatisticsUrlRequest() {}
};

} // namespace LuaInterfaces
