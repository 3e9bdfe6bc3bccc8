/*
 * Fetches the list of script bundles, then each bundle that it names, and keeps the opened ones by
 * path. CacheLuaConfig empties the problems and passes the list to OpenAll, where each line,
 * whether skipped, opened or failed, reports once to a shared Progress. The last report calls the
 * caller back.
 */
#include "resources/storage/LocalConfig.h"

#include "base/Statics.h"
#include "base/Text.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"

using ClientLogic::Debug;
using Com::Res::DataFiles;

namespace {

constexpr const char* luaListFile = "LuaList.dat";

base::StaticSlot<LocalConfig::Bundles, base::ResetStage::Resources> bundles;

/// Counts the bundles of one list.
struct Progress {
    // The count is set before the first fetch and includes blank lines. With three lines the third
    // OneMore calls back, so a line that didn't report would hold the callback up for good.
    std::size_t count = 0, done = 0;
    LocalConfig::CallBack callBack;

    void OneMore() {
        if (++done < count) return;
        Debug::Log("load Lua data : ", count);
        callBack();
    }
};

base::StaticSlot<std::vector<std::string>, base::ResetStage::Resources> problems;

void LeaveOut(const std::string& file) { problems.Get().push_back(file + ": the file is missing or damaged"); }

// Failures are only logged here; OpenAll notices them by the missing entry in bundles.
void OpenBundle(const std::string& path, const DataFiles::Answer& answer) {
    if (answer.isFromPack) Debug::LogWarningFormat("Load lua:{0}", path);
    if (!answer.error.empty())
        Debug::LogWarning("load lua: ", path, " www is error:", answer.error);
    else if (answer.bytes.empty() && answer.isFromPack)
        Debug::LogErrorFormat("Load ab fail:{0}", path);
    else if (answer.bytes.empty())
        Debug::LogWarning("load lua: ", path, " www is null! ");
    else if (engine::Bundle* bundle = DataFiles::OpenBundle(answer.bytes))
        bundles.Get().Set(path, bundle)->SetName(path);
    else
        Debug::LogWarning("load lua error: ", path);
}

void OpenAll(const std::string& list, const LocalConfig::CallBack& callback) {
    if (list.empty()) {
        Debug::LogWarning("There are no scripts: ", luaListFile, " is missing or can't be read");
        LeaveOut(luaListFile);
        return callback();
    }
    const std::vector<std::string> lines = base::Split(list, "\n");
    const auto progress = std::make_shared<Progress>(Progress{lines.size(), 0, callback});
    for (const std::string& line : lines) {
        // Lists with Windows line ends or trailing blanks must give the same path, as it is the
        // key in bundles.
        const std::string path(base::TrimEnd(base::Replace(line, "\r", "")));
        const auto* present = bundles.Get().Find(path);
        // A bundle that an earlier call has opened is not fetched again, but its line still
        // counts.
        if (path.empty() || (present && *present)) {
            progress->OneMore();
            continue;
        }
        DataFiles::Fetch(AssetsPath::GetResPackPath(path), path, [=](const DataFiles::Answer& answer) {
            // The guard keeps an exception from a damaged bundle away from the OneMore below,
            // without which the callback would never come.
            base::Guard("Lua bundle", [&] { OpenBundle(path, answer); });
            if (const auto* opened = bundles.Get().Find(path); !opened || !*opened) {
                // A line that is no text tells that the list is to blame.
                const bool isName = base::IsValidUtf8(path) && path.find('\0') == std::string::npos;
                LeaveOut(isName ? path + ", which " + luaListFile + " names" : luaListFile);
            }
            progress->OneMore();
        });
    }
}

} // namespace

const std::vector<std::string>& LocalConfig::Problems() { return problems.Get(); }

void LocalConfig::CacheLuaConfig(CallBack callback) {
    // Problems speaks of the latest call only, while bundles keeps what earlier calls opened.
    problems.Get().clear();
    DataFiles::FetchText(luaListFile, [=](const std::string& list) { OpenAll(list, callback); });
}

const LocalConfig::Bundles& LocalConfig::luaBundleList() { return bundles.Get(); }
