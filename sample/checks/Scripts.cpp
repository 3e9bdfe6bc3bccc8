/*
 * Checks the Lua scripts of a folder in two passes: first as text, looking up the events and
 * facade functions their lines name, then by running Main and opening each screen against objects
 * that accept any call. C++ prepares the state with the tables Events and Panels, while the Lua
 * text in Rehearsal does the searching and collects its reports in one list. These come back as
 * lines of place and problem and are added to the mistakes. The order of the steps matters:
 * Rehearsal notes the globals present when it runs, and Rehearse later clears whatever was added
 * after that.
 */
#include "sample/checks/Scripts.h"

#include "api/Register.h"
#include "base/Text.h"
#include "sample/Sources.h"
#include "script/binding/State.h"
#include "script/host/UI_EVENT_TYPE.h"

namespace sample {

namespace {

/// Whatever a script asks of the game is answered by a thing that takes everything. What it can't take ends one
/// function, and is no mistake.
constexpr const char* Rehearsal = R"(
local reports = {}
local function Report(problem) reports[#reports + 1] = problem end
--- With the place of the caller's caller.
local function Placed(problem)
    local level, place = 3, debug.getinfo(3, 'Sl')
    while place.source == '@Screens/Screen' do
        level = level + 1
        place = debug.getinfo(level, 'Sl')
    end
    return place.source:sub(2) .. '.lua:' .. place.currentline .. ': ' .. problem
end

local texts = {}
function Read(name, text)
    texts[name] = text
    local _, problem = loadstring(text, '@' .. name)
    if problem then return Report(problem) end
    -- Long comments and texts name what they like.
    text = text:gsub('(%[(=*)%[.-%]%2%])', function(long) return (long:gsub('[^\n]', '')) end)
    -- The facades by their local names, as in "local Item = LuaInterfaces.ItemInterface".
    local facades = {}
    for names, values in text:gmatch('local%s+([%w_,%s]-)%s*=%s*(LuaInterfaces%.[%w_., ]*)') do
        local value = values:gmatch('[^,]+')
        for own in names:gmatch('[%w_]+') do
            local name = '%f[%w_]' .. own .. '%f[^%w_]'
            -- Elsewhere a parameter or a loop may have that name.
            local isOther = text:find('function[^\n(]*%([^)]*' .. name) or
                            text:find('for [^\n]*' .. name .. '[^\n]* in ')
            facades[own] = not isOther and (value() or ''):match('LuaInterfaces%.([%w_]+)') or nil
        end
    end
    local number = 0
    for line in (text .. '\n'):gmatch('(.-)\n') do
        number = number + 1
        line = line:gsub('([\'"]).-%1', ''):gsub('%-%-.*', '')
        local function Look(isThere, what)
            if not isThere then Report(name .. ':' .. number .. ': there is no ' .. what) end
        end
        local function LookAt(facade, call)
            local functions = LuaInterfaces[facade]
            if functions then Look(functions[call], facade .. '.' .. call) end
        end
        for event in line:gmatch('%f[%w_]Event%.([%u%d_]+)%f[^%w_]') do Look(Events[event], 'event ' .. event) end
        for facade in line:gmatch('LuaInterfaces%.([%w_]+)') do Look(LuaInterfaces[facade], 'facade ' .. facade) end
        for facade, call in line:gmatch('LuaInterfaces%.([%w_]+)%.([%w_]+)') do LookAt(facade, call) end
        for own, call in line:gmatch('%f[%w_.]([%w_]+)%.([%w_]+)') do LookAt(facades[own], call) end
    end
end

-- A screen that is forgotten in Main.lua never opens, and nothing says so.
function TellOfUnnamed()
    if not texts['Main.lua'] then return end -- they are part of a patch
    local all = ''
    for _, text in pairs(texts) do all = all .. text end
    for name in pairs(texts) do
        local own = name:match('([^/]*)%.lua$')
        if own ~= 'Main' and not all:find('[\'"/.%[]' .. own:gsub('%p', '%%%0') .. '[\'"%]]') then
            Report(name .. ': no script loads it')
        end
    end
end

local missing -- the widget that was asked for in vain last: a mistake only when it is used
local function Zero() return 0 end
local anything = {}
local function Take(_, ...)
    for i = 1, missing and select('#', ...) or 0 do
        if select(i, ...) == nil then error('a nil value') end
    end
    return anything
end
setmetatable(anything, {
    __index = function() return anything end, __newindex = function() end, __call = Take,
    __concat = function() return '' end, __add = Zero, __sub = Zero, __mul = Zero, __div = Zero, __unm = Zero,
})

local isWidget = {button = true, text = true, image = true, slider = true, toggle = true, inputfield = true}

--- A panel that knows which widgets it has.
local function PanelOf(name)
    return setmetatable({}, {__index = function(_, getter)
        return function(_, path)
            local kind, parts = getter:sub(4):lower(), Panels[name]
            if isWidget[kind] and parts and not parts[kind .. ' ' .. path:gsub('^/[^/]*/', '')] then
                missing = Placed(name .. ' has no ' .. kind .. ' ' .. path)
                return nil
            end
            return anything
        end
    end})
end

local function Try(call, ...)
    debug.sethook(function() error('it takes too long') end, '', 1e7)
    missing = nil
    local isDone, result = pcall(call, ...)
    debug.sethook()
    local problem = isDone and '' or tostring(result)
    if missing and (problem:find('nil value') or problem:find(' has no ')) then Report(missing) end
    return isDone and result or anything
end

local own = {}
function Rehearse()
    for name in pairs(_G) do
        if not own[name] then _G[name] = nil end -- what the game gives to scripts
    end
    local panels, load = Panels, require
    jit.off() -- or nobody would see an endless loop
    setmetatable(_G, {__index = function() return anything end})
    print, math = function() end, anything
    require = function(name) return Try(load, name) end
    require 'Main'
    require 'Screens/Screen'
    local new = Screen.New
    Screen.New = function(panel, ...)
        if not panels[panel] then Report(Placed('there is no panel ' .. panel .. ' in the table UIRes')) end
        return new(panel, ...)
    end
    Try(Main)
    for _, screen in ipairs(Screen.all) do
        screen.ui = PanelOf(screen.name)
        Try(screen.OnOpen, screen)
        Try(screen.Refresh, screen)
    end
end

function Reports() return table.concat(reports, '\n') end
for name in pairs(_G) do own[name] = true end
)";

} // namespace

void CheckScripts(const base::Path& folder, const PanelParts& panels, Mistakes& mistakes) {
    // A folder that isn't there is no mistake, so nothing is added.
    if (!std::filesystem::exists(folder)) return;
    script::State state;
    // Serves require by module name: 'Screens/Screen' becomes Screens/Screen.lua in the folder.
    // Modules are thus known without the extension, which Placed puts back when it names a line.
    state.SetLoader([&](const std::string& name) { return base::ReadFile(folder / (name + ".lua")); });
    // Read looks up each NAME that a script writes as Event.NAME in this table, and reports one
    // that isn't there with its line.
    state.GetModule("_G").Enum<Com::Define::UI_EVENT_TYPE>("Events");
    script::LuaTable known = state.NewTable();
    // The parts become keys, so that PanelOf needs one lookup. A call of GetButton with the path
    // "/Root/Bag/Close" loses its first three letters and the leading "/Root/", which gives the
    // key "button Bag/Close".
    for (const auto& [panel, parts] : panels) {
        script::LuaTable names = state.NewTable();
        for (const std::string& part : parts) names.Push(part, true);
        known.Push(panel, names);
    }
    // Has to be there before Rehearsal runs, so that its name is among those kept. Pushed later,
    // it would be cleared at the start of Rehearse, and the lookups of panels would fail.
    state.Globals().Push("Panels", known);

    // The last line of that text records the global names present now. RegisterScripts has to come
    // after it: what it adds is not recorded, so Rehearse can take it away and let the object that
    // takes everything answer instead.
    state.RunText(Rehearsal, "rehearsal");
    RegisterScripts(state);
    // Compares the calls in a text with LuaInterfaces, so it has to run before Rehearse. A text
    // that doesn't parse gives one report and is not looked at further.
    const script::LuaFunction read = state.GetFunction("Read");
    for (const auto& [name, text] : ReadSources(folder))
        if (name.ends_with(".lua")) read.Call(name, text);
    state.GetFunction("TellOfUnnamed").Call();
    // Each call it tries is stopped after 1e7 instructions. An error is reported only if a widget
    // was asked for in vain and the error speaks of that or of a nil value.
    state.GetFunction("Rehearse").Call();
    const std::string reports = state.GetFunction("Reports").CallList({}).at(0).ToText();
    for (const std::string& report : base::SplitLines(reports)) {
        // The first colon with a space ends the place, so the line number stays with the file:
        // "Screens/Bag.lua:12: there is no event X" is cut after the 12. A new kind of report in
        // the Lua text must keep that form.
        const std::size_t end = report.find(": "); // of file and line
        mistakes.Add((folder / report.substr(0, end)).string(), report.substr(end + 2));
    }
}

} // namespace sample
