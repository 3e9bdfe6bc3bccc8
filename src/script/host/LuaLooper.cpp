/*
 * Drives script listeners and waiting threads from the engine's frames. The scheduler itself is
 * script source held in Beats: Define runs it and stores the table it returns in a global,
 * SetState fetches three functions from that table, and the component's callbacks call them.
 * Define therefore has to come before SetState, and both before the first beat.
 */
#include "script/host/LuaLooper.h"

#include "engine/core/Time.h"
#include "script/binding/State.h"

namespace {

// Add and Remove build a new list, so a Run under way goes on over the old one; Remove also clears
// func in the shared entry, which makes that Run skip it. resumeAll swaps in an empty list first,
// so a thread that waits again wakes at a later beat. An entry in waits counts only while present
// still holds that same entry, which drops threads that were stopped or woken by others. With now
// at 10, WaitForSeconds(0.5) stores 10.5 and ends in the first Update where now reaches that.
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

-- StartCoroutine(func, ...) runs a thread, here up to its first WaitForFrame(), WaitForFixedUpdate() or
-- WaitForSeconds(seconds). Threads wake in the order in which they began to wait, unless somebody else was quicker.
local now, waits = 0, {}
local present = setmetatable({}, {__mode = 'k'}) -- the wait of each thread; false once it was stopped
local function wait(kind, time)
    if not coroutine.isyieldable() then error('only a thread can wait, and not in a call from the client', 3) end
    local thread = coroutine.running()
    if present[thread] ~= false then
        present[thread] = {thread = thread, kind = kind, time = time}
        waits[#waits + 1] = present[thread]
    end
    coroutine.yield()
    if present[thread] then present[thread] = nil end
end
local function resume(thread, ...)
    local ok, problem = coroutine.resume(thread, ...)
    if not ok then pcall(report, debug.traceback(thread, problem)) end
end
local function resumeAll(kind)
    local earlier = waits
    waits = {}
    for _, one in ipairs(earlier) do
        local isDue = one.kind == kind and (not one.time or one.time <= now)
        if present[one.thread] == one and isDue then
            resume(one.thread)
        elseif present[one.thread] == one then
            waits[#waits + 1] = one
        end
    end
end
function StartCoroutine(func, ...)
    local thread = coroutine.create(func)
    resume(thread, ...)
    return thread
end
function StopCoroutine(thread)
    if thread then present[thread] = false end -- it may be the one that runs
end
function WaitForFrame() wait('frame') end
function WaitForFixedUpdate() wait('step') end
function WaitForSeconds(seconds) wait('frame', now + seconds) end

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

// The chunk's first result is the table with Update, LateUpdate and FixedUpdate; the beats and the
// coroutine functions become globals as it runs.
void LuaLooper::Define(script::State& state) { state.Globals().Push(LooperTable, state.RunText(Beats, "beats").at(0)); }

// Looks up paths such as "__LOOPER.Update" once, so the beats need no search by name.
void LuaLooper::SetState(script::State& state) {
    const auto get = [&](const std::string& name) { return state.GetFunction(LooperTable + ("." + name)); };
    update_ = get("Update");
    late_ = get("LateUpdate");
    fixed_ = get("FixedUpdate");
}

// The first value advances the clock behind WaitForSeconds; the unscaled one only goes to the
// listeners.
void LuaLooper::OnFrame() { update_.Call(engine::Time::Delta(), engine::Time::UnscaledDelta()); }

void LuaLooper::OnFixedStep() { fixed_.Call(engine::Time::FixedDelta()); }
