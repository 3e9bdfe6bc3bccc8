/*
 * Logs the message that triggered it and adds the managers to the facade one after another, each
 * under its own ManagerConst key, by which they are told apart.
 */
#include "app/boot/StartUpCommand.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "app/boot/NetworkManager.h"
#include "app/boot/ResCacheManager.h"
#include "logic/support/Debug.h"
#include "render/camera/CameraManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/GameConst.h"
#include "script/host/LuaManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"

void StartUpCommand::Execute(const Message& message) {
    ClientLogic::Debug::Log("StartUpCommand Execute: ", message.Name());
    AppFacade& facade = AppFacade::Instance();
    facade.AddManager<LuaManager>(ManagerConst::Lua);
    facade.AddManager<PanelManager>(ManagerConst::Panel);
    facade.AddManager<CameraManager>(ManagerConst::Camera);
    facade.AddManager<Com::Manager::NetworkManager>(ManagerConst::Network);
    facade.AddManager<ResManager>(ManagerConst::Resource);
    facade.AddManager<ResCacheManager>(ManagerConst::Cache);
    facade.AddManager<Com::Manager::UIEventManager>(ManagerConst::UIEvent);
    // Has to stay last: the boot it runs may ask the facade for the others, and a manager added
    // below this line could still be absent then.
    facade.AddManager<GameManager>(ManagerConst::Game);
}
