/*
 * Compiles the record code of the donation messages, names six message classes to the packet
 * registry and turns gifts and requests into readable text.
 */
#include "logic/protocol/activities/DonateMessages.h"

#include "base/Format.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/support/TimeAPI.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// Only a Favor of 1 reads as liked; any other value reads as not liked. The brackets are needed
// because + binds tighter than the choice. Donor 7 with 3 items and Favor 1 gives "捐献者id:7,捐献个数:3
// 已点赞".
std::string DonateChipInfo::ToString() const {
    return base::Format("捐献者id:{0},捐献个数:{1}", DonaterID, ItemNum) + (Favor == 1 ? " 已点赞" : " 未点赞");
}

// Time is taken as seconds and shown as hour and minute only, without the day. The second Format
// call counts its places from {0} again. The gifts in DonateChipList aren't printed.
std::string DonateInfo::ToString() const {
    const base::DateTime time = TimeAPI::GetDateTimeBySeconds(Time);
    return base::Format("Count:{0} Time:{1:00}:{2:00}", Count, time.hour, time.minute) +
           base::Format(" 请求者id:{0} 物品id:{1} 个数:{2} 已经获得个数:{3} 点赞次数:{4}", RequesterID, ItemID, ItemNum,
                        GiveNum, FavorNum);
}

template class Record<PDGetDonate, IPacket>;
template class Record<DonateChipInfo>;
template class Record<DonateInfo>;
template class Record<PDGetDonateResult, IPacket>;
template class Record<PDRequestDonate, IPacket>;
template class Record<PDDonate, IPacket>;
template class Record<PDDonateFavor, IPacket>;

void AddDonateMessages() {
    PacketRegister::Add<PDGetDonate, PDGetDonateResult, PDGetOfflineDonate, PDRequestDonate, PDDonate, PDDonateFavor>();
}

} // namespace ClientLogic
