#include "world/login/LoginManager.h"

#include "app/boot/LuaHelper.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "platform/PelwinSdk.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/login/NetworkInterface.h"

using Client::StageManager;
using ClientLogic::CharModel;
using ClientLogic::LogicClient;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {
void HideLoading() {
    PanelManager* panels = LuaHelper::GetPanelManager();
    if (LoadingPanel* loading = panels ? panels->Loading() : nullptr) loading->Hide();
}
} // namespace

void LoginManager::UpdateRoleList() {
    for (const CharModel& model : LogicClient::GetSingleton().GetMainPlayer().GetCharList().Used()) {
        const auto isKnown = [&](const CharModel& known) {
            return known.Role == model.Role && known.Branch == model.Branch;
        };
        if (std::ranges::none_of(mCharList, isKnown)) mCharList.push_back(model);
    }
}

void LoginManager::OnCreateRoleResult(const ClientLogic::PDCreateCharResult& /*success*/) {
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, false);
}

void LoginManager::OnConnect(int err) {
    if (err != 0) return HideLoading();
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, false);
    const StageManager& stages = StageManager::Instance();
    PanelManager* panels = LuaHelper::GetPanelManager();
    if (panels && stages.GetStageWorld() && stages.IsServerMap()) panels->ShowLoading();
}

void LoginManager::OnDisconnect(int err) {
    ClientLogic::Debug::LogWarning("OnDisconnect:", err);
    HideLoading();
    if (err == 0) return;
    StageManager& stages = StageManager::Instance();
    if (!stages.GetStageWorld()) return stages.ChangeStage(Client::STAGE_LOGIN, true);
    base::Deref(stages.GetMainPlayerCmd()).SetAutoCombat(Client::AUTO_COMBAT_INVALID);
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, true);
}

void LoginManager::NetStop() {
    if (LogicClient::GetSingleton().GetMainPlayer().GetIsConnected()) Man::Net().NetInterface.Stop();
}

void LoginManager::OnAccountEnterGame(std::uint64_t guid) {
    ClientLogic::Debug::Log("OnAccountEnterGame:guid   ", guid);
    PelwinSdk::Instance().SetCharGUID(std::to_string(guid));
    Man::Net().NetInterface.CharLogin_Request(guid);
}

void LoginManager::BackToLoginScene() {
    mCharList.clear();
    NetStop();
    if (PanelManager* panels = LuaHelper::GetPanelManager()) panels->SetAllPanelActive(true);
    UIEventManager::Raise(UI_EVENT_WIZARD_OPEN, false);
}

std::string LoginManager::GetRadomName() const {
    const auto names = ClientLogic::LogicClientConfig::Instance()->GetTable("NickName");
    if (!names) return {};
    const int end = static_cast<int>(names->Count()) + 1;
    const auto last = names->GetRow(base::Random::Range(1, end)), first = names->GetRow(base::Random::Range(1, end));
    if (!last || !first) return {};
    return std::string(last->GetString("LastName").value_or("")) +
           std::string(first->GetString("FirstName").value_or(""));
}
