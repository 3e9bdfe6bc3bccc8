/*
 * Builds the reverse lookups for quests: from an NPC, a monster or a special object to the quests
 * that involve it, and from a quest to the monsters to kill for it. OnLoadQuest fills them all in
 * one pass over the quest table, and the getters call TryInitGetFunc and then read the matching
 * list from m_Index. NPC services are grouped the same way by GroupID. The list getters hand out
 * pointers into m_Index, so a caller must not keep them across a new load.
 */
#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadQuest() {
    Indexes::Quests& index = m_Index->quests = {};
    // This list is a member outside m_Index, so the reset above does not reach it. Without the
    // clear a second load would add the daily quests twice.
    DailyQuestList.clear();
    const TablePtr table = GetQuestTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const auto quest = static_cast<std::uint16_t>(row->GetInt("ID", -1));
        // Appends the quest under a key and drops the key -1, which stands for a field that is not
        // set. It is generic because it serves several lists.
        const auto file = [quest](auto& lists, std::int32_t key) {
            if (key != -1) lists[key].push_back(quest);
        };
        // A design id holds one quest only, so the last row that names it wins.
        index.m_DesignIDList[row->GetInt("DesignID", -1)] = quest;
        if (row->GetInt("DayTotalTimes", -1) >= 1) DailyQuestList.push_back(quest);
        file(index.m_NpcCanAccepQuest, row->GetInt("AcceptNpcID", -1));
        file(index.m_NpcCanSubmitQuest, row->GetInt("SubmitNpcID", -1));

        // A quest can have several goals, and each is filed by its kind. Nothing removes
        // duplicates: two goals that name the same monster put the quest in that monster's list
        // twice.
        for (const DBCKeyValue& goal : row->GetDBCList("HookEvent")) {
            switch (goal.IntValue) {
            case 1: // talk to a monster
                file(index.m_QuestByMonsterList, goal.GetArg(0, -1));
                break;
            case 2: // use one of some special objects
                for (const std::int32_t object : goal.IntArray) file(index.m_QuestBySpecialObjList, object);
                break;
            case 4: // kill monsters; the template stands at another place
            case 12:
                // Kind 4 has the monster template in argument 1, kind 12 in argument 0. Arguments
                // 3, 1001 under kind 4 and a lone 1001 under kind 12 both file monster 1001. The
                // key is the quest here, the reverse of the lists above.
                if (const std::int32_t monster = goal.GetArg(goal.IntValue == 4 ? 1 : 0, -1); monster != -1)
                    index.m_KillMonsterByQuestList[quest].push_back(monster);
                break;
            }
        }
    }
    return true;
}

std::uint16_t LogicClientConfig::GetQuestByDesignID(std::int32_t designId) {
    TryInitGetFunc(GET_FUNC::GetQuestByDesignID);
    // 65535 is the answer for an unknown design id, so callers must test for it before they use
    // the result as a quest.
    return Indexes::Get(m_Index->quests.m_DesignIDList, designId, 65535);
}
const LogicClientConfig::QuestList* LogicClientConfig::GetNpcCanAcceptQuestList(std::int32_t npcTemplateId) {
    TryInitGetFunc(GET_FUNC::GetNpcCanAcceptQuestList);
    return Indexes::Find(m_Index->quests.m_NpcCanAccepQuest, npcTemplateId);
}
const LogicClientConfig::QuestList* LogicClientConfig::GetNpcCanSubmitQuestList(std::int32_t npcTemplateId) {
    TryInitGetFunc(GET_FUNC::GetNpcCanSubmitQuestList);
    return Indexes::Find(m_Index->quests.m_NpcCanSubmitQuest, npcTemplateId);
}
const LogicClientConfig::QuestList* LogicClientConfig::GetQuestListByMonsterTemplateID(std::int32_t monsterId) {
    TryInitGetFunc(GET_FUNC::GetQuestListByMonsterTemplateID);
    return Indexes::Find(m_Index->quests.m_QuestByMonsterList, monsterId);
}
const LogicClientConfig::QuestList* LogicClientConfig::GetQuestListBySpecialObjID(std::int32_t specialTemplateId) {
    TryInitGetFunc(GET_FUNC::GetQuestListBySpecialObjID);
    return Indexes::Find(m_Index->quests.m_QuestBySpecialObjList, specialTemplateId);
}
const LogicClientConfig::IntList* LogicClientConfig::GetKillMonsterByQuestList(std::uint16_t questId) {
    TryInitGetFunc(GET_FUNC::GetKillMonsterByQuestList);
    return Indexes::Find(m_Index->quests.m_KillMonsterByQuestList, questId);
}

bool LogicClientConfig::OnLoadNpcService() {
    const TablePtr table = GetNpcServiceTB();
    if (!table) return false;
    auto& index = m_Index->m_NpcFunctionGroup;
    index.clear();
    // Rows keep their table order within a group, and those without a GroupID gather under -1.
    for (const RowPtr& row : table->AllData()) index[row->GetInt("GroupID", -1)].push_back(row);
    return true;
}
const RowList* LogicClientConfig::GetNpcServiceGroup(std::int32_t npcGroupId) {
    TryInitGetFunc(GET_FUNC::GetNpcServiceGroup);
    return Indexes::Find(m_Index->m_NpcFunctionGroup, npcGroupId);
}

} // namespace ClientLogic
