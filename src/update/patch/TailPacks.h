#pragma once

#include "base/OrderedMap.h"
#include "resources/storage/RecordInfo.h"

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

/// The bundles that a small package leaves for later. The server hands them out in split packs, each an archive of
/// several; this keeps its lists, and which of them the client has. Usable from any thread.
class TailPacks {
public:
    struct SplitPack {
        std::string name;
        RecordInfo info; // empty when the server doesn't state it
    };

    // The server's lists. Of lines with the same name the first one counts.
    /// Lines "name=digest+size".
    void ReadDownLoadInfo(std::string_view text);
    void ReadServerTailPackList(std::string_view text);
    /// Lines "name=1001_1002". They are kept in the private storage, where the archives are looked for by them. So
    /// those that have arrived under an earlier name keep their line.
    void ReadSplitRecord(std::string_view text);

    /// Whether the private storage has all that the server had at the last update. False before the first one.
    static bool AreThere();
    /// Which the private storage has. Those whose archive is damaged or gone have to come again.
    void LoadTailPackList();
    /// Nothing is written while there is none; a failure only costs another download.
    void SaveTailPackList();
    void ClearTailUpdateData();

    /// Packs with a member that the client lacks, or has in an older version than its records mean, in the server's
    /// order. An archive that has come already needn't come again when only its line in the list is lost.
    std::vector<SplitPack> Missing();
    /// Its members count as present, and it waits to be indexed.
    void SetDownLoaded(const std::string& name);

    /// Split packs that have arrived, until the main thread has indexed them.
    std::vector<std::string> TailPackNeedInitList() const;
    void SetInited(const std::string& name);

private:
    using Names = base::OrderedMap<std::string, bool>; // a set that keeps its order

    mutable std::mutex mutex_;
    RecordList TailDownLoadInfoList;
    std::vector<std::string> ServerTailPackList;
    base::OrderedMap<std::string, std::vector<std::string>> ServerTailSplitRecord;
    Names TailPackList; // "AssetBundles/1001"
    std::vector<std::string> needInit_;
};
