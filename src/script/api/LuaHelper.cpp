/*
 * Gives scripts the managers that sit on the node named GameManager.
 */
#include "script/api/LuaHelper.h"

#include "app/boot/GameManager.h"
#include "engine/Node.h"
#include "resources/bundles/ResManager.h"
#include "ui/panels/PanelManager.h"

namespace {
template<class T>
T* Manager() {
    // Searched for on each call, so no pointer is kept that could outlive the node; without the
    // node the result is null.
    const engine::Node* managers = engine::Node::Find("GameManager");
    return managers ? managers->Get<T>() : nullptr;
}
} // namespace

PanelManager* LuaHelper::GetPanelManager() { return Manager<PanelManager>(); }
ResManager* LuaHelper::GetResManager() { return Manager<ResManager>(); }
GameManager* LuaHelper::GetGameManager() { return Manager<GameManager>(); }
