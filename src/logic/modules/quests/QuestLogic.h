#pragma once

#include "logic/records/quests/QuestNeedItemBox.h"
#include "logic/records/quests/QuestRecords.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

namespace ClientLogic {

class ClientMonster;

/// The main player's quests. Requests only ask; the server's answers change what stands here. Whether a quest can be
/// accepted, and whether one in progress waits for a talk or a facility, the client finds out from the quest's row.
class QuestLogic : public ClientLogicBase, public IQuestLogic {
public:
    static constexpr int GetLogicType() { return 8; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    const DPlayerQuestBox& GetQuestBox() const override { return m_QuestBox; }
    const QuestNeedItemBox& GetNeedItemBox() const { return m_NeedItemBox; }
    /// A QUEST_STATUS.
    uint8_t GetQuestStatus(uint16_t quest_id) const;
    /// Asks nothing about whether the quest was done before.
    bool CanAcceptQuest(uint16_t quest_id) const;
    const DBQuest* CheckQuestCondition(const RowPtr& conf, const DBQuest& db_quest, int32_t hook_event,
                                       int32_t param) override;
    /// Whether a quest in progress waits for a talk with this NPC.
    bool IsTalkConditionQuest(const ClientMonster* mon);

    // obj_id is the NPC, or invalid.
    void AcceptQuest_OnRequest(uint16_t quest_id, uint32_t obj_id);
    void AccpetRepeatQuest_OnRequest(uint8_t repeat_type);
    void SubmitQuest_OnRequest(uint16_t quest_id, uint32_t obj_id);
    void AbandonQuest_OnRequest(uint16_t quest_id);
    /// Reports what only the client has seen; see PDQuestClientHookEvent.
    void ClientHookEvent_OnRequest(uint8_t opt_type, int32_t param0, int32_t param1, int32_t param2);

private:
    void OnEnterSceneFirst();
    void OnItemNumUpdate_Quest(uint32_t item_id);
    void OnResetDaily_Quest();
    void OnResetWeek_Quest();

    void AcceptQuest_OnResult(const PDAcceptQuestResult& input);
    void SubmitQuest_OnResult(const PDSubmitQuestResult& input);
    void OnQuestStatus(const PDQuestStatus& input);
    void OnQuestList(const PDQuestList& input);
    void OnLoadQuestData();
    void QuestRemove_OnResult(const PDRemoveQuestResult& input);
    void OnQuestUpdateInfo(const PDQuestUpdateInfo& input);
    void OnNotifyAcceptQuest(const PDNotifyAcceptQuest& input);
    void OnRepeatUpdateTimes(const PDUpdateRepeatQuestTimes& input);

    RowPtr GetQuestConf(uint16_t quest_id) const;
    bool IsFulfilled(const Common::ConfigBase::DBCKeyValue& accept_check) const;
    void UpdateNpcMarks(uint16_t quest_id);
    void UpdateAllSpecialObj();

    DPlayerQuestBox m_QuestBox;
    QuestNeedItemBox m_NeedItemBox;
};

} // namespace ClientLogic
