local Stage = LuaInterfaces.StageInterface

local isInWorld = false
local retry
local isReturning = false
local waiting -- stands for the way back that the game server has yet to open

On(Event.UI_EVENT_STAGE_ENTER, function(entered) isInWorld = entered == Stages.World end)

--- Back to the login, as a player does who wants to change the account, or with a reason that it shows.
function LogOut(reason)
    isInWorld, waiting = false, nil
    EndLogin(reason)
    Stage.Stop()
    Stage.ChangeStage(Stages.Login, false)
end

--- The way back into the scene after a lost connection: 1 leads to the same character, 2 to the list of characters.
function Return(mode)
    Say('World: coming back')
    local attempt = {}
    waiting, isReturning = attempt, true -- which ends a connection that still stands
    Stage.InReconnect(mode)
    isReturning = false
    AfterPatience(10, function()
        if waiting == attempt then Return(mode) end
    end)
end

local function StopWaiting() waiting = nil end
On(Event.UI_EVENT_CHAR_LOGIN, StopWaiting)
On(Event.UI_EVENT_STAGE_ENTER, StopWaiting)
On(Event.UI_EVNET_QUEUING_SHOW, function(place)
    if place > 0 then waiting = nil end
end)

On(Event.UI_EVENET_DISCONNECT, function()
    if not isInWorld or isReturning or retry then return end
    waiting = nil
    Say('World: the connection is lost; coming back in 2 s')
    retry = StartCoroutine(function()
        WaitForSeconds(2)
        retry = nil
        if isInWorld then Return(1) end
    end)
end)
