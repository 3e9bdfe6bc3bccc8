#pragma once

#include "base/Files.h"

#include <string>

namespace Com::Manager {

/// For the developers' tools: writes the tables of the game, as they were read from their text files, and some of its
/// enumerations as script source.
struct LuaConfigExporter {
    enum class OptType {
        Plain,  // each row holds all its fields
        Compact // frequent values become defaults, and equal texts, arrays and sets are shared
    };

    /// One module for each table that the main table marks, below "Assets/Scripts/Lua/Config", with an index of them.
    /// Throws when a file can't be written.
    static void InitLuaConfigTable(const base::Path& workingFolder = std::filesystem::current_path(),
                                   OptType optType = OptType::Plain);

    // Each appends tables of names and numbers.
    static void InitUIEventType(std::string& text);
    static void InitGameErrorType(std::string& text);
    static void InitObjProperty(std::string& text);
    static void InitServiceTable(std::string& text);
    static void InitConfigTable(std::string& text);

    /// Empties a folder.
    static void DelectDir(const base::Path& folder);
};

} // namespace Com::Manager
