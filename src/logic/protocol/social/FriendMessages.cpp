/*
 * Implements the searches and deletions in the player's friend, black and kill lists, and
 * registers the friend messages. Both work by character GUID: KeyOf makes an otherwise empty
 * record, and the list looks for an entry equal to it.
 */
#include "logic/protocol/social/FriendMessages.h"

#include "base/Format.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

namespace {

using RelationList = CustomArray<DFriendRelationClient>;

// Only the GUID is set, so the search works only while equality ignores name, level and the other
// fields.
DFriendRelationClient KeyOf(uint64_t char_guid) {
    DFriendRelationClient key;
    key.Relation.CharGUID = char_guid;
    return key;
}

// Serves lists of different capacities (100, 30 and 32). A negative index means not found and
// leaves the list as it was. One call removes one entry.
bool Delete(RelationList& list, uint64_t char_guid) {
    const int32_t index = list.Find(KeyOf(char_guid));
    if (index < 0) return false;
    list.Remove(index);
    list.Shrink();
    return true;
}

} // namespace

// Each call returns the same object, so filling it again before it is sent overwrites the earlier
// command.
PDFriendCmd& PDFriendCmd::GetIns() {
    static PDFriendCmd instance;
    return instance;
}

std::string DFriendRelationClient::ToString() const {
    // GuildID and IsOnLine are left out. The second Format call counts its placeholders from 0
    // again.
    return base::Format("CharName:{0}Relation:{1}Level:{2}VipLevel:{3}Fighting:{4}CampID:{5}GuildName:{6}",
                        CharName.GetString(), Relation.ToString(), Level, VipLevel, Fighting, CampID,
                        GuildName.GetString()) +
           base::Format("Role:{0}Sex:{1}", Role, Sex);
}

// The result is a reference, so copy it before deleting from the same list.
const DFriendRelationClient& PDFriendInfoListResult::GetFriendRelationClient(uint64_t char_guid) const {
    return FriendList.FindItem(KeyOf(char_guid));
}
const DFriendRelationClient& PDFriendInfoListResult::GetBlockRelationClient(uint64_t char_guid) const {
    return BlackList.FindItem(KeyOf(char_guid));
}
const DFriendRelationClient& PDFriendInfoListResult::GetKillRelationClient(uint64_t char_guid) const {
    return KillList.FindItem(KeyOf(char_guid));
}
bool PDFriendInfoListResult::DelFriendRelation(uint64_t char_guid) { return Delete(FriendList, char_guid); }
bool PDFriendInfoListResult::DelBlockRelation(uint64_t char_guid) { return Delete(BlackList, char_guid); }
bool PDFriendInfoListResult::DelKillRelation(uint64_t char_guid) { return Delete(KillList, char_guid); }

template class Record<PDFriendCmd, IPacket>;
template class Record<PDFriendCmdResult, IPacket>;
template class Record<DFriendRelationClient>;
template class Record<PDFriendInfoResult, IPacket>;
template class Record<PDRandFriendInfoListResult, IPacket>;
template class Record<PDFriendInfoListResult, IPacket>;

void AddFriendMessages() {
    PacketRegister::Add<PDFriendCmd, PDFriendCmdResult, PDFriendInfoResult, PDRandFriendInfoListResult,
                        PDFriendInfoListResult>();
}

} // namespace ClientLogic
