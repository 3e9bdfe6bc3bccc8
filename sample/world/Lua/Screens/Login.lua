local Account, Other = LuaInterfaces.AccountInterface, LuaInterfaces.OtherInterface
local System = LuaInterfaces.SystemInterface
local Login, Characters = Stages.Login, Stages.Characters
local LoginMap = 8

local stage = 0
local isStarting = false
local retry -- the thread that waits to try again

local waiting -- stands for the login that the game server has yet to answer

local screen = Screen.New('LoginPanel')

--- While a login is under way, the line takes the place of the button.
local function Tell(status, isUnderWay)
    Say(status)
    screen.status, screen.isUnderWay = status, isUnderWay
    if screen:IsShown() then screen:Refresh() end
end

function screen:OnOpen() self:OnTap('Enter', AskPublisher) end

function screen:Refresh()
    self:SetText('Status', self.status or '')
    LuaInterfaces.UIInterface.SetActive(self.ui:GetButton('Enter'), not self.isUnderWay)
end

local function TryAgain(problem)
    waiting = nil
    if retry then return end
    Tell('Login: ' .. problem .. '; trying again in 3 s', true)
    retry = StartCoroutine(function()
        WaitForSeconds(3)
        retry = nil
        if stage ~= Login then return end
        -- The servers may have moved meanwhile.
        System.StartDownLoadResUpdate(AskPublisher, true)
    end)
end

--- After these there is no way back.
local errors = {
    [21] = 'The server is closing',
    [102] = 'This client does not fit the server',
    [305] = 'The account or its password is wrong',
    [306] = 'Somebody else has logged in with this account',
}
local refusals = {[106] = 'This way is open from level {0} on'}
--- The client's own console answers by the same event, and by the same numbers.
local answers = {
    [20] = 'Done',
    [100] = 'The command needs more than that',
    [106] = 'Players nearby: {0}',
    [10001] = 'The answer is {0} and {1}',
}
local isAsking = false

function AskConsole(line)
    isAsking = true
    local isDone, problem = pcall(Other.GMCommond, line)
    isAsking = false
    if not isDone then error(problem, 0) end
end

--- Asks the publisher who plays, and goes on as that account.
function AskPublisher()
    Tell('Login: asking the publisher who plays', true)
    System.SdkInit()
    System.SdkLogin()
end

--- Logs in on the first server of the list.
function LogIn(user, password)
    local isAnswered = false
    AfterPatience(5, function()
        if not isAnswered then TryAgain('the update server does not answer') end
    end)
    Other.GetUrlInfo(Other.GetServerListUrl() .. '&' .. os.time(), function(list)
        isAnswered = true
        local id, name, address, port = list:match('(%d+)|([^|]*)|([^|]*)|(%d+)')
        if not id then return TryAgain('the update server names no game server') end
        Say('Login: ' .. user .. ' goes to ' .. name .. ' at ' .. address .. ':' .. port)
        Account.SelectServer(id, address, port)
        isStarting = true
        Account.AccountLogin(user, password)
        isStarting = false
        local login = {}
        waiting = login
        AfterPatience(10, function()
            if waiting ~= login then return end
            TryAgain('the game server does not answer')
            Account.NetStop()
        end)
    end)
end

On(Event.UI_EVENT_STAGE_ENTER, function(entered)
    stage, waiting = entered, nil
    if stage ~= Login then return end
    screen.status, screen.isUnderWay = nil, retry ~= nil
    LuaInterfaces.BaseInterface.ChangeMap(LoginMap, true)
end)

On(Event.UI_EVENT_LOGIN_OPEN, function() screen:Open() end)

On(Event.UI_EVENT_SDK_LOGIN, function()
    local user = System.GetPelwinSdk():GetSdkUID()
    LogIn(user, System.GetPWD(user))
end)

On(Event.UI_EVNET_QUEUING_SHOW, function(place, seconds)
    if place > 0 then waiting = nil end
    if place > 0 then Tell('Login: place ' .. place .. ' in the queue, about ' .. seconds .. ' s', true) end
end)

On(Event.UI_EVENT_ERROR_UPDATE, function(error, first, second)
    waiting = nil
    if errors[error] and stage == Stages.World then LogOut() end
    local text = errors[error] or (isAsking and answers or refusals)[error] or 'The server refuses: error ' .. error
    Tell((text:gsub('{0}', tostring(first)):gsub('{1}', tostring(second))))
end)

On(Event.UI_EVENET_DISCONNECT, function()
    if isStarting or retry or (stage ~= Login and stage ~= Characters) then return end
    TryAgain('no connection to the game server')
end)
