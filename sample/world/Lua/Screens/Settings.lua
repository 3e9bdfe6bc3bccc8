local System, UI = LuaInterfaces.SystemInterface, LuaInterfaces.UIInterface

Settings = Screen.New('SettingsPanel', UI_LAYER.TOP)

function Settings:OnOpen()
    local music = self.ui:GetSlider('Music')
    music.value = System.GetMusicVolume()
    UI.Slider_OnValueChanged(music, function(_, volume) System.SetMusicVolume(volume) end)
end
