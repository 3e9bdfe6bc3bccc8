#pragma once

#include "base/Delegate.h"
#include "common/objects/SingletonKemo.h"
#include "resources/storage/RecordInfo.h"

#include <optional>
#include <unordered_set>

namespace engine {
class WebRequest;
}

/// Knows for each file whether the package or the private storage holds the one that counts: the records of both tell
/// what an update has replaced, the first-pack list what the package brought at all.
class ResPackPath : public Com::Base::BaseSingletonKemo<ResPackPath> {
public:
    using CallBack = base::Delegate<void()>;

    /// Behind the name of a record, for the one that came with the package.
    static constexpr const char* strCopied = ".copy";

    /// Reads the records and lists. Those that are missing are no error.
    void Init(CallBack callBack);
    /// Earlier, which files came with the package.
    void InitFirstPackList(CallBack callBack);
    /// The next Init reads that list anew.
    void ForgetFirstPackList() { firstPackList.clear(); }

    /// Of a data file: "ConfigRes/Item.dat".
    std::string GetDataUpdatePath(const std::string& path) const;
    /// Of a bundle, by its name.
    std::string GetResUpdatePath(const std::string& path) const;
    /// Whether the package brought "AssetBundles/1001".
    bool IsInFirstPack(const std::string& path) const { return firstPackList.contains(path); }
    /// Whether the full game has the bundle "AssetBundles/1001". True while that isn't known.
    static bool isHaveAsset(const std::string& resID);

    /// Where the package keeps a file of the platform's folder. An enciphered one names folder and file in its own way.
    static std::string GetPackagedPath(const std::string& path);

private:
    /// The private record, and the one that came with the package.
    struct Records {
        std::optional<RecordList> perRecord, strRecord;
        void Read(const std::string& path);
        /// Whether an update has brought a file of that private folder.
        bool CheckUpdatePath(const std::string& path, const std::string& folder = {}) const;
    };

    void WaitReadRecord();
    /// The two lists and the package have to fit together. What doesn't is told, as it keeps files from being found.
    void CheckLists();
    void OnFirstPackList(const std::string& url, engine::WebRequest* www);
    std::string Choose(bool isUpdated, const std::string& path) const;

    Records dataRecords_, resRecords_;
    std::unordered_set<std::string> firstPackList;
};
