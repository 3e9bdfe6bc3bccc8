#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace base {

// Text is UTF-8. What the system calls a character is a UTF-16 unit: positions and lengths that it counts go through
// the helpers below.

/// Walks the UTF-16 units of a UTF-8 text. A character that is broken or cut off gives one U+FFFD.
class Utf16Units {
public:
    class Iterator {
    public:
        Iterator(const char* at, const char* end) : at_(at), end_(end) { Decode(); }
        char16_t operator*() const { return unit_; }
        Iterator& operator++();
        bool operator!=(const Iterator& other) const { return at_ != other.at_ || pendingLow_ != other.pendingLow_; }

    private:
        void Decode();
        const char* at_;
        const char* end_;
        const char* next_ = nullptr;
        char16_t unit_ = 0;
        char16_t pendingLow_ = 0; // second unit of a pair that is still to come
    };
    explicit Utf16Units(std::string_view text) : text_(text) {}
    Iterator begin() const { return {text_.data(), text_.data() + text_.size()}; }
    Iterator end() const { return {text_.data() + text_.size(), text_.data() + text_.size()}; }

private:
    std::string_view text_;
};

std::u16string ToUtf16(std::string_view text);
/// Lone halves of a pair become U+FFFD.
std::string FromUtf16(std::u16string_view units);
std::size_t Utf16Length(std::string_view text);
/// The part of a text from a UTF-16 position on; never throws, the range is cut to the text.
std::string Utf16Substring(std::string_view text, std::size_t start, std::size_t count = std::string::npos);
void AppendUtf8(std::string& text, char32_t character);
bool IsValidUtf8(std::string_view bytes);
/// The text with one U+FFFD for each broken or cut character.
std::string ValidUtf8(std::string_view bytes);

/// Converts between encodings by name: "UTF-8", "UTF-16LE", "UTF-16BE", "UTF-32LE", "GB2312", "GBK", "Big5", "ASCII"
/// and whatever iconv knows. What can't be converted becomes "?" (or U+FFFD). An unknown name is an ArgumentError.
std::string Decode(std::string_view bytes, const char* encoding);
std::string Encode(std::string_view text, const char* encoding);

/// The bytes at the start of a file that name its encoding.
struct ByteOrderMark {
    std::string_view bytes;
    const char* encoding; // as Decode takes it
};
/// Null for a content without one.
const ByteOrderMark* FindByteOrderMark(std::string_view content);

/// Removes white space (Unicode's, U+3000 included) at both ends, and with it the byte-order mark of a text file.
std::string_view Trim(std::string_view text);
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);
/// Removes any of the given ASCII characters at both ends.
std::string_view TrimChars(std::string_view text, std::string_view characters);
/// Unicode lower and upper case of single characters.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool keepEmpty = true);
/// The pieces between any of the ASCII separators, without copying them.
std::vector<std::string_view> SplitAny(std::string_view text, std::string_view separators, bool keepEmpty = false);
/// Lines end at a line feed, a carriage return or both; the end of the text adds no empty one.
std::vector<std::string> SplitLines(std::string_view text);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

/// CRC-32 of the UTF-8 bytes as a signed number: column ids, animator states, shader properties, packaged names.
std::int32_t StringHash(std::string_view text);

std::string ToHex(std::string_view bytes, bool upper = false);
std::string Base64Encode(std::string_view bytes);
/// White space is skipped; anything else that is no Base64 is a FormatError.
std::string Base64Decode(std::string_view text);

} // namespace base
