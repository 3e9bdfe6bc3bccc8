#pragma once

#include "world/roles/RoleElement.h"
#include "world/roles/RoleValueHandleCenter.h"

#include <memory>

class ChuJueWaitNormal;

/// Lets a weakened monster wait to be finished off. One that is sure to do so can't be killed before.
class MonsterChuJue : public RoleElement {
protected:
    void OnRender(bool bIsRender) override;
    bool OnUpdate() override;
    void OnRelease() override;

private:
    void RemoveHandle();
    float OnHandleValue(Role& role, float orignValue, float currentValue, std::span<const base::Variant> pars);

    std::shared_ptr<ChuJueWaitNormal> wait;
    bool mIsAdd = false;
};
