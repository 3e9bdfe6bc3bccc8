/*
 * Lays out an archive as a head of entries, a closing entry and then all contents, with offsets
 * counted from the start of the archive.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

/// A pack archive as the packers write it: names and contents. `width` is that of its numbers.
inline std::string PackArchive(const std::vector<std::pair<std::string, std::string>>& entries, int width = 4) {
    const auto number = [](std::size_t value, int bytes) {
        // Little-endian, with four bytes written whatever the width, so the width must be at least
        // 4; further bytes stay zero.
        std::string text(static_cast<std::size_t>(bytes), '\0');
        for (std::size_t i = 0; i < 4; ++i) text[i] = static_cast<char>(value >> 8 * i);
        return text;
    };
    const auto size = static_cast<std::size_t>(width);
    // The head's full length must be known before the first offset is written. One file "a" with
    // width 4 gives 8 + 12 + 6 + 12 + 1 = 39, where its content begins.
    std::size_t start = 8 + 3 * size + 6;
    for (const auto& [name, content] : entries) start += 3 * size + name.size();
    std::string head = number(size, 4) + number(entries.size() + 1, 4), data;
    for (const auto& [name, content] : entries) {
        head += number(name.size(), width) + name + number(start + data.size(), width) + number(content.size(), width);
        data += content;
    }
    return head + number(6, width) + "#FFEE#" + number(0, width) + number(0, width) + data;
}
