/*
 * Enciphers and deciphers blocks of eight bytes with a key of up to sixteen. Des_Go checks its
 * arguments, makes a schedule of sixteen round keys from each half of the key and sends the blocks
 * one after another through SDES. There a block is permuted, split into two halves, mixed over
 * sixteen rounds by F_func and permuted back. A block travels as one 64-bit number whose lowest
 * bit is bit 1 of the tables, and all steps rely on that order.
 */
#include "resources/crypto/Des.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace DesModule {

namespace {

using Bits = std::uint64_t; // the first bit is the lowest
using Schedule = std::array<Bits, 16>;
constexpr std::size_t BlockSize = 8;

// clang-format off
constexpr std::uint8_t IP_Table[64] = {
    58, 50, 42, 34, 26, 18, 10, 2, 60, 52, 44, 36, 28, 20, 12, 4, 62, 54, 46, 38, 30, 22, 14, 6,
    64, 56, 48, 40, 32, 24, 16, 8, 57, 49, 41, 33, 25, 17,  9, 1, 59, 51, 43, 35, 27, 19, 11, 3,
    61, 53, 45, 37, 29, 21, 13, 5, 63, 55, 47, 39, 31, 23, 15, 7};
// Sixteen of the 32 bits appear twice: each group of six also takes the nearest bit of both
// neighbouring groups, with 32 and 1 joined at the ends.
constexpr std::uint8_t E_Table[48] = {
    32,  1,  2,  3,  4,  5,  4,  5,  6,  7,  8,  9,  8,  9, 10, 11, 12, 13, 12, 13, 14, 15, 16, 17,
    16, 17, 18, 19, 20, 21, 20, 21, 22, 23, 24, 25, 24, 25, 26, 27, 28, 29, 28, 29, 30, 31, 32,  1};
constexpr std::uint8_t P_Table[32] = {
    16, 7, 20, 21, 29, 12, 28, 17,  1, 15, 23, 26,  5, 18, 31, 10,
     2, 8, 24, 14, 32, 27,  3,  9, 19, 13, 30,  6, 22, 11,  4, 25};
// The multiples of 8 are missing, so the highest bit of each key byte has no effect. The first 28
// entries make the lower half of the key state, the others the upper half.
constexpr std::uint8_t PC1_Table[56] = {
    57, 49, 41, 33, 25, 17,  9, 1, 58, 50, 42, 34, 26, 18, 10, 2, 59, 51, 43, 35, 27, 19, 11, 3, 60, 52, 44, 36,
    63, 55, 47, 39, 31, 23, 15, 7, 62, 54, 46, 38, 30, 22, 14, 6, 61, 53, 45, 37, 29, 21, 13, 5, 28, 20, 12,  4};
constexpr std::uint8_t PC2_Table[48] = {
    14, 17, 11, 24,  1,  5,  3, 28, 15,  6, 21, 10, 23, 19, 12,  4, 26,  8, 16,  7, 27, 20, 13,  2,
    41, 52, 31, 37, 47, 55, 30, 40, 51, 45, 33, 48, 44, 49, 39, 56, 34, 53, 46, 42, 50, 36, 29, 32};
// The steps add up to 28, a full turn of each half.
constexpr std::uint8_t LOOP_Table[16] = {1, 1, 2, 2, 2, 2, 2, 2, 1, 2, 2, 2, 2, 2, 2, 1};
constexpr std::uint8_t S_Box[8][4][16] = {
    {{14,  4, 13,  1,  2, 15, 11,  8,  3, 10,  6, 12,  5,  9,  0,  7},
     { 0, 15,  7,  4, 14,  2, 13,  1, 10,  6, 12, 11,  9,  5,  3,  8},
     { 4,  1, 14,  8, 13,  6,  2, 11, 15, 12,  9,  7,  3, 10,  5,  0},
     {15, 12,  8,  2,  4,  9,  1,  7,  5, 11,  3, 14, 10,  0,  6, 13}},
    {{15,  1,  8, 14,  6, 11,  3,  4,  9,  7,  2, 13, 12,  0,  5, 10},
     { 3, 13,  4,  7, 15,  2,  8, 14, 12,  0,  1, 10,  6,  9, 11,  5},
     { 0, 14,  7, 11, 10,  4, 13,  1,  5,  8, 12,  6,  9,  3,  2, 15},
     {13,  8, 10,  1,  3, 15,  4,  2, 11,  6,  7, 12,  0,  5, 14,  9}},
    {{10,  0,  9, 14,  6,  3, 15,  5,  1, 13, 12,  7, 11,  4,  2,  8},
     {13,  7,  0,  9,  3,  4,  6, 10,  2,  8,  5, 14, 12, 11, 15,  1},
     {13,  6,  4,  9,  8, 15,  3,  0, 11,  1,  2, 12,  5, 10, 14,  7},
     { 1, 10, 13,  0,  6,  9,  8,  7,  4, 15, 14,  3, 11,  5,  2, 12}},
    {{ 7, 13, 14,  3,  0,  6,  9, 10,  1,  2,  8,  5, 11, 12,  4, 15},
     {13,  8, 11,  5,  6, 15,  0,  3,  4,  7,  2, 12,  1, 10, 14,  9},
     {10,  6,  9,  0, 12, 11,  7, 13, 15,  1,  3, 14,  5,  2,  8,  4},
     { 3, 15,  0,  6, 10,  1, 13,  8,  9,  4,  5, 11, 12,  7,  2, 14}},
    {{ 2, 12,  4,  1,  7, 10, 11,  6,  8,  5,  3, 15, 13,  0, 14,  9},
     {14, 11,  2, 12,  4,  7, 13,  1,  5,  0, 15, 10,  3,  9,  8,  6},
     { 4,  2,  1, 11, 10, 13,  7,  8, 15,  9, 12,  5,  6,  3,  0, 14},
     {11,  8, 12,  7,  1, 14,  2, 13,  6, 15,  0,  9, 10,  4,  5,  3}},
    {{12,  1, 10, 15,  9,  2,  6,  8,  0, 13,  3,  4, 14,  7,  5, 11},
     {10, 15,  4,  2,  7, 12,  9,  5,  6,  1, 13, 14,  0, 11,  3,  8},
     { 9, 14, 15,  5,  2,  8, 12,  3,  7,  0,  4, 10,  1, 13, 11,  6},
     { 4,  3,  2, 12,  9,  5, 15, 10, 11, 14,  1,  7,  6,  0,  8, 13}},
    {{ 4, 11,  2, 14, 15,  0,  8, 13,  3, 12,  9,  7,  5, 10,  6,  1},
     {13,  0, 11,  7,  4,  9,  1, 10, 14,  3,  5, 12,  2, 15,  8,  6},
     { 1,  4, 11, 13, 12,  3,  7, 14, 10, 15,  6,  8,  0,  5,  9,  2},
     { 6, 11, 13,  8,  1,  4, 10,  7,  9,  5,  0, 15, 14,  2,  3, 12}},
    {{13,  2,  8,  4,  6, 15, 11,  1, 10,  9,  3, 14,  5,  0, 12,  7},
     { 1, 15, 13,  8, 10,  3,  7,  4, 12,  5,  6, 11,  0, 14,  9,  2},
     { 7, 11,  4,  1,  9, 12, 14,  2,  0,  6, 10, 13, 15,  3,  5,  8},
     { 2,  1, 14,  7,  4, 10,  8, 13, 15, 12,  9,  0,  3,  5,  6, 11}}};
// clang-format on

constexpr auto IPR_Table = [] {
    std::array<std::uint8_t, 64> inverse{};
    // IP_Table[0] is 58, so inverse[57] becomes 1: the bit that went from place 58 to 1 goes back.
    for (std::uint8_t i = 0; i < 64; ++i) inverse[IP_Table[i] - 1u] = i + 1;
    return inverse;
}();

// Entry i of the table names, counted from 1, the input bit that becomes output bit i. With
// IP_Table the lowest output bit comes from bit 58, the second lowest bit of the last byte. The
// result is as wide as the table is long, so the same function permutes, widens 32 bits to 48 and
// picks 48 out of 56.
Bits Transform(Bits in, std::span<const std::uint8_t> table) {
    Bits out = 0;
    for (std::size_t i = 0; i < table.size(); ++i) out |= (in >> (table[i] - 1) & 1) << i;
    return out;
}

Bits ByteToBit(const std::uint8_t* bytes) {
    Bits bits = 0;
    for (std::size_t i = 0; i < BlockSize; ++i) bits |= Bits{bytes[i]} << 8 * i;
    return bits;
}

void BitToByte(std::uint8_t* bytes, Bits bits) {
    for (std::size_t i = 0; i < BlockSize; ++i) bytes[i] = static_cast<std::uint8_t>(bits >> 8 * i);
}

/// Towards the first of the lowest 28 bits.
Bits RotateL(Bits half, int count) {
    constexpr Bits Mask = (1 << 28) - 1;
    // SetSubKey passes the whole 56-bit state for the lower half, so the upper bits must go before
    // the shift.
    half &= Mask;
    return (half >> count | half << (28 - count)) & Mask;
}

Schedule SetSubKey(const std::uint8_t* key) {
    Schedule schedule;
    Bits K = Transform(ByteToBit(key), PC1_Table);
    for (std::size_t round = 0; round < schedule.size(); ++round) {
        // Both halves turn separately, and the state carries over from round to round.
        K = RotateL(K, LOOP_Table[round]) | RotateL(K >> 28, LOOP_Table[round]) << 28;
        schedule[round] = Transform(K, PC2_Table);
    }
    return schedule;
}

// Turns 48 bits into 32, six bits to four for each box. The outer two bits of a group choose the
// row and the inner four the column, the earlier bit weighing more. A first group with only its
// lowest bit set gives row 2, column 0 of the first box, which is 4.
Bits S_func(Bits MR) {
    Bits half = 0;
    for (int box = 0; box < 8; ++box) {
        const auto bit = [&](int i) { return MR >> (6 * box + i) & 1; };
        half |= Bits{S_Box[box][2 * bit(0) + bit(5)][8 * bit(1) + 4 * bit(2) + 2 * bit(3) + bit(4)]} << 4 * box;
    }
    return half;
}

Bits F_func(Bits half, Bits roundKey) { return Transform(S_func(Transform(half, E_Table) ^ roundKey), P_Table); }

Bits SDES(Bits block, const Schedule& schedule, bool direction) {
    const Bits M = Transform(block, IP_Table);
    Bits L = M & 0xFFFFFFFF, R = M >> 32;
    // Each round moves one half over unchanged and mixes the other with F_func of it, so F_func
    // itself needs no inverse. The arguments of exchange are computed before it stores, so they
    // still see the old halves. Deciphering swaps the roles of L and R and takes the keys
    // backwards, which undoes the last round first.
    if (direction == Des::DES_ENCRYPT)
        for (const Bits key : schedule) L = std::exchange(R, F_func(R, key) ^ L);
    else
        for (std::size_t round = schedule.size(); round-- > 0;) R = std::exchange(L, F_func(L, schedule[round]) ^ R);
    return Transform(L | R << 32, IPR_Table);
}

} // namespace

bool Des::Des_Go(std::span<std::uint8_t> Out, std::span<const std::uint8_t> In, std::int64_t datalen,
                 std::span<const std::uint8_t> Key, int keylen, bool Type) {
    // Rounds up to whole blocks: 13 becomes 16, and both arrays must then have 16 bytes. The bytes
    // that fill up the last block are taken from `In` as they are.
    const auto length = static_cast<std::int32_t>((static_cast<std::uint32_t>(datalen) + 7) & ~7u);
    if (Out.empty() || In.empty() || Key.empty() || length == 0) return false;
    std::array<std::uint8_t, 2 * BlockSize> deskey{};
    const auto size = static_cast<std::size_t>(std::max(length, 0));
    if (Key.size() > deskey.size()) throw std::out_of_range("the key has more than 16 bytes");
    if (size > std::min(In.size(), Out.size())) throw std::out_of_range("the data ends inside a block");

    // A shorter key is filled up with zero bytes.
    std::ranges::copy(Key, deskey.begin());
    const Schedule first = SetSubKey(&deskey[0]), second = SetSubKey(&deskey[BlockSize]);
    for (std::size_t offset = 0; offset < size; offset += BlockSize) {
        // The block is read completely before its place is written, which is what allows `Out` to
        // be `In`.
        Bits block = SDES(ByteToBit(&In[offset]), first, Type);
        // The middle pass runs the other way with the second key. Deciphering thus undoes the
        // three passes in reverse order. The choice depends on keylen alone, not on the size of
        // `Key`.
        if (keylen > 8) block = SDES(SDES(block, second, !Type), first, Type);
        BitToByte(&Out[offset], block);
    }
    return true;
}

} // namespace DesModule
