// Casts that give buffs, and the one that raises the dead.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleAttribute.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/SkillAttObject.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Vec3;

namespace {

// Gives buffs in five ways and raises dead friends in a sixth. Each cast pairs a row struct, whose
// Fields ties stored names to members, with a class that reads the row through _data. Active runs
// the base first, then either acts at once or starts a stage that calls OnFireHandle when it
// fires. The revival goes on after that: a delay leads to way searches, and each answer may raise
// one role from the list the steps share. RegisterBuffCastSkills makes the classes known by name.
struct SkillAreaBuffAniData : SkillLogicBaseData {
    float harmTime = 0; // seconds; below 0 there is no harm
    int buffID = 0;
    bool allFriend = false;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("harmTime", harmTime);
        v("buffID", buffID);
        v("allFriend", allFriend);
    }
};

/// Buffs the friends or the enemies around, and may harm the enemies at a time of its own.
class SkillAreaBuffAni : public WithRow<SkillAreaBuffAniData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoFire().OnFire(&SkillAreaBuffAni::OnFireHandle).Start();
        // Zero harms right here, during activation and without waiting for the stage to fire. A
        // harmTime of 0.4 harms 0.4 seconds later, and -1 passes both tests, so only the buff is
        // left.
        if (_data->harmTime == 0) HarmHandle();
        if (_data->harmTime > 0) After(_data->harmTime, [this] { HarmHandle(); });
    }
    // Collected anew at each call, from where the caster stands then. Harm and buff may therefore
    // reach different enemies when they come at different times.
    TargetList Enemies() const { return EnemiesAround(Position(), AttackRange(0), UsualBand); }
    void HarmHandle() const { Battle::Harm(CreatSkillHarmInfo(), Enemies()); }
    void OnFireHandle() {
        TargetList targets = _data->allFriend ? FriendsAndSelf(AttackRange(0), 0) : Enemies();
        // Friends without an owner role are dropped before the buff is given. The enemy list is
        // passed on as it was found.
        if (_data->allFriend) std::erase_if(targets, [](const auto& target) { return !target->OwnerRole(); });
        AddBuff(_data->buffID, targets);
    }
};

struct SkillBuffAniProData : SkillLogicBaseData {
    std::vector<int> effectPointTypes; // these four side by side
    std::vector<Float3> offsetPos, offsetRot;
    std::vector<int> effectID;
    bool bind = false;
    // Has a length of its own: each entry is one more buff for the caster, with no tie to the
    // effect lists above.
    std::vector<int> buffID;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectPointTypes", effectPointTypes, base::StoredArray(), EachEntry);
        v("offsetPos", offsetPos, base::StoredArray(), EachEntry);
        v("offsetRot", offsetRot, base::StoredArray(), EachEntry);
        v("effectID", effectID, base::StoredArray(), EachEntry);
        v("bind", bind);
        v("buffID", buffID, base::StoredArray());
    }
};

/// Buffs its caster at once, with effects at points of its body. It has no clip.
class SkillBuffAniPro : public WithRow<SkillBuffAniProData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        for (const int buffID : _data->buffID) AddBuff(buffID, {_role});
        // effectPointTypes sets the number of effects. Entry i of the other three lists belongs to
        // the same effect, so an entry must be added or removed in all four together.
        for (std::size_t i = 0; i < _data->effectPointTypes.size(); ++i) {
            const BodyPlace place{_data->effectPointTypes[i], At(_data->offsetPos, i), At(_data->offsetRot, i)};
            ShowAtPoint(*_role, At(_data->effectID, i), place, _data->bind);
        }
        // No stage is started here that could end the skill later, so it ends within the same
        // call.
        SetFinished();
    }
};

struct SkillFuHuoData : SkillLogicBaseData {
    float radius = 0;
    int cureEffectID = 0;
    // HPper is a fraction of the full health, not a percentage: 0.25 of 2000 gives 500. The delay
    // runs from the fire moment to the search for ways.
    float HPper = 0, delayTime = 0;
    int bodyEffectID = 0, bodyEffectBindType = 0;
    Float3 bodyEffectOffsetPos, bodyEffectOffsetRot;
    int resID = 0; // the overlay of those who will rise
    int fuhuoEffectID = 0, fuhuoEffectBindType = 0;
    Float3 fuhuoEffectOffsetPos, fuhuoEffectOffsetRot;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("radius", radius);
        v("cureEffectID", cureEffectID);
        v("HPper", HPper);
        v("delayTime", delayTime);
        v("bodyEffectID", bodyEffectID);
        v("bodyEffectBindType", bodyEffectBindType);
        v("bodyEffectOffsetPos", bodyEffectOffsetPos);
        v("bodyEffectOffsetRot", bodyEffectOffsetRot);
        v("resID", resID);
        v("fuhuoEffectID", fuhuoEffectID);
        v("fuhuoEffectBindType", fuhuoEffectBindType);
        v("fuhuoEffectOffsetPos", fuhuoEffectOffsetPos);
        v("fuhuoEffectOffsetRot", fuhuoEffectOffsetRot);
    }
};

/// Marks the dead friends around, and after a while raises them in a ring about its caster.
class SkillFuHuo : public WithRow<SkillFuHuoData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0).AutoFire().AutoBack().OnFire(&SkillFuHuo::OnFireHandle).Start();
    }
    // Only prepares the revival: it gathers the dead, marks them and starts the delay. Nobody is
    // raised before FindPosFinish gets a way.
    void OnFireHandle() {
        constexpr float SearchTime = 0.5f; // for the ways, which are sought when the revival is due
        const int cureEffect = ShowEffect(_data->cureEffectID, Position());
        for (const auto& body : TargetCollector::Instance().FindDeadBody(*_role, Position(), _data->radius,
                                                                         CheckTargetType::Friend, UsualBand)) {
            const base::Ref<Role> role = body->OwnerRole();
            if (!role || !role->IsDead()) continue;
            // The list may still hold roles from an earlier use, and the search can find these
            // again. A second entry would ask for a second place in the ring for the same role.
            if (std::ranges::count(mRoles, role) == 0) mRoles.push_back(role);
            BindEffect(*role, _data->bodyEffectID,
                       {_data->bodyEffectBindType, _data->bodyEffectOffsetPos, _data->bodyEffectOffsetRot});
            role->Body().AddMaterial(_data->resID, _data->delayTime, 0, 0.1f);
            // The body must outlast both the delay and the search that follows it. With a delay of
            // 2 seconds it is kept for 2.5. A role in another behaviour is still listed, but its
            // time is not extended.
            if (auto* death = role->Behavior().CurrentAs<DieState>())
                death->KeepFor(*_role, _data->delayTime + SearchTime);
        }
        Later(_data->delayTime, [this] { FindResurrectionPoints(); });
        // Captures only the effect's handle and not the skill, so ending the effect needs nothing
        // from this object.
        Utils::DelayTimer::Create(_data->delayTime, [cureEffect](Utils::Timer&) { EndEffect(cureEffect); });
    }
    // Drops empty references and roles that came back to life some other way. Time passes between
    // the steps, so each one calls this before it counts or takes from the list.
    void ForgetOthers() {
        std::erase_if(mRoles, [](const auto& role) { return !role || !role->IsDead(); });
    }
    // Starts one search per waiting role, from the caster to a place in the ring. The searches are
    // not tied to roles: three dead give three places, and each answer serves whoever is first in
    // the list by then.
    void FindResurrectionPoints() {
        ForgetOthers();
        for (const Vec3 point : PlacesAround(*_role, static_cast<int>(mRoles.size()), AttackRange(0)))
            Man::PointFinderMng()->StartFind(Position(), point, Bind(&SkillFuHuo::FindPosFinish), false);
    }
    void FindPosFinish(const std::vector<Vec3>& path, float, const base::Variant&) {
        ForgetOthers();
        // A failed search uses up no role. If one of three finds no way, the first two roles rise
        // and the third stays listed.
        if (path.empty() || mRoles.empty()) return;
        // Copied out before the erase, which would leave a reference to the front entry dangling.
        const base::Ref<Role> role = mRoles.front();
        mRoles.erase(mRoles.begin());
        // Only x and z come from the end of the way. The height is the caster's plus 1: a way
        // ending at (12, 3, 8) with the caster at height 5 asks SummonPlace about (12, 6, 8).
        role->SetPosition(SummonPlace(*_role, {path.back().x, Position().y + 1, path.back().z}));
        BindEffect(*role, _data->fuhuoEffectID,
                   {_data->fuhuoEffectBindType, _data->fuhuoEffectOffsetPos, _data->fuhuoEffectOffsetRot});
        role->Resurrection();
        // The reference is tested again because it is used after Resurrection, which may leave it
        // empty.
        if (role) role->Attribute().SetHP(role->Attribute().GetMaxHP() * _data->HPper);
    }

    std::vector<base::Ref<Role>> mRoles; // one for whom no way is found waits for a later use
};

struct SkillSiWangZuZhouData : SkillLogicBaseData {
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffID", buffID);
    }
};

/// Curses the enemies ahead with the skill's second share of harm.
class SkillSiWangZuZhou : public WithRow<SkillSiWangZuZhouData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoFire().AutoBack().OnFire(&SkillSiWangZuZhou::OnFireHandle).Start();
    }
    void OnFireHandle() {
        BuffInfo buff = CreatBuffInfo(_data->buffID);
        // The skill's value 1 goes into the buff's slot 2; the two indexes count different lists.
        // The slot is filled before the buff is handed out, so all the enemies in the sector get
        // the same number.
        buff.AddCorrectValue(2, SkillValue(1));
        Battle::AddBuff(buff, EnemiesInSector(0, UsualBand));
    }
};

struct SkillShiGuangDaoLiuData : SkillLogicBaseData {
    int buffID = 0;
    float radius = 0, HPValue = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffID", buffID);
        v("radius", radius);
        v("HPValue", HPValue);
    }
};

/// Buffs its caster and the friends around.
class SkillShiGuangDaoLiu : public WithRow<SkillShiGuangDaoLiuData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0).AutoFire().AutoBack().OnFire(&SkillShiGuangDaoLiu::OnFireHandle).Start();
    }
    void OnFireHandle() {
        BuffInfo buff = CreatBuffInfo(_data->buffID);
        // Slot 1 takes its number straight from the row, where the curse above takes one from the
        // skill's values.
        buff.AddCorrectValue(1, _data->HPValue);
        Battle::AddBuff(buff, FriendsAndSelf(_data->radius, UsualBand));
    }
};

// Has BodyPlace as a base, so the row itself can be passed to BindEffect as the place of the
// effect.
struct SkillRuneWuDiData : WithFields<SkillLogicBaseData, BodyPlace> {
    int bindEffectID = 0, buffID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("bindEffectID", bindEffectID);
        v("buffID", buffID);
    }
};

/// Gives its caster a buff that knows how hard the skill would strike now.
class SkillRuneWuDi : public WithRow<SkillRuneWuDiData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoFire().OnFire(&SkillRuneWuDi::OnFireHandle).Start();
        // The effect is bound at activation, while the buff comes only when the stage fires.
        BindEffect(*_role, _data->bindEffectID, *_data);
    }
    // Builds the harm info only to read its numbers; no harm is dealt here. They are taken at the
    // fire moment, so the buff keeps the strength the caster had then.
    void OnFireHandle() {
        const HarmInfo::Ptr harm = CreatSkillHarmInfo();
        // Refers to an object reached through harm, which therefore has to stay in scope until the
        // last use of values.
        const SkillAttObject& values = *harm->skillAtt;
        // The share of attack is raised by the power value first, and the flat attack value is
        // added after. Attack 100, harmPer 1.5, power 0.2 and flat 30 give 100 * 1.5 * 1.2 + 30 =
        // 210.
        const float damage =
            harm->attackerAtt.attack * harm->harmPer * (1 + values.PowerValue()) + values.AttackValue();
        BuffInfo buff = CreatBuffInfo(_data->buffID);
        // The harm bonus also raises the flat part: 210 with a bonus of 0.1 puts 231 into slot 3.
        // The elemental sum in slot 4 is left without this factor.
        buff.AddCorrectValue(3, damage * (1 + values.HarmAddPecent()));
        buff.AddCorrectValue(4, harm->attackerAtt.eledamage + values.ElementHarm());
        Battle::AddBuff(buff, {_role});
    }
};

} // namespace

// The classes are local to this file, so this function is how the rest of the program gets at
// them. A new cast needs a line here.
void RegisterBuffCastSkills() {
    RegisterSkill<SkillAreaBuffAni>("SkillAreaBuffAni");
    RegisterSkill<SkillBuffAniPro>("SkillBuffAniPro");
    RegisterSkill<SkillFuHuo>("SkillFuHuo");
    RegisterSkill<SkillSiWangZuZhou>("SkillSiWangZuZhou");
    RegisterSkill<SkillShiGuangDaoLiu>("SkillShiGuangDaoLiu");
    RegisterSkill<SkillRuneWuDi>("SkillRuneWuDi");
}
