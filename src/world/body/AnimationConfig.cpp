/*
 * Finds what accompanies an animation state by the id of its rule and the hash of the state's
 * name. The rules arrive as a list, each with keys and items side by side; Init first turns these
 * into maps and then indexes the rules by id. Lookups read the maps only, so they find nothing
 * before that.
 */
#include "world/body/AnimationConfig.h"

#include "base/Text.h"
#include "logic/support/Debug.h"

const RoleAnimationItem* RoleAnimationContainerItem::GetData(int hash) const {
    const auto* item = data.Find(hash);
    return item ? item->get() : nullptr;
}

void RoleAnimationContainerItem::AddData(std::string_view key, base::Shared<RoleAnimationItem> item) {
    const int hash = base::StringHash(key);
    // Looks at both the map and the pending keys, so a name clashes whether it came before or
    // after Init. The second item is logged and dropped.
    if (data.Contains(hash) || std::ranges::find(keyLst, hash) != keyLst.end())
        return ClientLogic::Debug::LogError("RoleAnimationConfig.txt,Name conflict,Animation Name\uFFFD\uFFFD", key,
                                            " ID:", id);
    keyLst.push_back(hash);
    valueLst.push_back(std::move(item));
}

void RoleAnimationContainerItem::Init() {
    // Stops at the shorter list: three keys with two items give two entries.
    for (std::size_t i = 0; i < std::min(keyLst.size(), valueLst.size()); ++i) data.TryAdd(keyLst[i], valueLst[i]);
    keyLst.clear();
    valueLst.clear();
}

const RoleAnimationItem* RoleAnimationConfig::Item(int id, int stateHash) const {
    const auto& set = FindRow(data, id);
    return set ? set->GetData(stateHash) : nullptr;
}

base::VariantList RoleAnimationConfig::GetDataObject(int id) const {
    base::VariantList items;
    if (const auto set = Item(id))
        for (const auto& [hash, item] : set->Data()) items.push_back(base::ToVariant(item));
    return items;
}

void RoleAnimationConfig::Init() {
    for (const auto& set : dataList)
        if (set) set->Init();
    IndexRows(dataList, data, &RoleAnimationContainerItem::id);
}
