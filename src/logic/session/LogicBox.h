#pragma once

#include "logic/session/ClientLogicBase.h"

#include <array>
#include <memory>

namespace ClientLogic {

/// The modules by slot. Each received message goes to the module that registered its id.
class LogicBox : public IPacketEventContainer {
public:
    static constexpr int LogicNum = 23;
    /// Makes the module of each slot. An empty entry gives a module that does nothing.
    using Factories = std::array<std::unique_ptr<ClientLogicBase> (*)(), LogicNum>;

    LogicBox(LogicClient& logic_client, const Factories& factories);

    void Init();
    void HeartBeat(uint32_t tick);
    void OnPreEnterScene(int flag);
    void OnLeaveScene(int flag);

    /// The module in a slot; null when it is of another class. An interface finds the module that answers it.
    template<class Module>
    Module* GetLogic(int lg_idx = Module::GetLogicType()) const {
        ClientLogicBase& logic = *base::At(m_LogicList, lg_idx);
        if constexpr (std::is_base_of_v<ClientLogicBase, Module>)
            if (typeid(logic) == typeid(Module)) return static_cast<Module*>(&logic);
        return dynamic_cast<Module*>(&logic);
    }

private:
    void RegisterLogic(std::size_t logic_idx, std::unique_ptr<ClientLogicBase> logic);

    std::array<std::unique_ptr<ClientLogicBase>, LogicNum> m_LogicList;
};

template<class Module>
Module& ClientLogicBase::GetLogic() const {
    return base::Deref(GetLogicBox().GetLogic<Module>(), "logic module");
}

} // namespace ClientLogic
