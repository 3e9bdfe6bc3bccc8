/*
 * Checks the DES routine Des_Go in its single form, with 8 key bytes, and its triple form, with
 * 16, by deciphering its own output and by comparing with fixed bytes.
 */
#include "resources/crypto/Des.h"

#include <gtest/gtest.h>

using DesModule::Des;
using Bytes = std::vector<std::uint8_t>;

namespace {

// The copy serves as input and output at once, so this also checks that working in place is
// allowed.
Bytes Go(Bytes data, std::int64_t length, const Bytes& key, int keylen, bool direction = Des::DES_ENCRYPT) {
    EXPECT_TRUE(Des::Des_Go(data, data, length, key, keylen, direction));
    return data;
}

const Bytes Plain{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
const Bytes Key{19, 52, 87, 121, 155, 188, 223, 241, 3, 14, 15, 92, 65, 35, 89, 79}, Half(Key.begin(), Key.begin() + 8);

} // namespace

TEST(Des, DeciphersWhatItEnciphersInBothForms) {
    // Length 9 is rounded up to two blocks, since deciphering 16 bytes restores all of Plain. With
    // keylen 8 only the first half of Key counts, so Half undoes it.
    const Bytes single = Go(Plain, 16, Key, 8), triple = Go(Plain, 9, Key, 16);
    EXPECT_NE(single, Plain);
    EXPECT_NE(single, triple);
    EXPECT_EQ(Go(single, 16, Half, 8, Des::DES_DECRYPT), Plain);
    EXPECT_EQ(Go(triple, 16, Key, 16, Des::DES_DECRYPT), Plain);

    // With two equal halves the triple form cancels down to the single one.
    Bytes twice = Half;
    twice.insert(twice.end(), Half.begin(), Half.end());
    EXPECT_EQ(Go(Plain, 16, twice, 16), single);
}

/// From a plain reckoning apart from this one, which gives the ciphertext of openssl as soon as its bits count from the
/// highest one and its halves are exchanged.
TEST(Des, GivesTheKnownCiphertext) {
    EXPECT_EQ(Go(Plain, 16, Half, 8),
              (Bytes{102, 55, 194, 195, 82, 121, 230, 229, 86, 105, 2, 112, 150, 69, 220, 153}));
}

TEST(Des, WorksOnWholeBlocksOnly) {
    // Length 1 enciphers the whole first block and leaves the second alone.
    const Bytes first = Go(Plain, 1, Key, 8);
    EXPECT_FALSE(std::equal(first.begin(), first.begin() + 8, Plain.begin()));
    EXPECT_TRUE(std::equal(first.begin() + 8, first.end(), Plain.begin() + 8));
    Bytes out(16);
    // Zero length or an empty key returns false; a length beyond the data, or a key of 17 bytes,
    // throws.
    EXPECT_FALSE(Des::Des_Go(out, Plain, 0, Key, 8, Des::DES_ENCRYPT));
    EXPECT_FALSE(Des::Des_Go(out, Plain, 8, {}, 8, Des::DES_ENCRYPT));
    EXPECT_THROW(Des::Des_Go(out, Plain, 17, Key, 8, Des::DES_ENCRYPT), std::out_of_range);
    EXPECT_THROW(Des::Des_Go(out, Plain, 8, Bytes(17), 8, Des::DES_ENCRYPT), std::out_of_range);
}
