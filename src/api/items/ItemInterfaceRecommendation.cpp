/*
 * Walks the slots of the bag and the horse box and writes the items worth using to a script table,
 * ordered by type and id. Each slot goes through Offer, which filters by kind, usability and role,
 * then compares the item with the rival already listed or, for equipment without one, with the
 * worn piece. A list is built for one call and dropped afterwards, so worn strengths are
 * remembered only within that call. Sort must follow the last Offer and precede Output, since
 * Output keeps the order it finds.
 */
#include "api/items/ItemInterface.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/items/ClientItem.h"
#include "presentation/stages/StageManager.h"
#include "resources/tables/RecommendItem.h"

// The items that are worth using now: equipment that beats what is worn, and some kinds of consumables.

namespace LuaInterfaces::Facade {

namespace {

enum ItemType : uint8_t { Equipment = 0, Festive = 5, Consumable = 6 };

/// Fireworks burn in some scenes only, while their festival lasts, between two times of the day.
bool MayBurn(const RowData& item) {
    // No festival entry, or a value of -1 in it, means that the item isn't bound to a festival.
    const DBCPtr festival = item.GetSubFirstDBC("ExtendParam");
    if (!festival || festival->IntValue == -1) return true;
    const RowPtr scene = Config().GetRow("Scene", Client::StageManager::Instance().GetMapID());
    const DBCList options = scene ? scene->GetDBCList("ExtConfig") : DBCList();
    const auto allows = [](const DBCKeyValue& option) {
        return option.KeyStr() == "CAN_USE_FIRE" && option.IntValue == 1;
    };
    // The first option is skipped. The empty test must come before it, because begin() + 1 isn't
    // valid on an empty list; a scene without a row ends here too.
    if (options.empty() || std::none_of(options.begin() + 1, options.end(), allows)) return false;

    const int32_t id = Config().GetFestivalCarnivalId(static_cast<uint8_t>(festival->IntValue));
    const RowPtr carnival = Config().GetRow("Carnival", id);
    const int64_t start = LogicModule<CarnivalLogic>().CarnivalBox().GetCarnivalTime(static_cast<uint16_t>(id));
    const uint32_t now = TimeAPI::GetTime();
    // The last second still counts: with a start of 1000 and a Duration of 600, 1600 passes and
    // 1601 doesn't.
    if (start + (carnival ? carnival->GetInt("Duration", -1) : -1) < now) return false;
    const int64_t ofDay = now - TimeAPI::GetDailyTime(now, 0);
    const int32_t from = base::At(festival->IntArray, 0), to = base::At(festival->IntArray, 1);
    return ofDay >= from && ofDay <= to;
}

/// A remedy for fatigue isn't wasted.
bool IsTiredEnough(const RowData& item) {
    const DBCPtr relief = item.GetSubDBC("ExtendParam", "[减少疲劳值]");
    if (!relief) return true;
    const int32_t counter = relief->GetArg(0, -1);
    // A remedy passes once the counter has reached what it takes off: for 20, a counter of 19 is
    // refused and 20 accepted. A remedy that names no counter is refused.
    return counter != -1 &&
           std::as_const(LogicPlayer().GetSetting()).CustomData[static_cast<uint16_t>(counter)] >= relief->IntValue;
}

bool IsOfARecommendedKind(const RowData& item) {
    // A missing column reads as 255. As a Type that falls to the default and is refused; as the
    // SubType1 of a festive item it passes, since only kind 3 has a condition.
    const uint8_t kind = item.GetByte("SubType1", 255);
    switch (item.GetByte("Type", 255)) {
    case Equipment:
        return true;
    case Festive:
        return kind != 3 || MayBurn(item);
    case Consumable:
        return kind == 6 ? IsTiredEnough(item) : kind == 5 || (kind >= 8 && kind <= 10);
    default:
        return false;
    }
}

int32_t Strength(const DItem* item) {
    return ObjClient::ClientItem(item).GetFighting(LogicPlayer().GetRole(), false) + ItemSkillFight(item);
}

/// The strongest piece for each slot of the equipment, and one stack of each consumable.
class RecommendList {
public:
    void Offer(uint8_t box_type, int32_t box_index) {
        const DItem* item = ItemAt(box_type, box_index);
        const RowPtr row = item ? Config().GetItemConfig(item->ItemID) : nullptr;
        if (!row || !IsOfARecommendedKind(*row) || !ItemIsCanUse(static_cast<int32_t>(item->ItemID))) return;
        // Slot and strength keep their defaults of -1 and 0 for consumables, so a second stack of
        // the same id never beats the first.
        Candidate offered{{item->ItemGUID, static_cast<int32_t>(item->ItemID), row->GetByte("Type", 255)}};
        if (offered.item_type == Equipment) {
            constexpr uint8_t all = 255;
            const uint8_t role = row->GetByte("Role", all);
            if (role != all && role != LogicPlayer().GetRole()) return;
            offered.slot = row->GetByte("EquipSlot", 255);
            offered.strength = Strength(item);
        }
        const auto rival =
            std::ranges::find_if(list_, [&](const Candidate& listed) { return listed.IsRival(offered); });
        if (rival != list_.end()) {
            // Only a strictly stronger piece replaces the listed one, so the first found wins a
            // tie. The worn piece needs no second look, as the listed one has already beaten it.
            // With 100 worn, offers of 90, 120, 110 and 130 are dropped, listed, dropped and put
            // in place of 120.
            if (offered.strength > rival->strength) *rival = offered;
        } else if (offered.item_type != Equipment || offered.strength > WornStrength(offered.slot)) {
            list_.push_back(offered);
        }
    }
    /// By type, then by id.
    void Sort() {
        std::ranges::stable_sort(list_, {},
                                 [](const Candidate& each) { return std::pair(each.item_type, each.item_id); });
    }
    void Output(LuaTable& table) const {
        PushTables(table, list_, [](const Candidate& candidate, LuaTable& entry) {
            entry.Push("ITEM_GUID", candidate.item_guid);
            entry.Push("ITEM_ID", candidate.item_id);
            entry.Push("ITEM_TYPE", candidate.item_type);
        });
    }

private:
    struct Candidate : RecommendItem {
        int32_t slot = -1, strength = 0; // of equipment

        bool IsRival(const Candidate& other) const {
            return item_type == other.item_type &&
                   (item_type == Equipment ? slot == other.slot : item_id == other.item_id);
        }
    };

    int32_t WornStrength(int32_t slot) {
        // Whether the key is new decides, not the value, so a strength of 0 is remembered as well.
        const auto [known, isNew] = worn_.try_emplace(slot);
        if (isNew) known->second = Strength(ItemAt(ItemBoxType::Equip, slot));
        return known->second;
    }

    std::vector<Candidate> list_;
    std::unordered_map<int32_t, int32_t> worn_;
};

void AddItemToRecommendListFromBag(LuaTable& recommend_item_list) {
    RecommendList list;
    // The bag comes first, so its piece stays when one in the horse box is equally strong.
    for (const uint8_t box : {ItemBoxType::Bag, ItemBoxType::Horse})
        for (int32_t slot = 0, count = GetBoxSlotNum(box); slot < count; ++slot) list.Offer(box, slot);
    list.Sort();
    list.Output(recommend_item_list);
}

} // namespace

void BindItemRecommendation(script::Module& facade) {
    base::ClassRegistry::Register<RecommendList>("LuaInterfaces.RecommendList");
    facade
        .Function("AddItemToRecommendListFromBag", &AddItemToRecommendListFromBag)
        // These two are steps of the first. Scripts have no such list, and nil does nothing.
        .Function("AddItemToRecommendList",
                  [](uint8_t box_type, int32_t box_index, RecommendList* list) {
                      if (list) list->Offer(box_type, box_index);
                  })
        .Function("SortRecommendList", [](RecommendList* list) {
            if (list) list->Sort();
        });
}

} // namespace LuaInterfaces::Facade
