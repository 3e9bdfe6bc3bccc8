/*
 * Names the sound types and their numbers; SoundPlayer exempts MUSIC from its loading limit.
 */
#pragma once

#include "base/Enums.h"

#define SOUND_TYPES(X) X(FX, 0) X(VOICE, 1) X(MUSIC, 2) X(UI, 3) X(MAX, 4)
BASE_ENUM(SOUND_TYPE, int, SOUND_TYPES)
