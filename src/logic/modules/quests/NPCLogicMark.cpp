/*
 * Works out the quest mark of an NPC from the quests that it gives and takes back, and renews the
 * marks when quests change. RefreshNpcQuestStatus also notes in m_QuestToNpcList which NPCs depend
 * on a quest, and a change of that quest follows this index back to them. A single quest therefore
 * reaches an NPC only after that NPC has been refreshed once.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

NpcQuestStatus NPCLogic::GetNpcQuestStatus(int32_t npc_template_id) const {
    const NpcQuestStatus* mark = m_NpcQuestStatusList.Find(npc_template_id);
    return mark ? *mark : NpcQuestStatus();
}

void NPCLogic::SetNpcQuestStatus(int32_t npc_template_id, NpcQuestStatus status) {
    const NpcQuestStatus* shown = m_NpcQuestStatusList.Find(npc_template_id);
    if (shown && *shown == status) return;
    m_NpcQuestStatusList.Set(npc_template_id, status);
    GetGraphicInterface().OnUpdateNpcQuestStatus(npc_template_id);
}

void NPCLogic::UpdateNpcQuestStatus(int32_t npc_template_id) {
    SetNpcQuestStatus(npc_template_id, RefreshNpcQuestStatus(npc_template_id));
}

/// A quest to hand in comes before one to accept, and that before one that the NPC gave and that is in progress. An NPC
/// that takes back no quest has no mark, whatever it gives.
NpcQuestStatus NPCLogic::RefreshNpcQuestStatus(int32_t npc_template_id) {
    LogicClientConfig& config = *GetClientConfig();
    const QuestLogic& quests = GetLogic<QuestLogic>();
    const auto* taken = config.GetNpcCanSubmitQuestList(npc_template_id);
    const auto* given = config.GetNpcCanAcceptQuestList(npc_template_id);
    if (!taken) return {};

    const NpcInfo* npc = GetNpcInfo(npc_template_id);
    if (npc && !npc->ServiceFlag[NPC_SERVICE_CAN_ACCEPT_QUEST]) given = nullptr;
    // This comes before the return for a complete quest, so that an NPC whose mark is settled by
    // one quest still hears of changes to the others.
    for (const auto* list : {taken, given})
        for (std::size_t i = 0; list && i < list->size(); ++i) {
            std::vector<int32_t>& npcs = m_QuestToNpcList[(*list)[i]];
            if (std::ranges::find(npcs, npc_template_id) == npcs.end()) npcs.push_back(npc_template_id);
        }

    quest_status_cache.clear();
    for (const uint16_t quest_id : *taken) {
        quest_status_cache.push_back(quests.GetQuestStatus(quest_id));
        if (quest_status_cache.back() == QS_COMPLETE) return {QS_COMPLETE, quest_id};
    }

    NpcQuestStatus mark;
    if (!given) return mark;
    for (const uint16_t quest_id : *given) {
        // The cache has the same order as the quests taken back. If those are 7 and 9, and 9 and
        // 12 are given, the status of 9 comes from index 1 and only 12 is asked for anew.
        const auto known = std::ranges::find(*taken, quest_id) - taken->begin();
        const uint8_t status = known < std::ssize(*taken) ? quest_status_cache[static_cast<std::size_t>(known)]
                                                          : quests.GetQuestStatus(quest_id);
        // The greater status number wins, and a tie keeps the earlier quest. A complete quest that
        // the NPC only gives earns no mark.
        if ((status == QS_ACCEPTED || status == QS_CAN_ACCEPT) && status > mark.Status) mark = {status, quest_id};
    }
    return mark;
}

void NPCLogic::OnUpdateNpcStatus_ByQuest(uint16_t quest_id) {
    const auto found = m_QuestToNpcList.find(quest_id);
    if (found == m_QuestToNpcList.end()) return;
    // Walks a copy, because the refresh may add to the lists in this map and the presentation is
    // called in between.
    for (const int32_t npc : std::vector(found->second)) UpdateNpcQuestStatus(npc);
}

void NPCLogic::OnNpcQuestStatusUpdate(uint16_t quest_id) {
    m_CurrentNpcServiceMenu.UpdateCurrentQuestList();
    if (quest_id == INVALID_ID) {
        // Who is told of a mark may leave the scene, which forgets them all.
        std::vector<int32_t> npcs;
        for (const auto& [npc, mark] : m_NpcQuestStatusList) npcs.push_back(npc);
        for (const int32_t npc : npcs)
            if (m_NpcQuestStatusList.Contains(npc)) UpdateNpcQuestStatus(npc);
        return;
    }
    OnUpdateNpcStatus_ByQuest(quest_id);
    // A change to one quest can alter the standing of those that follow it, so their NPCs are
    // refreshed too.
    if (const RowPtr conf = GetClientConfig()->GetRow("Quest", quest_id))
        for (const DBCKeyValue& next : conf->GetDBCList("NextQuest"))
            OnUpdateNpcStatus_ByQuest(GetClientConfig()->GetQuestByDesignID(next.IntValue));
}

} // namespace ClientLogic
