#include "world/login/LoginManager.h"

#include "logic/net/Debug.h"
#include "logic/net/LogicClient.h"
#include "logic/objects/ClientPlayer.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "script/api/LuaHelper.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"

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
