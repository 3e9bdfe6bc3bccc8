/*
 * Keeps the account's character list in step with the server's answers and takes a character into
 * and out of the world. A choice is remembered in m_LoginCharGUID; once its login succeeds, it is
 * compared with m_LastCharGUID to decide whether the data of the character before has to go. The
 * second half caches the names of other characters in two maps, one for each direction. Those who
 * ask for an uncached name wait in one list per GUID, so that a single query serves them together.
 */
#include "logic/config/StringChecker.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/session/LogicClient.h"
#include "logic/support/GameError.h"

namespace ClientLogic {

void BaseLogic::GetCharList_Request() { SendPacket(Request<PDCharGetList>()); }

void BaseLogic::OnGetCharList_OnResult(const PDGetCharListResult& input) {
    // The new list has to be in place first, because both the check below and CharLogin_Request
    // look the GUID up in it.
    GetMainPlayer().SetCharList(input.Data);
    // Reading the mode also clears it, even if the character is gone from the list, so one
    // reconnection logs in by itself at most once. After that a list opens the selection as usual.
    m_IsComingBack = std::exchange(m_IsReloginMode, RELOGIN_MODE_NONE) == RELOGIN_MODE_TYPE1 &&
                     GetMainPlayer().GetCharList().HasGuid(m_LoginCharGUID);
    if (m_IsComingBack) return CharLogin_Request(m_LoginCharGUID);
    GetGraphicInterface().OnCharGetList();
}

void BaseLogic::CreateChar_Request(uint8_t role_type, const std::string& name, uint8_t sex, uint8_t branch_type) {
    constexpr std::size_t maxNameBytes = 19;
    // The limit counts bytes, not characters: seven characters of three bytes each make 21 and are
    // refused. A refused name is reported here and no packet leaves.
    if (name.size() > maxNameBytes || !StringChecker::Instance().Check(CHK_CHAR_NAME, name))
        return GetGraphicInterface().OnServerError(ERR_CHAR_NAME_INVALID2, "");
    Request<PDCreateChar> request;
    request->CharName.SetString(name);
    request->Role = role_type;
    request->Sex = sex;
    request->Branch = branch_type;
    SendPacket(std::move(request));
}

void BaseLogic::OnCreateChar_OnResult(const PDCreateCharResult& input) {
    if (input.Result == 0) GetMainPlayer().GetCharList().Add(input.NewChar);
    // Failures are passed on as well, so the receiver has to look at Result. By now a new
    // character is already in the list.
    GetGraphicInterface().OnCharCreate(input);
}

void BaseLogic::CharDelete_Request(uint64_t guid) {
    // Shares its record type with the login request; only the argument given here sets the two
    // apart.
    Request<PDCharLogin> request(511);
    request->CharGUID = guid;
    SendPacket(std::move(request));
}

void BaseLogic::OnDeleteChar_OnResult(const PDDeleteCharResult& input) {
    if (input.Result == 0) GetMainPlayer().GetCharList().Remove(input.CharGUID);
    GetGraphicInterface().OnCharDelete(input);
}

void BaseLogic::CharLogin_Request(uint64_t guid) {
    ClientMainPlayer& player = GetMainPlayer();
    // A GUID that isn't in the list is ignored without a notice, and the earlier choice stays.
    if (!player.GetCharList().HasGuid(guid)) return;
    // Whoever was cut off still counts as in his scene, and finds his data again. Another one mustn't.
    if (guid != m_LoginCharGUID && player.GetIsEnterScene() && !player.GetIsEnterSceneComplete()) LeaveWorld();
    Request<PDCharLogin> request;
    request->CharGUID = guid;
    SendPacket(std::move(request));
    // Set after the comparison above, which needs the earlier choice, and without waiting for the
    // answer, so that GetPlayingCharGUID can name the character while the map loads.
    m_LoginCharGUID = guid;
}

void BaseLogic::OnLoginChar_OnResult(const PDCharLoginResult& input) {
    // Any answer uses the flag up, so it never colours a later login that the player starts
    // himself.
    const bool isComingBack = std::exchange(m_IsComingBack, false);
    if (input.Result == 0) {
        ForgetOtherCharacter();
        return GetGraphicInterface().OnCharLogin(input);
    }
    GetMainPlayer().SetCharGUID(INVALID_ID);
    if (!isComingBack) return; // the player still has the characters before him
    GetGraphicInterface().OnCharGetList();
    GetGraphicInterface().OnServerError(input.Result, "");
}

void BaseLogic::ForgetOtherCharacter() {
    // If 7 played last and 9 was chosen, last is 7, 9 is remembered, and the modules below forget
    // 7. Logging in 9 again finds equal GUIDs and keeps everything, as does the first login of a
    // run, where last is INVALID_ID.
    const uint64_t last = std::exchange(m_LastCharGUID, m_LoginCharGUID);
    if (last == m_LoginCharGUID || last == INVALID_ID) return;
    if (auto* coolDowns = GetLogicBox().GetLogic<CDLogic>()) coolDowns->OnOtherCharacter();
    if (auto* teams = GetLogicBox().GetLogic<TeamLogic>()) teams->OnOtherCharacter();
    if (auto* guilds = GetLogicBox().GetLogic<GuildLogic>()) guilds->OnOtherCharacter();
    if (auto* other = GetLogicBox().GetLogic<OtherLogic>()) other->OnOtherCharacter();
}

void BaseLogic::CharLogout_Request() {
    Request<PDCharLogout> request;
    // Nothing changes locally yet; the world is left when CharLogout_OnResult runs.
    request->CharGUID = GetMainPlayer().GetCharGUID();
    SendPacket(std::move(request));
}

uint64_t BaseLogic::GetPlayingCharGUID() const {
    const ClientMainPlayer& player = GetMainPlayer();
    // The chosen GUID stands in only within a scene. At the character selection it may still be
    // that of an earlier choice, so INVALID_ID is returned there.
    return player.GetCharGUID() == INVALID_ID && player.GetIsEnterScene() ? m_LoginCharGUID : player.GetCharGUID();
}

void BaseLogic::LeaveWorld() {
    GetGraphicInterface().OnLeaveScene();
    GetLogicClient().OnLeaveScene(1);
}

void BaseLogic::CharLogout_OnResult() {
    LeaveWorld();
    GetGraphicInterface().OnCharLogout();
    m_IsReloginMode = RELOGIN_MODE_NONE;
}

void BaseLogic::OnNewCharNameGUID(uint64_t char_guid, const std::string& char_name) {
    if (char_name.empty()) return;
    // try_emplace doesn't overwrite, so a renamed character's old entries must go first. If the
    // new name already belongs to another GUID, the name keeps leading to that one, while this
    // GUID still gets its name.
    RemoveCharNameByCharGUID(char_guid);
    m_CharNameToCharGUID.try_emplace(char_name, char_guid);
    m_CharGUIDToCharName.try_emplace(char_guid, char_name);
}

void BaseLogic::RemoveCharNameToCharGUID(uint64_t char_guid, const std::string& char_name) {
    m_CharNameToCharGUID.erase(char_name);
    m_CharGUIDToCharName.erase(char_guid);
}

void BaseLogic::RemoveCharNameByCharGUID(uint64_t char_guid) {
    RemoveCharNameToCharGUID(char_guid, GetCharNameByGUID(char_guid));
}

uint64_t BaseLogic::GetCharGUIDByName(const std::string& char_name) const {
    const auto guid = m_CharNameToCharGUID.find(char_name);
    if (guid == m_CharNameToCharGUID.end()) return INVALID_ID;
    return guid->second;
}

std::string BaseLogic::GetCharNameByGUID(uint64_t char_guid) const {
    const auto name = m_CharGUIDToCharName.find(char_guid);
    return name == m_CharGUIDToCharName.end() ? "" : name->second;
}

void BaseLogic::RequestCharName(uint64_t char_guid, ReqCharNameCallBack callback_func) {
    const std::string name = GetCharNameByGUID(char_guid);
    if (!name.empty()) {
        if (callback_func) callback_func(char_guid, name);
        return;
    }
    const auto [pending, isNew] = m_CharInfoReqList.try_emplace(char_guid);
    // An empty callback is queued too; it just has the name fetched into the cache.
    pending->second.push_back(std::move(callback_func));
    if (isNew) GetCharInfo_Request(char_guid);
}

void BaseLogic::GetCharInfo_Request(uint64_t char_guid) {
    Request<PDGetCharInfo> request;
    request->CharGUID = char_guid;
    SendPacket(std::move(request));
}

void BaseLogic::OnGetCharInfo_Result(const PDGetCharInfoResult& input) {
    if (!m_CharInfoReqList.contains(input.CharGUID)) return;
    const std::string name = input.CharName.GetString();
    // Stored before the callbacks run, so that one of them asking for the name again is served
    // from the cache. An empty name isn't stored, yet the callbacks still receive it.
    OnNewCharNameGUID(input.CharGUID, name);
    Answer(m_CharInfoReqList, input.CharGUID, input.CharGUID, name);
}

} // namespace ClientLogic
