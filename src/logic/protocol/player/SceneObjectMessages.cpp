/*
 * Builds the record code for messages about objects, camps and doors in the scene, and registers
 * the packet types when AddSceneObjectMessages is called.
 */
#include "logic/protocol/player/SceneObjectMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDObjLevelUp, IPacket>;
template class Record<PDSpecialObjBaseInfo, IPacket>;
template class Record<PDForceFieldTrigger, IPacket>;
// One instantiation serves PDTouchObj, PDReqObjBaseInfo and PDReqCampUpdate, which add no fields.
// These three are registered below; ObjectRequest itself is just their base.
template class Record<ObjectRequest, IPacket>;
template class Record<PDTouchObjResult, IPacket>;
template class Record<PDCollideObj, IPacket>;
template class Record<PDUpdateObstacle, IPacket>;
template class Record<PDOpenDynamicObstacles, IPacket>;
template class Record<PDReqObjBaseInfoResult, IPacket>;
template class Record<PDCampUpdateResult, IPacket>;

void AddSceneObjectMessages() {
    // PDCampSettlement takes its fields from PDCommonCmd, which is not among the records
    // instantiated here.
    PacketRegister::Add<PDObjLevelUp, PDSpecialObjBaseInfo, PDForceFieldTrigger, PDTouchObj, PDReqObjBaseInfo,
                        PDReqCampUpdate, PDTouchObjResult, PDCollideObj, PDUpdateObstacle, PDOpenDynamicObstacles,
                        PDReqObjBaseInfoResult, PDCampUpdateResult, PDCampSettlement>();
}

} // namespace ClientLogic
