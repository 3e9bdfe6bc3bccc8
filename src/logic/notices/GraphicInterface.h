#pragma once

#include "logic/notices/ActivityNotices.h"
#include "logic/notices/CarnivalNotices.h"
#include "logic/notices/CombatNotices.h"
#include "logic/notices/ItemNotices.h"
#include "logic/notices/ObjectNotices.h"
#include "logic/notices/QuestNotices.h"
#include "logic/notices/SessionNotices.h"
#include "logic/notices/SocialNotices.h"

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
