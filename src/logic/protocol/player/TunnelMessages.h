#pragma once

#include "logic/net/NetDefine.h"
#include "logic/protocol/CommandArgs.h"
#include "logic/wire/Record.h"

namespace ClientLogic {

// Carriers of many small exchanges that have no message of their own: commands with a few arguments, and the messages
// that scripts define.

/// 815: a command for the world. Each one starts from a clean record.
class PDClientToWorldClientCS : public Message<PDClientToWorldClientCS>, public CommandArgs<5> {
public:
    enum Command : uint8_t {
        RecruitRetTeleport = 3,   // refuses: the team's teleport request
        GetWorldLevel = 5,        //
        JoinRandPvp = 7,          // transmission
        Carnival1v1Record = 8,    // the last update that is known
        Carnival1v1AllRecord = 9, // the same
        ReCharName = 10,          // 1: an item pays for it; StrArg is the new name
        KillHonorRecord = 11,     // the last update that is known
        DieHonorRecord = 12,      // the same
        FindTargetBaseInfo = 51,  // character, a value of the caller
        QueryLineInfo = 52,       //
        AgreeTeamFollow = 53,     // team slot, 1: agrees
        TeamFollow = 54,          // team slot
    };
    uint8_t Cmd = INVALID_ID;
    FixedString<uint8_t, 50> StrArg;

    /// Shared, and clean at each call.
    static PDClientToWorldClientCS& GetIns();

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
    }
};

/// 816: a command of the world.
class PDWorldClientToClientSC : public Message<PDWorldClientToClientSC>, public CommandArgs<10> {
public:
    enum Command : uint8_t {
        PlayerBaseInfo = 1,        // character; sex, role, level and camp; guild; online and fighting power; team.
                                   // StrArg is the guild's name, StrArg2 the player's
        RecruitTeleport = 2,       // team slot, teleport request
        TeamFollow = 3,            // team slot
        WorldLevel = 4,            // level
        WorldLevelUpdate = 5,      // level; StrArg is a character
        AgreeTeamFollow = 6,       // team slot, member, 1: agreed
        MainPlayerName = 7,        // character; StrArg is its new name
        ShowMainPlayerName = 8,    //
        EnterSceneNotifyPos = 9,   // x, z, thousandths of the direction, map
        OwnerRecruitOpened = 10,   // team slot
        OwnerRecruitEdited = 11,   // team slot
        TeamInviteDelete = 12,     // team
        UpdatePlayerCharName = 13, // character
    };
    uint8_t Cmd = INVALID_ID;
    FixedString<uint8_t, 50> StrArg;
    FixedString<uint8_t, 50> StrArg2;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
        v("StrArg2", StrArg2);
    }
};

/// 818: a command for the server's side of the player. Senders share one instance and clean it first.
class PDClientToPlayerCS : public Message<PDClientToPlayerCS>, public CommandArgs<3> {
public:
    enum Command : uint8_t {
        PickDisplayBox = 1,             // object
        GuildEnterScene = 2,            //
        RandShopTime = 3,               // shop type
        QuestEnterScene = 4,            //
        DailyRankReward = 5,            // ranking type
        VehicleRide = 6,                // object
        VehicleLeave = 7,               //
        WizardData = 8,                 // id, two values
        FullSign = 10,                  // sign
        GetFirstChargeReward = 11,      //
        RankPraiseVote = 12,            // character
        GetWorldRollCount = 13,         //
        GetRankGuildSubjectReward = 14, //
        BindPhone = 15,                 // phone number
        GetRankReward = 16,             // ranking type
        DieGuildHelp = 17,              // attacker, role type, a parameter
    };
    uint8_t CmdID = 0;

    static PDClientToPlayerCS& GetIns();

    template<class V>
    void Fields(V& v) {
        v("CmdID", CmdID);
        v("Args", Args);
    }
};

/// 869: a message whose id and body belong to the scripts. They read and write the body in place.
class PDCommonServerToClientSC : public Message<PDCommonServerToClientSC> {
public:
    uint16_t PacketID = INVALID_ID;
    CustomArrayValue<uint8_t, NetDefine::MAX_PACKET_SIZE_HALF, int32_t> CommonBuff;

    template<class V>
    void Fields(V& v) {
        v("PacketID", PacketID);
        v("CommonBuff", CommonBuff);
    }
};
class PDCommonWorldToClientSC : public PDCommonServerToClientSC {};
class PDCommonClientToServerCS : public PDCommonServerToClientSC {};
class PDCommonClientToWorldCS : public PDCommonServerToClientSC {};
class PDCommonClientToWorldClientCS : public PDCommonServerToClientSC {};
class PDCommonClientToSceneCS : public PDCommonServerToClientSC {};

} // namespace ClientLogic
