#pragma once

#include <string>
#include <string_view>

/// The bytes of a stored object graph from pairs of hexadecimal digits; words in quotes stand for themselves, after
/// their length.
inline std::string GraphBytes(std::string_view source) {
    std::string bytes;
    for (std::size_t i = 0; i < source.size(); ++i) {
        if (source[i] == '"') {
            const std::size_t end = source.find('"', i + 1), length = end - i - 1;
            if (length > 127) bytes += static_cast<char>(length | 0x80);
            bytes += static_cast<char>(length > 127 ? length >> 7 : length);
            bytes += source.substr(i + 1, length);
            i = end;
        } else if (source[i] > ' ') {
            bytes += static_cast<char>(std::stoi(std::string(source.substr(i++, 2)), nullptr, 16));
        }
    }
    return bytes;
}
