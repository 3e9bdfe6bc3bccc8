#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

using Path = std::filesystem::path;

/// The whole file; nothing when it can't be read.
std::optional<std::string> ReadFile(const Path& path);
/// Writes aside and renames, so that the file holds either its old or its new content. Folders that are missing are
/// made. False when it fails, with a warning in the log and the reason in errno.
bool WriteFile(const Path& path, std::string_view content);

/// Joins a name that came from outside (an archive, a manifest, a table) to a folder. Nothing for names that are
/// absolute, leave the folder, or hold a backslash, a colon or a NUL.
std::optional<Path> SafeJoin(const Path& folder, std::string_view name);
/// True when a name is one plain path element.
bool IsPlainFileName(std::string_view name);

} // namespace base
