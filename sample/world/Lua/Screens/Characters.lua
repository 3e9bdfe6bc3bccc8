local Account, Base, UI = LuaInterfaces.AccountInterface, LuaInterfaces.BaseInterface, LuaInterfaces.UIInterface

local screen = Screen.New('CharactersPanel')
local CharactersMap = 9
local role -- that was tapped last
local asked -- the name of the character that is being made, or has been: who taps twice wants one

--- The GUID of the newest character with the role, or else of the first, and a line that names them all.
local function Characters()
    local names, first, chosen = {}, nil, nil
    for i = 0, Base.GetCharModelNum() - 1 do
        local guid, name, level, itsRole = unpack(Base.GetCharModelIndex(i, {}))
        first = first or guid
        if itsRole == role then chosen = guid end
        names[#names + 1] = name .. ' (level ' .. level .. ')'
    end
    return chosen or first, first and table.concat(names, ', ') or 'none yet'
end

function screen:OnOpen()
    asked = nil
    local name = self.ui:GetInputField('Name')
    UI.SetInputText(name, Account.GetRandomName())
    for each = 0, 2 do
        self:OnTap('Role' .. each, function()
            role = each
            Account.OnClickRole(role)
        end)
    end
    self:OnTap('Create', function()
        local wish = UI.GetInputText(name)
        if wish == asked then return end
        asked = wish
        Account.OnAccountCreate(role or 1, wish, 1, 0)
    end)
    self:OnTap('Enter', function() Account.OnAccountEnterGame((Characters())) end)
    Say('Characters: ' .. select(2, Characters()))
end

function screen:Refresh()
    local first, names = Characters()
    self:SetText('Names', names)
    UI.SetActive(self.ui:GetButton('Enter'), first ~= nil)
end

screen:Follow(Event.UI_EVENT_UPDATE_PLAYER_LIST, Event.UI_EVENT_PLAYER_CREATE)

-- The stage names itself once it has cleared the scene of the stage before; a new list alone comes without it.
On(Event.UI_EVENT_UPDATE_PLAYER_LIST, function(stage)
    if stage == Stages.Characters then Base.ChangeMap(CharactersMap, true) end
end)
On(Event.UI_EVENT_CHAR_SELECT_OPEN, function() screen:Open() end)
On(Event.UI_EVENT_PLAYER_CREATE, function(isMade) Say(isMade and 'Characters: made' or 'Characters: not made') end)
On(Event.UI_EVENT_ERROR_UPDATE, function() asked = nil end)
