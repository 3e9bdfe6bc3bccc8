// A dash through the enemies, and what runes make of it.

#include "base/Random.h"
#include "world/battle/Battle.h"
#include "world/body/RoleAnimation.h"
#include "world/content/skills/Register.h"
#include "world/magic/MagicObject.h"
#include "world/skills/SkillLogicBasePro.h"

using base::At;
using base::Vec3;

namespace {

/// False for one that the list has already.
bool AddOnce(TargetList& list, const base::Ref<ITargetable>& target) {
    // An empty reference is refused in the same way as a duplicate, so the result is true only if
    // the list has grown.
    if (!target || std::ranges::count(list, target) > 0) return false;
    list.push_back(target);
    return true;
}

struct SkillShanXianTuXiData : SkillLogicBaseData {
    // Start and end are shares of the clip's length and not seconds; StartTimer multiplies them by
    // that length.
    float rushStartTime = 0, rushEndTime = 0, rushLength = 0;
    int harmCount = 0;

    std::vector<std::string_view> MayBeShort() const override { return {"shakePlay"}; }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("rushStartTime", rushStartTime);
        v("rushEndTime", rushEndTime);
        v("rushLength", rushLength);
        v("harmCount", harmCount);
    }
};

/// Collects whom it sweeps through, and harms them at so many even moments of the dash.
class SkillShanXianTuXi : public WithRow<SkillShanXianTuXiData, SkillLogicBasePro> {
protected:
    void Active() override {
        SkillLogicBasePro::Active();
        currentTargetLst.clear();
        // LookAt takes a point, so the direction is added to the caster's position.
        _role->LookAt(Position() + currentTargetDirction);
        SetNextAction<RoleActionSpellAnimation>(true);
        SpellStage cast =
            Cast(ClipOf(0)).AutoBack().Moving(_data->rushLength, _data->rushStartTime, _data->rushEndTime);
        cast->SetEffect(At(_data->effectPlay, 0), At(_data->soundPlay, 0), 0, At(_data->timeEventID, 0));
        // The check only collects; the harm comes from the timer which the stage starts at
        // rushStartTime.
        cast->SetCheck(CheckTargetType::Enemy, AttackRange(0) / 2, AttackRange(0), false, false, false,
                       Bind(&SkillShanXianTuXi::HarmTarget));
        cast.At(_data->rushStartTime, &SkillShanXianTuXi::StartTimer).Start();
    }
    // Variants override this to change what a harm does, while collecting and timing stay the same
    // for all of them.
    void OnHandleTarget(const TargetList& targets, int) override { Battle::Harm(CreatSkillHarmInfo(0), targets); }

private:
    // Harms nobody by itself. Whoever is met by several checks between two harms is listed once,
    // but may be collected again after the list has been emptied.
    void HarmTarget(const TargetList& targets) {
        for (const auto& target : targets) AddOnce(currentTargetLst, target);
    }
    void StartTimer() {
        // A count of 0 means a dash without harm, and would otherwise be a division by zero below.
        if (_data->harmCount <= 0) return;
        // With a clip of 1.5 seconds and a dash from 0.2 to 0.6, the window is 0.6 seconds. A
        // harmCount of 3 then gives an interval of 0.2.
        const float window =
            _role->Animation().GetAniLength(_data->animationName.at(0)) * (_data->rushEndTime - _data->rushStartTime);
        Repeat(window / static_cast<float>(_data->harmCount), window, [this] {
            // The first call comes at once, before the dash has swept through anybody. It finds
            // isStarted false and only sets it, so harm falls at the end of the intervals: at 0.2,
            // 0.4 and 0.6 in the example above. The list is emptied before the handler runs, so
            // later finds go to the next harm.
            if (std::exchange(isStarted, true) && !currentTargetLst.empty())
                OnHandleTarget(std::exchange(currentTargetLst, {}), 0);
        });
    }

    TargetList currentTargetLst; // since the last harm
};

struct SkillShanXianTuXiR1Data : SkillShanXianTuXiData {
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        SkillShanXianTuXiData::Fields(v);
        v("buffID", buffID);
    }
};

/// Each role that it harms gets a buff, once in a use.
class SkillShanXianTuXiR1 : public WithRow<SkillShanXianTuXiR1Data, SkillShanXianTuXi> {
    void Active() override {
        SkillShanXianTuXi::Active();
        hitedTarget.clear();
    }
    void OnHandleTarget(const TargetList& targets, int index) override {
        SkillShanXianTuXi::OnHandleTarget(targets, index);
        for (const auto& target : targets) {
            // AddOnce comes last, so a target without a role of its own is never recorded. The
            // harm above still falls each time; only the buff is limited to one.
            if (!target || !target->OwnerRole() || !AddOnce(hitedTarget, target)) continue;
            BuffInfo buff = CreatBuffInfo(_data->buffID);
            // Drawn for each target separately, so those hit together can get different values.
            // The BuffInfo is made anew for each, so corrections don't pile up.
            buff.AddCorrectValue(0, base::Random::Range(1.5f, 3.0f));
            buff.AddCorrectValue(1, SkillValue(FirstOwn));
            Battle::AddBuff(buff, {target});
        }
    }

    TargetList hitedTarget;
};

struct SkillShanXianTuXiR2Data : SkillShanXianTuXiData {};

/// May be used several times in a row; it cools down after the last, or when the next doesn't come in time.
class SkillShanXianTuXiR2 : public WithRow<SkillShanXianTuXiR2Data, SkillShanXianTuXi, SkillShanXianTuXiData> {
    // The cooldown is left to Active, which starts it by itself.
    bool CustomCoolDown() const override { return true; }
    void Active() override {
        SkillShanXianTuXi::Active();
        // The waiting time of the use before must not run out during this one and start the
        // cooldown in the middle of the row.
        if (delayCoolDown) delayCoolDown->Cleanup();
        // Noted before StartCoolDown, because OnStartCoolDown sets activeCount back to 0. With
        // three uses allowed, the third has use_ 3 although the count is 0 again by the time its
        // harm falls.
        use_ = activeCount + 1;
        // With three allowed, the first and second use each open a waiting time for the next, and
        // the third starts the cooldown at once.
        if (++activeCount < BaseData().activeCount)
            delayCoolDown = Later(SkillValue(FirstOwn), [this] { StartCoolDown(); });
        else
            StartCoolDown();
    }
    void OnStartCoolDown() override { activeCount = 0; }
    void OnHandleTarget(const TargetList& targets, int) override {
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(0);
        // The second use of a row replaces the share of harm with a value of the skill; the others
        // keep that of hit 0.
        if (use_ == 2) harm->harmPer = SkillValue(1);
        Battle::Harm(harm, targets);
    }

    int activeCount = 0; // uses in this row
    int use_ = 0;        // the place of the present one among them
    std::shared_ptr<Utils::Timer> delayCoolDown;
};

struct SkillShanXianTuXiKuangLuanData : SkillShanXianTuXiData {
    int areaID = 0;

    template<class V>
    void Fields(V& v) {
        SkillShanXianTuXiData::Fields(v);
        v("areaID", areaID);
    }
};

/// Leaves an area where it began.
class SkillShanXianTuXiKuangLuan : public WithRow<SkillShanXianTuXiKuangLuanData, SkillShanXianTuXi> {
    void Active() override {
        SkillShanXianTuXi::Active();
        // Made right after the base has set up the dash, so the area gets the caster's place at
        // the start of the use.
        MagicObject* area = CreatMagicObject(_data->areaID, Position(), Angles());
        if (!area) return;
        // CreatMagicObject is given neither harm nor group, so both are set here. The area has hit
        // 1, the dash itself hit 0.
        area->SetHarmInfo(CreatSkillHarmInfo(1));
        area->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
    }
};

} // namespace

void RegisterFlashAssaultSkills() {
    RegisterSkill<SkillShanXianTuXi>("SkillShanXianTuXi");
    RegisterSkill<SkillShanXianTuXiR1>("SkillShanXianTuXiR1");
    RegisterSkill<SkillShanXianTuXiR2>("SkillShanXianTuXiR2");
    RegisterSkill<SkillShanXianTuXiKuangLuan>("SkillShanXianTuXiKuangLuan");
}
