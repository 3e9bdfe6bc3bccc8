/*
 * Keeps the NPCs that the server reports, leads the dialogue with one of them and takes in the
 * results of NPC services. The list is sorted by template and searched by halving, so new entries
 * have to come in through AddNpc. Service results are written into the player's items or the
 * virtual item before the presentation hears of them. A dialogue starts locally with menu -1,
 * further menus are asked of the server, and both ways meet in GossipResult.
 */
#include "logic/modules/quests/NPCLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void NPCLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&NPCLogic::NpcServiceResult_OnResult);
    RegisterPacketEvent(&NPCLogic::OnNpcInfo);
    RegisterPacketEvent(&NPCLogic::OnNpcList);
    RegisterPacketEvent(&NPCLogic::Gossip_OnResult);
    // The client has no use for these.
    for (const uint32_t id : {MessageId<PDNpcServiceAddItemResult>, MessageId<PDNpcServiceRemoveItemResult>})
        RegisterPacketEvent(id, nullptr);
}

// The marks go whatever the flag is, the open menu and the virtual item only with flag 1. The NPC
// list stays, since OnNpcList empties it before filling it anew.
void NPCLogic::OnLeaveScene(int flag) {
    m_NpcQuestStatusList.clear();
    if (flag == 1) CleanUp();
}

void NPCLogic::CleanUp() {
    m_CurrentNpcServiceMenu.CleanUp();
    m_NpcQuestStatusList.clear();
    CleanNpcServiceDataBox();
}

void NPCLogic::SendNpcServiceCmd(const PDNpcService& cmd) {
    Request<PDNpcService> request;
    request->CopyFrom(cmd);
    SendPacket(std::move(request));
}

void NPCLogic::SendNpcServiceCmd(NPC_SERVICE_TYPE service_type, uint8_t cmd_id, std::initializer_list<int64_t> args) {
    Request<PDNpcService> request;
    request->ServiceType = service_type;
    request->CmdID = cmd_id;
    for (const int64_t arg : args) request->CmdArg.Set(request->CmdArg.GetSize(), arg);
    SendPacket(std::move(request));
}

namespace {

/// From `first` on there are two values for each property: id and percent mark, and the value itself.
void ReadExtProp(EquipExtProp& props, const CustomArrayValue<uint32_t>& args, int32_t first) {
    props.CleanUp();
    for (int32_t i = 0; i < props.IDList.GetSize(); ++i) {
        // With first at 3, property 2 is read from arguments 7 and 8. A kind of 0x0501 splits into
        // 5 from its second byte and 1 from its lowest. An invalid kind leaves the slot as
        // cleared.
        const uint32_t kind = args[first + 2 * i], value = args[first + 2 * i + 1];
        if (kind != INVALID_ID)
            props.SetPropertyValue(i, static_cast<uint8_t>(kind >> 8), static_cast<int32_t>(value),
                                   static_cast<uint8_t>(kind));
    }
}

} // namespace

/// New properties are in force at once (0 and 2), or laid into the virtual item until the player has decided (1).
EquipExtProp* NPCLogic::GetPropTarget(uint32_t selector, EquipExtProp* own, uint32_t item_guid, uint32_t item_id) {
    // Cleared whatever the selector is, so that an earlier proposal doesn't outlive a new result.
    // For an unknown selector the caller gets null and reads no properties.
    CleanNpcServiceDataBox();
    if (selector == 0 || selector == 2) return own;
    if (selector != 1) return nullptr;
    DItem& item = m_NpcServiceDataBox.VirtualItem;
    // The way through the signed types extends the sign: 0xFFFFFFFF becomes 64 set bits, while 5
    // stays 5.
    item.ItemGUID = static_cast<uint64_t>(int64_t{static_cast<int32_t>(item_guid)});
    item.ItemID = item_id;
    return &item.ExtProp;
}

void NPCLogic::NpcServiceResult_OnResult(const PDNpcServiceResult& input) {
    const auto& args = input.ResultArg;
    ItemLogic& items = GetLogic<ItemLogic>();
    DBSpiritHeartBox& heart = items.GetPlayerDBSpiritBox().SpiritHeartBox;
    switch (input.ServiceType) {
    case NPC_SERVICE_SPIRIT_SLOT_ACTIVE:
    case NPC_SERVICE_SPIRIT_RESET_PROP: {
        const auto slot = static_cast<int32_t>(args[0]);
        if (EquipExtProp* props = GetPropTarget(args[1], &heart.PropList[slot], args[0], args[0]))
            ReadExtProp(*props, args, 3);
        break;
    }
    case NPC_SERVICE_BOX_EXT_PROP_RAND: {
        EquipExtProp* own = items.GetPlayerEquipBox().GetExtProp(static_cast<int32_t>(args[1]));
        if (EquipExtProp* props = GetPropTarget(args[2], own, args[0], args[1])) ReadExtProp(*props, args, 4);
        break;
    }
    case NPC_SERVICE_EXT_PROP_RAND:
        CleanNpcServiceDataBox();
        // If the item isn't found, the virtual item stays empty and the notice below still goes
        // out.
        if (const DItem* item = items.GetItem(static_cast<int32_t>(args[0]), args[1])) {
            m_NpcServiceDataBox.VirtualItem.CopyFrom(*item);
            ReadExtProp(m_NpcServiceDataBox.VirtualItem.ExtProp, args, 2);
        }
        break;
    case NPC_SERVICE_SPIRIT_HEART_INSET:
        heart.InsetGemList[static_cast<int32_t>(args[0])] = args[1];
        break;
    }
    // Service types without a case above change nothing here and are just passed on.
    GetGraphicInterface().OnServiceResult(input);
}

std::span<const NpcInfo> NPCLogic::GetNPC(int32_t templateID) const {
    return {std::ranges::lower_bound(m_NpcInfoList, templateID, {}, &NpcInfo::TemplateID),
            std::ranges::upper_bound(m_NpcInfoList, templateID, {}, &NpcInfo::TemplateID)};
}

const NpcInfo* NPCLogic::GetNpcInfo(int32_t npc_template_id) const {
    const POS& here = GetMainPlayer().GetPos();
    const auto npcs = GetNPC(npc_template_id);
    // At equal distances the first one wins, which is the one that arrived earlier. A template
    // without NPCs gives an empty span, and so null.
    const auto nearest =
        std::ranges::min_element(npcs, {}, [&](const NpcInfo& npc) { return here.GetDist_Sqr(npc.Pos); });
    return nearest == npcs.end() ? nullptr : &*nearest;
}

void NPCLogic::AddNpc(const NpcInfo& info) {
    if (!GetClientConfig()->GetMonsterConf(info.TemplateID)) return;
    // The upper bound puts a newcomer behind those of its template: into 3, 5, 5, 8 another 5 goes
    // right before the 8. That keeps the list sorted and the order of arrival within a template.
    m_NpcInfoList.insert(std::ranges::upper_bound(m_NpcInfoList, info.TemplateID, {}, &NpcInfo::TemplateID), info);
}

void NPCLogic::OnNpcInfo(const PDNpcInfo& input) {
    const auto known = std::ranges::find_if(m_NpcInfoList, [&](const NpcInfo& npc) {
        return npc.TemplateID == input.Info.TemplateID && npc.ObjID == input.Info.ObjID;
    });
    const bool isKnown = known != m_NpcInfoList.end();
    // An update for an NPC that isn't listed counts as its arrival. A listed one can be
    // overwritten in place, because its template is the same and the sorting holds.
    if (input.Opt == PDNpcInfo::Add || (input.Opt == PDNpcInfo::Update && !isKnown))
        AddNpc(input.Info);
    else if (input.Opt == PDNpcInfo::Update)
        *known = input.Info;
    else if (isKnown)
        m_NpcInfoList.erase(known);
}

void NPCLogic::OnNpcList(const PDNpcList& input) {
    m_NpcInfoList.clear();
    for (const NpcInfo& info : input.NpcList) AddNpc(info);
    GetGraphicInterface().OnNpcListUpdated();
}

bool NPCLogic::CanTalk(const ClientMonster* mon) const {
    if (!mon) return false;
    const int32_t services = mon->GetNpcServiceFlag().GetValidNum();
    const int32_t questServices =
        mon->GetNpcServiceFlag()[NPC_SERVICE_CAN_ACCEPT_QUEST] + mon->GetNpcServiceFlag()[NPC_SERVICE_CAN_SUBMIT_QUEST];
    // With three services, two of them for quests, the third is reason enough to talk. With quest
    // services alone there must also be a quest that isn't done.
    if (services > questServices) return true;
    return services > 0 && m_CurrentNpcServiceMenu.HasOperateQuestMenu(mon->GetTemplateID());
}

void NPCLogic::Gossip(uint32_t obj_id, int16_t menu_id, uint32_t arg, int32_t template_id) {
    if (menu_id == -1) return GossipResult(obj_id, menu_id, template_id);
    Request<PDGossip> request;
    request->ObjID = obj_id;
    request->MenuID = menu_id;
    request->Arg = arg;
    SendPacket(std::move(request));
}

// The answer brings no template, so Init has to get it from the monster itself.
void NPCLogic::Gossip_OnResult(const PDGossipResult& input) { GossipResult(input.NpcID, input.MenuID, -1); }

void NPCLogic::GossipResult(uint32_t obj_id, int16_t menuid, int32_t template_id) {
    if (menuid == -1 || obj_id != m_CurrentNpcServiceMenu.GetNpcID()) {
        // Init clears the old menu only after it has found the NPC's configuration. Without this
        // call a failed Init would leave the menu of the former NPC in place.
        m_CurrentNpcServiceMenu.CleanUp();
        m_CurrentNpcServiceMenu.Init(obj_id, template_id);
    }
    m_CurrentNpcServiceMenu.SetCurrentNpcMenuID(menuid);
    GetGraphicInterface().OnNpcGossipShow();
}

} // namespace ClientLogic
