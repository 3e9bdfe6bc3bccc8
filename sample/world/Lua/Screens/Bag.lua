local Item = LuaInterfaces.ItemInterface
local Worn, Carried = 1, 2 -- boxes
local Slots, Hand = 12, 0
local Weapons = {[2001] = true}

Bag = Screen.New('BagPanel', UI_LAYER.TOP)

function Bag:OnOpen()
    for slot = 0, Slots - 1 do
        self:OnTap('Slot' .. slot, function()
            if Weapons[Item.GetItemID(Carried, slot)] then Item.SwapItem(Carried, slot, Worn, Hand) end
        end)
    end
end

function Bag:Refresh()
    for slot = 0, Slots - 1 do
        local count = Item.GetItemStack(Carried, slot)
        self:SetText('Slot' .. slot .. '/Text', Item.GetEquipName(Carried, slot) .. (count > 1 and ' x' .. count or ''))
    end
end

Bag:Follow(Event.UI_EVENT_ITEM_ADD, Event.UI_EVENT_ITEM_DELETE, Event.UI_EVENT_ITEM_UPDATE, Event.UI_EVENT_BOX_POS_UPDATE)
