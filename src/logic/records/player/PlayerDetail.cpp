/*
 * Moves the main player's properties, currencies and guild as deltas. A set of flags goes first
 * and says which values follow; the property tables give each value's width. The Flagged helpers
 * do this for any run of properties, and both PlayerDetail and PlayerShortDetailInfo build on
 * them. Their own GetPacketSize, Read and Write replace the field-by-field ones of Record. Size,
 * reading and writing must agree in order and width.
 */
#include "logic/records/player/PlayerDetail.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<DPlayerCurrencyBox>;
template class Record<PlayerDetail>;
template class Record<PlayerShortDetailInfo>;

namespace {

// The flagged values of a delta: value i belongs to the i-th of the given properties.

template<class F>
void ForEachFlagged(const CustomBitArray<>& flags, std::span<const PropertyInfo> properties, F&& visit) {
    // The flags must not be longer than the properties, since i indexes both.
    for (int32_t i = 0; i < flags.GetMaxNum(); ++i)
        if (flags[i]) visit(i, properties[i].TypeSize);
}

uint32_t FlaggedSize(const CustomBitArray<>& flags, std::span<const PropertyInfo> properties) {
    uint32_t size = flags.GetPacketSize();
    // With only HP and LEVEL_US flagged, this adds 4 + 2 bytes to the size of the flags.
    ForEachFlagged(flags, properties, [&](int32_t, int32_t width) { size += width; });
    return size;
}

void ReadFlagged(PacketStream& stream, CustomBitArray<>& flags, std::span<const PropertyInfo> properties,
                 CArray<int32_t>& values) {
    flags.Read(stream);
    ForEachFlagged(flags, properties, [&](int32_t i, int32_t width) {
        // Starts at 0 because a narrow value fills only the first bytes, which are the low ones on
        // a little-endian machine.
        int32_t value = 0;
        // A failed read leaves the old value in place, though its flag is already set.
        if (!stream.ReadBytes(&value, width)) return;
        // Two bytes of FF become -1, while a single FF stays 255.
        values[i] = width == 2 ? static_cast<int16_t>(value) : value; // a byte has no sign
    });
}

void WriteFlagged(PacketStream& stream, const CustomBitArray<>& flags, std::span<const PropertyInfo> properties,
                  const CArray<int32_t>& values) {
    flags.Write(stream);
    ForEachFlagged(flags, properties, [&](int32_t i, int32_t width) {
        const int32_t value = values[i];
        // Only the low bytes go out: 300 fits a width of 2, but a width of 1 would send 44.
        stream.WriteBytes(&value, width);
    });
}

void CopyFlagged(CustomBitArray<>& flags, CArray<int32_t>& values, const CustomBitArray<>& newFlags,
                 const CArray<int32_t>& newValues) {
    // The flags are replaced, not merged, and must be copied before the loop tests them. Unflagged
    // values stay as they were.
    flags.CopyFrom(newFlags);
    for (int32_t i = 0; i < flags.GetMaxNum(); ++i)
        if (flags[i]) values[i] = newValues[i];
}

std::span<const PropertyInfo> BaseProperties() { return GameProperyInfo::PropIntList(); }
std::span<const PropertyInfo> PlayerProperties() { return GameProperyInfo::PlayerPropIntList(); }
std::span<const PropertyInfo> RealTimeProperties() {
    // Shifts the numbering: index 0 is REAL_TIME_PROP_BEGIN with 1 byte, 1 is HP and 2 is VIGOR, 4
    // bytes each.
    return BaseProperties().subspan(PropertyType::REAL_TIME_PROP_BEGIN);
}

} // namespace

int32_t DPlayerCurrencyBox::GetAmount(int32_t cur_type) const {
    if (CurrencyHelper::IS_CHAR_CURRENCY(cur_type)) return Amount[cur_type];
    using Currency = CurrencyHelper;
    // Added in 64 bits, so two amounts of 2000000000 give 4000000000, which is then cut to
    // 2147483647 instead of overflowing.
    int64_t sum = 0;
    if (cur_type == 30) sum = int64_t{Amount[Currency::Diamonds]} + Amount[Currency::BoundDiamonds] + Amount[20];
    if (cur_type == 31) sum = int64_t{Amount[Currency::BoundCoins]} + Amount[Currency::Coins];
    if (cur_type == 32) sum = int64_t{Amount[Currency::Diamonds]} + Amount[20];
    return static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX));
}

std::string DPlayerCurrencyBox::ToString() const {
    std::string text;
    for (int32_t i = 0; i < Amount.GetSize(); ++i)
        text += "货币" + std::to_string(i) + '=' + std::to_string(Amount[i]) + "\r\n";
    return text;
}

void PlayerDetail::CopyChanged(const PlayerDetail& src) {
    CopyFlagged(UpdateBaseFlag, BaseProp, src.UpdateBaseFlag, src.BaseProp);
    CopyFlagged(UpdateExtFlag, ExtProp, src.UpdateExtFlag, src.ExtProp);
    UpdateCustomFlag.CopyFrom(src.UpdateCustomFlag);
    if (UpdateCustomFlag[0]) CurrencyBox.CopyFrom(src.CurrencyBox);
    if (UpdateCustomFlag[1]) GuildID = src.GuildID;
}

uint32_t PlayerDetail::GetPacketSize() const {
    // Counts the parts in the order of Write; the three sets of flags are always sent, even when
    // nothing is flagged.
    return FlaggedSize(UpdateBaseFlag, BaseProperties()) + FlaggedSize(UpdateExtFlag, PlayerProperties()) +
           UpdateCustomFlag.GetPacketSize() + (UpdateCustomFlag[0] ? CurrencyBox.GetPacketSize() : 0) +
           (UpdateCustomFlag[1] ? sizeof(GuildID) : 0);
}

void PlayerDetail::Read(PacketStream& stream) {
    ReadFlagged(stream, UpdateBaseFlag, BaseProperties(), BaseProp);
    ReadFlagged(stream, UpdateExtFlag, PlayerProperties(), ExtProp);
    // These bits must be read before the two tests below, which decide whether more bytes follow.
    UpdateCustomFlag.Read(stream);
    if (UpdateCustomFlag[0]) CurrencyBox.Read(stream);
    if (UpdateCustomFlag[1]) stream.Read(GuildID);
}

void PlayerDetail::Write(PacketStream& stream) const {
    WriteFlagged(stream, UpdateBaseFlag, BaseProperties(), BaseProp);
    WriteFlagged(stream, UpdateExtFlag, PlayerProperties(), ExtProp);
    UpdateCustomFlag.Write(stream);
    if (UpdateCustomFlag[0]) CurrencyBox.Write(stream);
    if (UpdateCustomFlag[1]) stream.Write<uint64_t>(GuildID);
}

void PlayerShortDetailInfo::ToPlayerDetail(PlayerDetail& src) const {
    // Index 1, HP, lands in BaseProp[69]. The target's own update flags are not touched.
    for (int32_t i = 0; i < MAX_PLAYER_SHORT_DETAIL; ++i)
        if (UpdateFlag[i]) src.BaseProp[PropertyType::REAL_TIME_PROP_BEGIN + i] = ShortProp[i];
}

uint32_t PlayerShortDetailInfo::GetPacketSize() const { return FlaggedSize(UpdateFlag, RealTimeProperties()); }
void PlayerShortDetailInfo::Read(PacketStream& stream) {
    ReadFlagged(stream, UpdateFlag, RealTimeProperties(), ShortProp);
}
void PlayerShortDetailInfo::Write(PacketStream& stream) const {
    WriteFlagged(stream, UpdateFlag, RealTimeProperties(), ShortProp);
}

} // namespace ClientLogic
