/*
 * Builds the menu of one NPC from its talk services in the configuration and from the quests that
 * the player can accept or hand in there. Init settles who the NPC is and fills both lists. After
 * that only the quest list is rebuilt, from the stored template and the current quest status,
 * while the texts stay until the next Init or CleanUp.
 */
#include "logic/modules/quests/NpcServiceMenu.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

QuestLogic& ClientNpcServiceMenuList::GetQuests() const { return m_Owner.GetLogic<QuestLogic>(); }

void ClientNpcServiceMenuList::CleanUp() {
    NpcID = INVALID_ID;
    m_TemplateID = INVALID_ID;
    NpcTextList.clear();
    CurrentQuestList.clear();
}

bool ClientNpcServiceMenuList::Init(uint32_t npc_id, int32_t input_template_id) {
    LogicClientConfig& config = *m_Owner.GetClientConfig();
    const auto npc = m_Owner.GetObjBox().GetClientMonster(npc_id);
    // The monster in the object box decides the template; the one passed in serves only when there
    // is no such monster.
    const int32_t template_id = npc ? npc->GetTemplateID() : input_template_id;
    const RowPtr conf = template_id == INVALID_ID ? nullptr : config.GetMonsterConf(template_id);
    if (!conf) return false;

    CleanUp();
    NpcID = npc_id;
    m_TemplateID = template_id;
    if (const RowList* services = config.GetNpcServiceGroup(conf->GetInt("NPCFuncGroupID", -1)))
        for (const RowPtr& service : *services)
            if (service->GetInt("Type", -1) == NPC_SERVICE_NPC_TALK)
                NpcTextList.push_back({service->GetInt("ID", -1), NPC_SERVICE_NPC_TALK, service->GetInt("DataID", -1),
                                       std::string(service->GetString("Msg").value_or(""))});
    UpdateCurrentQuestList();
    return true;
}

int32_t ClientNpcServiceMenuList::GetMenuID(int32_t dataid) const {
    // A text with Arg 7 and MenuID 30 turns 7 into 30. If several texts share the Arg, the first
    // one counts.
    const auto text = std::ranges::find(NpcTextList, dataid, &NpcFuncText::Arg);
    return text == NpcTextList.end() ? -1 : text->MenuID;
}

void ClientNpcServiceMenuList::UpdateCurrentQuestList() {
    CurrentQuestList.clear();
    // The two calls pick different statuses, so a quest in both of the NPC's lists appears under
    // one of them: to accept while it can be taken, to hand in once it is accepted or complete.
    GetCanAcceptQuestList(CurrentQuestList);
    GetCanSubmitQuestList(CurrentQuestList);
}
void ClientNpcServiceMenuList::GetCanAcceptQuestList(QuestList& quest_conf_list) const {
    AddQuests(m_Owner.GetClientConfig()->GetNpcCanAcceptQuestList(m_TemplateID), {QS_CAN_ACCEPT}, quest_conf_list);
}
void ClientNpcServiceMenuList::GetCanSubmitQuestList(QuestList& quest_conf_list) const {
    AddQuests(m_Owner.GetClientConfig()->GetNpcCanSubmitQuestList(m_TemplateID), {QS_COMPLETE, QS_ACCEPTED},
              quest_conf_list);
}

void ClientNpcServiceMenuList::AddQuests(const std::vector<uint16_t>* quests, std::initializer_list<uint8_t> shown,
                                         QuestList& output) const {
    if (!quests) return;
    // Quests keep the order of the configuration, and those whose status isn't in shown are
    // skipped.
    for (const uint16_t quest_id : *quests)
        if (std::ranges::find(shown, GetQuests().GetQuestStatus(quest_id)) != shown.end())
            output.push_back({m_TemplateID, m_Owner.GetClientConfig()->GetRow("Quest", quest_id)});
}

bool ClientNpcServiceMenuList::HasOperateQuestMenu(int32_t template_id) const {
    LogicClientConfig& config = *m_Owner.GetClientConfig();
    const auto hasOpen = [&](const LogicClientConfig::QuestList* quests) {
        return quests && std::ranges::any_of(*quests, [&](uint16_t quest_id) {
                   // Being configured and not done is enough here, whatever the status: a quest
                   // that the player can't accept yet counts as well. The quest list of the menu
                   // may thus be empty although this gives true.
                   return config.GetRow("Quest", quest_id) && !GetQuests().GetQuestBox().IsDone(quest_id);
               });
    };
    return hasOpen(config.GetNpcCanAcceptQuestList(template_id)) ||
           hasOpen(config.GetNpcCanSubmitQuestList(template_id));
}

} // namespace ClientLogic
