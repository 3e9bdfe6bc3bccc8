/*
 * Computes an object's properties from base values and lists of modifiers. PropertyUpdaterBox
 * holds an updater for each id it covers and decides which need work; an updater runs its
 * modifiers through UpdateInfo::Calc, limits the result and writes it to the PropertyLogicBox
 * linked by Create, which has to come before any flush. Registering and seeding store their input
 * and set flags, and the computed values reach the box with a flush.
 */
#include "logic/objects/PropertyUpdater.h"

#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"

#include <algorithm>
#include <limits>

namespace ClientLogic {

void PropertyLogicBox::CopyFrom(std::span<const int32_t> base_prop) {
    if (base_prop.size() != m_BaseProp.size()) return Debug::LogError("属性长度不一致");
    std::copy(base_prop.begin(), base_prop.end(), m_BaseProp.begin());
}

// With a current value of 120, a base of 100 and Val 50, OS_ADD_RATE gives 120 + 50 = 170 and
// OS_MUL_RATE gives 60. Both multiply before dividing, so the fraction is cut off only once, at
// the end.
int64_t UpdateInfo::Calc(const PropertyLogicBox& data_box, int64_t cur_val, int64_t base_val) const {
    switch (OptSign) {
    case OS_ADD:
        return cur_val + Val;
    case OS_MUL:
        return cur_val * Val;
    case OS_DIV:
        if (Val == -1) return -cur_val; // wraps where the division would trap
        return Val == 0 ? cur_val : cur_val / Val;
    case OS_ADD_RATE:
        return cur_val + base_val * Val / 100;
    case OS_MUL_RATE:
        return cur_val * Val / 100;
    case OS_FUNC0:
        return CustomFunction.IsLive() ? CustomFunction(data_box, cur_val) : cur_val;
    }
    return cur_val;
}

void PropertyUpdater::UpdateInitProperty(int64_t init_val) {
    m_BaseValue = init_val;
    m_LastResult = m_PreLastResult = -1; // no stored result is negative
    m_UpdateFlag = true;
}

int32_t PropertyUpdater::RegisterUpdate(PROP_UPD_FUNC custom_func, OPT_SIGN opt_sign, uint8_t src_type, int64_t src_id,
                                        uint32_t src_obj_id) {
    return DoRegisterUpdate({.SrcID = src_id,
                             .OptSign = opt_sign,
                             .SrcType = src_type,
                             .SrcObjID = src_obj_id,
                             .CustomFunction = std::move(custom_func)});
}

int32_t PropertyUpdater::DoRegisterUpdate(UpdateInfo modifier) {
    auto slot = std::ranges::find_if_not(m_UpdateList, &UpdateInfo::IsValid);
    if (slot == m_UpdateList.end()) slot = m_UpdateList.emplace(slot);
    *slot = std::move(modifier);
    m_UpdateFlag = true;
    return static_cast<int32_t>(slot - m_UpdateList.begin());
}

int64_t PropertyUpdater::DoUpdate(const PropertyLogicBox& data_box, int64_t current_val) {
    // A value changed from outside differs from m_LastResult, so it is due as well, and is then
    // replaced by one computed from m_BaseValue.
    if (!IsDue(current_val)) return current_val;
    int64_t value = m_BaseValue, base_val = 0;
    const auto apply = [&](uint8_t src_type, bool isAddition) {
        // By index: a modifier's function may register another one.
        for (std::size_t i = 0; i < m_UpdateList.size(); ++i) {
            const UpdateInfo& modifier = m_UpdateList[i];
            if (modifier.IsValid() && modifier.SrcType == src_type && (modifier.OptSign == OS_ADD) == isAddition)
                value = modifier.Calc(data_box, value, base_val);
        }
    };
    // Take a base of 100 with an addition of 20, a 50 percent OS_ADD_RATE of type 1 and a 200
    // percent OS_MUL_RATE of type 7: the additions give 120, the rate adds half of that for 180,
    // which goes to m_PreLastResult, and type 7 makes it 360.
    if (!m_UpdateList.empty()) {
        constexpr uint8_t lastType = 7;
        for (uint8_t type = 0; type < lastType; ++type) apply(type, true);
        base_val = value;
        for (uint8_t type = 0; type < lastType; ++type) apply(type, false);
        m_PreLastResult = value;
        apply(lastType, false);
    }
    m_UpdateFlag = false;
    return m_LastResult = value;
}

int64_t PropertyUpdater::DoUpdate(const PropertyLogicBox& data_box, int64_t& current_val, int64_t min_val,
                                  int64_t max_val) {
    const int64_t scaled = m_IsFloat ? current_val * CURRENT_FLOAT_PRECISION : current_val;
    if (IsDue(scaled)) current_val = ValueHelper::FIX_VALUE(DoUpdate(data_box, scaled), min_val, max_val);
    return current_val;
}

int64_t PropertyUpdater::Update(const PropertyInfo& info, PropertyLogicBox& data_box) {
    // A property without a cap is limited to the largest value a 32-bit box entry can hold, so the
    // cast below loses nothing.
    const int64_t cap = info.MaxType == -1 ? std::numeric_limits<int32_t>::max() : data_box.GetPropValue(info.MaxType);
    // Taken now, because DoUpdate overwrites m_LastResult.
    const int64_t previous = m_LastResult;
    int64_t current = data_box.GetPropValue(info.Type);
    const int64_t result = DoUpdate(data_box, current, 0, cap);
    // Stored before OnUpdate, so a listener that reads the box finds the new value.
    data_box.SetPropValue(info.Type, static_cast<int32_t>(result));
    if (result != previous) OnUpdate(info.Type, result, current);
    return result;
}

void PropertyUpdaterBox::Create(PropertyLogicBox& data_box) {
    m_PropertyDataBox = &data_box;
    for (PropertyUpdater& updater : m_Box) updater.SetUpdateFlag();
}

PropertyUpdater& PropertyUpdaterBox::GetUpdater(int32_t pid) {
    // An id outside, such as 70, gets the spare updater, which is reset on each such call, so
    // nothing left there lasts to the next one.
    return HasUpdater(pid) ? m_Box[static_cast<size_t>(pid)] : m_Outside = PropertyUpdater();
}

void PropertyUpdaterBox::UpdateInitProperty(int32_t pid, int64_t init_val) {
    m_UpdateFlag = true;
    GetUpdater(pid).UpdateInitProperty(init_val);
}

void PropertyUpdaterBox::SetUpdateFlag(int32_t pid) {
    if (pid == -1)
        for (PropertyUpdater& updater : m_Box) updater.SetUpdateFlag();
    else if (HasUpdater(pid))
        GetUpdater(pid).SetUpdateFlag();
    else
        return;
    m_UpdateFlag = true;
}

int32_t PropertyUpdaterBox::RegisterUpdate(int32_t pid, PROP_UPD_FUNC custom_func, OPT_SIGN opt_sign, uint8_t src_type,
                                           int64_t src_id, uint32_t src_obj_id, uint32_t duration_tick) {
    if (!HasUpdater(pid)) return -1;
    const int32_t slot = GetUpdater(pid).RegisterUpdate(std::move(custom_func), opt_sign, src_type, src_id, src_obj_id);
    if (duration_tick != 0 && duration_tick != INVALID_ID) RegTimeUpd(pid, duration_tick, slot);
    return slot;
}

void PropertyUpdaterBox::RegTimeUpd(int32_t pid, uint32_t duration_tick, int32_t upd_id) {
    // Registered at tick 1000 for 200 ticks, a modifier is noted with 1200.
    m_TimeUpdList.push_back({pid, upd_id, TimeAPI::GetTick() + duration_tick});
}

void PropertyUpdaterBox::DoUpdate(int32_t pid) {
    const PropertyInfo* info = GamePropertyHelper::GetBasePropertyInfoByInt(pid);
    if (!info) return;
    // The cap comes first, since Update reads it from the box to limit this property.
    if (info->MaxType != -1) DoUpdate(info->MaxType);
    if (HasUpdater(pid)) GetUpdater(pid).Update(*info, base::Deref(m_PropertyDataBox, "property values"));
}

void PropertyUpdaterBox::FlushAll() {
    if (!m_UpdateFlag) return;
    // A cap with a higher id may have been computed already through DoUpdate; its flag is then
    // clear and it is skipped.
    for (int32_t pid = 0; HasUpdater(pid); ++pid)
        if (GetUpdater(pid).HasUpdate()) DoUpdate(pid);
    m_UpdateFlag = false;
}

} // namespace ClientLogic
