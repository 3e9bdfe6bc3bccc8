#pragma once

#include "support/logic/WireBytes.h"

#include <gtest/gtest.h>

/// "FF*8 0102" as the hex text of eight FF and two further bytes.
inline std::string Hex(std::string_view runs) {
    std::string hex;
    for (const std::string& run : base::Split(runs, " ", false)) {
        const std::vector<std::string> parts = base::Split(run, "*");
        for (int i = parts.size() > 1 ? std::stoi(parts[1]) : 1; i > 0; --i) hex += parts[0];
    }
    return base::ToLower(hex);
}

/// A run of bytes that comes several times, for Hex.
inline std::string Times(int count, std::string_view runs) {
    std::string text;
    for (int i = 0; i < count; ++i) text += std::string(runs) + " ";
    return text;
}

/// What a record writes when it is new and, where that differs, when it was cleaned. Also fills it with bytes and sees
/// whether it takes as many as it gives back, whether a copy writes the same, and whether cleaning removes all.
template<class T>
void ExpectLayout(const char* name, uint32_t size, std::string_view fresh, std::string_view cleaned = {}) {
    SCOPED_TRACE(name);
    T record;
    EXPECT_EQ(record.GetPacketSize(), size);
    EXPECT_EQ(Written(record), Hex(fresh));
    EXPECT_EQ(Written(record).size(), 2 * size);

    const int taken = ReadFrom(record, Hex("01*20000"));
    const std::string filled = Written(record);
    EXPECT_EQ(filled.size(), 2u * taken);
    EXPECT_NE(filled, Hex(fresh));
    T copy;
    copy.CopyFrom(record);
    EXPECT_EQ(Written(copy), filled);

    record.CleanUp();
    EXPECT_EQ(Written(record), Hex(cleaned.empty() ? fresh : cleaned));
}
#define EXPECT_LAYOUT(Record, ...) ExpectLayout<Record>(#Record, __VA_ARGS__)
