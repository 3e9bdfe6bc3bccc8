#pragma once

#include "app/foundation/Singleton.h"

/// Hears what the voice and messaging service says. Not yet.
class VoiceLiveMessageManager : public Common::Singleton<VoiceLiveMessageManager> {
public:
    void Init() {}
};
