/*
 * Goes through the rows of five tables, and through local tables, to check fields that need more
 * than the lookup of an id. Check sends the rows of each table to the method for it. What can be
 * judged at once goes to mistakes_, while ids and places are handed to references_ and places_. So
 * clips and map tables have to be added before Check, and References::Check has to run after it to
 * tell of the ids.
 */
#include "sample/checks/SingleRows.h"

#include "base/Format.h"
#include "logic/config/ConfigTable.h"
#include "logic/records/quests/QuestRecords.h"
#include "sample/checks/Levels.h"

namespace sample {

using ClientLogic::DBCList;
using ClientLogic::RowData;

namespace {

/// What the first argument of a quest's event names.
struct EventTarget {
    std::int32_t event;
    const char* table;
};
// An event that isn't listed has only its number checked. The search stops at the first match, so
// a second entry for the same event would have no effect.
constexpr EventTarget EventTargets[] = {
    {ClientLogic::QHE_ON_GOSSIP_WITH_NPC, "Monster"},
    {ClientLogic::QHE_ENTER_SCENE, "Scene"},
    {ClientLogic::QHE_ON_TRIGGER_SCENARIO, "StoryConfig.StoryIdList"},
    {ClientLogic::QHE_ON_COMPLETE_SCENE, "Scene"},
    {ClientLogic::QHE_ON_KILL_OBJ_REWARD, "Monster"},
    {ClientLogic::QHE_ON_ENTER_AREA, "AreaTrigger"},
    {ClientLogic::QHE_ON_USE_PATH_ORUTE, "Path"},
    {ClientLogic::QHE_ON_TRANSMISSION, "Transmission"},
    {ClientLogic::QHE_ON_CLIENT_TALK, "ChatStoryConfig.dataList"},
};

} // namespace

void SingleRows::Check(const Tables& tables, const std::function<std::string(const std::string& table)>& fileOf) const {
    // A table that isn't loaded is passed over without a mistake. The file and the row come first
    // in each of the methods, so the lambdas below pass them on as a pack and append what else is
    // needed.
    const auto eachRow = [&](const char* name, const std::string& file, auto&& check) {
        if (const auto* table = tables.Find(name))
            for (const ClientLogic::RowPtr& row : (*table)->AllData()) check(file, *row);
    };
    eachRow("Actions", fileOf("Client/Actions.txt"), [&](auto&... of) { CheckAction(of...); });
    eachRow("Scene", fileOf("Client/Scene.txt"), [&](auto&... of) { CheckMap(of..., tables); });
    eachRow("Path", fileOf("Public/Path.txt"), [&](auto&... of) { CheckPath(of...); });
    eachRow("Quest", fileOf("Public/Quest.txt"), [&](auto&... of) { CheckQuest(of...); });
    eachRow("Transmission", fileOf("Public/Transmission.txt"), [&](auto&... of) { CheckDoor(of..., tables, fileOf); });
}

void SingleRows::CheckAction(const std::string& file, const RowData& row) const {
    // The type decides how the first parameter is read: as the text of a clip, or as the number of
    // a resource or sound. Other types pass unchecked.
    enum { PlaysClip = 1, ShowsEffect = 100, PlaysSound = 101 };
    const std::string place = std::to_string(row.Key());
    const DBCList parameters = row.GetDBCList("ActionParam");
    if (parameters.empty()) return;
    const int type = row.GetInt("ActionType", 0);
    if (type == PlaysClip) CheckClip(file, std::string(parameters[0].StrValue().value_or("")));
    if (type == ShowsEffect) references_.AddUse(file, place, parameters[0].IntValue, References::Resources);
    if (type == PlaysSound) references_.AddUse(file, place, parameters[0].IntValue, "SoundPlayConfig.dataList");
}

void SingleRows::CheckMap(const std::string& file, const RowData& row, const Tables& tables) const {
    const std::string map = std::to_string(row.Key());
    std::set<std::string> own; // as they are written: "Path=4_path"
    for (const ClientLogic::DBCKeyValue& entry : row.GetDBCList("ClientFiles")) {
        const std::string name(entry.StrValue().value_or(""));
        own.insert(std::string(entry.KeyStr().value_or("")) + "=" + name);
        if (!tables.Find(name)) mistakes_.Add(file, base::Format("{0}, ClientFiles: there is no table {1}", map, name));
    }
    // Key and value are compared as one text, so the right table under a wrong key is still
    // missing: where "Trigger=1_trigger" is needed, "Path=1_trigger" doesn't do.
    if (const auto needed = mapTables_.find(row.Key()); needed != mapTables_.end())
        for (const std::string& entry : needed->second)
            if (!own.contains(entry)) mistakes_.Add(file, base::Format("{0}, ClientFiles: {1} is missing", map, entry));
    const bool isOfServer = row.GetBool("IsServerMap", false); // the server knows the heights of its maps
    // The row describes a place on its own map, so its key serves as name and as map. For a map of
    // the server no height is passed on, and Pos_y is ignored.
    places_.AddUse(file, map, row.Key(), row.GetFloat("Pos_x", 0), row.GetFloat("Pos_z", 0),
                   isOfServer ? std::nullopt : std::optional(row.GetFloat("Pos_y", 0)));
}

void SingleRows::CheckPath(const std::string& file, const RowData& row) const {
    const std::string path = std::to_string(row.Key());
    const DBCList maps = row.GetDBCList("MapID"), place = row.GetDBCList("PosSet0");
    if (maps.empty()) return mistakes_.Add(file, path + ", MapID: it lies in no map");
    // Keeps place[0] and place[2] in range. From "3;0;20" come x 3 and z 20; the middle number
    // isn't used.
    if (place.size() != 3) return mistakes_.Add(file, path + ", PosSet0: a place is written 3;0;20");
    places_.AddUse(file, path, maps[0].IntValue, static_cast<float>(place[0].IntValue),
                   static_cast<float>(place[2].IntValue));
}

void SingleRows::CheckQuest(const std::string& file, const RowData& row) const {
    using ClientLogic::DBCKeyValue;
    // The number must lie strictly between QHE_NONE and QHE_NUM. A listed event also needs an
    // argument, the first of which becomes a use of its table. The end of the list means that
    // there is no target, so it is tested before target is read.
    const auto check = [&](const std::string& place, const DBCKeyValue& event) {
        const auto target = std::ranges::find(EventTargets, event.IntValue, &EventTarget::event);
        if (event.IntValue <= ClientLogic::QHE_NONE || event.IntValue >= ClientLogic::QHE_NUM)
            mistakes_.Add(file, base::Format("{0}: there is no event {1}", place, event.IntValue));
        else if (target != std::end(EventTargets) && event.IntArray.empty())
            mistakes_.Add(file, base::Format("{0}: {1} needs a row of {2}", place, event.IntValue, target->table));
        else if (target != std::end(EventTargets))
            references_.AddUse(file, place, event.GetArg(0, 0), target->table);
    };
    const DBCList counters = row.GetDBCList("HookEventFunc"), goals = row.GetDBCList("SubmitCheck");
    for (const DBCKeyValue& event : row.GetDBCList("HookEvent")) {
        if (event.IntValue == -1) continue; // a gap
        const std::string place = base::Format("{0}, HookEvent", row.Key());
        check(place, event);
        // HookEvent and HookEventFunc belong together by key, not by position. The counter's first
        // argument is the index a goal must name, and -1 stands for no counter or no argument.
        const auto counter = std::ranges::find(counters, event.KeyInt, &DBCKeyValue::KeyInt);
        const int index = counter == counters.end() ? -1 : counter->GetArg(0, -1);
        // With index 0, a goal with the arguments 0 and 5 counts, while 0 and 0 doesn't, as the
        // second must be above 0. The test for -1 keeps a goal that itself begins with -1 from
        // matching an event without a counter.
        const auto counts = [&](const DBCKeyValue& goal) {
            return index != -1 && goal.GetArg(0, -1) == index && goal.GetArg(1, 0) > 0;
        };
        if (std::ranges::none_of(goals, counts))
            mistakes_.Add(
                file, base::Format("{0}: HookEventFunc or SubmitCheck has no counter for {1}", place, event.IntValue));
    }
    // No counter is asked of these, just a valid number and target.
    for (const DBCKeyValue& event : row.GetDBCList("HookEventSelected"))
        check(base::Format("{0}, HookEventSelected", row.Key()), event);
}

void SingleRows::CheckDoor(const std::string& file, const RowData& row, const Tables& tables,
                           const std::function<std::string(const std::string& table)>& fileOf) const {
    const std::string door = std::to_string(row.Key());
    const int to = row.GetInt("MapID", 0);
    // Stands before the return below, so that the destination is noted for doors of each type.
    places_.AddUse(file, door + ", DestX, DestZ", to, static_cast<float>(row.GetInt("DestX", 0)),
                   static_cast<float>(row.GetInt("DestZ", 0)));
    if (row.GetInt("Type", -1) != 0) return; // a stone may lead anywhere, as auto-routes don't use it
    const auto rowOf = [&](const char* name, int id) {
        const auto* table = tables.Find(name);
        return table ? (*table)->GetRow(id) : nullptr;
    };
    // The door's start is the first map of its path. Without a path, or a map in it, there is
    // nothing to compare.
    const auto path = rowOf("Path", row.GetInt("PathID", 0));
    const DBCList maps = path ? path->GetDBCList("MapID") : DBCList();
    if (maps.empty() || maps[0].IntValue == to) return; // within a map no neighbour is looked for
    const int from = maps[0].IntValue;
    if (!rowOf("Scene", from) || !rowOf("Scene", to)) return; // which is told of the row that names it
    // Only the door's own direction counts: if door 7 starts on map 1 and leads to map 2, row 1
    // needs 2 in ConnectMap, whatever row 2 holds. The mistake is filed under MapConnect, where
    // the entry belongs.
    const auto neighbours = rowOf("MapConnect", from);
    if (!neighbours || !std::ranges::count(neighbours->GetObject<std::int32_t>("ConnectMap"), to))
        mistakes_.Add(
            fileOf("Public/MapConnect.txt"),
            base::Format("{0}: {1} is missing, where door {2} leads, so no auto-route takes it", from, to, door));
}

void SingleRows::CheckLocalTable(const std::string& file, const engine::Json& table) const {
    // "animationName" holds one clip, or a list of them.
    for (const char* member : {"animationName", "rushAnimation", "attackAnimation"})
        EachMember(table, member, [&](const engine::Json& clips) {
            for (const engine::Json& clip : clips) // a text counts as a list of one
                if (clip.is_string() && !clip.get_ref<const std::string&>().empty())
                    CheckClip(file, clip.get<std::string>());
        });
}

void SingleRows::CheckClip(const std::string& file, const std::string& clip) const {
    // The spelling must match a name from AddClip exactly. If none were added, each clip would be
    // told as a mistake.
    if (!clips_.contains(clip)) mistakes_.Add(file, clip + ": no model has that clip");
}

} // namespace sample
