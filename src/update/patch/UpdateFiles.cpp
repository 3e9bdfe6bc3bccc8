/*
 * Holds the file and request helpers that the update steps share. A new file is written at the
 * place that PlaceBeside gives and then goes through MoveIntoPlace, which clears obstacles with
 * MakeRoom just before the rename, so the old content stays until then. The comparisons all end in
 * one FindDifference over a range of bytes, be it a whole file or an entry within an archive.
 * CacheStamp and Ask serve the small text requests.
 */
#include "update/patch/UpdateFiles.h"

#include "base/Clock.h"
#include "base/Format.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "logic/support/EncryptAPI.h"
#include "logic/support/TimeAPI.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/Loader.h"

#include <algorithm>
#include <fstream>

using ClientLogic::EncryptAPI;

namespace UpdateFiles {

std::string SafePrivatePath(std::string_view folder, std::string_view name) {
    const auto path = base::SafeJoin(AssetsPath::PrivatePath(folder), name);
    if (!path) throw base::FormatError("the name " + std::string(name) + " leads out of its folder");
    return path->string();
}

/// Something other than a folder, whether it can be read or not.
static bool IsInTheWay(const base::Path& folder) {
    // The link itself is looked at first, so a dangling one counts as an obstacle, while a link to
    // a folder passes the second test.
    std::error_code ignored;
    return std::filesystem::exists(std::filesystem::symlink_status(folder, ignored)) &&
           !std::filesystem::is_directory(folder, ignored);
}

// A rename can't put a file over a folder, nor can folders be created below a file. Both obstacles
// are removed, but just inside the persistent data folder; a target elsewhere is left as it is.
void MakeRoom(const base::Path& target) {
    const std::string root = AssetsPath::persistentDataPath();
    if (!target.native().starts_with(root)) return;
    std::error_code ignored;
    if (std::filesystem::is_directory(target, ignored)) Utility::FileIO::DeleteDir(target.string());
    for (base::Path folder = target.parent_path(); folder.native().size() > root.size(); folder = folder.parent_path())
        if (IsInTheWay(folder)) std::filesystem::remove(folder, ignored);
}

base::Path PlaceBeside(const base::Path& target, std::string_view suffix) {
    std::error_code ignored;
    base::Path place = target;
    // The outermost obstacle wins, as the loop climbs and overwrites the place. If /data/a is a
    // file, the target /data/a/b/c gets the place /data/a_b_c plus the suffix, and that file can
    // stay until the new one is complete.
    for (base::Path folder = target.parent_path(); folder.has_relative_path(); folder = folder.parent_path())
        if (IsInTheWay(folder)) {
            const std::string inside = target.lexically_relative(folder).generic_string();
            place = folder.string() + "_" + base::Replace(inside, "/", "_");
        }
    std::filesystem::create_directories(place.parent_path(), ignored); // who writes there says so
    return place += suffix;
}

void MoveIntoPlace(const base::Path& aside, const base::Path& target, std::error_code& error) {
    MakeRoom(target);
    std::filesystem::create_directories(target.parent_path(), error);
    if (!error) std::filesystem::rename(aside, target, error);
}

bool WritePrivate(std::string_view name, const std::string& text) {
    const base::Path path = AssetsPath::PrivatePath(name);
    MakeRoom(path);
    return base::WriteFile(path, text);
}

// The slashes have to survive as separators: "a/b" is escaped to "a%2Fb" and then put back.
std::string EscapePath(std::string_view name) { return base::Replace(engine::Web::Escape(name), "%2F", "/"); }

/// Of a part of a file.
static std::string DigestOf(const std::string& path, std::int64_t start, std::int64_t size) {
    if (size == 0) return "d41d8cd98f00b204e9800998ecf8427e"; // some tools write that, others none
    constexpr std::int64_t window = 100;
    // Up to 100 bytes are hashed whole, beyond that just the first and last 100. For 250 bytes
    // these are 0 to 99 and 150 to 249, so the result isn't the plain MD5 of a larger file.
    std::string bytes(static_cast<std::size_t>(size > window ? 2 * window : size), '\0');
    std::ifstream file(path, std::ios::binary);
    file.seekg(start).read(bytes.data(), std::min(size, window));
    if (size > window) file.seekg(start + size - window).read(bytes.data() + window, window);
    // A short read sets the stream's fail state, so a range that runs past the end of the file
    // throws instead of hashing leftover zeros.
    if (!file) throw base::InvalidOperation(path + " can't be read");
    return base::ToLower(EncryptAPI::MD5Encrypt(bytes));
}

std::optional<std::string> GetFileMD5(const std::string& path, bool returnCRC) {
    if (!std::filesystem::is_regular_file(path)) {
        ClientLogic::Debug::LogError(path, " is not exit,please check!");
        return {};
    }
    const auto size = static_cast<std::int64_t>(std::filesystem::file_size(path));
    if (size == 0) return {};
    const std::string digest = DigestOf(path, 0, size);
    // The checksum is taken over the digest's text, not over the file's bytes.
    return returnCRC ? std::to_string(EncryptAPI::CRC(digest)) : digest;
}

// This hashes the whole file, so above 100 bytes the result isn't interchangeable with that of
// GetFileMD5. An empty file gets a value here and none there.
std::optional<std::string> GetPatchFileMD5(const std::string& path) {
    if (!std::filesystem::is_regular_file(path)) return {};
    const auto bytes = base::ReadFile(path);
    if (!bytes) throw base::InvalidOperation(path + " can't be read");
    return std::to_string(EncryptAPI::CRC(base::ToLower(EncryptAPI::MD5Encrypt(*bytes))));
}

static std::string FindDifference(const std::string& path, std::int64_t start, std::int64_t size,
                                  const RecordInfo& record) {
    // An empty digest or a size of 0 means that the record doesn't state it, and that check is
    // skipped. An empty text as the result means no difference.
    if (!record.M.empty() && DigestOf(path, start, size) != base::ToLower(record.M)) return "Check MD5 Fail";
    const std::int64_t expected = record.Size();
    return expected == 0 || expected == size ? "" : base::Format("it has {0} bytes instead of {1}", size, expected);
}

static std::int64_t SizeOf(const std::string& path) {
    return static_cast<std::int64_t>(std::filesystem::file_size(path));
}

std::string FindDifference(const std::string& path, const RecordInfo& record) {
    return FindDifference(path, 0, SizeOf(path), record);
}

std::string FindDamage(const std::string& path, const RecordInfo& record) {
    // More lenient than FindDifference: a matching digest settles it whatever the size, and
    // without a digest a file is damaged when it is too short. With 100 bytes recorded and no
    // digest, 90 are damage and 120 aren't.
    const bool isCutOff = record.M.empty() && SizeOf(path) < record.Size();
    return FindDifference(path, {record.M, isCutOff ? record.S : ""});
}

std::string FindDifference(const Com::Res::ResourceInfo& entry, const RecordInfo& record) {
    return FindDifference(entry.m_ResourcePath, entry.m_StartPos, entry.m_ResLenth, record);
}

CacheStamp::CacheStamp() : time_(ClientLogic::TimeAPI::GetTime()) {
    if (time_ == 0) time_ = static_cast<std::uint32_t>(base::Clock::UtcMilliseconds() / 1000);
}

std::string CacheStamp::operator()(const std::string& url) const {
    // The steady clock keeps the stamp from jumping when the device's time is changed. A start of
    // 1000 gives "?v=1005" after five seconds. The address mustn't have a query yet.
    const auto passed = std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now() - made_);
    return url + "?v=" + std::to_string(time_ + passed.count());
}

void Ask(const std::string& url, base::Delegate<void(const Answer&)> onAnswer) {
    Com::Res::Loader::Instance()->StartLoad(url, [url, onAnswer](const base::Variant&, engine::WebRequest* www) {
        Answer answer{url, {}, www ? www->Error() : "no request", www && www->IsMissing()};
        if (answer.error.empty()) {
            const std::string_view text = base::Trim(www->Bytes());
            // The assignment is intended: a page in place of the expected text counts as a missing
            // file, even though the request itself succeeded.
            if ((answer.isMissing = text.starts_with('<')))
                answer.error = "the answer is a page";
            else
                answer.text = text;
        }
        onAnswer(answer);
    });
}

} // namespace UpdateFiles
