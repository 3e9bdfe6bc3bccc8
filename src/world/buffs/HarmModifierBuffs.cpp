// Buffs that change the harm which their role deals or takes. Value 1 is a factor, unless the kind says otherwise.

#include "base/Numbers.h"
#include "world/buffs/Register.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/Role.h"

namespace {

using enum RoleValueType;
using enum ValueHandleType;

template<RoleValueType Chain, ValueHandleType Kind, class Base = BuffMuiltyEffect>
class HarmModifier : public Base {
public:
    void Active() override {
        Base::Active();
        this->Handle(Chain, Kind, {this, &HarmModifier::OnHandleValue});
    }

protected:
    /// The factor, or the harm itself. The record may be missing.
    virtual float Modify(const HarmInfo* info, float harm) const = 0;

    static bool IsOfSkills(const HarmInfo* info, std::span<const float> skills) {
        return info && std::ranges::any_of(skills, [&](float id) { return base::ToInt32(id) == info->skillID; });
    }
    bool IsOfListedSkills(const HarmInfo* info) const { return IsOfSkills(info, this->BuffData().reserveValueArry); }

private:
    float OnHandleValue(Role&, float, float currentValue, std::span<const base::Variant> pars) {
        return Modify(BuffBase::HarmOf(pars), currentValue);
    }
};

class BuffHarmAdd : public WithValues<1, HarmModifier<LastHarmOther, PecentChange>> {
    float Modify(const HarmInfo*, float) const override { return Value(1); }
};

/// While its own role suffers from a buff.
class BuffAddControlRoleHarm : public WithValues<1, HarmModifier<LastHarmOther, PecentChange>> {
    float Modify(const HarmInfo*, float) const override {
        static constexpr int Negative[] = {1, 2, 3, 4};
        return _role->Ele<RoleBuff>()->HaveBuffByNegativeType(Negative) ? Value(1) : 1;
    }
};

/// For harm from its source; where further values name skills, only for theirs.
class BuffHarmAbility : public WithValues<1, HarmModifier<LastHarm, PecentChange, BuffBase>> {
    float Modify(const HarmInfo* info, float) const override {
        if (!info || info->harmSourceObj.As<Role>() != SourceRole()) return 1;
        const auto skills = Values().subspan(2);
        const bool forAll = std::ranges::all_of(skills, [](float id) { return id == 0; });
        return forAll || (info->skillID != 0 && IsOfSkills(info, skills)) ? Value(1) : 1;
    }
};

class BuffReduceCertainSkill : public WithValues<1, HarmModifier<LastHarm, PecentChange>> {
    float Modify(const HarmInfo* info, float) const override { return IsOfListedSkills(info) ? Value(1) : 1; }
};

/// Only the skills of its row do harm.
class BuffCertainSkillHarm : public HarmModifier<LastHarm, SetChange> {
    float Modify(const HarmInfo* info, float harm) const override { return IsOfListedSkills(info) ? harm : 0; }
};

class BuffIgnorCertainSKill : public HarmModifier<LastHarm, SetChange> {
    float Modify(const HarmInfo* info, float harm) const override { return IsOfListedSkills(info) ? 0 : harm; }
};

/// Value 1 is the HarmType that does nothing.
class BuffIgnoreHarm : public WithValues<1, HarmModifier<LastHarm, SetChange>> {
    float Modify(const HarmInfo* info, float harm) const override {
        return info && static_cast<int>(info->harmType) == IntValue(1) ? 0 : harm;
    }
};

} // namespace

void RegisterHarmModifierBuffs() {
    RegisterBuff<BuffHarmAdd>("BuffHarmAdd");
    RegisterBuff<BuffAddControlRoleHarm>("BuffAddControlRoleHarm");
    RegisterBuff<BuffHarmAbility>("BuffHarmAbility");
    RegisterBuff<BuffReduceCertainSkill>("BuffReduceCertainSkill");
    RegisterBuff<BuffCertainSkillHarm>("BuffCertainSkillHarm");
    RegisterBuff<BuffIgnorCertainSKill>("BuffIgnorCertainSKill");
    RegisterBuff<BuffIgnoreHarm>("BuffIgnoreHarm");
}
