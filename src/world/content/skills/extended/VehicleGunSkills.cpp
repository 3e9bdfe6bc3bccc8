// The guns of vehicles and towers, and what else vehicles can do. Whoever orders such a skill sets the point to aim at
// in the role's data first.

#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/Visuals.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/areas/MagicLine.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PointFinderManager.h"
#include "world/scene/SceneObject.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Vec3;

namespace {

/// One cast towards the point, with one shot.
class VehicleGun : public SkillLogicBasePro {
protected:
    // Sets up the single stage that leads to OnFire. The handler is a pointer to a virtual method,
    // so the override of the actual gun is the one that runs.
    void Active() override {
        SkillLogicBasePro::Active();
        // Copied once for the cast, so that a new order written to the role's data meanwhile does
        // not move the aim of this shot.
        targetSkillPos = _role->Data().CurrentSkillTargetPoint;
        SpellStage cast = OnlyStage().AutoFire().AutoBack().OnFire(&VehicleGun::OnFire);
        if (TurnsToPoint()) {
            // Flattened so that the height of the point does not tilt the vehicle. It is set
            // before the cast starts, which is when the turning needs it.
            currentTargetDirction = Horizontal(targetSkillPos - Position());
            cast.AtTarget(0);
        }
        cast.Start();
    }

    // Guns that fire elsewhere than at the point, or at nothing, return false and are cast without
    // turning.
    virtual bool TurnsToPoint() const { return true; }
    virtual void OnFire() = 0;

    /// The shell reports to the script, and touches that side of the vehicle's. Null when there is none of that id.
    MagicObject* Launch(int id, Vec3 place, Vec3 angles, CheckTargetType side = CheckTargetType::Enemy) {
        // No harm information is attached here. A gun that uses Launch must deal its harm itself,
        // when the shell reports or ends.
        MagicObject* shell = CreatMagicObject(id, place, angles);
        if (shell) shell->SetCheckValue(_role->Group(), side);
        return shell;
    }

    /// The shell of a row, from its muzzle at its angle.
    template<class Row>
    MagicObject* FireShell(const Row& row, ITargetable* target, Vec3 point) {
        // Works for any row that has these four fields. The row's angle is added to the vehicle's
        // present angles, so it is relative to where the vehicle faces. The target may be null,
        // and then the point alone is given as the aim.
        MagicObject* shell =
            Launch(row.bulletID, FirePoint(row.firePointType, row.firePointOffset), Angles() + Vec3(row.fireAngle));
        if (shell) shell->SetTarget(target, point);
        return shell;
    }

    Vec3 targetSkillPos; // of the latest use
};

/// Whether a target is neither drained nor converted.
bool IsImmune(const base::Ref<ITargetable>& target) {
    // Matched against the static id of the role that owns the target. A null target, or one
    // without an owner, does not count as immune, so callers must still test for a role where they
    // need one.
    static constexpr std::array Immune{122100601, 122100801, 122100901, 122101504};
    const Role* role = target ? target->OwnerRole() : nullptr;
    return role && std::ranges::count(Immune, role->StaticID()) > 0;
}

struct SkillVehicleFireBulletData : SkillLogicBaseData {
    int firePointType = 0;
    Float3 firePointOffset;
    int bulletID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("bulletID", bulletID);
    }
};

/// A shell straight at the point, which harms by itself.
class SkillVehicleFireBullet final : public WithRow<SkillVehicleFireBulletData, VehicleGun> {
    void OnFire() override {
        // The muzzle is found first because the angles run from it to the point, height included.
        // Taken from the middle of the vehicle, the line would miss by the muzzle's offset.
        const Vec3 muzzle = FirePoint(_data->firePointType, _data->firePointOffset);
        if (MagicObject* shell =
                Shoot(_data->bulletID, muzzle, AnglesOf(targetSkillPos - muzzle), CreatSkillHarmInfo(0)))
            shell->SetTarget(nullptr, targetSkillPos);
    }
};

struct SkillVehicleFireMBulletData : SkillLogicBaseData {
    int firePointType = 0;
    Float3 firePointOffset, fireAngle;
    int firstBulletID = 0;
    Float3 firstBulletPos; // of the map
    float explodeRadius = 0;
    int bulletID = 0, fireCount = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("fireAngle", fireAngle);
        v("firstBulletID", firstBulletID);
        v("firstBulletPos", firstBulletPos);
        v("explodeRadius", explodeRadius);
        v("bulletID", bulletID);
        v("fireCount", fireCount);
    }
};

/// A carrier that bursts into shells: one for each enemy near it, the rest for the point.
class SkillVehicleFireMBullet final : public WithRow<SkillVehicleFireMBulletData, VehicleGun> {
    // The carrier goes to a fixed place of the map, so there is no reason to face the ordered
    // point.
    bool TurnsToPoint() const override { return false; }

    void OnFire() override {
        const Vec3 burst(_data->firstBulletPos);
        MagicObject* carrier =
            CreatMagicObject(_data->firstBulletID, FirePoint(_data->firePointType, _data->firePointOffset),
                             AnglesOf(Horizontal(burst - Position())) + Vec3(_data->fireAngle));
        // Without a carrier nothing bursts, so the second fire is dropped as well.
        if (!carrier) return;
        carrier->SetTarget(nullptr, burst);
        OnEndOf(*carrier, [this, burst] { SecondFire(burst); });
    }

    // Shares out fireCount shells from the burst. With 6 shells and 4 enemies, 4 are aimed and 2
    // go to the point; with 3 shells and 5 enemies, 3 enemies drawn at random get one each.
    void SecondFire(Vec3 burst) {
        constexpr float Scatter = 30;
        TargetList enemies = TargetCollector::Instance().FindEnemy(*_role, burst, AttackRange(0), {},
                                                                   TargetCollector::AnyDirection, 0, true);
        int left = _data->fireCount;
        for (; left > 0 && !enemies.empty(); --left) {
            const auto drawn = enemies.begin() + base::Random::Range(0, static_cast<int>(enemies.size()));
            const Vec3 aim = CentreOf(**drawn);
            if (MagicObject* shell = Launch(_data->bulletID, burst, AnglesOf(Horizontal(aim - burst)))) {
                shell->SetTarget(*drawn, aim);
                // An aimed shell explodes where it reports a hit, which need not be where its
                // target stood at the launch.
                OnReport(*shell, [this](const auto& hit) { Explode(hit.pos); });
            }
            // Removing the drawn enemy keeps it from being drawn twice. It goes even if its shell
            // could not be made, and this must come last because the iterator is invalid
            // afterwards.
            enemies.erase(drawn);
        }
        for (; left > 0; --left) {
            // The scatter tilts only the starting direction, by up to 30 degrees either way. The
            // target given to these shells is still the exact point.
            const base::Quat way = base::Quat::Look(targetSkillPos - burst) *
                                   base::Quat::Euler(base::Random::Range(-Scatter, Scatter), 0, 0);
            if (MagicObject* shell = Launch(_data->bulletID, burst, way.EulerAngles())) {
                shell->SetTarget(nullptr, targetSkillPos);
                // The point is copied into the callback, since a later cast may have changed
                // targetSkillPos by the time the shell ends.
                OnEndOf(*shell, [this, point = targetSkillPos] { Explode(point); });
            }
        }
    }

    // The enemies are gathered at the moment of the blast, not at the launch. Blasts know nothing
    // of one another, so an enemy within reach of two is handed to the harm twice.
    void Explode(Vec3 place) { Battle::Harm(CreatSkillHarmInfo(0), EnemiesInSphere(place, _data->explodeRadius)); }
};

struct SkillVehicleFollowBulletData : SkillLogicBaseData {
    int firePointType = 0;
    Float3 firePointOffset, fireAngle;
    int bulletID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("fireAngle", fireAngle);
        v("bulletID", bulletID);
    }
};

/// A homing shell at the weakest enemy near the point.
class SkillVehicleFollowBullet final : public WithRow<SkillVehicleFollowBulletData, VehicleGun> {
    // Reads the point from the role's data and not from targetSkillPos, which Active sets only
    // after the base's Active has run. A search made during that call would otherwise use the
    // point of the cast before.
    ITargetable* FindTarget(Vec3 /*direction*/) override {
        Role* weakest = nullptr;
        // Compares health itself, not its share: a role with 300 of 5000 is chosen before one with
        // 400 of 400. Targets that are not roles are skipped, and with none left the result is
        // null.
        for (const auto& enemy : EnemiesAround(_role->Data().CurrentSkillTargetPoint, AttackRange(0)))
            if (auto* role = dynamic_cast<Role*>(enemy.Get()); role && (!weakest || role->HP() < weakest->HP()))
                weakest = role;
        return weakest;
    }

    // With no target found, the shell is still fired and has just the point to go by.
    void OnFire() override { FireShell(*_data, currentTarget.Get(), targetSkillPos); }
    // The harm is dealt here, to the targets handed in, because a shell from Launch carries none.
    void OnHandleTarget(const TargetList& targets, int /*index*/) override {
        Battle::Harm(CreatSkillHarmInfo(0), targets);
    }
};

// Builds on the row of the homing shell, whose fields are just those that FireShell needs.
struct SkillVehicleAreaHarmData : SkillVehicleFollowBulletData {
    int areaEffectID = 0;

    template<class V>
    void Fields(V& v) {
        SkillVehicleFollowBulletData::Fields(v);
        v("areaEffectID", areaEffectID);
    }
};

/// A shell, and when that has ended a blast at the point.
class SkillVehicleAreaHarm : public WithRow<SkillVehicleAreaHarmData, VehicleGun> {
    // Final, so that a derived skill can change what the blast does but not how the shell leads to
    // it. If the shell cannot be made there is no blast either.
    void OnFire() final {
        MagicObject* shell = FireShell(*_data, nullptr, targetSkillPos);
        if (!shell) return;
        // The enemies are looked for when the shell ends, so those who left the area during the
        // flight are spared and newcomers are caught.
        OnEndOf(*shell, [this, point = targetSkillPos] {
            ShowEffect(_data->areaEffectID, point);
            HandleAreaTarget(point, EnemiesAround(point, AttackRange(0)));
        });
    }

    virtual void HandleAreaTarget(Vec3 /*point*/, const TargetList& enemies) {
        Battle::Harm(CreatSkillHarmInfo(0), enemies);
    }
};

struct SkillVehicleAreaConvertData : SkillVehicleAreaHarmData {
    int callMonsterID = 0;
    std::string calss; // the cluster of the summon
    int destroyEnemyEffect = 0;
    float curerate = 0; // of its health, for each enemy

    template<class V>
    void Fields(V& v) {
        SkillVehicleAreaHarmData::Fields(v);
        v("callMonsterID", callMonsterID);
        v("calss", calss);
        v("destroyEnemyEffect", destroyEnemyEffect);
        v("curerate", curerate);
    }
};

/// Its blast ends the enemies, heals the caster, and raises one ally who is the stronger the more they were.
class SkillVehicleAreaConvert final : public WithRow<SkillVehicleAreaConvertData, SkillVehicleAreaHarm> {
    // Replaces the harm of the base entirely: roles that are not immune die at once, and other
    // targets are left alone.
    void HandleAreaTarget(Vec3 point, const TargetList& enemies) override {
        float converted = 0;
        Vec3 last;
        for (const auto& enemy : enemies) {
            auto* role = dynamic_cast<Role*>(enemy.Get());
            if (!role || IsImmune(enemy)) continue;
            // Read before the role dies. The last one converted gives the start of the path for
            // the ally.
            last = role->Position();
            ++converted;
            role->Die(DieInfo(DieType::Effect, _data->destroyEnemyEffect, {}, false));
        }
        // With nobody converted there is neither healing nor an ally.
        if (converted == 0) return;
        // Three converted at a curerate of 0.05 give 0.15 of the caster's maximum, which is 300
        // for a maximum of 2000.
        const float heal = converted * _data->curerate * _role->Attribute().GetMaxHP();
        if (heal > 0) CureSelf(heal);
        // The ally is made only when the path has been found. The number converted is used up
        // here, so the bonus travels with the request: the first enemy adds nothing, and three at
        // a skill value of 0.2 give 0.4.
        Man::PointFinderMng()->StartFind(last, point, Bind(&SkillVehicleAreaConvert::OnFindPos),
                                         base::Variant((converted - 1) * SkillValue(FirstOwn)));
    }

    void OnFindPos(const std::vector<Vec3>& path, float /*length*/, const base::Variant& factor) {
        // The ally appears at the far end of the path. An empty path means no ally, but the
        // healing has been given by then.
        Role* ally = path.empty() ? nullptr : _role->Partner().CreatChild(_data->callMonsterID, path.back(), {}, false);
        if (!ally) return;
        // Set before Awake, so that the ally already has its cluster when it wakes.
        ally->Data().ClusterID = RoleManager::StringToClusterID(_data->calss);
        ally->Awake();
        // The share is taken out of the variant now and held by value, because factor is a
        // reference that need not outlive this call. A share of 0.4 lends 0.4 of the ally's
        // maximum health.
        Lend(*ally, [share = static_cast<float>(factor.ToDouble())](const Role& role) {
            role.Attribute().SetFlowAttr(EnumComAttr_MAX_HP, role.Attribute().GetMaxHP() * share);
        });
    }
};

struct SkillVehicleCureData : SkillLogicBaseData {
    int areaEffect = 0, bulletID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("areaEffect", areaEffect);
        v("bulletID", bulletID);
    }
};

/// Drains the enemies around the point: from each a shell flies back, and heals the caster.
class SkillVehicleCure final : public WithRow<SkillVehicleCureData, VehicleGun> {
    void OnFire() override {
        ShowEffect(_data->areaEffect, targetSkillPos);
        TargetList struck = TargetCollector::Instance().FindEnemy(*_role, targetSkillPos, AttackRange(0), {},
                                                                  TargetCollector::AnyDirection, 0, true);
        // Taken out before anything else, so the immune are neither harmed nor send a shell.
        std::erase_if(struck, IsImmune);
        std::vector<std::pair<Vec3, Vec3>> launches; // taken first: the harm may be their end
        // Targets that are not roles stay in the list and are harmed, but no shell comes from
        // them.
        for (const auto& enemy : struck)
            if (dynamic_cast<Role*>(enemy.Get()))
                launches.emplace_back(enemy->Position(), LaunchAngles(CentreOf(*enemy)));
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        harm->harmType = HarmType::Pure;
        Battle::Harm(harm, struck);
        for (const auto& [place, angles] : launches) {
            // The shell must touch the caster, who is not an enemy of its own group, so the side
            // is All and not the default.
            MagicObject* shell = Launch(_data->bulletID, place, angles, CheckTargetType::All);
            if (!shell) continue;
            shell->SetTarget(_role.Get(), CentreOf(*_role));
            // Heals once for each report, by a share of the maximum health at that moment. Four
            // shells at a skill value of 0.05 bring back a fifth of it if each reports once.
            OnReport(*shell, [this](auto&) { CureSelf(SkillValue(FirstOwn) * _role->Attribute().GetMaxHP()); });
        }
    }

    /// Out to the side on which the enemy stands, and the steeper the farther it stands behind the point.
    Vec3 LaunchAngles(Vec3 enemy) const {
        // Works in a frame at the point whose z axis runs level towards the caster. There, x tells
        // the side of the enemy, and a negative z means that it stands beyond the point.
        const Vec3 home = Position() - targetSkillPos;
        const Vec3 local = PointFinderManager::TransformWorldToLocalPos(enemy, targetSkillPos, {1, 1, 1},
                                                                        base::Quat::Look(Horizontal(home)));
        const float range = AttackRange(0);
        // Both are shares of the range, and both are 0 if there is no range. An enemy nearer to
        // the caster than the point counts as 0 behind.
        const float aside = range > 0 ? std::min(std::abs(local.x) / range, 1.0f) : 0;
        const float behind = range > 0 ? std::max(-local.z / range, 0.0f) : 0;
        // The larger share gets the full 90 degrees and the other its proportion. With 0.4 aside
        // and 0.2 behind, pitch is 0.5 and turn is 1, so 45 degrees of pitch and 90 of turn. With
        // 0 aside and 0.5 behind, the shell starts steeply with no turn. A division happens only
        // where the divisor is the larger share, so it cannot be 0; equal shares give 1 for both.
        const float pitch = aside > behind ? behind / aside : 1, turn = aside < behind ? aside / behind : 1;
        // An enemy exactly on the line counts as being on the negative side.
        const float side = aside > 0 && local.x > 0 ? 1 : -1;
        return (base::Quat::Look(home) * base::Quat::Euler(-90 * pitch, 90 * side * turn, 0)).EulerAngles();
    }
};

struct SkillVehicleHuDunData : SkillLogicBaseData {
    int buffId = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffId", buffId);
    }
};

/// Shields the vehicle.
class SkillVehicleHuDun final : public WithRow<SkillVehicleHuDunData, VehicleGun> {
    bool TurnsToPoint() const override { return false; }
    // The buff goes to the vehicle itself, so neither the point nor a shell plays a part.
    void OnFire() override { AddBuff(_data->buffId, {_role}); }
};

struct SkillVehicleZhaoHuanData : SkillLogicBaseData {
    int bulletID = 0, firePointType = 0;
    Float3 firePointOffset, fireAngle;
    std::vector<int> triggerIdA, triggerIdB, triggerIdC; // the last two for the messages "1" and "2"

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("bulletID", bulletID);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset);
        v("fireAngle", fireAngle);
        v("triggerIdA", triggerIdA, base::StoredArray());
        v("triggerIdB", triggerIdB, base::StoredArray());
        v("triggerIdC", triggerIdC, base::StoredArray());
    }
};

/// A shell at each of some spawn triggers, which it wakes. The volley ends at the first that the map lacks.
class SkillVehicleZhaoHuan final : public WithRow<SkillVehicleZhaoHuanData, VehicleGun> {
    void OnFire() override {
        const std::string& message = _role->Data().CurrentSkillMessage;
        // A message other than "1" or "2", the empty one included, selects the first list.
        for (const int id : message == "1"   ? _data->triggerIdB
                            : message == "2" ? _data->triggerIdC
                                             : _data->triggerIdA) {
            MobSpawnTrigger* trigger = SceneObjectManager::Instance().GetMobSpawnTrigger(id);
            const std::vector<Vec3> points = trigger ? trigger->GetPointsAncher().positions : std::vector<Vec3>();
            // A trigger without points is treated like a missing one. Shells already fired for
            // earlier ids go on and still wake their triggers.
            if (points.empty()) return;
            // Only the first point of the trigger is aimed at. If the shell cannot be made, this
            // trigger stays asleep and the loop goes on with the next.
            if (MagicObject* shell = FireShell(*_data, currentTarget.Get(), points.front()))
                OnEndOf(*shell, [id] { Man::Event().Send("6(" + std::to_string(id) + ",Active)"); });
        }
    }
};

struct SkillVehicleTowerLaserData : SkillLogicBaseData {
    float harmStayTime = 0, harmRate = 0;
    int myBindType = 0, magicLineID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("harmStayTime", harmStayTime);
        v("harmRate", harmRate);
        v("myBindType", myBindType);
        v("magicLineID", magicLineID);
    }
};

/// A beam that harms its target from when it gets there, until its time is up or the target is out of reach.
class SkillVehicleTowerLaser final : public WithRow<SkillVehicleTowerLaserData, SkillLogicBasePro> {
    // Not a VehicleGun: the beam is tied to a target and makes no use of the ordered point.
    // StartBeam reads currentTarget unchecked, so it is reached only when there is one.
    void Active() override {
        SkillLogicBasePro::Active();
        FocusTarget(currentTarget.Get(), AttackRange(0));
        if (!currentTarget)
            Stop();
        else if (!StartBeam())
            return Stop();
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, Position(), At(_data->soundPlay, 0), 1);
    }

    bool StartBeam() {
        TransformObject& source = _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->myBindType));
        const base::Ref<MagicObject> made = CreatMagicObject(_data->magicLineID, source.Position(), {});
        // Registered before the type is tested, so that an object that turns out not to be a line
        // is removed too. The reference is tested at the end because the object may have died
        // earlier.
        AtEnd([made] {
            if (made) made->Die();
        });
        auto* beam = dynamic_cast<MagicLine*>(made.Get());
        if (!beam) return false;
        // The ends are given as transforms and not as positions, so that the beam can follow both
        // sides as they move.
        beam->startTrans = &source;
        beam->endTrans = currentTarget->GetTargetTrans();
        beam->OnReachTargetTrans = Bind(&SkillVehicleTowerLaser::ReachTarget);
        return true;
    }

    // The time starts to run when the beam arrives, so its way to the target does not shorten
    // harmStayTime. The harm information is made anew for each repetition, and the end of the
    // repetitions finishes the skill.
    void ReachTarget(MagicObject& /*line*/) {
        Repeat(
            _data->harmRate, _data->harmStayTime, [this] { Battle::Harm(CreatSkillHarmInfo(0), {currentTarget}); },
            [this] { isFinished = true; });
    }

    // Ending the skill also brings down the beam, through the action that StartBeam left with
    // AtEnd.
    void OnLoseTarget() override { Stop(); }
};

} // namespace

// VehicleGun is not in this list: its OnFire is pure, so it cannot be created by itself.
void RegisterVehicleGunSkills() {
    RegisterSkill<SkillVehicleFireBullet>("SkillVehicleFireBullet");
    RegisterSkill<SkillVehicleFireMBullet>("SkillVehicleFireMBullet");
    RegisterSkill<SkillVehicleFollowBullet>("SkillVehicleFollowBullet");
    RegisterSkill<SkillVehicleAreaHarm>("SkillVehicleAreaHarm");
    RegisterSkill<SkillVehicleAreaConvert>("SkillVehicleAreaConvert");
    RegisterSkill<SkillVehicleCure>("SkillVehicleCure");
    RegisterSkill<SkillVehicleHuDun>("SkillVehicleHuDun");
    RegisterSkill<SkillVehicleZhaoHuan>("SkillVehicleZhaoHuan");
    RegisterSkill<SkillVehicleTowerLaser>("SkillVehicleTowerLaser");
}
