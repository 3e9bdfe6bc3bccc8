#pragma once

#include "logic/protocol/player/ObjectMessages.h"
#include "logic/records/player/PlayerSetting.h"

namespace ClientLogic {

// The target, effects and damage, death and revival, and objects that others push or control.

/// 563: an effect of an object.
class PDObjEffect : public Message<PDObjEffect> {
public:
    enum Operation : uint8_t { End = 0, Begin = 1, Refresh = 2 };
    uint32_t ObjID = INVALID_ID;
    uint8_t OptType = INVALID_ID;
    ClientEffectParam EffParam;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("OptType", OptType);
        v("EffParam", EffParam);
    }
};

/// 564: all effects of an object, the first Count of the list. The list's own count isn't used, and a Count beyond the
/// list counts as its end.
class PDObjEffectList : public Message<PDObjEffectList> {
public:
    uint32_t ObjID = INVALID_ID;
    int32_t Count = 0;
    CustomArray<ClientEffectParam, 64> ObjEffectList;

    uint32_t GetPacketSize() const override;
    void Read(PacketStream& stream) override;
    void Write(PacketStream& stream) const override;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Count", Count);
        v("ObjEffectList", ObjEffectList, NotOnWire());
    }

private:
    int32_t UsedNum() const { return std::clamp(Count, 0, ObjEffectList.GetMaxNum()); }
};

/// 565: locks the main player's target; the invalid id drops it.
class PDLockObj : public Message<PDLockObj> {
public:
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
    }
};
/// 566
class PDLockObjResult : public PDLockObj {};

/// 575: one hit or heal.
class PDDamageInfo : public Message<PDDamageInfo> {
public:
    CustomBitArray<3> DmgFlag; // 0: a heal, 1: critical
    uint32_t SkillID = INVALID_ID;
    uint16_t EffectID = INVALID_ID;
    uint32_t TargetID = INVALID_ID;
    uint32_t CasterID = INVALID_ID;
    int32_t Dmg = 0;
    uint8_t DmgType = 0;
    uint8_t DmgClass = 0;

    template<class V>
    void Fields(V& v) {
        v("DmgFlag", DmgFlag);
        v("SkillID", SkillID);
        v("EffectID", EffectID);
        v("TargetID", TargetID);
        v("CasterID", CasterID);
        v("Dmg", Dmg);
        v("DmgType", DmgType);
        v("DmgClass", DmgClass);
    }
};

/// 576: the main player has died.
class PDPlayerDie : public Message<PDPlayerDie> {
public:
    DPlayerDieInfo DieInfo;

    template<class V>
    void Fields(V& v) {
        v("DieInfo", DieInfo);
    }
};

/// 577
class PDPlayerRelive : public Message<PDPlayerRelive> {
public:
    uint8_t Type = INVALID_ID; // 0 pays, 1 returns, 3 on the spot, 4 leaves

    template<class V>
    void Fields(V& v) {
        v("Type", Type);
    }
};

/// 601: a hit throws an object back.
class PDHurtBack : public Message<PDHurtBack> {
public:
    uint32_t SrcID = INVALID_ID;
    uint32_t TargetID = INVALID_ID;
    uint32_t SkillID = INVALID_ID;
    POS Pos; // where the target ends up
    float Dir = 0;
    uint16_t GotoType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SrcID", SrcID);
        v("TargetID", TargetID);
        v("SkillID", SkillID);
        v("Pos", Pos);
        v("Dir", Dir);
        v("GotoType", GotoType);
    }
};

/// 602: one object controls another.
class PDBeControl : public Message<PDBeControl> {
public:
    enum Step : uint8_t { Begins = 0, Ends = 1 };
    uint32_t SrcID = INVALID_ID;
    uint32_t TargetID = INVALID_ID;
    uint16_t EffectID = INVALID_ID;
    uint8_t Status = INVALID_ID;
    uint8_t ControlIndex = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SrcID", SrcID);
        v("TargetID", TargetID);
        v("EffectID", EffectID);
        v("Status", Status);
        v("ControlIndex", ControlIndex);
    }
};

/// 603
class PDBeContorlMoveEnd : public Message<PDBeContorlMoveEnd> {
public:
    uint32_t SrcID = INVALID_ID;
    uint32_t TargetID = INVALID_ID;
    POS Pos;

    template<class V>
    void Fields(V& v) {
        v("SrcID", SrcID);
        v("TargetID", TargetID);
        v("Pos", Pos);
    }
};

} // namespace ClientLogic
