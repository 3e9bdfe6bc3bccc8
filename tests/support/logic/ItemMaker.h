/*
 * Makes an item from its GUID, id and count, leaving other fields at their defaults.
 */
#pragma once

#include "logic/records/items/ItemRecords.h"

inline ClientLogic::DItem MakeItem(uint64_t guid, uint32_t id, uint16_t count = 1) {
    ClientLogic::DItem item;
    item.ItemGUID = guid;
    item.ItemID = id;
    item.StackCount = count;
    return item;
}
