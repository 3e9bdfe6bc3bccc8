/*
 * Packs a service type, a command id, five numbers and a text into one message for the server, and
 * reads back what NPCLogic holds. Answers don't return through the sending call: scripts read the
 * virtual item from the service data box afterwards, and can have that box cleaned. Positions of
 * NPCs come from NPCLogic as well.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/quests/NPCLogic.h"

// Any command to the server's services, and what their answers have left.

namespace LuaInterfaces::Facade {

namespace {

NPCLogic& Npcs() { return LogicModule<NPCLogic>(); }
// Fetched from the data box at each call, so readers see its present content.
const DItem& VirtualItem() { return Npcs().GetNpcServiceDataBox().VirtualItem; }

template<class T>
void SendNpcServiceCmd(uint8_t server_type, uint8_t cmd_id, T arg0, T arg1, T arg2, T arg3, T arg4,
                       std::string_view str_arg) {
    PDNpcService command;
    command.ServiceType = server_type;
    command.CmdID = cmd_id;
    uint8_t index = 0;
    // Each argument is widened to 64 bits with its sign, so a filler of -1 stays -1 in the
    // message.
    for (const int64_t argument : {arg0, arg1, arg2, arg3, arg4}) command.SetArg_Long(index++, argument);
    command.CmdStrArg.SetString(str_arg);
    Npcs().SendNpcServiceCmd(command);
}
/// Five arguments go out in any case.
template<class... Given>
void SendShort(uint8_t server_type, uint8_t cmd_id, Given... given) {
    // Five fillers follow the given values, so args[0] to args[4] always exist: a lone 12 goes out
    // as 12, -1, -1, -1, -1.
    const std::array<int32_t, 5 + sizeof...(Given)> args{given..., -1, -1, -1, -1, -1};
    SendNpcServiceCmd(server_type, cmd_id, args[0], args[1], args[2], args[3], args[4], "");
}

int32_t VirtualItemExtPropSize() { return VirtualItem().ExtProp.GetPropMaxNum(); }
// Three entries for each property, id, value and percentage, in a flat list: the property at i = 2
// takes keys 7, 8 and 9. VirtualItemExtPropSize gives the number of properties, not of entries.
void GetVirtualItemExtProp(uint8_t /*box_type*/, uint32_t /*box_idx*/, LuaTable table) {
    const EquipExtProp& properties = VirtualItem().ExtProp;
    for (int i = 0; i < properties.GetPropMaxNum(); ++i) {
        table.Push(3 * i + 1, properties.IDList[i]);
        table.Push(3 * i + 2, static_cast<uint16_t>(properties.ValList[i]));
        table.Push(3 * i + 3, properties.PercentList[i]);
    }
}
void CleanNpcServiceDataBox() { Npcs().CleanNpcServiceDataBox(); }
// A ClientItem is built only for a valid item; otherwise the result is 0.
int32_t GetSpiritHeartFight() {
    return VirtualItem().IsValid() ? ObjClient::ClientItem(&VirtualItem()).GetFighting(LogicPlayer().GetRole(), true)
                                   : 0;
}

// Also a flat list, X, Y and Z in turn, so the second NPC found begins at key 4. An id with no NPC
// adds nothing.
void GetNPCPos(int32_t ID, LuaTable table) {
    int key = 0;
    for (const NpcInfo& npc : Npcs().GetNPC(ID))
        for (const float coordinate : {npc.Pos.X, npc.Pos.Y, npc.Pos.Z}) table.Push(++key, coordinate);
}

} // namespace

void BindNpcInterface(script::State& state) {
    // The int32_t form serves ordinary numbers; SendNpcServiceCmdEx is for arguments that need 64
    // bits, and takes all five and the text.
    state.GetModule("LuaInterfaces.NpcInterface")
        .Function("SendNpcServiceCmd", &SendShort<>, &SendShort<int>, &SendShort<int, int>, &SendShort<int, int, int>,
                  &SendShort<int, int, int, int>, &SendShort<int, int, int, int, int>, &SendNpcServiceCmd<int32_t>)
        .Function("SendNpcServiceCmdEx", &SendNpcServiceCmd<int64_t>)
        .Function("GetVirtualItemExtProp", &GetVirtualItemExtProp)
        .Function("VirtualItemExtPropSize", &VirtualItemExtPropSize)
        .Function("CleanNpcServiceDataBox", &CleanNpcServiceDataBox)
        .Function("GetSpiritHeartFight", &GetSpiritHeartFight)
        .Function("GetNPCPos", &GetNPCPos);
}

} // namespace LuaInterfaces::Facade
