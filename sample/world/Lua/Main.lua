-- The screens of the sample world. They act on what the player touches and types, and also say what has happened.

Event = Com.Define.UI_EVENT_TYPE
Stages = {Login = 2, Characters = 4, World = 5}

function Say(text) print('[screen] ' .. text) end

function __G__TRACKBACK__(error) print('[screen] A screen has failed: ' .. debug.traceback(error, 2)) end

local listeners = {} -- by event

--- Calls with the arguments of the event. Any number of screens may listen to the same one.
function On(event, call)
    if not listeners[event] then
        listeners[event] = {}
        RegisterEvent(event, function()
            local levels = __UI_EVENTS_ARG_TABLE
            local arguments = levels[levels.arg_list_index]
            for _, listener in ipairs(listeners[event]) do listener(unpack(arguments, 1, arguments.tab_num)) end
        end)
    end
    table.insert(listeners[event], call)
end

--- Calls after so many seconds. An update holds up everything else, so its time doesn't count.
function AfterPatience(seconds, call)
    StartCoroutine(function()
        while seconds > 0 do
            WaitForSeconds(1)
            if not LuaHelper.GetGameManager().startUpdate then seconds = seconds - 1 end
        end
        call()
    end)
end

function Main()
    require 'Screens/Screen'
    for _, name in ipairs {'Login', 'Characters', 'World', 'Bag', 'Chat', 'Settings', 'Hud', 'Guide', 'Dungeon'} do
        require('Screens/' .. name)
    end
    Say('The scripts run')
    Say('News: ' .. require 'News/Today')
end
