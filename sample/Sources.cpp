/*
 * Reads the files below a folder into memory, keyed by relative path with forward slashes on each
 * platform, and throws rather than leave out one that can't be read.
 */
#include "sample/Sources.h"

#include "base/Error.h"

namespace sample {

namespace {

/// As ".Hud.lua.swp", "Hud.lua~" and "#Hud.lua#", and all in a hidden folder.
bool IsLeftover(const std::string& name) {
    // The slash in front lets a hidden name at the very start match as well: ".git/config" is
    // searched as "/.git/config".
    return ("/" + name).find("/.") != std::string::npos || name.ends_with('~') || name.ends_with('#');
}

} // namespace

std::map<std::string, std::string> ReadSources(const base::Path& folder) {
    std::map<std::string, std::string> files;
    if (!std::filesystem::exists(folder)) return files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string name = entry.path().lexically_relative(folder).generic_string();
        if (!entry.is_regular_file() || IsLeftover(name)) continue;
        auto content = base::ReadFile(entry.path());
        if (!content) throw base::InvalidOperation("can't read " + entry.path().string());
        files.emplace(name, std::move(*content));
    }
    return files;
}

} // namespace sample
