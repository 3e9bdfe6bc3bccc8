/*
 * Builds the property tables at compile time from the two lists in the header, and answers
 * look-ups by id or name. Describe makes an entry and Place gives it its offset. The id look-ups
 * index these tables directly, while the name maps are filled from them on first use.
 */
#include "logic/records/player/GameProperties.h"

#include <array>

namespace ClientLogic {

namespace {

constexpr PropertyInfo Describe(int32_t id, std::string_view name, int32_t size = 4, int32_t cap = -1) {
    return {id, cap, size, 0, name};
}

template<std::size_t N>
constexpr std::array<PropertyInfo, N> Place(std::array<PropertyInfo, N> properties) {
    // Packed without padding: ids 0 to 66 take 4 bytes each, so 67 starts at 268, 68 at 269 and HP
    // at 270.
    int32_t offset = 0;
    for (PropertyInfo& property : properties) {
        property.PtrOffset = offset;
        offset += property.TypeSize;
    }
    return properties;
}

// The variable arguments let an entry leave out width and cap, which then default to 4 and -1.
#define DESCRIBE(name, id, ...) Describe(id, __VA_ARGS__),
constexpr std::array baseProperties = Place(std::array{CLIENT_BASE_PROPERTIES(DESCRIBE)});
constexpr std::array playerProperties = Place(std::array{CLIENT_PLAYER_PROPERTIES(DESCRIBE)});
#undef DESCRIBE

template<class Enum>
GameProperyInfo::NameMap ByName(std::span<const PropertyInfo> properties) {
    GameProperyInfo::NameMap map;
    for (const PropertyInfo& property : properties) {
        const std::string_view enumerator = base::EnumOf<Enum>().NameOf(property.Type);
        map.Set(std::string(enumerator), property);
        // Set returns the stored entry, so the new name changes this copy alone.
        PropertyInfo& shown = map.Set(std::string(property.Name), property);
        shown.Name = enumerator;
    }
    return map;
}

const PropertyInfo* Find(std::span<const PropertyInfo> properties, int32_t id) {
    // The id serves as the index, so the lists must stay in id order without gaps.
    return id >= 0 && id < std::ssize(properties) ? &properties[id] : nullptr;
}

} // namespace

const GameProperyInfo::NameMap& GameProperyInfo::PropList() {
    // Never deleted, so references to the map stay good even while the program shuts down.
    static const NameMap& map = *new NameMap(ByName<PropertyType>(baseProperties));
    return map;
}
const GameProperyInfo::NameMap& GameProperyInfo::PlayerPropList() {
    static const NameMap& map = *new NameMap(ByName<PlayerPropertyType>(playerProperties));
    return map;
}
std::span<const PropertyInfo> GameProperyInfo::PropIntList() { return baseProperties; }
std::span<const PropertyInfo> GameProperyInfo::PlayerPropIntList() { return playerProperties; }

const PropertyInfo* GamePropertyHelper::GetBasePropertyInfo(std::string_view prop_name) {
    return GameProperyInfo::PropList().Find(prop_name);
}
const PropertyInfo* GamePropertyHelper::GetBasePropertyInfoByInt(int32_t prop_name) {
    return Find(baseProperties, prop_name);
}
const PropertyInfo* GamePropertyHelper::GetPlayerPropertyInfoByInt(int32_t prop_name) {
    return Find(playerProperties, prop_name);
}
const PropertyInfo& GamePropertyHelper::GetAllPropertyInfoByInt(int32_t prop_name) {
    static constexpr PropertyInfo none;
    if (const PropertyInfo* info = GetBasePropertyInfoByInt(prop_name)) return *info;
    if (const PropertyInfo* info = GetPlayerPropertyInfoByInt(prop_name)) return *info;
    return none;
}

} // namespace ClientLogic
