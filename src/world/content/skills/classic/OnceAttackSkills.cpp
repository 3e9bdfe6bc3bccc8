// Casts that differ in what happens when they fire.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "media/visuals/MaterialAdder.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/roles/Role.h"

using base::Vec3;

// The direction is also kept here because Active passes it on to the cast, so a target has to be
// set before Active for its direction to count.
void SkillOnceAttack::SetTarget(ITargetable* target, Vec3 targetDirection) {
    Skill::SetTarget(target, targetDirection);
    _targetDirection = targetDirection;
}

// Sets up the cast but does not start it: a derived Active calls this first, adds its own settings
// through Animation() and then calls Start. HandleFire is virtual, so the pointer bound here
// reaches the derived override.
void SkillOnceAttack::Active() {
    Skill::Active();
    SpellStage cast = Cast(_data->animationName).Turning(*_data).FireAfterRotate().OnFire(&SkillOnceAttack::HandleFire);
    cast->SetEffect(_data->effectID, _data->soundID, _data->shakeID, 0);
    cast->SetITargetable(currentTarget, _targetDirection, BaseData().spellDistance);
}

// The cast is a separate object from the skill, so it is shut down here as well when the skill is
// broken.
void SkillOnceAttack::OnBreak() {
    Skill::OnBreak();
    Spell().DeActive();
}

namespace {

// Joins the row of the cast with that of a sector hit. It adds no field, so it needs no Fields of
// its own.
struct SkillAreaAttackData : WithFields<SkillOnceAttackData, SectorHit> {};

/// Strikes the enemies ahead.
class SkillAreaAttack : public WithRow<SkillAreaAttackData, SkillOnceAttack> {
    void Active() override {
        SkillOnceAttack::Active();
        Animation().AutoAll().Start();
    }
    // Called when the cast fires. The row itself serves as the hit settings, and its range and
    // angle choose who is struck at that moment.
    void HandleFire() override {
        Battle::Harm(CreatSkillHarmInfo(*_data), EnemiesAhead(_data->attackRange, _data->attackAngle));
    }
};

struct SkillAreaAttackExData : WithFields<SkillOnceAttackData, SectorHit> {};

/// Strikes the enemies ahead within the height of its body. Its `effectID` names a timeline.
class SkillAreaAttackEx : public WithRow<SkillAreaAttackExData, SkillOnceAttack> {
    void Active() override {
        SkillOnceAttack::Active();
        // Overwrites what the base Active has just set: effect, sound and shake become 0, and the
        // id moves to the fourth place, the timeline. It therefore has to follow the base call and
        // precede Start.
        Spell().SetEffect(0, 0, 0, _data->effectID);
        Animation().AutoAll().Start();
    }
    void HandleFire() override {
        SkillOnceAttack::HandleFire();
        Battle::Harm(CreatSkillHarmInfo(*_data),
                     EnemiesAhead(_data->attackRange, _data->attackAngle, _role->Body().BodyHeight()));
    }
};

// `EffectID` and `SoundID` belong to the explosion. They differ only by case from the inherited
// `effectID` and `soundID`, which go with the cast, so mixing them up still compiles.
struct SkillDestructData : WithFields<SkillOnceAttackData, HitSettings> {
    int EffectID = 0, SoundID = 0;
    float findRadius = 0;
    int materialID = 0; // it glows with this until then

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("EffectID", EffectID);
        v("SoundID", SoundID);
        v("findRadius", findRadius);
        v("materialID", materialID);
    }
};

/// Blows its caster up.
class SkillDestruct : public WithRow<SkillDestructData, SkillOnceAttack> {
    void Active() override {
        SkillOnceAttack::Active();
        Animation().AutoAll().Start();
        // A material of 0 means no glow.
        if (_data->materialID != 0)
            _role->Body().AddMaterial(MaterialFadetype::Float, "_AllPower", _data->materialID, 0, 0.5f, 0.5f, 0, 8);
        // These states are raised as the cast begins, not when it fires, so they cover the
        // wind-up.
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi});
    }
    // The caster dies last, because the effect, the sound, the harm and the search for enemies all
    // take something from it, such as its position.
    void HandleFire() override {
        SkillOnceAttack::HandleFire();
        ShowEffect(_data->EffectID, Position(), Angles());
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, Position(), _data->SoundID, 1);
        Battle::Harm(CreatSkillHarmInfo(*_data), EnemiesAround(Position(), _data->findRadius));
        _role->Die(DieInfo());
    }
};

struct SkillFireBulletOnceData : WithFields<SkillOnceAttackData, HitSettings> {
    int firePointType = 0;
    Float3 firePos, fireAngle; // from that point, and from the way it faces
    int bulletID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("firePointType", firePointType);
        v("firePos", firePos);
        v("fireAngle", fireAngle);
        v("bulletID", bulletID);
    }
};

// Its harm travels with a bullet: nobody is struck at the moment the cast fires.
class SkillFireBulletOnce : public WithRow<SkillFireBulletOnceData, SkillOnceAttack> {
    void Active() override {
        SkillOnceAttack::Active();
        Animation().AutoAll().Start();
    }
    // The fire point, the angles and the harm are worked out when the cast fires, not when the
    // skill begins, so they follow any turning in between. The new bullet is then handed to
    // AimAtTarget.
    void HandleFire() override {
        AimAtTarget(Shoot(_data->bulletID, FirePoint(_data->firePointType, _data->firePos),
                          AnglesOverGround(Vec3(_data->fireAngle)), CreatSkillHarmInfo(*_data)));
    }
};

} // namespace

void RegisterOnceAttackSkills() {
    // These two rows are registered as data alone, with LocalLogicData as their base; no skill is
    // registered with them here.
    base::ClassRegistry::Register<SKillOnceHarmData>("SKillOnceHarmData").Base<LocalLogicData>();
    base::ClassRegistry::Register<SKillOnceAniOnceHarmData>("SKillOnceAniOnceHarmData").Base<LocalLogicData>();
    RegisterSkill<SkillOnceAttack>("SkillOnceAttack");
    RegisterSkill<SkillAreaAttack>("SkillAreaAttack");
    RegisterSkill<SkillAreaAttackEx>("SkillAreaAttackEx");
    RegisterSkill<SkillDestruct>("SkillDestruct");
    RegisterSkill<SkillFireBulletOnce>("SkillFireBulletOnce");
}
