#pragma once

#include "app/boot/Controller.h"
#include "common/objects/Singleton.h"
#include "engine/core/Node.h"

#include <string>
#include <unordered_map>
#include <vector>

class CameraManager;
class GameManager;
class LuaManager;
class PanelManager;
class ResCacheManager;
class ResManager;
namespace Com::Manager {
class UIEventManager;
}

/// The way to the long-lived managers, which are components of the node "GameManager", and to the commands. A manager
/// is null before the start has made it.
class AppFacade : public Common::Singleton<AppFacade> {
public:
    AppFacade();

    /// Makes the managers. Only the first call counts.
    void StartUp();

    GameManager* GameMgr();
    PanelManager* PanelMgr();
    LuaManager* LuaMgr();
    ResManager* ResMgr();
    ResCacheManager* CacheMgr();
    Com::Manager::UIEventManager* UIEventMgr();
    CameraManager* CameraMgr();

    /// Null for an unknown name, InvalidCast for a manager of another class.
    template<class T>
    T* GetManager(const std::string& typeName) const {
        const auto found = m_Managers.find(typeName);
        return found == m_Managers.end() ? nullptr : Cast<T>(found->second, typeName);
    }
    /// The present manager of that name; null when there was none, and this call made it.
    template<class T>
    T* AddManager(const std::string& typeName) {
        if (m_Managers.contains(typeName)) return GetManager<T>(typeName);
        AddManager(typeName, AppGameManager().Add<T>());
        return nullptr;
    }
    /// Nothing happens when the name is taken.
    void AddManager(const std::string& typeName, engine::Component* obj) { m_Managers.try_emplace(typeName, obj); }
    void RemoveManager(const std::string& typeName);
    engine::Node& AppGameManager();

    Controller& GetController() { return m_controller; }
    template<class T>
    void RegisterMultiCommand(const std::vector<std::string>& names) {
        for (const std::string& name : names) m_controller.RegisterCommand<T>(name);
    }
    void RemoveMultiCommand(const std::vector<std::string>& names) {
        for (const std::string& name : names) m_controller.RemoveCommand(name);
    }
    void SendMessageCommand(const std::string& message, base::Variant body = {}) {
        m_controller.ExecuteCommand(::Message(message, std::move(body)));
    }

private:
    template<class T>
    static T* Cast(const base::Ref<engine::Component>& manager, const std::string& typeName) {
        T* result = dynamic_cast<T*>(manager.Get());
        if (manager && !result) throw base::InvalidCast("the manager " + typeName + " is of another class");
        return result;
    }

    Controller m_controller;
    base::Ref<engine::Node> m_GameManager;
    std::unordered_map<std::string, base::Ref<engine::Component>> m_Managers;
};
