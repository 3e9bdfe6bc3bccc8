/*
 * Leads the player from the choice of a character into the game and back, and reacts when the
 * connection comes or goes. `UpdateRoleList` fills `mCharList`, which `OnEnter` reads to decide
 * whether to open the choice at once, so the list has to be there first. Most calls about the
 * character scene go to `stage_` only while `m_EnableOldRole` is set. `OnAccountEnterGame` closes
 * that scene and asks for the login, while `BackToLogin` asks for the logout and then clears the
 * world through `BackToLoginScene`.
 */
#include "world/login/LoginManager.h"

#include "app/boot/AppFacade.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "platform/PelwinSdk.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CameraManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "update/ResUpdateManager.h"
#include "world/login/NetworkInterface.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"
#include "world/story/StoryManager.h"

using Client::StageManager;
using ClientLogic::CharModel;
using ClientLogic::LogicClient;
using ClientLogic::LogicPlayer;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {
bool IsPatching() {
    const ResUpdateManager& update = ResUpdateManager::Instance();
    // A tail update doesn't count as patching, so `SetDefaultLoadBar` still works during one.
    return update.NeedUpdate && !update.IsTailUpdate && !update.PatchUpdateComplete;
}

void HideLoading() {
    if (LoadingPanel* loading = PanelManager::LoadingIfAny()) loading->Hide();
}
} // namespace

void LoginManager::OnEnter() {
    if (!m_EnableOldRole) return;
    stage_.OnInitData();
    // An account without characters has nothing to pick from and goes straight to the choice of a
    // role.
    if (mCharList.empty()) stage_.ShowRoleChoose();
}

void LoginManager::ShowRoleChoose() {
    if (m_EnableOldRole) stage_.ShowRoleChoose();
}

void LoginManager::OnChangeRole() {
    if (m_EnableOldRole) stage_.OnChangeRole();
}

void LoginManager::ShowSelectRole(int role_type, int /*fashionIndex*/) {
    if (m_EnableOldRole) stage_.ShowSelectRole(role_type);
}

void LoginManager::ShowFashion(int roleType, int fashionIndex) {
    if (m_EnableOldRole) stage_.ShowFashion(roleType, fashionIndex);
}

void LoginManager::ChangeFashion(int /*roleType*/, int fashionIndex) {
    if (m_EnableOldRole) stage_.ChangeFashion(fashionIndex);
}

void LoginManager::ShowWeapon(int roleType, int weaponIndex, bool playAni) {
    if (m_EnableOldRole) stage_.ShowWeapon(roleType, weaponIndex, playAni);
}

void LoginManager::PlayStory(int id, CallBack func) {
    // The camera is taken back even if there is no story manager; in that case no story starts and
    // `func` is not called here.
    stage_.RevertCamera();
    if (StoryManager* stories = Man::Story()) stories->StartStory(id, std::move(func));
}

void LoginManager::SetDefaultLoadBar(float value) {
    LoadingPanel* loading = PanelManager::LoadingIfAny();
    if (!loading || IsPatching()) return;
    // Only exactly 1 hides the panel; 0.99 still moves the bar.
    value == 1 ? loading->Hide() : loading->SetValue(value);
}

void LoginManager::UpdateRoleList() {
    mCharList.clear(); // it may be another account's
    for (const CharModel& model : LogicPlayer().GetCharList().Used()) {
        const auto isKnown = [&](const CharModel& known) {
            return known.Role == model.Role && known.Branch == model.Branch;
        };
        // The first character of a role and branch wins, so the list can be shorter than the
        // account's. Code that needs one certain character should ask `GetCharModel` by guid, as
        // `OnAccountEnterGame` does.
        if (std::ranges::none_of(mCharList, isKnown)) mCharList.push_back(model);
    }
}

void LoginManager::OnCreateRoleResult(const ClientLogic::PDCreateCharResult& success) {
    if (m_EnableOldRole && success.Result == 0)
        stage_.ShowCreation(CallBack::Guarded(this, [this, guid = success.NewChar.CharGUID] {
            stage_.Finish();
            UIEventManager::Raise(UI_EVENT_PLAYER_CREATE_RESULT, guid);
        }));
    // Runs for a failed creation too, so the player isn't left behind the waiting panel.
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, false);
}

void LoginManager::OnConnect(int err) {
    // Comes before the check of `err`, so the roles of a PVP battle are cleared even when the
    // connection fails.
    if (Man::Scene() && Man::Scene()->mapInfo.IsPVPBattle() && Man::Roles()) Man::Roles()->ClearRole();
    if (err != 0) return HideLoading();
    // Takes away the panel that `OnDisconnect` put up in the world; after a failed attempt it is
    // left as it was.
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, false);
    const StageManager& stages = StageManager::Instance();
    PanelManager* panels = PanelManager::Current();
    // The loading panel is for a client that already has a world on a server map; at a first login
    // there is no world yet.
    if (panels && stages.GetStageWorld() && stages.IsServerMap()) panels->ShowLoading();
}

void LoginManager::OnDisconnect(int err) {
    ClientLogic::Debug::LogWarning("OnDisconnect:", err);
    HideLoading();
    // 0 is a close without an error: the loading panel goes, and stage and world stay as they are.
    if (err == 0) return;
    StageManager& stages = StageManager::Instance();
    if (!stages.GetStageWorld()) return stages.ChangeStage(Client::STAGE_LOGIN, true);
    if (WizardManager* guide = Man::Wizard()) guide->EndRunning(); // the game may stand still for it
    Client::Command().SetAutoCombat(Client::AUTO_COMBAT_INVALID);
    UIEventManager::Raise(UI_EVENT_WAITING_PANEL, true);
}

void LoginManager::NetStop() {
    if (LogicPlayer().GetIsConnected()) Man::Net().NetInterface.Stop();
}

void LoginManager::OnAccountEnterGame(std::uint64_t guid) {
    stage_.Finish();
    if (WizardManager* guide = Man::Wizard()) guide->InitAllWizard();
    ClientLogic::Debug::Log("OnAccountEnterGame:guid   ", guid);
    PelwinSdk::Instance().SetCharGUID(std::to_string(guid));
    // A missing or invalid model only skips the user tracking; the login is requested all the
    // same.
    if (const CharModel* model = LogicPlayer().GetCharModel(guid); model && model->IsValid())
        PelwinSdk::Instance().InitUserTrack(model->Name.GetString(), std::to_string(model->Level),
                                            ClientLogic::TimeAPI::GetTime());
    Man::Net().NetInterface.CharLogin_Request(guid);
}

void LoginManager::BackToLogin() {
    ClientLogic::LogicModule<ClientLogic::BaseLogic>().CharLogout_Request();
    // The logout request has to be flushed here, because `BackToLoginScene` stops the connection
    // through `NetStop`.
    LogicClient::GetSingleton().GetNetHandler().Flush();
    StageManager::Instance().ChangeStage(Client::STAGE_LOGIN, true);
    BackToLoginScene();
}

void LoginManager::BackToLoginScene() {
    // The story ends while its roles and scenes still exist; they are cleared right after. Each
    // manager may be absent, so each is checked by itself.
    if (StoryManager* stories = Man::Story()) stories->EndStory();
    if (RoleManager* roles = Man::Roles()) roles->ClearAll();
    if (ScenesManager* scenes = Man::Scene()) scenes->ClearPool();
    mCharList.clear();
    OnRelease();
    NetStop();
    if (auto* camera = CamerasManager::Current()) camera->RecoverFar();
    if (const CameraManager* screen = AppFacade::Instance().CameraMgr()) screen->gameCamera->Reset();
    if (PanelManager* panels = PanelManager::Current()) panels->SetAllPanelActive(true);
    UIEventManager::Raise(UI_EVENT_WIZARD_OPEN, false);
}

std::string LoginManager::GetRadomName() const {
    const auto names = ClientLogic::Config().GetTable("NickName");
    if (!names) return {};
    // `Range` leaves out its end, hence the 1 added: 300 rows give ids 1 to 300. This relies on
    // rows numbered from 1 without gaps; a draw that finds no row gives an empty name.
    const int end = static_cast<int>(names->Count()) + 1;
    // Two separate draws, so the last name of one row can meet the first name of another.
    const auto last = names->GetRow(base::Random::Range(1, end)), first = names->GetRow(base::Random::Range(1, end));
    if (!last || !first) return {};
    return std::string(last->GetString("LastName").value_or("")) +
           std::string(first->GetString("FirstName").value_or(""));
}
