/*
 * Describes one related player as a record whose fields are handed to a visitor by name.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// The other player of a friendship or an enmity.
class DFriendRelation : public Record<DFriendRelation> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint8_t Role = INVALID_ID;
    uint8_t Sex = 0;
    uint32_t CreateTime = INVALID_ID;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    // Role, Sex and CreateTime don't count, so records of the same player match even when those
    // differ.
    bool Equals(const DFriendRelation& other) const { return CharGUID == other.CharGUID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Role", Role);
        v("Sex", Sex);
        v("CreateTime", CreateTime);
    }
};

} // namespace ClientLogic
