/*
 * Applies the server's effect messages to the objects they name. A single message first changes
 * the object's list of ids and then the record of the effect, with a notice after each step; a
 * list message adds records alone and leaves the ids as they are. Both go through OnAddEffect,
 * which turns the end into the local tick. Messages for unknown objects are dropped.
 */
#include "logic/modules/combat/EffectLogic.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/combat/CombatMessages.h"

#include <limits>

namespace ClientLogic {

void EffectLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&EffectLogic::OnObjEffect);
    RegisterPacketEvent(&EffectLogic::OnObjListEffect);
}

bool EffectLogic::OnAddEffect(ClientLogicObj& logic_obj, const ClientEffectParam& EffParam) {
    constexpr int32_t untilEnded = std::numeric_limits<int32_t>::max();
    ClientEffectParam effect = EffParam;
    // An invalid EndTime means no end, so such an effect skips the conversion below and is stored
    // without one.
    if (EffParam.DoTimes == untilEnded) effect.EndTime = INVALID_ID;
    if (effect.EndTime != INVALID_ID) {
        const uint32_t now = TimeAPI::GetTime();
        if (now >= EffParam.EndTime) return false;
        // The product is 64 bits wide, as more than 4294967 seconds would overflow 32. TotalTick
        // caps the result: with 5 seconds left and a TotalTick of 3000 the effect ends 3000 ticks
        // from now.
        const uint64_t left = (EffParam.EndTime - now) * uint64_t{1000};
        effect.EndTime = TimeAPI::GetTick() + static_cast<uint32_t>(std::min<uint64_t>(left, EffParam.TotalTick));
    }
    logic_obj.AddEffectInfo(effect);
    return true;
}

void EffectLogic::OnObjEffect(const PDObjEffect& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    GraphicInterface& graphics = GetGraphicInterface();
    const uint16_t effect_id = input.EffParam.EffectID;
    const uint64_t ins_id = input.EffParam.EffectInsID;

    EFFECT_ID_LIST& ids = obj->GetEffectIDList();
    // Copied before the change, since the notice passes both lists. A refresh changes neither, so
    // there they are equal.
    const EFFECT_ID_LIST old_ids = ids;
    if (input.OptType == PDObjEffect::Begin) ids.Add(effect_id);
    if (input.OptType == PDObjEffect::End) ids.Remove(effect_id);
    graphics.OnEffectListUpdate(input.ObjID, old_ids, ids, false);

    if (input.OptType == PDObjEffect::Begin) {
        // An effect that is over on arrival is neither stored nor announced as begun.
        if (!OnAddEffect(*obj, input.EffParam)) return;
        graphics.OnEffectBegin(input.ObjID, ins_id, effect_id);
    } else {
        // A refresh is a removal followed by an addition, which keeps the old record from staying
        // beside the new one. It is announced even if the instance was unknown, whereas the end of
        // an unknown one is not.
        const bool isKnown = obj->RemoveEffectInfo(ins_id);
        if (input.OptType == PDObjEffect::Refresh) {
            OnAddEffect(*obj, input.EffParam);
            graphics.OnEffectRefresh(input.ObjID, ins_id, effect_id);
        } else if (isKnown) {
            graphics.OnEffectEnd(input.ObjID, ins_id, effect_id);
        }
    }
    if (obj->IsMainPlayer()) graphics.OnMainPlayerDataChanged();
}

void EffectLogic::OnObjListEffect(const PDObjEffectList& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    // Of others only news come.
    if (obj->IsMainPlayer()) obj->ClearEffectInfo();
    // The count comes from the message, so it is held to the size of the array; a negative one
    // gives no pass.
    const int32_t count = std::clamp(input.Count, 0, input.ObjEffectList.GetMaxNum());
    for (int32_t i = 0; i < count; ++i) OnAddEffect(*obj, input.ObjEffectList[i]);
    if (obj->IsMainPlayer()) GetGraphicInterface().OnMainPlayerDataChanged();
}

} // namespace ClientLogic
