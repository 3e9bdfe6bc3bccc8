/*
 * Compiles the record code of the combat messages and enters them in the packet register. The
 * effect list adds its own size, read and write, which all go by one clamped count and so agree on
 * the entries that travel.
 */
#include "logic/protocol/combat/CombatMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

uint32_t PDObjEffectList::GetPacketSize() const {
    return Record::GetPacketSize() + UsedNum() * ClientEffectParam().GetPacketSize();
}

void PDObjEffectList::Read(PacketStream& stream) {
    Record::Read(stream);
    // Clamped before the loop: a received 70 becomes 64 and -3 becomes 0, so no read passes the
    // list's end.
    Count = UsedNum();
    for (int32_t i = 0; i < Count; ++i) ObjEffectList[i].Read(stream);
}

void PDObjEffectList::Write(PacketStream& stream) const {
    stream.Write<uint32_t>(ObjID);
    stream.Write<int32_t>(UsedNum());
    for (int32_t i = 0; i < UsedNum(); ++i) ObjEffectList[i].Write(stream);
}

template class Record<PDObjEffect, IPacket>;
template class Record<PDObjEffectList, IPacket>;
template class Record<PDLockObj, IPacket>;
template class Record<PDDamageInfo, IPacket>;
template class Record<PDPlayerDie, IPacket>;
template class Record<PDPlayerRelive, IPacket>;
template class Record<PDHurtBack, IPacket>;
template class Record<PDBeControl, IPacket>;
template class Record<PDBeContorlMoveEnd, IPacket>;

void AddCombatMessages() {
    // PDLockObjResult needs no instantiation above, as it inherits the record of PDLockObj.
    PacketRegister::Add<PDObjEffect, PDObjEffectList, PDLockObj, PDLockObjResult, PDDamageInfo, PDPlayerDie,
                        PDPlayerRelive, PDHurtBack, PDBeControl, PDBeContorlMoveEnd>();
}

} // namespace ClientLogic
