// Monsters of the sky that ram or shoot, and one that falls apart.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/actions/CastMoves.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/motion/Ground.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;

namespace {

// Drives monsters that use themselves up or send out others. The bomber steps a CastMoveToTarget
// until it reports a hit or time runs out, and dies either way, while the shooter does its work
// within Active. The split runs as a chain: the clip fires a blast, a timer sends bullets, each
// landing makes a monster, and the monsters run back to be taken in. Its lists of effects, objects
// and monsters are shared by these callbacks and emptied in TidyUp, which also settles the harm
// for those that were killed.
struct SkillSkyBomberData : SkillLogicBaseData {
    float maxTime = 0, rushSpeed = 0, rotateScale = 0, explodeRange = 0;
    int explodeEffect = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("maxTime", maxTime);
        v("rushSpeed", rushSpeed);
        v("rotateScale", rotateScale);
        v("explodeRange", explodeRange);
        v("explodeEffect", explodeEffect);
    }
};

/// The caster flies into its target, and dies there or when its time is up.
class SkillSkyBomber final : public WithRow<SkillSkyBomberData, StagedSkill> {
    // Without an available target it finishes at once, before the move is set up and without the
    // caster dying. Otherwise the move is reset first, because the same object serves every use.
    void Active() override {
        StagedSkill::Active();
        if (!IsAvailable(currentTarget.Get())) return SetFinished();
        move.Reset();
        move.SetValue(_role->GetTrans(), currentTarget, CentreOf(*currentTarget), _data->rushSpeed, 0,
                      _data->rotateScale, 0);
        move.OnHitTarget = Bind(&SkillSkyBomber::HitTarget);
        TurningStage().Start();
        startTime = Time();
    }

    void OnUpdate() override {
        // May call HitTarget from within and so finish the skill, which is why isFinished is
        // tested before the cast is stepped.
        move.Update();
        if (isFinished) return;
        StepCast();
        // Running out of time brings death only, without the harm and the effect of a hit.
        if (Time() - startTime > _data->maxTime) Perish();
    }

    void HitTarget(ITargetable* target) {
        // Lets the first hit through and drops later ones, so harm and effect come once.
        if (std::exchange(isFinished, true)) return;
        // A hit without a target still shows the effect and ends the caster.
        if (target) Battle::Harm(CreatSkillHarmInfo(), {target});
        ShowEffect(_data->explodeEffect, CentreOf(*_role));
        Perish();
    }

    // Shared by the hit and the time limit. The skill is marked as finished before the caster
    // dies, and a caster who is already dead isn't killed again.
    void Perish() {
        isFinished = true;
        if (!_role->IsDead()) _role->Die(DieInfo(DieType::Effect, 0, {}, false));
    }

    CastMoveToTarget move;
    float startTime = 0;
};

struct SkillSkyFireBulletData : SkillLogicBaseData {
    int firePointType = 0;
    Float3 firePosOffset;
    int bulletID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("firePointType", firePointType);
        v("firePosOffset", firePosOffset);
        v("bulletID", bulletID);
    }
};

/// One bullet at the target, at once.
class SkillSkyFireBullet final : public WithRow<SkillSkyFireBulletData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        // Set before the target is tested, so the skill ends at once with or without a shot.
        isFinished = true;
        if (!IsAvailable(currentTarget.Get())) return;
        // The angles are taken from the fire point and not from the caster's centre, so the line
        // runs straight to the centre of the target.
        const Vec3 from = FirePoint(_data->firePointType, _data->firePosOffset);
        AimAtTarget(Shoot(_data->bulletID, from, AnglesOf(CentreOf(*currentTarget) - from), CreatSkillHarmInfo()));
    }
};

struct SkillSplitData : SkillLogicBaseData {
    int boomeffectID = 0;                           // as it falls apart, and as it is whole again
    int collapsarAreaID = 0;                        // the vortex
    // The two add up: the bullets leave bulletdelayTimer seconds after the blast, and the blast
    // waits for its share of the clip.
    float boomdelayTimer = 0, bulletdelayTimer = 0; // a share of the clip, and seconds from then
    int bulletID = 0, bulletCount = 0, monsterID = 0;
    float areaRadius = 0, totalTimer = 0;
    int neweffectID = 0; // in place of the body

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("boomeffectID", boomeffectID);
        v("collapsarAreaID", collapsarAreaID);
        v("boomdelayTimer", boomdelayTimer);
        v("bulletdelayTimer", bulletdelayTimer);
        v("bulletID", bulletID);
        v("bulletCount", bulletCount);
        v("monsterID", monsterID);
        v("areaRadius", areaRadius);
        v("totalTimer", totalTimer);
        v("neweffectID", neweffectID);
    }
};

/// The caster's parts fly off, become monsters and run back. It is harmed for each that is killed on the way.
class SkillSplit final : public WithRow<SkillSplitData, StagedSkill> {
    enum { Casting, Split };

    void Active() override {
        StagedSkill::Active();
        m_Monsters.clear();
        m_DeathCount = 0;
        timeCount = 0;
        TurningStage().FireAt(_data->boomdelayTimer).OnFire(&SkillSplit::CreateBoom).Start();
    }

    // Ends when the time is up or when no monster is left. Effects go a little earlier, in the
    // last 0.1 seconds; RemoveEffect empties its list, so calling it in each of those updates does
    // no harm.
    void OnUpdate() override {
        constexpr float FadeTime = 0.1f;
        const float timeLeft = _data->totalTimer - std::exchange(timeCount, timeCount + engine::Time::Delta());
        if (timeLeft <= FadeTime) RemoveEffect();
        // Changes the state to Split, so this runs once.
        if (state == Casting && StepCast()) SpellFinished();
        std::erase(m_Monsters, nullptr);
        // During the cast an empty list means nothing, as the monsters come only with the
        // landings, hence the test of the state.
        isFinished = timeLeft <= 0 || (state == Split && m_Monsters.empty());
    }

    void CreateBoom() {
        effects.push_back(ShowEffect(_data->boomeffectID, Position()));
        Later(_data->bulletdelayTimer, Bind(&SkillSplit::CreateBullet));
    }

    void CreateBullet() {
        // A count of 0 skips the body and with it the division. With 8 bullets a sector is 45
        // degrees wide, and bullet 2 flies somewhere between 90 and 135.
        for (int i = 0; i < _data->bulletCount; ++i) {
            const int sector = 360 / _data->bulletCount;
            const Vec3 direction = Turned(Vec3::Forward, base::Random::Range(static_cast<float>(sector * i),
                                                                             static_cast<float>(sector * (i + 1))));
            const float radius = _role->Body().RoleRaduis();
            const auto wall = RayToWall(*_role, direction, radius + _data->areaRadius);
            // Keeps the goal a body's radius away from the wall. With a radius of 1, an areaRadius
            // of 6 and a wall at 4, the most is 3, and the goal lies between 1 and 3 from the
            // caster.
            const float most = wall ? *wall - radius : _data->areaRadius;
            const Vec3 goal = OnGround(*_role, Position() + direction * base::Random::Range(most / 3, most));
            MagicObject* bullet =
                CreatMagicObject(_data->bulletID, Position() + Vec3::Up * _role->Body().BodyHeight(), direction);
            if (!bullet) continue;
            // Has a place to fly to instead of a target. The monster is made where the landing is
            // reported.
            bullet->SetTarget(nullptr, goal);
            OnReport(*bullet, [this](const EventMagicObjHandleTarget& landing) { CreateMonster(landing.pos); });
            objects.emplace_back(bullet);
        }
    }

    // Turns a landing into a monster that does nothing but run back. Its AI is stopped and its
    // hindering states are cleared, among them Invincible, so that it can move and can be killed
    // on the way.
    void CreateMonster(Vec3 place) {
        using enum RoleStateValue;
        const base::Ref monster = _role->Partner().CreatChild(_data->monsterID, place + Vec3{0, 0.1f, 0}, {}, true);
        if (!monster) return;
        m_Monsters.push_back(monster);
        monster->AI().Stop();
        for (const RoleStateValue hindrance : {ForbiddenMove, Busy, Static, ForbiddenAttack, Invincible})
            monster->SetStateValue(hindrance, false);
        monster->SetStateValue(BaTi, true);
        // Counts deaths that others cause. The flag leaves out those that TakeHome brings about,
        // and InThisUse those after the use.
        monster->AddEvent(EventNotify::Death, InThisUse([this](EventNotify, Role&, const RoleEventParam*) {
                              if (!isTakingHome) ++m_DeathCount;
                          }));
        monster->Motion().SetEnableAvoid(false);
        // Also when it comes after the use, or after the caster.
        monster->AI().MoveToPoint(Position(), [self = base::Ref(this), monster] {
            if (self)
                self->TakeHome(monster);
            else if (monster)
                monster->Perish();
        });
        TakeInLate(monster);
    }
    /// Those that no vortex waits for would hold each other up before the caster.
    void TakeInLate(const base::Ref<Role>& monster) {
        constexpr float Interval = 0.2f;
        // Looks again every 0.2 seconds until the monster is dead or taken in. While a skill runs
        // and the monster is still listed, it only waits, since the vortex does the taking.
        Later(Interval, Bind([this, monster] {
                  if (!monster || monster->IsDead()) return;
                  const bool isAwaited =
                      controller->HasRuningSkill() && std::ranges::find(m_Monsters, monster) != m_Monsters.end();
                  if (isAwaited || !IsHome(*monster)) return TakeInLate(monster);
                  TakeHome(monster);
              }));
    }
    bool IsHome(const Role& monster) const {
        // The factor leaves some room beyond touching: radii of 2 and 0.5 give a reach of 3.
        const float reach = 1.2f * (_role->Body().RoleRaduis() + monster.GetTargetRadius());
        return base::Distance(monster.Position(), Position()) <= reach;
    }
    void TakeHome(const base::Ref<Role>& monster) {
        // Has to be up during Perish, because the Death handler reads it to tell a homecoming from
        // a kill.
        isTakingHome = true;
        if (monster) monster->Perish();
        isTakingHome = false;
    }

    // Swaps the body for an effect. The body stays disabled until TidyUp enables it again, so that
    // has to run however the use ends.
    void SpellFinished() {
        state = Split;
        _role->Body().EnableBody(false);
        effects.push_back(ShowEffect(_data->neweffectID, Position()));
        MagicObject* vortex =
            Man::Magic()->CreatMagicObject<MagicArea>(_role.Get(), _data->collapsarAreaID, Position(), {});
        // Without a vortex the monsters are still taken in when their own run ends.
        if (!vortex) return;
        objects.emplace_back(vortex);
        OnReport(*vortex, [this](const EventMagicObjHandleTarget&) { RemoveMonseter(); });
    }

    /// Takes in the monsters that have come home.
    void RemoveMonseter() {
        // Goes over a copy, so that a death which changes m_Monsters can't upset the loop.
        for (const base::Ref<Role>& monster : Roles(m_Monsters))
            if (monster && IsHome(*monster)) TakeHome(monster);
    }

    void RemoveEffect() {
        for (const int effect : std::exchange(effects, {})) EndEffect(effect);
    }

    void OnFinish() override {
        ShowEffect(_data->boomeffectID, Position());
        StagedSkill::OnFinish();
    }

    // Undoes what the use has set up before it deals the harm: effects, bullets, vortex, monsters,
    // then the body. Bullets have to go, or a later landing could still make a monster.
    void TidyUp() override {
        RemoveEffect();
        for (base::Ref<MagicObject>& object : std::exchange(objects, {})) DestroyMagicObject(object, false);
        KillAll(m_Monsters); // the use is over, so these don't count
        _role->Body().EnableBody(true);
        // Last, because it may be the end of the role.
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        // Scales the harm by the monsters killed: a harmPer of 0.1 and 3 deaths make 0.3, and no
        // deaths make 0.
        harm->harmPer *= static_cast<float>(m_DeathCount);
        harm->harmType = HarmType::Pure;
        harm->hitType = HitType::None;
        harm->creatHitEffect = harm->useHitHightLight = false;
        harm->shakeID = 0;
        Battle::Harm(harm, {_role});
    }

    Roles m_Monsters;
    std::vector<base::Ref<MagicObject>> objects; // the bullets and the vortex
    std::vector<int> effects;
    int m_DeathCount = 0;
    bool isTakingHome = false;
    float timeCount = 0;
};

} // namespace

void RegisterSkyAndSplitSkills() {
    RegisterSkill<SkillSkyBomber>("SkillSkyBomber");
    RegisterSkill<SkillSkyFireBullet>("SkillSkyFireBullet");
    RegisterSkill<SkillSplit>("SkillSplit");
}
