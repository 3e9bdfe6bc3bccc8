// Values that scripts would otherwise put together from several rows.
#include "api/tables/DBCInterface.h"
#include "logic/records/social/TeamRecords.h"
#include "resources/tables/LangConfig.h"
#include "script/binding/Module.h"

using namespace ClientLogic;

namespace LuaInterfaces::DBCInterface {

namespace {

// A missing row and a missing column both read -1, so callers have one value to test; a -1 stored
// in the table looks the same.
int IntOf(const RowPtr& row, Name column) { return row ? row->GetInt(column, -1) : -1; }

/// What a set of properties adds to the fighting power.
int FightValue(const RowPtr& row, Name column) {
    // No row adds no power, hence 0 here and not the -1 that IntOf gives.
    if (!row) return 0;
    // Amounts of the same property are summed before the power is worked out: entries (1, 10), (2,
    // 5), (1, 20) reach PropListFighting as 1 = 30 and 2 = 5.
    LogicClientConfig::Map<int, int> amounts;
    for (const DBCKeyValue& entry : row->GetDBCList(column)) {
        int& amount = amounts[entry.KeyInt];
        // The sum is made in 64 bits because overflow of a signed int is undefined; the cast back
        // wraps, so 2147483647 + 1 becomes -2147483648.
        amount = static_cast<int>(std::int64_t{amount} + entry.IntValue);
    }
    return Config().PropListFighting(amounts);
}

int GetWishStarUpFightValue(int wish_id, Byte quality, Byte star) {
    return FightValue(Config().GetWishStarUpConf(wish_id, quality, star), "PropSet");
}
// Goes by the horse's own id, where the fashions below go by group and quality.
int GetHorseFightValue(int horse_id, Byte star) {
    return FightValue(Config().GetHorseStarUpConf(horse_id, star), "HorsePropSet");
}
// Fashions take their star rows from the same look-up as horses, in its form with group, quality
// and star, and read the same column. A change to HorsePropSet therefore touches both.
int GetFashionFightValue(int group_id, Byte quality, Byte star) {
    return FightValue(Config().GetHorseStarUpConf(group_id, quality, star), "HorsePropSet");
}
int GetFuwenJingtongFight(std::uint32_t levelid) {
    return FightValue(Config().GetLevelConfig(levelid), "RuneMasterProp");
}
int GetTitleFight(int titleid) { return FightValue(Config().GetRow("Title", titleid), "TitleAttr"); }
// The script chooses the table; only the column is fixed, so a table used here must have an
// AppearancePropSet to add any power.
int GetFashionJingtongFight(Name tablename, int id) {
    return FightValue(Config().GetRow(tablename, id), "AppearancePropSet");
}

// A missing horse gives 255 and not -1, since the -1 of IntOf is cut to a byte.
Byte GetHorseQuality(int horse_id) {
    return static_cast<Byte>(IntOf(Config().GetRow("ItemHorse", horse_id), "Quality"));
}
int GetStarUpGroupId(Byte horse_type) { return IntOf(Config().GetItemHorseBaseConfig(horse_type), "StarUpGroupID"); }
int GetFirstHorseID(int star_up_group_id, Byte horse_type, Byte quality) {
    const RowList* rows = Config().GetItemHorseQualityConfList(star_up_group_id, horse_type, quality);
    // The list may be null or empty, and front() on an empty one is undefined, so both are tested
    // first.
    return rows && !rows->empty() ? IntOf(rows->front(), "HorseID") : -1;
}
int VisualModel(std::uint32_t itemID) { return Config().GetVisualItemModel(itemID, -1); }
// Goes in two steps, from the item to its visual id and from there to the Model column of that row
// in the given table. A visual id of -1 means the item has none and ends the search with -1.
int ModelID(Name table, std::uint32_t itemID) {
    const int visual = VisualModel(itemID);
    return visual == -1 ? -1 : IntOf(Config().GetRow(table, visual), "Model");
}
// The highest level is taken as the number of entries, so a list of 10 gives 10; this holds while
// the levels start at 1 and have no gaps. No list gives 0.
int GetFashionMaxLevel(int fashion_id) {
    const auto* levels = Config().GetFashionLevelList(fashion_id);
    return levels ? static_cast<int>(levels->size()) : 0;
}
bool IsRandShop(int shop_type) { return std::ranges::count(Config().GetRandShopList(), shop_type) > 0; }

// Both ends of a band belong to it: with 1 to 10 for quality 1 and 11 to 20 for quality 2, the
// value 10 gives 1 and 11 gives 2. Where bands overlap, the first in the order of the map wins; -1
// means that none fits.
int FindPropertyShowQualityByRange(int group_id, int prop_id, int value) {
    if (const auto* bands = Config().GetProperShowList(group_id, prop_id))
        for (const auto& [quality, row] : *bands)
            if (IntOf(row, "MinVal") <= value && value <= IntOf(row, "MaxVal")) return quality;
    return -1;
}

// The values are used as argument indexes by JoinLimit, Least being 0 and Most 1, so their order
// must stay.
enum Bound { Least, Most };
// The first entry of the column carries the limits as its arguments: {30, 60} gives 30 for Least
// and 60 for Most. A missing row, entry or argument gives -1.
int JoinLimit(Row conf, Name column, Bound bound) {
    const DBCPtr range = conf ? conf->GetSubFirstDBC(column) : nullptr;
    return range ? range->GetArg(bound, -1) : -1;
}
/// Whether it admits by level, and not by fighting power.
bool IsCarnivalLimitLevel(Row conf) { return conf && conf->GetDBCList("JoinFight").empty(); }
// Teams of other types always count as limited by level, and the carnival row is looked up just
// for a Carnival team. If that row is missing, the answer is false.
bool IsLimitLevel(std::uint16_t team_type, std::uint16_t team_value) {
    return team_type != TEAM_KEY::Carnival || IsCarnivalLimitLevel(Config().GetCarnivalConf(team_value).get());
}

// An unknown panel gives an empty name, so a script can join it to other text without a test for
// nil.
ConfigText GetPanelName(int id) {
    const RowPtr row = Config().GetRow("UIRes", id);
    return row ? row->GetString("Name") : "";
}
bool IsPanelWait(int panel_id) {
    const RowPtr row = Config().GetRow("UIRes", panel_id);
    return row && row->GetBool("IsWait", false);
}

} // namespace

// Forward needs a member that names one function with a fixed list of arguments. GetHorseMaxStar
// is called both with a horse and with a group and quality, so lambdas spell out those two calls.
// IsLimitLevel likewise has a second form that unpacks a team key into type and value.
void RegisterValues(script::Module& facade) {
    using Store = LogicClientConfig;
    facade.Function("GetWishStarUpFightValue", &GetWishStarUpFightValue)
        .Function("GetHorseFightValue", &GetHorseFightValue)
        .Function("GetFashionFightValue", &GetFashionFightValue)
        .Function("GetFuwenJingtongFight", &GetFuwenJingtongFight)
        .Function("GetTitleFight", &GetTitleFight)
        .Function("GetFashionJingtongFight", &GetFashionJingtongFight)
        .Function("GetHorseMaxQuality", Forward<&Store::GetHorseMaxQuality>)
        .Function("GetHorseMaxStar", [](int horse_id) { return Config().GetHorseMaxStar(horse_id); })
        .Function("GetFashionMaxStar", [](int group, Byte quality) { return Config().GetHorseMaxStar(group, quality); })
        .Function("GetHorseQuality", &GetHorseQuality)
        .Function("GetStarUpGroupId", &GetStarUpGroupId)
        .Function("GetFirstHorseID", &GetFirstHorseID)
        .Function("GetHorseModelID", [](std::uint32_t itemID) { return ModelID("Horse", itemID); })
        .Function("GetWingModelID", [](std::uint32_t itemID) { return ModelID("Wing", itemID); })
        .Function("GetGuardOrHalidomModelID", &VisualModel)
        .Function("GetFashionMaxLevel", &GetFashionMaxLevel)
        .Function("GetEquipStarupMaxStar", Forward<&Store::GetEquipStarupMaxStar>)
        .Function("GetHorseEquipStarupMaxStar", Forward<&Store::GetHorseEquipStarupMaxStar>)
        .Function("GetItemIDByQuality", Forward<&Store::GetItemIDByQuality>)
        .Function("GetSpiritUnlockLevel", Forward<&Store::GetSpiritUnlockLevel>)
        .Function("GetCampTitleUpLimit", Forward<&Store::GetCampTitleUpLimit>)
        .Function("GetMaxExchangeAccCostCount", Forward<&Store::GetMaxExchangeAccCostCount>)
        .Function("GetMaxExchangeGoldCostCount", Forward<&Store::GetMaxExchangeGoldCostCount>)
        .Function("IsRandShop", &IsRandShop)
        .Function("FindPropertyShowQualityByRange", &FindPropertyShowQualityByRange)
        .Function("GetCarnivalMinFight", [](Row conf) { return JoinLimit(conf, "JoinFight", Least); })
        .Function("GetCarnivalMaxFight", [](Row conf) { return JoinLimit(conf, "JoinFight", Most); })
        .Function("GetCarnivalMinLevel", [](Row conf) { return JoinLimit(conf, "JoinLevel", Least); })
        .Function("GetCarnivalMaxLevel", [](Row conf) { return JoinLimit(conf, "JoinLevel", Most); })
        .Function("IsCarnivalLimitLevel", &IsCarnivalLimitLevel)
        .Function("IsLimitLevel", &IsLimitLevel,
                  [](const TEAM_KEY& key) { return IsLimitLevel(key.GetTeamCreateType(), key.GetValue()); })
        .Function("GetPanelName", &GetPanelName)
        .Function("GetPanelResID", [](int panel_id) { return IntOf(Config().GetRow("UIRes", panel_id), "ResId"); })
        .Function("IsPanelWait", &IsPanelWait)
        .Function("ReplaceNameWith", Forward<&Store::ReplaceName>)
        .Function("ReplaceNameDefault", Forward<&Store::ReplaceName>)
        .Function("ReplaceNameDefault2", Forward<&Store::ReplaceNameValue>)
        .Function("GetLangString", [](int key) { return LocalizationManager::Instance().GetString(key); })
        .Function("GetDataCurDay", [] { return 0; });
}

} // namespace LuaInterfaces::DBCInterface
