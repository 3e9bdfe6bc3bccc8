/*
 * Collects what the AI of a monster or special object starts from: its template id and the action
 * arguments of its configuration row. PreLoad picks the source by the kind of owner, and both ways
 * meet in Prepare, which also ties the script box to the owner. The script box maps event numbers
 * to callback references.
 */
#include "presentation/combat/CharacterAILogic.h"

#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientSpecialObj.h"
#include "logic/support/Debug.h"

namespace Client {

// Idling scans for enemies, and the skill event runs the two skill nodes if a skill can be used.
// The nodes are functions, so building the table uses no skill. The registration stands last
// because Initialize has no value before its definition has run.
const std::string_view AIScript::lua_script_str = R"(
function Initialize(logic)
    local nodes = {
        function() return BehaviorUseSkill(logic, "Skill_1") end,
        function() return BehaviorUseSkill(logic, "Skill_2") end,
    }
    AddTimer(logic, 1000, 5000)
    RegisterCallBack(logic, AI_EVENT.enter_combat, function() end)
    RegisterCallBack(logic, AI_EVENT.leave_combat, function() end)
    RegisterCallBack(logic, AI_EVENT.on_idle, function() AggroScan(logic) end)
    RegisterCallBack(logic, AI_EVENT.on_skill, function()
        if CanUseSkill(logic) then BehaviorUpdate(logic, nodes) end
    end)
    RegisterCallBack(logic, AI_EVENT.timer, function() end)
end
RegisterInitialize(CURRENT_SCRIPT, Initialize)
)";

// A second start with a script still set is logged but goes through, and the new owner and script
// replace the old.
void CharacterAIScriptBox::Start(Character& owner, const AIScript* ai_script) {
    if (m_Owner && m_Script) ClientLogic::Debug::LogError("错误对象");
    m_Owner = &owner;
    m_Script = ai_script;
}

void CharacterAIScriptBox::CleanUp() {
    ScriptCallback_ClearList();
    m_Script = nullptr;
}

void CharacterAIScriptBox::ScriptCallback_Set(int event_type, int ref_id) {
    if (event_type >= 0 && event_type < MAX_AI_SCRIPT_CALLBACK) base::At(m_ScriptCallbackList, event_type) = ref_id;
}

// An event number out of range reads as -1, and ScriptCallback_Set ignores it.
int CharacterAIScriptBox::ScriptCallback_Get(int event_type) const {
    return event_type >= 0 && event_type < MAX_AI_SCRIPT_CALLBACK ? base::At(m_ScriptCallbackList, event_type) : -1;
}

void CharacterAILogic::PreLoad() {
    if (OwnerIsSpecialObj()) InitAI_SpecialObj();
    if (OwnerIsMonster()) InitAI_Monster();
}

void CharacterAILogic::CleanUp() {
    m_AIBox.CleanUp();
    m_InitAITemplateID = -1;
    m_InitAIActionArg = {};
}

// Without its logic data the monster is left unprepared, and the template id stays as it was.
void CharacterAILogic::InitAI_Monster() {
    const auto monster = m_Owner.GetClientMonster();
    if (const auto* start = monster ? monster->GetSingleLogicData() : nullptr)
        Prepare(monster->GetAITemplateID(), start->InstanceConfig);
}

void CharacterAILogic::InitAI_SpecialObj() {
    const auto object = m_Owner.GetClientSpecialObj();
    if (object && object->GetSingleLogicData() && object->GetConfig())
        Prepare(object->GetAITemplateID(), object->GetConfig());
}

// A null row still sets the template id, with an empty argument list. No script is passed, so
// preparing again doesn't log the error in Start.
void CharacterAILogic::Prepare(int template_id, const ClientLogic::RowPtr& row) {
    m_InitAITemplateID = template_id;
    m_InitAIActionArg = row ? row->GetDBCList("AIActionArg") : ClientLogic::DBCList();
    m_ScriptBox.Start(m_Owner, nullptr);
}

} // namespace Client
