/*
 * Keeps one table for the whole program together with the path and encoding it came from. Load
 * fills all three, callers edit the rows through Strs, and Export encodes the rows as they were
 * read. There is no lock, so callers on several threads must take turns.
 */
#include "common/files/TxtBuilder.h"

#include "base/Error.h"
#include "base/Files.h"
#include "base/Statics.h"
#include "base/Text.h"

namespace Utility {

namespace {

struct Table {
    std::string m_FilePath;
    // Holds for an Export before any Load; each Load replaces it.
    Encoding fileEncoding{"UTF-16LE", true};
    std::vector<TxtBuilder::Cells> Strs;
};
base::StaticSlot<Table, base::ResetStage::Base> table;

} // namespace

std::vector<TxtBuilder::Cells>& TxtBuilder::Strs() { return table.Get().Strs; }

void TxtBuilder::Load(const std::string& path, bool isFilter) {
    // Path and rows change before the file is read, so a missing file leaves an empty table that
    // still exports to the new path.
    table.Get().m_FilePath = path;
    Strs().clear();
    const auto lines = GetLineString(path, table.Get().fileEncoding, isFilter);
    if (!lines) return;
    for (const std::string& line : *lines) Strs().push_back(GetSingleString(line));
}

std::optional<std::vector<std::string>> TxtBuilder::GetLineString(const std::string& path, Encoding& en,
                                                                  bool isFilter) {
    // Reset first, so a missing file leaves the default encoding and not that of the file before.
    en = {};
    const auto content = base::ReadFile(path);
    if (!content) return {};
    en = FileEncoder::GetEncoding(*content, {}, path);
    std::vector<std::string> lines = base::Split(en.Decode(*content), "\r\n", false);
    std::erase_if(lines, [isFilter](const std::string& line) {
        // A comment may also stand in a quoted cell, hence the test for a quote before the "#". A
        // "#" further on in the line is kept.
        return line.starts_with('\n') || (isFilter && (line.starts_with('#') || line.starts_with("\"#")));
    });
    return lines;
}

TxtBuilder::Cells TxtBuilder::GetSingleString(const std::string& line) { return base::Split(line, "\t"); }

void TxtBuilder::Export() { Export(table.Get().m_FilePath); }

void TxtBuilder::Export(const std::string& path) {
    std::string text;
    for (const Cells& row : Strs()) {
        for (const std::string& cell : row) text += cell + "\t";
        text += "\r\n"; // as Load cuts them
    }
    if (!base::WriteFile(path, table.Get().fileEncoding.Encode(text)))
        throw base::InvalidOperation("can't write " + path);
}

} // namespace Utility
