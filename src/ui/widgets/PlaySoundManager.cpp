/*
 * Hands sounds to the media manager, with the default id resolved; without a manager nothing
 * plays.
 */
#include "ui/widgets/PlaySoundManager.h"

#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"

void PlaySoundManager::PlaySimpleSound(int type, base::Vec3 pos, int soundId, float volume, bool ignoreTime) const {
    if (MediaManager* media = Man::Media())
        media->PlaySimpleSound(SOUND_TYPE{type}, pos, Resolve(soundId), volume, ignoreTime);
}

void PlaySoundManager::PlayClick(int soundId) const {
    // Tested before Resolve, so the default's -1 passes.
    if (soundId != 0) PlaySimpleSound(static_cast<int>(SOUND_TYPE::UI), {}, soundId, 1, true);
}
