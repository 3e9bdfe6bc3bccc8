// Skills that strengthen their caster or call others to its side.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/motion/Ground.h"
#include "world/roles/Role.h"
#include "world/roles/RolePartner.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SKillLogicBase.h"

using base::Vec3;

namespace {

struct SkillBuffAniData : LocalLogicData {
    std::string animationName;
    // The effect is shown once for each entry, with the same offset. An empty list shows none.
    std::vector<int> effectPointTypes;
    Float3 effectOffset;
    int effectID = 0;
    bool bind = false;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("effectPointTypes", effectPointTypes, base::StoredArray());
        v("effectOffset", effectOffset);
        v("effectID", effectID);
        v("bind", bind);
        v("buffID", buffID);
    }
};

/// The buff comes at the end of the clip.
class SkillBuffAni : public WithRow<SkillBuffAniData, Skill> {
    // The effects appear when the clip begins, long before the buff, which waits for `OnUpdate`.
    void Active() override {
        Skill::Active();
        for (const int point : _data->effectPointTypes)
            ShowAtPoint(*_role, _data->effectID, {point, _data->effectOffset}, _data->bind);
        Cast(_data->animationName).Start();
    }
    void OnUpdate() override {
        Spell().Update();
        // The buff is given only past this point, so a use that ends before its clip does gives
        // none.
        if (!Spell().AnimationOver()) return;
        SetFinished();
        AddBuff(_data->buffID, {_role});
    }
};

struct SkillBuffNoAniData : LocalLogicData {
    int effectPointType = 0;
    Float3 effectOffset;
    int effectID = 0;
    bool bind = false;
    std::vector<int> buffID;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("effectPointType", effectPointType);
        v("effectOffset", effectOffset);
        v("effectID", effectID);
        v("bind", bind);
        v("buffID", buffID, base::StoredArray());
    }
};

// Does everything in `Active`: there is no clip to wait for, so it is finished as soon as it has
// begun.
class SkillBuffNoAni : public WithRow<SkillBuffNoAniData, Skill> {
    void Active() override {
        Skill::Active();
        // The buffs go on in the order of the list. If it is empty, the effect is still shown.
        for (const int buff : _data->buffID) AddBuff(buff, {_role});
        ShowAtPoint(*_role, _data->effectID, {_data->effectPointType, _data->effectOffset}, _data->bind);
        isFinished = true;
    }
};

struct SkillShieldCounterattackData : LocalLogicData {
    std::string aniName;
    int effectId = 0;
    float buffTime = 0;
    int buffId = 0, BlockCount = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("aniName", aniName);
        v("effectId", effectId);
        v("buffTime", buffTime);
        v("buffId", buffId);
        v("BlockCount", BlockCount);
    }
};

/// Only the pose of a guard.
class SkillShieldCounterattack : public WithRow<SkillShieldCounterattackData, Skill> {
    // Takes the pose at once. The cast that decides how long the skill lasts is made only in the
    // first update.
    void Active() override {
        Skill::Active();
        _role->Animation().PlayAnimation(_data->aniName,
                                         {.crossLength = 0.1f, .reset = false, .effect = _data->effectId});
    }
    void OnUpdate() override {
        // `exchange` returns the old value, so the first update makes the cast and later ones pass
        // it by.
        if (!std::exchange(isStarted, true)) Cast(_data->aniName).AutoFire().Start();
        Spell().Update();
        isFinished = Spell().IsFinished();
    }
    void OnBreak() override {
        Skill::OnBreak();
        Spell().DeActive();
    }
};

struct SkillShiGuangCaoZongData : SkillLogicBaseData {
    int bindEffectID = 0, bindType = 0;
    Float3 offsetPos, offsetRot;
    float delayTime = 0;
    int buffID = 0;
    float radiaTime = 0, radiaStrength = 0; // of the camera's blur

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("bindEffectID", bindEffectID);
        v("bindType", bindType);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
        v("delayTime", delayTime);
        v("buffID", buffID);
        v("radiaTime", radiaTime);
        v("radiaStrength", radiaStrength);
    }
};

/// After a moment the caster's skills are ready again and it gets a buff, even if the use is broken meanwhile.
class SkillShiGuangCaoZong : public WithRow<SkillShiGuangCaoZongData, Skill> {
    // Slots 0 to 3.
    static constexpr int Slots = 4;

    // Nothing is done in updates here. The skill finishes when the delayed call comes, so
    // `delayTime` is also its length, while the blur runs for a time of its own.
    void Active() override {
        Skill::Active();
        Later(_data->delayTime, [this] { TurnTimeBack(); });
        Battle::StartRadialBlur(_role.Get(), _data->radiaTime, _data->radiaStrength);
        BindEffect(*_role, _data->bindEffectID, {_data->bindType, _data->offsetPos, _data->offsetRot});
    }
    // Called by the delay and not by the skill's steps. It does not ask whether the skill is still
    // enabled, which is why a break does not take the effect away.
    void TurnTimeBack() {
        isFinished = true;
        // No slot is left out, not even one that holds this skill.
        for (int slot = 0; slot < Slots; ++slot) _role->Skill()->ClearCoolDown(slot, true);
        AddBuff(_data->buffID, {_role});
    }
};

// What both summoning rows share: the clip with its effects, and whom to call.
struct SummonData : LocalLogicData {
    std::string animation;
    int effectPlay = 0, soundPlay = 0, shakePlay = 0, callRoleID = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animation", animation);
        v("effectPlay", effectPlay);
        v("soundPlay", soundPlay);
        v("shakePlay", shakePlay);
        v("callRoleID", callRoleID);
    }
};

/// A cast that calls somebody when it fires.
class SummonSkill : public WithRow<SummonData, Skill> {
protected:
    // Runs at the moment the cast fires. A kind supplies only this, as the clip and the end of the
    // skill are handled here.
    virtual void Call() = 0;

private:
    void Active() override {
        Skill::Active();
        // A pointer to a virtual method, so the `Call` of the actual kind is the one that runs.
        SpellStage cast = Cast(_data->animation).AutoAll().OnFire(&SummonSkill::Call);
        cast->SetEffect(_data->effectPlay, _data->soundPlay, _data->shakePlay, 0);
        cast.Start();
    }
    void OnUpdate() override {
        Spell().Update();
        // The role can be free before the skill is finished, as that waits for the end of the
        // clip.
        isFree = Spell().IsBack();
        if (Spell().AnimationOver()) SetFinished();
    }
};

struct SkillCallMonsterData : SummonData {
    int maxCallNum = 0, callEffectID = 0;
    float callDis = 0;
    // With 60 the yaw lies between -30 and 30 degrees from where the caster looks.
    float callAngle = 0; // the width of the sector ahead

    template<class V>
    void Fields(V& v) {
        SummonData::Fields(v);
        v("maxCallNum", maxCallNum);
        v("callEffectID", callEffectID);
        v("callDis", callDis);
        v("callAngle", callAngle);
    }
};

/// Calls one to a place ahead that can be walked to.
class SkillCallMonster : public WithRow<SkillCallMonsterData, SummonSkill> {
    // Picks a random direction within the sector and asks for a path from the caster to a place at
    // `callDis`. Nobody is called yet: that is left to `PointFindEnd`.
    void Call() override {
        const float yaw = base::Random::Range(-_data->callAngle / 2, _data->callAngle / 2);
        // The order of the factors counts: the yaw is applied first and then the caster's own
        // rotation, so the sector turns with the caster.
        const Vec3 direction = base::Quat::Euler(Angles()) * base::Quat::Euler(0, yaw, 0) * Vec3::Forward;
        search_.Find(Position(), Position() + direction * _data->callDis, Bind(&SkillCallMonster::PointFindEnd));
    }
    void PointFindEnd(const PathSearch::Points& points) {
        // No points means that there is no way there. The search may also answer after the skill
        // has ended, and an id of 0 calls nobody.
        if (points.empty() || !enable || _data->callRoleID == 0) return;
        // The last point of the path is used and not the place asked for, so the one called stands
        // where the path really ends. It looks away from the caster, with heights left out so that
        // it does not lean.
        _role->Partner().CreatChild(_data->callRoleID, points.back(), AnglesOf(Horizontal(points.back() - Position())),
                                    true);
    }

    PathSearch search_;
};

struct SkillSkyCallMonsterData : SummonData {
    int callEffectID = 0;
    // One is called for each entry, and none if the list is empty.
    std::vector<Float3> callPos; // from the caster, whatever its size

    template<class V>
    void Fields(V& v) {
        SummonData::Fields(v);
        v("callEffectID", callEffectID);
        v("callPos", callPos, base::StoredArray());
    }
};

/// Calls one to each of several places around it.
class SkillSkyCallMonster : public WithRow<SkillSkyCallMonsterData, SummonSkill> {
    // Unlike the kind above it searches no path and calls everybody at once.
    void Call() override {
        for (const Float3 offset : _data->callPos) {
            // The offset turns with the caster but is not scaled, as it goes through the rotation
            // alone and not through the transform.
            const Vec3 place = SummonPlace(*_role, Position() + base::Quat::Euler(Angles()) * Vec3(offset));
            _role->Partner().CreatChild(_data->callRoleID, place, Angles(), true);
            // Shown at the adjusted place, so it appears where the one called stands.
            ShowEffect(_data->callEffectID, place);
        }
    }
};

} // namespace

// `SummonSkill` is not registered: it is abstract and only a base for the last two.
void RegisterSupportSkills() {
    RegisterSkill<SkillBuffAni>("SkillBuffAni");
    RegisterSkill<SkillBuffNoAni>("SkillBuffNoAni");
    RegisterSkill<SkillShieldCounterattack>("SkillShieldCounterattack");
    RegisterSkill<SkillShiGuangCaoZong>("SkillShiGuangCaoZong");
    RegisterSkill<SkillCallMonster>("SkillCallMonster");
    RegisterSkill<SkillSkyCallMonster>("SkillSkyCallMonster");
}
