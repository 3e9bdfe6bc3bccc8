// Skills that outlast a single strike: a bomb, a summoned monster, a breath of fire, and the eating of souls.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/bullets/HomingBullets.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/skills/SkillLogicBasePro.h"

using base::At;
using base::Random;
using base::Vec3;

namespace {

// Gives the caster four skills whose work goes on after the cast has begun. A skill's start runs
// the base start, then sets up a stage or a timer that calls back into the skill, with the numbers
// taken from its data row. The bomb and the fire work by timers, the summons watches its monster
// on each update, and the eaten souls heal through a callback on every orb.
int AnyIndex(const std::vector<Float3>& points) { return Random::Range(0, static_cast<int>(points.size())); }

struct SkillLiChangZhaDanData : SkillLogicBaseData {
    // These two lists run in parallel: one index picks both a place and its angles, so an entry
    // added to one needs its partner in the other.
    std::vector<Float3> zhadanPos, zhadanAngle;
    int yujingEffectID = 0, effectID = 0; // the warning and the bomb
    float explodeTime = 0;
    int explodeEffectID = 0;
    float range = 0, noHarmRange = 0;
    float harmCoefficient = 0; // the share of harm that each metre from the bomb adds

    // The visitor gets the base fields first and then these, so a new member stays unknown to it
    // until it has a line here.
    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("zhadanPos", zhadanPos, base::StoredArray(), EachEntry);
        v("zhadanAngle", zhadanAngle, base::StoredArray(), EachEntry);
        v("yujingEffectID", yujingEffectID);
        v("effectID", effectID);
        v("explodeTime", explodeTime);
        v("explodeEffectID", explodeEffectID);
        v("range", range);
        v("noHarmRange", noHarmRange);
        v("harmCoefficient", harmCoefficient);
    }
};

/// Puts a bomb at one of its points. It spares those next to it, and harms the others the more the farther they stand.
class SkillLiChangZhaDan : public WithRow<SkillLiChangZhaDanData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoFire().AutoBack().OnFire(&SkillLiChangZhaDan::OnFireHandle).Start();
    }
    // The place is drawn once and shared by the warning, the bomb and the blast, so the three stay
    // together wherever the caster goes meanwhile.
    void OnFireHandle() {
        const int index = AnyIndex(_data->zhadanPos);
        const Vec3 point(At(_data->zhadanPos, index)), angles(At(_data->zhadanAngle, index));
        Man::Effect()->CreatCircleWarning(_data->yujingEffectID, point, angles, _data->explodeTime, 1);
        const int bomb = ShowEffect(_data->effectID, point, angles);
        // Without a blast effect the bomb's own effect is neither tied to the end of the use nor
        // ended at the blast.
        if (_data->explodeEffectID != 0) FadeAtEnd(bomb);
        // The bomb's id and place are captured by value, because these locals are gone when the
        // delay has passed.
        Later(_data->explodeTime, [this, bomb, point, angles] {
            if (_data->explodeEffectID != 0) EndEffect(bomb);
            ShowEffect(_data->explodeEffectID, point, angles);
            DoHarm(point);
        });
    }
    // With a noHarmRange of 2 and a harmCoefficient of 0.1, an enemy at 1.5 is spared, one at
    // exactly 2 gets 0.2 added to harmPer, and one at 5 gets 0.5. Height doesn't count in the
    // distance.
    void DoHarm(Vec3 point) const {
        const HarmInfo::Ptr usual = CreatSkillHarmInfo(0);
        const auto row = _data; // a harm may end the caster
        for (const auto& enemy : EnemiesAround(point, row->range, UsualBand)) {
            // A harm earlier in this loop may have removed an enemy further down the list, so each
            // is tested on its turn.
            if (!enemy) continue;
            const float distance = Horizontal(enemy->Position() - point).Length();
            if (distance < row->noHarmRange) continue;
            // Each enemy needs its own copy. Added to the shared one, the shares would pile up,
            // and enemies at 3 and 4 metres would leave the second with the share of 7.
            const HarmInfo::Ptr harm = usual->Clone();
            harm->harmPer += distance * row->harmCoefficient;
            Battle::Harm(harm, {enemy});
        }
    }
};

struct SkillMonsterZhaoHuanData : SkillLogicBaseData {
    int callID = 0;
    std::vector<Float3> callPos, callAngle;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("callID", callID);
        v("callPos", callPos, base::StoredArray(), EachEntry);
        v("callAngle", callAngle, base::StoredArray(), EachEntry);
    }
};

/// Summons a monster at one of its points, unless one of that kind lives. The use lasts as long as the monster.
class SkillMonsterZhaoHuan : public WithRow<SkillMonsterZhaoHuanData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // The monster's life decides the end of the use, not the end of the clip.
        animationOverEnd = false;
        // Drops what a former use may have left, so that OnUpdate doesn't judge this one by an old
        // monster.
        monster = nullptr;
        if (Man::Roles()->FindAlive(_data->callID)) return SetFinished();
        NextStage(0)
            .Turning(*_data)
            .AutoFire()
            .AutoBack()
            .OnFire(&SkillMonsterZhaoHuan::OnFireHandle)
            .Then([this] { spellFinished = true; })
            .Start();
    }
    void OnFireHandle() {
        const int index = AnyIndex(_data->callPos);
        // Its row names the very place: perhaps a balcony, or the ground below one.
        const Vec3 place(At(_data->callPos, index)), angles(At(_data->callAngle, index));
        // A callID of 0 makes no monster and ends in the same warning as a failed creation.
        monster = _data->callID == 0 ? nullptr : Man::Roles()->CreatRole(_data->callID, place, angles, true);
        _role->Partner().CreatedRole(monster.Get());
        if (monster)
            monster->Partner().SetLeader(_role);
        else
            ClientLogic::Debug::LogWarning("create monster fail");
    }
    // The use is over once the stage has played out and no living monster is left. After a failed
    // summons the reference is null, and the end of the stage is enough.
    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        isFinished = spellFinished && (!monster || monster->IsDead());
    }

    base::Ref<Role> monster;
};

// The row is itself a BodyPlace, which lets Active hand it over whole as the place of the effect.
struct SkillShanXingPenHuoData : WithFields<SkillLogicBaseData, BodyPlace> {
    // The span and the interval of the harm: 3 and 0.5 mean a strike every half second for three
    // seconds.
    float totalTime = 0, deltaTime = 0;
    int effectID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("totalTime", totalTime);
        v("deltaTime", deltaTime);
        v("effectID", effectID);
    }
};

/// Breathes fire into the sector ahead for a time.
class SkillShanXingPenHuo : public WithRow<SkillShanXingPenHuoData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().Start();
        FadeAtEnd(BindEffect(*_role, _data->effectID, *_data));
        // Every tick builds new harm and searches the sector again, so an enemy that steps in late
        // is still hit and one that has left is not. The timer's end finishes the use.
        Repeat(
            _data->deltaTime, _data->totalTime,
            [this] { Battle::Harm(CreatSkillHarmInfo(), EnemiesInSector(0, UsualBand)); },
            [this] { isFinished = true; });
    }
};

struct SkillShiHunData : SkillLogicBaseData {
    int magicObjID = 0;
    int percent = 0; // of the caster's full health, for each orb
    std::vector<int> triggerIDs;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("magicObjID", magicObjID);
        v("percent", percent);
        v("triggerIDs", triggerIDs, base::StoredArray());
    }
};

/// Kills the monsters of the kinds that some triggers spawn. Their souls fly into the caster's mouth and heal it.
class SkillShiHun : public WithRow<SkillShiHunData, SkillLogicBasePro> {
    // Mouth serves both as the fire point the orbs aim at and as the hit point of the homing ones,
    // so both must mean the same spot.
    static constexpr int OrbsPerSoul = 5, Mouth = 2;
    static constexpr Vec3 Upwards{-90, 0, 0};

    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoFire().OnFire(&SkillShiHun::OnFireHandle).Start();
    }
    // Works in three passes: the kinds from the usable listed triggers, then the roles of those
    // kinds, then the deaths. Roles are matched by kind alone, whether or not one of these
    // triggers spawned them.
    void OnFireHandle() {
        std::vector<int> kinds;
        for (const auto& trigger : SceneObjectManager::Instance().GetAllMobSpawnTrigger()) {
            // Triggers that are gone, switched off or not in the row add no kinds. Kinds are kept
            // without doubles, so two triggers with the same kind don't list its monsters twice.
            if (!trigger || !trigger->CanUse || std::ranges::count(_data->triggerIDs, trigger->ID) == 0) continue;
            for (const int kind : trigger->GetResID())
                if (kind > 0 && std::ranges::count(kinds, kind) == 0) kinds.push_back(kind);
        }
        // All victims are gathered before the first one dies, since a death may change the lists
        // that the search walks through.
        std::vector<base::Ref<Role>> victims;
        for (const int kind : kinds)
            for (const auto& role : Man::Roles()->FindRolesByStaticID(kind)) victims.emplace_back(role);
        for (const auto& victim : victims) {
            if (!victim || victim->IsDead()) continue;
            // The orbs come first, while the victim's position can still be read.
            CreateOrbs(victim->Position());
            victim->Die();
        }
    }
    void CreateOrbs(Vec3 centre) {
        const auto scatter = [] { return static_cast<float>(Random::Range(-2, 2)); };
        for (int i = 0; i < OrbsPerSoul; ++i) {
            MagicObject* orb = Man::Magic()->CreatMagicObject(base::ObjectRef(), _data->magicObjID,
                                                              centre + Vec3{scatter(), 0, scatter()}, Upwards);
            // One failed creation gives up the remaining orbs of this soul, but the other victims
            // still get theirs.
            if (!orb) return;
            orb->SetTarget(_role, FirePoint(Mouth));
            // The healing hangs on the end of the orb, not on the kill, so it arrives orb by orb.
            orb->AddEndHandle(Bind(&SkillShiHun::OnMagicEndHandle));
            if (auto* homing = dynamic_cast<MagicTraceObject*>(orb))
                homing->SetHitPos(static_cast<CHILD_EFFECT_POINT>(Mouth));
        }
    }
    // With a percent of 2 and a full health of 1000, an orb heals 20 and the five orbs of a soul
    // heal 100.
    void OnMagicEndHandle(MagicObject&, const base::VariantList&) {
        CureSelf(_role->Attribute().GetMaxHP() * static_cast<float>(_data->percent) / 100);
    }
};

} // namespace

// The names are plain strings, so renaming a class leaves the registered name as it was.
void RegisterLastingSkills() {
    RegisterSkill<SkillLiChangZhaDan>("SkillLiChangZhaDan");
    RegisterSkill<SkillMonsterZhaoHuan>("SkillMonsterZhaoHuan");
    RegisterSkill<SkillShanXingPenHuo>("SkillShanXingPenHuo");
    RegisterSkill<SkillShiHun>("SkillShiHun");
}
