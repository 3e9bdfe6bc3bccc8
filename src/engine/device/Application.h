#pragma once

#include "base/Enums.h"
#include "base/Files.h"

namespace engine {

#define ENGINE_PLATFORMS(X) X(MacEditor, 0) X(WindowsPlayer, 2) X(WindowsEditor, 7) X(IPhone, 8) X(Android, 11)
BASE_ENUM(Platform, int, ENGINE_PLATFORMS)

enum class Reachability { None = 0, Carrier = 1, LocalNetwork = 2 };

/// What the program is told about itself and where it may keep files. Set once at start, before any other thread reads
/// it; a test sets what it needs. Folders are written without a closing "/".
struct Application {
    Platform platform = Platform::Android;
    bool isEditor = false;
    bool isPlaying = true;
    std::string bundleIdentifier = "com.example.client";
    std::string company, product;

    base::Path dataFolder;       // the program's own files; ends in "Assets"
    base::Path streamingFolder;  // read-only files that come with the package
    base::Path persistentFolder; // private storage
    base::Path cacheFolder;      // may be emptied between runs

    Reachability reachability = Reachability::LocalNetwork;
    /// The address that was last handed to the device's browser.
    std::string openedAddress;

    static Application& Get();
    void OpenAddress(std::string address) { openedAddress = std::move(address); }
};

} // namespace engine
