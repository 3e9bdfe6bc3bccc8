// Small scripts: buffs for those around, a step to another place, a row of bullets.

#include "media/effects/EffectManager.h"
#include "world/battle/CheckTargetArea.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/BuffAreas.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using base::At;
using base::Vec3;

namespace {

// Four skill scripts, each a class paired with a row type whose Fields hands the columns to a
// visitor. Active begins a use, and OnUpdate, where a class has one, steps it. The instant buff
// does all its work inside Active, the teleport waits for the fire moment of its cast, and the
// bullets follow the progress of the clip. The buff circle goes on after its cast and keeps its
// own state for that. The classes sit in an unnamed namespace, so other code reaches them through
// the registration at the end.
struct SkillAreaBuffNoAniData : SkillLogicBaseData {
    int effectPointType = 0;
    Float3 effectOffset;
    int effectID = 0;
    bool bind = false; // the effect follows its point
    int buffID = 0;
    bool allFriend = false; // wherever they are
    bool onlyHero = false;

    template<class V>
    void Fields(V& v) {
        // The base columns go first. A new field needs a line here too, or the visitor never sees
        // it.
        SkillLogicBaseData::Fields(v);
        v("effectPointType", effectPointType);
        v("effectOffset", effectOffset);
        v("effectID", effectID);
        v("bind", bind);
        v("buffID", buffID);
        v("allFriend", allFriend);
        v("onlyHero", onlyHero);
    }
};

/// Buffs the caster and its friends at once.
class SkillAreaBuffNoAni final : public WithRow<SkillAreaBuffNoAniData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        // With allFriend the list has no range limit, otherwise the skill's first attack range
        // bounds it.
        TargetList friends = _data->allFriend ? AllFriendsAndSelf() : FriendsAndSelf(AttackRange(0));
        if (_data->onlyHero) {
            // The owner role decides, not the target itself: a target without one drops out, and
            // so does one whose owner is not of a player type. The caster has to pass the same
            // test.
            std::erase_if(friends, [](const base::Ref<ITargetable>& each) {
                return !each->OwnerRole() || !RoleManager::IsPlayerType(each->OwnerRole()->Type());
            });
        }
        ShowAtPoint(*_role, _data->effectID, {_data->effectPointType, _data->effectOffset}, _data->bind);
        AddBuff(_data->buffID, friends);
        // No stage is started above, so there is no clip to wait for.
        isFinished = true;
    }
};

struct SkillCreatBuffAreaData : SkillLogicBaseData {
    enum { Enemies = 1, Friends = 2 };
    int targetType = 0; // any other value means all
    int buffID = 0;
    float areaRange = 0, areaLife = 0;
    int areaEffect = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("targetType", targetType);
        v("buffID", buffID);
        v("areaRange", areaRange);
        v("areaLife", areaLife);
        v("areaEffect", areaEffect);
    }
};

/// A circle where the caster stood. Whoever is inside has its buff.
class SkillCreatBuffArea final : public WithRow<SkillCreatBuffAreaData, StagedSkill> {
    // Casting lasts until the fire moment, Open until areaLife has run out, and Closed waits for
    // the cast if that is still going.
    enum { Casting, Open, Closed };

    void Init(Role& role) override {
        StagedSkill::Init(role);
        check.Check = [this](ITargetable& target) {
            if (_data->targetType != Row::Enemies && _data->targetType != Row::Friends) return true;
            // With targetType 1 a friend gives true == false and is refused, while an enemy gives
            // false == false and is let in. With 2 it is the other way round.
            return _role->IsFriendly(target) == (_data->targetType == Row::Friends);
        };
        check.OnEnter = [this](const TargetList& targets) { EnterBuffArea(CreatBuffInfo(_data->buffID), targets); };
        check.OnExit = [this](const TargetList& targets) { LeaveBuffArea(CreatBuffInfo(_data->buffID), targets); };
    }

    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        check.SetCheckRadius(_data->areaRange, _data->areaRange + 0.1f);
        // Read once, before the cast begins. The circle does not follow a caster who walks off.
        check.CenterPos = Position();
        TurningStage().AutoBack().AutoFire().OnFire(&SkillCreatBuffArea::OpenArea).Start();
    }

    // Runs at the fire moment. The life counts from here, so a wind-up of 1 takes nothing from an
    // areaLife of 5.
    void OpenArea() {
        state = Open;
        areaStartTime = Time();
        check.Start();
        areaEffectid = FadeAtEnd(ShowEffect(_data->areaEffect, Position()));
    }

    void OnUpdate() override {
        // Once the cast is over only the circle is stepped.
        if (!spellFinished) UpdateAction(Spell(), true);
        if (state == Open && enable) check.CheckInUpdate();
        if (state == Open && Time() - areaStartTime >= _data->areaLife) {
            state = Closed;
            EndEffect(areaEffectid);
            check.Close();
        }
        // Both the circle and the cast must be over. If the circle closes 2 seconds before the
        // clip ends, the use stays in Closed for those 2 seconds.
        if (state == Closed) isFinished = spellFinished;
    }

    bool OutlastsCast() override { return state != Casting; }
    // For a use that is cut short while the circle is still open.
    void TidyUp() override { check.Close(); }

    CheckTargetSphereArea check;
    int areaEffectid = EffectManager::INVALID;
    float areaStartTime = 0;
};

struct SkillDeliverData : SkillLogicBaseData {};

/// Puts the caster where its data say, and turns it by the angles that stand in its direction.
class SkillDeliver final : public WithRow<SkillDeliverData, StagedSkill, SkillLogicBaseData> {
    void Active() override {
        StagedSkill::Active();
        // Place and angles are copied now, so changes to the role's data during the wind-up don't
        // alter where it arrives.
        const auto arrive = [this, pos = _role->Data().CurrentSkillTargetPoint, rot = _role->Data().CurrentDirection] {
            _role->SetPosition(pos);
            _role->SetRotationEuler(rot);
        };
        TurningStage().AutoAll().OnFire(arrive).Start();
    }

    void OnUpdate() override {
        UpdateAction(Spell(), true);
        spellSuccess = Spell().Success();
    }

    void TidyUp() override { Spell().DeActive(); }
};

struct SkillFireBulletMultipleData : WithFields<SkillLogicBaseData, Shots> {};

class SkillFireBulletMultiple final : public WithRow<SkillFireBulletMultipleData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        // One flag for each bullet ID. assign also clears what the last use left behind.
        fired.assign(_data->fireBulletID.size(), false);
        TurningStage().AtTarget().AutoBack().AutoWait().Start();
    }

    void OnUpdate() override {
        UpdateAction(Spell(), true);
        // enable is tested before each bullet, so a use that is disabled in the middle of the row
        // shoots no more.
        for (std::size_t i = 0; i < fired.size() && enable; ++i) {
            // With times 0.3 and 0.5, a progress of 0.4 lets only the first go. A long frame that
            // jumps from 0.2 to 0.6 shoots both in one update.
            if (fired[i] || ClipProgress(*_role) < At(_data->fireBulletTime, i)) continue;
            fired[i] = true;
            if (currentTarget && currentTarget->IsDead()) currentTarget = nullptr; // the others fly ahead
            // The same index picks the bullet, its point, offset and angle, and its harm info, so
            // the row's lists must stay in step.
            AimAtTarget(Shoot(_data->fireBulletID[i], FirePoint(At(_data->firePointType, i), At(_data->posOffset, i)),
                              AnglesOverGround({0, At(_data->fireAngleOffset, i), 0}),
                              CreatSkillHarmInfo(static_cast<int>(i))));
        }
    }

    std::vector<bool> fired;
};

} // namespace

void RegisterAreaBuffSkills() {
    RegisterSkill<SkillAreaBuffNoAni>("SkillAreaBuffNoAni");
    RegisterSkill<SkillCreatBuffArea>("SkillCreatBuffArea");
    RegisterSkill<SkillDeliver>("SkillDeliver");
    RegisterSkill<SkillFireBulletMultiple>("SkillFireBulletMultiple");
}
