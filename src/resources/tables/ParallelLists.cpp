/*
 * Compares the lengths of a row's lists that share a mark. The first pass over the fields finds
 * the longest list of each mark, and the second reports those that are shorter, so a field with
 * two marks is compared in both groups.
 */
#include "resources/tables/ParallelLists.h"

#include "base/Format.h"
#include "resources/tables/LocalLogicData.h"

#include <algorithm>
#include <map>

std::vector<std::string> ShortLists(const base::ObjectRef& row) {
    struct List {
        std::string name;
        std::size_t count = 0;
    };
    std::map<std::string, List> longest; // by mark
    const auto eachList = [&](auto visit) {
        for (const base::FieldInfo& field : row.Type()->Fields())
            for (const std::string& mark : field.marks)
                if (mark.starts_with("Each"))
                    visit(longest[mark], List{field.name, field.type->count(field.In(row.Get()))});
    };
    eachList([](List& most, const List& list) {
        // On a tie the earlier field stays and is the one named in the messages.
        if (list.count > most.count) most = list;
    });
    const auto* script = row.As<LocalLogicData>();
    // Lists named here are never reported, yet they still count when the longest is sought.
    const auto mayBeShort = script ? script->MayBeShort() : std::vector<std::string_view>();
    std::vector<std::string> found;
    eachList([&](const List& most, const List& list) {
        if (list.count < most.count && std::ranges::count(mayBeShort, list.name) == 0)
            found.push_back(
                base::Format("{0} is shorter than {1} ({2} and {3})", list.name, most.name, list.count, most.count));
    });
    return found;
}
