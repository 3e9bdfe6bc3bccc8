/*
 * Builds the record code for scene events, such as NPC menus, deaths, announcements and damage
 * totals, and registers their packets through AddSceneEventMessages. The two lists differ on
 * purpose, since one also covers a nested record and the other a derived packet.
 */
#include "logic/protocol/player/SceneEventMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDGossip, IPacket>;
template class Record<PDGossipResult, IPacket>;
template class Record<PDPlayScenario, IPacket>;
template class Record<PDNotifyClient, IPacket>;
template class Record<PDDieAction, IPacket>;
template class Record<PDClientScriptEvent, IPacket>;
template class Record<PDTeamUpdateRealTimeInfo, IPacket>;
template class Record<PDServerTime, IPacket>;
template class Record<PDBoard, IPacket>;
template class Record<PDHatred, IPacket>;
template class Record<PDLoginLineNo, IPacket>;
template class Record<PDSceneLineNumList, IPacket>;
// Instantiated without IPacket and not registered below: it travels as an element of
// PDCombatDamage::DamageList, not as a packet.
template class Record<CombatDamageInfo>;
template class Record<PDCombatDamage, IPacket>;
template class Record<PDAddExp, IPacket>;

void AddSceneEventMessages() {
    // PDClientScriptEventEx adds nothing to PDClientScriptEvent and so has no instantiation above,
    // yet it must be registered as a separate type.
    PacketRegister::Add<PDGossip, PDGossipResult, PDPlayScenario, PDNotifyClient, PDDieAction, PDClientScriptEvent,
                        PDClientScriptEventEx, PDTeamUpdateRealTimeInfo, PDServerTime, PDBoard, PDHatred, PDLoginLineNo,
                        PDSceneLineNumList, PDCombatDamage, PDAddExp>();
}

} // namespace ClientLogic
