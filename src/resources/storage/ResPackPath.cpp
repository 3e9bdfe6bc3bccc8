#include "resources/storage/ResPackPath.h"

#include "base/Text.h"
#include "common/files/FileIO.h"
#include "common/files/JsonIO.h"
#include "engine/device/Web.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"

#include <algorithm>

using Utility::FileIO;
using Names = std::unordered_set<std::string>;

namespace {

base::StaticSlot<Names, base::ResetStage::Resources> totalPackList;

Names ReadNames(const std::string& path) {
    const FileIO::Lines lines = FileIO::ReadFileByLine(path, true);
    Names names;
    for (const std::string& line : lines) names.emplace(base::Trim(line));
    return names;
}

} // namespace

void ResPackPath::Records::Read(const std::string& path) {
    perRecord = Utility::JsonIO::ReadJson<RecordList>(path);
    strRecord = Utility::JsonIO::ReadJson<RecordList>(path + strCopied);
}

bool ResPackPath::Records::CheckUpdatePath(const std::string& path, const std::string& folder) const {
    if (!perRecord || !strRecord) return false;
    const auto present = perRecord->find(path);
    if (present == perRecord->end() || present->second.M == RecordInfo::MissingDigest) return false;
    const auto packaged = strRecord->find(path);
    if (packaged == strRecord->end() || packaged->second.M != present->second.M) return true;
    // Where only the sizes differ, one of them may be wrong.
    return !packaged->second.IsSame(present->second) && FileIO::FileExists(AssetsPath::PrivatePath(folder + path));
}

void ResPackPath::Init(CallBack callBack) {
    try {
        WaitReadRecord();
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogErrorFormat("Exception：{0}", error.what());
    }
    callBack();
}

void ResPackPath::WaitReadRecord() {
    const std::string folder = AssetsPath::PrivatePath(AssetsPath::RECORD);
    dataRecords_.Read(folder + AssetsPath::DATA_MANIFEST);
    resRecords_.Read(folder + AssetsPath::RES_MANIFEST);
    const std::string firstPackPath = AssetsPath::PrivatePath(AssetsPath::FIRST_PACK_LIST);
    if (firstPackList.empty() && FileIO::FileExists(firstPackPath)) firstPackList = ReadNames(firstPackPath);
    const std::string totalPackPath = AssetsPath::PrivatePath(AssetsPath::TOTAL_PACK_LIST);
    if (FileIO::FileExists(totalPackPath)) totalPackList.Get() = ReadNames(totalPackPath);
    if (GameConfig::PackMod() == PACK_MOD::FIRST_PACK) CheckLists();
}

void ResPackPath::CheckLists() {
    using ClientLogic::Debug;
    const auto unknown = std::ranges::find_if(firstPackList, [](const std::string& name) {
        return name.starts_with(AssetsPath::ASSET_BUNDLES) && !isHaveAsset(name);
    });
    // An update may have taken out of the game what the package still holds.
    if (unknown != firstPackList.end() && !dataRecords_.CheckUpdatePath(AssetsPath::TOTAL_PACK_LIST)) {
        Debug::LogErrorFormat("{0} is damaged and not heeded: it lacks {1}", AssetsPath::TOTAL_PACK_LIST, *unknown);
        totalPackList.Get().clear();
    }
    for (const auto& entry : dataRecords_.strRecord.value_or(RecordList()))
        if (!firstPackList.contains(entry.first) && FileIO::FileExists(GetPackagedPath(entry.first)))
            return Debug::LogErrorFormat("{0} is damaged: it lacks {1}, which the package holds",
                                         AssetsPath::FIRST_PACK_LIST, entry.first);
}

void ResPackPath::InitFirstPackList(CallBack callBack) {
    if (GameConfig::PackMod() != PACK_MOD::FIRST_PACK) return callBack();
    const std::string path = AssetsPath::PrivatePath(AssetsPath::FIRST_PACK_LIST);
    if (FileIO::FileExists(path)) {
        firstPackList = ReadNames(path);
        return callBack();
    }
    const std::string url = GetPackagedPath(AssetsPath::FIRST_PACK_LIST);
    const auto answer = [this, url, callBack](const base::Variant&, engine::WebRequest* www) {
        base::Guard("first-pack list", [&] { OnFirstPackList(url, www); });
        callBack();
    };
    Com::Res::Loader::Instance()->StartLoad(url, Com::Res::Loader::CallBack::Guarded(this, answer));
}

void ResPackPath::OnFirstPackList(const std::string& url, engine::WebRequest* www) {
    if (!www || !www->Error().empty()) return;
    std::string text(base::Trim(www->Bytes()));
    if (AssetsPath::IsEncryptPath(url)) text = AssetsPath::DecryptionString(text);
    for (const std::string& line : base::Split(text, "\n")) firstPackList.emplace(base::TrimChars(line, "\r"));
}

std::string ResPackPath::GetDataUpdatePath(const std::string& path) const {
    // Tables point into pools that an update replaces together with them. No record shows that a table was replaced,
    // when it differs only in the middle.
    const bool isTable = path.starts_with(AssetsPath::CONFIG_RES);
    return Choose(dataRecords_.CheckUpdatePath(path) || (isTable && FileIO::FileExists(AssetsPath::PrivatePath(path))),
                  path);
}

std::string ResPackPath::GetResUpdatePath(const std::string& path) const {
    return Choose(resRecords_.CheckUpdatePath(path, AssetsPath::ASSET_BUNDLES), AssetsPath::ASSET_BUNDLES + path);
}

std::string ResPackPath::Choose(bool isUpdated, const std::string& path) const {
    const PACK_MOD mod = GameConfig::PackMod();
    const bool isPackaged =
        mod == PACK_MOD::TOTAL_PACK || (mod == PACK_MOD::FIRST_PACK && firstPackList.contains(path));
    return isPackaged && !isUpdated ? GetPackagedPath(path) : AssetsPath::PrivatePath(path);
}

std::string ResPackPath::GetPackagedPath(const std::string& path) {
    // The first folder and the rest are named apart from each other.
    const std::size_t name = path.find('/') + 1;
    std::string stored = AssetsPath::PackPath() + AssetsPath::GetNewPath(AssetsPath::PlatformPath());
    if (name > 0) stored += AssetsPath::GetNewPath(path.substr(0, name));
    return stored + AssetsPath::GetNewPath(path.substr(name));
}

bool ResPackPath::isHaveAsset(const std::string& resID) {
    const Names* names = totalPackList.Peek();
    return !names || names->empty() || names->contains(resID);
}
