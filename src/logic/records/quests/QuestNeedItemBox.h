#pragma once

#include "base/OrderedMap.h"
#include "logic/config/ConfigFwd.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

struct NeedInfo {
    int32_t TotalNum = 0;   // what all quests ask for together
    int32_t CurrentNum = 0; // what the player holds, as last reported
};

/// The items that the quests in progress ask for.
class QuestNeedItemBox {
public:
    base::OrderedMap<uint32_t, NeedInfo> ItemList;
    base::OrderedMap<uint16_t, base::OrderedMap<uint32_t, int32_t>> QuestItemList; // counts by item

    void CleanUp();
    /// False when the quest asks for nothing or is noted already.
    bool OnAcceptQuest(uint16_t quest_id, const DBCList& drop_item_list);
    /// An item goes only when the player holds enough for the other quests; until then its total stays as well.
    void OnRemoveQuest(uint16_t quest_id);
    void OnItemUpdateNum(uint32_t item_id, int32_t cur_item_num);
    std::string ToString() const;
};

} // namespace ClientLogic
