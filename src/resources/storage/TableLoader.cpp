/*
 * Fetches a table by name and hands it to a callback with the caller's parameter. In an editor
 * without packs it is parsed from a text source before the call returns; otherwise the data file
 * is read and deserialized.
 */
#include "resources/storage/TableLoader.h"

#include "engine/device/Application.h"
#include "logic/config/LogicClientConfig.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ObjectSerializer.h"

#include <filesystem>

namespace Com::Res {

namespace {

using ClientLogic::Config;
using ClientLogic::TablePtr;

/// The table from its sources, in development: the first text file whose path holds the name.
TablePtr ReadSource(const std::string& fileName) {
    const base::Path folder = AssetsPath::dataPath() + TableLoader::LOCAL_CONFIG_PATH;
    std::error_code error;
    // For a missing folder the error code makes this an end iterator, so the loop is skipped and
    // the result is null.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error)) {
        const std::string path = file.path().string();
        if (path.ends_with(".txt") && path.find(fileName) != std::string::npos)
            return Config().LoadTable(fileName, path, true, nullptr, {}, nullptr, {});
    }
    return nullptr;
}

} // namespace

void TableLoader::StartLoadTable(const std::string& fileName, OnLoad OnLoaded, base::Variant par) {
    if (engine::Application::Get().isEditor && !GameConfig::IsPack()) return OnLoaded(ReadSource(fileName), par);
    // The lambda copies its captures, since it may run after this call has returned.
    DataFiles::Read(fileName, [=](const std::optional<std::string>& content) {
        TablePtr table;
        const std::string path = AssetsPath::CONFIG_RES + fileName + ".dat";
        if (content) table = Config().AdoptTable(ObjectSerializer::Deserialize(path, *content));
        OnLoaded(table, par);
    });
}

} // namespace Com::Res
