local Account, Other = LuaInterfaces.AccountInterface, LuaInterfaces.OtherInterface
local System = LuaInterfaces.SystemInterface
local Login, Characters = Stages.Login, Stages.Characters
local LoginMap = 8

local stage = 0

-- How far the player's login has come: `isComing` until it has found the game server, however often it has to ask; then
-- `isThere`; and `isOver` when the next try is up to the player. Each step has a table of its own, so that whoever has
-- waited can tell by it that he is too late.
local login = {}

local screen = Screen.New('LoginPanel')

local function Show(status)
    screen.status = status
    if screen:IsShown() then screen:Refresh() end
end

local function Tell(status)
    Say(status)
    Show(status)
end

function screen:OnOpen() self:OnTap('Enter', AskPublisher) end

--- While a login is under way, the line takes the place of the button.
function screen:Refresh()
    self:SetText('Status', self.status or '')
    LuaInterfaces.UIInterface.SetActive(self.ui:GetButton('Enter'), not login.isComing and not login.isThere)
end

--- Leaves the player at the login, with the reason if there is one, until he tries again.
function EndLogin(reason)
    login = {isOver = true}
    Show(reason)
end

local function TryAgain(problem, ask)
    if not login.isComing then login = {isComing = true} end
    local own = login
    local function GoOn()
        if login == own then ask() end
    end
    Tell('Login: ' .. problem .. '; trying again in 3 s')
    StartCoroutine(function()
        WaitForSeconds(3)
        -- The servers may have moved meanwhile.
        if login == own then System.StartDownLoadResUpdate(GoOn, true) end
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
    login = {isComing = true}
    Tell('Login: asking the publisher who plays')
    System.SdkInit()
    System.SdkLogin()
end

--- The first list that arrives leads on, however late it is.
local function FindServer(user, password)
    local own, hasFailed = login, false
    local function Fail(problem)
        if login ~= own or hasFailed then return end
        hasFailed = true
        TryAgain(problem, function() FindServer(user, password) end)
    end
    Tell('Login: asking the update server for the game servers')
    AfterPatience(5, function() Fail('the update server does not answer') end)
    Other.GetUrlInfo(Other.GetServerListUrl() .. '&' .. os.time(), function(list)
        if login ~= own then return end
        local id, name, address, port = list:match('(%d+)|([^|]*)|([^|]*)|(%d+)')
        if not id then return Fail('the update server names no game server') end
        Say('Login: ' .. user .. ' goes to ' .. name .. ' at ' .. address .. ':' .. port)
        Account.SelectServer(id, address, port)
        Account.AccountLogin(user, password) -- which ends a connection that still stands
        if login ~= own then return end -- the client itself has refused the password
        local visit = {isThere = true}
        login = visit
        AfterPatience(10, function()
            if login ~= visit or stage ~= Login then return end -- the publisher may also tell of a login in the world
            TryAgain('the game server does not answer', AskPublisher)
            Account.NetStop()
        end)
    end)
end

--- Logs in on the first server of the list, in place of whoever is still on his way.
function LogIn(user, password)
    login = {isComing = true}
    FindServer(user, password)
end

On(Event.UI_EVENT_STAGE_ENTER, function(entered)
    stage = entered
    if stage ~= Login then login = {isThere = true} return end
    if login.isThere then login, screen.status = {}, nil end -- else the status tells why he is back
    LuaInterfaces.BaseInterface.ChangeMap(LoginMap, true)
end)

On(Event.UI_EVENT_LOGIN_OPEN, function() screen:Open() end)

On(Event.UI_EVENT_SDK_LOGIN, function()
    local user = System.GetPelwinSdk():GetSdkUID()
    LogIn(user, System.GetPWD(user))
end)

On(Event.UI_EVNET_QUEUING_SHOW, function(place, seconds)
    if place == 0 then return end
    login = {isThere = true}
    Tell('Login: place ' .. place .. ' in the queue, about ' .. seconds .. ' s')
end)

On(Event.UI_EVENT_ERROR_UPDATE, function(error, first, second)
    local text = errors[error] or (isAsking and answers or refusals)[error] or 'The server refuses: error ' .. error
    text = text:gsub('{0}', tostring(first)):gsub('{1}', tostring(second))
    if stage == Login then EndLogin(text) end
    if stage == Stages.World and errors[error] then LogOut(text) end
    Say(text)
end)

On(Event.UI_EVENET_DISCONNECT, function()
    if login.isComing or login.isOver or (stage ~= Login and stage ~= Characters) then return end
    TryAgain('no connection to the game server', AskPublisher)
end)
