#pragma once

#include "api/Register.h"
#include "engine/core/Node.h"
#include "script/binding/State.h"
#include "script/host/UIEventManager.h"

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
        scripts_.RunText(R"(
            said = ''
            for event = 1, 500 do
                RegisterEvent(event, function()
                    local list, words = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index], {}
                    for i = 1, list.tab_num do words[i] = tostring(list[i]) end
                    said = said .. event .. '(' .. table.concat(words, ',') .. ') '
                end)
            end)");
    }
    ~HeardEvents() { engine::DestroyNow(manager_); }

    /// Since the last look, as "56(100) 53(1)".
    std::string Take() {
        std::string text = scripts_.RunText("local all = said; said = ''; return all").at(0).ToText();
        if (!text.empty()) text.pop_back();
        return text;
    }

private:
    script::State scripts_;
    base::Ref<engine::Node> manager_;
};
