#pragma once

#include "base/Variant.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "script/binding/Reference.h"
#include "script/host/UI_EVENT_TYPE.h"

#include <array>
#include <span>
#include <unordered_map>
#include <vector>

namespace script {
class State;
}

namespace Com::Manager {

using Com::Define::UI_EVENT_TYPE;

/// Tells the scripts what happens. Every function that they registered for the number of an event runs before the call
/// returns; one that fails is logged and costs nobody anything else.
///
/// Arguments may be anything that a base::Variant holds, objects included: 32 bits and less arrive as numbers, 64 as
/// integers of their own. They are only converted when somebody listens.
class UIEventManager : public Com::Base::BaseKemoBehaviour {
public:
    static constexpr const char* UI_EVENT_TABLE = "__UI_EVENTS_TABLE";
    static constexpr const char* UI_EVENT_ARG_TABLE = "__UI_EVENTS_ARG_TABLE";
    static constexpr int MAX_EVENTS_ARGS_LIST = 5;

    /// Raises an event through the application's manager; nothing happens while there is none.
    template<class... A>
    static void Raise(UI_EVENT_TYPE key, const A&... args) {
        if (current_) current_->OnGameEvent(key, args...);
    }

    template<class... A>
    void OnGameEvent(UI_EVENT_TYPE key, const A&... args) {
        static_assert(!(script::mustBeLent<A> || ...), "hand it over as a script::Lent");
        if (!IsHandled(key)) return;
        const std::array<base::Variant, sizeof...(A)> list{base::ToVariant(args)...};
        Call(static_cast<int>(key), list);
    }
    void OnGameEvent(UI_EVENT_TYPE key, const base::VariantList& args) {
        if (IsHandled(key)) Call(static_cast<int>(key), args);
    }
    /// For arguments that cost something to make.
    bool IsHandled(UI_EVENT_TYPE key) const { return m_EventList.contains(static_cast<int>(key)); }

    /// The application's own; null while there is none.
    static UIEventManager* Current() { return current_.Get(); }

    /// The functions with which scripts join in.
    static void RegisterScripts(script::State& state);
    /// Makes the tables that the two sides share, before the first script runs.
    void InitStart(script::State& state);
    /// The function at that place of the table hears this event, too.
    void RegisterEvent(int key, int reference);
    /// Forgets who listens.
    void Clear() { m_EventList.clear(); }

protected:
    void OnAdded() override { current_ = this; }

private:
    /// Looked up each time: scripts may replace it. Dead when there is none.
    script::LuaTable HandlerTable() const { return globals_.GetLuaTable(UI_EVENT_TABLE); }
    /// No event reaches that place any more.
    void Forget(int reference);
    void Call(int key, std::span<const base::Variant> args);
    void CallAt(int level, int key, std::span<const base::Variant> args);

    static inline base::Ref<UIEventManager> current_;
    static inline std::unordered_map<int, base::VariantList> LuaArgsEx; // more arguments, by a number of their own

    std::unordered_map<int, std::vector<int>> m_EventList; // places in the table of handlers
    script::LuaTable globals_, EventArgTable;
    int m_ArgListIndex = 0; // events that run inside each other now
};

} // namespace Com::Manager
