#pragma once

#include "base/Files.h"
#include "base/OrderedMap.h"
#include "engine/assets/Bundle.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// Where scripts are read from: folders, or bundles that go as soon as each of their scripts was read once.
class LuaFileUtils {
public:
    LuaFileUtils();
    virtual ~LuaFileUtils();
    /// The newest one, or null.
    static LuaFileUtils* Instance() { return instance_; }

    bool IsBundle = false;
    /// The next clean-up leaves nothing open.
    bool ClearAll = false;

    void AddSearchPath(base::Path folder) { searchPaths_.push_back(std::move(folder)); }
    void AddSearchBundle(const std::string& name, engine::Bundle* bundle);

    /// The source of a module, "UI/Login/LoginPanel". Nothing, with a warning in the log, when it is missing.
    virtual std::optional<std::string> ReadFile(const std::string& fileName);
    /// Drops the bundles, but for the one whose modules may be asked for at any time.
    void ClearBundles();

protected:
    /// The bundle of a module and its name in there.
    struct Place {
        std::string bundle, asset;
    };
    static Place PlaceOf(std::string_view fileName);

private:
    struct Source {
        base::Ref<engine::Bundle> bundle;
        std::set<std::string> read;
    };
    std::optional<std::string> ReadFolder(const std::string& fileName) const;
    std::optional<std::string> ReadBundle(const std::string& fileName);

    static LuaFileUtils* instance_;
    std::vector<base::Path> searchPaths_;
    std::unordered_map<std::string, Source> bundles_;
};

namespace Com::Res {

class LuaLoader final : public LuaFileUtils {
public:
    /// Under its name in lower case.
    void AddBundle(std::string_view bundleName, engine::Bundle* bundle);
};

} // namespace Com::Res
