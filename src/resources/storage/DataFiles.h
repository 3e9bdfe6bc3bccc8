#pragma once

#include <functional>
#include <optional>
#include <string>

namespace Com::Res {

/// Reads the packed data files, "ConfigRes/Item.dat".
class DataFiles {
public:
    /// Gets the content; none when the file is missing or can't be read. It may be called inside Read.
    using Done = std::function<void(std::optional<std::string> content)>;
    using Reader = std::function<void(const std::string& path, Done done)>;

    /// From the folder of the package, unless a reader is set.
    static void Read(const std::string& path, Done done);
    /// Whoever knows of stream packs and patches. Forgotten by Statics::Reset.
    static void SetReader(Reader reader);
};

} // namespace Com::Res
