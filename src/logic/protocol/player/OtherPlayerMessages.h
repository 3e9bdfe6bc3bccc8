/*
 * Pairs a request that names an object by type and 64-bit id with a result that has the same two
 * keys and adds the character's profile, guild, equipment, fashion, horses and skill slots. Both
 * are plain data, and a visitor given to Fields meets the members one by one, with their names.
 */
#pragma once

#include "logic/protocol/player/ObjectMessages.h"

namespace ClientLogic {

/// 728: asks for all about another player.
class PDOtherPlayerInfo : public Message<PDOtherPlayerInfo> {
public:
    uint8_t ObjType = 0;
    uint64_t Value = INVALID_ID; // the character's GUID

    template<class V>
    void Fields(V& v) {
        v("ObjType", ObjType);
        v("Value", Value);
    }
};
/// 729
class PDOtherPlayerInfoResult : public Message<PDOtherPlayerInfoResult> {
public:
    // INVALID_ID is converted to the type of each field, so a uint8_t keeps its low eight bits and
    // a uint16_t its low sixteen. Compare a field with the constant cast to that field's type.
    uint8_t ObjType = INVALID_ID;
    uint64_t Value = INVALID_ID;
    CustomArrayByte<56> CharName;
    uint8_t RoleID = INVALID_ID;
    uint8_t Branch = INVALID_ID;
    uint8_t Sex = 0;
    uint16_t PVPLevel = 0;
    uint16_t Level = 0;
    uint16_t CampID = INVALID_ID;
    uint16_t HonorLevel = 0;
    uint16_t GuildLevel = 0;
    CustomArrayByte<65> GuildName;
    int64_t GuildID = INVALID_ID;
    int32_t Fighting = 0;
    uint8_t EquipType = 0;
    PlayerEquipBoxAll EquipBox;
    EquipModelList EquipListEx;
    ClientFashionInfoList FashionList;
    ClientHorseInfoList HorseList;
    ClientSkillSlotList SkillSlotList;

    template<class V>
    void Fields(V& v) {
        // The order of these calls, not that of the declarations, is the order a visitor sees. A
        // new member stays unknown to visitors until it has a call here.
        v("ObjType", ObjType);
        v("Value", Value);
        v("CharName", CharName);
        v("RoleID", RoleID);
        v("Branch", Branch);
        v("Sex", Sex);
        v("PVPLevel", PVPLevel);
        v("Level", Level);
        v("CampID", CampID);
        v("HonorLevel", HonorLevel);
        v("GuildLevel", GuildLevel);
        v("GuildName", GuildName);
        v("GuildID", GuildID);
        v("Fighting", Fighting);
        v("EquipType", EquipType);
        v("EquipBox", EquipBox);
        v("EquipListEx", EquipListEx);
        v("FashionList", FashionList);
        v("HorseList", HorseList);
        v("SkillSlotList", SkillSlotList);
    }
};

} // namespace ClientLogic
