/*
 * Turns the text items of the guide's table into conditions and operations, and runs or skips
 * lists of them. The text overloads take an item apart and have WizardConfig turn its name into a
 * number; the number overloads check that the config knows it and build the object. An item that
 * fails gives nothing and is left out, so a list can be shorter than its items and positions need
 * not match.
 */
#include "guide/WizardUtils.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "common/framework/Man.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::Debug;

std::optional<WizardConditionBase> WizardUtils::CreateCondition(const std::string& param, int id) {
    const std::vector<std::string> parts = base::Split(param, "$");
    if (parts.size() > 2) {
        Debug::LogError("===================== 引导条件配置异常：", param);
        return std::nullopt;
    }
    const int type = WizardConfig::Instance().ChangeConDescNameToInt(parts.front(), id);
    if (parts.size() == 2) return CreateCondition(type, parts[1]);
    // Without a parameter, type 0 makes no condition. The item "0" ends here silently, while other
    // text is logged.
    if (type != 0) return CreateCondition(type, std::nullopt);
    if (param != "0") Debug::LogErrorFormat("===================== 引导条件配置异常：{0},{1}", id, param);
    return std::nullopt;
}

std::optional<WizardConditionBase> WizardUtils::CreateCondition(int conType, WizardParam param) {
    if (WizardConfig::Instance().mCondition.contains(conType))
        return WizardConditionBase(WizardConditionType{conType}, std::move(param));
    Debug::LogError("====================== 当前引导的条件类型 WizardConditionType 没找到：", conType);
    return std::nullopt;
}

std::unique_ptr<WizardOperationBase> WizardUtils::CreateOperation(const std::string& param, int id) {
    const auto typeOf = [id](const std::string& name) {
        return WizardConfig::Instance().ChangeOpeDescNameToInt(name, id);
    };
    // An item such as "SendEvent$Open(3)" must be split at the $, giving "Open(3)" as its
    // parameter, and not at the parentheses.
    const bool isEvent = param.find("SendEvent$") != param.npos; // its text has parentheses of its own
    const std::size_t open = param.find('('), close = param.find(')');
    const std::vector<std::string> parts = base::Split(param, "$");
    if (!isEvent && open != param.npos && close != param.npos) {
        // For "Name(7)" open is 4 and close is 6, so the name is the first 4 characters and the
        // parameter the 1 character from 5. With the parentheses the wrong way round, the item
        // falls through to the log.
        if (open < close)
            return CreateOperation(typeOf(param.substr(0, open)), param.substr(open + 1, close - open - 1));
    } else if (parts.size() == 2) {
        return CreateOperation(typeOf(parts[0]), parts[1]);
    } else if (parts.size() == 1) {
        if (const int type = typeOf(param)) return CreateOperation(type, std::nullopt);
    }
    if (param != "0")
        Debug::LogErrorFormat("===================== 引导操作配置{0}异常：{1},{2}", isEvent ? "SendEvent" : "", id,
                              param);
    return nullptr;
}

std::unique_ptr<WizardOperationBase> WizardUtils::CreateOperation(int opeType, WizardParam param) {
    if (WizardConfig::Instance().mOperation.contains(opeType))
        return std::make_unique<WizardOperationBase>(WizardOperationType{opeType}, std::move(param).value_or(""));
    Debug::LogError("====================== 当前引导的操作类型 WizardOperationType 没找到：", opeType);
    return nullptr;
}

WizardUtils::Conditions WizardUtils::CreateConditions(const std::vector<std::string>& items, int id) {
    Conditions conditions;
    // "0" stands for an empty cell and is passed over before its name is looked up.
    for (const std::string& item : items)
        if (auto condition = item != "0" ? CreateCondition(item, id) : std::nullopt)
            conditions.push_back(std::move(*condition));
    return conditions;
}

WizardUtils::Operations WizardUtils::CreateOperations(const std::vector<std::string>& items, int id) {
    Operations operations;
    for (const std::string& item : items)
        if (auto operation = item != "0" ? CreateOperation(item, id) : nullptr)
            operations.push_back(std::move(operation));
    return operations;
}

// One that fails must not keep the next from ending a pause, or from unlocking.

void WizardUtils::Run(const Operations& operations, const Wizard* guide) {
    for (const auto& operation : operations) base::Guard("guide operation", [&] { operation->DoAction(guide); });
}

void WizardUtils::Jump(const Operations& operations) {
    for (const auto& operation : operations) base::Guard("guide operation", [&] { operation->JumpWizard(); });
}

int WizardUtils::GetPreCondition(std::string_view preCondition, std::string_view key) {
    int value = -1;
    for (const std::string_view entry : base::SplitAny(preCondition, "|")) {
        const auto parts = base::SplitAny(entry, "=", true);
        // "a=1|b=2" gives 2 for "b" and -1 for "c". If a key comes twice the last entry counts,
        // and a value that is no number puts the result back to -1.
        if (parts.size() == 2 && parts[0] == key) value = base::ParseInt32(parts[1]).value_or(-1);
    }
    return value;
}

const MapInfo* WizardUtils::CurrentMap() {
    const ScenesManager* scenes = Man::Scene();
    // This points into the scene manager's own record and is no copy, so ask again instead of
    // keeping it.
    return scenes ? &scenes->mapInfo : nullptr;
}

int WizardUtils::CurrentUIType() { return CurrentMap() ? CurrentMap()->ShowUIType : 0; }
