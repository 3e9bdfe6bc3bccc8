#pragma once

#include "base/Text.h"
#include "logic/wire/PacketStream.h"

#include <stdexcept>
#include <string>
#include <vector>

/// "01 02" as bytes; blanks and '|' only separate.
inline std::vector<uint8_t> Bytes(std::string_view hex) {
    std::vector<uint8_t> bytes;
    std::string digits;
    for (char c : hex)
        if (c != ' ' && c != '|') digits += c;
    for (std::size_t i = 0; i < digits.size(); i += 2)
        bytes.push_back(static_cast<uint8_t>(std::stoi(digits.substr(i, 2), nullptr, 16)));
    return bytes;
}

/// What a record or container writes, as "0102".
template<class T>
std::string Written(const T& record) {
    static std::vector<uint8_t> buffer(200000);
    ClientLogic::PacketStream stream;
    stream.Init(buffer);
    record.Write(stream);
    return base::ToHex({reinterpret_cast<const char*>(buffer.data()), static_cast<std::size_t>(stream.GetWriteSize())});
}

/// Reads a record from bytes given as hex and answers how many it took, or -1 when there were too few.
template<class T>
int ReadFrom(T& record, std::string_view hex) {
    std::vector<uint8_t> bytes = Bytes(hex);
    ClientLogic::PacketStream stream;
    stream.Init(bytes);
    record.Read(stream);
    return stream.IsFail() ? -1 : stream.GetReadSize();
}
