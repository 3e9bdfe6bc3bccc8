/*
 * Turns the field lists of the skill messages into compiled record code and enters the messages in
 * the packet register. The explicit instantiations sit here because this unit includes
 * RecordOperations.h, which the message header doesn't include itself. AddSkillMessages has to run
 * before the register can know these types.
 */
#include "logic/protocol/combat/SkillMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDUseSkill, IPacket>;
template class Record<PDUseSkillResult, IPacket>;
template class Record<PDBreakSkill, IPacket>;
template class Record<PDSkillLoadSuccess, IPacket>;
template class Record<PDGetSkillsResult, IPacket>;
template class Record<PDDeleteSkill, IPacket>;
template class Record<PDSkillChange, IPacket>;
// Has no IPacket base: it travels as an entry of PDSkillLevelUp and so is absent from the register
// below.
template class Record<SkillLevelUp_Info>;
template class Record<PDSkillLevelUp, IPacket>;
template class Record<PDMountRune, IPacket>;
template class Record<PDSpreadRune, IPacket>;
template class Record<PDDieRewardSpread, IPacket>;
template class Record<PDEquipRune, IPacket>;
template class Record<PDResetRune, IPacket>;
template class Record<PDSkillSlotChange, IPacket>;
template class Record<PDGetSkillSlotResult, IPacket>;
template class Record<PDCDInfo, IPacket>;
template class Record<PDCDInfoUpdate, IPacket>;
template class Record<PDCDList, IPacket>;
template class Record<PDUpdateRuneEnergy, IPacket>;
template class Record<PDNotifyRuneBall, IPacket>;

void AddSkillMessages() {
    // A new message needs its name here as well as an instantiation above.
    PacketRegister::Add<PDUseSkill, PDUseSkillResult, PDBreakSkill, PDSkillLoadSuccess, PDGetSkillsResult,
                        PDDeleteSkill, PDSkillChange, PDSkillLevelUp, PDMountRune, PDSpreadRune, PDDieRewardSpread,
                        PDEquipRune, PDResetRune, PDSkillSlotChange, PDGetSkillSlotResult, PDCDInfo, PDCDInfoUpdate,
                        PDCDList, PDUpdateRuneEnergy, PDNotifyRuneBall>();
}

} // namespace ClientLogic
