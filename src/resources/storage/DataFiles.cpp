/*
 * Fetches files of the package or its updates and hands their content to callbacks. AssetsPath
 * decides the location, and Fetch then takes the bytes from a stream pack or through the Loader.
 * Read passes the bytes on as they came, while TextOf and OpenBundle also decipher them where
 * needed.
 */
#include "resources/storage/DataFiles.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/assets/Bundle.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ServerConfig.h"

namespace Com::Res {

namespace {

// Empty unless SetReader was called, and then Read takes its normal way.
base::StaticSlot<DataFiles::Reader, base::ResetStage::Resources> reader;

/// By the marks at both ends: one enciphered file in 65,536 begins with "PK".
bool IsPlainArchive(std::string_view bytes) {
    // An archive without entries consists of the end mark's record alone, hence the second
    // beginning. A comment may follow that record, so the mark is searched for from the back.
    return (bytes.starts_with("PK\3\4") || bytes.starts_with("PK\5\6")) && bytes.rfind("PK\5\6") != bytes.npos;
}

} // namespace

void DataFiles::Read(const std::string& name, Done done) {
    const auto file = base::SafeJoin(AssetsPath::CONFIG_RES, name + ".dat");
    if (!file) return done({});
    // Forward slashes on every platform, which the search for '/' below relies on:
    // "ConfigRes/Item.dat" is fetched under the name "Item.dat".
    const std::string path = file->generic_string();
    if (const Reader& own = reader.Get()) return own(path, std::move(done));
    // An empty file is reported like a missing one.
    Fetch(AssetsPath::GetDataPackPath(path), path.substr(path.find('/') + 1),
          [done](const Answer& answer) { done(answer.bytes.empty() ? std::nullopt : std::optional(answer.bytes)); });
}

void DataFiles::SetReader(Reader own) { reader.Get() = std::move(own); }

// A file that a patch has put into the private storage fails the test of the location, so it is
// never looked up in a pack.
bool DataFiles::IsInStreamPack(const std::string& location) {
    return ServerConfig::GetGameConfig("READ_STREAM_PACK", "0") == "1" &&
           location.find(AssetsPath::streamingAssetsPath()) != std::string::npos &&
           GameConfig::ResMod() == RESOURCE_MOD::MOBILE_PACK;
}

void DataFiles::Fetch(const std::string& location, const std::string& name, std::function<void(const Answer&)> done) {
    if (IsInStreamPack(location)) {
        PackResourceManager::GetAssetBundleFromPack(
            AssetsPath::GetNewPath(name),
            [done](const std::string& bytes, const base::Variant&, const base::Variant&) {
                done({.isFromPack = true, .bytes = bytes});
            },
            true);
        return;
    }
    const auto loader = Loader::Instance();
    if (!loader) return done({.error = "the client ends"});
    loader->StartLoad(location, [done](const base::Variant&, engine::WebRequest* www) {
        if (!www)
            done({.error = "the request can't be started"});
        else
            done({.bytes = www->Bytes(), .error = www->Error()});
    });
}

engine::Bundle* DataFiles::OpenBundle(std::string bytes) {
    // The setting covers the whole build, yet a bundle may still arrive plain, and deciphering
    // that would ruin it.
    if (GameConfig::IsEncryptPack && !IsPlainArchive(bytes)) bytes = AssetsPath::DecryptionAssetBundle(bytes);
    return engine::Bundle::Open(std::move(bytes));
}

std::string DataFiles::TextOf(const Answer& answer, const std::string& location) {
    std::string text(base::Trim(answer.bytes));
    // The exchange empties the text before deciphering starts, so a failure leaves it empty
    // instead of passing on enciphered characters.
    if (!text.empty() && AssetsPath::IsEncryptPath(location))
        base::Guard("text of the package", [&] { text = AssetsPath::DecryptionString(std::exchange(text, {})); });
    return text;
}

void DataFiles::FetchText(const std::string& name, std::function<void(const std::string& text)> done) {
    const std::string location = AssetsPath::GetDataPackPath(AssetsPath::CONFIG_RES + name);
    // Captures copies, as the answer may come after this method has returned. TextOf must judge
    // the same location that was read.
    Fetch(location, name, [=](const Answer& answer) { done(TextOf(answer, location)); });
}

} // namespace Com::Res
