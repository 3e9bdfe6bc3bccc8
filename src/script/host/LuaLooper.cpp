#include "script/host/LuaLooper.h"

#include "engine/core/Time.h"
#include "script/binding/State.h"

namespace {

constexpr std::string_view Beats = R"lua(
local function report(error)
    local handler = rawget(_G, '__G__TRACKBACK__')
    if handler then return handler(error) end
    print(debug.traceback(error))
end

-- Listeners that were there when a beat began, but for those removed since. One that fails costs the others nothing.
local Beat = {}
Beat.__index = Beat
function Beat:Add(func, owner)
    local longer = {}
    for i, listener in ipairs(self.listeners) do longer[i] = listener end
    longer[#longer + 1] = {func = func, owner = owner}
    self.listeners = longer
end
function Beat:Remove(func, owner)
    local shorter = {}
    for _, listener in ipairs(self.listeners) do
        if listener.func == func and listener.owner == owner then
            listener.func = nil
        else
            shorter[#shorter + 1] = listener
        end
    end
    self.listeners = shorter
end
function Beat:Run(...)
    for _, listener in ipairs(self.listeners) do
        if listener.func and listener.owner ~= nil then
            xpcall(listener.func, report, listener.owner, ...)
        elseif listener.func then
            xpcall(listener.func, report, ...)
        end
    end
end
local function NewBeat() return setmetatable({listeners = {}}, Beat) end
UpdateBeat, LateUpdateBeat, FixedUpdateBeat = NewBeat(), NewBeat(), NewBeat()

-- Threads that wait: StartCoroutine(func, ...) runs one up to its first WaitForFrame(), WaitForFixedUpdate() or
-- WaitForSeconds(seconds).
local now, threads = 0, {}
local function resume(thread, ...)
    threads[thread] = {} -- a thread may stop itself
    local ok, kind, time = coroutine.resume(thread, ...)
    if not ok then report(debug.traceback(thread, kind)) end
    local waits = threads[thread] and coroutine.status(thread) ~= 'dead'
    threads[thread] = waits and {kind = kind, time = time} or nil
end
local function resumeAll(kind)
    local ready = {}
    for thread, wait in pairs(threads) do
        if wait.kind == kind and (not wait.time or wait.time <= now) then ready[#ready + 1] = thread end
    end
    for _, thread in ipairs(ready) do
        if threads[thread] then resume(thread) end
    end
end
function StartCoroutine(func, ...)
    local thread = coroutine.create(func)
    resume(thread, ...)
    return thread
end
function StopCoroutine(thread) threads[thread] = nil end
function WaitForFrame() coroutine.yield('frame') end
function WaitForFixedUpdate() coroutine.yield('step') end
function WaitForSeconds(seconds) coroutine.yield('frame', now + seconds) end

return {
    Update = function(delta, unscaledDelta)
        now = now + delta
        UpdateBeat:Run(delta, unscaledDelta)
        resumeAll('frame')
    end,
    LateUpdate = function() LateUpdateBeat:Run() end,
    FixedUpdate = function(step)
        FixedUpdateBeat:Run(step)
        resumeAll('step')
    end,
}
)lua";

constexpr const char* LooperTable = "__LOOPER";

} // namespace

void LuaLooper::Define(script::State& state) { state.Globals().Push(LooperTable, state.RunText(Beats, "beats").at(0)); }

void LuaLooper::SetState(script::State& state) {
    const auto get = [&](const std::string& name) { return state.GetFunction(LooperTable + ("." + name)); };
    update_ = get("Update");
    late_ = get("LateUpdate");
    fixed_ = get("FixedUpdate");
}

void LuaLooper::OnFrame() { update_.Call(engine::Time::Delta(), engine::Time::UnscaledDelta()); }

void LuaLooper::OnFixedStep() { fixed_.Call(engine::Time::FixedDelta()); }
