#pragma once

#include "base/Files.h"

#include <string>

namespace sample {

/// Makes the app package that the client runs from, out of a folder of sources:
///
///     BuiltIn/          what is built into the program: templates as JSON trees, texts
///     Start.Scene.json  the first scene
///     GameConfig.txt    the texts of the start
///     Tables/           configuration tables as text; "Client/TableConfig.txt" lists them
///     Lua/              scripts; each folder becomes a bundle
///
/// `updateServer` is the address where the client asks first; `buildSettings` has a line for each value that the build
/// shares with its servers. All classes have to be registered.
void MakePackage(const base::Path& source, const base::Path& package, const std::string& updateServer,
                 const std::string& buildSettings);

} // namespace sample
