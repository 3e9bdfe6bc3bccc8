#pragma once

#include "logic/config/ConfigFwd.h"
#include "logic/net/ProtocolMessages.h"

#include <cstdint>

namespace ClientLogic {

class DBPlayerGuildBox;
class DBQuest;
class DHorseBox;
class DItem;
class DItemBox;
class DPlayerQuestBox;
class PlayerDBDailyQuestBox;
class PlayerDBVipBox;
class PlayerDBWelfare;

// What the session, the scene and the movement ask of the gameplay modules. Each of these implements its interface
// beside ClientLogicBase, and is found by it: GetLogic<IItemLogic>().

class IChatLogic {
public:
    static constexpr int GetLogicType() { return 1; }
    /// Nobody has the item that a chat message speaks of.
    virtual void OnGetChatItemResult_Error(uint64_t item_guid) = 0;
    /// An item that players have linked, by its place in the list of these. Null when there is none.
    virtual const DItem* GetChatItemByIndex(uint32_t box_idx) const = 0;

protected:
    ~IChatLogic() = default;
};

class IItemLogic {
public:
    static constexpr int GetLogicType() { return 2; }
    /// Null for a kind without a box.
    virtual DItemBox* GetItemBox(int32_t box_type) = 0;
    virtual void SetSpiritExp(int32_t slot_type, int32_t exp) = 0;
    virtual void SetSpiritLevel(int32_t slot_type, int32_t level) = 0;
    virtual void SetSpiritHeartActive(uint8_t slot, bool active) = 0;
    virtual void SetSpiritHeartItem(uint8_t slot, uint32_t item_id) = 0;
    virtual void Shop_CleanUpShopItem(uint32_t shop_id) = 0;
    virtual void OnSuitLevelUp(uint8_t slot, uint8_t level, uint32_t exp) = 0;
    /// The notices 90 to 119.
    virtual void OnPropertyUpdate_Item(const PDPlayerToClientSC& notice) = 0;

protected:
    ~IItemLogic() = default;
};

class INPCLogic {
public:
    static constexpr int GetLogicType() { return 6; }
    /// Computes the quest mark of an NPC anew.
    virtual void UpdateNpcQuestStatus(int32_t npc_template_id) = 0;

protected:
    ~INPCLogic() = default;
};

class IQuestLogic {
public:
    static constexpr int GetLogicType() { return 8; }
    virtual const DPlayerQuestBox& GetQuestBox() const = 0;
    /// The quest if it still waits for that event with that argument, else null. Event 2 touches a special object.
    virtual const DBQuest* CheckQuestCondition(const RowPtr& conf, const DBQuest& db_quest, int32_t hook_event,
                                               int32_t param) = 0;

protected:
    ~IQuestLogic() = default;
};

class ITeamLogic {
public:
    static constexpr int GetLogicType() { return 11; }
    virtual void RecruitReqTeleport_OnResult(const PDWorldClientToClientSC& input) = 0;
    virtual void OnTeamFollow_OnResult(uint8_t team_type) = 0;
    virtual void OnAgreeTeamFollow_OnResult(uint8_t team_type, int64_t member_id, bool agree) = 0;
    virtual void DelInvite(int64_t team_id) = 0;

protected:
    ~ITeamLogic() = default;
};

class IOtherLogic {
public:
    static constexpr int GetLogicType() { return 14; }
    virtual PlayerDBWelfare& GetWelfare() = 0;
    virtual PlayerDBVipBox& GetVipBox() = 0;
    virtual PlayerDBDailyQuestBox& GetDailyQuest() = 0;
    virtual void SetBagSlotTime(uint16_t slot, uint32_t time) = 0;
    virtual void FullSignResult(int32_t sign_id) = 0;
    /// The notices 128 to 157.
    virtual void OnPropertyUpdate_Other(const PDPlayerToClientSC& notice) = 0;

protected:
    ~IOtherLogic() = default;
};

class ICarnivalLogic {
public:
    static constexpr int GetLogicType() { return 19; }
    /// The notices 47 to 69.
    virtual void OnPropertyUpdate_Carnival(const PDPlayerToClientSC& notice) = 0;

protected:
    ~ICarnivalLogic() = default;
};

class IMailLogic {
public:
    static constexpr int GetLogicType() { return 20; }
    /// An item that is attached to a mail. Null when there is none.
    virtual const DItem* GetMailItem(uint64_t mail_id, uint32_t pos) const = 0;

protected:
    ~IMailLogic() = default;
};

class IGuildLogic {
public:
    static constexpr int GetLogicType() { return 21; }
    virtual DBPlayerGuildBox& GetPlayerGuildBox() = 0;

protected:
    ~IGuildLogic() = default;
};

class IHorseLogic {
public:
    static constexpr int GetLogicType() { return 22; }
    virtual DHorseBox& GetHorseBox() = 0;
    virtual void VehicleRideResult(uint32_t obj_id, uint32_t vehicle_obj_id) = 0;
    virtual void VehicleLeaveResult(uint32_t obj_id) = 0;

protected:
    ~IHorseLogic() = default;
};

} // namespace ClientLogic
