/*
 * Draws 128 random bits, marks them as a random GUID and writes them as hexadecimal digits.
 */
#include "common/text/Guid.h"

#include <array>

std::string Utility::NewGuid(std::uint64_t (*draw)()) {
    std::array<std::uint64_t, 2> halves{draw(), draw()};
    halves[0] = (halves[0] & ~0xf000ull) | 0x4000; // says that it is a random one
    halves[1] = (halves[1] & ~(3ull << 62)) | 1ull << 63;
    std::string text;
    for (const std::uint64_t half : halves)
        for (int shift = 60; shift >= 0; shift -= 4) text += "0123456789abcdef"[half >> shift & 0xf];
    // From back to front, so that an inserted dash doesn't shift the places still to come.
    for (const std::size_t place : {20u, 16u, 12u, 8u}) text.insert(place, "-");
    return text;
}
