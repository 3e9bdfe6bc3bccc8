#include "sample/checks/Scripts.h"

#include "base/Text.h"
#include "script/binding/State.h"
#include "script/host/UI_EVENT_TYPE.h"

namespace sample {

namespace {

/// Whatever a script asks of the game is answered by a thing that takes everything. What it can't take ends one
/// function, and is no mistake.
constexpr const char* Rehearsal = R"(
local reports = {}
local function Report(problem) reports[#reports + 1] = problem end
local function ReportCaller(problem)
    local place = debug.getinfo(3, 'Sl')
    Report(place.source:sub(2) .. '.lua:' .. place.currentline .. ': ' .. problem)
end

local texts = {}
function Read(name, text)
    texts[name] = text
    local _, problem = loadstring(text, '@' .. name)
    if problem then return Report(problem) end
    local number = 0
    for line in (text .. '\n'):gmatch('(.-)\n') do
        number = number + 1
        for event in line:gsub('%-%-.*', ''):gmatch('%f[%w_]Event%.([%u%d_]+)%f[^%w_]') do
            if not Events[event] then Report(name .. ':' .. number .. ': there is no event ' .. event) end
        end
    end
end

-- A screen that is forgotten in Main.lua never opens, and nothing says so.
function TellOfUnnamed()
    if not texts['Main.lua'] then return end -- they are part of a patch
    local all = ''
    for _, text in pairs(texts) do all = all .. text end
    for name in pairs(texts) do
        local own = name:match('([^/]*)%.lua$')
        if own ~= 'Main' and not all:find('[\'"/%[]' .. own:gsub('%p', '%%%0') .. '[\'"%]]') then
            Report(name .. ': no script loads it')
        end
    end
end

local function Zero() return 0 end
local anything = {}
setmetatable(anything, {
    __index = function() return anything end, __newindex = function() end, __call = function() return anything end,
    __concat = function() return '' end, __add = Zero, __sub = Zero, __mul = Zero, __div = Zero, __unm = Zero,
})

local function Try(call, ...)
    debug.sethook(function() error('it takes too long') end, '', 1e7)
    local isDone, result = pcall(call, ...)
    debug.sethook()
    return isDone and result or anything
end

function Rehearse()
    local panels, load = Panels, require
    jit.off() -- or nobody would see an endless loop
    setmetatable(_G, {__index = function() return anything end})
    print = function() end
    require = function(name) return Try(load, name) end
    require 'Main'
    require 'Screens/Screen'
    local new = Screen.New
    Screen.New = function(panel, ...)
        if not panels[panel] then ReportCaller('there is no panel ' .. panel .. ' in the table UIRes') end
        return new(panel, ...)
    end
    Try(Main)
    Screen.OnTap = function(screen, button)
        local buttons = panels[screen.name]
        if buttons and not buttons[button:gsub('^/[^/]*/', '')] then
            ReportCaller(screen.name .. ' has no button ' .. button)
        end
    end
    for _, screen in ipairs(Screen.all) do
        screen.ui = anything
        Try(screen.OnOpen, screen)
    end
end

function Reports() return table.concat(reports, '\n') end
)";

} // namespace

void CheckScripts(const base::Path& folder, const PanelButtons& panels, Mistakes& mistakes) {
    if (!std::filesystem::exists(folder)) return;
    script::State state;
    state.SetLoader([&](const std::string& name) { return base::ReadFile(folder / (name + ".lua")); });
    state.GetModule("_G").Enum<Com::Define::UI_EVENT_TYPE>("Events");
    script::LuaTable known = state.NewTable();
    for (const auto& [panel, buttons] : panels) {
        script::LuaTable names = state.NewTable();
        for (const std::string& button : buttons) names.Push(button, true);
        known.Push(panel, names);
    }
    state.Globals().Push("Panels", known);

    state.RunText(Rehearsal, "rehearsal");
    const script::LuaFunction read = state.GetFunction("Read");
    for (const base::Path& file : std::set<base::Path>(std::filesystem::recursive_directory_iterator(folder), {}))
        if (file.extension() == ".lua")
            read.Call(file.lexically_relative(folder).generic_string(), base::ReadFile(file).value_or(""));
    state.GetFunction("TellOfUnnamed").Call();
    state.GetFunction("Rehearse").Call();
    const std::string reports = state.GetFunction("Reports").CallList({}).at(0).ToText();
    for (const std::string& report : base::SplitLines(reports)) {
        const std::size_t end = report.find(": "); // of file and line
        mistakes.Add((folder / report.substr(0, end)).string(), report.substr(end + 2));
    }
}

} // namespace sample
