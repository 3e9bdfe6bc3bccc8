#pragma once

#include "base/OrderedMap.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class GFString;

/// Fixed separators and splitters for texts of lines and keys, and what kind of Chinese a text holds. Pieces are never
/// trimmed; those that begin with "#" are comments.
class StringToolkit {
public:
    using Texts = std::vector<std::string>;

    static constexpr std::string_view separatorTime = ":", separatorDict = "=", separator = "\t", separatorline = "\n",
                                      separator0 = "#", separator1 = "/", separator2 = ",", separator3 = "_",
                                      separator4 = "-", separator5 = ".", separator6 = ":", separator7 = "(",
                                      separator8 = ")";

    // Nothing comes back for an empty text.
    /// The pieces up to the first empty one.
    static std::optional<Texts> Split(std::string_view data, std::string_view separator);
    static std::optional<std::vector<GFString>> SplitGF(std::string_view data, std::string_view separator);
    static std::optional<Texts> SplitByLine(std::string_view data) { return Split(data, separatorline); }
    /// All pieces; "//" begins a comment too.
    static std::optional<Texts> SplitArray(std::string_view data, std::string_view separator);
    /// Lines like "name = value"; the last of a name holds.
    static std::optional<base::OrderedMap<std::string, std::string>> SplitDictionary(std::string_view data);
    /// The cells of each line, empty ones left out.
    static std::optional<std::vector<Texts>> SplitPart(std::string_view data, std::string_view separator);
    static std::optional<std::vector<Texts>> SplitConfigs(std::string_view data) { return SplitPart(data, separator); }

    /// Sections like "[item]sword[/]", as name and content, for the given names; without any section the whole text
    /// under an empty name.
    static std::vector<std::pair<std::string, std::string>> ParseSymbol(std::string_view text,
                                                                        const Texts& MarkSymbolDefine);

    /// Whether a Chinese character of Unicode's basic block begins at a UTF-16 position.
    static bool IsChineseLetter(std::string_view input, int index);
    /// Whether there is more than plain ASCII.
    static bool IsChina(std::string_view CString);
    /// Whether a character takes two bytes in GB2312.
    static bool WordsIScn(std::string_view words);
    // Whether the text begins with a character of that set.
    static bool IsGBCode(std::string_view word);
    static bool IsGBKCode(std::string_view word);
    static bool IsBig5Code(std::string_view word);
    static bool IsOnlyContainsChinese(std::string_view testStr);
};
