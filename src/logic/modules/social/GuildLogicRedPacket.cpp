/*
 * Sends the requests to publish and grab red packets and applies the server's updates to the two
 * lists in m_Data. Both kinds of update run through UpdateRedPacket, which differs only in the
 * list and the notification it is given.
 */
#include "logic/modules/social/GuildLogic.h"
#include "logic/notices/GraphicInterface.h"

namespace ClientLogic {

void GuildLogic::PublishPendRedPacket_Request(uint16_t index, uint16_t new_num) {
    // Publishing with a count of zero is dropped without a packet or a notice.
    if (new_num == 0) return;
    SendCommand(PDGuildCmd_WorldClient::PublishRedPacket,
                {ValueHelper::USHORT_TO_SHORT(index), ValueHelper::USHORT_TO_SHORT(new_num)});
}

void GuildLogic::GrabPendRedPacket_Request(uint16_t index) {
    SendCommand(PDGuildCmd_WorldClient::GrabRedPacket, {ValueHelper::USHORT_TO_SHORT(index)});
}

void GuildLogic::OnPendRedPacket_OnResult(const PDGuildCmdPendRedPacketSC& input) {
    UpdateRedPacket(m_Data.PendRedPacketList, input, &GraphicInterface::OnGuildPendRedPacketUpdate);
}
void GuildLogic::OnRedPacket_OnResult(const PDGuildCmdRedPacketSC& input) {
    UpdateRedPacket(m_Data.RedPacketList, input, &GraphicInterface::OnGuildRedPacketUpdate);
}

/// An invalid red packet empties its place. The others keep theirs: the server knows them by it.
template<class Message, class RedPacket>
void GuildLogic::UpdateRedPacket(CustomArray<RedPacket>& list, const Message& input,
                                 void (SocialNotices::*notification)(uint16_t, const RedPacket&, const RedPacket&)) {
    if (input.Index >= list.GetMaxNum()) return;
    // A copy, not a reference: Update overwrites this place, and the notification needs the old
    // and the new state side by side.
    const RedPacket old_info = list[input.Index];
    list.Update(input.Index, input.RedPacket);
    list.TrimEnd();
    (GetGraphicInterface().*notification)(input.Index, input.RedPacket, old_info);
}

} // namespace ClientLogic
