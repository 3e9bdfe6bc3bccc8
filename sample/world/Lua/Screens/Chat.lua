local Talk, UI = LuaInterfaces.ChatInterface, LuaInterfaces.UIInterface
local Nearby = 0 -- channel
local MostLines = 8

Chat = Screen.New('ChatPanel', UI_LAYER.TOP)
local lines = {}

--- Says it to whoever is near; "!!" leads to the console. Lines of the terminal come here, too.
function Chat.Send(text)
    if text:sub(1, 2) == '!!' then return AskConsole(text) end
    if text ~= '' then Talk.SendMsg(Nearby, text) end
end

function Chat:OnOpen()
    UI.OnEndEdit(self.ui:GetInputField('Field'), function(field)
        local text = UI.GetInputText(field)
        UI.SetInputText(field, '')
        Chat.Send(text)
    end)
end

function Chat:Refresh() self:SetText('Lines', table.concat(lines, '\n')) end

On(Event.UI_EVENT_CHAT_UPDATE, function(record)
    local line = {}
    Talk.GetChatInfo(record, line)
    table.insert(lines, line.CharName .. ': ' .. line.Msg)
    if #lines > MostLines then table.remove(lines, 1) end
    Chat:Refresh()
end)

-- The next player isn't to read what others have said to this one.
local reader
On(Event.UI_EVENT_STAGE_ENTER, function()
    local user = LuaInterfaces.AccountInterface.GetUserName()
    if user ~= reader then lines = {} end
    reader = user
end)
