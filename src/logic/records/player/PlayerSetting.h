#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// The stars earned on one map.
class DMapStarLevel : public Record<DMapStarLevel> {
public:
    uint16_t MapID = INVALID_ID;
    uint8_t Level = 0;

    bool IsValid() const { return MapID != INVALID_ID; }
    bool Equals(const DMapStarLevel& other) const { return MapID == other.MapID; }

    template<class V>
    void Fields(V& v) {
        v("MapID", MapID);
        v("Level", Level);
    }
};

class DKeyValue : public Record<DKeyValue> {
public:
    int32_t Key = INVALID_ID;
    int32_t Value = 0;

    bool IsValid() const { return Key != INVALID_ID; }
    bool Equals(const DKeyValue& other) const { return Key == other.Key; }

    template<class V>
    void Fields(V& v) {
        v("Key", Key);
        v("Value", Value);
    }
};

/// The rewards taken in one section of maps.
class SectionRewradFlag : public Record<SectionRewradFlag> {
public:
    CustomBitArray<6> SectionRewardFlag;

    template<class V>
    void Fields(V& v) {
        v("SectionRewardFlag", SectionRewardFlag);
    }
};

class SectionTypeList : public Record<SectionTypeList> {
public:
    CustomArray<SectionRewradFlag, 6> SectionList;

    template<class V>
    void Fields(V& v) {
        v("SectionList", SectionList, Uncounted());
    }
};

/// What the server keeps of the client's settings and progress.
class DPlayerSetting : public Record<DPlayerSetting> {
public:
    /// Under this key `UserGuideList` has the health, in percent, below which the screens are told, and may heal him.
    static constexpr int32_t LowHealthKey = 5;

    CustomBitArray<1024> CommonFlag;
    CustomArray<DMapStarLevel, 100> StarLevelList;
    CustomArray<SectionTypeList, 2> MapRewardList;
    CustomArray<DKeyValue, 5> UserGuideList;
    CArray<int32_t, 255> CustomData;
    CustomBitArray<255> CustomDataFlag; // the values that start each day at 0

    template<class V>
    void Fields(V& v) {
        v("CommonFlag", CommonFlag);
        v("StarLevelList", StarLevelList);
        v("MapRewardList", MapRewardList, Uncounted());
        v("UserGuideList", UserGuideList);
        v("CustomData", CustomData);
        v("CustomDataFlag", CustomDataFlag);
    }
};

/// How the player died, and when and how often life can be had again.
class DPlayerDieInfo : public Record<DPlayerDieInfo> {
public:
    uint32_t ReliveTime = 0;
    uint32_t LastDieTime = 0;
    uint32_t ReliveCDTime = 0;
    uint8_t LocalReliveCount = 0;
    uint32_t LocalTimeout = 0;
    uint8_t VipLocalReliveCount = 0;
    int64_t Attacker = INVALID_ID;
    uint8_t RoleType = INVALID_ID;
    uint8_t Param = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ReliveTime", ReliveTime);
        v("LastDieTime", LastDieTime);
        v("ReliveCDTime", ReliveCDTime);
        v("LocalReliveCount", LocalReliveCount);
        v("LocalTimeout", LocalTimeout);
        v("VipLocalReliveCount", VipLocalReliveCount);
        v("Attacker", Attacker);
        v("RoleType", RoleType);
        v("Param", Param);
    }
};

/// Who rides a monster that can be ridden.
struct VehicleData {
    uint32_t UseObjID = INVALID_ID;

    void CleanUp() { UseObjID = INVALID_ID; }
    bool IsValid() const { return UseObjID != INVALID_ID; }
};

} // namespace ClientLogic
