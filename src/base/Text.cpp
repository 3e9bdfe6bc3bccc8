/*
 * Repairs, converts, trims, splits, hashes and encodes text that is held as UTF-8. Work on whole
 * characters goes through DecodeOne, which consumes at least one byte and gives U+FFFD for broken
 * input, so loops over bad bytes still end; AppendUtf8 writes characters back. Other encodings go
 * through iconv, with a substitute for what can't be converted. Splitting, joining and replacing
 * work on plain bytes. Functions that return views point into the caller's text, which must
 * outlive them.
 */
#include "base/Text.h"

#include "base/Error.h"

#include <array>
#include <cwctype>
#include <iconv.h>
#include <locale.h>

namespace base {

namespace {

constexpr char32_t Replacement = 0xFFFD;

// Reads one character. A broken or cut one gives U+FFFD and takes the bytes that began it.
char32_t DecodeOne(const char*& at, const char* end) {
    // The caller makes sure that a byte is left; this one is consumed in any case.
    const auto first = static_cast<unsigned char>(*at++);
    if (first < 0x80) return first;
    // C2 to DF announce one more byte, E0 to EF two, F0 to F4 three. Bytes 80 to C1 and F5 to FF
    // can't begin a character and are broken by themselves.
    const int more = first < 0xC2 || first > 0xF4 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
    if (more == 0) return Replacement;
    // The range of the second byte leaves out longer forms than needed, halves of pairs and what lies past U+10FFFF.
    unsigned char low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    // ED A0 80 would be half of a pair: A0 exceeds 9F, so ED alone becomes U+FFFD, and A0 and 80
    // give one more each on later calls.
    unsigned char high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    // The mask leaves the lead byte's share of the character. For E2 82 AC it is 0F, so the value
    // grows from 2 to 82 to 20AC.
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i, low = 0x80, high = 0xBF) {
        const auto next = at == end ? 0 : static_cast<unsigned char>(*at);
        // The end was read as 0, which lies below the allowed range, so a cut character fails like
        // a broken one. The offending byte isn't consumed, since it may begin the next character.
        if (next < low || next > high) return Replacement;
        character = character << 6 | (next & 0x3F);
        ++at;
    }
    return character;
}

// U+FEFF is included, so trimming also removes a byte order mark at the start of the text.
bool IsSpace(char32_t c) {
    return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000 || c == 0xFEFF;
}

// Broken bytes reach `map` as U+FFFD. The result may outgrow the input, as one stray byte becomes
// three.
template<class F>
std::string MapCharacters(std::string_view text, F&& map) {
    std::string result;
    result.reserve(text.size());
    for (const char *at = text.data(), *end = at + text.size(); at != end;) AppendUtf8(result, map(DecodeOne(at, end)));
    return result;
}

// Created once and kept, so that casing doesn't depend on the locale the process has set.
locale_t UnicodeLocale() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

class Converter {
public:
    Converter(const char* to, const char* from) {
        // An empty name would stand for the encoding of the machine.
        if (!*to || !*from || (handle_ = iconv_open(to, from)) == reinterpret_cast<iconv_t>(-1))
            throw ArgumentError(std::string("unknown text encoding: ") + from + " to " + to);
    }
    ~Converter() { iconv_close(handle_); }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    /// `skip` tells how many bytes of the input a character takes that can't be converted.
    template<class Skip>
    std::string Convert(std::string_view input, std::string_view substitute, Skip&& skip) {
        std::string output;
        std::array<char, 1024> buffer;
        char* from = const_cast<char*>(input.data());
        std::size_t left = input.size();
        while (left > 0) {
            char* to = buffer.data();
            std::size_t room = buffer.size();
            const std::size_t result = iconv(handle_, &from, &left, &to, &room);
            // What iconv wrote before it stopped is kept, even when it stopped at an error.
            output.append(buffer.data(), buffer.size() - room);
            // E2BIG only means that the buffer is full; the next round goes on with an empty one.
            // After other errors `from` points at the input that couldn't be converted.
            if (result != static_cast<std::size_t>(-1) || errno == E2BIG) continue;
            // At least 1, so that the loop moves on, and at most `left`: with units of 2 bytes and
            // a single byte left, the step is 1.
            const std::size_t step = std::min(left, std::max<std::size_t>(1, skip(std::string_view(from, left))));
            from += step;
            left -= step;
            output += substitute;
        }
        return output;
    }

private:
    iconv_t handle_ = nullptr;
};

} // namespace

// A character past U+FFFF takes two steps. The first only swaps in the low half; the second moves
// on, as unit_ then equals pendingLow_. High and low halves lie in separate ranges, so the
// comparison can't mistake one for the other.
Utf16Units::Iterator& Utf16Units::Iterator::operator++() {
    if (pendingLow_ && unit_ != pendingLow_) {
        unit_ = pendingLow_;
        return *this;
    }
    // Decode sets this only for a pair, so the old half has to go first.
    pendingLow_ = 0;
    at_ = next_;
    Decode();
    return *this;
}

void Utf16Units::Iterator::Decode() {
    next_ = at_;
    if (at_ == end_) return;
    const char32_t character = DecodeOne(next_, end_);
    if (character < 0x10000) {
        unit_ = static_cast<char16_t>(character);
        return;
    }
    // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 leaves after the shift. U+1F600 gives D7C0 + 7D
    // = D83D, and its low ten bits, 200, give DE00.
    unit_ = static_cast<char16_t>(0xD7C0 + (character >> 10));
    pendingLow_ = static_cast<char16_t>(0xDC00 + (character & 0x3FF));
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough in any case, as a character never takes more units than bytes.
    units.reserve(text.size());
    for (char16_t unit : Utf16Units(text)) units += unit;
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t c = units[i];
        if (c >= 0xD800 && c < 0xE000) {
            const bool pair = c < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000;
            // ++i consumes the low half. D83D DE00 gives 10000 + F400 + 200 = 1F600, while a half
            // without its partner becomes U+FFFD.
            c = pair ? 0x10000 + ((c - 0xD800) << 10) + (units[++i] - 0xDC00) : Replacement;
        }
        AppendUtf8(text, c);
    }
    return text;
}

std::size_t Utf16Length(std::string_view text) {
    std::size_t length = 0;
    for ([[maybe_unused]] char16_t unit : Utf16Units(text)) ++length;
    return length;
}

std::string Utf16Substring(std::string_view text, std::size_t start, std::size_t count) {
    const std::u16string units = ToUtf16(text);
    // Positions count UTF-16 units, so a cut through a pair leaves a half that comes out as
    // U+FFFD. The check keeps substr from throwing; a count that is too large is cut by substr
    // itself.
    return start >= units.size() ? std::string() : FromUtf16(std::u16string_view(units).substr(start, count));
}

void AppendUtf8(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += static_cast<char>(c);
        return;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
    // The lead byte takes the highest bits, and each further byte six more: 20AC has two to follow
    // and becomes E2 82 AC.
    text += static_cast<char>(lead[more] | (c >> (6 * more)));
    for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | ((c >> (6 * i)) & 0x3F));
}

bool IsValidUtf8(std::string_view bytes) {
    for (const char *at = bytes.data(), *end = at + bytes.size(); at != end;) {
        const char* start = at;
        // A U+FFFD that is properly written in the text decodes to the same value as an error;
        // only the consumed bytes tell them apart.
        if (DecodeOne(at, end) == Replacement && std::string_view(start, at) != "\xEF\xBF\xBD") return false;
    }
    return true;
}

std::string ValidUtf8(std::string_view bytes) {
    return MapCharacters(bytes, [](char32_t c) { return c; });
}

std::string Decode(std::string_view bytes, const char* encoding) {
    // "utf-8" and "UTF8" thus both match, and skip iconv.
    const std::string name = Replace(ToUpper(encoding), "-", "");
    if (name == "UTF8") return ValidUtf8(bytes);
    // Passing over less than a unit would garble all that follows.
    const std::size_t unit = name.starts_with("UTF16") ? 2 : name.starts_with("UTF32") ? 4 : 1;
    return Converter("UTF-8", encoding).Convert(bytes, "\xEF\xBF\xBD", [unit](std::string_view) { return unit; });
}

std::string Encode(std::string_view text, const char* encoding) {
    // With valid input, what iconv stumbles on is a character that the target lacks. The whole
    // character is then skipped, so one of two bytes gives a single "?" and not two.
    const std::string valid = ValidUtf8(text);
    return Converter(encoding, "UTF-8").Convert(valid, "?", [](std::string_view rest) {
        const char* at = rest.data();
        DecodeOne(at, at + rest.size());
        return static_cast<std::size_t>(at - rest.data());
    });
}

const ByteOrderMark* FindByteOrderMark(std::string_view content) {
    using namespace std::string_view_literals;
    // A mark of four bytes may begin with one of two.
    static constexpr ByteOrderMark marks[] = {{"\0\0\xFE\xFF"sv, "UTF-32BE"},
                                              {"\xFF\xFE\0\0"sv, "UTF-32LE"},
                                              {"\xEF\xBB\xBF"sv, "UTF-8"},
                                              {"\xFE\xFF"sv, "UTF-16BE"},
                                              {"\xFF\xFE"sv, "UTF-16LE"}};
    for (const ByteOrderMark& mark : marks)
        if (content.starts_with(mark.bytes)) return &mark;
    return nullptr;
}

std::string_view TrimStart(std::string_view text) {
    while (!text.empty()) {
        const char* at = text.data();
        if (!IsSpace(DecodeOne(at, at + text.size()))) break;
        text.remove_prefix(static_cast<std::size_t>(at - text.data()));
    }
    return text;
}

std::string_view TrimEnd(std::string_view text) {
    while (!text.empty()) {
        std::size_t start = text.size() - 1;
        // Steps back over at most three continuation bytes to where the last character should
        // begin.
        while (start > 0 && text.size() - start < 4 && (static_cast<unsigned char>(text[start]) & 0xC0) == 0x80)
            --start;
        const char* at = text.data() + start;
        // The decoded character must end where the text ends. For a space followed by a stray 80,
        // decoding starts at the space and stops one byte short, so nothing is trimmed.
        if (!IsSpace(DecodeOne(at, text.data() + text.size())) || at != text.data() + text.size()) break;
        text.remove_suffix(text.size() - start);
    }
    return text;
}

std::string_view Trim(std::string_view text) { return TrimEnd(TrimStart(text)); }

std::string_view TrimChars(std::string_view text, std::string_view characters) {
    const std::size_t first = text.find_first_not_of(characters);
    if (first == std::string_view::npos) return {};
    // The second search can't fail, since `first` has already found a byte to keep.
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::string ToLower(std::string_view text) {
    // One character gives one character, so a case form that needs two letters can't come out.
    return MapCharacters(text, [](char32_t c) { return static_cast<char32_t>(towlower_l(c, UnicodeLocale())); });
}
std::string ToUpper(std::string_view text) {
    return MapCharacters(text, [](char32_t c) { return static_cast<char32_t>(towupper_l(c, UnicodeLocale())); });
}
bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; };
    for (std::size_t i = 0; i < a.size() && i < b.size(); ++i) {
        // All before i matched as ASCII, so i begins a character in both texts. Sizes aren't
        // compared up front because equal texts may differ in bytes: the Kelvin sign U+212A takes
        // three, its lower case k one.
        if ((a[i] | b[i]) & 0x80) return ToLower(a.substr(i)) == ToLower(b.substr(i));
        if (lower(a[i]) != lower(b[i])) return false;
    }
    return a.size() == b.size();
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool keepEmpty) {
    std::vector<std::string> parts;
    for (std::size_t start = 0;;) {
        // An empty separator would match everywhere without moving on, so it yields the whole text
        // as one part.
        const std::size_t end = separator.empty() ? std::string_view::npos : text.find(separator, start);
        const std::string_view part = text.substr(start, end == std::string_view::npos ? end : end - start);
        // With keepEmpty, "a," gives "a" and an empty part, and an empty text gives one empty
        // part; without it, an empty text gives none.
        if (keepEmpty || !part.empty()) parts.emplace_back(part);
        if (end == std::string_view::npos) return parts;
        start = end + separator.size();
    }
}

std::vector<std::string_view> SplitAny(std::string_view text, std::string_view separators, bool keepEmpty) {
    std::vector<std::string_view> pieces;
    for (;;) {
        // Each byte of `separators` separates by itself.
        const std::size_t end = text.find_first_of(separators);
        const std::string_view piece = text.substr(0, end);
        if (keepEmpty || !piece.empty()) pieces.push_back(piece);
        if (end == std::string_view::npos) return pieces;
        text.remove_prefix(end + 1);
    }
}

std::vector<std::string> SplitLines(std::string_view text) {
    std::vector<std::string> lines;
    // A break at the end opens no further line: "a\n" gives one line, "a\n\nb" three, and an empty
    // text none.
    while (!text.empty()) {
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        lines.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
        // "\r\n" is one break. After a last line without a break nothing is left to remove, hence
        // the minimum.
        text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<std::size_t>(1, text.size()));
    }
    return lines;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (i) text += separator;
        text += parts[i];
    }
    return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    // An empty `from` would be found at every place, and the loop would never end.
    if (from.empty()) return std::string(text);
    std::string result;
    for (std::size_t start = 0;;) {
        const std::size_t end = text.find(from, start);
        result += text.substr(start, end == std::string_view::npos ? end : end - start);
        if (end == std::string_view::npos) return result;
        result += to;
        // The search goes on behind the match, so inserted text isn't searched again: "aa" to "a"
        // turns "aaa" into "aa".
        start = end + from.size();
    }
}

// The common CRC-32 with its table built at compile time, returned as a signed number: "123456789"
// gives CBF43926, which is -873187034, and an empty text gives 0.
std::int32_t StringHash(std::string_view text) {
    static constexpr auto table = [] {
        std::array<std::uint32_t, 256> entries{};
        for (std::uint32_t i = 0; i < 256; ++i) {
            std::uint32_t value = i;
            for (int bit = 0; bit < 8; ++bit) value = value & 1 ? 0xEDB88320u ^ (value >> 1) : value >> 1;
            entries[i] = value;
        }
        return entries;
    }();
    std::uint32_t crc = 0xFFFFFFFFu;
    for (char c : text) crc = table[(crc ^ static_cast<unsigned char>(c)) & 0xFF] ^ (crc >> 8);
    return static_cast<std::int32_t>(~crc);
}

std::string ToHex(std::string_view bytes, bool upper) {
    const char* digits = upper ? "0123456789ABCDEF" : "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (char c : bytes) {
        // Without the cast, a byte from 80 up would be a negative index where char is signed.
        text += digits[static_cast<unsigned char>(c) >> 4];
        text += digits[c & 15];
    }
    return text;
}

static constexpr std::string_view Base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64Encode(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
        std::uint32_t block = 0;
        for (std::size_t k = 0; k < 3; ++k)
            block = block << 8 | (k < count ? static_cast<unsigned char>(bytes[i + k]) : 0);
        // A block of `count` bytes needs count + 1 digits, and "=" fills the rest: the single byte
        // 4D becomes "TQ==".
        for (std::size_t k = 0; k < 4; ++k) text += k <= count ? Base64Digits[(block >> (18 - 6 * k)) & 63] : '=';
    }
    return text;
}

std::string Base64Decode(std::string_view text) {
    std::string bytes;
    std::uint32_t block = 0;
    int digits = 0, padding = 0;
    for (char c : text) {
        if (c == ' ' || (c >= 9 && c <= 13)) continue;
        // "=" stands in as 0 to fill its block, and after the first one no digit may follow.
        const std::size_t value = c == '=' ? 0 : Base64Digits.find(c);
        if (value == std::string_view::npos || (padding && c != '=')) throw FormatError("the text is no Base64");
        padding += c == '=';
        block = block << 6 | static_cast<std::uint32_t>(value);
        if (++digits < 4) continue;
        if (padding > 2) throw FormatError("the text is no Base64");
        // Each "=" takes one byte off: "TQ==" gives the block 4D0000 with padding 2, so only 4D is
        // written.
        for (int k = 0; k < 3 - padding; ++k) bytes += static_cast<char>(block >> (16 - 8 * k));
        // The padding isn't reset, so a padded block has to be the last: a later digit is refused
        // at once, and a further block of "=" brings the padding above 2.
        block = 0;
        digits = 0;
    }
    // A block left incomplete is refused, so "TQ" without its padding throws.
    if (digits) throw FormatError("the text is no Base64");
    return bytes;
}

} // namespace base
