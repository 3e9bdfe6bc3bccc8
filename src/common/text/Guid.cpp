#include "common/text/Guid.h"

#include "base/Random.h"
#include "base/Text.h"

std::string Utility::NewGuid(std::uint64_t (*draw)()) {
    std::string text;
    for (int i = 0; i < 2; ++i) {
        std::array<char, 8> bytes;
        for (std::uint64_t bits = draw(); char& byte : bytes) byte = static_cast<char>(bits), bits >>= 8;
        text += base::ToHex({bytes.data(), bytes.size()});
    }
    for (const std::size_t place : {20u, 16u, 12u, 8u}) text.insert(place, "-");
    return text;
}
