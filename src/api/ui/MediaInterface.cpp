// Sounds, music and stories.
#include "api/ui/UIFacades.h"
#include "common/framework/Man.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "media/sound/MusicController.h"
#include "script/binding/Module.h"
#include "ui/widgets/PlaySoundManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

namespace LuaInterfaces {
namespace {

namespace fs = std::filesystem;

// What the script leaves out falls back to volume 1 and to ignoreTime true. The short form
// registered below comes through here too, with the origin as its position, so both share these
// defaults.
void PlaySimpleSound(int type, int id, float x, float y, float z, std::optional<float> volume,
                     std::optional<bool> ignoreTime, std::optional<int> /*reverbType*/) {
    PlaySoundManager::Instance().PlaySimpleSound(type, {x, y, z}, id, volume.value_or(1), ignoreTime.value_or(true));
}

// Compares whole path parts, not text: against /data/app, the folder /data/app/x gives "x" and
// passes, while /data/app2 gives "../app2" and fails. The top folder itself gives "." and passes.
// An empty top admits nothing.
bool IsWithin(const fs::path& folder, const fs::path& top) {
    if (top.empty()) return false;
    const fs::path way = folder.lexically_relative(fs::weakly_canonical(top));
    return !way.empty() && *way.begin() != "..";
}

/// Deletes the dumps of the profiler in one of the client's own folders.
void DelectDir(const std::string& srcPath) {
    const engine::Application& app = engine::Application::Get();
    std::error_code error;
    // Links and ".." are resolved before the folder is compared, or a path could start inside a
    // client folder and lead out of it. A path that doesn't exist fails here and ends in the
    // exception below.
    const fs::path folder = fs::canonical(srcPath, error);
    if (error || !fs::is_directory(folder) ||
        (!IsWithin(folder, app.persistentFolder) && !IsWithin(folder, app.cacheFolder)))
        throw std::invalid_argument("no folder of the client: " + srcPath);
    // The entries are gathered before the first removal, because a directory iterator doesn't
    // promise what it shows once the folder changes under it. Subfolders aren't entered.
    for (const fs::directory_entry& entry : std::vector(fs::directory_iterator(folder), {})) {
        if (entry.is_directory(error) || !entry.path().string().ends_with(".prof")) continue;
        // remove also returns false for a file that is already gone, without an error; only a real
        // failure is logged, and the loop goes on with the next file.
        if (!fs::remove(entry.path(), error) && error) ClientLogic::Debug::LogError(error.message());
    }
}

} // namespace

void RegisterMediaInterface(script::Module& facade) {
    facade.Function("InitDefineSound", [](int sound_id) { PlaySoundManager::Instance().InitDefineSound(sound_id); })
        .Function(
            "PlaySimpleSound", [](int type, int id) { PlaySimpleSound(type, id, 0, 0, 0, {}, {}, {}); },
            &PlaySimpleSound)
        // In spite of its name it stops by the id of a sound; -1 stops all.
        .Function("StopSoundByType", [](int type) { base::Deref(Man::Media()).StopSound(type); })
        .Function("MusicControllerPlayMusic", [](int id) { MusicController::Instance().PlayBG(id); })
        .Function("PlayThemeMusic", [](int id) { MusicController::Instance().PlayTheme(id); })
        .Function("RecoverBGMusic", [] { MusicController::Instance().RecoverBG(); })
        .Function("MusicControllerStop", [] { MusicController::Instance().Stop(); })
        .Function("PlayStory", [](int story_id) { base::Deref(Man::Story()).StartStory(story_id); })
        .Function("PlayVoice", [](int voice_id) { base::Deref(Man::Chat()).ShowChatStory(voice_id, 1); })
        .Function("DelectDir", &DelectDir);

    // This client has no profiler for its scripts.
    facade.Function("IsTestProfiler", [] { return false; });
    // The names stay callable with whatever arguments and do nothing, so scripts that call them
    // need no check of their own.
    for (const char* name : {"OnDebugHook", "ReportProfiler", "PauseProfiler", "ResumeProfiler", "DelectProfiler"})
        facade.Function(name, [](const script::ExtraArguments&) {});
}

} // namespace LuaInterfaces
