/*
 * Joins an item with its configuration row and rule, and computes matches and fighting power from
 * them. Init fills the three in that order, each found through the one before, so a rule proves
 * that the other two are there. The fighting methods need just the item and gather properties into
 * one sum per property id, which the configuration then turns into power.
 */
#include "logic/modules/items/ClientItem.h"

#include "base/Numbers.h"
#include "logic/config/LogicClientConfig.h"

namespace ClientLogic::ObjClient {

namespace {

using PropList = LogicClientConfig::Map<int32_t, int32_t>;

template<class Props>
void AddProps(const Props& props, PropList& sum) {
    // Places with an invalid id are empty. An id that occurs twice, or is in the sum already, is
    // added up.
    for (int32_t i = 0; i < props.GetPropMaxNum(); ++i)
        if (props.IDList[i] != INVALID_ID) sum[props.IDList[i]] += props.ValList[i];
}

} // namespace

// The view is reset first, so a reused one keeps nothing of its former item. If the row or the
// rule is missing, what was found before it stays and serves the getters that need no more.
bool ClientItem::Init(const DItem* ditem) {
    *this = {};
    if (!ditem || !ditem->IsValid()) return false;
    m_DItem = ditem;
    LogicClientConfig& config = Config();
    m_Config = config.GetItemConfig(ditem->ItemID);
    const int32_t rule = m_Config ? m_Config->GetInt("RuleID", -1) : -1;
    if (rule != -1) m_Rule = config.GetRow("ItemRule", rule);
    return IsValid();
}

bool ClientItem::IsMatchItem(uint8_t item_type, uint8_t sub_type1, uint8_t sub_type2, uint8_t quality, uint8_t role,
                             int32_t req_lv, uint8_t it_lv) const {
    const auto matches = [](uint8_t wanted, uint8_t present) { return wanted == 255 || wanted == present; };
    // The required level is a lower bound: a req_lv of 30 accepts an item that needs 40 and
    // refuses one that needs 20.
    return IsValid() && GetType() == item_type && matches(sub_type1, GetSubType1()) &&
           matches(sub_type2, GetSubType2()) && matches(quality, GetQuality()) && matches(role, GetRole()) &&
           (req_lv == -1 || GetNeedLevel() >= req_lv) && matches(it_lv, GetLevel());
}

/// What the star level makes of the configured properties; 100 where the row says nothing about it.
int32_t ClientItem::StarPercent() const {
    // The star level is the index of the argument to read. A row implies an item, so m_DItem can
    // be read wherever factors exist.
    const DBCPtr factors = m_Config ? m_Config->GetSubDBC("ExtendParam", "C_UP_START_PROP_FACTOR") : nullptr;
    const int32_t percent = factors ? factors->GetArg(m_DItem->StarLevel, 0) : 0;
    return percent != 0 ? percent : 100;
}

int32_t ClientItem::GetFighting_BaseProp(int32_t rote_type, bool is_use_equip_lv) const {
    if (!m_DItem) return 0;
    const float factor = is_use_equip_lv ? static_cast<float>(StarPercent()) / 100 : 1;
    PropList sum;
    // The star factor applies to these properties alone: at 120 percent a value of 50 counts as
    // 60. Each is converted to a whole number before it is added.
    for (const DBCKeyValue& prop : GetItemProperty())
        sum[prop.KeyInt] += base::ToInt32(factor * static_cast<float>(prop.IntValue));
    // The fields mean something else here: the key is the role, IntValue the property id and the
    // first argument the amount.
    for (const DBCKeyValue& prop : GetRoleItemProperty())
        if (prop.KeyInt == rote_type) sum[prop.IntValue] += prop.GetArg(0, 0);
    AddProps(m_DItem->CommonProp, sum);
    return Config().PropListFighting(sum);
}

int32_t ClientItem::GetFighting_ExtProp() const {
    if (!m_DItem) return 0;
    PropList sum;
    AddProps(m_DItem->ExtProp, sum);
    return Config().PropListFighting(sum);
}

uint8_t ClientItem::GetDefaultBoxType(uint32_t item_id) {
    // An unknown item and a row without the column both give 255.
    const RowPtr row = Config().GetItemConfig(item_id);
    return row ? row->GetByte("DefaultBox", 255) : 255;
}

} // namespace ClientLogic::ObjClient
