#pragma once

#include "logic/records/player/GameProperties.h"
#include "logic/wire/Record.h"

namespace ClientLogic {

/// Currencies 0 to 28 are amounts of their own, 30 to 32 are sums of such.
class CurrencyHelper {
public:
    // The currencies that the client knows by name.
    static constexpr int32_t Coins = 0, Diamonds = 2, BoundDiamonds = 6, BoundCoins = 7;

    static constexpr bool IS_CHAR_CURRENCY(int32_t cur_type) { return ValueHelper::Between(cur_type, 0, 29); }
    static constexpr bool IS_VIRTUAL_CURRENCY(int32_t cur_type) { return ValueHelper::Between(cur_type, 30, 33); }
};

class DPlayerCurrencyBox : public Record<DPlayerCurrencyBox> {
public:
    CArray<int32_t, 29> Amount;

    void CleanUp(int32_t define_val = 0) { Amount.CleanUp(define_val); }
    bool Compare(const DPlayerCurrencyBox& src) const { return Amount.Compare(src.Amount); }
    /// 0 for what is no currency. Sums stop at the largest number.
    int32_t GetAmount(int32_t cur_type) const;
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Amount", Amount);
    }
};

/// All properties of the main player. It travels as a delta: only the values whose bit is set follow the bits, each as
/// wide as its property.
class PlayerDetail : public Record<PlayerDetail> {
public:
    CArray<int32_t, PropertyType::LOGIC_OBJ_DETAIL_END> BaseProp; // by PropertyType
    CustomBitArray<PropertyType::LOGIC_OBJ_DETAIL_END> UpdateBaseFlag;
    CArray<int32_t, PlayerPropertyType::PLAYER_DETAIL_PROP_END> ExtProp; // by PlayerPropertyType
    CustomBitArray<PlayerPropertyType::PLAYER_DETAIL_PROP_END> UpdateExtFlag;
    DPlayerCurrencyBox CurrencyBox;
    CustomBitArray<2> UpdateCustomFlag; // the currencies, the guild
    uint64_t GuildID = INVALID_ID;

    /// Takes over a delta: its bits, and the values that they flag.
    void CopyChanged(const PlayerDetail& src);
    uint32_t GetPacketSize() const;
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;

    template<class V>
    void Fields(V& v) {
        v("BaseProp", BaseProp);
        v("UpdateBaseFlag", UpdateBaseFlag);
        v("ExtProp", ExtProp);
        v("UpdateExtFlag", UpdateExtFlag);
        v("CurrencyBox", CurrencyBox);
        v("UpdateCustomFlag", UpdateCustomFlag);
        v("GuildID", GuildID);
    }
};

/// The properties that change all the time, as a delta of their own.
class PlayerShortDetailInfo : public Record<PlayerShortDetailInfo> {
public:
    static constexpr int32_t MAX_PLAYER_SHORT_DETAIL = 3;
    CArray<int32_t, MAX_PLAYER_SHORT_DETAIL> ShortProp; // from REAL_TIME_PROP_BEGIN on
    CustomBitArray<MAX_PLAYER_SHORT_DETAIL> UpdateFlag;

    void ToPlayerDetail(PlayerDetail& src) const;
    uint32_t GetPacketSize() const;
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;

    template<class V>
    void Fields(V& v) {
        v("ShortProp", ShortProp);
        v("UpdateFlag", UpdateFlag);
    }
};

} // namespace ClientLogic
