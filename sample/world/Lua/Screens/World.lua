local Stage = LuaInterfaces.StageInterface

local isInWorld = false
local retry
local isReturning = false

On(Event.UI_EVENT_STAGE_ENTER, function(entered) isInWorld = entered == Stages.World end)

--- Back to the login, as a player does who wants to change the account.
function LogOut()
    isInWorld = false
    Stage.Stop()
    Stage.ChangeStage(Stages.Login, false)
end

--- The way back into the scene after a lost connection: 1 leads to the same character, 2 to the list of characters.
function Return(mode)
    Say('World: coming back')
    isReturning = true -- which ends a connection that still stands
    Stage.InReconnect(mode)
    isReturning = false
end

On(Event.UI_EVENET_DISCONNECT, function()
    if not isInWorld or isReturning or retry then return end
    Say('World: the connection is lost; coming back in 2 s')
    retry = StartCoroutine(function()
        WaitForSeconds(2)
        retry = nil
        if isInWorld then Return(1) end
    end)
end)
