#pragma once

#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/items/MallLogic.h"
#include "logic/protocol/items/ItemMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/ItemMaker.h"
#include "support/logic/LogicSession.h"

/// A player of level 39 in a scene, with the item modules and a few kinds of items. The recorder shows positions as
/// "2/7": slot 7 of box 2.
class ItemSession : public testing::Test {
protected:
    ItemSession();

    using Slots = std::vector<std::pair<uint32_t, ClientLogic::DItem>>;
    /// Fills a box with these items and opens its first slots.
    static void Fill(ClientLogic::DItemBox& box, const Slots& items, uint32_t open);
    /// The server sends the bag, with ten open slots.
    std::string TellBag(const Slots& items);
    /// A notice about the main player.
    std::string TellNotice(uint8_t type, uint16_t prop_id, int32_t val, int32_t val2 = 0);
    /// The move that the client has asked for, as "2/3>2/4"; else whatever it has sent.
    std::string Moved();
    /// All that the boxes hold.
    std::string Boxes();
    static std::string Show(const ClientLogic::BOX_POS& pos) {
        return std::to_string(pos.BoxType) + "/" + std::to_string(pos.BoxIndex);
    }

    LogicSession session;
    ConfigTables tables;
    ClientLogic::ItemLogic& items;
    std::string shown; // the positions that notifications have shown
};
