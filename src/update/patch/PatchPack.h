#pragma once

#include <string>

class UpdateState;
namespace engine {
class StopToken;
}

/// Writes the entries of a pack archive as files of a folder, piece by piece, and counts them in the state. Each file
/// holds either its old or its new content. Nothing is written for a pack that is damaged or names a place outside of
/// the folder; after any other failure the files so far stay.
bool UnPackPatchResource(const std::string& readPath, const std::string& SaveParentFilePath, UpdateState& state,
                         const engine::StopToken& stop);
