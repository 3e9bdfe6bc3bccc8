#pragma once

#include "logic/records/social/TeamRecords.h"

namespace ClientLogic {

// What happens in the scene around the player, and what the server says about it.

/// 730: what the player chose from an NPC's menu.
class PDGossip : public Message<PDGossip> {
public:
    uint32_t ObjID = INVALID_ID;
    int16_t MenuID = INVALID_ID;
    uint32_t Arg = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("MenuID", MenuID);
        v("Arg", Arg);
    }
};
/// 731: the menu that an NPC offers next.
class PDGossipResult : public Message<PDGossipResult> {
public:
    uint32_t NpcID = INVALID_ID; // its object id
    int16_t MenuID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("NpcID", NpcID);
        v("MenuID", MenuID);
    }
};

/// 757
class PDPlayScenario : public Message<PDPlayScenario> {
public:
    int32_t ScenarioID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ScenarioID", ScenarioID);
    }
};

/// 758
class PDNotifyClient : public Message<PDNotifyClient> {
public:
    uint8_t Type = INVALID_ID;
    int32_t ValueID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Type", Type);
        v("ValueID", ValueID);
    }
};

/// 768: how an object dies.
class PDDieAction : public Message<PDDieAction> {
public:
    float Dir = 0;
    uint32_t ObjID = INVALID_ID;
    int32_t ActionID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Dir", Dir);
        v("ObjID", ObjID);
        v("ActionID", ActionID);
    }
};

/// 771: an event for the scene's scripts.
class PDClientScriptEvent : public Message<PDClientScriptEvent> {
public:
    CArray<int64_t, 8> ArgList;
    CustomBitArray<8> ArgInt64; // the arguments that are 64-bit values; of the others only the low half counts

    template<class V>
    void Fields(V& v) {
        v("ArgList", ArgList);
        v("ArgInt64", ArgInt64);
    }
};
/// 855
class PDClientScriptEventEx : public PDClientScriptEvent {};

/// 772
class PDTeamUpdateRealTimeInfo : public Message<PDTeamUpdateRealTimeInfo> {
public:
    uint64_t CharGUID = INVALID_ID;
    MemberRealInfo RealInfo;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("RealInfo", RealInfo);
    }
};

/// 782
class PDServerTime : public Message<PDServerTime> {
public:
    uint32_t NewServerTime = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("NewServerTime", NewServerTime);
    }
};

/// 783: an announcement to all players.
class PDBoard : public Message<PDBoard> {
public:
    FixedString<uint16_t, 513> Words;
    uint8_t BoardType = INVALID_ID;
    uint16_t Priority = 0;
    uint8_t Times = 1; // how often it is shown
    uint16_t BoardID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Words", Words);
        v("BoardType", BoardType);
        v("Priority", Priority);
        v("Times", Times);
        v("BoardID", BoardID);
    }
};

/// 810: an object that hates the player; an invalid one ends all hatred.
class PDHatred : public Message<PDHatred> {
public:
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
    }
};

/// 828: the player's place in the queue before the login.
class PDLoginLineNo : public Message<PDLoginLineNo> {
public:
    uint16_t LineNo = 0;
    uint32_t WaitTime = 0;

    template<class V>
    void Fields(V& v) {
        v("LineNo", LineNo);
        v("WaitTime", WaitTime);
    }
};

/// 837: the lines of the present map.
class PDSceneLineNumList : public Message<PDSceneLineNumList> {
public:
    CustomArrayValue<uint8_t, 50> LineNumList;

    template<class V>
    void Fields(V& v) {
        v("LineNumList", LineNumList);
    }
};

/// The damage that a character has done in all.
class CombatDamageInfo : public Record<CombatDamageInfo> {
public:
    uint64_t CharGUID = INVALID_ID;
    int64_t Damage = 0;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    bool Equals(const CombatDamageInfo& other) const { return CharGUID == other.CharGUID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Damage", Damage);
    }
};
/// 840
class PDCombatDamage : public Message<PDCombatDamage> {
public:
    uint8_t Opt = INVALID_ID;
    uint32_t ObjID = INVALID_ID;
    CustomArray<CombatDamageInfo, 100> DamageList;

    template<class V>
    void Fields(V& v) {
        v("Opt", Opt);
        v("ObjID", ObjID);
        v("DamageList", DamageList);
    }
};

/// 863: experience that the main player gained or lost.
class PDAddExp : public Message<PDAddExp> {
public:
    uint8_t IsAdd = 1; // gained only if 1
    int32_t Val = 0;
    int32_t WorldAdd = 0;
    int32_t PropAdd = 0;

    template<class V>
    void Fields(V& v) {
        v("IsAdd", IsAdd);
        v("Val", Val);
        v("WorldAdd", WorldAdd);
        v("PropAdd", PropAdd);
    }
};

} // namespace ClientLogic
