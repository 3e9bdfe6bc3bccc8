/*
 * Each getter asks the facade singleton anew, so no manager pointer is kept here.
 */
#include "app/boot/LuaHelper.h"

#include "app/boot/AppFacade.h"

PanelManager* LuaHelper::GetPanelManager() { return AppFacade::Instance().PanelMgr(); }
ResManager* LuaHelper::GetResManager() { return AppFacade::Instance().ResMgr(); }
GameManager* LuaHelper::GetGameManager() { return AppFacade::Instance().GameMgr(); }
