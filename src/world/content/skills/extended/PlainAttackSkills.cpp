// Clips that strike at fixed moments, with no move of their own.

#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/extended/SkillNormalMAttack.h"

// Strikes enemies in a sector or strip at set moments of a clip. The first skill counts its hits,
// so each one searches the sector of its own number, and it hands the finds to OnHandleTarget,
// which deals the harm. The count must be back at 0 before the stage starts. The other skills
// build on this one or set up stages of their own, and the last chains a stage for every clip.
void SkillNormalMAttack::Active() {
    SkillLogicBasePro::Active();
    count = 0;
    SpellStage cast = OnlyStage().AutoBack().AutoWait().AtTarget();
    // Two entries in attackTime make two calls of OnFire, the first with sector 0 and the second
    // with sector 1.
    for (const float time : _data->attackTime) cast.At(time, &SkillNormalMAttack::OnFire);
    cast.Start();
}

void SkillNormalMAttack::OnHandleTarget(const TargetList& targets, int) {
    if (!targets.empty()) Battle::Harm(CreatSkillHarmInfo(0), targets);
}

// The count rises even when nobody is found, so a miss doesn't shift the sectors of later hits.
void SkillNormalMAttack::OnFire() { OnHandleTarget(EnemiesInSector(count++), 0); }

namespace {

struct SkillNormalMAttackAddBuffData : SkillNormalMAttackData {
    std::vector<int> buffID;

    template<class V>
    void Fields(V& v) {
        SkillNormalMAttackData::Fields(v);
        v("buffID", buffID, base::StoredArray());
    }
};

/// Each hit buffs the caster, whatever it has met.
class SkillNormalMAttackAddBuff : public WithRow<SkillNormalMAttackAddBuffData, SkillNormalMAttack> {
    void OnFire() override {
        SkillNormalMAttack::OnFire();
        // Runs after the harm and once per hit: three hits with two buffs add six.
        for (const int buffID : _data->buffID) AddBuff(buffID, {_role});
    }
};

struct SkillNormalOnceAttackData : SkillLogicBaseData {};

/// One hit, which waits until the caster has turned.
class SkillNormalOnceAttack : public WithRow<SkillNormalOnceAttackData, SkillLogicBasePro, SkillLogicBaseData> {
    void Active() override {
        SkillLogicBasePro::Active();
        OnlyStage()
            .AutoAll()
            .AtTarget()
            .FireAfterRotate()
            .OnFire([this] { OnHandleTarget(EnemiesInSector(0), 0); })
            .Start();
    }
    void OnHandleTarget(const TargetList& targets, int) override {
        if (!targets.empty()) Battle::Harm(CreatSkillHarmInfo(0), targets);
    }
};

// The row is itself the SideBox, so it can be passed whole to the search.
struct SkillSideAreaAttackData : WithFields<SkillLogicBaseData, SideBox> {};

/// Strikes a strip to one side.
class SkillSideAreaAttack : public WithRow<SkillSideAreaAttackData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0).AutoFire().AutoBack().OnFire(&SkillSideAreaAttack::Fire).Start();
    }
    void Fire() {
        // A sideType of 1 picks one side, and any other value the opposite one.
        Battle::Harm(CreatSkillHarmInfo(0), EnemiesBeside(*_role, *_data, Position(), _data->sideType == 1));
    }
};

struct SkillLianXuDaJiData : SkillLogicBaseData {
    // One moment per clip, read with the clip's index.
    std::vector<float> fireTime;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("fireTime", fireTime, base::StoredArray());
    }
};

/// One clip after the other, with a hit each.
class SkillLianXuDaJi : public WithRow<SkillLianXuDaJiData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        InitActionData(0);
    }
    // Each stage starts the next from its end. With three clips, 0 and 1 chain onward and 2 is the
    // last. The index also picks the harm and the sector, so these need an entry for every clip.
    void InitActionData(int index) {
        // An empty list makes index 0 the last one, so the chain stops there.
        const bool isLast = index + 1 >= std::ssize(_data->animationName);
        SpellStage cast =
            NextStage(index, isLast).AtTarget().Turning(*_data).FireAt(base::At(_data->fireTime, index)).AutoFire();
        cast.OnFire([this, index] { Battle::Harm(CreatSkillHarmInfo(index), EnemiesInSector(index, UsualBand)); });
        if (!isLast) cast.Then([this, index] { InitActionData(index + 1); });
        cast.Start();
    }
};

} // namespace

void RegisterPlainAttackSkills() {
    RegisterSkill<SkillNormalMAttack>("SkillNormalMAttack");
    RegisterSkill<SkillNormalMAttackAddBuff>("SkillNormalMAttackAddBuff");
    RegisterSkill<SkillNormalOnceAttack>("SkillNormalOnceAttack");
    RegisterSkill<SkillSideAreaAttack>("SkillSideAreaAttack");
    RegisterSkill<SkillLianXuDaJi>("SkillLianXuDaJi");
}
