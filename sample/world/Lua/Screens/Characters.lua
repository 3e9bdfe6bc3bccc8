local Account, Base = LuaInterfaces.AccountInterface, LuaInterfaces.BaseInterface

--- Enters the world with the first character, or makes one.
On(Event.UI_EVENT_UPDATE_PLAYER_LIST, function()
    local count = Base.GetCharModelNum()
    if count == 0 then
        local name = Account.GetRandomName()
        Say('Characters: none yet, so here comes ' .. name)
        return Account.OnAccountCreate(1, name, 1, 1)
    end
    local names, first = {}, nil
    for i = 0, count - 1 do
        local guid, name, level = unpack(Base.GetCharModelIndex(i, {}))
        first = first or guid
        names[#names + 1] = name .. ' (level ' .. level .. ')'
    end
    Say('Characters: ' .. table.concat(names, ', '))
    Account.OnAccountEnterGame(first)
end)

On(Event.UI_EVENT_PLAYER_CREATE, function(isMade, guid)
    Say('Characters: made, and chosen')
    Account.OnAccountEnterGame(guid)
end)
