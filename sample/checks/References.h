#pragma once

#include "base/Variant.h"
#include "logic/config/ConfigFwd.h"
#include "sample/checks/Mistakes.h"

#include <map>
#include <set>

namespace sample {

/// The rows and resources of a world, and what names them. Ids of 0 and below mostly name nothing.
class References {
public:
    // Targets that are no tables.
    static constexpr const char* Resources = "Resources";
    /// A role with any other model could neither stand nor be hit.
    static constexpr const char* Bodies = "the models whose RoleModelInfo has a controller and a hurtCollider";

    void AddRow(const std::string& table, std::int64_t id) { ids_[table].insert(id); }
    void AddTable(const std::string& file, const std::string& name, ClientLogic::ConfigBase::ConfigTable& table,
                  Mistakes& mistakes);
    /// One of the local world. Looks for rows under another key than their id, too.
    void AddLocalTable(const std::string& file, const base::ObjectRef& table, Mistakes& mistakes);
    /// Something else that names a row. `target` is a table, as in the list of the source file.
    void AddUse(const std::string& file, const std::string& place, std::int64_t id, std::string_view target);
    /// The same for what can't do without a row. Its id may be negative, and 0 is told as a mistake, too.
    void AddNeed(const std::string& file, const std::string& place, std::int64_t id, std::string_view target) {
        uses_.push_back({file, place, id, std::string(target)});
    }

    /// Tells of every id that is nowhere.
    void Check(Mistakes& mistakes) const;

private:
    struct Use {
        std::string file, place;
        std::int64_t id;
        std::string target;
    };
    std::map<std::string, std::set<std::int64_t>, std::less<>> ids_; // by table
    std::vector<Use> uses_;
};

} // namespace sample
