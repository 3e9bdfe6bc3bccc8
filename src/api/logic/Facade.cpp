/*
 * Passes service commands to the NPC logic, supplies the lifetime that live references carry, and
 * writes bit arrays as booleans.
 */
#include "api/logic/Facade.h"

#include "base/Statics.h"
#include "logic/modules/quests/NPCLogic.h"

namespace LuaInterfaces::Facade {

void NpcService(NPC_SERVICE_TYPE service, uint8_t command, std::initializer_list<int64_t> args) {
    LogicModule<NPCLogic>().SendNpcServiceCmd(service, command, args);
}

base::Life LifeOfModules() {
    // The slot belongs to the Scripts reset stage, which ties references made by Live to that
    // stage.
    struct Modules : base::Tracked {};
    static base::StaticSlot<Modules, base::ResetStage::Scripts> modules;
    return modules.Get().Life();
}

void PushBits(LuaTable& table, const CustomBitArray<>& bits, int first) {
    for (int32_t i = 0; i < bits.GetMaxNum(); ++i) table.Push(first + i, bits[i]);
}

} // namespace LuaInterfaces::Facade
