/*
 * Fills most module slots with one class that does no game logic. Calls that report something go
 * through Note into the session's recording graphic interface, where a test reads them in order
 * with the other notifications. Calls that ask for data get the public members, which a test can
 * fill beforehand. The session therefore has to run with a RecordingGraphicInterface.
 */
#pragma once

#include "logic/protocol/player/PlayerMessages.h"
#include "logic/records/activities/GoalRecords.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/items/HorseRecords.h"
#include "logic/records/items/ItemBox.h"
#include "logic/records/quests/QuestRecords.h"
#include "logic/records/social/GuildRecords.h"
#include "logic/session/GameplayModules.h"
#include "support/logic/LogicSession.h"

/// Stands in for the gameplay modules, so that nothing but the session, the scene and the movement talks. What these
/// tell it shows among the notifications.
class FakeGameplay : public ClientLogic::ClientLogicBase,
                     public ClientLogic::IChatLogic,
                     public ClientLogic::IItemLogic,
                     public ClientLogic::INPCLogic,
                     public ClientLogic::IQuestLogic,
                     public ClientLogic::ITeamLogic,
                     public ClientLogic::IOtherLogic,
                     public ClientLogic::ICarnivalLogic,
                     public ClientLogic::IGuildLogic,
                     public ClientLogic::IHorseLogic {
public:
    // Has to run before modules that should replace a fake, since it claims each slot except 0, 5
    // and 9.
    static void Use() {
        for (int slot = 0; slot < ClientLogic::LogicBox::LogicNum; ++slot)
            if (slot != 0 && slot != 5 && slot != 9) UseModule<FakeGameplay>(slot);
    }

    // The one box behind every box type that GetItemBox answers.
    ClientLogic::DItemBox bag{5};
    ClientLogic::DPlayerQuestBox quests;
    ClientLogic::PlayerDBWelfare welfare;
    ClientLogic::PlayerDBVipBox vip;
    ClientLogic::PlayerDBDailyQuestBox dailyQuest;
    ClientLogic::DBPlayerGuildBox guild;
    ClientLogic::DHorseBox horses;

private:
    using Notice = ClientLogic::PDPlayerToClientSC;
    // Takes any number of arguments and passes them on in the order given, after the name.
    template<class... A>
    void Note(const char* name, const A&... arguments) const {
        // The cast is to a reference, so another kind of graphic interface throws std::bad_cast
        // and does not lose the note silently.
        dynamic_cast<ClientLogic::RecordingGraphicInterface&>(GetGraphicInterface()).Note(name, arguments...);
    }

    // clang-format off
    void OnGetChatItemResult_Error(uint64_t item_guid) override { Note("OnGetChatItemResult_Error", item_guid); }
    // There is no chat item at any index, so callers take their path for a missing one.
    const ClientLogic::DItem* GetChatItemByIndex(uint32_t) const override { return nullptr; }
    // Types up to 250 share one bag, so what is put in as type 1 is also seen as type 2. From 251
    // on there is no box, which lets a test reach the null case.
    ClientLogic::DItemBox* GetItemBox(int32_t box_type) override { return box_type <= 250 ? &bag : nullptr; }
    // The name is a plain string here and in the other notes; renaming a method leaves the
    // recorded text as it was until the string is changed too.
    void SetSpiritExp(int32_t slot_type, int32_t exp) override { Note("SetSpiritExp", slot_type, exp); }
    void SetSpiritLevel(int32_t slot_type, int32_t level) override { Note("SetSpiritLevel", slot_type, level); }
    void SetSpiritHeartActive(uint8_t slot, bool active) override { Note("SetSpiritHeartActive", slot, active); }
    void SetSpiritHeartItem(uint8_t slot, uint32_t item_id) override { Note("SetSpiritHeartItem", slot, item_id); }
    void Shop_CleanUpShopItem(uint32_t shop_id) override { Note("Shop_CleanUpShopItem", shop_id); }
    void OnSuitLevelUp(uint8_t slot, uint8_t level, uint32_t exp) override { Note("OnSuitLevelUp", slot, level, exp); }
    // Only the type is noted, so two notices that differ just in their values look the same. The
    // same holds for the notices of Other and Carnival below.
    void OnPropertyUpdate_Item(const Notice& notice) override { Note("OnPropertyUpdate_Item", notice.Type); }
    void UpdateNpcQuestStatus(int32_t npc_template_id) override { Note("UpdateNpcQuestStatus", npc_template_id); }
    // A reference to the member, so changes a test makes to quests show at once.
    const ClientLogic::DPlayerQuestBox& GetQuestBox() const override { return quests; }
    // Hands back the very quest it was given, whatever the row and the numbers are, so the
    // condition counts as met. The pointer lives only as long as the caller's quest.
    const ClientLogic::DBQuest* CheckQuestCondition(const ClientLogic::RowPtr&, const ClientLogic::DBQuest& db_quest, int32_t, int32_t) override { return &db_quest; }
    // Notes that the result came, but nothing of its content.
    void RecruitReqTeleport_OnResult(const ClientLogic::PDWorldClientToClientSC&) override { Note("RecruitReqTeleport_OnResult"); }
    void OnTeamFollow_OnResult(uint8_t team_type) override { Note("OnTeamFollow_OnResult", team_type); }
    void OnAgreeTeamFollow_OnResult(uint8_t team_type, int64_t member_id, bool agree) override { Note("OnAgreeTeamFollow_OnResult", team_type, member_id, agree); }
    void DelInvite(int64_t team_id) override { Note("DelInvite", team_id); }
    // This and the other boxes returned without const can be changed by the caller, and a test
    // sees the outcome in the public member.
    ClientLogic::PlayerDBWelfare& GetWelfare() override { return welfare; }
    ClientLogic::PlayerDBVipBox& GetVipBox() override { return vip; }
    ClientLogic::PlayerDBDailyQuestBox& GetDailyQuest() override { return dailyQuest; }
    void SetBagSlotTime(uint16_t slot, uint32_t time) override { Note("SetBagSlotTime", slot, time); }
    void FullSignResult(int32_t sign_id) override { Note("FullSignResult", sign_id); }
    void OnPropertyUpdate_Other(const Notice& notice) override { Note("OnPropertyUpdate_Other", notice.Type); }
    void OnPropertyUpdate_Carnival(const Notice& notice) override { Note("OnPropertyUpdate_Carnival", notice.Type); }
    ClientLogic::DBPlayerGuildBox& GetPlayerGuildBox() override { return guild; }
    ClientLogic::DHorseBox& GetHorseBox() override { return horses; }
    // Both ids are noted, rider's argument first as declared; leaving below notes just the one.
    void VehicleRideResult(uint32_t obj_id, uint32_t vehicle_obj_id) override { Note("VehicleRideResult", obj_id, vehicle_obj_id); }
    void VehicleLeaveResult(uint32_t obj_id) override { Note("VehicleLeaveResult", obj_id); }
    // clang-format on
};
