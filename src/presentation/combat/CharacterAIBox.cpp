/*
 * Builds the checkers and actions of an AI from configuration lists and answers whether a checker
 * lets an action pass. Checkers sit at numbered places, and actions refer to them by that number,
 * so the checkers must be loaded before DoCheck is called. Actions are appended in the order of
 * their list; SortActionByPriority compares two of them but moves nothing.
 */
#include "presentation/combat/CharacterAIBox.h"

#include <algorithm>

namespace Client {

// The argument list isn't stored. An action that needs it must read it in its own Init.
void AIActionBase::Init(AIBoxBase& /*ai_box*/, Character& /*owner*/, const AIActionInit& init) {
    m_GroupID = init.MgrGroup;
    m_DoGroupID = init.DoGroup;
    m_Priority = init.Priority;
    m_CheckerID = init.CheckerID;
}

std::unique_ptr<AICheckerBase> AIPool::NewAIChecker(int checker_id) {
    if (checker_id == AI_CHK_IS_STATUS) return std::make_unique<AIChecker_AIStatus>();
    return std::make_unique<AIChecker_Default>();
}

std::unique_ptr<AIActionBase> AIPool::NewAIAction(int /*action_id*/) { return std::make_unique<AIAction_Default>(); }

void AIBoxBase::LoadCheckerList(const DBCList& checker_list, Character& owner) {
    m_CheckerList.clear();
    // Place 0 exists even for an empty list. Entries at 3 and 1 give four places, with 0 and 2
    // filled by the last loop; a repeated place keeps its last entry.
    m_CheckerList.resize(1);
    for (const auto& entry : checker_list) {
        if (entry.KeyInt < 0 || entry.KeyInt >= AIActionInit::MAX_AI_CHECKER_NUM) continue;
        const auto place = static_cast<std::size_t>(entry.KeyInt);
        m_CheckerList.resize(std::max(m_CheckerList.size(), place + 1));
        m_CheckerList[place] = NewAIChecker(entry.IntValue);
        m_CheckerList[place]->Init(*this, owner, entry.IntArray);
    }
    for (auto& checker : m_CheckerList)
        if (!checker) checker = NewAIChecker(AI_CHK_DEFAULT);
}

void AIBoxBase::LoadActionList(const DBCList& action_list, const DBCList& ai_action_arg,
                               const DBCList& default_ai_action_arg, Character& owner) {
    // A missing checker number, -1, becomes 255. The do-group is clamped before it is narrowed:
    // 300 ends as 4, not 44.
    const auto byte = [](int value) { return static_cast<std::uint8_t>(value); };
    for (const auto& entry : action_list)
        m_ActionList.emplace_back(NewAIAction(entry.IntValue))
            ->Init(*this, owner,
                   {.MgrGroup = byte(entry.GetArg(0, 0)),
                    .DoGroup = byte(std::clamp(entry.GetArg(1, 0), 0, AIActionInit::MAX_AI_DO_GROUP)),
                    .Priority = byte(entry.GetArg(2, 0)),
                    .CheckerID = byte(entry.GetArg(3, -1)),
                    .ArgList = GetRealAIArg(entry.IntValue, ai_action_arg, default_ai_action_arg)});
}

// The first match wins, even with no arguments of its own. The result is a view, so the list must
// outlive it.
std::span<const std::int32_t> AIBoxBase::GetRealAIArg(int key, const DBCList& ai_arg, const DBCList& default_ai_arg) {
    for (const DBCList* list : {&ai_arg, &default_ai_arg})
        for (const auto& entry : *list)
            if (entry.IntValue == key) return entry.IntArray;
    return {};
}

// The index must be a loaded place below 64. Actions that share a checker also share the answer
// given to the first that asked.
bool AIBoxBase::DoCheck(std::uint8_t checker_idx, AIActionBase& action, Character& owner) {
    AICheckerBase& checker = *base::At(m_CheckerList, checker_idx);
    if (!m_CheckerExecutedFlag[checker_idx]) {
        m_CheckerFlag[checker_idx] = checker.Check(*this, action, owner);
        m_CheckerExecutedFlag[checker_idx] = true;
    }
    return m_CheckerFlag[checker_idx];
}

// Do-group 1 with priority 0 comes after do-group 0 with priority 9. Equal ranks give -1.
int AIBoxBase::SortActionByPriority(const AIActionBase& src1, const AIActionBase& src2) {
    const auto rank = [](const AIActionBase& action) { return std::pair(action.GetDoGroupID(), action.GetPriority()); };
    return rank(src1) > rank(src2) ? 1 : -1;
}

} // namespace Client
