#pragma once

#include "logic/records/player/PlayerSetting.h"

namespace ClientLogic {

// Notices about the main player, the settings and progress that the server keeps, and requests to leave, travel or
// choose.

/// 615: a value of the main player changed, or something happened. The notice's number says what, and what the three
/// arguments are.
class PDPlayerToClientSC : public Message<PDPlayerToClientSC> {
public:
    uint8_t Type = 0;
    uint16_t PropID = INVALID_ID;
    int32_t Val = 0;
    int32_t Val2 = 0;

    template<class V>
    void Fields(V& v) {
        v("Type", Type);
        v("PropID", PropID);
        v("Val", Val);
        v("Val2", Val2);
    }
};

/// 667
class PDChangeBranchResult : public Message<PDChangeBranchResult> {
public:
    uint8_t Branch = 0;

    template<class V>
    void Fields(V& v) {
        v("Branch", Branch);
    }
};

/// 669
class PDClientSettingResult : public Message<PDClientSettingResult> {
public:
    DPlayerSetting Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 670: sets one of the setting's common flags.
class PDClientDataFlag : public Message<PDClientDataFlag> {
public:
    uint16_t FlagIndex = INVALID_ID;
    bool Value = false;

    template<class V>
    void Fields(V& v) {
        v("FlagIndex", FlagIndex);
        v("Value", Value);
    }
};
class PDClientDataFlagResult : public PDClientDataFlag {}; // 671

/// 689: asks for a character's name.
class PDGetCharInfo : public Message<PDGetCharInfo> {
public:
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
    }
};

/// 690
class PDGetCharInfoResult : public Message<PDGetCharInfoResult> {
public:
    CustomArrayByte<56> CharName;
    uint64_t CharGUID = INVALID_ID;
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("CharGUID", CharGUID);
        v("ObjID", ObjID);
    }
};

/// 691: an event for the scripts of the server. Client scripts send further ones.
class PDClientScript : public Message<PDClientScript> {
public:
    enum Event : int32_t {
        LeaveScene = 100000,
        CopyMapFinished = 100002, // asks for the reward; Arg0 is the stars
        DiedInLocalFight = 100003,
        PaidRelive = 100004,
        LeaveCopyMap = 100005, // also after death
        SkipStory = 100006,    // Arg0 is the story
    };
    int32_t EventID = INVALID_ID;
    int32_t Arg0 = INVALID_ID;
    int32_t Arg1 = INVALID_ID;
    int32_t Arg2 = INVALID_ID;
    int32_t Arg3 = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("EventID", EventID);
        v("Arg0", Arg0);
        v("Arg1", Arg1);
        v("Arg2", Arg2);
        v("Arg3", Arg3);
    }
};

/// 692
class PDTransmission : public Message<PDTransmission> {
public:
    enum Command : uint8_t { ThroughDoor = 0, AlongPath = 1, ToLine = 2 };
    uint8_t CmdID = ThroughDoor;
    int32_t TransmisionID = 65535; // the door, path or line

    template<class V>
    void Fields(V& v) {
        v("CmdID", CmdID);
        v("TransmisionID", TransmisionID);
    }
};

/// 693
class PDMapStarLevelResult : public Message<PDMapStarLevelResult> {
public:
    uint16_t MapID = INVALID_ID;
    uint8_t Level = 0;

    template<class V>
    void Fields(V& v) {
        v("MapID", MapID);
        v("Level", Level);
    }
};
class PDMapStarLevel : public PDMapStarLevelResult {}; // 694

/// 695: the reward for the stars of a section of maps; the fields lead through DPlayerSetting::MapRewardList.
class PDStarReward : public Message<PDStarReward> {
public:
    uint8_t RankType = INVALID_ID;
    uint8_t SectionType = INVALID_ID;
    uint8_t RewardIndex = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("RankType", RankType);
        v("SectionType", SectionType);
        v("RewardIndex", RewardIndex);
    }
};
class PDStarRewardResult : public PDStarReward {}; // 696

/// 698
class PDSelectCamp : public Message<PDSelectCamp> {
public:
    enum DEFINE : uint8_t { CAMP_SELECT = 0, CAMP_A = 1, CAMP_B = 2 };
    uint8_t SelectCampType = CAMP_SELECT;

    template<class V>
    void Fields(V& v) {
        v("SelectCampType", SelectCampType);
    }
};

/// 699
class PDSelectCampResult : public Message<PDSelectCampResult> {
public:
    uint16_t Camp = 0;
    uint32_t AlterTime = 0;

    template<class V>
    void Fields(V& v) {
        v("Camp", Camp);
        v("AlterTime", AlterTime);
    }
};

/// 700: how an operation ended.
class PDOperateNotice : public Message<PDOperateNotice> {
public:
    int32_t OprateType = INVALID_ID;
    int32_t Result = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("OprateType", OprateType);
        v("Result", Result);
    }
};

/// 713: how far the player is in a guide.
class PDClientDataUserGuide : public Message<PDClientDataUserGuide> {
public:
    DKeyValue KeyVal;
    uint8_t IsCompareData = 0;

    template<class V>
    void Fields(V& v) {
        v("KeyVal", KeyVal);
        v("IsCompareData", IsCompareData);
    }
};
class PDClientDataUserGuideResult : public PDClientDataUserGuide {}; // 714

/// 717
class PDClientShowMessage : public Message<PDClientShowMessage> {
public:
    uint32_t ShowMessageID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ShowMessageID", ShowMessageID);
    }
};

} // namespace ClientLogic
