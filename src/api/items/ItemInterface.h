#pragma once

// LuaInterfaces.ItemInterface has a source file for each of its concerns. This is what they share.

#include "api/logic/Facade.h"
#include "logic/modules/items/ItemLogic.h"

namespace LuaInterfaces::Facade {

inline ItemLogic& Items() { return LogicModule<ItemLogic>(); }

/// Names the mail whose attachments are meant; most callers leave it out.
using Param1 = std::optional<uint64_t>;
/// The valid item of a slot, or null.
inline const DItem* ItemAt(int32_t box_type, int32_t box_index, Param1 param1 = {}) {
    return Items().GetItem(box_type, static_cast<uint32_t>(box_index), param1.value_or(INVALID_ID));
}

int32_t GetBoxSlotNum(uint8_t box_type);
bool ItemIsCanUse(int32_t item_id);
/// What the skills of a piece of equipment add to its fighting power.
int32_t ItemSkillFight(const DItem* item);

/// Properties with their values, in the order in which they came.
class PropertyList {
public:
    /// Adds to a property that is there. A new one has to be above 0.
    void Merge(int32_t id, int32_t value);
    void Add(int32_t id, int32_t value) { entries_.emplace_back(id, value); }
    /// {id, value, 0} at the keys from 1 on.
    void Output(LuaTable& table) const;
    int32_t Fighting() const;

    // The lists that the last operation has gathered, for scripts that ask for them again.
    static PropertyList& Merged();
    static PropertyList& Raw();
    PropertyList& Cleared() {
        entries_.clear();
        return *this;
    }

private:
    std::vector<std::pair<int32_t, int32_t>> entries_;
};
/// Merges what an equipment slot's row gives the player's role for each level or star.
void MergeSlotProps(PropertyList& list, const DBCList& props, int32_t times);

struct PropertyAmount {
    int32_t flat = 0, percent = 0;
};
using PropertySum = base::OrderedMap<int32_t, PropertyAmount>;
/// Of a spirit at a level, with its gems. IndexOutOfRange for a type that there isn't.
PropertySum GetSpiritProperty(uint8_t spirit_type, int32_t level);

void BindItemQueries(script::Module& facade);
void BindItemMatching(script::Module& facade);
void BindItemRequests(script::Module& facade);
void BindItemEnhancement(script::Module& facade);
void BindSpirits(script::Module& facade);
void BindItemProperties(script::Module& facade);
void BindItemFighting(script::Module& facade);
void BindItemRecommendation(script::Module& facade);

void BindHorseInterface(script::State& state);
void BindFashionInterface(script::State& state);
void BindMallInterface(script::State& state);

} // namespace LuaInterfaces::Facade
