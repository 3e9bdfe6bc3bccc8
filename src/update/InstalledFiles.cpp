#include "update/InstalledFiles.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/JsonIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/RecordInfo.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/ResCopyManager.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>

using ClientLogic::Debug;

namespace {

const std::string SealName = std::string(AssetsPath::RECORD) + "CopyRecord.txt";
const std::string UpdateMark = std::string(AssetsPath::RECORD) + "Updating.txt";

base::Path Folder() { return AssetsPath::persistentDataPath() + AssetsPath::PlatformPath(); }

std::string SizeOf(const base::Path& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    return error ? std::string() : std::to_string(size);
}

std::string InstalledVersion() {
    return std::string(base::Trim(base::ReadFile(Folder() / AssetsPath::RES_VERSION).value_or("")));
}

bool IsPackaged(const std::string& name) { return std::filesystem::exists(ResPackPath::GetPackagedPath(name)); }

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

class Checker {
public:
    bool Run() {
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
        if (!std::filesystem::is_regular_file(folder_ / SealName)) Miss(SealName);
        for (const auto& [name, info] : ReadSeal()) {
            if (info.S.empty() && IsPackaged(name)) Miss(name); // it has come with the expansion file
            if (!info.S.empty()) CheckFile(name, info, true);
        }
        // What the package lacks, too, may still be on its way.
        for (const auto& [name, info] : ListUpdated()) CheckFile(name, info, IsPackaged(name));
        return isWhole_;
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
            const auto original = packaged.find(name);
            if (original != packaged.end() && original->second.M == info.M) continue;
            const std::string file = folder + name;
            // The client writes the versions in its own way.
            if (file == AssetsPath::APP_VERSION || file == AssetsPath::RES_VERSION) continue;
            if (info.M != InstalledFiles::MissingDigest) updated.emplace(file, info);
        }
    }

    void CheckFile(const std::string& name, RecordInfo info, bool isNeeded) {
        const auto path = base::SafeJoin(folder_, name);
        if (!path) return;
        if (std::filesystem::is_directory(*path)) return Drop(name, "it is a folder");
        if (!std::filesystem::exists(*path)) return isNeeded ? Miss(name) : void();
        constexpr std::size_t digestLength = 32;
        if (info.M.size() != digestLength) info.M.clear(); // the record of a tool that made none
        const std::string difference = isUpdating_ ? "" : UpdateFiles::FindDifference(path->string(), info);
        if (!difference.empty()) Drop(name, difference);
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
    const bool isUpdating_ = InstalledFiles::IsUpdating();
    bool isWhole_ = true;
};

} // namespace

bool InstalledFiles::Seal(const std::vector<std::string>& names) {
    std::string lines;
    for (const std::string& name : names) {
        const std::string size = SizeOf(Folder() / name);
        lines += name + "=" + size;
        if (!size.empty()) lines += "+" + UpdateFiles::GetFileMD5((Folder() / name).string()).value_or("");
        lines += "\n";
    }
    return UpdateFiles::WritePrivate(SealName, lines);
}

void InstalledFiles::BeginUpdate() {
    // The mark names the version that ends it, unless that is there already: the server may want all files compared.
    const std::string target = ServerConfig::ServerResVersion.Get();
    const std::string mark = target == InstalledVersion() ? "" : target;
    if (base::ReadFile(Folder() / UpdateMark) != mark && !UpdateFiles::WritePrivate(UpdateMark, mark))
        throw base::InvalidOperation("the private storage can't be written");
}

bool InstalledFiles::EndUpdate() {
    if (!IsUpdating()) return true;
    std::vector<std::string> names; // an update may have brought other lists of the packs
    for (const auto& file : ReadSeal()) names.push_back(file.first);
    std::error_code ignored;
    return (names.empty() || Seal(names)) && std::filesystem::remove(Folder() / UpdateMark, ignored);
}

void InstalledFiles::Renew() {
    std::error_code ignored;
    for (const auto& file : Checker().ListUpdated())
        if (const auto path = base::SafeJoin(Folder(), file.first)) std::filesystem::remove(*path, ignored);
    std::filesystem::remove(Folder() / AssetsPath::RES_VERSION, ignored);
    ResPackPath::Instance()->ForgetFirstPackList();
    Com::Res::PackResourceManager::DropDamaged();
}

bool InstalledFiles::IsUpdating() { return std::filesystem::is_regular_file(Folder() / UpdateMark); }

bool InstalledFiles::Check() {
    // The program may have ended between the last two steps of an update.
    const auto mark = base::ReadFile(Folder() / UpdateMark);
    if (mark && !mark->empty() && *mark == InstalledVersion()) EndUpdate();
    return Checker().Run();
}
