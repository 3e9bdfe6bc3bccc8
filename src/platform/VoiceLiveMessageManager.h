#pragma once

#include "common/objects/Singleton.h"

/// Stand-in: hears what the voice and messaging service says. Not yet.
class VoiceLiveMessageManager : public Common::Singleton<VoiceLiveMessageManager> {
public:
    void Init() {}
};
