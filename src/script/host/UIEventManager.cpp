#include "script/host/UIEventManager.h"

#include "base/Numbers.h"
#include "engine/core/Object.h"
#include "logic/support/Debug.h"
#include "script/binding/State.h"

namespace {
/// What scripts may give as the number of an event; none for anything else.
struct EventNumber : std::optional<int> {};

constexpr int Nowhere = -1; // a place in the table of handlers that never holds one
} // namespace

template<>
struct script::Value<EventNumber> {
    static constexpr Parameter parameter{Kind::Any};
    static EventNumber Read(Stack& stack, int index) {
        if (lua_isnumber(stack.lua, index)) return {base::ToInt32(stack.ToNumber(index))}; // texts like " 0x0C " too
        const base::Variant value = stack.ToVariant(index);
        return {value.IsNumber() ? std::optional(base::ToInt32(value.ToDouble())) : std::nullopt};
    }
};

namespace Com::Manager {

void UIEventManager::RegisterScripts(script::State& state) {
    const auto registerEvent = [](const EventNumber& number, const base::Variant& function) -> std::optional<int> {
        const auto* handler = function.As<script::LuaFunction>();
        if (!number || !handler || !current_) return {};
        script::LuaTable handlers = current_->HandlerTable();
        const int reference = handlers ? handlers.AddReference(*handler) : Nowhere;
        current_->Forget(reference); // a script may have emptied this place, to end an older handler
        current_->RegisterEvent(*number, reference);
        return reference;
    };
    const auto fillArguments = [](double number, script::LuaTable table) {
        const auto found = LuaArgsEx.find(base::ToInt32(number));
        if (found != LuaArgsEx.end()) table.SetPushArgs(found->second);
    };
    const auto isNull = [](const script::ExtraArguments& arguments) {
        return !arguments || arguments->size() != 1 || !arguments->front().As<engine::Object>();
    };
    state.GetModule("_G")
        .Function("RegisterEvent", registerEvent)
        .Function("UIEventArgs", fillArguments)
        .Function("UIEventIsNull", isNull);
}

void UIEventManager::InitStart(script::State& state) {
    globals_ = state.Globals();
    globals_.AddTable(UI_EVENT_TABLE);
    EventArgTable = globals_.AddTable(UI_EVENT_ARG_TABLE);
    for (int level = 1; level <= MAX_EVENTS_ARGS_LIST; ++level) EventArgTable.AddTable(level);
    EventArgTable.Push("arg_list_index", 1);
    m_ArgListIndex = 0;
    ClientLogic::Debug::Log("UIEventManager lua_state is Awake");
}

void UIEventManager::RegisterEvent(int key, int reference) { m_EventList[key].push_back(reference); }

void UIEventManager::Forget(int reference) {
    for (auto& [event, references] : m_EventList) {
        std::ranges::replace(references, reference, Nowhere);
        if (m_ArgListIndex == 0) std::erase(references, Nowhere); // else the list may be walked just now
    }
}

void UIEventManager::Call(int key, std::span<const base::Variant> args) {
    if (!EventArgTable) return;
    const int level = ++m_ArgListIndex;
    base::Guard("game event", [&] { CallAt(level, key, args); });
    m_ArgListIndex = level - 1;
    base::Guard("game event", [&] {
        if (EventArgTable) EventArgTable.Push("arg_list_index", level - 1);
    });
}

void UIEventManager::CallAt(int level, int key, std::span<const base::Variant> args) {
    // Scripts may have put other tables in the places of those.
    if (const script::LuaTable present = globals_.GetLuaTable(UI_EVENT_ARG_TABLE)) EventArgTable = present;
    EventArgTable.Push("arg_list_index", level);
    script::LuaTable table = EventArgTable.GetLuaTable(level);
    if (!table) table = EventArgTable.AddTable(level);
    int count = 0;
    for (const base::Variant& argument : args) table.Push(++count, argument);
    table.Push("tab_num", count);

    // Handlers may register others for the same event, which then run too, or all may be forgotten.
    for (std::size_t i = 0;; ++i) {
        const auto handlers = m_EventList.find(key);
        if (handlers == m_EventList.end() || i >= handlers->second.size() || !globals_) return;
        const int reference = handlers->second[i];
        if (const script::LuaTable functions = HandlerTable()) functions.CallReference(reference, "__G__TRACKBACK__");
    }
}

} // namespace Com::Manager
