/*
 * Looks up roles, cooldowns and the health warning afresh with each call, and falls back to null,
 * -1 or 60 when nothing is found.
 */
#include "presentation/stages/WorldAccess.h"

#include "common/framework/Man.h"
#include "world/input/InputManager.h"
#include "world/roles/RoleManager.h"

namespace Client {

MainPlayer* CurrentRole() { return Man::Roles() ? Man::Roles()->Current() : nullptr; }
Role* FindRole(std::uint32_t id) { return Man::Roles() ? Man::Roles()->FindRole(id) : nullptr; }
// Without an input manager the input counts as enabled.
MainPlayer* ActingRole() { return !Man::Input() || Man::Input()->IsInputEnabled() ? CurrentRole() : nullptr; }

int GetCDTotalTime(int cd_id) {
    if (const auto* skills = Config().GetCDIDSkillList(cd_id))
        for (const auto id : *skills)
            if (const auto skill = Config().GetSkillConf(id)) return skill->GetInt("CD1Tick", -1);
    return -1;
}

int GetAutoCurPercent() {
    constexpr int Usual = 60;
    for (const auto& setting : LogicPlayer().GetSetting().UserGuideList)
        if (setting.Key == ClientLogic::DPlayerSetting::LowHealthKey) return setting.Value;
    return Usual;
}

} // namespace Client
