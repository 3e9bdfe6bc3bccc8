#pragma once

#include "logic/modules/ActivityNotices.h"
#include "logic/modules/CarnivalNotices.h"
#include "logic/modules/CombatNotices.h"
#include "logic/modules/ItemNotices.h"
#include "logic/modules/ObjectNotices.h"
#include "logic/modules/QuestNotices.h"
#include "logic/modules/SessionNotices.h"
#include "logic/modules/SocialNotices.h"

namespace ClientLogic {

/// What the logic side tells the presentation. The presentation overrides what it listens to; every call comes on the
/// main thread, and no caller waits for an answer. It may call back into the logic side, to connect or disconnect too.
/// Messages, streams and "old" records are valid only during the call: copy what is kept.
class GraphicInterface : public SessionNotices,
                         public ObjectNotices,
                         public CombatNotices,
                         public ItemNotices,
                         public QuestNotices,
                         public SocialNotices,
                         public CarnivalNotices,
                         public ActivityNotices {
public:
    virtual ~GraphicInterface() = default;
};

} // namespace ClientLogic
