/*
 * Keeps the needs of quests in two forms: by quest in QuestItemList, and summed by item in
 * ItemList. Accepting a quest fills both, removing it uses its own list to find the items to drop,
 * and reported counts change ItemList alone.
 */
#include "logic/records/quests/QuestNeedItemBox.h"

#include "logic/config/ConfigTable.h"

namespace ClientLogic {

void QuestNeedItemBox::CleanUp() {
    ItemList.clear();
    QuestItemList.clear();
}

bool QuestNeedItemBox::OnAcceptQuest(uint16_t quest_id, const DBCList& drop_item_list) {
    // Noting a quest twice would add its counts to the totals twice.
    if (drop_item_list.empty() || QuestItemList.Contains(quest_id)) return false;
    auto& needs = QuestItemList[quest_id];
    for (const DBCKeyValue& drop : drop_item_list)
        if (drop.IntValue > 0 && drop.KeyInt != -1) needs.Set(drop.KeyInt, drop.IntValue);
    for (const auto& [item, count] : needs) ItemList[item].TotalNum += count;
    return true;
}

void QuestNeedItemBox::OnRemoveQuest(uint16_t quest_id) {
    const auto* needs = QuestItemList.Find(quest_id);
    if (!needs) return;
    for (const auto& [item, count] : *needs) {
        const NeedInfo* info = ItemList.Find(item);
        // With a total of 5 and a count of 2, holding 3 drops the item.
        if (info && info->CurrentNum >= info->TotalNum - count) ItemList.Remove(item);
    }
    QuestItemList.Remove(quest_id);
}

void QuestNeedItemBox::OnItemUpdateNum(uint32_t item_id, int32_t cur_item_num) {
    if (NeedInfo* info = ItemList.Find(item_id)) info->CurrentNum = cur_item_num;
}

std::string QuestNeedItemBox::ToString() const {
    std::string text = "需要的物品列表:\r\n";
    for (const auto& [item, info] : ItemList) text += "itemid:" + std::to_string(item);
    return text;
}

} // namespace ClientLogic
