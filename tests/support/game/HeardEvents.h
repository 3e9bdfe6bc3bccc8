#pragma once

#include "api/Register.h"
#include "engine/core/Node.h"
#include "script/binding/State.h"
#include "script/host/UIEventManager.h"

/// Lets scripts note all game events until `said` is nil. `arguments` has those of the last one.
inline void GatherEvents(script::State& scripts) {
    scripts.RunText(R"(
        said = ''
        for event = 1, 500 do
            RegisterEvent(event, function()
                if not said then return end
                local list, words = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index], {}
                arguments = {}
                for i = 1, list.tab_num do
                    arguments[i] = list[i]
                    words[i] = tostring(list[i])
                end
                said = said .. event .. '(' .. table.concat(words, ',') .. ') '
            end)
        end)");
}
/// Those since the last look, as "56(100) 53(1)".
inline std::string TakeEvents(script::State& scripts) {
    std::string text = scripts.RunText("local all = said or ''; said = said and ''; return all").at(0).ToText();
    if (!text.empty()) text.pop_back();
    return text;
}

/// Scripts that do nothing but hear the game events.
class HeardEvents {
public:
    HeardEvents() {
        RegisterEngineScripts(scripts_);
        engine::Node* node = engine::Node::Create("GameManager");
        node->KeepAcrossSceneLoads();
        Com::Manager::UIEventManager::RegisterScripts(scripts_);
        node->Add<Com::Manager::UIEventManager>()->InitStart(scripts_);
        manager_ = node;
        GatherEvents(scripts_);
    }
    ~HeardEvents() { engine::DestroyNow(manager_); }

    std::string Take() { return TakeEvents(scripts_); }

private:
    script::State scripts_;
    base::Ref<engine::Node> manager_;
};
