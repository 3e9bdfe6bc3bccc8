/*
 * Runs the client's start as a command and finds the managers by name. The constructor registers
 * the start command, which StartUp then sends for and removes. Each getter pairs a manager's name
 * with its class, so a wrong pairing shows as InvalidCast at the first call.
 */
#include "app/boot/AppFacade.h"

#include "app/boot/GameManager.h"
#include "app/boot/ResCacheManager.h"
#include "app/boot/StartUpCommand.h"
#include "render/camera/CameraManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/GameConst.h"
#include "script/host/LuaManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"

AppFacade::AppFacade() { m_controller.RegisterCommand<StartUpCommand>(NotificationConst::START_UP); }

void AppFacade::StartUp() {
    SendMessageCommand(NotificationConst::START_UP);
    // The command has run by now, as messages are carried out at once. Without it a second StartUp
    // makes no managers.
    m_controller.RemoveCommand(NotificationConst::START_UP);
}

GameManager* AppFacade::GameMgr() { return GetManager<GameManager>(ManagerConst::Game); }
PanelManager* AppFacade::PanelMgr() { return GetManager<PanelManager>(ManagerConst::Panel); }
LuaManager* AppFacade::LuaMgr() { return GetManager<LuaManager>(ManagerConst::Lua); }
ResManager* AppFacade::ResMgr() { return GetManager<ResManager>(ManagerConst::Resource); }
ResCacheManager* AppFacade::CacheMgr() { return GetManager<ResCacheManager>(ManagerConst::Cache); }
Com::Manager::UIEventManager* AppFacade::UIEventMgr() {
    return GetManager<Com::Manager::UIEventManager>(ManagerConst::UIEvent);
}
CameraManager* AppFacade::CameraMgr() { return GetManager<CameraManager>(ManagerConst::Camera); }

void AppFacade::RemoveManager(const std::string& typeName) {
    const auto found = m_Managers.find(typeName);
    if (found == m_Managers.end()) return;
    // The reference may be empty already. The entry goes all the same, as AddManager would
    // otherwise take the name for occupied.
    if (found->second) engine::Destroy(found->second);
    m_Managers.erase(found);
}

engine::Node& AppFacade::AppGameManager() {
    if (!m_GameManager) m_GameManager = engine::Node::Create("GameManager");
    return *m_GameManager;
}
