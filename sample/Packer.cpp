/*
 * Turns a folder of sources into the folder of a package. MakePackage works out the version,
 * clears the target and writes the texts of the start. WorldPacker then packs resources, maps and
 * tables, reads each back with the client's own readers and gathers mistakes, so that one run can
 * report many. All parts write through one shared Package, whose records and file list grow with
 * each added file, so these are written after the last addition. The files of the update server
 * come after that, since they alter the bundle records. The stamp "Sources.txt" comes last, so a
 * run that ends early leaves none.
 */
#include "sample/Packer.h"

#include "base/Error.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "base/ObjectGraph.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/canvas/Widgets.h"
#include "engine/playback/Animator.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/EncryptAPI.h"
#include "resources/tables/ConfigSerializer.h"
#include "resources/tables/LocalTable.h"
#include "sample/Sources.h"
#include "sample/checks/Guides.h"
#include "sample/checks/Levels.h"
#include "sample/checks/Scripts.h"
#include "sample/checks/SingleRows.h"
#include "update/patch/UpdateFiles.h"
#include "world/body/RoleModelInfo.h"
#include "world/level/CheckpointConfig.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <random>
#include <set>
#include <tuple>

namespace sample {

using ClientLogic::LogicClientConfig;

namespace {

std::string Read(const base::Path& path) {
    auto content = base::ReadFile(path);
    if (!content) throw base::InvalidOperation("can't read " + path.string());
    return std::move(*content);
}

// A failed write ends the packing at once, unlike mistakes in the sources, which are gathered
// first.
void WriteOrEnd(const base::Path& path, std::string_view content) {
    if (!base::WriteFile(path, content))
        throw base::InvalidOperation("can't write " + path.string() + ": " + std::strerror(errno));
}

/// The digest of the sources, and the number of their version. It rises when they have changed since the last package
/// in that folder: the client then drops what it has fetched, as after the installation of a new program.
std::pair<std::string, std::string> StateOf(const base::Path& source, const base::Path& stamp) {
    std::string all;
    // The zeros mark where a name and a content end. Without them a file "a" with "bc" and a file
    // "ab" with "c" would give the same digest.
    for (const auto& [name, content] : ReadSources(source)) all += name + '\0' + content + '\0';
    const std::string digest = ClientLogic::EncryptAPI::MD5Encrypt(all);
    // The stamp has the digest and the number with a space between, as MakePackage writes it at
    // its end.
    const auto last = base::Split(base::ReadFile(stamp).value_or(""), " ");
    if (last.front() == digest) return {digest, last.back()};
    const auto now = std::chrono::system_clock::now().time_since_epoch() / std::chrono::seconds(1);
    // The time in seconds, but at least one more than last time: after 1000, a clock that shows
    // 990 gives 1001 and one that shows 2000 gives 2000. So the number rises even if the clock was
    // set back, or if two packages are made within a second.
    return {digest, std::to_string(std::max<std::int64_t>(now, base::ParseInt64(last.back()).value_or(0) + 1))};
}

/// The package while it grows. It remembers its files for the records that updates compare.
class Package {
public:
    // The number 1700 gives the versions "1700.0" and, for the patch, "1700.1". A version from the
    // build settings takes the place of the first alone.
    Package(base::Path folder, const std::string& number, const std::string& ownVersion)
        : version(ownVersion.empty() ? number + ".0" : ownVersion), patchedVersion(number + ".1"),
          folder_(std::move(folder)) {}

    // Leaves no trace in the records or the list. What updates are to compare goes through AddData
    // or AddBundle.
    void Write(const std::string& name, std::string_view content) const { WriteOrEnd(folder_ / name, content); }
    // The folder is part of the key in the record here, "ConfigRes/UIRes.dat", while AddBundle
    // leaves its folder out of the key. In the list both have it.
    void AddData(const std::string& name, const std::string& content) {
        Add("", "ConfigRes/" + name, content, dataRecord_);
    }
    void AddBundle(const std::string& name, const std::string& content) {
        Add("AssetBundles/", name, content, bundleRecord_);
    }
    /// Into a folder of the package or of the server.
    void WriteRecords(const std::string& folder) const {
        // The folder is put in front as it is, so it has to end with a slash. MakePackage calls
        // this for the package itself, and PackServerFiles again after ReplaceBundle, so the two
        // sets differ in the patched bundles.
        Write(folder + "DataManifest.json", dataRecord_.dump());
        Write(folder + "ResManifest.json", bundleRecord_.dump());
    }
    const base::Path& Folder() const { return folder_; }
    const std::string& TotalPackList() const { return list_; }
    /// Of a file that is written.
    engine::Json RecordOf(const std::string& name) const {
        // Reads the file back from the disk, so it has to be written before. The size is kept as
        // text.
        const base::Path path = folder_ / name;
        return {{"M", UpdateFiles::GetFileMD5(path.string()).value_or("")},
                {"S", std::to_string(std::filesystem::file_size(path))}};
    }
    /// From here on the records are those of a later version.
    void ReplaceBundle(const std::string& name, const std::string& file) { bundleRecord_[name] = RecordOf(file); }
    void AddResource(const std::string& id, const engine::BundleWriter& bundle) {
        // Maps come here as well as resources and share their ids, so "Maps/1-Meadow" and
        // "Resources/1-Hero.Node.json" would clash. Without the check the second bundle would
        // overwrite the first.
        if (resources.contains(id)) throw base::InvalidOperation("two resources have the id " + id);
        resources[id] = engine::Json::array();
        AddBundle(id, bundle.Bytes());
    }
    const std::string version, patchedVersion;
    engine::Json resources = engine::Json::object(); // the bundles that each one needs: none
    static inline const std::string Platform = "StreamingAssets/Android/";

private:
    void Add(const std::string& folder, const std::string& name, const std::string& content, engine::Json& record) {
        // Written first, because RecordOf looks at the file on the disk.
        Write(Platform + folder + name, content);
        record[name] = RecordOf(Platform + folder + name);
        list_ += folder + name + "\n";
    }

    base::Path folder_;
    engine::Json dataRecord_, bundleRecord_;
    std::string list_;
};

using Tables = SingleRows::Tables;

/// The number at the beginning of the name of a file or folder.
std::string IdOf(const base::Path& path) {
    // "1001-Hero.Node.json" gives "1001". A name of digits alone is taken whole.
    const std::string name = path.filename().string(), id = name.substr(0, name.find_first_not_of("0123456789"));
    if (id.empty()) throw base::InvalidOperation("the name of " + path.string() + " doesn't begin with its id");
    // The way through a number drops leading zeros, so "007-A" and "7-A" have one id, and wraps at
    // 32 bits: 4294967295 becomes "-1". The result therefore fits the std::stoi of the callers.
    return std::to_string(static_cast<std::int32_t>(std::stoll(id))); // a negative one is written unsigned
}

/// The components below a panel's node, each as in "button Bag/Close".
std::set<std::string> PartsOf(const engine::Node& panel) {
    std::set<std::string> parts;
    for (const engine::Component* component : panel.AllBelow<engine::Component>(true)) {
        std::string path;
        // Goes up from the component and puts each name in front: "Close", then "Bag/Close". The
        // panel's own name is left out, so a component on the panel itself has an empty path.
        for (const engine::Node* node = component->GetNode(); node != &panel; node = node->Parent())
            path = node->Name() + (path.empty() ? "" : "/" + path);
        // Entered under its own class and each of its base classes, so a search for a base class
        // finds the part too.
        for (const base::ClassInfo* type = base::ClassRegistry::OfType(typeid(*component)); type; type = type->Base())
            parts.insert(base::ToLower(type->ShortName()) + " " + path);
    }
    return parts;
}

// As the deleter of the pointer it unloads the bundle on every way out of a scope, also when a
// check throws.
struct CloseBundle {
    void operator()(engine::Bundle* bundle) const { bundle->Unload(true); }
};
using OpenBundle = std::unique_ptr<engine::Bundle, CloseBundle>;

/// Reads an asset as the client will, and lets go of it after the call.
template<class F>
void TryAsset(const std::string& name, const std::string& content, F&& visit) {
    // A bundle of one file, so that the asset goes through the same reader as a packed one. It is
    // closed when this returns: `visit` may copy from the asset but must not keep pointers into
    // it.
    const OpenBundle bundle(engine::Bundle::Open(engine::BundleWriter().File(name, content).Bytes()));
    const engine::Object& asset = *base::Deref(bundle).LoadAll().at(0);
    // A .json that comes out as a mere text has a kind in its name that the reader doesn't know,
    // as a misspelt "5-Cup.Nod.json" would.
    if (dynamic_cast<const engine::TextAsset*>(&asset) && name.ends_with(".json"))
        throw base::FormatError("there are no assets of that kind");
    visit(asset);
}

/// The client takes the last of two members of one name, as where a row was copied under its old key.
void CheckNames(const std::string& json) {
    using Event = engine::Json::parse_event_t;
    // A stack, so that a name may return at another depth: {"a":{"b":1},"b":2} passes,
    // {"a":1,"a":2} doesn't. Arrays need no entry, since keys stand in objects alone.
    std::vector<std::set<std::string>> open; // the names in each object around
    const auto look = [&](int, Event event, const engine::Json& value) {
        if (event == Event::object_start) open.emplace_back();
        if (event == Event::object_end) open.pop_back();
        if (event == Event::key && !open.back().insert(value.get<std::string>()).second)
            throw base::FormatError(value.get<std::string>() + " stands twice in one object");
        return true;
    };
    // The parsed value is dropped; the callback does the work, and its FormatError still gets out.
    // Malformed text raises nothing here, but does where the file is parsed for its use.
    std::ignore = engine::Json::parse(json, look, /*allow_exceptions=*/false, /*ignore_comments=*/true);
}

/// The reader of text tables counts lines from 0, and those of repeated keys without the three of the head.
std::string CountFromOne(const std::string& report) {
    // Each mark with what its count lacks: ",line is:0" becomes 1, and ",line:5" becomes 9, one
    // for the start at 0 and three for the head. The first mark found decides, and a report
    // without one stays as it is.
    for (const auto& [mark, first] : {std::pair<std::string_view, int>{",line is:", 1}, {"-row:", 1}, {",line:", 4}}) {
        const std::size_t found = report.find(mark), number = found + mark.size();
        if (found == std::string::npos) continue;
        // The number may end the report; find_first_not_of then gives npos, which is cut to the
        // length.
        const std::size_t end = std::min(report.find_first_not_of("0123456789", number), report.size());
        const int line = base::ParseInt32(report.substr(number, end - number)).value_or(0);
        return report.substr(0, number) + std::to_string(line + first) + report.substr(end);
    }
    return report;
}

/// Packs the sources of a world, and reads each of them as the client will: what it would stumble over is told here.
class WorldPacker {
public:
    WorldPacker(base::Path source, Package& package) : source_(std::move(source)), package_(package) {}

    void Pack(const engine::BundleWriter& builtIn) {
        // Stays open until Pack returns, since the assets that are tried below may name those in
        // it.
        const OpenBundle named(engine::Bundle::Open(builtIn.Bytes())); // by any other asset
        // Nothing is done with these assets: that they load is the whole check. MakePackage has
        // put them into the bundle already.
        for (const auto& [path, content] : ReadSources(source_ / "BuiltIn"))
            mistakes_.Try((source_ / "BuiltIn" / path).string(),
                          [&] { TryAsset(base::Path(path).filename().string(), content, [](auto&) {}); });
        for (const auto& [path, content] : ReadSources(source_))
            if (path.ends_with(".json")) mistakes_.Try((source_ / path).string(), [&] { CheckNames(content); });
        // Read for the checks alone; the nodes are dropped, because MakePackage packs this file
        // itself.
        ReadScene(source_ / "Start.Scene.json");
        // The order matters: PackTables needs the parts of panels and the clip names that
        // PackResources finds, and the tables that PackMaps adds.
        PackResources();
        PackMaps();
        PackTables();
        PackLocalTables();
        mistakes_.Raise(); // each before those that only follow from it
        // ReadLocalTable parses without a guard, here and for the guides. A file that can't be
        // parsed has been noted by PackLocalTables and has ended the packing in the line above.
        AddLevelScripts();
        levels_.Check();
        references_.Check(mistakes_);
        places_.Check(mistakes_);
        mistakes_.Raise();
        // The text of all scripts in one string, those of the patch included, for the check of the
        // guides.
        std::string scripts;
        for (const char* folder : {"Lua", "Patch/Lua"}) {
            CheckScripts(source_ / folder, panels_, mistakes_);
            for (const auto& [name, text] : ReadSources(source_ / folder)) scripts += text;
        }
        CheckGuides((source_ / "Local/WizardConfig.json").string(), ReadLocalTable("WizardConfig.json"), panels_,
                    scripts, mistakes_);
        mistakes_.Raise();
    }

private:
    void PackResources() {
        const base::Path folder = source_ / "Resources";
        for (const auto& [path, content] : ReadSources(folder)) {
            const base::Path file = folder / path;
            mistakes_.Try(file.string(), [&] {
                const std::string id = IdOf(file), name = file.filename().string();
                // One bundle for each resource, named by the id alone, while the file in it keeps
                // its full name. A repeated id throws here, so the second file doesn't replace the
                // parts of the first either.
                package_.AddResource(id, engine::BundleWriter().File(name, content));
                references_.AddRow(References::Resources, std::stoi(id));
                TryAsset(name, content, [&](const engine::Object& asset) {
                    const auto* node = dynamic_cast<const engine::Node*>(&asset);
                    // Only node trees have parts; for a text or a sound it is enough that it
                    // loads.
                    if (!node) return;
                    parts_[id] = PartsOf(*node);
                    // Counts as a body only with a RoleModelInfo at the root that has both its
                    // controller and its hurt collider set.
                    if (const auto* body = node->Get<RoleModelInfo>(); body && body->controller && body->hurtCollider)
                        references_.AddRow(References::Bodies, std::stoi(id));
                    // The names of all states are gathered here, before rows_.Check in PackTables.
                    for (const engine::Animator* animator : node->AllBelow<engine::Animator>(true))
                        if (const engine::AnimatorController* controller = animator->Controller())
                            for (const auto& state : controller->states) rows_.AddClip(state.name);
                });
            });
        }
    }

    void PackMaps() {
        const base::Path maps = source_ / "Maps";
        std::set<std::string> names;
        // "1-Meadow/Ground.map" gives "1-Meadow"; the set makes one entry out of the many files of
        // a map.
        for (const auto& [path, content] : ReadSources(maps)) names.insert(path.substr(0, path.find('/')));
        for (const std::string& name : names) mistakes_.Try((maps / name).string(), [&] { PackMap(maps / name); });
    }
    void PackMap(const base::Path& folder) {
        const std::string id = IdOf(folder);
        engine::Json scene = engine::Json::array();
        for (const auto& [name, content] : ReadSources(folder)) {
            const base::Path file = folder / name;
            const auto addTable = [&](const std::string& type, const std::string& text) {
                // "Trigger.txt" of map 1 becomes the table "1_trigger" in "Maps/1_trigger.txt",
                // and is noted as "Trigger=1_trigger". The source file is kept beside the text, so
                // that mistakes can name it.
                const std::string table = id + "_" + base::ToLower(type);
                tables_["Maps/" + table + ".txt"] = {text, file};
                if (type != "Common") rows_.AddMapTable(std::stoi(id), type + "=" + table); // which needs no mention
            };
            if (name == "Ground.map") {
                const MapDrawing& drawing = places_.AddGround(std::stoi(id), content);
                scene.push_back(drawing.SceneNode());
                addTable("Path", drawing.PathTable());
            } else if (name == "Scene.json") {
                // After a mistake in the file this adds no nodes, and the rest of the map is still
                // packed and checked.
                for (const engine::Json& node : ReadScene(file, std::stoi(id))) scene.push_back(node);
            } else {
                addTable(base::Path(name).stem().string(), content);
            }
        }
        // The nodes of the drawing and of "Scene.json" share one array and go into one scene, for
        // map 1 "1.Scene.json" in the bundle "1".
        package_.AddResource(id, engine::BundleWriter().File(id + ".Scene.json", scene.dump()));
        references_.AddRow(References::Resources, std::stoi(id));
        // The folder counts as a use of a row in "Scene", while the line before makes it a
        // resource that rows can name.
        references_.AddUse(folder.string(), "MapID", std::stoi(id), "Scene");
    }

    /// Its nodes; none after a mistake.
    engine::Json ReadScene(const base::Path& file, int map = 0) {
        engine::Json nodes = engine::Json::array();
        mistakes_.Try(file.string(), [&] {
            const engine::Json read = engine::ParseJson(Read(file));
            // The file is a bare array, so its nodes are hung below one unnamed node that can be
            // loaded as a single asset.
            TryAsset("Scene.Node.json", engine::Json{{"children", read}}.dump(), [&](const engine::Object& scene) {
                levels_.AddScene(file.string(), map, dynamic_cast<const engine::Node&>(scene));
            });
            EachMember(read, "RoleStaticID", [&](const engine::Json& role) {
                references_.AddUse(file.string(), "RoleStaticID", role.get<int>(), "RoleBaseConfig.dataList");
            });
            levels_.AddMessages(file.string(), read, map);
            // Set last, so that a throw in any step above leaves the array empty.
            nodes = read;
        });
        return nodes;
    }

    /// Through a copy in which the index also names the tables of the maps, and lines end as the reader wants them to.
    void PackTables() {
        constexpr const char* Index = "Client/TableConfig.txt";
        for (const auto& [name, text] : ReadSources(source_ / "Tables"))
            tables_[name] = {text, source_ / "Tables" / name};
        // Adds a line like "1_trigger", "/Maps/1_trigger.txt" and four numbers, with tabs between.
        // PackMaps must have run by now, or the tables of the maps would be missing from the
        // index.
        for (const auto& [name, table] : tables_)
            if (name.starts_with("Maps/")) // the last line may have no end; blank ones don't count
                tables_[Index].text += "\n" + base::Path(name).stem().string() + "\t/" + name + "\t1\t1\t0\t0";
        const base::Path copy = package_.Folder() / "Tables";
        // Drops "\r" first, so that sources with either kind of line end come out with "\r\n" and
        // not with "\r\r\n".
        for (const auto& [name, table] : tables_)
            WriteOrEnd(copy / name, base::Replace(base::Replace(table.text, "\r", ""), "\n", "\r\n"));

        LogicClientConfig maker;
        maker.HandleConvertStringKey = base::StringHash;
        const auto tables = Load(maker, copy);
        // The copy served the reader alone and must not stay in the package. What follows works on
        // the tables in memory.
        std::filesystem::remove_all(copy);
        if (!tables) return mistakes_.Add(tables_[Index].file.string(), "there are no tables");
        // Starts with the files that need no row in the index: the index itself and the two of
        // constants.
        std::set<std::string> listed{Index, "Client/Const.txt", "Public/Const.txt"};
        for (const ClientLogic::RowPtr& row : maker.MainTable->AllData()) {
            const std::string name(row->GetString("Type").value_or("")), path(row->GetString("Path").value_or(""));
            // Paths in the index begin with a slash and the keys of tables_ don't:
            // "/Maps/1_path.txt" stands for "Maps/1_path.txt".
            listed.insert(path.substr(1));
            if (const auto* table = tables->Find(name))
                references_.AddTable(tables_[path.substr(1)].file.string(), name, **table, mistakes_);
        }
        // The other direction: a file that no row names would not be loaded, and its author would
        // not notice.
        for (const auto& [name, table] : tables_)
            if (!listed.contains(name)) mistakes_.Add(table.file.string(), std::string("missing in ") + Index);
        // Links the name of each panel to the parts found in its resource. An unknown resource
        // gives an empty set, so the panel is known but has no parts.
        if (const auto* panels = tables->Find("UIRes"))
            for (const ClientLogic::RowPtr& row : (*panels)->AllData())
                panels_[std::string(row->GetString("Name").value_or(""))] =
                    parts_[std::to_string(row->GetInt("ResId", 0))];
        rows_.Check(*tables, [this](const std::string& table) { return tables_[table].file.string(); });
        Add(maker, *tables);
    }
    /// What the reader logs is a mistake.
    std::optional<Tables> Load(LogicClientConfig& maker, const base::Path& copy) {
        // Catches what the reader says while it loads, since it reports bad rows through the log.
        // The sink refers to locals of this call, so it is removed before the return.
        const base::Log::SinkId sink = base::Log::AddSink([&](const base::LogEntry& entry) {
            if (entry.type == base::LogType::Log || entry.text.ends_with("/Const.txt")) return; // which may be missing
            std::string text = entry.text;
            // The reader names files of the copy, which is gone by the time anyone reads the
            // message; the path of the source takes its place.
            for (const auto& [name, table] : tables_)
                text = base::Replace(text, (copy / name).string(), table.file.string());
            mistakes_.Add((source_ / "Tables").string(), CountFromOne(text));
        });
        auto tables = maker.LoadAllTable(copy.string());
        base::Log::RemoveSink(sink);
        return tables;
    }
    void Add(LogicClientConfig& maker, const Tables& tables) {
        const auto add = [&](const std::string& name, const auto& content) {
            package_.AddData(name + ".dat", base::WriteObjectGraph(base::ToVariant(content)));
        };
        for (const auto& [name, table] : tables) add(name, table);
        add("TableConfig", maker.MainTable);

        // The place in the list is the number of the string. Place 0 is filled here, so the loop
        // asks from 1 on and ends at the first number without a string.
        std::vector<std::string> strings{"null"};
        while (const auto text = maker.GetString(static_cast<std::int32_t>(strings.size())))
            strings.emplace_back(*text);
        add("StringData", strings);
        std::vector<std::int32_t> numbers;
        // The second argument is the answer for a missing number. Asked with 1 and with 2, a
        // number that exists gives the same answer twice; past the end the two differ, and the
        // loop stops.
        for (std::int32_t i = 0; maker.GetInt(i, 1) == maker.GetInt(i, 2); ++i) numbers.push_back(maker.GetInt(i, 0));
        add("IntData", numbers);
    }

    void PackLocalTables() {
        const base::Path folder = source_ / "Local";
        auto files = ReadSources(folder);
        base::Random::Seed(1); // the parts of a story get random ids, but a world packed again has to be the same
        for (const base::ClassInfo* type : base::ClassRegistry::All()) {
            if (!type->IsA(base::ClassOf<ILocalConfig>()) || !type->IsStorable()) continue;
            const std::string name = type->ShortName() + ".json", file = (folder / name).string();
            // Takes the file out of the map, so that what remains after the loop are files without
            // a class. A class without a file is packed from "{}".
            const auto source = files.extract(name);
            mistakes_.Try(file, [&] {
                const std::string text = source ? source.mapped() : "{}",
                                  data = ConfigSerializer::PackTable(*type, text);
                const engine::Json json = engine::ParseJson(text);
                // The rows of CheckpointConfig come to levels_ through AddLevelScripts instead,
                // together with the map that they belong to.
                if (type != base::ClassOf<CheckpointConfig>()) levels_.AddMessages(file, json);
                rows_.CheckLocalTable(file, json);
                // Reads the packed bytes back, so that the check sees what the client will get and
                // not the source text.
                references_.AddLocalTable(file, base::ReadObjectGraph(data).ToObject(), mistakes_);
                package_.AddData(type->ShortName() + ".dat", data);
            });
        }
        // Ends the fixed sequence, or whatever draws random numbers later in this process would
        // get the same ones each time.
        base::Random::Seed(std::random_device()());
        for (const auto& [name, content] : files)
            mistakes_.Add((folder / name).string(), "there is no class of tables with this name");
    }

    engine::Json ReadLocalTable(const char* name) const {
        return engine::ParseJson(base::ReadFile(source_ / "Local" / name).value_or("{}"));
    }
    void AddLevelScripts() {
        const engine::Json maps = ReadLocalTable("OtherConfig.json").value("StageMap", engine::Json::object()),
                           scripts = ReadLocalTable("CheckpointConfig.json").value("dataList", engine::Json::array());
        // "StageMap" leads from a map to the "mapID" of its rows: with {"3": 12}, all rows with
        // the mapID 12 go to map 3. Several maps may share the same rows.
        for (const auto& [map, script] : maps.items())
            for (const engine::Json& row : scripts)
                if (row.value("mapID", 0) == script)
                    levels_.AddScript((source_ / "Local/CheckpointConfig.json").string(), std::stoi(map), row);
    }

    struct TextTable {
        std::string text;
        base::Path file; // that it comes from
    };

    const base::Path source_;
    Package& package_;
    std::map<std::string, TextTable> tables_; // by their names in the package
    PanelParts parts_;                        // by resource
    PanelParts panels_;                       // by name
    References references_;
    Places places_;
    Mistakes mistakes_;
    // These two refer to the three members above and are built from them, so they have to stay
    // below them.
    SingleRows rows_{references_, places_, mistakes_};
    Levels levels_{references_, places_, mistakes_};
};

/// Empty for none.
std::string SettingIn(const std::string& settings, const std::string& name) {
    // The "=" belongs to the comparison, so "VERSION" doesn't match a line "VERSION_NAME=x". The
    // first line that fits counts.
    for (const std::string& line : base::SplitLines(settings))
        if (line.starts_with(name + "=")) return std::string(base::Trim(line.substr(name.size() + 1)));
    return "";
}

// "ui/Bag.lua" gives "ui/". Without a slash rfind gives npos, which becomes 0 with the 1 added,
// and the folder is empty.
std::string FolderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

/// The scripts of a patch, with the others of their folders: its bundles take the place of whole ones.
std::map<std::string, std::string> ReadPatch(const base::Path& source) {
    std::map<std::string, std::string> scripts = ReadSources(source / "Patch/Lua");
    std::set<std::string> folders;
    for (const auto& [path, script] : scripts) folders.insert(FolderOf(path));
    // A client replaces a bundle as a whole, so the unchanged scripts of a patched folder have to
    // be in it too. As emplace keeps what is there, the patch's script wins over the one of the
    // same path.
    for (const auto& [path, script] : ReadSources(source / "Lua"))
        if (folders.contains(FolderOf(path))) scripts.emplace(path, script);
    return scripts;
}

/// A bundle for each folder, by its name.
std::map<std::string, engine::BundleWriter> BundleScripts(const std::map<std::string, std::string>& scripts) {
    std::map<std::string, engine::BundleWriter> bundles;
    for (const auto& [path, script] : scripts) {
        // For "ui/Bag.lua", "/ui/" becomes "_ui_" and loses its last sign: the bundle is
        // "Lua/Lua_ui.vexa3d", with "Bag.lua.bytes" in it. Scripts at the top go into
        // "Lua/Lua.vexa3d".
        const std::string folder = FolderOf(path), name = base::Replace("/" + folder, "/", "_");
        bundles["Lua/Lua" + name.substr(0, name.size() - 1) + ".vexa3d"].File(path.substr(folder.size()) + ".bytes",
                                                                              script);
    }
    return bundles;
}

void PackScripts(const base::Path& source, Package& package) {
    std::string list;
    for (const auto& [name, bundle] : BundleScripts(ReadSources(source))) {
        package.AddBundle(name, bundle.Bytes());
        list += name + "\n";
    }
    package.AddData("LuaList.dat", list);
}

std::string PackArchive(const std::map<std::string, std::string>& files) {
    // Four bytes, the lowest first: 258 becomes 2, 1, 0, 0. Lengths and offsets have to fit into
    // 32 bits.
    const auto number = [](std::size_t value) {
        return std::string{static_cast<char>(value), static_cast<char>(value >> 8), static_cast<char>(value >> 16),
                           static_cast<char>(value >> 24)};
    };
    // The length of the head, where the data begins: two numbers, then three numbers and the name
    // for each file. One file "ab" gives 8 + 12 + 2 = 22. A change to the head below has to be
    // made here too.
    std::size_t start = 8;
    for (const auto& [name, content] : files) start += 12 + name.size();
    std::string head = number(4) + number(files.size()), data;
    for (const auto& [name, content] : files) {
        // The offset counts from the start of the archive, so it is taken before the content is
        // appended.
        head += number(name.size()) + name + number(start + data.size()) + number(content.size());
        data += content;
    }
    return head + data;
}

/// What the update server offers: the package's version, or the next one when the source has a patch.
void PackServerFiles(const base::Path& source, Package& package) {
    // The key joins both versions, as "1700.0_1700.1", and is part of the names of the patch's
    // folder and archive.
    const std::string server = std::string(ServerFolder) + "/Android/",
                      key = package.version + "_" + package.patchedVersion;
    const std::string folder = server + key + "PatchResource/", pack = folder + key + "PatchPack";
    std::map<std::string, std::string> files;
    for (const auto& [name, bundle] : BundleScripts(ReadPatch(source))) {
        package.Write(folder + name, files["AssetBundles/" + name] = bundle.Bytes());
        package.ReplaceBundle(name, folder + name);
    }
    package.Write(server + "AppVersion.txt", package.version);
    package.Write(server + "ResVersion.txt", files.empty() ? package.version : package.patchedVersion);
    package.Write(server + "Options.txt", files.empty() ? "USE_NEW_PATCH_UPDATE=0" : "USE_NEW_PATCH_UPDATE=1");
    // Without a patch the server offers the version that the package has already, so there is
    // nothing to fetch.
    if (files.empty()) return;
    package.WriteRecords(folder);
    package.Write(pack, PackArchive(files));
    const engine::Json record = package.RecordOf(pack);
    package.Write(server + "PatchRecord.txt",
                  key + "=" + record["S"].get<std::string>() + "+" + record["M"].get<std::string>());
    package.Write(server + "StartVersion.txt", package.version);
}

} // namespace

void MakePackage(const base::Path& source, const base::Path& folder, const std::string& updateServer,
                 const std::string& buildSettings) {
    // Looked for before anything is deleted, so a start in the wrong folder leaves the old package
    // whole.
    const auto usual = base::ReadFile("sample/Build.txt");
    if (!usual) throw base::InvalidOperation("there is no sample/Build.txt here: start at the top of the sources");
    const base::Path stamp = folder / "Sources.txt";
    // Has to come before the folder is removed, since the last stamp lies in it.
    const auto [digest, number] = StateOf(source, stamp);
    std::filesystem::remove_all(folder); // what is left of deleted sources, too
    Package package(folder, number, SettingIn(buildSettings, "VERSION"));
    const std::string config = "MAIN_URL=" + updateServer + "\n" + Read(source / "GameConfig.txt") + "\n";

    engine::BundleWriter builtIn;
    for (const auto& [name, content] : ReadSources(source / "BuiltIn")) builtIn.File(name, content);
    builtIn.File("Config/Platform.txt", "1").File("Config/PackType.txt", "2").File("Config/IsEncrypt.txt", "0");
    // Both texts go in whole, and a value may stand in both; the given settings come first.
    builtIn.File("Config/GameConfig.txt", config + buildSettings + "\n" + *usual);
    package.Write("BuiltIn.vexa3d", builtIn.Bytes());
    engine::BundleWriter start;
    start.File("Start.Scene.json", Read(source / "Start.Scene.json"));
    start.File("ChangeA.Scene.json", "[]").File("ChangeB.Scene.json", "[]"); // shown between two maps
    package.Write("Start.vexa3d", start.Bytes());

    const auto write = [&](const std::string& name, const std::string& text) {
        package.Write(Package::Platform + name, text);
    };
    write("Platform.txt", "1");
    write("AppVersion.txt", package.version);
    // The same as the version of the app, even with a patch: the newer one is told by the server's
    // file alone.
    write("ResVersion.txt", package.version);
    write("GameConfig.txt", config);

    WorldPacker(source, package).Pack(builtIn);
    PackScripts(source / "Lua", package);
    package.AddData("SpriteManifest.dat", "0|0|none");
    // Built after WorldPacker has run, since it lists the resources that were added there. The
    // manifest is itself a bundle, so it is added before the records are written.
    const engine::Json manifest{{"dependencies", package.resources}};
    package.AddBundle("AssetBundles",
                      engine::BundleWriter().File("AssetBundleManifest.BundleManifest.json", manifest.dump()).Bytes());
    package.WriteRecords(Package::Platform + "Record/");
    write("TotalPackList.txt", package.TotalPackList());
    // After the package's own records are written, because it puts the patched bundles into the
    // same record.
    PackServerFiles(source, package);
    package.Write("Sources.txt", digest + " " + number);
}

} // namespace sample
