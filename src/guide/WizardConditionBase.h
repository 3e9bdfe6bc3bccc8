#pragma once

#include "base/Variant.h"
#include "guide/WizardTypes.h"

#include <optional>
#include <span>

/// What stands behind the name of an item. None differs from empty.
using WizardParam = std::optional<std::string>;
using WizardArguments = std::span<const base::Variant>;

/// One thing that a guide or a step waits for.
class WizardConditionBase {
public:
    WizardConditionBase(WizardConditionType type, WizardParam param) : conType(type), param(std::move(param)) {}

    WizardConditionType ConditionType() const { return conType; }
    /// The parameter as a number; 0 where it is none.
    int Value() const;
    /// With the arguments of an event of its type. Many types look at the game instead.
    bool IsMeet(WizardArguments pars) const;
    bool IsMeet(WizardConditionType type, WizardArguments pars) const { return type == conType && IsMeet(pars); }

private:
    /// Whether the first argument is the parameter; `otherwise` where one of them is missing.
    bool CheckParam(WizardArguments pars, bool otherwise) const;
    bool HasParam() const { return param && !param->empty(); }
    std::vector<std::string> Parts() const;
    bool IsLevelBetween() const;
    bool IsMissionInState() const;
    bool IsSpiritLevelPassed(WizardArguments pars) const;
    bool HasItems() const;
    bool IsApprovedByScript() const;

    WizardConditionType conType;
    WizardParam param;
};
