#pragma once

#include "logic/wire/CustomArray.h"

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

/// Takes a record into the place of the one with the same id, else adds it if there is room. Answers what was there
/// before: a clean record for a new id.
template<class T>
T Store(CustomArray<T>& list, const T& record) {
    const int32_t index = list.Find(record);
    T before = std::as_const(list)[index];
    if (index >= 0)
        list[index].CopyFrom(record);
    else
        list.Add(record);
    return before;
}

} // namespace ClientLogic
