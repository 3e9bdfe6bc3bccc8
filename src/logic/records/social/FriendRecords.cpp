/*
 * Instantiates the friend relation record and gives its text form, which leaves out CreateTime.
 */
#include "logic/records/social/FriendRecords.h"

#include "base/Format.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

std::string DFriendRelation::ToString() const {
    return base::Format("CharGUID:{0}Role:{1}Sex:{2}", CharGUID, Role, Sex);
}

template class Record<DFriendRelation>;

} // namespace ClientLogic
