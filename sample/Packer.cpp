#include "sample/Packer.h"

#include "base/Error.h"
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "common/objects/NewObject.h"
#include "engine/assets/BundleWriter.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/EncryptAPI.h"
#include "resources/tables/LocalConfig.h"

#include <algorithm>
#include <map>

namespace sample {

using ClientLogic::LogicClientConfig;

namespace {

constexpr const char* Version = "1.0";

std::string Read(const base::Path& path) {
    auto content = base::ReadFile(path);
    if (!content) throw base::InvalidOperation("can't read " + path.string());
    return std::move(*content);
}

/// The files below a folder, by their paths in there.
std::map<std::string, std::string> ReadAll(const base::Path& folder) {
    std::map<std::string, std::string> files;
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
    void WriteRecords() const {
        Write(Platform + "Record/DataManifest.json", "{" + dataRecord_ + "}");
        Write(Platform + "Record/ResManifest.json", "{" + bundleRecord_ + "}");
        Write(Platform + "TotalPackList.txt", list_);
    }
    static inline const std::string Platform = "StreamingAssets/Android/";

private:
    void Add(const std::string& folder, const std::string& name, const std::string& content, std::string& record) {
        Write(Platform + folder + name, content);
        record += (record.empty() ? "\"" : ",\"") + name + R"(":{"M":")" +
                  ClientLogic::EncryptAPI::MD5Encrypt(content) + R"(","S":")" + std::to_string(content.size()) + "\"}";
        list_ += name + "\n";
    }

    base::Path folder_;
    std::string dataRecord_, bundleRecord_, list_;
};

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

    // The tables of the local world that every start reads. The sample has nothing to say there.
    for (const char* name : {"ResCacheConfig", "MusicPlayConfig", "SoundPlayConfig", "OtherConfig"}) {
        const base::ClassInfo* type = base::ClassRegistry::Find(name);
        if (std::shared_ptr<ILocalConfig> table = Common::NewObject<ILocalConfig>(type)) add(name, table);
    }
}

void PackScripts(const base::Path& source, Package& package) {
    std::map<std::string, engine::BundleWriter> bundles;
    for (const auto& [path, script] : ReadAll(source)) {
        const std::size_t slash = path.rfind('/');
        const bool isInFolder = slash != std::string::npos;
        const std::string folder = isInFolder ? "_" + base::Replace(path.substr(0, slash), "/", "_") : "";
        bundles["Lua/Lua" + folder + ".vexa3d"].File(path.substr(isInFolder ? slash + 1 : 0) + ".bytes", script);
    }
    std::string list;
    for (const auto& [name, bundle] : bundles) {
        package.AddBundle(name, bundle.Bytes());
        list += name + "\n";
    }
    package.AddData("LuaList.dat", list);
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
    package.Write("Start.vexa3d",
                  engine::BundleWriter().File("Start.Scene.json", Read(source / "Start.Scene.json")).Bytes());

    const auto write = [&](const std::string& name, const std::string& text) {
        package.Write(Package::Platform + name, text);
    };
    write("Platform.txt", "1");
    write("AppVersion.txt", Version);
    write("ResVersion.txt", Version);
    write("Options.txt", "SHOW_PATCH_UPDATE_SIZE=0\n");
    write("GameConfig.txt", config);

    PackTables(source / "Tables", package);
    PackScripts(source / "Lua", package);
    package.AddData("SpriteManifest.dat", "0|0|none");
    package.AddBundle(
        "AssetBundles",
        engine::BundleWriter().File("AssetBundleManifest.BundleManifest.json", R"({"dependencies": {}})").Bytes());
    package.WriteRecords();
}

} // namespace sample
