#include "sample/Packer.h"

#include "base/Error.h"
#include "base/ObjectGraph.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/assets/BundleWriter.h"
#include "logic/config/LogicClientConfig.h"
#include "resources/tables/ConfigSerializer.h"
#include "resources/tables/LocalTable.h"
#include "sample/MapDrawing.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>
#include <map>
#include <random>

namespace sample {

using ClientLogic::LogicClientConfig;

namespace {

const std::string Version = "1.0", PatchedVersion = "1.1";

std::string Read(const base::Path& path) {
    auto content = base::ReadFile(path);
    if (!content) throw base::InvalidOperation("can't read " + path.string());
    return std::move(*content);
}

/// The files below a folder, by their paths in there.
std::map<std::string, std::string> ReadAll(const base::Path& folder) {
    std::map<std::string, std::string> files;
    if (!std::filesystem::exists(folder)) return files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            files.emplace(entry.path().lexically_relative(folder).generic_string(), Read(entry.path()));
    return files;
}

/// The package while it grows. It remembers its files for the records that updates compare.
class Package {
public:
    explicit Package(base::Path folder) : folder_(std::move(folder)) {}

    void Write(const std::string& name, std::string_view content) const {
        if (!base::WriteFile(folder_ / name, content)) throw base::InvalidOperation("can't write " + name);
    }
    void AddData(const std::string& name, const std::string& content) {
        Add("", "ConfigRes/" + name, content, dataRecord_);
    }
    void AddBundle(const std::string& name, const std::string& content) {
        Add("AssetBundles/", name, content, bundleRecord_);
    }
    /// Into a folder of the package or of the server.
    void WriteRecords(const std::string& folder) const {
        Write(folder + "DataManifest.json", dataRecord_.dump());
        Write(folder + "ResManifest.json", bundleRecord_.dump());
    }
    const std::string& TotalPackList() const { return list_; }
    /// Of a file that is written.
    engine::Json RecordOf(const std::string& name) const {
        const base::Path path = folder_ / name;
        return {{"M", UpdateFiles::GetFileMD5(path.string()).value_or("")},
                {"S", std::to_string(std::filesystem::file_size(path))}};
    }
    /// From here on the records are those of a later version.
    void ReplaceBundle(const std::string& name, const std::string& file) { bundleRecord_[name] = RecordOf(file); }
    void AddResource(const std::string& id, const engine::BundleWriter& bundle) {
        if (resources.contains(id)) throw base::InvalidOperation("two resources have the id " + id);
        resources[id] = engine::Json::array();
        AddBundle(id, bundle.Bytes());
    }
    engine::Json resources = engine::Json::object(); // the bundles that each one needs: none
    static inline const std::string Platform = "StreamingAssets/Android/";

private:
    void Add(const std::string& folder, const std::string& name, const std::string& content, engine::Json& record) {
        Write(Platform + folder + name, content);
        record[name] = RecordOf(Platform + folder + name);
        list_ += folder + name + "\n";
    }

    base::Path folder_;
    engine::Json dataRecord_, bundleRecord_;
    std::string list_;
};

using MoreTables = std::map<std::string, std::string>; // texts by name

/// The number at the beginning of the name of a file or folder.
std::string IdOf(const base::Path& path) {
    const std::string name = path.filename().string(), id = name.substr(0, name.find_first_not_of("0123456789"));
    if (id.empty()) throw base::InvalidOperation("the name of " + path.string() + " doesn't begin with its id");
    return std::to_string(static_cast<std::int32_t>(std::stoll(id))); // a negative one is written unsigned
}

void PackResources(const base::Path& source, Package& package) {
    for (const auto& [path, content] : ReadAll(source))
        package.AddResource(IdOf(path), engine::BundleWriter().File(base::Path(path).filename().string(), content));
}

MoreTables PackMaps(const base::Path& source, Package& package) {
    MoreTables tables;
    if (!std::filesystem::exists(source)) return tables;
    for (const base::Path& folder : std::set<base::Path>(std::filesystem::directory_iterator(source), {})) {
        const std::string id = IdOf(folder);
        engine::Json scene = engine::Json::array();
        for (const auto& [name, content] : ReadAll(folder)) {
            if (name == "Ground.map") {
                const MapDrawing drawing(content);
                scene.push_back(drawing.SceneNode());
                tables[id + "_path"] = drawing.PathTable();
            } else if (name == "Scene.json") {
                for (const engine::Json& node : engine::ParseJson(content)) scene.push_back(node);
            } else {
                tables[id + "_" + base::ToLower(base::Path(name).stem().string())] = content;
            }
        }
        package.AddResource(id, engine::BundleWriter().File(id + ".Scene.json", scene.dump()));
    }
    return tables;
}

/// A copy of the tables' folder in which the index also names those that are read with their map, and lines end as the
/// table reader wants them to.
void GatherTables(const base::Path& source, const MoreTables& more, const base::Path& folder) {
    auto files = ReadAll(source);
    for (const auto& [name, text] : more) {
        files["Maps/" + name + ".txt"] = text;
        files["Client/TableConfig.txt"] += name + "\t/Maps/" + name + ".txt\t1\t1\t0\t0\n";
    }
    for (const auto& [name, text] : files)
        if (!base::WriteFile(folder / name, base::Replace(base::Replace(text, "\r", ""), "\n", "\r\n")))
            throw base::InvalidOperation("can't write " + name);
}

void PackLocalTables(const base::Path& source, Package& package) {
    auto files = ReadAll(source);
    base::Random::Seed(1); // the parts of a story get random ids, but a world that is packed again has to be the same
    for (const base::ClassInfo* type : base::ClassRegistry::All()) {
        if (!type->IsA(base::ClassOf<ILocalConfig>()) || !type->IsStorable()) continue;
        const auto file = files.extract(type->ShortName() + ".json");
        package.AddData(type->ShortName() + ".dat", ConfigSerializer::PackTable(*type, file ? file.mapped() : "{}"));
    }
    base::Random::Seed(std::random_device()());
    if (!files.empty()) throw base::InvalidOperation(files.begin()->first + " is named after no class of tables");
}

void PackTables(const base::Path& source, Package& package) {
    LogicClientConfig maker;
    maker.HandleConvertStringKey = base::StringHash;
    const auto tables = maker.LoadAllTable(source.string());
    if (!tables) throw base::InvalidOperation("there are no tables in " + source.string());
    const auto add = [&](const std::string& name, const auto& content) {
        package.AddData(name + ".dat", base::WriteObjectGraph(base::ToVariant(content)));
    };
    for (const auto& [name, table] : *tables) add(name, table);
    add("TableConfig", maker.MainTable);

    std::vector<std::string> strings{"null"};
    while (const auto text = maker.GetString(static_cast<std::int32_t>(strings.size()))) strings.emplace_back(*text);
    add("StringData", strings);
    std::vector<std::int32_t> numbers;
    for (std::int32_t i = 0; maker.GetInt(i, 1) == maker.GetInt(i, 2); ++i) numbers.push_back(maker.GetInt(i, 0));
    add("IntData", numbers);
}

/// A bundle for each folder, by its name.
std::map<std::string, engine::BundleWriter> BundleScripts(const base::Path& source) {
    std::map<std::string, engine::BundleWriter> bundles;
    for (const auto& [path, script] : ReadAll(source)) {
        const std::size_t slash = path.rfind('/');
        const bool isInFolder = slash != std::string::npos;
        const std::string folder = isInFolder ? "_" + base::Replace(path.substr(0, slash), "/", "_") : "";
        bundles["Lua/Lua" + folder + ".vexa3d"].File(path.substr(isInFolder ? slash + 1 : 0) + ".bytes", script);
    }
    return bundles;
}

void PackScripts(const base::Path& source, Package& package) {
    std::string list;
    for (const auto& [name, bundle] : BundleScripts(source)) {
        package.AddBundle(name, bundle.Bytes());
        list += name + "\n";
    }
    package.AddData("LuaList.dat", list);
}

std::string PackArchive(const std::map<std::string, std::string>& files) {
    const auto number = [](std::size_t value) {
        return std::string{static_cast<char>(value), static_cast<char>(value >> 8), static_cast<char>(value >> 16),
                           static_cast<char>(value >> 24)};
    };
    std::size_t start = 8;
    for (const auto& [name, content] : files) start += 12 + name.size();
    std::string head = number(4) + number(files.size()), data;
    for (const auto& [name, content] : files) {
        head += number(name.size()) + name + number(start + data.size()) + number(content.size());
        data += content;
    }
    return head + data;
}

/// What the update server offers: the package's version, or the next one when the source has a patch.
void PackServerFiles(const base::Path& patch, Package& package) {
    const std::string server = std::string(ServerFolder) + "/Android/", key = Version + "_" + PatchedVersion;
    const std::string folder = server + key + "PatchResource/", pack = folder + key + "PatchPack";
    std::map<std::string, std::string> files;
    for (const auto& [name, bundle] : BundleScripts(patch / "Lua")) {
        package.Write(folder + name, files["AssetBundles/" + name] = bundle.Bytes());
        package.ReplaceBundle(name, folder + name);
    }
    package.Write(server + "AppVersion.txt", Version);
    package.Write(server + "ResVersion.txt", files.empty() ? Version : PatchedVersion);
    package.Write(server + "Options.txt", files.empty() ? "USE_NEW_PATCH_UPDATE=0" : "USE_NEW_PATCH_UPDATE=1");
    if (files.empty()) return;
    package.WriteRecords(folder);
    package.Write(pack, PackArchive(files));
    const engine::Json record = package.RecordOf(pack);
    package.Write(server + "PatchRecord.txt",
                  key + "=" + record["S"].get<std::string>() + "+" + record["M"].get<std::string>());
    package.Write(server + "StartVersion.txt", Version);
}

} // namespace

void MakePackage(const base::Path& source, const base::Path& folder, const std::string& updateServer,
                 const std::string& buildSettings) {
    Package package(folder);
    const std::string config = "MAIN_URL=" + updateServer + "\n" + Read(source / "GameConfig.txt");

    engine::BundleWriter builtIn;
    for (const auto& [name, content] : ReadAll(source / "BuiltIn")) builtIn.File(name, content);
    builtIn.File("Config/Platform.txt", "1").File("Config/PackType.txt", "2").File("Config/IsEncrypt.txt", "0");
    builtIn.File("Config/GameConfig.txt", config + buildSettings);
    package.Write("BuiltIn.vexa3d", builtIn.Bytes());
    engine::BundleWriter start;
    start.File("Start.Scene.json", Read(source / "Start.Scene.json"));
    start.File("ChangeA.Scene.json", "[]").File("ChangeB.Scene.json", "[]"); // shown between two maps
    package.Write("Start.vexa3d", start.Bytes());

    const auto write = [&](const std::string& name, const std::string& text) {
        package.Write(Package::Platform + name, text);
    };
    write("Platform.txt", "1");
    write("AppVersion.txt", Version);
    write("ResVersion.txt", Version);
    write("GameConfig.txt", config);

    PackResources(source / "Resources", package);
    const base::Path tables = folder / "Tables";
    GatherTables(source / "Tables", PackMaps(source / "Maps", package), tables);
    PackTables(tables, package);
    std::filesystem::remove_all(tables);
    PackLocalTables(source / "Local", package);
    PackScripts(source / "Lua", package);
    package.AddData("SpriteManifest.dat", "0|0|none");
    const engine::Json manifest{{"dependencies", package.resources}};
    package.AddBundle("AssetBundles",
                      engine::BundleWriter().File("AssetBundleManifest.BundleManifest.json", manifest.dump()).Bytes());
    package.WriteRecords(Package::Platform + "Record/");
    write("TotalPackList.txt", package.TotalPackList());
    PackServerFiles(source / "Patch", package);
}

} // namespace sample
