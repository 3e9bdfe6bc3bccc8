#include "update/InstalledFiles.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "common/files/JsonIO.h"
#include "engine/device/Preferences.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/RecordInfo.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/ResCopyManager.h"
#include "update/patch/TailPacks.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>
#include <array>
#include <unordered_set>

using ClientLogic::Debug;
using Com::Res::PackResourceManager;

namespace {

// What the client knows of its installed files, besides the records of their versions. All but the first and the last
// lie in "Record/".
//
// state                  | what it tells              | written by             | read by       | when missing
// -----------------------+----------------------------+------------------------+---------------+----------------------
// ResVersion.txt         | the version of all files   | copies; updates, last  | starts        | the package is copied
// CopiedPackage.txt (1)  | the package's versions     | copies, first          | starts        | an older program
// CopyRecord.txt (1)     | how lists and tables are   | copies, last; updates  | starts        | the package is copied
// UpdatedBundles.txt (2) | the bundles of updates     | copies, last; updates  | starts        | the package is copied
// Updating.txt           | the version on its way     | updates, first; copies | both          | the records are true
// Renewed.txt            | what has been fetched anew | failed starts          | failed starts | that may help
// the preference (3)     | all tail packs are there   | scripts                | scripts       | logins look for them
//
// (1) Where both are missing, somebody else has installed the files, and they stay.
// (2) To a small package, whose records also name those that have yet to come.
// (3) Starts and copies take it away when some have to come again.
const std::string PackageName = std::string(AssetsPath::RECORD) + "CopiedPackage.txt";
const std::string SealName = std::string(AssetsPath::RECORD) + "CopyRecord.txt";
const std::string BundleList = std::string(AssetsPath::RECORD) + "UpdatedBundles.txt";
/// The version of the update, and a line of its own for what else there is to know.
const std::string UpdateMark = std::string(AssetsPath::RECORD) + "Updating.txt";
constexpr std::string_view HalfPack = "\npatch pack", OldBundles = "\nbundles beside a new copy";
const std::string RenewalName = std::string(AssetsPath::RECORD) + "Renewed.txt";
constexpr std::string_view InVain = "\nin vain";
constexpr const char* TailPacksNoted = "DownloadTailPackComplete";

base::Path Folder() { return AssetsPath::PrivatePath(); }

std::string SizeOf(const base::Path& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    return error ? std::string() : std::to_string(size);
}

bool IsUnreadable(const base::Path& path) {
    std::error_code error;
    return std::filesystem::exists(std::filesystem::symlink_status(path, error)) &&
           !std::filesystem::is_directory(path, error) && !base::ReadFile(path);
}

std::string InstalledVersion() {
    return std::string(base::Trim(base::ReadFile(Folder() / AssetsPath::RES_VERSION).value_or("")));
}

/// By which a renewal is remembered: when the server has gone back from a version that doesn't start, another one
/// helps.
std::string VersionsAtHand() { return InstalledVersion() + " " + ServerConfig::ServerResVersion.Get(); }
/// What the last renewal is remembered by, when it was for those. The server's one may be unknown.
std::string RenewedVersions() {
    const std::string versions = VersionsAtHand(), note = base::ReadFile(Folder() / RenewalName).value_or("");
    const std::string renewed = note.substr(0, note.find('\n'));
    const bool isSame = versions.ends_with(' ') ? renewed.starts_with(versions) : renewed == versions;
    return isSame && !versions.starts_with(' ') ? renewed : "";
}

std::string ReadMark() { return base::ReadFile(Folder() / UpdateMark).value_or(""); }

bool IsPackaged(const std::string& name) { return std::filesystem::exists(ResPackPath::GetPackagedPath(name)); }

/// Empty when the package doesn't tell it.
std::string ReadPackaged(const std::string& name) try {
    const std::string path = ResPackPath::GetPackagedPath(name);
    const std::string text(base::Trim(base::ReadFile(path).value_or("")));
    return AssetsPath::IsEncryptPath(path) ? AssetsPath::DecryptionString(text) : text;
} catch (const std::exception&) { // it can't be deciphered
    return {};
}

/// Of the program and of its resources. Empty when the package doesn't tell them.
std::string PackageVersion() {
    std::string versions;
    for (const char* name : {AssetsPath::APP_VERSION, AssetsPath::RES_VERSION}) {
        const std::string version = ReadPackaged(name);
        if (!ResCopyManager::IsVersion(version)) return {};
        versions += version + "\n";
    }
    return versions;
}

/// Whether this program has begun to copy a package, which it notes first; also when nobody can tell. Other files have
/// been installed by somebody else, and nobody knows which there should be: their versions suffice.
bool HasCopied() {
    std::error_code error;
    return std::ranges::any_of(std::array{PackageName, SealName}, [&](const std::string& name) {
        return std::filesystem::exists(Folder() / name, error) || error;
    });
}

/// Whether the package is the one that was copied last.
bool IsCopied() {
    const std::string present = PackageVersion();
    if (present.empty()) return true;
    if (const auto copied = base::ReadFile(Folder() / PackageName)) return *copied == present;
    // Earlier programs haven't noted it.
    return std::ranges::all_of(std::array{AssetsPath::DATA_MANIFEST, AssetsPath::RES_MANIFEST}, [](const char* file) {
        const std::string record = std::string(AssetsPath::RECORD) + file;
        return ReadPackaged(record) ==
               base::Trim(base::ReadFile(Folder() / (record + ResPackPath::strCopied)).value_or(""));
    });
}

/// The files of a private folder, by their names below the platform's one.
std::vector<std::string> FilesOf(const char* folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator file(Folder() / folder, error), end; !error && file != end;
         file.increment(error))
        if (std::error_code ignored; file->is_regular_file(ignored))
            names.push_back(file->path().lexically_relative(Folder()).generic_string());
    return names;
}

/// Of a file that is still arriving, or was when the program ended.
bool IsPart(const std::string& name) { return name.ends_with(UpdateFiles::PartSuffix) || name.ends_with(".tail"); }

/// The tail packs are: gigabytes that no update brings again. Their list may be lost, so only their heads tell.
bool IsArchive(const base::Path& path) try {
    PackResourceManager::ReadHead(path.string());
    return true;
} catch (const std::exception&) {
    return false;
}

/// The bundles that updates have brought one by one.
std::vector<std::string> SingleBundles() {
    std::vector<std::string> names = FilesOf(AssetsPath::ASSET_BUNDLES);
    std::erase_if(names, [](const std::string& name) { return IsPart(name) || IsArchive(Folder() / name); });
    return names;
}

bool HasTailPacksNoted() { return engine::Preferences::Get().GetInt(TailPacksNoted) != 0; }
void LookForTailPacks() { engine::Preferences::Get().SetInt(TailPacksNoted, 0); }

bool IsSmallPackage() { return GameConfig::PackMod() == PACK_MOD::FIRST_PACK; }

std::unordered_set<std::string> ReadBundleList() {
    const auto lines = base::SplitLines(base::ReadFile(Folder() / BundleList).value_or(""));
    return {lines.begin(), lines.end()};
}

/// The lines of the seal: "Record/ResManifest.json.copy=1234+digest".
std::vector<std::pair<std::string, RecordInfo>> ReadSeal() {
    std::vector<std::pair<std::string, RecordInfo>> files;
    for (const std::string& line : base::SplitLines(base::ReadFile(Folder() / SealName).value_or(""))) {
        const std::size_t sign = line.rfind('='), plus = line.find('+', sign);
        if (sign == std::string::npos) continue;
        const std::string digest = plus == std::string::npos ? "" : line.substr(plus + 1);
        files.emplace_back(line.substr(0, sign), RecordInfo{digest, line.substr(sign + 1, plus - sign - 1)});
    }
    return files;
}

/// The tables that updates have brought are sealed, too: by the records, many of them could be the package's.
bool WriteSeal(std::vector<std::string> names) {
    std::erase_if(
        names, [](const std::string& name) { return name.starts_with(AssetsPath::CONFIG_RES) || name == BundleList; });
    if (IsSmallPackage()) {
        if (!UpdateFiles::WritePrivate(BundleList, base::Join(SingleBundles(), "\n"))) return false;
        names.push_back(BundleList);
    }
    for (std::string& table : FilesOf(AssetsPath::CONFIG_RES))
        if (!table.ends_with(UpdateFiles::PartSuffix)) names.push_back(std::move(table));
    std::string lines;
    for (const std::string& name : names) {
        const std::string size = SizeOf(Folder() / name);
        lines += name + "=" + size;
        base::Guard("seal", [&] {
            if (!size.empty()) lines += "+" + UpdateFiles::GetFileMD5((Folder() / name).string()).value_or("");
        });
        lines += "\n";
    }
    return UpdateFiles::WritePrivate(SealName, lines);
}
/// Seals the files that were sealed before, as they are now.
bool RenewSeal() {
    std::vector<std::string> names;
    for (const auto& file : ReadSeal()) names.push_back(file.first);
    return names.empty() || WriteSeal(std::move(names));
}

class Checker {
public:
    bool Run() {
        // Nothing in them is worth a start.
        for (const char* name :
             {AssetsPath::GAME_CONFIG, AssetsPath::TAIL_PACK_LIST, AssetsPath::SPLIT_TAIL_PACK_RECORD})
            if (IsUnreadable(folder_ / name)) Drop(name, "it can't be read");
        if (IsSmallPackage() && HasTailPacksNoted() && !TailPacks::AreThere()) LookForTailPacks();
        const auto config = base::ReadFile(folder_ / AssetsPath::GAME_CONFIG);
        if (config && (config->empty() || config->find('\0') != std::string::npos))
            Drop(AssetsPath::GAME_CONFIG, "it holds no text");
        if (SizeOf(folder_ / AssetsPath::APP_VERSION).empty() && SizeOf(folder_ / AssetsPath::RES_VERSION).empty())
            return false; // the first start
        for (const char* name : {AssetsPath::APP_VERSION, AssetsPath::RES_VERSION}) {
            const auto version = base::ReadFile(folder_ / name);
            if (!version)
                Miss(name);
            else if (!ResCopyManager::IsVersion(base::Trim(*version)))
                Drop(name, "it holds no version");
        }
        if (isWhole_ && !HasCopied()) return true;
        if (!base::ReadFile(folder_ / SealName).value_or("").ends_with('\n')) Miss(SealName); // or its end
        for (const auto& [name, info] : ReadSeal()) {
            if (info.S.empty() && IsPackaged(name)) Miss(name); // it has come with the expansion file
            if (!info.S.empty()) CheckFile(name, info, true, UpdateFiles::FindDifference); // the client has measured it
        }
        const auto isOnItsWay = [&](const std::string& name) {
            return IsSmallPackage() && name.starts_with(AssetsPath::ASSET_BUNDLES) && !bundles_.contains(name) &&
                   !IsPackaged(name);
        };
        for (const auto& [name, info] : ListUpdated()) CheckFile(name, info, !isOnItsWay(name));
        const bool isWhole = isWhole_; // without the others nothing is lacking
        // Beside a new copy they may be newer than it, and the next update wants to find them.
        if (ReadMark().ends_with(OldBundles)) return isWhole;
        bool isLost = false;
        for (const auto& [name, info] : spares_) {
            CheckFile(name, info, false);
            isLost |= bundles_.contains(name) && !IsPackaged(name) && SizeOf(folder_ / name).empty();
        }
        // A small package only names it, and the tail packs may have an older one. The next start needn't look again.
        if (isLost) LookForTailPacks();
        if (isLost && isWhole) RenewSeal();
        return isWhole;
    }

    /// The files that updates have brought.
    RecordList ListUpdated() {
        RecordList updated;
        const std::string record = AssetsPath::RECORD;
        ListUpdated("", record + AssetsPath::DATA_MANIFEST, updated);
        ListUpdated(AssetsPath::ASSET_BUNDLES, record + AssetsPath::RES_MANIFEST, updated);
        return updated;
    }

private:
    void ListUpdated(const std::string& folder, const std::string& record, RecordList& updated) {
        if (!IsPackaged(record) && SizeOf(folder_ / record).empty()) return; // no copy would bring it
        const RecordList packaged = !IsPackaged(record) ? RecordList() : Read(record + ResPackPath::strCopied);
        for (const auto& [name, info] : Read(record)) {
            const std::string file = folder + name;
            if (!base::SafeJoin(folder_ / folder, name) || name.ends_with('/')) continue; // the folder itself, or worse
            // The client writes the versions in its own way.
            if (file == AssetsPath::APP_VERSION || file == AssetsPath::RES_VERSION) continue;
            const auto original = packaged.find(name);
            if (original != packaged.end() && original->second.M == info.M) {
                // Where only the sizes differ, one of them may be wrong.
                if (!original->second.IsSame(info) || bundles_.contains(file) || file == AssetsPath::GAME_CONFIG ||
                    file == AssetsPath::LOGO_VIDEO)
                    spares_.emplace(file, info);
                continue;
            }
            if (info.M != RecordInfo::MissingDigest) updated.emplace(file, info);
        }
    }

    using Comparison = std::string (*)(const std::string& path, const RecordInfo& info);
    void CheckFile(const std::string& name, RecordInfo info, bool isNeeded,
                   Comparison compare = UpdateFiles::FindDamage) try {
        const auto path = base::SafeJoin(folder_, name);
        if (!path) return;
        if (std::filesystem::is_directory(*path)) return Drop(name, "it is a folder");
        if (!std::filesystem::exists(*path)) return isNeeded ? Miss(name) : void();
        constexpr std::size_t digestLength = 32;
        if (info.M.size() != digestLength) info.M.clear(); // the record of a tool that made none
        const std::string damage = isUpdating_ ? "" : compare(path->string(), info);
        if (!damage.empty()) Drop(name, damage);
    } catch (const std::exception& error) { // the disk doesn't give it back
        Drop(name, error.what());
    }

    RecordList Read(const std::string& name) {
        const auto text = base::ReadFile(folder_ / name);
        if (!text) {
            Miss(name);
            return {};
        }
        try {
            if (!text->empty()) return Utility::JsonIO::ToObject<RecordList>(*text).value_or(RecordList());
            Drop(name, "it is empty");
        } catch (const std::exception&) {
            Drop(name, "it is no whole record");
        }
        return {};
    }

    void Miss(const std::string& name) {
        Debug::LogWarning("The private storage lacks ", name);
        isWhole_ = false;
    }
    void Drop(const std::string& name, const std::string& reason) {
        Debug::LogWarning("The private file ", name, " is damaged and dropped: ", reason);
        UpdateFiles::MakeRoom(folder_ / name);
        std::error_code ignored;
        std::filesystem::remove(folder_ / name, ignored);
        isWhole_ = false;
    }

    const base::Path folder_ = Folder();
    /// Or a copy was never finished: the records say nothing of the files.
    const bool isUpdating_ = InstalledFiles::IsCutOff() || InstalledVersion().empty();
    const std::unordered_set<std::string> bundles_ = ReadBundleList();
    RecordList spares_; // of updates, but the same as the package's. The client prefers them all the same
    bool isWhole_ = true;
};

} // namespace

std::string InstalledFiles::PackagedVersion() { return ReadPackaged(AssetsPath::APP_VERSION); }

void InstalledFiles::BeginCopy() {
    Utility::FileIO::DeleteDir((Folder() / AssetsPath::CONFIG_RES).string());
    std::error_code ignored;
    if (std::filesystem::exists(Folder() / SealName, ignored)) // before the first copy there was no update
        for (const char* name : {AssetsPath::GAME_CONFIG, AssetsPath::LOGO_VIDEO})
            std::filesystem::remove(Folder() / name, ignored);
    else
        UpdateFiles::WritePrivate(PackageName, PackageVersion()); // until it is sealed, each start copies
    if (!SingleBundles().empty()) UpdateFiles::WritePrivate(UpdateMark, std::string(OldBundles));
}

bool InstalledFiles::Seal(std::vector<std::string> names) {
    if (HasTailPacksNoted()) LookForTailPacks(); // they may be older than this package
    names.push_back(PackageName);
    return UpdateFiles::WritePrivate(PackageName, PackageVersion()) && WriteSeal(std::move(names));
}

void InstalledFiles::BeginUpdate(const std::string& version, Way way) {
    // The client reads what differs from the package's records, which somebody else may not have installed.
    for (const char* file : {AssetsPath::DATA_MANIFEST, AssetsPath::RES_MANIFEST}) {
        const std::string record = std::string(AssetsPath::RECORD) + file, copy = record + ResPackPath::strCopied;
        if (IsPackaged(record) && !Utility::FileIO::FileExists(AssetsPath::PrivatePath(copy)))
            UpdateFiles::WritePrivate(copy, ReadPackaged(record));
    }
    // The mark names the version that ends it, unless that is there already: the server may want all files compared.
    std::string mark = version == InstalledVersion() ? "" : version;
    if (way == Way::PatchPack) mark += HalfPack;
    if ((!IsUpdating() || ReadMark() != mark) && !UpdateFiles::WritePrivate(UpdateMark, mark))
        throw base::InvalidOperation("the private storage can't be written");
}

bool InstalledFiles::EndUpdate() {
    if (!IsUpdating()) return true;
    std::error_code ignored; // an update may have brought other lists of the packs
    return RenewSeal() && std::filesystem::remove(Folder() / UpdateMark, ignored);
}

bool InstalledFiles::IsUpdating() {
    std::error_code ignored;
    return std::filesystem::is_regular_file(Folder() / UpdateMark, ignored);
}

bool InstalledFiles::IsCutOff() { return IsUpdating() && !ReadMark().ends_with(OldBundles); }

bool InstalledFiles::IsUpdatingTo(const std::string& version) {
    const std::string mark = ReadMark();
    return !version.empty() && mark.substr(0, mark.find('\n')) == version;
}

bool InstalledFiles::HasHalfPack() { return ReadMark().ends_with(HalfPack); }

void InstalledFiles::DropOldBundles() {
    if (!ReadMark().ends_with(OldBundles)) return;
    std::error_code ignored;
    for (const std::string& name : SingleBundles()) std::filesystem::remove(Folder() / name, ignored);
    std::filesystem::remove(Folder() / UpdateMark, ignored);
}

bool InstalledFiles::Renew() {
    if (!RenewedVersions().empty()) return false;
    const std::string versions = VersionsAtHand();
    DropUpdates();
    UpdateFiles::WritePrivate(RenewalName, versions); // a full disk has room for it by now
    ResPackPath::Instance()->ForgetFirstPackList();
    PackResourceManager::DropDamaged();
    return true;
}

void InstalledFiles::EndRenewal(bool hasHelped) {
    if (!hasHelped) {
        const std::string renewed = RenewedVersions();
        UpdateFiles::WritePrivate(RenewalName, (renewed.empty() ? VersionsAtHand() : renewed) + std::string(InVain));
    } else if (const auto renewed = base::ReadFile(Folder() / RenewalName); renewed && !renewed->ends_with(InVain)) {
        std::error_code ignored;
        std::filesystem::remove(Folder() / RenewalName, ignored);
    }
}

bool InstalledFiles::KeepDownloads() {
    std::error_code ignored;
    std::filesystem::remove(Folder() / AssetsPath::RES_VERSION, ignored); // without it, each start copies
    // Only a whole copy brings the seal again.
    return std::filesystem::remove(Folder() / SealName, ignored) && !FilesOf(AssetsPath::ASSET_BUNDLES).empty();
}

void InstalledFiles::DropUpdates() {
    std::error_code ignored;
    std::filesystem::remove(Folder() / AssetsPath::RES_VERSION, ignored); // first: without it, each start copies
    for (const auto& file : Checker().ListUpdated())
        if (const auto path = base::SafeJoin(Folder(), file.first)) std::filesystem::remove(*path, ignored);
    for (const std::string& name : SingleBundles()) std::filesystem::remove(Folder() / name, ignored);
    Utility::FileIO::DeleteDir((Folder() / AssetsPath::CONFIG_RES).string());
    std::filesystem::remove(Folder() / AssetsPath::GAME_CONFIG, ignored);
    std::filesystem::remove(Folder() / UpdateMark, ignored);
}

bool InstalledFiles::Check() try {
    // The next update may want others.
    std::error_code ignored;
    for (const std::string& name : FilesOf(""))
        if (IsPart(name)) std::filesystem::remove(Folder() / name, ignored);
    // The program may have ended between the last two steps of an update.
    if (IsUpdatingTo(InstalledVersion())) EndUpdate();
    if (!Checker().Run()) return false;
    const bool isCopied = !HasCopied() || IsCopied();
    if (!isCopied) Debug::LogWarning("There is another package than the one that was copied");
    return isCopied;
} catch (const std::exception& error) {
    Debug::LogWarning("The private storage can't be checked: ", error.what());
    return false;
}
