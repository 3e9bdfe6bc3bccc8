#pragma once

#include "logic/config/ConfigTable.h"

#include <bitset>
#include <memory>
#include <span>
#include <vector>

// The frame of an AI by rules: actions in groups, each guarded by a checker. The server and the local world think for
// all monsters, so no character starts one.

namespace Client {

class AIBoxBase;
class Character;

enum AI_STATUS : int { AIS_NONE, AIS_IDLE, AIS_COMBAT, AIS_EVADE, AIS_DEAD, AIS_LOCK, AIS_NUM };
enum AI_CHECKER_TYPE : int { AI_CHK_DEFAULT, AI_CHK_IS_STATUS, AI_CHK_NUM };
enum AI_ACTION_TYPE : int {
    AI_ACT_DEFAULT,
    AI_ACT_SEARCH_ENEMY,
    AI_ACT_STROLL,
    AI_ACT_EVADE,
    AI_ACT_TRACK,
    AI_ACT_USE_SKILL,
    AI_ACT_SCRIPT_SKILL,
    AI_ACT_SCRIPT_IDLE,
    AI_ACT_SCRIPT_CONTROL,
    AI_ACT_LINE_MOVE,
    AI_ACT_COLLIDE,
    AI_ACT_ADJUST_POS,
    AI_ACT_PATROL,
    AI_ACT_BECONTROL,
    AI_ACT_NUM
};

struct AIActionInit {
    static constexpr int MAX_AI_DO_GROUP = 4, MAX_AI_CHECKER_NUM = 64;
    std::uint8_t MgrGroup = 255, DoGroup = 0, Priority = 0, CheckerID = 255;
    std::span<const std::int32_t> ArgList;
};

class AIActionBase {
public:
    virtual ~AIActionBase() = default;
    virtual int ActionID() const { return AI_ACT_DEFAULT; }
    virtual void Init(AIBoxBase& ai_box, Character& owner, const AIActionInit& init);
    virtual bool CheckStart(AIBoxBase& /*ai_box*/, Character& /*owner*/) { return true; }
    virtual int Start(AIBoxBase& /*ai_box*/, Character& /*owner*/) { return 0; }
    virtual int HeartBeat(std::uint32_t /*tick*/, AIBoxBase& /*ai_box*/, Character& /*owner*/) { return 0; }
    virtual void Stop(AIBoxBase& /*ai_box*/, Character& /*owner*/) {}
    virtual void Reset() {}
    virtual void CleanUp() {}
    virtual bool IsComplete(AIBoxBase& /*ai_box*/, Character& /*owner*/) { return true; }

    bool GetEnable() const { return m_IsEnable; }
    void SetEnable(bool enable) { m_IsEnable = enable; }
    std::uint8_t GetGroupID() const { return m_GroupID; }
    std::uint8_t GetDoGroupID() const { return m_DoGroupID; }
    std::uint8_t GetPriority() const { return m_Priority; }
    std::uint8_t GetCheckerID() const { return m_CheckerID; }

private:
    bool m_IsEnable = true;
    std::uint8_t m_GroupID = 255, m_DoGroupID = 0, m_Priority = 0, m_CheckerID = 255;
};
class AIAction : public AIActionBase {};
class AIAction_Default final : public AIAction {};

class AICheckerBase {
public:
    virtual ~AICheckerBase() = default;
    virtual int CheckerID() const { return AI_CHK_DEFAULT; }
    virtual void Init(AIBoxBase& /*ai_box*/, Character& /*owner*/, std::span<const std::int32_t> /*arg*/) {}
    virtual bool Check(AIBoxBase& /*ai_box*/, AIActionBase& /*action*/, Character& /*owner*/) { return false; }
    virtual void Reset() {}
    virtual void CleanUp() {}
};
class AIChecker_Default final : public AICheckerBase {
public:
    bool Check(AIBoxBase&, AIActionBase&, Character&) override { return true; }
};
class AIChecker_AIStatus final : public AICheckerBase {
public:
    int CheckerID() const override { return AI_CHK_IS_STATUS; }
    bool Check(AIBoxBase&, AIActionBase&, Character&) override { return true; }
};

/// Makes checkers and actions by type; a default one for a type that has no class.
class AIPool {
public:
    static std::unique_ptr<AICheckerBase> NewAIChecker(int checker_id);
    static std::unique_ptr<AIActionBase> NewAIAction(int action_id);
};

class AIBoxBase {
    using DBCList = ClientLogic::DBCList;

public:
    virtual ~AIBoxBase() = default;
    virtual void Start(int /*ai_template_id*/, Character& owner) { m_Owner = &owner; }
    virtual void HeartBeat(std::uint32_t /*tick*/, Character& /*owner*/) {}
    virtual void CleanUp() {}
    virtual void Stop() {}
    virtual int GetAITemplateID() const { return -1; }
    virtual std::unique_ptr<AICheckerBase> NewAIChecker(int checker_id) = 0;
    virtual std::unique_ptr<AIActionBase> NewAIAction(int action_id) = 0;

    /// Each entry is "place=type(arguments)"; the places between get default checkers.
    void LoadCheckerList(const DBCList& checker_list, Character& owner);
    /// Each entry is "type(group, do-group, priority, checker)".
    void LoadActionList(const DBCList& action_list, const DBCList& ai_action_arg, const DBCList& default_ai_action_arg,
                        Character& owner);
    /// The arguments for a type of action: the owner's own, else the default ones.
    static std::span<const std::int32_t> GetRealAIArg(int key, const DBCList& ai_arg, const DBCList& default_ai_arg);
    /// A checker is asked once; its answer stands.
    bool DoCheck(std::uint8_t checker_idx, AIActionBase& action, Character& owner);
    /// By do-group, then by priority: 1 when the first comes after the second, else -1.
    static int SortActionByPriority(const AIActionBase& src1, const AIActionBase& src2);

    Character* GetOwner() const { return m_Owner; }
    bool HasAction() const { return !m_ActionList.empty(); }
    const std::vector<std::unique_ptr<AIActionBase>>& GetActionList() const { return m_ActionList; }
    AI_STATUS GetStatus() const { return m_Status; }
    void SetStatus(AI_STATUS status) { m_Status = status; }

private:
    std::bitset<AIActionInit::MAX_AI_CHECKER_NUM> m_CheckerExecutedFlag, m_CheckerFlag;
    std::vector<std::unique_ptr<AICheckerBase>> m_CheckerList;
    std::vector<std::unique_ptr<AIActionBase>> m_ActionList;
    AI_STATUS m_Status = AIS_NONE;
    Character* m_Owner = nullptr;
};

class CharacterAIBox final : public AIBoxBase {
public:
    std::unique_ptr<AICheckerBase> NewAIChecker(int checker_id) override { return AIPool::NewAIChecker(checker_id); }
    std::unique_ptr<AIActionBase> NewAIAction(int action_id) override { return AIPool::NewAIAction(action_id); }
};

} // namespace Client
