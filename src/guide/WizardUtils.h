#pragma once

#include "guide/WizardConditionBase.h"
#include "guide/WizardOperationBase.h"

#include <memory>
#include <vector>

struct MapInfo;

/// Reads the items of the guide's table. One that can't be read is logged with the id of its row, and gives nothing.
struct WizardUtils {
    using Conditions = std::vector<WizardConditionBase>;
    using Operations = std::vector<std::unique_ptr<WizardOperationBase>>;

    static std::optional<WizardConditionBase> CreateCondition(const std::string& param, int id);
    static std::optional<WizardConditionBase> CreateCondition(int conType, WizardParam param);
    static std::unique_ptr<WizardOperationBase> CreateOperation(const std::string& param, int id);
    static std::unique_ptr<WizardOperationBase> CreateOperation(int opeType, WizardParam param);
    // Of all items but "0".
    static Conditions CreateConditions(const std::vector<std::string>& items, int id);
    static Operations CreateOperations(const std::vector<std::string>& items, int id);
    /// For that guide; for none, what they set stays.
    static void Run(const Operations& operations, const Wizard* guide);
    /// Skips the operations, but for what the game needs of them.
    static void Jump(const Operations& operations);

    /// One value of a step's filter; -1 for any.
    static int GetPreCondition(std::string_view preCondition, std::string_view key);
    /// Null while the player is on none.
    static const MapInfo* CurrentMap();
    /// Which set of screens it asks for; 0 without one.
    static int CurrentUIType();
};
