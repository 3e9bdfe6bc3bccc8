/*
 * Runs a number through the live handlers of its type: factors multiply it, additions are summed
 * on top, and a setter overrides the result. Handlers may add or remove others meanwhile, as
 * removal only resets an entry and AddValueHandle erases dead ones only while no walk is on.
 */
#include "world/roles/RoleValueHandleCenter.h"

void RoleValueHandleCenter::AddValueHandle(RoleValueType valueType, ValueHandleType handleType, HandleValue handle,
                                           SetHandlePriority setPrority) {
    if (walks_ == 0)
        std::erase_if(handleCollection, [](const HandleValueData& entry) { return !entry._handle.IsLive(); });
    if (handle) handleCollection.push_back({valueType, handleType, std::move(handle), setPrority});
}

void RoleValueHandleCenter::Remove(RoleValueType valueType, const HandleValue& handle) {
    for (HandleValueData& entry : handleCollection)
        if (entry._valueType == valueType && entry._handle == handle) return entry._handle.Reset();
}

void RoleValueHandleCenter::Clear() {
    for (HandleValueData& entry : handleCollection) entry._handle.Reset();
}

float RoleValueHandleCenter::GetHandledValue(RoleValueType valueType, float inValue,
                                             std::span<const base::Variant> pars) {
    struct Walk {
        int& count;
        ~Walk() { --count; }
    } walk{++walks_};

    float factor = 1, sum = 0;
    std::optional<HandleValueData> setter;
    for (std::size_t i = 0; i < handleCollection.size(); ++i) {
        if (handleCollection[i]._valueType != valueType || !handleCollection[i]._handle.IsLive()) continue;
        // A copy, because the handler may add another and so move the vector's storage.
        const HandleValueData entry = handleCollection[i];
        switch (entry._handleType) {
        case ValueHandleType::PecentChange:
            if (const float change = entry._handle(_role, inValue, inValue, pars); change > 0) factor *= change;
            break;
        case ValueHandleType::AddChange:
            sum += entry._handle(_role, inValue, inValue, pars);
            break;
        case ValueHandleType::SetChange:
            // At equal priority the setter registered first stays.
            if (!setter || entry.setPriority > setter->setPriority) setter = entry;
            break;
        }
    }
    // With input 100, a factor of 1.2 and an addition of 10 this is 130; a setter receives both
    // 100 and 130.
    const float current = sum + factor * inValue;
    return setter && setter->_handle.IsLive() ? setter->_handle(_role, inValue, current, pars) : current;
}
