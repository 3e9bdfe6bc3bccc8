/*
 * Passes a role's hit on to the targets tied to it. Bound targets stand in mBuffTargets, those
 * that merely got hit in struck_. The first bond starts the listeners; the end of the last one, or
 * Clear, stops them and empties both lists. In between, OnHurtTarget notes a skill's id once its
 * hit is spread, and OnSkillActive strikes it off at the next use.
 */
#include "world/buffs/BuffLogicHandle.h"

#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "world/battle/Battle.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkillInstance.h"

namespace {

bool EraseFirst(TargetList& targets, const ITargetable* target) {
    const auto found = std::ranges::find(targets, target, &base::Ref<ITargetable>::Get);
    if (found == targets.end()) return false;
    targets.erase(found);
    return true;
}

} // namespace

void BuffLogicHandle::AddBuffTarget(ITargetable& target) {
    EraseFirst(struck_, &target);
    mBuffTargets.push_back(&target);
    EnableMessage(true);
}

void BuffLogicHandle::RemoveBuffTarget(const ITargetable& target) {
    if (!EraseFirst(mBuffTargets, &target)) return void(EraseFirst(struck_, &target));
    // Null entries would otherwise keep the list from becoming empty, and the listeners running.
    std::erase(mBuffTargets, nullptr);
    if (mBuffTargets.empty()) Clear();
}

void BuffLogicHandle::Clear() {
    mBuffTargets.clear();
    struck_.clear();
    EnableMessage(false);
}

void BuffLogicHandle::EnableMessage(bool enable) {
    // Keeps a second bond from registering the listeners twice.
    if (std::exchange(mIsStart, enable) == enable) return;
    const GlobleMessage::MessageHandle died(this, &BuffLogicHandle::OnRoleDie);
    const OnRoleEventNotify hurt(this, &BuffLogicHandle::OnHurtTarget), used(this, &BuffLogicHandle::OnSkillActive);
    if (enable) {
        Man::Message().Register(GlobleMSGType::RoleDie, died);
        m_Role.AddEvent(EventNotify::HarmTarget, hurt);
        m_Role.AddEvent(EventNotify::ActiveSkill, used);
    } else {
        Man::Message().Remove(GlobleMSGType::RoleDie, died);
        m_Role.RmvEvent(EventNotify::HarmTarget, hurt);
        m_Role.RmvEvent(EventNotify::ActiveSkill, used);
        // With no listener for ActiveSkill, a remaining id would block that skill's first hit
        // after the next start.
        mSkillToUse.clear();
    }
}

void BuffLogicHandle::OnRoleDie(const base::ObjectRef&, MSGArgs& args) {
    if (const auto* message = dynamic_cast<ArgsRole*>(&args); message && message->SourceRole())
        RemoveBuffTarget(*message->SourceRole());
}

void BuffLogicHandle::OnHurtTarget(EventNotify, Role&, const RoleEventParam* param) {
    const HarmInfo& info = base::Deref(base::Deref(param).ObjectParam.As<HarmInfo>());
    if (param->RoleParam.Get() == &m_Role) return; // else each of its own blows would hurt it from then on
    if (std::ranges::count(mSkillToUse, info.skillID) > 0) return;
    // Noted before the harm goes out, so that a HarmTarget event raised by it with the same skill
    // ends above.
    mSkillToUse.push_back(info.skillID);
    const base::Ref<ITargetable> struck = param->RoleParam;
    // The struck one leaves its list while the others are gathered, then returns to it. With A and
    // B bound, a hit on C harms A and B and puts C in struck_; a later hit on A harms B and C. The
    // harm works on a copy, as a death may change both lists through OnRoleDie.
    TargetList& joined = EraseFirst(mBuffTargets, struck.Get()) ? mBuffTargets : struck_;
    EraseFirst(struck_, struck.Get());
    TargetList others = mBuffTargets;
    others.insert(others.end(), struck_.begin(), struck_.end());
    joined.push_back(struck);
    Battle::Harm(info.Clone(), others); // the record itself is still on its way to the one it struck
}

void BuffLogicHandle::OnSkillActive(EventNotify, Role&, const RoleEventParam* param) {
    std::erase(mSkillToUse, base::Deref(base::Deref(param).ObjectParam.As<RoleSkillInstance>()).ID());
}
