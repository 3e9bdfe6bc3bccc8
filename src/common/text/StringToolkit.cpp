/*
 * Cuts configuration texts into pieces, pairs and rows, extracts marked sections, and tests texts
 * for Chinese characters. The line-based parsers build on Split, so they inherit its rules: a line
 * that begins with "#" is skipped, and the first empty line ends the reading. The character set
 * tests encode the text and look at the resulting bytes.
 */
#include "common/text/StringToolkit.h"

#include "base/Error.h"
#include "base/Text.h"
#include "common/text/GFString.h"

#include <algorithm>

namespace {

// The test gets one UTF-16 unit at a time, turned back into a text. An empty text has no unit, so
// the answer is false.
template<class F>
bool AnyCharacter(std::string_view text, F&& test) {
    const std::u16string units = base::ToUtf16(text);
    return std::any_of(units.begin(), units.end(), [&](char16_t unit) { return test(base::FromUtf16({&unit, 1})); });
}

/// Whether the second byte lies in one of two ranges, and the first in its own.
bool BeginsWithin(std::string_view text, const char* encoding, unsigned char first, unsigned char last,
                  std::pair<int, int> range, std::pair<int, int> other = {1, 0}) {
    // The default second range, 1 to 0, holds no byte, so it never matches. A single ASCII letter
    // encodes to one byte and fails the length test; "AB" has two, but its first byte 0x41 lies
    // below each lead range used here.
    const std::string bytes = base::Encode(text, encoding);
    if (bytes.size() < 2) return false;
    const auto lead = static_cast<unsigned char>(bytes[0]), second = static_cast<unsigned char>(bytes[1]);
    const auto isIn = [second](std::pair<int, int> r) { return second >= r.first && second <= r.second; };
    return lead >= first && lead <= last && (isIn(range) || isIn(other));
}

} // namespace

std::optional<StringToolkit::Texts> StringToolkit::Split(std::string_view data, std::string_view separator) {
    if (data.empty()) return {};
    Texts texts;
    for (const std::string_view piece : base::SplitAny(data, separator, true)) {
        // With "\n" as separator, "a\n#b\nc\n\nd" gives "a" and "c": the comment is passed over,
        // and the empty piece hides "d".
        if (piece.empty()) break;
        if (!piece.starts_with('#')) texts.emplace_back(piece);
    }
    return texts;
}

std::optional<std::vector<GFString>> StringToolkit::SplitGF(std::string_view data, std::string_view separator) {
    const auto texts = Split(data, separator);
    if (!texts) return {};
    // Each piece becomes a GFString with a text of its own, so appending to one doesn't show in
    // the others.
    return std::vector<GFString>(texts->begin(), texts->end());
}

std::optional<StringToolkit::Texts> StringToolkit::SplitArray(std::string_view data, std::string_view separator) {
    if (data.empty()) return {};
    Texts texts;
    // Unlike in Split, an empty piece is kept and doesn't end the list, so later pieces are still
    // read.
    for (const std::string_view piece : base::SplitAny(data, separator, true))
        if (!piece.starts_with("//") && !piece.starts_with('#')) texts.emplace_back(piece);
    return texts;
}

std::optional<base::OrderedMap<std::string, std::string>> StringToolkit::SplitDictionary(std::string_view data) {
    const auto lines = SplitByLine(data);
    if (!lines) return {};
    base::OrderedMap<std::string, std::string> map;
    for (const std::string_view line : *lines) {
        const std::size_t nameEnd = line.find('=');
        // Skips a whole run of equals signs: "a==b" gives "b", while "a=b=c" gives "b=c". Without
        // any sign both positions are npos, and the line is left out, as are "=b" and "a=".
        const std::size_t value = line.find_first_not_of('=', nameEnd);
        if (nameEnd == 0 || value == std::string_view::npos) continue;
        map.Set(std::string(base::Trim(line.substr(0, nameEnd))), std::string(base::Trim(line.substr(value))));
    }
    return map;
}

std::optional<std::vector<StringToolkit::Texts>> StringToolkit::SplitPart(std::string_view data,
                                                                          std::string_view separator) {
    const auto lines = SplitByLine(data);
    if (!lines) return {};
    std::vector<Texts> rows;
    for (const std::string& line : *lines) {
        // Empty cells vanish, so "a\t\tb" split at tabs has two cells and "b" moves to index 1. A
        // cell's index is therefore not its column. A line of separators alone adds no row.
        const auto cells = base::SplitAny(line, separator);
        if (!cells.empty()) rows.emplace_back(cells.begin(), cells.end());
    }
    return rows;
}

std::vector<std::pair<std::string, std::string>> StringToolkit::ParseSymbol(std::string_view text,
                                                                            const Texts& MarkSymbolDefine) {
    const std::u16string all = base::ToUtf16(text);
    const std::u16string_view units = all;
    std::vector<std::pair<std::string, std::string>> sections;
    for (std::size_t at = 0; at < units.size(); ++at) {
        if (units[at] != u'[') continue;
        for (const std::string& name : MarkSymbolDefine) {
            const std::u16string mark = base::ToUtf16(name);
            // The name must stand directly behind the bracket and fit into what is left of the
            // text.
            if (at + mark.size() >= units.size() || !units.substr(at + 1).starts_with(mark)) continue;
            // behind the bracket that follows the name; the content has at least one character
            const std::size_t content = at + mark.size() + 2;
            // In "[item]sword[/]" the content begins at 6, the search at 7, and the end is found
            // at 11, which gives "sword".
            const std::size_t end = units.find(u"[/]", content + 1);
            if (end == std::u16string_view::npos) {
                // Without a closing mark the whole search ends, and the sections found so far are
                // kept.
                at = units.size();
                break;
            }
            sections.emplace_back(name, base::FromUtf16(units.substr(content, end - content)));
            // On the last character of the content, so that the step of the outer loop lands on
            // the closing mark.
            at = end - 1;
        }
    }
    if (sections.empty()) sections.emplace_back("", text);
    return sections;
}

bool StringToolkit::IsChineseLetter(std::string_view input, int index) {
    if (input.empty()) return false;
    const char16_t unit = base::At(base::ToUtf16(input), index);
    return unit >= 0x4E00 && unit <= 0x9FFF;
}

bool StringToolkit::IsChina(std::string_view CString) {
    // In UTF-8 every byte of a character beyond ASCII is 0x80 or above, so "é" counts as well. The
    // cast matters where char is signed, as such bytes would be negative there.
    return std::any_of(CString.begin(), CString.end(), [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
}

bool StringToolkit::WordsIScn(std::string_view words) {
    return AnyCharacter(words, [](const std::string& word) { return base::Encode(word, "GB2312").size() == 2; });
}

bool StringToolkit::IsGBCode(std::string_view word) { return BeginsWithin(word, "GB2312", 0xB0, 0xF7, {0xA0, 0xFE}); }
bool StringToolkit::IsGBKCode(std::string_view word) { return BeginsWithin(word, "GBK", 0x81, 0xFE, {0x40, 0xFE}); }
bool StringToolkit::IsBig5Code(std::string_view word) {
    return BeginsWithin(word, "Big5", 0x81, 0xFE, {0x40, 0x7E}, {0xA1, 0xFE});
}

bool StringToolkit::IsOnlyContainsChinese(std::string_view testStr) {
    // One character outside both sets is enough for false. An empty text has none, so it gives
    // true.
    return !AnyCharacter(testStr, [](const std::string& word) { return !IsGBCode(word) && !IsGBKCode(word); });
}
