-- What is on the screen while the player is in the world. The joystick, the plates and the numbers are the client's.
local Base, Property, UI = LuaInterfaces.BaseInterface, LuaInterfaces.PropertyInterface, LuaInterfaces.UIInterface
local Quest, Scene = LuaInterfaces.QuestInterface, LuaInterfaces.SceneInterface
local Skill, Runes = LuaInterfaces.SkillInterface, LuaInterfaces.RuneSlotInterface

local BoarQuest, WardenQuest = 1, 2
local Accepted, Complete = 3, 5
local ToTheElder, ToTheBoars = 1, 2 -- rows of "Path"
local DoorOfMap = {3, 5}
local MaxHP, HP = 1, 69 -- properties
local NoLevel, NormalAttack, FightAround = 0xFFFF, 1, 2

Hud = Screen.New('HudPanel')

local function Health()
    if Property.GetMainPlayerLevel() == NoLevel then return 0, 0 end -- the server has yet to tell of the player
    if not Base.IsServerMap() then
        return Property.GetMainPlayerBaseProperty(HP), Property.GetMainPlayerBaseProperty(MaxHP)
    end
    local id = Property.GetMainPlayerUniqueID()
    return Base.GetObjCurHP(id), Base.GetObjMaxHP(id)
end

local function QuestText()
    local warden, boars = Quest.GetQuestStatus(WardenQuest), Quest.GetQuestStatus(BoarQuest)
    if warden == Complete or not Base.IsServerMap() then return Quest.GetQuestDesc(WardenQuest) end
    if Quest.IsDone(BoarQuest) then return 'The barley is safe' end
    if boars == Accepted then return 'Boars: ' .. Quest.QuestGetFlag(BoarQuest, 0) .. ' of 2' end
    return boars == Complete and 'Tell the elder' or 'The elder has a task'
end

local function Talk()
    local status = Quest.GetQuestStatus(BoarQuest)
    if status == Complete then return Quest.RequestQuestReward(BoarQuest) end
    if status ~= Accepted and not Quest.IsDone(BoarQuest) then Quest.AcceptQuest(BoarQuest) end
end

local function GoToTheQuest()
    if Base.IsServerMap() then Base.StopAutoCombat() end
    if Quest.GetQuestStatus(WardenQuest) == Complete then return Quest.FinshQuest(WardenQuest) end
    Base.WorldFindPath(Quest.GetQuestStatus(BoarQuest) == Accepted and ToTheBoars or ToTheElder)
end

local function GoToTheDoor()
    local path = DoorOfMap[Scene.GetCurrentMapID()]
    if path then Base.StopAutoCombat() Base.WorldFindPath(path) end
end

--- Takes the first of the runes that are on offer.
local function UseRune()
    local offer = {}
    Runes.GetRuneSlotInfo(0, offer)
    local position, skill = offer[2], offer[4]
    if skill then Runes.SelectRuneSkill(position, 0, skill) end
end

local function SwitchAutoCombat()
    if Base.IsAutoCombatType() then return Base.StopAutoCombat() end
    Base.SetAutoCobmatType(FightAround)
end

function Hud:OnOpen()
    self.ui:AddGameObject('Quest', self.ui:GetButton('Quest')) -- for the guide
    for button, call in pairs {Quest = GoToTheQuest, Talk = Talk, Door = GoToTheDoor, Rune = UseRune, Auto = SwitchAutoCombat} do
        self:OnTap(button, call)
    end
    for button, position in pairs {Attack = NormalAttack, Skill3 = 3, Skill4 = 4, Skill5 = 5} do
        self:OnTap(button, function() Skill.UseAttack(position) end)
    end
    for button, screen in pairs {Bag = Bag, Chat = Chat, Settings = Settings} do
        self:OnTap(button, function() screen:Open() end)
    end
    -- No event tells of the health of a role that the client simulates.
    if self.watch then StopCoroutine(self.watch) end
    self.watch = StartCoroutine(function()
        while self:IsShown() do
            self:Refresh()
            WaitForSeconds(0.2)
        end
    end)
end

function Hud:Refresh()
    local health, most = Health()
    self:SetText('Health', math.max(health, 0) .. ' / ' .. math.max(most, 0))
    self:SetText('QuestText', QuestText())
end

On(Event.UI_EVENT_QUEST_REWARD, Quest.RequestQuestReward)

On(Event.UI_EVENT_MAIN_OPEN, function()
    Screen.CloseAll() -- of the map before
    Hud:Open()
    LuaHelper.GetPanelManager():ShowControl(true)
end)
