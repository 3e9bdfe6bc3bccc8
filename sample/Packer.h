#pragma once

#include "base/Files.h"

#include <string>

namespace sample {

/// Beside the files of a package, for the stand-in update server.
inline constexpr const char* ServerFolder = "UpdateServer";

/// Makes the app package that the client runs from, out of a folder of sources:
///
///     BuiltIn/          what is built into the program: templates as JSON trees, texts
///     Start.Scene.json  the first scene
///     GameConfig.txt    the texts of the start
///     Tables/           configuration tables as text; "Client/TableConfig.txt" lists them
///     Local/            tables of the local world, "SkillConfig.json"; those without a file are empty
///     Resources/        in any folders, a file for each resource id: "1001-Hero.Node.json", "7-Click.AudioClip.json"
///     Maps/             a folder for each, "1-Meadow": its drawing "Ground.map" (see MapDrawing), the other nodes
///                       of its scene in "Scene.json", its own tables; "Trigger.txt" becomes the table "1_trigger"
///     Lua/              scripts; each folder becomes a bundle
///     Patch/Lua/        scripts that the update server's patch puts in place of those, or beside them
///
/// `updateServer` is the address where the client asks first; `buildSettings` has a line for each value that the build
/// shares with its servers; what it doesn't name is taken from "sample/Build.txt". All classes have to be registered.
/// Mistakes in the sources end it: an InvalidOperation has a line for each, with its file. What was in the package's
/// folder before is gone.
void MakePackage(const base::Path& source, const base::Path& package, const std::string& updateServer,
                 const std::string& buildSettings);

} // namespace sample
