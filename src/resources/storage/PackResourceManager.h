#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"

#include <string>
#include <vector>

namespace Com::Res {

/// One entry of a pack archive.
struct ResourceInfo {
    std::string m_ResourceName;
    std::string m_ResourcePath; // of the archive
    int m_StartPos = 0, m_ResLenth = 0;
    std::string m_ParentFile; // the archive's name as it was listed
};

enum class PackState { None, Complete, Fail, InPack };

/// The archives in which many bundles and data files lie in one file: stream packs, which come with the package, and
/// the split and tail packs of the download. All of them are in the private storage.
///
/// An archive begins with the width of its numbers and their count of entries, then name length, name, start and length
/// of each, up to one called "#FFEE#". All numbers are little-endian.
class PackResourceManager {
public:
    using CallBack = base::Delegate<void()>;
    /// The bytes are empty for an entry that is unknown or can't be read.
    using OnBytes =
        base::Delegate<void(const std::string& bytes, const base::Variant& param1, const base::Variant& param2)>;

    static constexpr const char* HeadDataEnd = "#FFEE#";

    struct Head {
        int count = 0; // as the archive states it
        std::vector<ResourceInfo> entries;
    };
    /// From any thread. An exception for an archive that is missing or damaged.
    static Head ReadHead(const std::string& path);

    /// Indexes the archives that "StreamPackInfo.txt" names.
    static void ReadStreamPack(const CallBack& callBack = {});
    /// Indexes the split packs, as far as they have arrived.
    static void ReadSplitPack(const CallBack& callBack = {});
    static void Init(const CallBack& callBack = {}) { ReadSplitPack(callBack); }
    /// False, and nothing indexed, for an archive that is known, missing or damaged; one that has been replaced counts
    /// as new. Of entries of the same name the last one counts.
    static bool ReadPackInfo(const std::string& readPath, const std::string& FileName, bool isStream);

    static bool IsInAssetsBundleList(const std::string& resName);
    static bool IsInStreamPackList(const std::string& resName);
    /// Null when there is none. Looks for split packs that have arrived since, if need be.
    static const ResourceInfo* GetResourceInfo(const std::string& resName, bool isStream);
    /// Calls before it returns; from inside such a call, after that has returned. Of two requests for an entry that
    /// still waits, only the later one is answered.
    static void GetAssetBundleFromPack(const std::string& resName, OnBytes callBack, bool isStream,
                                       base::Variant param1 = {}, base::Variant param2 = {});

    /// An entry of a download that turned out to be damaged, where no digest has looked.
    static void ReportDamage(const std::string& resName);
    /// Deletes the archives of those entries, so that they come again.
    static void DropDamaged();

    static void CloseStream();
    /// Forgets the packs of the download.
    static void CleanUp();

    /// Writes an archive of the files at `m_ResourcePath` under their names, and notes in each item where it lies.
    /// Calls back only when that has worked.
    static PackState StartPackResource(std::vector<ResourceInfo>& PackResourceList, const std::string& FloderPath,
                                       const std::string& CreateFileName, const CallBack& callBack = {});
    /// Replaces all that is in the folder by the entries of an archive. Of entries of the same name the first counts.
    /// One that is damaged, or has an entry that would leave the folder, fails before anything is touched.
    static bool StartUnPack(const std::string& readPath, const std::string& FileName,
                            const std::string& SaveParentFilePath);
};

} // namespace Com::Res
