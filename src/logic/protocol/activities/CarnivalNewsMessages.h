#pragma once

#include "logic/records/activities/CarnivalRecords.h"

#include <array>

namespace ClientLogic {

// What players did in carnivals, as the lists of the client's screens show it. Single news go to the end of a list; a
// list message replaces it. Some lists carry the time of their last change, which the next request for them repeats.

/// A player who killed a boss.
class BossKillMsgParam : public Record<BossKillMsgParam> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;

    bool IsValid() const { return CharGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("CreateTime", CreateTime);
    }
};
/// What a carnival's notice is filled with.
class NotifyMsgParam : public Record<NotifyMsgParam> {
public:
    CArray<int64_t, 4> ArgList{INVALID_ID};
    CustomBitArray<8> ArgInt64; // the arguments that are 64-bit values; of the others only the low half counts
    CustomArray<BossKillMsgParam, 50> KillMsgList;

    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("ArgList", ArgList);
        v("ArgInt64", ArgInt64);
        v("KillMsgList", KillMsgList);
    }
};
/// 806
class PDCarnivalNotifyMsg : public Message<PDCarnivalNotifyMsg> {
public:
    uint8_t Index = INVALID_ID;
    NotifyMsgParam Param;

    template<class V>
    void Fields(V& v) {
        v("Index", Index);
        v("Param", Param);
    }
};
/// 807
class PDCarnivalNotifyMsgList : public Message<PDCarnivalNotifyMsgList> {
public:
    CustomArray<NotifyMsgParam, 250> ParamList;

    template<class V>
    void Fields(V& v) {
        v("ParamList", ParamList);
    }
};

/// 819
class PDKillBossRecordMsg : public Message<PDKillBossRecordMsg> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    CustomArrayValue<int64_t, 2> MsgParam;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    bool Equals(const PDKillBossRecordMsg& other) const { return CharGUID == other.CharGUID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("CreateTime", CreateTime);
        v("MsgParam", MsgParam);
    }
};
/// 820
class PDCarnivalNotifyKillBossRecordMsgList : public Message<PDCarnivalNotifyKillBossRecordMsgList> {
public:
    CustomArray<PDKillBossRecordMsg, 50> ParamList;

    template<class V>
    void Fields(V& v) {
        v("ParamList", ParamList);
    }
};
/// 821: one of two lists of those who fight a boss.
class PDCarnivalNotifyKillBossCombatMsgList : public Message<PDCarnivalNotifyKillBossCombatMsgList> {
public:
    uint8_t MsgType = INVALID_ID; // which one
    CustomArray<PDKillBossRecordMsg, 10> ParamList;

    template<class V>
    void Fields(V& v) {
        v("MsgType", MsgType);
        v("ParamList", ParamList);
    }
};

/// 822: what a player won in the lottery.
class PDGambItemMsg : public Message<PDGambItemMsg> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint8_t GambType = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    uint32_t ItemID = INVALID_ID;
    CustomArrayByte<56> CharName;
    uint32_t SkillID = INVALID_ID;
    uint64_t ItemGUID = INVALID_ID;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    bool Equals(const PDGambItemMsg& other) const;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("GambType", GambType);
        v("CreateTime", CreateTime);
        v("ItemID", ItemID);
        v("CharName", CharName);
        v("SkillID", SkillID);
        v("ItemGUID", ItemGUID);
    }
};
/// 823
class PDGambItemMsgList : public Message<PDGambItemMsgList> {
public:
    std::array<CustomArray<PDGambItemMsg, 20>, 4> ItemList; // by GambType

    template<class V>
    void Fields(V& v) {
        for (auto& list : ItemList) v("ItemList", list);
    }
};

/// What happened between two players, and their names.
template<class Self, class Event>
class EncounterMsg : public Message<Self> {
public:
    Event Info;
    CustomArrayByte<56> SrcName;
    CustomArrayByte<56> TarName;

    bool IsValid() const { return Info.IsValid(); }

    template<class V>
    void Fields(V& v) {
        v("Info", Info);
        v("SrcName", SrcName);
        v("TarName", TarName);
    }
};
template<class Self, class Msg, int N>
class EncounterMsgList : public Message<Self> {
public:
    CustomArray<Msg, N> RecordList;
    uint32_t UpdateTime = 0;

    template<class V>
    void Fields(V& v) {
        v("RecordList", RecordList);
        v("UpdateTime", UpdateTime);
    }
};

/// 851, 852: the player's duels.
class PDCarnival1v1RecordMsg : public EncounterMsg<PDCarnival1v1RecordMsg, Carnival1v1RecordInfo> {};
class PDCarnival1v1RecordMsgList : public EncounterMsgList<PDCarnival1v1RecordMsgList, PDCarnival1v1RecordMsg, 10> {};
/// 853, 854: everybody's duels.
class PDCarnival1v1AllRecordMsg : public EncounterMsg<PDCarnival1v1AllRecordMsg, Carnival1v1RecordInfo> {};
class PDCarnival1v1AllRecordMsgList
    : public EncounterMsgList<PDCarnival1v1AllRecordMsgList, PDCarnival1v1AllRecordMsg, 20> {};
/// 856, 858: whom the player killed for honour.
class PDKillHonorRecordMsg : public EncounterMsg<PDKillHonorRecordMsg, KillHonorRecordInfo> {};
class PDKillHonorRecordMsgList : public EncounterMsgList<PDKillHonorRecordMsgList, PDKillHonorRecordMsg, 20> {};
/// 857, 859: who killed the player.
class PDDieHonorRecordMsg : public EncounterMsg<PDDieHonorRecordMsg, KillHonorRecordInfo> {};
class PDDieHonorRecordMsgList : public EncounterMsgList<PDDieHonorRecordMsgList, PDDieHonorRecordMsg, 20> {};

} // namespace ClientLogic
