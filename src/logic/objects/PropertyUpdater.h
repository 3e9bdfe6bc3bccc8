#pragma once

#include "base/Delegate.h"
#include "logic/records/player/GameProperties.h"
#include "logic/support/ValueHelper.h"

#include <array>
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

/// What a modifier does with the value before it. Rates are percentages.
enum OPT_SIGN : uint8_t {
    OS_ADD = 0,
    OS_MUL = 1,
    OS_DIV = 2,
    OS_ADD_RATE = 3, // adds a share of what the additions have left
    OS_MUL_RATE = 4,
    OS_FUNC0 = 5
};

/// Computes a property's value from the one before it.
using PROP_UPD_FUNC = base::Delegate<int64_t(const PropertyLogicBox& data_box, int64_t cur_val)>;
/// Told when a property has got another value.
using PROP_UPDATE_EVENT = base::Delegate<void(int32_t pid, int64_t calc_val, int64_t cur_val)>;

/// One modifier of a property.
struct UpdateInfo {
    int64_t SrcID = 0;
    int64_t Val = 0; // the operand
    OPT_SIGN OptSign = OS_ADD;
    uint8_t SrcType = 0; // 0 to 7: decides when it is applied
    uint32_t SrcObjID = INVALID_ID;
    PROP_UPD_FUNC CustomFunction = nullptr;

    /// One that is not valid is a free slot.
    bool IsValid() const { return Val != 0 || CustomFunction; }
    /// The value after this modifier. A division by 0 leaves it.
    int64_t Calc(const PropertyLogicBox& data_box, int64_t cur_val, int64_t base_val) const;
};

/// Computes one property from its value without modifiers. First come the additions, then the other modifiers, each by
/// source type 0 to 6 and within a type by slot; source type 7 has the last word, and adds nothing.
class PropertyUpdater {
public:
    /// The scale of a fixed-point property.
    static constexpr int64_t CURRENT_FLOAT_PRECISION = 10000;
    PROP_UPDATE_EVENT OnUpdate;

    PropertyUpdater() = default;
    explicit PropertyUpdater(bool is_float) : m_IsFloat(is_float) {}

    void SetUpdateFlag() { m_UpdateFlag = true; }
    bool HasUpdate() const { return m_UpdateFlag; }
    /// Sets the value without modifiers. The modifiers stay, and the listener hears of the next result.
    void UpdateInitProperty(int64_t init_val);
    /// Both answer the modifier's slot: the first free one.
    int32_t RegisterUpdate(PROP_UPD_FUNC custom_func, OPT_SIGN opt_sign, uint8_t src_type, int64_t src_id,
                           uint32_t src_obj_id);
    int32_t DoRegisterUpdate(UpdateInfo modifier);

    /// The computed value. Nothing is computed while no update is due and the present value is the last result.
    int64_t DoUpdate(const PropertyLogicBox& data_box, int64_t current_val);
    /// The computed value within limits. The result is left in `current_val` too.
    int64_t DoUpdate(const PropertyLogicBox& data_box, int64_t& current_val, int64_t min_val, int64_t max_val);
    /// Recomputes the stored property, between 0 and its cap, and tells the listener of a change.
    int64_t Update(const PropertyInfo& info, PropertyLogicBox& data_box);
    /// What the last computation had before the modifiers of source type 7.
    int64_t GetPreLastResult() const { return m_PreLastResult; }

private:
    bool IsDue(int64_t current_val) const { return m_UpdateFlag || current_val != m_LastResult; }

    int64_t m_BaseValue = 0;
    int64_t m_LastResult = 0;
    int64_t m_PreLastResult = 0;
    bool m_IsFloat = false;
    bool m_UpdateFlag = false;
    std::vector<UpdateInfo> m_UpdateList;
};

/// A modifier that was given a duration.
struct TimeUpdInfo {
    int32_t PID = INVALID_ID;
    int32_t UpdID = INVALID_ID; // its slot
    uint32_t DurationTick = 0;  // the tick at which it runs out

    void CleanUp() { *this = {}; }
};

/// The updaters of an object's combat properties, ids 0 to 66. What is done to other ids is lost.
class PropertyUpdaterBox {
public:
    /// Links the values, which outlive the box, and flags every updater. A flush before that is a NullReference.
    void Create(PropertyLogicBox& data_box);

    PropertyUpdater& GetUpdater(int32_t pid);
    void UpdateInitProperty(int32_t pid, int64_t init_val);
    /// -1 stands for all.
    void SetUpdateFlag(int32_t pid);
    /// The modifier's slot, or -1. It takes effect with the next Flush of its property, or with a FlushAll that is due
    /// for another reason. A duration of 0 or the invalid id is none.
    int32_t RegisterUpdate(int32_t pid, PROP_UPD_FUNC custom_func, OPT_SIGN opt_sign, uint8_t src_type, int64_t src_id,
                           uint32_t src_obj_id, uint32_t duration_tick);
    /// Notes when a modifier runs out. The box itself never removes one.
    void RegTimeUpd(int32_t pid, uint32_t duration_tick, int32_t upd_id);
    std::span<const TimeUpdInfo> GetTimeUpdList() const { return m_TimeUpdList; }

    /// Recomputes a property, after the one that caps it.
    void DoUpdate(int32_t pid);
    void Flush(int32_t pid) { DoUpdate(pid); }
    /// Recomputes what is flagged, by ascending id, if anything was seeded or flagged through the box since the last
    /// time. A lower id that a listener flags meanwhile stays flagged.
    void FlushAll();

private:
    static bool HasUpdater(int32_t pid) { return ValueHelper::Between(pid, 0, PropertyType::BASE_PROP_END); }

    std::array<PropertyUpdater, PropertyType::BASE_PROP_END> m_Box;
    PropertyUpdater m_Outside;
    PropertyLogicBox* m_PropertyDataBox = nullptr;
    std::vector<TimeUpdInfo> m_TimeUpdList;
    bool m_UpdateFlag = true;
};

} // namespace ClientLogic
