/*
 * Finds out the encoding of texts and converts them from and to UTF-8. A byte order mark decides
 * first, then the form of the bytes, then the caller's default. FileEncoder adds reading the file,
 * a minimum length and a warning in the log to what EncodingTools does.
 */
#include "common/files/FileEncoder.h"

#include "base/Error.h"
#include "base/Files.h"
#include "base/Text.h"
#include "logic/support/Debug.h"

#include <bit>
#include <utility>

namespace Utility {

std::string Encoding::Decode(std::string_view bytes) const {
    const base::ByteOrderMark* mark = base::FindByteOrderMark(bytes);
    if (mark) bytes.remove_prefix(mark->bytes.size());
    const std::string_view encoding = mark ? mark->encoding : name;
    // Both sources of the name are C strings, so data() ends with a null as base::Decode needs it.
    return encoding == "UTF-8" ? base::ValidUtf8(bytes) : base::Decode(bytes, encoding.data());
}

std::string Encoding::Encode(std::string_view text) const {
    std::string bytes = hasMark ? base::Encode("\uFEFF", name) : std::string();
    return bytes += std::string_view(name) == "UTF-8" ? std::string(text) : base::Encode(text, name);
}

Encoding EncodingTools::GetEncoding(std::string_view bs, const Encoding& defEnc) {
    if (const base::ByteOrderMark* mark = base::FindByteOrderMark(bs)) return {mark->encoding, true};
    return IsUTF8WithoutBom(bs) ? Encoding() : defEnc;
}

// The leading one bits of a byte tell its role. C3 A9 passes: C3 has two, so one byte must follow,
// and A9 has one. E9 61 fails: E9 asks for two more bytes, and 61 has no leading one.
bool EncodingTools::IsUTF8WithoutBom(std::string_view bs) {
    int following = 0;
    for (const char c : bs) {
        const int ones = std::countl_one(static_cast<unsigned char>(c));
        if (following > 0) {
            if (ones != 1) return false;
            --following;
        } else if (ones > 0) {
            if (ones == 1 || ones > 6) return false;
            following = ones - 1;
        }
    }
    // A sequence cut off at the end fails; empty input passes.
    return following == 0;
}

bool EncodingTools::CheckBytes(std::string_view bytes, int count, const std::vector<int>& values) {
    // A count of 0 or less compares nothing and gives true.
    for (std::size_t i = 0; std::cmp_less(i, count); ++i)
        if (static_cast<unsigned char>(bytes.at(i)) != values.at(i)) return false;
    return true;
}

Encoding FileEncoder::GetEncoding(const std::string& fileName, const Encoding& defaultEncoding) {
    const auto content = base::ReadFile(fileName);
    // A file that can't be read throws instead of giving the default.
    if (!content) throw base::ArgumentError("can't read " + fileName);
    return GetEncoding(*content, defaultEncoding, fileName);
}

Encoding FileEncoder::GetEncoding(std::string_view content, const Encoding& defaultEncoding, std::string_view path) {
    if (content.size() < 2) return defaultEncoding;
    if (const base::ByteOrderMark* mark = base::FindByteOrderMark(content)) return {mark->encoding, true};
    if (!IsUTF8Byte(content)) return defaultEncoding;
    ClientLogic::Debug::LogWarning("UTF-8 检测到UTF8无BOM编码格式文本: ", path);
    return {};
}

} // namespace Utility
