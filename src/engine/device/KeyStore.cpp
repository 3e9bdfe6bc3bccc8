/*
 * Finds the installation's key once and then answers from memory. The key comes from a file in the
 * persistent folder, or is made and stored when no file of the right length is there. The
 * application's folder must therefore be set before the first call.
 */
#include "engine/device/KeyStore.h"

#include "base/Error.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "engine/device/Application.h"

#include <fcntl.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr std::size_t KeyLength = 32;

std::string MakeKey() {
    std::string key(KeyLength, '\0');
    if (getentropy(key.data(), key.size()) != 0) throw base::InvalidOperation("the device gives no random bytes");
    return key;
}

/// The folder never holds a part of a key, nor one that others can read.
bool Store(const base::Path& path, const std::string& key) {
    base::Path aside = path;
    aside += ".new";
    const int file = open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) return false;
    const bool written = write(file, key.data(), key.size()) == static_cast<ssize_t>(key.size());
    // The file is closed even after a failed write. Only a complete one is renamed, which replaces
    // the old file in a single step.
    return close(file) == 0 && written && rename(aside.c_str(), path.c_str()) == 0;
}

std::string FindKey() {
    const base::Path& folder = Application::Get().persistentFolder;
    if (folder.empty()) return MakeKey();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const base::Path path = folder / "installation.key";
    if (auto key = base::ReadFile(path); key && key->size() == KeyLength) return *key;
    std::string key = MakeKey();
    // The new key still serves this run when it can't be stored.
    if (!Store(path, key)) base::Log::Warning("the installation's key can't be stored");
    return key;
}

} // namespace

const std::string& KeyStore::InstallationKey() {
    static base::StaticSlot<std::string, base::ResetStage::Engine> slot;
    // Looks first, because FindKey as an argument would run on every call.
    if (const std::string* known = slot.Peek()) return *known;
    return slot.Get(FindKey());
}

} // namespace engine
