-- The screens of the sample world. They show what a player would see as lines of text, and choose what a player would.

Event = Com.Define.UI_EVENT_TYPE

function Say(text) print('[screen] ' .. text) end

function __G__TRACKBACK__(error) print('[screen] A screen has failed: ' .. debug.traceback(error, 2)) end

--- Calls with the arguments of the event.
function On(event, call)
    RegisterEvent(event, function()
        local levels = __UI_EVENTS_ARG_TABLE
        local arguments = levels[levels.arg_list_index]
        call(unpack(arguments, 1, arguments.tab_num))
    end)
end

function Main()
    require 'Screens/Login'
    require 'Screens/Characters'
    require 'Screens/World'
    Say('The scripts run')
    Say('News: ' .. require 'News/Today')
end
