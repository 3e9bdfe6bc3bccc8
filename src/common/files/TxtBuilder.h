#pragma once

#include "common/files/FileEncoder.h"

#include <optional>
#include <vector>

namespace Utility {

/// One table of text rows with cells between tabs, shared by all: read from a file, edited, and written back in the
/// file's encoding.
class TxtBuilder {
public:
    using Cells = std::vector<std::string>;

    static void Load(const std::string& path, bool isFilter);
    static std::vector<Cells>& Strs();
    /// To the file that was loaded last, or to another. Each cell ends with a tab.
    static void Export();
    static void Export(const std::string& path);

    /// The lines of a file that has carriage returns and line feeds between them, without empty ones and on request
    /// without comments. Nothing for a missing file.
    static std::optional<std::vector<std::string>> GetLineString(const std::string& path, Encoding& en, bool isFilter);
    static Cells GetSingleString(const std::string& line);
};

} // namespace Utility
