#pragma once

#include <type_traits>

namespace ClientLogic {

/// A record that holds nothing but an id: what the searches of a CustomArray compare with.
///     const int32_t index = HorseList.Find(KeyOf(&HorseInfo::HorseID, horse_id));
template<class T, class Id>
T KeyOf(Id T::*field, std::type_identity_t<Id> id) {
    T key;
    key.*field = id;
    return key;
}

} // namespace ClientLogic
