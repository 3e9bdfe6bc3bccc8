/*
 * Registers the session commands, the bare requests and the two result messages of the command
 * group when AddCommandMessages runs.
 */
#include "logic/protocol/player/CommandMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// One instantiation is enough: both result messages inherit this base, and the bare commands bring
// their own empty overrides, so they use no Record.
template class Record<PDCommonCmdResult, IPacket>;

void AddCommandMessages() {
    PacketRegister::Add<PDClientRegister, PDCharGetList, PDCharPreLogout, PDCharCancelLogout, PDCharConfirmLogout,
                        PDCharLogoutResult, PDEnterSceneComplete, PDPlayerReliveResult, PDChangeBranch, PDPing,
                        PDPingResult, PDResetDaily, PDResetMonth, PDResetWeek, PDGetBag, PDGetEquipBox, PDGetSpiritBag,
                        PDLotteryInfo, PDGetSkills, PDClientSetting, PDHorseBox, PDQuerySign, PDUnlockSign, PDSevenSign,
                        PDGetWisper, PDGetDailyQuest, PDGetOtherBox, PDGetSuitBox, PDGetFestivalBox, PDGetWishBox,
                        PDGetDailyGoal, PDGetRebornBox, PDSellItemBatchResult, PDChargeResult>();
}

} // namespace ClientLogic
