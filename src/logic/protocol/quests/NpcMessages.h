/*
 * Defines the commands that a player gives to services, their results, and the messages that keep
 * the scene's NPCs known to the client. A command names its service and a command number and
 * carries up to seven numbers and a string; 611 answers with the same service and command number.
 * The messages 613 and 614 report items put into and taken out of a service's slots. NPCs come as
 * a full list in 716 or one by one in 715, and both use NpcInfo, which is identified by its object
 * ID.
 */
#pragma once

#include "base/Enums.h"
#include "logic/records/items/ItemBox.h"
#include "logic/records/player/Positions.h"

namespace ClientLogic {

// clang-format off
#define NPC_SERVICE_TYPES(X) \
    X(NPC_SERVICE_INVALID, 0) \
    X(NPC_SERVICE_ENHANCE_SLOT, 1) \
    X(NPC_SERVICE_ITEM_EXPUP, 2) \
    X(NPC_SERVICE_ITEM_STARUP, 3) \
    X(NPC_SERVICE_NPC_TALK, 4) \
    X(NPC_SERVICE_COMPOSE_RUNE, 5) \
    X(NPC_SERVICE_ITEM_SOLD, 6) \
    X(NPC_SERVICE_SKILL_LEVELUP, 7) \
    X(NPC_SERVICE_RUNE_LEVELUP, 8) \
    X(NPC_SERVICE_RUNE_STARUP, 9) \
    X(NPC_SERVICE_RUNE_STAGEUP, 10) \
    X(NPC_SERVICE_RUNEMASTER_LEVELUP, 11) \
    X(NPC_SERVICE_SPIRIT_LEVELUP, 12) \
    X(NPC_SERVICE_MAP_EXTRACT, 13) \
    X(NPC_SERVICE_SPIRIT_SLOT_ACTIVE, 14) \
    X(NPC_SERVICE_SPIRIT_RESET_PROP, 15) \
    X(NPC_SERVICE_MAP_EXTRACT_RESET, 16) \
    X(NPC_SERVICE_FIND_NPC_TEMPLATE, 17) \
    X(NPC_SERVICE_CAN_ACCEPT_QUEST, 18) \
    X(NPC_SERVICE_CAN_SUBMIT_QUEST, 19) \
    X(NPC_SERVICE_FASHION_UN_LOCK, 20) \
    X(NPC_SERVICE_FASHION_EFFECT_ACTIVE, 21) \
    X(NPC_SERVICE_APPEARANCE_LEVEL, 22) \
    X(NPC_SERVICE_SHOP, 23) \
    X(NPC_SERVICE_EXT_PROP_RAND, 24) \
    X(NPC_SERVICE_EXT_PROP_TRANS, 25) \
    X(NPC_SERVICE_ITEM_PAYMENT, 26) \
    X(NPC_SERVICE_SPIRIT_HEART_INSET, 27) \
    X(NPC_SERVICE_ITEM_COMPOUND, 28) \
    X(NPC_SERVICE_ITEM_DECOMPOSE, 29) \
    X(NPC_SERVICE_COPY_MAP_RAND, 30) \
    X(NPC_SERVICE_CREATE_GUILD, 31) \
    X(NPC_SERVICE_DESTROY_GUILD, 32) \
    X(NPC_SERVICE_SIGN_ONLINE, 33) \
    X(NPC_SERVICE_SIGN_LEVEL, 34) \
    X(NPC_SERVICE_SIGN_FIGHT, 35) \
    X(NPC_SERVICE_HORSE_UN_LOCK, 36) \
    X(NPC_SERVICE_HORSE_STAR_UP, 37) \
    X(NPC_SERVICE_HORSE_QUALITY_UP, 38) \
    X(NPC_SERVICE_VIP_GIFT, 39) \
    X(NPC_SERVICE_EXCHANGE_GOLD, 40) \
    X(NPC_SERVICE_MONTH_CARD_SIGN, 41) \
    X(NPC_SERVICE_CARNIVAL_1V1_RAND, 42) \
    X(NPC_SERVICE_INVITE_CODE, 43) \
    X(NPC_SERVICE_EQUIP_BOX_STARUP, 44) \
    X(NPC_SERVICE_BOX_EXT_PROP_RAND, 45) \
    X(NPC_SERVICE_SLOT_ITEM_ID, 46) \
    X(NPC_SERVICE_BUY_BAG_SLOT, 47) \
    X(NPC_SERVICE_UNLOCK_WISPER_PIEPE, 48) \
    X(NPC_SERVICE_BUY_FUND, 49) \
    X(NPC_SERVICE_UNLOCK_SITUATION, 50) \
    X(NPC_SERVICE_CMD_GUILD, 51) \
    X(NPC_SERVICE_DAILY_QUEST, 52) \
    X(NPC_SERVICE_GAMB, 53) \
    X(NPC_SERVICE_ACC_MONEY, 54) \
    X(NPC_SERVICE_DAILY_ACC_MONEY, 55) \
    X(NPC_SERVICE_RETRIEVE_REWARD, 56) \
    X(NPC_SERVICE_SUIT_EXPUP, 57) \
    X(NPC_SERVICE_SET_CARNIVAL_OPEN_INFO, 58) \
    X(NPC_SERIVCE_FESTIVAL_CARNIVAL, 59) \
    X(NPC_SERIVCE_SWEEP_CARNIVAL, 60) \
    X(NPC_SERIVCE_WISH, 61) \
    X(NPC_SERIVCE_HONOR_KILL, 62) \
    X(NPC_SERVICE_FORTUNE, 63) \
    X(NPC_SERVICE_HORSE_ADD_TIME, 64) \
    X(NPC_SERVICE_DAILY_GOAL, 65) \
    X(NPC_SERVICE_REBORN, 66) \
    X(NPC_SERVICE_REFUND, 67) \
    X(NPC_SERVICE_RAFFLE, 68) \
    X(NPC_SERVICE_HANGUP, 69) \
    X(NPC_SERVICE_TIME_GIFT, 70) \
    X(NPC_SERVICE_NUM, 71)
// clang-format on

/// What the server does for a player on command, at an NPC or from a screen.
BASE_PLAIN_ENUM(NPC_SERVICE_TYPE, uint8_t, NPC_SERVICE_TYPES)

struct NPC_CONST {
    // Capacity of PDNpcService::CmdArg. Valid indices run from 0 to 6, so SetArg(7, x) stores
    // nothing.
    static constexpr int32_t NPC_SERVICE_MAX_CMD_ARG = 7;
};

/// 610: a command for one of these services.
class PDNpcService : public Message<PDNpcService> {
public:
    uint32_t NpcID = INVALID_ID; // not needed by most services
    uint8_t ServiceType = INVALID_ID;
    uint8_t CmdID = 0;
    CustomArrayValue<int64_t, NPC_CONST::NPC_SERVICE_MAX_CMD_ARG> CmdArg;
    FixedString<uint8_t, 64> CmdStrArg;

    /// One for everybody, to be cleaned, filled and sent. It keeps what it was last filled with.
    static PDNpcService& GetNpcServiceInstance();

    // Beyond the capacity nothing is stored.
    void SetArg(uint8_t arg_idx, int32_t arg_val) { CmdArg.Set(arg_idx, arg_val); }
    // The byte is unsigned and widens without a sign: 255 is stored as 255, not as -1.
    void SetArg_Byte(uint8_t arg_idx, uint8_t arg_val) { CmdArg.Set(arg_idx, arg_val); }
    // The sign survives the widening, so -1 stays -1. A value above 32767 doesn't fit the
    // parameter and has to go through SetArg or SetArg_Long.
    void SetArg_Short(uint8_t arg_idx, int16_t arg_val) { CmdArg.Set(arg_idx, arg_val); }
    // Needed for values beyond 32 bits, such as GUIDs. SetArg would narrow them first: 4294967296
    // would become 0.
    void SetArg_Long(uint8_t arg_idx, int64_t arg_val) { CmdArg.Set(arg_idx, arg_val); }

    template<class V>
    void Fields(V& v) {
        v("NpcID", NpcID);
        v("ServiceType", ServiceType);
        v("CmdID", CmdID);
        v("CmdArg", CmdArg);
        v("CmdStrArg", CmdStrArg);
    }
};

/// 611
class PDNpcServiceResult : public Message<PDNpcServiceResult> {
public:
    int32_t Result = 0;
    // With CmdID it mirrors the two fields of the command, which tells the receiver what is being
    // answered. These two can't tell apart two pending commands of the same kind.
    uint8_t ServiceType = 0;
    uint8_t CmdID = 0;
    // The places are unsigned and 32 bits wide, unlike the signed 64-bit ones of a command, so a
    // GUID doesn't fit into one place.
    CustomArrayValue<uint32_t, 32> ResultArg;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
        // A new message starts with 0, which is NPC_SERVICE_INVALID, but the reset value given
        // here is INVALID_ID. Code that tests for "no service" has to expect both.
        v("ServiceType", ServiceType, base::ResetTo(INVALID_ID));
        v("CmdID", CmdID);
        v("ResultArg", ResultArg);
    }
};

/// 613: an item was laid before the NPC.
class PDNpcServiceAddItemResult : public Message<PDNpcServiceAddItemResult> {
public:
    uint8_t ServiceType = INVALID_ID;
    BOX_POS Pos{INVALID_ID, INVALID_ID};
    uint8_t DestSlot = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ServiceType", ServiceType);
        v("Pos", Pos);
        v("DestSlot", DestSlot);
    }
};

/// 614
class PDNpcServiceRemoveItemResult : public Message<PDNpcServiceRemoveItemResult> {
public:
    uint8_t ServiceType = INVALID_ID;
    // Only the slot is named. A receiver that needs the item's position must have kept it from
    // message 613.
    uint8_t DestSlot = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ServiceType", ServiceType);
        v("DestSlot", DestSlot);
    }
};

/// An NPC of the scene, also while it is out of sight.
class NpcInfo : public Record<NpcInfo> {
public:
    uint32_t ObjID = INVALID_ID;
    int32_t TemplateID = INVALID_ID;
    POS Pos;
    // NPC_SERVICE_NUM gives the size: 71 flags, for the services 0 to 70. A new service must
    // therefore be numbered below it, with NPC_SERVICE_NUM raised to match.
    CustomBitArray<NPC_SERVICE_NUM> ServiceFlag; // by NPC_SERVICE_TYPE

    bool IsValid() const { return ObjID != INVALID_ID; }
    // Position, template and services don't count, so an entry with new data still equals the old
    // one that it replaces. Two invalid entries are equal too.
    bool Equals(const NpcInfo& other) const { return ObjID == other.ObjID; }

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("TemplateID", TemplateID);
        v("Pos", Pos);
        v("ServiceFlag", ServiceFlag);
    }
};

/// 715
class PDNpcInfo : public Message<PDNpcInfo> {
public:
    enum Operation : uint8_t { Add = 0, Update = 2 }; // any other removes the NPC
    // A plain number and not an Operation, so it can hold values outside the enum: 1, for example,
    // means removal. Left untouched, it means Add.
    uint8_t Opt = Add;
    NpcInfo Info;

    template<class V>
    void Fields(V& v) {
        v("Opt", Opt);
        v("Info", Info);
    }
};

/// 716: all of them.
class PDNpcList : public Message<PDNpcList> {
public:
    CustomArray<NpcInfo, 255> NpcList;

    template<class V>
    void Fields(V& v) {
        v("NpcList", NpcList);
    }
};

} // namespace ClientLogic
