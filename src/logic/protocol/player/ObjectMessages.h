#pragma once

#include "logic/records/items/FashionRecords.h"
#include "logic/records/player/PlayerDetail.h"
#include "logic/records/player/Positions.h"
#include "logic/wire/Record.h"

namespace ClientLogic {

// What the server shows of the objects in a scene: players, monsters, special objects and display boxes.

/// 523: the state that every logic object has. Each object keeps one and merges the updates into it with CopyChanged.
class PDLogicObjBaseInfo : public Message<PDLogicObjBaseInfo> {
public:
    CustomBitArray<16> UpdateFlag;
    uint32_t ObjID = INVALID_ID;
    int32_t MaxHP = 1;    // of one bar
    int32_t CurHP = 0;    // of the present bar
    int32_t StoreNum = 0; // full bars behind it
    int32_t StoreMaxNum = 0;
    float Dir = 0;
    POS DestPos;
    uint16_t Level = 0;
    uint16_t Speed = 0;
    int32_t TemplateID = INVALID_ID;
    int32_t ModelID = INVALID_ID;
    CustomBitArray<17> BehaviorFlag; // what the object is in: combat is 0, a transmission 8
    CustomBitArray<9> CombatStatus;
    uint8_t Branch = INVALID_ID;
    int32_t Fighting = 0;
    uint16_t FormID = INVALID_ID;

    /// One for everybody, to be cleaned, filled and handed on within a call.
    static PDLogicObjBaseInfo& GetIns();
    void CopyChanged(const PDLogicObjBaseInfo& src);

    bool IsValid() const { return ObjID != INVALID_ID; }
    bool GetBehaviorFlag(int32_t idx) const { return BehaviorFlag.Get(idx); }
    bool GetCombatStatus(int32_t idx) const { return CombatStatus.Get(idx); }
    int64_t GetRealHP() const { return CurHP + int64_t{MaxHP} * std::max(StoreNum, 0); }
    // Whether flags and statuses allow a behaviour (0 to 9) or a combat action (0 to 6).
    bool CanBehavior(uint8_t behavior) const;
    bool CanAction(uint8_t combat_action) const;
    bool CanUseSkill() const { return CanAction(0) && CanBehavior(4); }
    bool CanMove() const { return CanAction(4) && CanBehavior(2); }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("UpdateFlag", UpdateFlag);
        v("ObjID", ObjID, OnBit(UpdateFlag, 0));
        v("MaxHP", MaxHP, OnBit(UpdateFlag, 1));
        v("CurHP", CurHP, OnBit(UpdateFlag, 2));
        v("StoreNum", StoreNum, OnBit(UpdateFlag, 3));
        v("StoreMaxNum", StoreMaxNum, OnBit(UpdateFlag, 4));
        v("Dir", Dir, OnBit(UpdateFlag, 5));
        v("DestPos", DestPos, OnBit(UpdateFlag, 6));
        v("Level", Level, OnBit(UpdateFlag, 7));
        v("Speed", Speed, OnBit(UpdateFlag, 8));
        v("TemplateID", TemplateID, OnBit(UpdateFlag, 9));
        v("ModelID", ModelID, OnBit(UpdateFlag, 10));
        v("BehaviorFlag", BehaviorFlag, OnBit(UpdateFlag, 11));
        v("CombatStatus", CombatStatus, OnBit(UpdateFlag, 12));
        v("Branch", Branch, OnBit(UpdateFlag, 13));
        v("Fighting", Fighting, OnBit(UpdateFlag, 14));
        v("FormID", FormID, OnBit(UpdateFlag, 15));
    }
};

class ClientSkillSlotInfo : public Record<ClientSkillSlotInfo> {
public:
    uint32_t RealSkillID = INVALID_ID;
    uint16_t RuneLevel = 1;

    template<class V>
    void Fields(V& v) {
        v("RealSkillID", RealSkillID);
        v("RuneLevel", RuneLevel);
    }
};
class ClientSkillSlotList : public Record<ClientSkillSlotList> {
public:
    CArrayEx<ClientSkillSlotInfo, 11> SkillSlotList; // by skill position

    template<class V>
    void Fields(V& v) {
        v("SkillSlotList", SkillSlotList);
    }
};

class ClientHorseInfo : public Record<ClientHorseInfo> {
public:
    int32_t HorseID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("HorseID", HorseID);
    }
};
class ClientHorseInfoList : public Record<ClientHorseInfoList> {
public:
    CArrayEx<ClientHorseInfo, 5> HorseList;
    ClientHorseInfo HorseFoot;
    ClientHorseInfo HorseHalo;

    template<class V>
    void Fields(V& v) {
        v("HorseList", HorseList);
        v("HorseFoot", HorseFoot);
        v("HorseHalo", HorseHalo);
    }
};

class DSocialRelationPlayer : public Record<DSocialRelationPlayer> {
public:
    uint8_t Relation = INVALID_ID;
    int64_t RelationCharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Relation", Relation);
        v("RelationCharGUID", RelationCharGUID);
    }
};
class DSocialPlayer : public Record<DSocialPlayer> {
public:
    DSocialRelationPlayer Relation;

    template<class V>
    void Fields(V& v) {
        v("Relation", Relation);
    }
};

/// 524: how a player looks and whom it belongs to. Updates are merged as those of the base information.
class PDPlayerModelInfo : public Message<PDPlayerModelInfo> {
public:
    CustomBitArray<21> UpdateFlag;
    uint32_t ObjID = INVALID_ID;
    uint8_t Role = 0;
    uint8_t Sex = 1;
    int32_t TitleID = INVALID_ID;
    uint8_t AccountAuth = 0;
    uint8_t ModelVersion = 0;
    EquipModelList ModelList;
    ClientFashionInfoList FashionList;
    ClientHorseInfoList HorseList;
    ClientSkillSlotList SkillSlotList;
    uint64_t GuildID = INVALID_ID;
    int32_t GuildPosition = INVALID_ID;
    CustomArrayByte<65> GuildName;
    uint16_t Banner = INVALID_ID;
    int32_t PVPLevel = 0;
    uint64_t TeamID = INVALID_ID;
    uint64_t GroupID = INVALID_ID;
    CustomBitArray<2> TeamFlag; // by team type: the player leads it
    DSocialPlayer SocialData;
    CustomArrayByte<56> CharName;
    int32_t VipLevel = 0;

    /// A message as new.
    static const PDPlayerModelInfo& Default();
    void CopyChanged(const PDPlayerModelInfo& src);
    /// Flags the id, and what differs from a new message or from the given one.
    void CreateUpdateFlag() { CreateUpdateFlag(Default()); }
    void CreateUpdateFlag(const PDPlayerModelInfo& _default);
    bool IsValid() const { return ObjID != INVALID_ID; }
    uint64_t GetTeamGUID(uint8_t team_type) const {
        return team_type == 0 ? TeamID : team_type == 1 ? GroupID : ValueHelper::INVALID_ID<uint64_t>();
    }
    bool IsTeamLeader(uint8_t team_type) const { return TeamFlag.Get(team_type); }
    // Whether an update holds them.
    bool HasHorseList() const { return UpdateFlag[8]; }
    bool HasCharName() const { return UpdateFlag[19]; }

    template<class V>
    void Fields(V& v) {
        v("UpdateFlag", UpdateFlag, Kept());
        v("ObjID", ObjID, OnBit(UpdateFlag, 0));
        v("Role", Role, OnBit(UpdateFlag, 1));
        v("Sex", Sex, OnBit(UpdateFlag, 2));
        v("TitleID", TitleID, OnBit(UpdateFlag, 3));
        v("AccountAuth", AccountAuth, OnBit(UpdateFlag, 4));
        v("ModelVersion", ModelVersion, OnBit(UpdateFlag, 5));
        v("ModelList", ModelList, OnBit(UpdateFlag, 6));
        v("FashionList", FashionList, OnBit(UpdateFlag, 7));
        v("HorseList", HorseList, OnBit(UpdateFlag, 8));
        v("SkillSlotList", SkillSlotList, OnBit(UpdateFlag, 9));
        v("GuildID", GuildID, OnBit(UpdateFlag, 10));
        v("GuildPosition", GuildPosition, OnBit(UpdateFlag, 11));
        v("GuildName", GuildName, OnBit(UpdateFlag, 12));
        v("Banner", Banner, OnBit(UpdateFlag, 13));
        v("PVPLevel", PVPLevel, OnBit(UpdateFlag, 14));
        v("TeamID", TeamID, OnBit(UpdateFlag, 15));
        v("GroupID", GroupID, OnBit(UpdateFlag, 16));
        v("TeamFlag", TeamFlag, OnBit(UpdateFlag, 17));
        v("SocialData", SocialData, OnBit(UpdateFlag, 18));
        v("CharName", CharName, OnBit(UpdateFlag, 19));
        v("VipLevel", VipLevel, OnBit(UpdateFlag, 20));
    }
};

/// 525: a player comes into view.
class PDNewPlayer : public Message<PDNewPlayer> {
public:
    POS Pos; // its way to BaseInfo.DestPos starts here
    uint64_t CharGUID = INVALID_ID;
    CustomArrayByte<56> CharName;
    PDLogicObjBaseInfo BaseInfo;
    PDPlayerModelInfo ModelInfo;
    uint32_t VehicleObjID = INVALID_ID;
    uint16_t WorldID = INVALID_ID;
    uint16_t LocalWorldID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
        v("CharGUID", CharGUID);
        v("CharName", CharName);
        v("BaseInfo", BaseInfo);
        v("ModelInfo", ModelInfo);
        v("VehicleObjID", VehicleObjID);
        v("WorldID", WorldID);
        v("LocalWorldID", LocalWorldID);
    }
};

/// 526: an object goes out of view.
class PDDeleteObj : public Message<PDDeleteObj> {
public:
    uint32_t ObjID = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID, base::ResetTo(INVALID_ID));
    }
};

/// 527
class PDError : public Message<PDError> {
public:
    int32_t Error = 1;
    uint64_t Arg1 = 0;
    uint64_t Arg2 = 0;

    template<class V>
    void Fields(V& v) {
        v("Error", Error);
        v("Arg1", Arg1);
        v("Arg2", Arg2);
    }
};

/// 557: the main player's real-time values.
class PDPlayerShortDetail : public Message<PDPlayerShortDetail> {
public:
    uint32_t ObjID = INVALID_ID;
    PlayerShortDetailInfo ShortDetail;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("ShortDetail", ShortDetail);
    }
};

/// 558: the main player's properties, or those that changed.
class PDPlayerDetail : public Message<PDPlayerDetail> {
public:
    uint32_t ObjID = INVALID_ID;
    PlayerDetail Detail;

    bool IsValid() const { return ObjID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Detail", Detail);
    }
};

/// An effect on an object, known by its instance id.
class ClientEffectParam : public Record<ClientEffectParam> {
public:
    uint16_t EffectID = INVALID_ID;
    uint64_t EffectInsID = INVALID_ID;
    uint16_t StackNum = 0;
    int32_t DoTimes = 0; // the largest int: until it is ended
    uint32_t TotalTick = 0;
    uint32_t EndTime = 0; // server time; invalid: without end

    bool Equals(const ClientEffectParam& other) const { return EffectInsID == other.EffectInsID; }

    template<class V>
    void Fields(V& v) {
        v("EffectID", EffectID);
        v("EffectInsID", EffectInsID);
        v("StackNum", StackNum);
        v("DoTimes", DoTimes);
        v("TotalTick", TotalTick);
        v("EndTime", EndTime);
    }
};

/// The ids of the effects on an object.
class EFFECT_ID_LIST {
public:
    CustomArrayValue<uint16_t, 64> EffectIDList;

    int32_t Add(uint16_t id) { return EffectIDList.Add(id); }
    void Remove(uint16_t id) { EffectIDList.Remove(id, INVALID_ID); }
    int32_t Find(uint16_t id) const { return EffectIDList.Find(id); }
    uint16_t Get(int32_t index) const { return EffectIDList[index]; }
    int32_t GetSize() const { return EffectIDList.GetSize(); }
    void CopyFrom(const EFFECT_ID_LIST& other) { EffectIDList.CopyFrom(other.EffectIDList); }
    void CleanUp() { EffectIDList.CleanUp(); }
};

/// The kinds of monsters that are treated differently.
enum MonsterKind : uint8_t {
    MONSTER_NPC = 2,
    MONSTER_SUMMONED = 3,
    MONSTER_VEHICLE = 5,
    MONSTER_BABY = 6,
    MONSTER_ATTEND = 7
};
constexpr bool FollowsMaster(uint8_t kind) {
    return kind == MONSTER_SUMMONED || kind == MONSTER_BABY || kind == MONSTER_ATTEND;
}

/// 579: a monster, NPC or robot player comes into view.
class PDNewMonster : public Message<PDNewMonster> {
public:
    CustomArrayByte<56> Name; // empty: as its template is called
    POS Pos;
    uint8_t MonsterType = 0; // a MonsterKind
    uint32_t MasterID = INVALID_ID;
    uint32_t TopMasterID = INVALID_ID;
    uint16_t RobotIndex = INVALID_ID; // of a robot player
    uint64_t OwnerGUID = INVALID_ID;
    uint32_t VehicleOwnerID = INVALID_ID;
    CustomBitArray<71> NpcServiceFlag;
    PDLogicObjBaseInfo BaseInfo;

    template<class V>
    void Fields(V& v) {
        v("Name", Name);
        v("Pos", Pos);
        v("MonsterType", MonsterType);
        v("MasterID", MasterID);
        v("TopMasterID", TopMasterID);
        v("RobotIndex", RobotIndex);
        v("OwnerGUID", OwnerGUID);
        v("VehicleOwnerID", VehicleOwnerID);
        v("NpcServiceFlag", NpcServiceFlag);
        v("BaseInfo", BaseInfo);
    }
};

/// An action that a monster is playing, and how far it has run.
class ClientInterludeAction : public Record<ClientInterludeAction> {
public:
    uint16_t ActionID = INVALID_ID;
    uint32_t ElaspedTick = INVALID_ID; // invalid: over

    bool IsTimeout() const { return ElaspedTick == INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("ActionID", ActionID);
        v("ElaspedTick", ElaspedTick);
    }
};

/// 580: a monster looks different.
class PDMonsterModelInfo : public Message<PDMonsterModelInfo> {
public:
    int32_t ModelID = INVALID_ID;
    uint32_t ObjID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    CustomBitArray<71> NpcServiceFlag;
    ClientInterludeAction ActionInfo;
    uint64_t OwnerGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ModelID", ModelID);
        v("ObjID", ObjID);
        v("CreateTime", CreateTime);
        v("NpcServiceFlag", NpcServiceFlag);
        v("ActionInfo", ActionInfo);
        v("OwnerGUID", OwnerGUID);
    }
};

/// 673: a special object comes into view.
class PDNewSpecialObj : public Message<PDNewSpecialObj> {
public:
    uint32_t ObjID = INVALID_ID;
    POS Pos;
    POS DestPos;
    float Dir = 0;
    int32_t MoveSpeed = 0;
    int32_t ModelID = INVALID_ID;
    int32_t TemplatelID = INVALID_ID;
    uint8_t Status = 0;
    CustomArrayByte<56> Name;
    uint64_t InteractiveObj = INVALID_ID;
    uint32_t MasterID = INVALID_ID;
    uint32_t TopMasterID = INVALID_ID;
    uint32_t LifeTime = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Pos", Pos);
        v("DestPos", DestPos);
        v("Dir", Dir);
        v("MoveSpeed", MoveSpeed);
        v("ModelID", ModelID);
        v("TemplatelID", TemplatelID);
        v("Status", Status);
        v("Name", Name);
        v("InteractiveObj", InteractiveObj);
        v("MasterID", MasterID);
        v("TopMasterID", TopMasterID);
        v("LifeTime", LifeTime);
    }
};

/// 817: an item that lies on the ground comes into view.
class PDNewDisplayBox : public Message<PDNewDisplayBox> {
public:
    uint32_t ObjID = INVALID_ID;
    POS Pos;
    uint32_t ItemID = INVALID_ID;
    int32_t ItemNum = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Pos", Pos);
        v("ItemID", ItemID);
        v("ItemNum", ItemNum);
    }
};

} // namespace ClientLogic
