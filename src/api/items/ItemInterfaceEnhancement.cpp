#include "api/items/ItemInterface.h"

// How equipment and its slots grow: levels, stars, random properties, and the levels of the whole set.

namespace LuaInterfaces::Facade {

namespace {

constexpr int32_t StarsOfAStage = 5;
/// The slots that make up the set.
constexpr uint32_t SetSlots[] = {1, 2, 3, 4, 5, 6, 8, 9};

template<auto Number>
int32_t SlotNumber(int32_t box_type, int32_t box_idx) {
    const DItemBox* box = Items().GetItemBox(box_type);
    return box ? (box->*Number)(static_cast<uint32_t>(box_idx)) : 0;
}

/// The slots to improve and those of the bag that feed them, a bit for each.
struct StarUpMasks {
    int64_t slots = 0;
    std::array<int64_t, 4> materials{};

    StarUpMasks(const LuaTable& box_idx_list, const LuaTable& material_list) {
        for (int key = 1, length = material_list.Length(); key <= length; ++key) {
            const auto slot = static_cast<uint32_t>(IntAt(material_list, key));
            if (slot < 64 * materials.size()) materials[slot / 64] |= int64_t{1} << slot % 64;
        }
        for (int key = 1, length = box_idx_list.Length(); key <= length; ++key)
            slots |= int64_t{1} << (IntAt(box_idx_list, key) & 63);
    }
    bool IsWhole() const { return slots != 0 && materials != decltype(materials){}; }
};

void EquipStarUpAll_Request(int box_type, LuaTable& box_idx_list, int bag_type, LuaTable& material_list) {
    const StarUpMasks masks(box_idx_list, material_list);
    const auto& [a, b, c, d] = masks.materials;
    if (masks.IsWhole()) NpcService(NPC_SERVICE_ITEM_EXPUP, 1, {box_type, bag_type, masks.slots, a, b, c, d});
}

void BoxStarUpAll_Request(LuaTable& box_idx_list, LuaTable& material_list) {
    const StarUpMasks masks(box_idx_list, material_list);
    const auto& [a, b, c, d] = masks.materials;
    if (masks.IsWhole()) NpcService(NPC_SERVICE_EQUIP_BOX_STARUP, 1, {masks.slots, a, b, c, d});
}

/// The entries are {slot, value}. Sixteen slots from the given one on travel, a byte for each.
void LevelupAll(int32_t slot_delta_idx, LuaTable& table) {
    std::array<int64_t, 2> words{};
    for (int key = 1, length = table.Length(); key <= length; ++key) {
        const LuaTable entry = table.GetLuaTable(key);
        if (!entry) continue;
        const int64_t place = int64_t{IntAt(entry, 1)} - slot_delta_idx;
        if (place >= 0 && place < 16) base::At(words, place / 8) |= int64_t{IntAt(entry, 2) & 0xFF} << place % 8 * 8;
    }
    NpcService(NPC_SERVICE_ENHANCE_SLOT, 1, {slot_delta_idx, words[0], words[1]});
}

const DItemBox& Worn() { return Items().GetPlayerEquipBox().EquipBoxInfo; }

int32_t GetEnhanceLevel() {
    int32_t lowest = std::numeric_limits<int32_t>::max(), level = -1;
    for (const uint32_t slot : SetSlots) lowest = std::min<int32_t>(lowest, Worn().GetLevel(slot));
    if (const TablePtr table = Config().GetTable("Intensify"))
        for (const RowPtr& row : table->AllData()) {
            const int32_t needed = row->GetInt("EnhanceCond", -1);
            if (needed != -1 && needed <= lowest) level = row->GetInt("Level", -1);
        }
    return level;
}

int32_t GetStarUpSetLevel() {
    std::array<uint16_t, 20> stars{}; // the lowest of each stage; a later piece takes the place of a 0
    std::size_t lowest = stars.size();
    for (const uint32_t slot : SetSlots) {
        if (!Worn().Get(slot)->IsValid()) return -1;
        const uint16_t stage = Worn().GetStage(slot), star = Worn().GetStar(slot);
        if (stage >= stars.size()) continue;
        lowest = std::min<std::size_t>(lowest, stage);
        if (stars[stage] == 0 || star < stars[stage]) stars[stage] = star;
    }
    const TablePtr table = Config().GetTable("Intensify");
    if (lowest == stars.size() || !table) return -1;
    int32_t level = -1;
    for (const RowPtr& row : table->AllData()) {
        const DBCPtr needed = row->GetSubFirstDBC("UpStartCondSet");
        if (!needed) break;
        if (std::cmp_less_equal(needed->IntValue, lowest) && needed->GetArg(0, 0) <= stars[lowest])
            level = row->GetInt("Level", -1);
    }
    return level;
}

template<NPC_SERVICE_TYPE Service>
void Reroll(uint8_t box_type, uint32_t box_idx, int32_t lock_flag) {
    NpcService(Service, 0, {box_type, box_idx, lock_flag});
}
template<NPC_SERVICE_TYPE Service>
void KeepRoll(uint8_t box_type, uint32_t box_idx) {
    NpcService(Service, 1, {box_type, box_idx});
}

} // namespace

void BindItemEnhancement(script::Module& facade) {
    facade
        .Function("GetBoxLevel",
                  [](uint8_t box_type, uint32_t box_idx) {
                      return SlotNumber<&DItemBox::GetLevel>(box_type, static_cast<int32_t>(box_idx));
                  })
        .Function("GetBoxExp", &SlotNumber<&DItemBox::GetExp>)
        .Function("GetBoxStar", &SlotNumber<&DItemBox::GetStar>)
        .Function("GetBoxStage", &SlotNumber<&DItemBox::GetStage>)
        .Function("GetBoxMixStar", &SlotNumber<&DItemBox::GetMixStar>)
        .Function("ConvertMixStar", [](int box_stage, int box_star) { return box_stage * StarsOfAStage + box_star; })
        .Function("ConvertMixStarToStar", [](int mix_star) { return mix_star % StarsOfAStage; })
        .Function("ConvertMixStarToStage", [](int mix_star) { return mix_star / StarsOfAStage; })
        .Function("GetEnhanceLevel", &GetEnhanceLevel)
        .Function("GetStarUpSetLevel", &GetStarUpSetLevel);

    facade
        .Function("Levelup",
                  [](uint32_t box_idx, int last_req) {
                      NpcService(NPC_SERVICE_ENHANCE_SLOT, 0, {box_idx, last_req});
                  })
        .Function("LevelupAll", &LevelupAll)
        .Function("Expup",
                  [](uint32_t dest_box_idx, uint8_t box_type, uint32_t box_idx, uint32_t item_num, bool is_last_req) {
                      NpcService(NPC_SERVICE_ITEM_EXPUP, 0, {dest_box_idx, box_type, box_idx, item_num, is_last_req});
                  })
        .Function("EquipStarUpAll_Request", &EquipStarUpAll_Request)
        .Function("Startup", [](uint32_t box_idx) { NpcService(NPC_SERVICE_ITEM_STARUP, 0, {box_idx}); })
        .Function(
            "BoxExpUp_Request",
            [](int dest_box_idx, int box_type, int box_idx, int item_num, bool is_last_req) {
                NpcService(NPC_SERVICE_EQUIP_BOX_STARUP, 0, {dest_box_idx, box_type, box_idx, item_num, is_last_req});
            })
        .Function("BoxStarUpAll_Request", &BoxStarUpAll_Request)
        .Function("RandProp", &Reroll<NPC_SERVICE_EXT_PROP_RAND>)
        .Function("SaveRandProp", &KeepRoll<NPC_SERVICE_EXT_PROP_RAND>)
        .Function("EquipBoxRandProp", &Reroll<NPC_SERVICE_BOX_EXT_PROP_RAND>)
        .Function("SaveEquipBoxRandProp", &KeepRoll<NPC_SERVICE_BOX_EXT_PROP_RAND>)
        .Function("UnlockEquipBoxRandProp",
                  [](int box_type, int box_idx) {
                      NpcService(NPC_SERVICE_BOX_EXT_PROP_RAND, 2, {box_type, box_idx});
                  })
        .Function("TranExtProp", [](uint8_t src_type, uint32_t src_idx, uint8_t dst_type, uint32_t dst_idx) {
            NpcService(NPC_SERVICE_EXT_PROP_TRANS, 0, {src_type, src_idx, dst_type, dst_idx});
        });
}

} // namespace LuaInterfaces::Facade
