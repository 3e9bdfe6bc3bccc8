#pragma once

#include "logic/config/ConfigTable.h"
#include "logic/support/SafeID.h"

#include <string>
#include <vector>

namespace ClientLogic {

class ClientLogicBase;
class QuestLogic;

/// One thing that an NPC can be talked to about.
struct NpcFuncText {
    int32_t MenuID = 65535;
    int32_t ServiceType = 0;
    int32_t Arg = -1; // what the talk is about
    std::string Msg;
};

/// What the NPC in dialogue offers: talks, and the quests that it gives and takes back.
class ClientNpcServiceMenuList {
public:
    /// NPCs with the quests of theirs to show.
    using QuestList = std::vector<CPair<int32_t, RowPtr>>;

    explicit ClientNpcServiceMenuList(const ClientLogicBase& owner) : m_Owner(owner) {}
    /// Turns to another NPC. False, and nothing changed, when no table knows it. The template counts only for an NPC
    /// that isn't in view.
    bool Init(uint32_t npc_id, int32_t input_template_id);
    void CleanUp();

    uint32_t GetNpcID() const { return NpcID; }
    /// The entry chosen last; -1 at the beginning of a dialogue.
    int16_t GetCurrentNpcMenuID() const { return CurNpcMenuID; }
    void SetCurrentNpcMenuID(int16_t menu_id) { CurNpcMenuID = menu_id; }
    const std::vector<NpcFuncText>& GetTextList() const { return NpcTextList; }
    /// The entry of a talk; -1 when there is none.
    int32_t GetMenuID(int32_t dataid) const;

    /// First the quests that can be accepted, then those in progress and complete ones.
    const QuestList& GetCurrentQuestList() const { return CurrentQuestList; }
    void UpdateCurrentQuestList();
    // Each appends to the list.
    void GetCanAcceptQuestList(QuestList& quest_conf_list) const;
    void GetCanSubmitQuestList(QuestList& quest_conf_list) const;
    /// Whether an NPC gives or takes back a quest that isn't done yet.
    bool HasOperateQuestMenu(int32_t template_id) const;

private:
    QuestLogic& GetQuests() const;
    void AddQuests(const std::vector<uint16_t>* quests, std::initializer_list<uint8_t> shown, QuestList& output) const;

    const ClientLogicBase& m_Owner;
    uint32_t NpcID = INVALID_ID;
    int32_t m_TemplateID = INVALID_ID;
    int16_t CurNpcMenuID = -1;
    std::vector<NpcFuncText> NpcTextList;
    QuestList CurrentQuestList;
};

} // namespace ClientLogic
