#pragma once

#include "presentation/characters/CharacterObjLogic.h"
#include "presentation/combat/CharacterAIBox.h"

namespace Client {

/// An AI in Lua, by the reference of the function that sets it up for a character.
class AIScript {
public:
    /// A sample of such a script.
    static const std::string_view lua_script_str;

    void Create() { m_InitializeFuncRef = -1; }
    void SetInitializeCallback(int ref_id) { m_InitializeFuncRef = ref_id; }
    int GetInitializeCallback() const { return m_InitializeFuncRef; }

private:
    int m_InitializeFuncRef = -1;
};

/// The references of the functions that an AI script has registered for one character; -1 for none.
class CharacterAIScriptBox {
public:
    enum AI_SCRIPT_TYPE {
        AI_SCRIPT_ENTER_COMBAT,
        AI_SCRIPT_LEAVE_COMBAT,
        AI_SCRIPT_ON_DEAD,
        AI_SCRIPT_IDLE,
        AI_SCRIPT_SKILL,
        AI_SCRIPT_CONTROL,
        AI_SCRIPT_TIMER,
        MAX_AI_SCRIPT_CALLBACK
    };

    CharacterAIScriptBox() { ScriptCallback_ClearList(); }
    void Start(Character& owner, const AIScript* ai_script);
    /// The owner stays.
    void CleanUp();
    Character* GetOwner() const { return m_Owner; }

    void ScriptCallback_Set(int event_type, int ref_id);
    int ScriptCallback_Get(int event_type) const;
    void ScriptCallback_ClearList() { m_ScriptCallbackList.fill(-1); }

private:
    std::array<int, MAX_AI_SCRIPT_CALLBACK> m_ScriptCallbackList;
    const AIScript* m_Script = nullptr;
    Character* m_Owner = nullptr;
};

/// Notes which AI an object that the client has made itself is to have.
class CharacterAILogic final : public CharacterObjLogic {
public:
    using CharacterObjLogic::CharacterObjLogic;
    void PreLoad() override;
    void CleanUp() override;

    CharacterAIScriptBox& GetScriptBox() { return m_ScriptBox; }
    /// -1 for none.
    int GetInitAITemplateID() const { return m_InitAITemplateID; }
    const ClientLogic::DBCList& GetInitAIActionArg() const { return m_InitAIActionArg; }

private:
    void InitAI_Monster();
    void InitAI_SpecialObj();
    void Prepare(int template_id, const ClientLogic::RowPtr& row);

    CharacterAIBox m_AIBox;
    int m_InitAITemplateID = -1;
    ClientLogic::DBCList m_InitAIActionArg;
    CharacterAIScriptBox m_ScriptBox;
};

} // namespace Client
