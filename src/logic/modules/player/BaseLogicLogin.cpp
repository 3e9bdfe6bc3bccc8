/*
 * Leads from a prepared login to the request for the character list. Start fills
 * m_TempAccountLogin, OnConnect registers the connection, and the answer supplies the random value
 * from which the login's RandValid is made. A successful login stores the account and its token
 * and then asks for the characters. m_IsReloginMode picks the way: NONE logs in afresh, TYPE1
 * sends the prepared login again and keeps the character list meanwhile, and TYPE2 resumes with
 * the stored token.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/session/LogicClient.h"
#include "logic/support/EncryptAPI.h"

namespace ClientLogic {

void BaseLogic::Start(const std::string& user, const std::string& pwd, uint16_t platfromid, uint16_t device_type,
                      int32_t server_id) {
    // Runs before the first field is written, so that a refused password leaves the earlier login
    // whole.
    const auto password = EncryptAPI::EncPassword(pwd);
    PDAccountLogin& login = m_TempAccountLogin;
    login.Account.SetString(user);
    login.EncPwd.CopyFrom(password);
    login.PacketCRC = PacketPool::GetSingleton().GetClientPacketCRC();
    login.PlatfromID = platfromid;
    login.DeviceType = device_type;
    login.ServerID = server_id;
}

void BaseLogic::OnConnect(bool isSuccess, RELOGIN_MODE is_re_login) {
    m_IsReloginMode = is_re_login;
    m_PlayerBaseInfoList.clear(); // asked for while there was no connection
    if (isSuccess)
        RegisterToSrever_Request();
    else if (is_re_login == RELOGIN_MODE_NONE)
        CleanUpTempAccountLogin();
}

void BaseLogic::OnDisconnect() {
    // Their answers won't come any more.
    m_PlayerBaseInfoList.clear();
}

void BaseLogic::CleanUpTempAccountLogin() {
    // Starts from an empty record instead of clearing single fields, so a field added to the
    // record later is dropped too unless it is copied over here.
    PDAccountLogin empty;
    empty.DeviceUniqueID = m_TempAccountLogin.DeviceUniqueID;
    empty.ClientVersion = m_TempAccountLogin.ClientVersion;
    m_TempAccountLogin.CopyFrom(empty);
}

void BaseLogic::RegisterToSrever_Request() { SendPacket(Request<PDClientRegister>()); }

void BaseLogic::RegisterToServer_OnResult(const PDClientRegisterResult& input) {
    if (input.Result != 0) {
        GetGraphicInterface().OnServerError(input.Result, "");
        // Without registration no login can follow, so the client stops, after the presentation
        // has heard the reason.
        return GetLogicClient().Stop();
    }
    const auto challenge = ValueHelper::IntsToBytes({{input.RandValid}});
    // Stored in the prepared login because both ways below read it from there. It belongs to this
    // connection and must be renewed before either request leaves.
    m_TempAccountLogin.RandValid = ValueHelper::UINT_TO_INT(EncryptAPI::CRC(challenge));

    if (m_IsReloginMode == RELOGIN_MODE_TYPE2) {
        AccountReLogin_Request();
        // Cleared only after the call, since AccountReLogin_Request sends nothing in another mode.
        m_IsReloginMode = RELOGIN_MODE_NONE;
        return;
    }
    if (m_IsReloginMode == RELOGIN_MODE_NONE) GetMainPlayer().GetCharList().CleanUp();
    AccountLogin_Request(m_TempAccountLogin);
}

void BaseLogic::AccountLogin_Request(const PDAccountLogin& login) {
    Request<PDAccountLogin> request;
    request->CopyFrom(login);
    SendPacket(std::move(request));

    // The words are needed as soon as the player names a character.
    GetClientConfig()->TryInitGetFunc(LogicClientConfig::GET_FUNC::GetLoadStringCheckerNameTB);
    GetClientConfig()->TryInitGetFunc(LogicClientConfig::GET_FUNC::GetLoadStringCheckerContentTB);
}

void BaseLogic::AccountReLogin_Request() {
    // The account is empty until a login has succeeded, and then there is nothing to resume.
    if (m_Account.GetString().empty() || m_IsReloginMode != RELOGIN_MODE_TYPE2) return;
    std::array<uint8_t, 4> token{};
    EncryptAPI::DECOther(m_EncToken.GetBuf(), token);

    Request<PDAccountReLogin> request;
    request->Account.CopyFrom(m_Account);
    request->Token = ValueHelper::ToUInt(token);
    request->PacketCRC = PacketPool::GetSingleton().GetClientPacketCRC();
    // Account and token come from the last successful login, but these three from the prepared
    // one. That is why OnConnect must not drop it in this mode.
    request->RandValid = m_TempAccountLogin.RandValid;
    request->PlatfromID = m_TempAccountLogin.PlatfromID;
    request->DeviceType = m_TempAccountLogin.DeviceType;
    SendPacket(std::move(request));
}

void BaseLogic::OnAccountLogin_OnResult(const PDAccountLoginResult& input) {
    // The clock is set whatever the result, and before the presentation hears of it.
    TimeAPI::Reset(input.NowServerTime, input.UTCOffset);
    // Mode 1 goes on until the character is chosen again.
    if (m_IsReloginMode != RELOGIN_MODE_TYPE1) m_IsReloginMode = RELOGIN_MODE_NONE;
    GetGraphicInterface().OnAccountLogin(input.Result);
    if (input.Result != 0) return;
    // Reached on success only, so a failed attempt leaves the earlier account and token as they
    // were.
    m_Account.CopyFrom(input.Account);
    m_EncToken.CopyFrom(input.EncToken);
    GetCharList_Request();
}

void BaseLogic::OnLoginLineNo(const PDLoginLineNo& input) { GetGraphicInterface().OnLoginLineNo(input); }

} // namespace ClientLogic
