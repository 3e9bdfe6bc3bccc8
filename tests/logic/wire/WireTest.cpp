/*
 * Checks the wire form of records and containers byte by byte, together with the rules for holes,
 * counts and input that is cut off or too long. A record names its fields once, in Fields, and
 * writing, reading, sizing, copying and cleaning follow that list. Written gives the bytes as hex
 * digits; ReadFrom takes such digits and returns how many bytes were used, or -1 if they ran out.
 * Numbers travel low byte first. In lists of ids a free slot is marked by its invalid value, -1
 * for signed numbers, and not by the count.
 */
#include "base/Log.h"
#include "logic/records/player/PlayerSetting.h"
#include "logic/support/ListEx.h"
#include "logic/support/SafeID.h"
#include "logic/wire/DynamicArea.h"
#include "logic/wire/RecordOperations.h"
#include "support/logic/ManualClock.h"
#include "support/logic/WireBytes.h"

#include <gtest/gtest.h>
#include <set>

using namespace ClientLogic;

namespace wiretest {

// Key alone decides equality, so Find and Remove match a record whatever its Value; a Key of
// INVALID_ID marks a free slot.
class Pair : public Record<Pair> {
public:
    int32_t Key = INVALID_ID;
    int32_t Value = 0;

    Pair() = default;
    Pair(int32_t key, int32_t value) : Key(key), Value(value) {}
    bool Equals(const Pair& other) const { return Key == other.Key; }

    template<class V>
    void Fields(V& v) {
        v("Key", Key);
        v("Value", Value);
    }
};

/// Has no Equals: only an element itself is found.
class Point : public Record<Point> {
public:
    float X = 0;

    template<class V>
    void Fields(V& v) {
        v("X", X);
    }
};

DKeyValue KeyValue(int32_t key, int32_t value = 0) {
    DKeyValue record;
    record.Key = key;
    record.Value = value;
    return record;
}

class Sample : public Message<Sample> {
public:
    CustomBitArray<12> Bits;
    FixedString<uint16_t, 513> Text;
    CustomArray<DKeyValue, 5> Pairs;
    CustomArrayValue<int64_t, 3> Values;
    CustomArrayByte<4> Name;

    template<class V>
    void Fields(V& v) {
        v("Bits", Bits);
        v("Text", Text);
        v("Pairs", Pairs);
        v("Values", Values);
        v("Name", Name);
    }
};

/// One field for each mark.
class Marked : public Message<Marked> {
public:
    CustomBitArray<2> UpdateFlag;
    uint8_t A = 0;
    uint16_t B = INVALID_ID;
    uint8_t Kind = 0;
    Pair Detail;
    bool Lock = false;
    int32_t Local = 7;
    uint8_t Token = 0;
    CustomArray<Pair, 2> Both;
    CArray<int16_t, 2> Ids{-1};

    template<class V>
    void Fields(V& v) {
        // Comes first because A and B are tested against its bits while the fields are visited:
        // when reading, the bits must have arrived before them. Kind stands before Detail for the
        // same reason.
        v("UpdateFlag", UpdateFlag);
        v("A", A, OnBit(UpdateFlag, 0));
        v("B", B, OnBit(UpdateFlag, 1));
        v("Kind", Kind, base::ResetTo(9));
        v("Detail", Detail, OnlyIf(Kind == 3));
        v("Lock", Lock, CountsAs(4));
        v("Local", Local, NotOnWire(), NotCopied());
        v("Token", Token, Kept());
        v("Both", Both, Uncounted());
        v("Ids", Ids);
    }
};

class Extended : public Message<Extended, Sample> {
public:
    uint8_t More = 1;

    template<class V>
    void Fields(V& v) {
        // The fields of the base go first, so an Extended begins with the bytes of a Sample and
        // adds one.
        Sample::Fields(v);
        v("More", More);
    }
};

} // namespace wiretest

using namespace wiretest;
// Explicit instantiation compiles the members of these records even where no test calls them, so a
// mistake in an unused one stops the build. It has to stand in a namespace that encloses
// ClientLogic, here the global one.
template class ClientLogic::Record<Pair>;
template class ClientLogic::Record<Point>;
template class ClientLogic::Record<Sample, IPacket>;
template class ClientLogic::Record<Marked, IPacket>;
template class ClientLogic::Record<Extended, Sample>;

TEST(Wire, RecordTravelsAsItsFields) {
    Sample sent;
    sent.Bits.Set(0, true);
    sent.Bits.Set(9, true);
    sent.Text.SetString("abc");
    sent.Pairs.Add(KeyValue(7, 1));
    sent.Pairs.Add(KeyValue(9, 2));
    sent.Values.Set(1, 7);
    sent.Name.SetString("abc");
    const std::string bytes = "0102"
                              "0300616263"
                              "0207000000010000000900000002000000"
                              "02ffffffffffffffff0700000000000000"
                              "61626300";
    EXPECT_EQ(Written(sent), bytes);
    // The sum is 2 + (2 + 3) + (1 + 2 * 8) + (1 + 2 * 8) + 4.
    EXPECT_EQ(sent.GetSize(), 45u);

    Sample received;
    EXPECT_EQ(ReadFrom(received, bytes), 45);
    EXPECT_EQ(Written(received), bytes);
    received.Pairs.Remove(KeyValue(7));
    EXPECT_EQ(received.Pairs.GetSize(), 2);
    EXPECT_EQ(received.Pairs.Find(KeyValue(9)), 1);
    EXPECT_EQ(received.Pairs.Add(KeyValue(11)), 0);

    received.CleanUp();
    EXPECT_EQ(Written(received), "0000"
                                 "0000"
                                 "00"
                                 "00"
                                 "00000000");

    // Held as an IPacket, so cleaning, writing and sizing must still reach the fields of Extended;
    // More comes back as its initial 1, not as 0.
    const std::unique_ptr<IPacket> built = CreateBuilder<Extended>();
    built->CleanUp();
    EXPECT_EQ(Written(*built), "0000"
                               "0000"
                               "00"
                               "00"
                               "00000000"
                               "01");
    EXPECT_EQ(built->GetSize(), 11u);
}

TEST(Wire, MarksChangeSingleOperations) {
    Marked m;
    EXPECT_EQ(Written(m), "00"
                          "00"
                          "00"
                          "00"
                          "ffffffff00000000ffffffff00000000"
                          "ffffffff");
    EXPECT_EQ(m.GetSize(), 27u); // Lock takes one byte and counts four

    // Flag 02 sets bit 1 alone, so B follows and A doesn't; Kind 3 lets Detail follow.
    EXPECT_EQ(ReadFrom(m, "02 0500 03 0100000002000000 01 44 0300000000000000 0400000000000000 0100 0200"), 34);
    EXPECT_EQ(m.B, 5);
    EXPECT_EQ(m.Detail.Value, 2);
    EXPECT_TRUE(m.Lock);
    EXPECT_EQ(m.Both[1].Key, 4);

    m.Local = 8;
    Marked other;
    other.A = 3;
    // Goes by the bits, as writing does, while CopyFrom below takes A whatever its bit says;
    // neither touches Local.
    CopyPresentFields(other, m);
    EXPECT_EQ(other.A, 3); // its bit is clear
    EXPECT_EQ(other.B, 5);
    other.CopyFrom(m);
    EXPECT_EQ(other.A, 0);
    EXPECT_EQ(other.Local, 7);

    // Kind gets the 9 of ResetTo, Token keeps its 44, and Local returns to 7: a field that is
    // neither sent nor copied is still cleaned.
    m.CleanUp();
    EXPECT_EQ(Written(m), "00"
                          "09"
                          "00"
                          "44"
                          "ffffffff00000000ffffffff00000000"
                          "ffffffff");
    EXPECT_EQ(m.Local, 7);
    EXPECT_EQ(m.B, 65535);
}

TEST(Wire, StreamStaysInsideItsBuffer) {
    std::vector<uint8_t> buffer(100);
    PacketStream stream;
    stream.Init(buffer, 10);
    EXPECT_TRUE(stream.WriteLong(-2));
    EXPECT_FALSE(stream.WriteInt(1)); // left out, and a smaller field still fits
    EXPECT_TRUE(stream.WriteBool(true));
    EXPECT_TRUE(stream.WriteByte(2));
    EXPECT_FALSE(stream.WriteByte(3));
    EXPECT_TRUE(stream.WriteBytes(nullptr, 0));
    EXPECT_EQ(stream.GetWriteSize(), 10);

    // Reading starts at the front: its cursor is apart from the one for writing.
    EXPECT_EQ(stream.ReadLong(), -2);
    EXPECT_FALSE(stream.ReadBytes(buffer.data(), -1)) << "a negative length";
    stream.Init(buffer, 10);
    stream.ReadLong();
    EXPECT_TRUE(stream.ReadBool());
    EXPECT_FALSE(stream.ReadBool()) << "only 1 is true";
    // The 10 bytes are used up. A failed read gives a fixed value for its type, 0 for UShort and
    // 32767 for Short, and blocks the stream, writes included; a write refused for lack of room,
    // as above, doesn't.
    EXPECT_EQ(stream.ReadUShort(), 0);
    EXPECT_EQ(stream.ReadShort(), 32767);
    EXPECT_FALSE(stream.WriteByte(1)) << "failed until the next Init";

    stream.Init(buffer, 500); // more than there is
    EXPECT_FALSE(stream.ReadBytes(std::vector<char>(101).data(), 101));

    std::vector<uint8_t> few = Bytes("01 02 03");
    stream.Init(few);
    EXPECT_EQ(stream.ReadInt(), 2147483647);
    // Three bytes are still there, but the failed ReadInt has blocked the stream, so this is the
    // failure value of a byte.
    EXPECT_EQ(stream.ReadByte(), 255);
}

TEST(Wire, StreamTexts) {
    std::vector<uint8_t> buffer(400);
    PacketStream stream;
    stream.Init(buffer);
    stream.WriteByteString(std::string(300, 'a')); // the low 8 bits of the length
    EXPECT_EQ(stream.GetWriteSize(), 45);
    stream.WriteString("中文");
    stream.WriteString("");
    // Stands where the next text's length is read, and announces more than the 400 bytes can hold.
    stream.WriteInt(1000000);
    std::string text;
    EXPECT_TRUE(stream.ReadByteString(text));
    EXPECT_EQ(text, std::string(44, 'a'));
    EXPECT_TRUE(stream.ReadString(text));
    EXPECT_FALSE(stream.ReadString(text)) << "an empty text changes nothing";
    EXPECT_EQ(text, "中文");
    EXPECT_FALSE(stream.IsFail());
    EXPECT_FALSE(stream.ReadString(text));
    EXPECT_TRUE(stream.IsFail()) << "longer than the buffer";
}

TEST(Wire, TextsAreCutByBytes) {
    // A field of four bytes has no count. The text is cut after the fourth byte, even within a
    // character: 中文 becomes e4b8ad and a lone e6, which reads as U+FFFD.
    const struct {
        std::string text;
        std::string bytes;
        std::string read;
    } fixed[] = {
        {"abc", "61626300", "abc"},
        {"abcdef", "61626364", "abcd"},
        {"中文", "e4b8ade6", "中\uFFFD"},
        {"", "00000000", ""},
        {std::string("\0abc", 4), "00616263", "abc"}, // full: zeros go at both ends
        {std::string("\0ab", 3), "00616200", std::string("\0ab", 3)},
    };
    for (const auto& c : fixed) {
        CustomArrayByte<4> field;
        field.SetString(c.text);
        EXPECT_EQ(Written(field), c.bytes);
        EXPECT_EQ(field.GetString(), c.read);
    }

    FixedString<uint8_t, 3> counted;
    counted.SetString("éé");
    EXPECT_EQ(Written(counted), "03c3a9c3");
    EXPECT_EQ(counted.GetPacketSize(), 4u);
    EXPECT_EQ(counted.GetString(), "éé") << "whole on this side";
    EXPECT_EQ(ReadFrom(counted, "03 c3a9c3"), 4);
    EXPECT_EQ(counted.GetString(), "é\uFFFD");
    EXPECT_EQ(ReadFrom(counted, "04 61626364"), 1) << "too long: the frame layer refuses what is left";
    EXPECT_EQ(counted.GetString(), "é\uFFFD");
    // The count of 2 is taken but one byte is missing, so the text becomes two zeros, without the
    // 61 that came.
    EXPECT_EQ(ReadFrom(counted, "02 61"), -1);
    EXPECT_EQ(counted.GetString(), std::string(2, '\0'));
    FixedString<int32_t, 512> wide;
    EXPECT_EQ(ReadFrom(wide, "ffffffff 61"), 4);
}

TEST(Wire, FixedArrayIsASetOfIds) {
    // New slots hold 0, and only the invalid value counts as free, so CleanUp(-1) is needed before
    // the first Add.
    CArray<int32_t, 3> ids;
    EXPECT_TRUE(ids.IsFull()) << "0 is no free slot";
    EXPECT_EQ(ids.Add(5), -1);
    ids.CleanUp(-1);
    EXPECT_TRUE(ids.IsEmpty());
    EXPECT_EQ(ids.Add(5), 0);
    EXPECT_EQ(ids.Add(5), 1);
    // Only the first match goes, so the second 5 stays at 1. Searching for -1 finds nothing,
    // although slots 0 and 2 hold it.
    ids.Remove(5, -1);
    EXPECT_EQ(ids.Find(5), 1);
    EXPECT_EQ(ids.Find(-1), -1);
    ids[3] = 8; // outside
    ids[-1] = 8;
    EXPECT_EQ(ids[3], 0);
    EXPECT_EQ(Written(ids), "ffffffff05000000ffffffff");

    CArray<int32_t> any(2, 4); // of any capacity, as scripts make it
    any.CopyFrom(ids);
    EXPECT_EQ(Written(any), "ffffffff05000000");
    CArray<int32_t>& base = ids;
    // Assigning through the base copies values, not the capacity: ids keeps its third slot, which
    // any lacks, and so Compare depends on which side asks.
    base = any;
    EXPECT_EQ(ids.GetSize(), 3);
    EXPECT_TRUE(any.Compare(ids)) << "over its own slots";
    EXPECT_FALSE(ids.Compare(any));
    const CArray<int32_t, 3> copy(ids);
    ids[1] = 6;
    EXPECT_EQ(copy[1], 5);
}

TEST(Wire, FixedArrayOfAreas) {
    // An area of zeros counts as free. An area is five floats and four ints, 36 bytes, so two make
    // 72.
    CArray<DynamicArea, 2> areas;
    EXPECT_TRUE(areas.IsEmpty());
    const DynamicArea area{1, 2, 0.5f, 4, 8, 6, 7, 8, 9};
    EXPECT_EQ(areas.Add(area), 0);
    const std::string bytes =
        "0000803f000000400000003f000080400000004106000000070000000800000009000000" + std::string(72, '0');
    EXPECT_EQ(Written(areas), bytes);
    CArray<DynamicArea, 2> received;
    EXPECT_EQ(ReadFrom(received, bytes), 72);
    EXPECT_EQ(received.Find(area), 0);
}

TEST(Wire, ValuesThatDontArriveAreThoseThatLastTravelled) {
    // A short read takes the slots from the last transfer, in either direction, and drops the
    // bytes that came. Writing 0 and 5 makes these the values that the next short read brings back
    // in place of the 9s.
    CArray<uint16_t, 2> array(7);
    EXPECT_EQ(ReadFrom(array, "0100"), -1);
    EXPECT_EQ(array[0], 0) << "nothing has travelled yet";
    array[1] = 5;
    Written(array);
    array.CleanUp(9);
    EXPECT_EQ(ReadFrom(array, "0100"), -1);
    EXPECT_EQ(Written(array), "00000500");

    CustomArrayValue<uint8_t, 4, int32_t> list;
    EXPECT_EQ(ReadFrom(list, "01000000 05"), 5);
    list.CleanUp();
    // The count 2 arrives, but one of the two values is missing; the slots return to 05 and 00,
    // and the 06 is dropped.
    EXPECT_EQ(ReadFrom(list, "02000000 06"), -1);
    EXPECT_EQ(Written(list), "020000000500");
    EXPECT_EQ(ReadFrom(list, "03"), -1);
    EXPECT_EQ(list.GetSize(), 2) << "a count of four bytes stays when it is cut off";
    CustomArrayValue<uint8_t, 4> narrow;
    narrow.Add(1);
    EXPECT_EQ(ReadFrom(narrow, ""), -1);
    EXPECT_EQ(narrow.GetSize(), 0);
}

TEST(Wire, ScriptsCantLeadContainersOutsideTheirMemory) {
    // The width given at run time changes nothing on the wire: the count takes four bytes, and one
    // value follows. The rest of the input, 1000 bytes, must stay unread.
    for (const int width : {-1, 0, 3, 8, 1000}) {
        CustomArrayValue<uint8_t> list(2, width);
        EXPECT_EQ(ReadFrom(list, "01000000 07" + std::string(2000, 'f')), 5) << width;
        EXPECT_EQ(Written(list), "0100000007");
        EXPECT_EQ(list.GetPacketSize(), 5u);
        list.SetSize(1000);
        EXPECT_EQ(list.GetSize(), 2);
    }
    EXPECT_THROW(CustomArray<Pair>(-1), base::Overflow);
    FixedString<uint8_t> text(-1);
    text.SetString("abc");
    EXPECT_EQ(Written(text), "00");

    std::vector<uint8_t> buffer(100), two(2);
    PacketStream stream;
    stream.Init(buffer);
    EXPECT_FALSE(stream.WriteWriteSize(two, 3));
    EXPECT_FALSE(stream.ReadReadSize(two, 3));
    // Moves the cursor to 1, since from 0 a length of INT32_MAX would not yet exceed an int.
    stream.ReadByte();
    EXPECT_FALSE(stream.ReadBytes(two.data(), INT32_MAX)) << "the cursor plus this length wraps";
}

TEST(Wire, ByteAndBitFieldsRefuseShorterOnes) {
    CustomArrayByte<2> two;
    CustomArrayByte<4> four;
    two.SetString("xy");
    four.SetString("abcd");
    EXPECT_THROW(four.CopyTo(two), base::ArgumentError);
    EXPECT_THROW(four.CopyFrom(two), base::ArgumentError);
    EXPECT_EQ(two.GetString() + four.GetString(), "xyabcd");
    two.CopyTo(four);
    EXPECT_EQ(four.GetString(), "xycd");
    // Plain bytes, unlike a field, may be shorter: 7a replaces the x and leaves ycd.
    four.CopyFrom(Bytes("7a"));
    two.CopyFrom(four);
    EXPECT_EQ(two.GetString(), "zy");

    CustomBitArray<8> narrow;
    CustomBitArray<9> wide;
    wide.Set(0, true);
    // Nine bits need two bytes and eight only one, so this source is too short; the other way
    // round the extra byte is left out.
    EXPECT_THROW(wide.CopyFrom(narrow), base::ArgumentError);
    narrow.CopyFrom(wide);
    EXPECT_TRUE(narrow[0]);
}

TEST(Wire, ValueListKeepsHolesAndCounts) {
    CustomArrayValue<int64_t, 3> list;
    list.Set(1, 7);
    list.Set(3, 7);
    EXPECT_EQ(list.GetSize(), 2);
    EXPECT_EQ(list.Add(4), 0);
    EXPECT_EQ(list.Add(9), 2);
    EXPECT_EQ(list.Add(1), -1);
    list.Remove(7, -1);
    EXPECT_EQ(list.Find(7), -1);
    EXPECT_EQ(list.GetSize(), 3);
    // A count of 4 exceeds the capacity: it alone is read, and the list then counts as empty.
    EXPECT_EQ(ReadFrom(list, "04"), 1);
    EXPECT_EQ(list.GetSize(), 0);
    EXPECT_EQ(list[2], 9) << "the slots keep their values";
    CustomArrayValue<int64_t, 1> first;
    first.Add(4);
    EXPECT_TRUE(first.Compare(list)) << "over its own slots, whatever the counts";
    EXPECT_FALSE(list.Compare(first));

    CustomArrayValue<uint8_t, 128000, int32_t> large;
    EXPECT_EQ(Written(large), "00000000");
    // Fresh slots hold 255, the invalid value of a byte, so 0 isn't found.
    EXPECT_EQ(large.Find(0), -1);
    EXPECT_EQ(ReadFrom(large, "02000000 0506"), 6);
    const auto copy = large;
    large.CleanUp();
    EXPECT_EQ(Written(copy), "020000000506");
    EXPECT_EQ(large[0], 255);
    EXPECT_EQ(ReadFrom(large, "ffffffff 05"), 4);
    EXPECT_EQ(CustomArrayValue<uint8_t>(8, 4).Find(0), 0) << "made with a count width: zeros until its first clean-up";
    EXPECT_THROW(CustomArrayValue<int64_t>(1 << 29), base::Overflow);
}

TEST(Wire, BitArray) {
    CustomBitArray<12> bits;
    bits.Set(12, true);
    EXPECT_TRUE(bits.Get(12, true));
    EXPECT_FALSE(bits[-1]);
    EXPECT_EQ(ReadFrom(bits, "ffff"), 2);
    EXPECT_EQ(bits.GetValidNum(), 12);
    CustomBitArray<12> same;
    EXPECT_EQ(ReadFrom(same, "ff0f"), 2);
    EXPECT_FALSE(bits == same) << "the bits past the end compare as well";
    // Cleans whole bytes: starting at bit 9 it clears bit 8 as well.
    bits.CleanUp(9, 9);
    EXPECT_EQ(Written(bits), "ff00");
    EXPECT_EQ(CustomBitArray<8>().GetPacketSize(), 1u);
    EXPECT_EQ(CustomBitArray<9>().GetPacketSize(), 2u);
    EXPECT_EQ(CustomBitArray<>(0).GetPacketSize(), 0u);
}

TEST(Wire, RecordListKeepsHolesUntilTheyAreClosed) {
    CustomArray<Pair, 5> list;
    EXPECT_EQ(Written(list), "00");
    list.Add({7, 1});
    list.Add({9, 2});
    Pair& second = list[1];
    // Matches by Key, although the Value differs, and leaves a hole; Shrink closes it, so 9 moves
    // to the front.
    list.Remove({7, 0});
    EXPECT_EQ(list.GetSize(), 2);
    list.Shrink();
    EXPECT_EQ(Written(list), "010900000002000000");
    EXPECT_EQ(list.FindItem({8, 0}).Key, -1);

    // Sets a place past the count, which grows to 5 and leaves holes at 1 to 3.
    list.Update(4, {3, 3});
    EXPECT_EQ(list.GetSize(), 5);
    EXPECT_EQ(&list[1], &second) << "records stay where they are";
    EXPECT_EQ(list.FindEmpty(), 1);
    list.Remove(4);
    // Drops the holes at the end: 1 to 4 are free, so one record is left.
    list.TrimEnd();
    EXPECT_EQ(list.GetSize(), 1);
    list.Update(5, {1, 1});
    list.Update(-1, {1, 1});
    EXPECT_EQ(list.GetSize(), 1);
    EXPECT_THROW(list.Update(-2, {1, 1}), base::IndexOutOfRange);
    EXPECT_THROW(list.Remove(5), base::IndexOutOfRange);
    list[5].Key = 1; // a record that nobody keeps
    EXPECT_EQ(list[5].Key, -1);

    list[3].Key = 30; // beyond the count
    // Find looks through the whole capacity, not only up to the count of 1.
    EXPECT_EQ(list.Find({30, 0}), 3);

    CustomArray<Pair, 2> small;
    // Push on a full list drops the oldest: 0 goes, 1 and 2 stay.
    for (int i = 0; i < 3; ++i) small.Push({i, i});
    EXPECT_EQ(Written(small), "0201000000010000000200000002000000");
    small.CopyFrom(list);
    EXPECT_EQ(small.GetSize(), 1) << "of another capacity";
    EXPECT_EQ(small[1].Key, -1);
}

TEST(Wire, OutsideAListLieNewRecords) {
    CustomArray<Pair, 3> list;
    CArrayEx<Pair, 3> array;
    Pair &first = list[3], &second = list[-1], &third = array[3];
    first.Key = second.Key = third.Key = 7;
    // Four accesses give four records that exist at the same time, so a value written to one can't
    // appear in another.
    EXPECT_EQ((std::set{&first, &second, &third, &array[3]}).size(), 4u);
    EXPECT_EQ(list[3].Key, -1);
}

TEST(Wire, RecordListRefusesCountsThatDontFit) {
    CustomArray<Pair, 5> list;
    EXPECT_EQ(ReadFrom(list, "06 00"), 1);
    EXPECT_EQ(list.GetSize(), 0);
    EXPECT_EQ(ReadFrom(list, "05 0100000001000000"), -1);
    EXPECT_EQ(list.GetSize(), 5);
    EXPECT_EQ(list[1].Key, -1) << "those that didn't come are as they were";
    CustomArray<Point, 300, uint16_t> wide;
    for (int i = 0; i < 300; ++i) wide.Add({});
    EXPECT_EQ(Written(wide).substr(0, 4), "2c01");
    wide.Remove(wide[0]);
    EXPECT_EQ(wide.Add({}), -1) << "without an id there are no holes";
}

TEST(Wire, SafeIdPacksTwoIds) {
    // The first id fills the low bits and the second lies above it: 0xFFFF << 16 | 0x0102.
    const SafeID<uint16_t, uint32_t> scene(0x0102, 0xFFFF);
    EXPECT_EQ(scene.GetFinalValue(), 0xFFFF0102u);
    EXPECT_TRUE(scene.IsValid()) << "only the first part counts";
    EXPECT_EQ((SafeID<uint16_t, uint32_t>(0x30002).GetSecond()), 3);
    EXPECT_EQ((SafeID<uint8_t, uint16_t>(7, 1).GetFinalValue()), 0x107);
    // The -1 is taken as 32 bits without its sign; extended to 64 it would cover the 2.
    EXPECT_EQ((SafeID<int32_t, uint64_t>(-1, 2).GetFinalValue()), 0x2FFFFFFFFull);
    EXPECT_EQ((SafeID<uint32_t, uint64_t>().GetFinalValue()), ~0ull);
}

TEST(Wire, ListLendsFiveEnumerators) {
    ManualClock fresh;
    ListEx<int> list;
    for (int i = 0; i < 3; ++i) list.Add(i);
    const auto* array = &list.ToArray();
    list.Set(2, 5);
    EXPECT_EQ(array, &list.ToArray());
    EXPECT_EQ(*array, (std::vector{0, 1, 5}));
    EXPECT_THROW(list.Set(3, 1), base::InvalidOperation);

    std::vector<ListEx<int>::Enumeration> open;
    for (int i = 0; i < 5; ++i) open.push_back(list.GetEnumerator());
    base::LogRecorder log;
    EXPECT_THROW(list.GetEnumerator(), base::IndexOutOfRange);
    Debug::SetLogTypeEx(0);
    EXPECT_THROW(list.GetEnumerator(), base::IndexOutOfRange);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"use too much enumerators"}) << "while the switch was on";
    // Destroying one gives its place back, so the next request succeeds and starts at the front: 0
    // + 1 + 5 = 6.
    open.pop_back();
    const auto again = list.GetEnumerator();
    int sum = 0;
    while (again->MoveNext()) sum += again->Current();
    EXPECT_EQ(sum, 6);
    EXPECT_FALSE(again->MoveNext());
}
