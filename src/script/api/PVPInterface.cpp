/*
 * Tells listeners the state of the first team as a series of events: a reset, then either the main
 * player alone or one event for each valid member.
 */
#include "script/api/PVPInterface.h"

#include "logic/modules/TeamLogic.h"
#include "logic/net/Debug.h"
#include "logic/net/LogicClient.h"
#include "logic/objects/ClientPlayer.h"
#include "script/host/UIEventManager.h"

#include <algorithm>

namespace LuaInterfaces {

using ClientLogic::LogicClient;

void PVPInterface::UpdateTeamInfo() {
    // These go out as the plain numbers 0, 1 and 2, so their order is part of what listeners rely
    // on.
    enum Change { Reset, Alone, Member };
    const auto tell = [](Change change, int index, int role) {
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVP_TEAM_UPDATE,
                                            static_cast<int>(change), index, role);
    };
    // Raised before the checks, so the reset is heard even when no TeamLogic exists and nothing
    // follows.
    tell(Reset, 0, 0);
    LogicClient& client = LogicClient::GetSingleton();
    const auto* teams = client.GetLogicBox().GetLogic<ClientLogic::TeamLogic>();
    if (!teams) return;
    const auto& members = teams->GetFirstTeamInfo().GetMemberList();
    if (members.IsEmpty()) {
        if (client.GetMainPlayer().IsValid()) tell(Alone, 0, client.GetMainPlayer().GetRole());
        return;
    }
    constexpr int Places = 4;
    for (int i = 0; i < std::min(members.GetSize(), Places); ++i) {
        const ClientLogic::MemberInfo& member = members[i];
        // A skipped member keeps its place: if 0 and 2 are valid, the indexes sent are 0 and 2.
        if (!member.IsValid()) continue;
        ClientLogic::Debug::Log("队员[", i, "]：", member.CharName.GetString());
        tell(Member, i, member.CharRole);
    }
}

} // namespace LuaInterfaces
