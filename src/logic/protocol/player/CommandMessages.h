/*
 * Defines messages without a body and replies with a single number. A bare command inherits empty
 * packet operations, so its type alone tells it from the others. The replies share one field list,
 * which a visitor walks by way of Fields.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A message that says everything by its id.
class PDCommonCmd : public IPacket {
public:
    // There is no state to reset, to copy or to put on the wire. A command that gets a field can't
    // stay on this base, since the field would be neither sent nor cleared.
    void CleanUp() override {}
    void CopyFrom(const PDCommonCmd&) {}
    void Read(PacketStream&) override {}
    void Write(PacketStream&) const override {}
    // Agrees with Write, which adds nothing to the stream.
    uint32_t GetPacketSize() const override { return 0; }
};

// the session
class PDClientRegister : public PDCommonCmd {};
class PDCharGetList : public PDCommonCmd {};
class PDCharPreLogout : public PDCommonCmd {};
class PDCharCancelLogout : public PDCommonCmd {};
class PDCharConfirmLogout : public PDCommonCmd {};
class PDCharLogoutResult : public PDCommonCmd {};
class PDEnterSceneComplete : public PDCommonCmd {};
class PDPlayerReliveResult : public PDCommonCmd {};
class PDChangeBranch : public PDCommonCmd {};
class PDPing : public PDCommonCmd {};
class PDPingResult : public PDCommonCmd {};
class PDResetDaily : public PDCommonCmd {};
class PDResetMonth : public PDCommonCmd {};
class PDResetWeek : public PDCommonCmd {};

// requests for what belongs to the main player
class PDGetBag : public PDCommonCmd {};
class PDGetEquipBox : public PDCommonCmd {};
class PDGetSpiritBag : public PDCommonCmd {};
class PDLotteryInfo : public PDCommonCmd {};
class PDGetSkills : public PDCommonCmd {};
class PDClientSetting : public PDCommonCmd {};
class PDHorseBox : public PDCommonCmd {};
class PDQuerySign : public PDCommonCmd {};
class PDUnlockSign : public PDCommonCmd {};
class PDSevenSign : public PDCommonCmd {};
class PDGetWisper : public PDCommonCmd {};
class PDGetDailyQuest : public PDCommonCmd {};
class PDGetOtherBox : public PDCommonCmd {};
class PDGetSuitBox : public PDCommonCmd {};
class PDGetFestivalBox : public PDCommonCmd {};
class PDGetWishBox : public PDCommonCmd {};
class PDGetDailyGoal : public PDCommonCmd {};
class PDGetRebornBox : public PDCommonCmd {};

/// A reply that holds only whether it went well: 0, or an error code.
class PDCommonCmdResult : public Message<PDCommonCmdResult> {
public:
    int32_t Result = 0;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
    }
};
// Adds only a type to register. Fields is a template and can't be virtual, so a field added here
// would not be reached through the base, which is built for PDCommonCmdResult.
class PDSellItemBatchResult : public PDCommonCmdResult {};
class PDChargeResult : public PDCommonCmdResult {};

} // namespace ClientLogic
