#pragma once

#include "logic/records/GameProperties.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

namespace ClientLogic {

/// The present values of an object's base properties. Ids outside read as 0 and take nothing.
class PropertyLogicBox {
public:
    int32_t GetPropValue(int32_t prop_id) const { return Has(prop_id) ? m_BaseProp[static_cast<size_t>(prop_id)] : 0; }
    void SetPropValue(int32_t prop_id, int32_t val) {
        if (Has(prop_id)) m_BaseProp[static_cast<size_t>(prop_id)] = val;
    }
    /// Takes all values, or none from an array of another length.
    void CopyFrom(std::span<const int32_t> base_prop);

private:
    bool Has(int32_t prop_id) const { return prop_id >= 0 && prop_id < std::ssize(m_BaseProp); }
    std::array<int32_t, PropertyType::LOGIC_OBJ_DETAIL_END> m_BaseProp{};
};

/// Computes a property's value from the one before it.
using PROP_UPD_FUNC = std::function<int64_t(const PropertyLogicBox& data_box, int64_t cur)>;
/// Told when a property has got another value.
using PROP_UPDATE_EVENT = std::function<void(int32_t pid, int64_t value)>;

/// Recomputes the combat properties (ids 0 to 66) of an object: each from its value without modifiers, through the
/// modifiers in the order of their source types, and cut to what caps it.
class PropertyUpdaterBox {
public:
    explicit PropertyUpdaterBox(PropertyLogicBox& data_box) : m_PropertyDataBox(data_box) {}

    // Other ids than 0 to 66 change nothing.
    void UpdateInitProperty(int32_t pid, int64_t init_val);
    /// Source types run from 0 to 7; those of one type keep the order of their registration.
    void RegisterUpdate(int32_t pid, PROP_UPD_FUNC custom_func, uint8_t src_type = 0);
    void SetListener(int32_t pid, PROP_UPDATE_EVENT on_update);
    void SetUpdateFlag(int32_t pid);

    /// Recomputes a property, after the one that caps it.
    void Flush(int32_t pid);
    /// Recomputes what is flagged, by ascending id. A listener that flags a lower id leaves it for the next time.
    void FlushAll();

private:
    struct PropertyUpdater {
        struct Modifier {
            uint8_t srcType;
            PROP_UPD_FUNC function;
        };
        int64_t baseValue = 0;
        int64_t lastResult = -1;
        bool updateFlag = true;
        std::vector<Modifier> updateList;
        PROP_UPDATE_EVENT onUpdate;
    };
    PropertyUpdater* Find(int32_t pid) {
        return pid >= 0 && pid < std::ssize(m_Box) ? &m_Box[static_cast<size_t>(pid)] : nullptr;
    }
    void Update(PropertyUpdater& updater, const PropertyInfo& info);

    PropertyLogicBox& m_PropertyDataBox;
    std::array<PropertyUpdater, PropertyType::BASE_PROP_END> m_Box;
};

} // namespace ClientLogic
