/*
 * Turns server messages into script events: every entry of the included list becomes a
 * LogicGraphicInterface method that does nothing but call Raise. Raise may copy an argument, which
 * takes its complete type, hence the message headers.
 */
#include "logic/modules/combat/CDLogic.h"
#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "logic/records/social/GuildRecords.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/bridge/Raise.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

// The first argument is a method's name with its parameter list, whose parentheses protect its
// commas; the rest goes to Raise, event first.
#define NOTICE(notice, ...)                                                                                            \
    void LogicGraphicInterface::notice { Raise(__VA_ARGS__); }
#include "presentation/bridge/PlainNotices.inl"
#undef NOTICE

} // namespace Client
