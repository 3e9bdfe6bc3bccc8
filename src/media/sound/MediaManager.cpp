#include "media/sound/MediaManager.h"

int MediaManager::OnCreate() {
    SetUpdate(false);
    return 1;
}

void MediaManager::PlaySimpleSound(SOUND_TYPE, base::Vec3, int, float, bool) {}
void MediaManager::StopSound(int) {}
void MediaManager::OnCleanUp() {}
