#include "world/mission/MissionManager.h"

#include "common/framework/Man.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/session/LogicClient.h"
#include "world/story/ChatManager.h"

namespace {

/// Main quests begin with their missions, and some kinds elsewhere.
bool IsTakenInDialog(const ClientLogic::RowData& quest) {
    const int type = quest.GetInt("Type", -1);
    return (type >= 1 && type <= 4) || type == 6;
}

} // namespace

void MissionManager::OpenNpcDialog() {
    auto& logics = ClientLogic::LogicClient::GetSingleton().GetLogicBox();
    auto* quests = logics.GetLogic<ClientLogic::QuestLogic>();
    const auto* npcs = logics.GetLogic<ClientLogic::NPCLogic>();
    ChatManager* chat = Man::Chat();
    if (!quests || !npcs || !chat) return;
    ClientLogic::RowPtr shown; // each dialogue takes the place of the one before
    for (const auto& [npc, quest] : npcs->GetClientNpcServiceMenuList().GetCurrentQuestList())
        if (quest && IsTakenInDialog(*quest) &&
            quests->GetQuestStatus(static_cast<std::uint16_t>(quest->Key())) == ClientLogic::QS_CAN_ACCEPT)
            shown = quest;
    if (!shown) return;
    chat->ShowRoleChatStory(shown->GetInt("AcceptPreEvent", 0), 0, [id = shown->Key()] {
        constexpr std::uint32_t NoObject = 0xFFFFFFFF;
        if (auto* logic = ClientLogic::LogicClient::GetSingleton().GetLogicBox().GetLogic<ClientLogic::QuestLogic>())
            logic->AcceptQuest_OnRequest(static_cast<std::uint16_t>(id), NoObject);
    });
}
