#pragma once

#include "logic/protocol/CommandArgs.h"
#include "logic/records/social/FriendRecords.h"

namespace ClientLogic {

/// 661
class PDFriendCmd : public Message<PDFriendCmd>, public CommandArgs<4> {
public:
    enum Command : uint8_t {
        AddFriend = 0,
        RemoveFriend = 1,
        AddToBlackList = 2,
        RemoveFromBlackList = 3,
        GetLists = 4, // argument 0: the version that the client has
        GetRandomPlayers = 5,
        AddByName = 6, // StrArg
        RemoveFromKillList = 8,
    };
    uint64_t CharGUID = INVALID_ID;
    uint8_t Cmd = INVALID_ID;
    FixedString<uint8_t, 32> StrArg;

    /// One for everybody, to be cleaned, filled and sent.
    static PDFriendCmd& GetIns();

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
    }
};

/// 662: what became of a command, or news of another player. Argument 0 names the player.
class PDFriendCmdResult : public Message<PDFriendCmdResult>, public CommandArgs<5> {
public:
    enum Result : uint8_t {
        FriendRemoved = 1,
        RemovedFromBlackList = 3,
        CameOnline = 4,
        WentOffline = 5,
        AddedBy = 6,       // 2: role, sex and level in 8, 8 and 16 bits; 3: guild; 4: fighting power; StrArg: its name
        BecameFriends = 7, // 1: with whom
        RemovedFromKillList = 9,
    };
    uint8_t Cmd = INVALID_ID;
    FixedString<uint8_t, 32> StrArg;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
    }
};

/// A friend or enemy as lists show them.
class DFriendRelationClient : public Record<DFriendRelationClient> {
public:
    DFriendRelation Relation;
    CustomArrayByte<56> CharName;
    int32_t Level = 0;
    int32_t VipLevel = 0;
    int32_t Fighting = 0;
    uint16_t CampID = INVALID_ID;
    uint64_t GuildID = INVALID_ID;
    CustomArrayByte<65> GuildName;
    bool IsOnLine = false;
    uint8_t Role = INVALID_ID;
    uint8_t Sex = INVALID_ID;

    bool IsValid() const { return Relation.IsValid(); }
    bool Equals(const DFriendRelationClient& other) const { return Relation.Equals(other.Relation); }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Relation", Relation);
        v("CharName", CharName);
        v("Level", Level);
        v("VipLevel", VipLevel);
        v("Fighting", Fighting);
        v("CampID", CampID);
        v("GuildID", GuildID);
        v("GuildName", GuildName);
        v("IsOnLine", IsOnLine);
        v("Role", Role);
        v("Sex", Sex);
    }
};

/// 663: one more for a list.
class PDFriendInfoResult : public Message<PDFriendInfoResult> {
public:
    enum List : uint8_t { Friends = 0, BlackList = 1, KillList = 2 };
    uint8_t Cmd = INVALID_ID;
    DFriendRelationClient FriendData;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("FriendData", FriendData);
    }
};

/// 664: players who might become friends.
class PDRandFriendInfoListResult : public Message<PDRandFriendInfoListResult> {
public:
    CustomArray<DFriendRelationClient, 5> FriendList;

    template<class V>
    void Fields(V& v) {
        v("FriendList", FriendList);
    }
};

/// 665: all lists. The client keeps one of these as its own.
class PDFriendInfoListResult : public Message<PDFriendInfoListResult> {
public:
    CustomArray<DFriendRelationClient, 100> FriendList;
    CustomArray<DFriendRelationClient, 30> BlackList;
    CustomArray<DFriendRelationClient, 32> KillList;
    int32_t Version = 0;

    // An invalid one when there is none.
    const DFriendRelationClient& GetFriendRelationClient(uint64_t char_guid) const;
    const DFriendRelationClient& GetBlockRelationClient(uint64_t char_guid) const;
    const DFriendRelationClient& GetKillRelationClient(uint64_t char_guid) const;
    // Whether there was one.
    bool DelFriendRelation(uint64_t char_guid);
    bool DelBlockRelation(uint64_t char_guid);
    bool DelKillRelation(uint64_t char_guid);

    template<class V>
    void Fields(V& v) {
        v("FriendList", FriendList);
        v("BlackList", BlackList);
        v("KillList", KillList);
        v("Version", Version);
    }
};

} // namespace ClientLogic
