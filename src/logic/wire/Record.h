#pragma once

#include "base/Fields.h"
#include "logic/wire/CArray.h"
#include "logic/wire/CustomArray.h"
#include "logic/wire/CustomArrayByte.h"
#include "logic/wire/CustomArrayValue.h"
#include "logic/wire/CustomBitArray.h"
#include "logic/wire/FixedString.h"
#include "logic/wire/IPacket.h"

namespace ClientLogic {

// HOW TO WRITE A RECORD OR A MESSAGE
//
// A class gives each field its value when new, and lists its fields once, in the order in which they travel:
//
//     // Shops.h
//     class ShopItemInfo : public Record<ShopItemInfo> {
//     public:
//         uint16_t ShopID = INVALID_ID;
//         int32_t BuyNum = 0;
//         CustomBitArray<12> Flags;
//
//         // What lists find it by: `Items.Find({.ShopID = id})`.
//         bool Equals(const ShopItemInfo& other) const { return ShopID == other.ShopID; }
//
//         template<class V>
//         void Fields(V& v) {
//             v("ShopID", ShopID);
//             v("BuyNum", BuyNum);
//             v("Flags", Flags);
//         }
//     };
//     class PDGetShopResult : public Message<PDGetShopResult> {
//     public:
//         uint8_t ShopType = INVALID_ID;
//         CustomArray<ShopItemInfo, 48, uint16_t> Items; // at most 48, with a count of two bytes
//         CustomArrayByte<56> Owner;
//
//         template<class V>
//         void Fields(V& v) {
//             v("ShopType", ShopType);
//             v("Items", Items);
//             v("Owner", Owner);
//         }
//     };
//
//     // Shops.cpp
//     #include "logic/wire/RecordOperations.h"
//
//     namespace ClientLogic {
//     template class Record<ShopItemInfo>;
//     template class Record<PDGetShopResult, IPacket>;
//     }
//
// From the list come CleanUp, CopyFrom, GetPacketSize (GetSize), Read and Write. They are compiled only where that last
// line stands: one line for each class, in one source file. So including a record costs its users next to nothing. A
// link error that names Record<X>::Read means that the line is missing.
//
// CleanUp gives a field the value that it has in a new object, and lets embedded records clean themselves.
//
// Marks behind a field, `v("Token", Token, Kept());`, say where it differs from the rule:
//
//     base::ResetTo(-1)          CleanUp gives another value than a new object has
//     Kept()                     CleanUp leaves it alone
//     NotCopied()                CopyFrom leaves it alone
//     NotOnWire()                neither read, written nor counted
//     OnBit(UpdateFlag, k)       on the wire only if bit k is set; the mask is an earlier field
//     OnlyIf(DataType == 3)      on the wire only if this holds, for the fields before it as they were just read
//     Uncounted()                a CustomArray that travels whole, without a count, as CArrayEx does
//     CountsAs(4)                what it adds to the size, where that isn't what it takes
//
// A class that adds fields to another one names it, and lists it first:
//
//     class PDShopNotice : public Message<PDShopNotice, PDGetShopResult> {  …  PDGetShopResult::Fields(v); v(…); …
//     template class Record<PDShopNotice, PDGetShopResult>;
//
// One that adds none is a plain `class PDChatToClient : public PDChat {};`.
//
// An operation that a class defines itself replaces the one from the list, which it may call: `Record::CleanUp();`.
// Constructors have no need to call CleanUp.

/// Generates the operations of T from its list of fields.
template<class T>
struct RecordRoot {};
template<class T, class Base = RecordRoot<T>>
class Record : public Base {
public:
    void CleanUp();
    void CopyFrom(const T& source);
    uint32_t GetPacketSize() const;
    void Read(PacketStream& stream);
    void Write(PacketStream& stream) const;
};
/// Base of a message, whose operations are those of IPacket.
template<class T, class Base = IPacket>
using Message = Record<T, Base>;

struct Kept {};
struct NotCopied {};
struct NotOnWire {};
struct Uncounted {};
struct CountsAs {
    explicit constexpr CountsAs(uint32_t bytes) : size(bytes) {}
    uint32_t size;
};
struct OnlyIf {
    explicit constexpr OnlyIf(bool condition) : holds(condition) {}
    bool holds;
};
struct OnBit {
    OnBit(const CustomBitArray<>& flags, int32_t index) : mask(flags), bit(index) {}
    const CustomBitArray<>& mask;
    int32_t bit;
};

} // namespace ClientLogic
