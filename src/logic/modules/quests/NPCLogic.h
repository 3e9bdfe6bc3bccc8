#pragma once

#include "base/OrderedMap.h"
#include "logic/modules/quests/NpcServiceMenu.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

#include <initializer_list>
#include <span>

namespace ClientLogic {

class ClientMonster;

/// What the client shows of an item before the server has made it so.
struct NpcServiceDataBox {
    DItem VirtualItem;
};

/// The mark over an NPC's head: that of its most advanced quest. Status 0 is none.
struct NpcQuestStatus {
    uint8_t Status = 0; // a QUEST_STATUS
    uint16_t QuestID = INVALID_ID;

    friend bool operator==(const NpcQuestStatus&, const NpcQuestStatus&) = default;
};

/// The NPCs of the scene and the dialogue with one of them. All commands for the services of NPCs go through here, also
/// those that need no NPC.
class NPCLogic : public ClientLogicBase, public INPCLogic {
public:
    static constexpr int GetLogicType() { return 6; }
    void RegisterPacketEventList() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    // Services.
    void SendNpcServiceCmd(const PDNpcService& cmd);
    void SendNpcServiceCmd(NPC_SERVICE_TYPE service_type, uint8_t cmd_id, std::initializer_list<int64_t> args);
    const NpcServiceDataBox& GetNpcServiceDataBox() const { return m_NpcServiceDataBox; }
    void CleanNpcServiceDataBox() { m_NpcServiceDataBox.VirtualItem.CleanUp(); }

    // The NPCs of the scene, also those out of sight.
    /// The NPCs of a template, in the order of their arrival. Good until the next message about NPCs.
    std::span<const NpcInfo> GetNPC(int32_t templateID) const;
    /// The one of them that is nearest to the main player, or null.
    const NpcInfo* GetNpcInfo(int32_t npc_template_id) const;

    // The dialogue.
    /// Whether the NPC has a service or a quest for the player.
    bool CanTalk(const ClientMonster* mon) const;
    /// Asks for a menu of the NPC; its first one, -1, needs no server.
    void Gossip(uint32_t obj_id, int16_t menu_id, uint32_t arg, int32_t template_id);
    const ClientNpcServiceMenuList& GetClientNpcServiceMenuList() const { return m_CurrentNpcServiceMenu; }

    // Quest marks, by template. They are kept for the NPCs that the player has met in this scene.
    NpcQuestStatus GetNpcQuestStatus(int32_t npc_template_id) const;
    /// The mark that an NPC should have now.
    NpcQuestStatus RefreshNpcQuestStatus(int32_t npc_template_id);
    /// Tells the presentation, unless the NPC has that mark already.
    void SetNpcQuestStatus(int32_t npc_template_id, NpcQuestStatus status);
    void UpdateNpcQuestStatus(int32_t npc_template_id) override;
    /// Brings the marks and the open menu up to date after a change of a quest; the invalid id stands for all quests.
    void OnNpcQuestStatusUpdate(uint16_t quest_id);

private:
    void NpcServiceResult_OnResult(const PDNpcServiceResult& input);
    EquipExtProp* GetPropTarget(uint32_t selector, EquipExtProp* own, uint32_t item_guid, uint32_t item_id);
    void OnNpcInfo(const PDNpcInfo& input);
    void OnNpcList(const PDNpcList& input);
    void AddNpc(const NpcInfo& info);
    void Gossip_OnResult(const PDGossipResult& input);
    void GossipResult(uint32_t obj_id, int16_t menuid, int32_t template_id);

    void OnUpdateNpcStatus_ByQuest(uint16_t quest_id);

    std::vector<NpcInfo> m_NpcInfoList; // by template
    ClientNpcServiceMenuList m_CurrentNpcServiceMenu{*this};
    NpcServiceDataBox m_NpcServiceDataBox;
    base::OrderedMap<int32_t, NpcQuestStatus> m_NpcQuestStatusList;
    std::unordered_map<uint16_t, std::vector<int32_t>>
        m_QuestToNpcList;                    // whose marks it has a say in; beyond the scene
    std::vector<uint8_t> quest_status_cache; // of one computation
};

} // namespace ClientLogic
