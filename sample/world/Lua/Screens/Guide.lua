-- The guide's mask: it takes all touches but those on the element that the guide has lifted above it.
local Other, Scene = LuaInterfaces.OtherInterface, LuaInterfaces.SceneInterface
local Meadow = 1

local screen = Screen.New('GuidePanel', UI_LAYER.TOP)

function screen:Refresh() self:SetText('Hint', 'Tap the button that shines') end

On(Event.UI_EVENT_WIZARD_OPEN, function(isShown)
    if isShown then screen:Open() else screen:Close() end
end)

local conditions = {OnTheMeadow = function() return Hud:IsShown() and Scene.GetCurrentMapID() == Meadow end}

-- The guide isn't there yet when the scripts begin.
On(Event.UI_EVENT_STAGE_ENTER, function()
    Other.RegisterWizard(function(name) return conditions[name]() and 1 or 0 end)
end)
