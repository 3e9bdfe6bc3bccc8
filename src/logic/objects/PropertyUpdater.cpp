#include "logic/objects/PropertyUpdater.h"

#include "logic/net/Debug.h"
#include "logic/net/ValueHelper.h"

#include <algorithm>
#include <limits>

namespace ClientLogic {

void PropertyLogicBox::CopyFrom(std::span<const int32_t> base_prop) {
    if (base_prop.size() != m_BaseProp.size()) return Debug::LogError("属性长度不一致");
    std::copy(base_prop.begin(), base_prop.end(), m_BaseProp.begin());
}

void PropertyUpdaterBox::UpdateInitProperty(int32_t pid, int64_t init_val) {
    PropertyUpdater* updater = Find(pid);
    if (!updater) return;
    updater->baseValue = init_val;
    updater->lastResult = -1; // no result is negative, so the listener hears of the first one
    updater->updateFlag = true;
}

void PropertyUpdaterBox::RegisterUpdate(int32_t pid, PROP_UPD_FUNC custom_func, uint8_t src_type) {
    PropertyUpdater* updater = Find(pid);
    if (!updater) return;
    auto& list = updater->updateList;
    const auto place =
        std::find_if(list.begin(), list.end(), [&](const auto& modifier) { return modifier.srcType > src_type; });
    list.insert(place, {src_type, std::move(custom_func)});
    updater->updateFlag = true;
}

void PropertyUpdaterBox::SetListener(int32_t pid, PROP_UPDATE_EVENT on_update) {
    if (PropertyUpdater* updater = Find(pid)) updater->onUpdate = std::move(on_update);
}

void PropertyUpdaterBox::SetUpdateFlag(int32_t pid) {
    if (PropertyUpdater* updater = Find(pid)) updater->updateFlag = true;
}

void PropertyUpdaterBox::Flush(int32_t pid) {
    const PropertyInfo* info = GamePropertyHelper::GetBasePropertyInfoByInt(pid);
    if (!info) return;
    if (info->MaxType != -1) Flush(info->MaxType);
    if (PropertyUpdater* updater = Find(pid)) Update(*updater, *info);
}

void PropertyUpdaterBox::FlushAll() {
    for (int32_t pid = 0; pid < std::ssize(m_Box); ++pid)
        if (Find(pid)->updateFlag) Flush(pid);
}

void PropertyUpdaterBox::Update(PropertyUpdater& updater, const PropertyInfo& info) {
    const int64_t present = m_PropertyDataBox.GetPropValue(info.Type);
    if (present == updater.lastResult && !updater.updateFlag) return;
    updater.updateFlag = false;

    int64_t value = updater.baseValue;
    for (const auto& modifier : updater.updateList) value = modifier.function(m_PropertyDataBox, value);
    const int64_t cap =
        info.MaxType == -1 ? std::numeric_limits<int32_t>::max() : m_PropertyDataBox.GetPropValue(info.MaxType);
    value = ValueHelper::FIX_VALUE<int64_t>(value, 0, cap);

    m_PropertyDataBox.SetPropValue(info.Type, static_cast<int32_t>(value));
    if (std::exchange(updater.lastResult, value) != value && updater.onUpdate) updater.onUpdate(info.Type, value);
}

} // namespace ClientLogic
