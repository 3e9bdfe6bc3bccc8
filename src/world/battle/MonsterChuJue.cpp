#include "world/battle/MonsterChuJue.h"

#include "world/battle/ChuJueStates.h"
#include "world/battle/ChuJueWaitNormal.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"

void MonsterChuJue::OnRender(bool bIsRender) {
    if (!bIsRender) return;
    SetUpdate(true);
    const int id = _Role->Data().LocalDatas()->ChuJueID;
    wait = id > 0 ? ChuJueConfig::Instance().CreatWaitLogic(id) : nullptr;
    if (!wait) return;
    wait->InitRole(*_Role);
    // Whatever protects the monster comes first.
    if (wait->IsAbsolutely() && !std::exchange(mIsAdd, true))
        _Role->ValueCenter().AddValueHandle(RoleValueType::LastHarm, ValueHandleType::SetChange,
                                            {this, &MonsterChuJue::OnHandleValue}, SetHandlePriority::Min);
}

bool MonsterChuJue::OnUpdate() {
    if (!wait || !wait->ConditionSuccess()) return true;
    RemoveHandle();
    _Role->Behavior().Start<ChuJueWait>(ChuJueWait::CreatParam(wait));
    return true;
}

void MonsterChuJue::OnRelease() {
    wait = nullptr;
    RemoveHandle();
}

void MonsterChuJue::RemoveHandle() {
    if (std::exchange(mIsAdd, false))
        _Role->ValueCenter().Remove(RoleValueType::LastHarm, {this, &MonsterChuJue::OnHandleValue});
}

// A blow that would cross the threshold leaves the monster one point below it, and later ones take nothing.
float MonsterChuJue::OnHandleValue(Role& role, float, float currentValue, std::span<const base::Variant>) {
    if (!wait || wait->IsTriggered()) return currentValue;
    const float max = role.Attribute().GetMaxHP(), limit = role.HP() - max * wait->TriggerBloodRate();
    const float point = std::max(1.0f, max * 0x1p-22f); // the least that so many HP can lose for sure
    return limit < 0 ? 0 : currentValue >= limit ? limit + point : currentValue;
}
