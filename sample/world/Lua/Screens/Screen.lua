local UI = LuaInterfaces.UIInterface

--- A panel of the table "UIRes" and the script that drives it. Each time the panel has arrived, `OnOpen` hooks its
--- widgets up and `Refresh` fills them.
Screen = {}
Screen.__index = Screen

local all = {}
Screen.all = all

local function Panels() return LuaHelper.GetPanelManager() end

function Screen.New(name, layer)
    all[#all + 1] = setmetatable({name = name, layer = layer or UI_LAYER.MIDDLE}, Screen)
    return all[#all]
end

function Screen:OnOpen() end
function Screen:Refresh() end

--- Also while its panel is on its way.
function Screen:IsOpen() return self.isWanted == true end

--- The client closes panels too, as with the map that they belong to.
function Screen:IsShown() return self.ui ~= nil and Panels():IsCreated(self.name) end

function Screen:Open()
    if self:IsShown() then return self:Refresh() end
    self.isWanted, self.ui = true, nil
    Panels():CreatePanel(self.name, self.layer, function(node)
        self.ui = node:GetComponent('BaseUI')
        if self.ui:GetButton('Close') then self:OnTap('Close', function() self:Close() end) end
        self:OnOpen()
        self:Refresh()
    end)
end

function Screen:Close()
    if not self.isWanted then return end
    self.isWanted, self.ui = false, nil
    Panels():ClosePanel(self.name)
end

function Screen.CloseAll()
    for _, screen in ipairs(all) do screen:Close() end
end

function Screen:OnTap(button, call)
    local widget = self.ui:GetButton(button) or error(self.name .. ' has no button ' .. button, 2)
    UI.AddClick(widget, function() call() end)
end

function Screen:SetText(label, text)
    if not self:IsShown() then return end
    local widget = self.ui:GetText(label) or error(self.name .. ' has no text ' .. label, 2)
    widget.text = text
end

--- It shows what has changed whenever one of these events comes.
function Screen:Follow(...)
    for _, event in ipairs {...} do
        On(event, function()
            if self:IsShown() then self:Refresh() end
        end)
    end
end

On(Event.UI_EVENT_STAGE_ENTER, Screen.CloseAll)
