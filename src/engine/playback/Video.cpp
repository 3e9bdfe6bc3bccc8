/*
 * Records requests for full-screen video in one shared list and shows nothing; an empty path is
 * refused and leaves no entry.
 */
#include "engine/playback/Video.h"

#include "base/Statics.h"

namespace engine {

std::vector<Video::Playback>& Video::Played() {
    static base::StaticSlot<std::vector<Playback>, base::ResetStage::Engine> slot;
    return slot.Get();
}

bool Video::PlayFullScreen(std::string path, base::Color background, VideoControls controls, VideoScaling scaling) {
    if (path.empty()) return false;
    Played().push_back({std::move(path), background, controls, scaling});
    return true;
}

} // namespace engine
