#pragma once

#include "base/Delegate.h"
#include "base/Files.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/RecordInfo.h"

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// What all parts of the update know of its files: where they lie, how they are asked for, and how one is recognised.
namespace UpdateFiles {

/// The private path of a name that a server has sent. FormatError when it leads elsewhere.
std::string SafePrivatePath(std::string_view folder, std::string_view name);
/// Removes what stands in the way of a private file: a folder of its name, or a file in place of its folder.
void MakeRoom(const base::Path& target);
/// Ends the name of a file that is still arriving.
inline constexpr std::string_view PartSuffix = ".part";
/// Where a file can arrive without touching what is there: beside its place, or beside the file that stands where its
/// folder has to be. The folder is made.
base::Path PlaceBeside(const base::Path& target, std::string_view suffix = PartSuffix);
/// The file is whole, so it replaces whatever stands at its place.
void MoveIntoPlace(const base::Path& aside, const base::Path& target, std::error_code& error);
/// Replaces whatever stands at that place. False when the device refuses.
bool WritePrivate(std::string_view name, const std::string& text);
/// A name of the server's as the path of an address.
std::string EscapePath(std::string_view name);

/// The digest that all records use: the MD5 of the first and the last 100 bytes, or of all when there are no more than
/// 100, in lower case. Nothing for a file that is missing or empty; what can't be read is an exception.
std::optional<std::string> GetFileMD5(const std::string& path, bool returnCRC = false);
/// The string hash of the MD5 of the whole file. Nothing for a missing one.
std::optional<std::string> GetPatchFileMD5(const std::string& path);
/// What tells a file from the one that a record means, by the digest and size that it has. Empty when nothing does.
std::string FindDifference(const std::string& path, const RecordInfo& record);
/// What tells an archive's entry from the file that a record means. Empty when nothing does.
std::string FindDifference(const Com::Res::ResourceInfo& entry, const RecordInfo& record);
/// What is wrong with a file that should be the one. Records may state wrong sizes: only where they have no digest, a
/// size tells a file that was cut off.
std::string FindDamage(const std::string& path, const RecordInfo& record);

/// Ends an address with the server's time, or the device's as long as that isn't known, so that no cache answers. Made
/// on the main thread, which owns the server's time; usable on any.
class CacheStamp {
public:
    CacheStamp();
    std::string operator()(const std::string& url) const;

private:
    std::uint32_t time_;
    std::chrono::steady_clock::time_point made_ = std::chrono::steady_clock::now();
};

/// A short text of the update server.
struct Answer {
    std::string url;
    std::string text;       // trimmed
    std::string error;      // empty for a success. A page of HTML is none
    bool isMissing = false; // the server refuses it, or has only a page in its place
};
/// On the main thread. The answer comes in a later frame.
void Ask(const std::string& url, base::Delegate<void(const Answer&)> onAnswer);

} // namespace UpdateFiles
