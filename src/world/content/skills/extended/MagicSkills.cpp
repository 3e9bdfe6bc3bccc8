// Spells that strike an area, place a magic object, or carry the caster off at once.

#include "world/body/RoleMotion.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

// Works out a place from the caster and its target and puts harm, a magic object or the caster
// itself there. Four of the skills start a single stage, and its fire moment calls a handler that
// builds the harm and finds the enemies or the spot. The blink has no stage and does everything in
// its start. The first skill fixes its point when the target is set; the others read positions
// only when they act.
struct SkillMagicAreaWithAniData : SkillLogicBaseData {
    int magicAreaID = 0;
    // The second is added to the caster's own angles, so it turns with the caster.
    Float3 offsetPos, offsetRot; // the first in the axes of the world

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("magicAreaID", magicAreaID);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
    }
};

/// Leaves an area where the target stood when the cast began.
class SkillMagicAreaWithAni : public WithRow<SkillMagicAreaWithAniData, SkillLogicBasePro> {
    // Must run before the fire moment, which relies on the stored point. Without a target the
    // caster's own place is used. An offset of (0, 0, 3) goes 3 along the world's z axis,
    // whichever way the caster faces.
    void SetTarget(ITargetable* target, Vec3 targetDirection) override {
        SkillLogicBasePro::SetTarget(target, targetDirection);
        mTargetPos = (target ? target->Position() : Position()) + Vec3(_data->offsetPos);
    }
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().AutoAll().OnFire(&SkillMagicAreaWithAni::OnFireHandle).Start();
    }
    void OnFireHandle() {
        auto* area = dynamic_cast<MagicArea*>(
            CreatMagicObject(_data->magicAreaID, mTargetPos, Angles() + Vec3(_data->offsetRot)));
        // Null both when nothing was created and when the id belongs to another sort of magic
        // object, which has no harm or check to set here.
        if (!area) return;
        // The area is created without harm, so its harm and whom it checks for are filled in
        // afterwards.
        area->SetHarmInfo(CreatSkillHarmInfo());
        area->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
    }

    Vec3 mTargetPos;
};

struct SkillMagicJudgeData : SkillLogicBaseData {
    float fireTime = 0, length = 0, width = 0, radius = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("length", length);
        v("width", width);
        v("radius", radius);
    }
};

/// Strikes a strip ahead and a sphere around, each enemy once.
class SkillMagicJudge : public WithRow<SkillMagicJudgeData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().FireAt(_data->fireTime).AutoFire().AtTarget(0).OnFire(&SkillMagicJudge::OnFireHandle).Start();
    }
    void OnFireHandle() {
        // The search takes half the width: a width of 4 reaches 2 to either side.
        TargetList targets = EnemiesInStrip(Forward(), _data->width / 2, _data->length);
        for (const auto& near : EnemiesInSphere(Position(), _data->radius)) {
            const Role* role = near->OwnerRole();
            // Two targets count as the same if they are one object or belong to one role, since a
            // role may offer several targets. Without a role only the object itself is compared.
            // Finds of the sphere join the list at once, so they are checked against each other
            // too.
            const auto isSame = [&](const auto& known) {
                return known == near || (role && known->OwnerRole() == role);
            };
            if (std::ranges::none_of(targets, isSame)) targets.push_back(near);
        }
        Battle::Harm(CreatSkillHarmInfo(0), targets);
    }
};

struct SkillMagicSwordData : SkillLogicBaseData {
    float fireTime = 0;
    int effectID = 0;
    float angle = 0, length = 0, width = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("effectID", effectID);
        v("angle", angle);
        v("length", length);
        v("width", width);
    }
};

/// Three beams in a fan, each of which strikes by itself.
class SkillMagicSword : public WithRow<SkillMagicSwordData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0).FireAt(_data->fireTime).AutoFire().OnFire(&SkillMagicSword::OnFireHandle).Start();
    }
    void OnFireHandle() {
        ShowEffect(_data->effectID, Position(), Angles());
        // With an angle of 30 the beams point at 0, -30 and 30 degrees. Each makes its own harm,
        // so an enemy close by, where the strips overlap, can be hit up to three times.
        for (const float turn : {0.0f, -_data->angle, _data->angle})
            Battle::Harm(CreatSkillHarmInfo(),
                         EnemiesInStrip(Turned(Forward(), turn), _data->width / 2, _data->length));
    }
};

struct SkillMagicXingshizhuiluoData : SkillLogicBaseData {
    float fireTime = 0;
    int magicObjID = 0;
    float DefaultTargetDis = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime);
        v("magicObjID", magicObjID);
        v("DefaultTargetDis", DefaultTargetDis);
    }
};

/// Drops a magic object on the target, or ahead for want of one.
class SkillMagicXingshizhuiluo : public WithRow<SkillMagicXingshizhuiluoData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage().FireAt(_data->fireTime).AutoAll().AtTarget(0).OnFire(&SkillMagicXingshizhuiluo::OnFire).Start();
    }
    void OnFire() {
        // Read at the fire moment, so a target that has moved during the cast is struck where it
        // stands now.
        const Vec3 point = currentTarget ? currentTarget->Position() : Position() + Forward() * _data->DefaultTargetDis;
        Shoot(_data->magicObjID, point, Angles(), CreatSkillHarmInfo(0));
    }
};

struct SkillMagicshanxianData : SkillLogicBaseData {
    std::vector<int> effectID; // at the start and at the end; one serves for both
    float shanxianDis = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectID", effectID, base::StoredArray());
        v("shanxianDis", shanxianDis);
    }
};

/// Blinks where the role is steered, or ahead, as far as no invisible wall stops it.
class SkillMagicshanxian : public WithRow<SkillMagicshanxianData, SkillLogicBasePro> {
    // The order matters: the first effect needs the old position, and the second the new one after
    // the caster has come down. With no stage to end the use, isFinished is set by hand.
    void Active() override {
        SkillLogicBasePro::Active();
        CreateEffect(0);
        _role->SetPosition(GetEndPos());
        _role->Motion().ComeDown();
        CreateEffect(1);
        isFinished = true;
    }
    void CreateEffect(std::size_t index) const {
        const std::vector<int>& effects = _data->effectID;
        // With {5} both calls show 5; with {5, 6} the start shows 5 and the end 6. The test for an
        // empty list must come first, because size() - 1 would wrap around.
        if (!effects.empty()) ShowEffect(effects[std::min(index, effects.size() - 1)], Position(), Angles());
    }
    Vec3 GetEndPos() const {
        // The height is dropped from the steering, and a role that isn't steered goes the way it
        // faces.
        const Vec3 steering = Horizontal(_role->Data().CurrentDirection).Normalized();
        const Vec3 direction = steering == Vec3::Zero ? Forward() : steering;
        // The sweep uses the role's radius, so the body stops at the wall and not just its centre.
        // For a distance of 6, a wall at 4 gives 4, and no wall gives the full 6.
        const auto wall = SweepToWall(*_role, Position(), _role->GetTargetRadius(), direction, _data->shanxianDis);
        return OnGround(*_role, Position() + direction * wall.value_or(_data->shanxianDis));
    }
};

} // namespace

void RegisterMagicSkills() {
    RegisterSkill<SkillMagicAreaWithAni>("SkillMagicAreaWithAni");
    RegisterSkill<SkillMagicJudge>("SkillMagicJudge");
    RegisterSkill<SkillMagicSword>("SkillMagicSword");
    RegisterSkill<SkillMagicXingshizhuiluo>("SkillMagicXingshizhuiluo");
    RegisterSkill<SkillMagicshanxian>("SkillMagicshanxian");
}
