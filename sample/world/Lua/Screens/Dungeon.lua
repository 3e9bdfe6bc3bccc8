-- Stories, dialogues, the prompts of quick-time events, and the end of a visit.
local Quest, Relive, Scene = LuaInterfaces.QuestInterface, LuaInterfaces.ReliveInterface, LuaInterfaces.SceneInterface
local UI = LuaInterfaces.UIInterface

local story = Screen.New('StoryPanel', UI_LAYER.STORY)

function story:OnOpen() self:OnTap('Skip', Quest.JumpStory) end

function story:Refresh()
    self:SetText('Line', self.line or '')
    UI.SetActive(self.ui:GetButton('Skip'), self.maySkip == true)
end

On(Event.UI_EVENT_STORY_START, function()
    story.line = nil
    story:Open()
end)
On(Event.UI_EVENT_STORY_DIALOG_JUMP, function(maySkip) story.maySkip = maySkip == 1 end)
On(Event.UI_EVENT_STORY_DIALOG_OPEN, function(line)
    story.line = line
    Say('"' .. line .. '"')
end)
On(Event.UI_EVENT_STORY_END, function() story:Close() end)
story:Follow(Event.UI_EVENT_STORY_DIALOG_JUMP, Event.UI_EVENT_STORY_DIALOG_OPEN)

local talk = Screen.New('TalkPanel', UI_LAYER.STORY)

function talk:OnOpen()
    self:OnTap('Next', function()
        self:Close() -- the next line opens it again, and no event follows the last one
        Quest.OnClickNextChat()
    end)
end

function talk:Refresh() self:SetText('Line', self.line) end

On(Event.UI_EVENT_QUEST_DIALOG_OPEN, function(line, _, speaker)
    talk.line = (speaker or '') ~= '' and speaker .. ': ' .. line or line
    Say(talk.line)
    talk:Open()
end)
On(Event.UI_EVENT_QUEST_DIALOG_CLOSE, function() talk:Close() end)

-- The client watches the fingers itself; the finisher is a swipe down.
local qte = Screen.New('QtePanel', UI_LAYER.STORY)
local prompts = {'Swipe left', 'Swipe right', 'Swipe up', 'Swipe down', 'Tap quickly', 'Tap', 'Swipe down'}

function qte:Refresh() self:SetText('Prompt', self.prompt) end

On(Event.UI_EVNET_QTE_OPEN, function(kind, isShown)
    if not isShown then return qte:Close() end
    qte.prompt = prompts[kind] or ''
    qte:Open()
end)

local result = Screen.New('ResultPanel', UI_LAYER.DIALOG)
local RewardsOfADungeon = {[2] = true, [17] = true}

function result:OnOpen()
    self:OnTap('Close', function()
        self:Close()
        if self.isWon then Scene.LeaveScene_Request() else Relive.LeaveCopyMap(Scene.GetCurrentMapID()) end
    end)
end

function result:Refresh() self:SetText('Outcome', self.isWon and 'Victory' or 'Defeat') end

local function ShowResult(isWon)
    result.isWon = isWon
    Say(isWon and 'Victory' or 'Defeat')
    result:Open()
end

On(Event.UI_EVENT_REWARD_ITEM_RESULT, function(notice)
    if RewardsOfADungeon[notice] then ShowResult(true) end
end)
On(Event.UI_EVENT_PVE_DIE_OPEN, function() ShowResult(false) end)
On(Event.UI_EVENT_PVE_DIE_CLOSE, function()
    if not result.isWon then result:Close() end
end)
