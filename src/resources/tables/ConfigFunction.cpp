/*
 * Turns the text of config tables into typed values and finds and reads the files that hold it.
 * Most combined cells go through ReadCell, which cuts them at NUMBER_COMBINE, and ReadEach, which
 * gathers what a reading function accepts; vectors go through ReadVector. For files, TableFiles
 * collects the paths, ReadTable decodes the text, and LinesOf or CellsOf drop the remarks. Many
 * functions return null for no values, so callers must test for it.
 */
#include "resources/tables/ConfigFunction.h"

#include "base/Files.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/files/FileEncoder.h"
#include "common/text/Convert.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"

#include <bit>
#include <fnmatch.h>

namespace {

namespace fs = std::filesystem;
using Texts = std::vector<std::string>;
using namespace Utility;

/// The values of all pieces that `read` understands; none when there is no such piece.
template<class T, class F>
base::SharedArray<T> ReadEach(const std::vector<std::string_view>& pieces, F&& read) {
    auto array = std::make_shared<std::vector<T>>();
    for (const std::string_view piece : pieces)
        if (const std::optional<T> value = read(piece)) array->push_back(*value);
    // An empty list becomes null, so an array from here has at least one element.
    return array->empty() ? nullptr : array;
}
// The whole cell is compared before it is cut, so UNEFFECTIVE_WORD as one piece among others has
// no special meaning.
template<class T, class F>
base::SharedArray<T> ReadCell(std::string_view cell, F&& read) {
    if (cell == ConfigFunction::UNEFFECTIVE_WORD) return nullptr;
    return ReadEach<T>(base::SplitAny(cell, ConfigFunction::NUMBER_COMBINE), read);
}

/// Stores the numbers up to the first failure; false unless there are exactly so many.
template<std::size_t N>
bool ReadComponents(std::string_view text, std::array<float, N>& components) {
    const auto pieces = base::SplitAny(text, ",()");
    // Tested before anything is stored: for three components "1,2" changes nothing, while "1,2,x"
    // leaves 1 and 2 behind.
    if (pieces.size() != N) return false;
    for (std::size_t i = 0; i < N; ++i) {
        const auto number = base::ParseFloat(pieces[i]);
        if (!number) return false;
        components[i] = *number;
    }
    return true;
}
// All or nothing, unlike ReadComponents: after "1,2,x" the point is a default one, without the 1
// and 2.
template<class V>
bool ReadVector(std::string_view text, V& point) {
    // The count follows from the type, which must therefore consist of floats alone: 12 bytes make
    // 3 components of 4 bytes.
    std::array<float, sizeof(V) / sizeof(float)> components{};
    const bool isWhole = ReadComponents(text, components);
    point = isWhole ? std::bit_cast<V>(components) : V();
    return isWhole;
}

// Wraps the result so that ReadEach drops a bad vector instead of storing a default one.
std::optional<base::Vec3> ReadVector3(std::string_view text) {
    base::Vec3 point;
    if (!ConfigFunction::TryGetVector3(text, point)) return {};
    return point;
}

/// Sorted, because folders list their files in any order.
Texts FilesIn(const std::string& folder, const std::string& pattern, bool isDeep) {
    Texts files;
    const auto add = [&](const fs::directory_entry& entry) {
        // The pattern is held against the file name alone, not the path, and upper and lower case
        // differ.
        if (entry.is_regular_file() && fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0)
            files.push_back(entry.path());
    };
    // Both iterators throw when the folder can't be opened, so callers check first that it is one.
    if (isDeep)
        for (const auto& entry : fs::recursive_directory_iterator(folder)) add(entry);
    else
        for (const auto& entry : fs::directory_iterator(folder)) add(entry);
    std::sort(files.begin(), files.end());
    return files;
}

// A folder stands for the .txt files at any depth below it, a single file for itself whatever its
// extension, and a missing path for an empty list.
Texts TableFiles(const std::string& path) {
    std::error_code ignored;
    if (fs::is_directory(path, ignored)) return FilesIn(path, "*.txt", true);
    return fs::exists(path, ignored) ? Texts{path} : Texts();
}

// Throws for a file that exists but can't be read; a missing path has been sorted out by
// TableFiles before.
std::string ReadTable(const std::string& path, bool isDetected = false) {
    const auto content = base::ReadFile(path);
    if (!content) throw base::InvalidOperation("can't read " + path);
    return (isDetected ? FileEncoder::GetEncoding(*content, {}, path) : Encoding()).Decode(*content);
}

/// The lines that count, trimmed.
Texts LinesOf(std::string_view text, bool hasSlashRemarks) {
    Texts lines;
    for (const std::string& line : base::SplitLines(text)) {
        const std::string_view trimmed = base::Trim(line);
        // Tested after trimming, so an indented remark is dropped too. GetLineFromString doesn't
        // ask for slash remarks and keeps such lines.
        if (!trimmed.empty() && !trimmed.starts_with('#') && !(hasSlashRemarks && trimmed.starts_with("//")))
            lines.emplace_back(trimmed);
    }
    return lines;
}

/// The cells of a line without those that are remarks; none without any cell.
std::optional<std::vector<std::string_view>> CellsOf(std::string_view line) {
    // The cells are views into the line, which must outlive them.
    auto cells = base::SplitAny(line, "\r\n\t");
    // Asked before the remarks are removed: a line of nothing but remarks gives an empty list, not
    // none.
    if (cells.empty()) return {};
    std::erase_if(cells, [](std::string_view cell) { return cell.starts_with('#'); });
    return cells;
}

} // namespace

ConfigFunction::Array<int> ConfigFunction::GetIntFromCombineStr(std::string_view s, std::string_view otherSplitFlag) {
    // A piece that is no number becomes 0 and keeps its place: "1,x,3" cut at "," gives 1, 0, 3.
    const auto read = [](std::string_view piece) { return std::optional(base::ParseInt32(piece).value_or(0)); };
    if (otherSplitFlag.empty()) return ReadCell<int>(s, read);
    if (s == UNEFFECTIVE_WORD) return nullptr;
    // Must stay alive until ReadEach is done, which only gets views of these strings.
    const Texts pieces = base::Split(s, otherSplitFlag, false);
    return ReadEach<int>({pieces.begin(), pieces.end()}, read);
}

bool ConfigFunction::TryConvertIntArray(std::string_view s, Array<int>& array) {
    array = nullptr;
    if (s == UNEFFECTIVE_WORD) return true;
    const auto numbers = ReadCell<int>(s, &base::ParseInt32);
    // ReadCell drops pieces that are no numbers, so the counts give them away: three pieces with
    // one unreadable leave two numbers, and the result is false with a null array.
    if (!numbers || numbers->size() != base::SplitAny(s, NUMBER_COMBINE).size()) return false;
    array = numbers;
    return true;
}

// Unreadable pieces are dropped, here and for float and double, so later values move up.
// GetIntFromCombineStr puts a 0 there instead.
ConfigFunction::Array<std::uint32_t> ConfigFunction::GetUInt32FromCombineStr(std::string_view s) {
    return ReadCell<std::uint32_t>(s, &base::ParseUInt32);
}
ConfigFunction::Array<float> ConfigFunction::GetFloatFromCombineStr(std::string_view s) {
    return ReadCell<float>(s, &base::ParseFloat);
}
ConfigFunction::Array<double> ConfigFunction::GetDoubleFromCombineStr(std::string_view s) {
    return ReadCell<double>(s, &base::ParseDouble);
}
ConfigFunction::Array<bool> ConfigFunction::GetBooltFromCombineStr(std::string_view s) {
    // Text that is no bool counts as false and keeps its place in the array.
    return ReadCell<bool>(s, [](std::string_view piece) { return std::optional(GetBoolFromStr(piece)); });
}
ConfigFunction::Array<base::ClassName> ConfigFunction::GetTypetFromCombineStr(std::string_view s) {
    return ReadCell<base::ClassName>(s, [](std::string_view piece) {
        // An unknown class leaves an empty name, so that the others keep their positions.
        const bool isKnown = base::ClassRegistry::Find(piece);
        return std::optional(base::ClassName{std::string(isKnown ? piece : std::string_view())});
    });
}

ConfigFunction::Array<std::string> ConfigFunction::GetStringFromCombineStr(std::string_view s,
                                                                           std::string_view splitFlag) {
    if (s == UNEFFECTIVE_WORD) return nullptr;
    // Not null even when there are no pieces, unlike the arrays from ReadEach.
    return std::make_shared<Texts>(base::Split(s, splitFlag, false));
}

// Cuts twice: "1,2;3" with ";" and "," gives the lists 1, 2 and 3. A piece without any value can
// add a null array, so each element needs a test.
std::vector<ConfigFunction::Array<int>> ConfigFunction::GetIntLstFromCombineStr(std::string_view line,
                                                                                std::string_view split0,
                                                                                std::string_view split1,
                                                                                std::string_view emptyFlag) {
    std::vector<Array<int>> list;
    for (const std::string& piece : base::Split(line, split0, false))
        if (piece != emptyFlag) list.push_back(GetIntFromCombineStr(piece, split1));
    return list;
}

std::vector<std::string> ConfigFunction::SplitStringWithComma(std::string_view line) {
    Texts pieces = base::Split(line, "),");
    // The cut takes the bracket along, so each piece but the last gets it back: "f(1),g(2)" falls
    // into "f(1" and "g(2)" and ends as "f(1)" and "g(2)". Comparing i + 1 avoids wrapping below
    // zero for an empty list.
    for (std::size_t i = 0; i + 1 < pieces.size(); ++i)
        if (!pieces[i].empty()) pieces[i] += ')';
    std::erase(pieces, "");
    return pieces;
}

// Text that is neither true nor false gives false; TryConvertBool can tell the two apart.
bool ConfigFunction::GetBoolFromStr(std::string_view s) {
    bool isTrue = false;
    TryConvertBool(s, isTrue);
    return isTrue;
}

bool ConfigFunction::TryConvertBool(std::string_view s, bool& b) {
    const std::string text = base::ToLower(s);
    // Only the beginning counts, in any case: "TRUE" and "10" are true, "0.5" is false. For other
    // text b becomes false and so does the result.
    b = text.starts_with('1') || text.starts_with("true");
    return b || text.starts_with('0') || text.starts_with("false");
}

// A real line break would end the table's line, so texts carry a backslash and an n instead.
std::string ConfigFunction::RepalaceTextEnter(std::string_view s) { return base::Replace(s, "\\n", "\n"); }

bool ConfigFunction::TryGetFloat3(std::string_view str, Float3& point) {
    // Starts from the old values, so a failure keeps what wasn't reached: "7,8,x" read into 1, 2,
    // 3 leaves 7, 8, 3 and returns false.
    std::array components{point._x, point._y, point._z};
    const bool isWhole = ReadComponents(str, components);
    point = {components[0], components[1], components[2]};
    return isWhole;
}

Float3 ConfigFunction::ConverToFloat3(std::string_view str) {
    Float3 point;
    // The result is ignored, so numbers before the first bad one stay in the point.
    TryGetFloat3(str, point);
    return point;
}

// After a failure the point is a default one, not what the caller had in it.
bool ConfigFunction::TryGetVector2(std::string_view str, base::Vec2& point) { return ReadVector(str, point); }
bool ConfigFunction::TryGetVector3(std::string_view str, base::Vec3& point) { return ReadVector(str, point); }
bool ConfigFunction::TryGetVector4(std::string_view str, base::Vec4& point) { return ReadVector(str, point); }

// Bad text can't be told from a real default vector here; TryGetVector2 reports it.
base::Vec2 ConfigFunction::GetVector2FromStr(std::string_view str) {
    base::Vec2 point;
    ReadVector(str, point);
    return point;
}
base::Vec3 ConfigFunction::GetVector3FromStr(std::string_view str) {
    base::Vec3 point;
    ReadVector(str, point);
    return point;
}
base::Vec4 ConfigFunction::GetVector4FromStr(std::string_view str) {
    base::Vec4 point;
    ReadVector(str, point);
    return point;
}

ConfigFunction::Array<base::Vec3> ConfigFunction::GetVector3FromCombineStr(std::string_view s) {
    // Commas and brackets already separate the components, hence the bar: "1,2,3|4,5|6,7,8" gives
    // two points, as the middle one lacks a number.
    return ReadEach<base::Vec3>(base::SplitAny(s, "|"), &ReadVector3);
}
ConfigFunction::Array<Float3> ConfigFunction::GetFloat3FromCombineStr(std::string_view s) {
    const auto vectors = GetVector3FromCombineStr(s);
    // A null result is passed on, and bad vectors are already gone.
    return vectors ? std::make_shared<std::vector<Float3>>(vectors->begin(), vectors->end()) : nullptr;
}

ConfigFunction::Array<std::string> ConfigFunction::GetLineString(const std::string& path) {
    const Texts files = TableFiles(path);
    if (files.empty()) {
        ClientLogic::Debug::LogWarning(path);
        return nullptr;
    }
    auto lines = std::make_shared<Texts>();
    // The lines of all files run together in the order of their paths, with each file's encoding
    // detected. Where a line came from is lost; GetLineStringAndFilePath keeps it.
    for (const std::string& file : files)
        for (std::string& line : LinesOf(ReadTable(file, true), true)) lines->push_back(std::move(line));
    return lines;
}

std::optional<base::OrderedMap<std::string, Texts>> ConfigFunction::GetLineStringAndFilePath(const std::string& path) {
    const Texts files = TableFiles(path);
    if (files.empty()) {
        ClientLogic::Debug::LogWarning(path);
        return {};
    }
    base::OrderedMap<std::string, Texts> lines;
    // A file without lines that count still gets its entry, with an empty list.
    for (const std::string& file : files) lines.Set(file, LinesOf(ReadTable(file), true));
    return lines;
}

ConfigFunction::Array<std::string> ConfigFunction::GetSingleStringFromFile(const std::string& path) {
    const Texts files = TableFiles(path);
    if (files.empty()) return nullptr;
    auto all = std::make_shared<Texts>();
    // The whole file goes in as one line, since CellsOf also cuts at line breaks. A remark thus
    // removes only its own cell: "#note", a tab and "value" leave "value".
    for (const std::string& file : files)
        if (const auto cells = GetSingleString(ReadTable(file))) all->insert(all->end(), cells->begin(), cells->end());
    return all;
}

Texts ConfigFunction::GetLineFromString(std::string_view s) { return LinesOf(s, false); }

ConfigFunction::Array<std::string> ConfigFunction::GetSingleString(std::string_view line) {
    const auto cells = CellsOf(line);
    if (!cells) return nullptr;
    auto texts = std::make_shared<Texts>();
    for (const std::string_view cell : *cells) texts->push_back(RemoveInvalidString(cell));
    return texts;
}

ConfigFunction::Array<float> ConfigFunction::GetSingleFloat(std::string_view line) {
    const auto cells = CellsOf(line);
    if (!cells) return nullptr;
    auto numbers = std::make_shared<std::vector<float>>();
    for (const std::string_view cell : *cells) numbers->push_back(Convert::Get<float>(cell));
    return numbers;
}

std::string ConfigFunction::RemoveInvalidString(std::string_view s) {
    // Cuts off a remark, so "Sword#old" becomes "Sword". In text with "color=#" the sign belongs
    // to a colour, and everything stays, later signs included. Without any sign the search gives
    // npos, which takes the whole text.
    return std::string(s.find("color=#") == s.npos ? s.substr(0, s.find('#')) : s);
}

ConfigFunction::Array<std::string>
ConfigFunction::GetDirectoryFileName(const std::string& path, const std::string& pattern, bool includeExtension) {
    std::error_code ignored;
    if (!fs::is_directory(path, ignored)) return nullptr;
    auto names = std::make_shared<Texts>(FilesIn(path, pattern, true));
    // The order is that of the full paths, and files of the same name in different folders each
    // appear.
    for (std::string& name : *names) {
        name.erase(0, name.rfind('/') + 1);
        // Cuts at the first dot, so "a.b.txt" becomes "a"; without a dot the minimum keeps the
        // full length.
        if (!includeExtension) name.resize(std::min(name.find('.'), name.size()));
    }
    return names->empty() ? nullptr : names;
}

ConfigFunction::Array<std::string> ConfigFunction::GetDirectoryFilePath(const std::string& path,
                                                                        const std::string& pattern) {
    std::error_code ignored;
    if (!fs::is_directory(path, ignored)) return nullptr;
    // Without a pattern only the folder itself is listed, with one also those below it. No match
    // gives an empty array here, where GetDirectoryFileName gives null.
    return std::make_shared<Texts>(pattern.empty() ? FilesIn(path, "*", false) : FilesIn(path, pattern, true));
}

// With the data folder "/game/Data", "/game/Data/ui/a.txt" becomes "Assets/ui/a.txt". A path that
// doesn't contain the folder comes back as it was.
std::string ConfigFunction::ConvertFullPathToEnginePath(std::string_view fullPath) {
    return base::Replace(fullPath, engine::Application::Get().dataFolder.string(), "Assets");
}

std::string ConfigFunction::ConvertEnginePathToFullPath(std::string_view enginePath) {
    return base::Replace(enginePath, "Assets", engine::Application::Get().dataFolder.string());
}
