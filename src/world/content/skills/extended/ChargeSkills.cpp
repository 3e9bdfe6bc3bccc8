// Charges, rushes and leaps: skills whose main effect is the move of their caster.

#include "base/Numbers.h"
#include "logic/support/Debug.h"
#include "world/body/RoleMotion.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/motion/RoleActionPushes.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

// Moves the caster by a steerable charge in two variants, by a rush within a clip, or by a leap to
// a fixed point. The charge sets up a rush action, opens a parallel move for steering and starts a
// repeating tick. OnUpdate hands the turning from one to the other, while each tick sets the speed
// by who is ahead and calls the virtual OnHitHandle, which the dragging variant replaces. The rush
// leaves timing and touch checks to its cast stage, and the leap leaves the whole flight to its
// action. In each, the action or stage is set up before it is started.
struct SkillKuangNuChongZhuangData : WithFields<SkillLogicBaseData, BodyPlace> {
    float totalTime = 0, length = 0; // these three unless the skill has values of its own
    int harmCount = 0;
    float speedRate = 0; // with enemies ahead
    int dragRoleBuffID = 0;
    float hitBackDis = 0, hitBackTime = 0, fireTime = 0;
    int hitEffectID = 0, hitBuffID = 0, slowBuffID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("totalTime", totalTime);
        v("length", length);
        v("harmCount", harmCount);
        v("speedRate", speedRate);
        v("dragRoleBuffID", dragRoleBuffID);
        v("hitBackDis", hitBackDis);
        v("hitBackTime", hitBackTime);
        v("fireTime", fireTime);
        v("hitEffectID", hitEffectID);
        v("hitBuffID", hitBuffID);
        v("slowBuffID", slowBuffID);
    }
};

/// Charges for a time and pushes along what is ahead. What can't be moved stops it. It turns as it is steered, or else
/// after its target.
class SkillKuangNuChongZhuang : public WithRow<SkillKuangNuChongZhuangData, SkillLogicBasePro> {
protected:
    void OnUpdate() override {
        const bool isSteered = _role->Data().CurrentDirection != Vec3::Zero;
        // The parallel move turns him then.
        if (isSteered != std::exchange(wasSteered, isSteered))
            Rush().SetRotate(isSteered ? 0 : _data->rotateSpeed, currentTarget.Get(), Forward());
        // Once set, this stays set until the next use, even if the steering stops. OnHitHandle
        // depends on that.
        leavesItsWay |= isSteered;
        SkillLogicBasePro::OnUpdate();
    }
    // Called from OnTimer with at least one target. A subclass that overrides it takes over harm
    // and buffs completely, while the speed stays with OnTimer.
    virtual void OnHitHandle(const TargetList& targets) {
        const Vec3 push = Forward() * _data->hitBackDis;
        BuffInfo buff = CreatBuffInfo(_data->dragRoleBuffID);
        // Fills slots 0 to 3 with the time and then the push vector. Facing (0, 0, 1) with a
        // distance of 2 and a time of 0.3 gives 0.3, 0, 0, 2.
        for (int index = 0; const float value : {_data->hitBackTime, push.x, push.y, push.z})
            buff.AddCorrectValue(index++, value);
        // A charge that was steered at some time has left its straight line, so its buff goes
        // through EndMove as well. This has to come before the buff is handed out below.
        if (leavesItsWay) EndMove(buff, targets);
        Battle::AddBuff(buff, targets);
        Battle::Harm(CreatSkillHarmInfo(0), targets);
        AddBuff(_data->slowBuffID, targets);
    }

private:
    static constexpr float Reach = 3;

    void Active() override {
        SkillLogicBasePro::Active();
        const float time = OwnOr(FirstOwn, _data->totalTime), length = OwnOr(SecondOwn, _data->length);
        ticksLeft = base::ToInt32(OwnOr(ThirdOwn, static_cast<float>(_data->harmCount)));
        // Both numbers are divisors further down, for the speed and for the time between ticks, so
        // neither may be zero or less.
        if (time <= 0 || ticksLeft <= 0) throw base::ArgumentError("a charge needs a time and a number of hits");
        // Speed of a free run: a length of 6 in 1.5 seconds gives 4. It stays unchanged during the
        // charge, and each tick derives the current speed from it.
        mNormalSpeed = length / time;
        // Cleared at each start, or a charge would begin with the steering state of the use
        // before.
        wasSteered = leavesItsWay = false;

        auto& rush = SetNextAction<RoleActionRushMove>(false);
        rush.SetMove(length, mNormalSpeed);
        rush.SetRotate(_data->rotateSpeed, currentTarget.Get(), currentTargetDirction);
        // The charge ends after its full time even if enemies slowed it and part of the length is
        // left. If the length is covered first, the callback below waits for the rest: 1.5 seconds
        // less a duration of 1.2 leaves 0.3. Both ways lead to OnRushFinish.
        rush.AddEventUseRealTime(time, Bind(&SkillKuangNuChongZhuang::OnRushFinish));
        // Where its length is covered early, its clock stops.
        rush.OnFinish = Bind([this, &rush, time] { After(time - rush.Duration(), [this] { OnRushFinish(); }); });
        ActiveAction();
        PlayClip(*_role, ClipOf(0), _data->effectPlay.at(0), _data->soundPlay.at(0), _data->shakePlay.at(0),
                 _data->timeEventID.at(0));
        // Opens the steered move that runs beside the rush; CloseMove in OnRushFinish is its
        // counterpart. It gets four fifths of the attack range, so 4 for a range of 5.
        OpenMove(AttackRange(0) * 0.8f, 0, _data->rotateSpeed);
        // Spreads the hits evenly over the charge: 5 hits in 1.5 seconds mean a tick every 0.3
        // seconds.
        Repeat(time / static_cast<float>(ticksLeft), 0, [this] { OnTimer(); });
    }
    // Asks the role for the action at each use, so the skill holds no pointer to it between
    // frames.
    RoleActionRushMove& Rush() const { return _role->GetAction<RoleActionRushMove>(); }
    // Only a value above 0 counts as the skill's own. Zero or less falls back to the row, so a
    // skill can't use its values to set a length of 0.
    float OwnOr(OwnValue index, float otherwise) const { return SkillValue(index) > 0 ? SkillValue(index) : otherwise; }
    void OnRushFinish() {
        CloseMove();
        isFinished = true;
    }
    void OnTimer() {
        // The repeat is not stopped here, so the counter ends the work: starting from 5, five
        // calls go on and later ones return at once.
        if (ticksLeft-- <= 0) return;
        const TargetList targets = EnemiesInStrip(Forward(), AttackRange(0), Reach, UsualBand);
        // Nobody ahead means full speed, a single target that can't be moved means a stop, and
        // otherwise speedRate applies. From a normal speed of 4 and a rate of 0.5 that makes 4, 0
        // or 2. As the factor is applied to the normal speed, slowdowns don't pile up, and a tick
        // that finds the way free restores full speed.
        const float rate = targets.empty() ? 1 : std::ranges::any_of(targets, IsTargetBaTi) ? 0 : _data->speedRate;
        Rush().RushSpeed = mNormalSpeed * rate;
        // Targets that stop the charge are hit as well, since the speed and the hit are settled
        // apart.
        if (!targets.empty()) OnHitHandle(targets);
    }
    // One such target is enough to stop the caster. A target without an owner role never counts as
    // one.
    static bool IsTargetBaTi(const base::Ref<ITargetable>& target) {
        const Role* role = target->OwnerRole();
        return role && (role->GetStateValue(RoleStateValue::BaTi) || role->GetStateValue(RoleStateValue::Static) ||
                        role->Attribute().GetAttrByIndex(EnumComAttr_BATI) > 0);
    }

    float mNormalSpeed = 0;
    // Ticks still to come. A tick that finds nobody uses one up too, so harmCount is the highest
    // number of hits and not a promised one.
    int ticksLeft = 0;
    bool wasSteered = false, leavesItsWay = false; // in the last frame; since the use began
};

struct SkillKuangNuChongZhuangDianNengData : SkillKuangNuChongZhuangData {
    Float3 offset; // where the dragged are held
    float addSpeed = 0;

    template<class V>
    void Fields(V& v) {
        SkillKuangNuChongZhuangData::Fields(v);
        v("offset", offset);
        v("addSpeed", addSpeed);
    }
};

/// Drags them along instead.
class SkillKuangNuChongZhuangDianNeng : public WithRow<SkillKuangNuChongZhuangDianNengData, SkillKuangNuChongZhuang> {
    void OnUpdate() override {
        // Asked for again in each frame, ahead of the base update.
        _role->Motion().PassOthers(); // they are held in its way
        SkillKuangNuChongZhuang::OnUpdate();
    }
    // Does not call the base version, so there is no push and no EndMove, even after steering.
    void OnHitHandle(const TargetList& targets) override {
        Battle::Harm(CreatSkillHarmInfo(0), targets);
        // Without a drag buff the targets still take the harm above and the slowing buff below.
        if (_data->dragRoleBuffID > 0) {
            // A float holds whole numbers exactly only up to 16,777,216. Id 123456789 is therefore
            // split into 123 and 456789, and 123 * 1,000,000 + 456,789 gives it back.
            constexpr std::uint32_t Split = 1'000'000; // a float can't hold the whole id
            const Vec3 offset(_data->offset);
            BuffInfo buff = CreatBuffInfo(_data->dragRoleBuffID);
            // Replaces the whole value list, and its order is fixed: the high part of the id is at
            // index 1 and the low part at index 6. Whoever reads the buff has to join these two.
            buff.allValue = {_data->hitBackTime, static_cast<float>(_role->ID() / Split), offset.x, offset.y, offset.z,
                             _data->addSpeed,    static_cast<float>(_role->ID() % Split)};
            Battle::AddBuff(buff, targets);
        }
        AddBuff(_data->slowBuffID, targets);
    }
};

// HitSettings is a base, so HarmTarget can pass the row itself when it builds the harm info.
struct SkillRushForwardData : WithFields<LocalLogicData, HitSettings> {
    float harmRange = 0;
    std::string rushAnimation;
    float startRushTime = 0, endRushTime = 0, rushLength = 0;
    int rushEffectPlay = 0, rushSoundPlay = 0;
    float buffAddTime = 0;
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("harmRange", harmRange);
        v("rushAnimation", rushAnimation);
        v("startRushTime", startRushTime);
        v("endRushTime", endRushTime);
        v("rushLength", rushLength);
        v("rushEffectPlay", rushEffectPlay);
        v("rushSoundPlay", rushSoundPlay);
        v("buffAddTime", buffAddTime);
        v("buffID", buffID);
    }
};

/// Rushes within one clip, harms whom it touches once, and buffs its caster on the way.
class SkillRushForward : public WithRow<SkillRushForwardData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Turns the caster to the aimed direction before the stage with its move is set up.
        _role->LookAt(Position() + currentTargetDirction);
        SetNextAction<RoleActionSpellAnimation>(true);
        SpellStage cast =
            Cast(_data->rushAnimation).AutoBack().Moving(_data->rushLength, _data->startRushTime, _data->endRushTime);
        cast->SetEffect(_data->rushEffectPlay, _data->rushSoundPlay, 0, 0);
        // The stage looks for enemies itself and hands those it finds to HarmTarget. harmRange is
        // given for both sizes.
        cast->SetCheck(CheckTargetType::Enemy, _data->harmRange, _data->harmRange, false, false, true,
                       Bind(&SkillRushForward::HarmTarget));
        // Start comes last, once the move, the effects, the check and the timed buff are all in
        // place.
        cast.At(_data->buffAddTime, [this] { AddBuff(_data->buffID, {_role}); }).Start();
    }
    void HarmTarget(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(*_data), targets); }
};

struct SkillJumpToPointData : SkillLogicBaseData {
    Float3 targetPos;
    float height = 0;

    // Of the lists in the base row, Active reads only the clips, so the others need no full set of
    // entries.
    std::vector<std::string_view> MayBeShort() const override { return AllButClips(); }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("targetPos", targetPos);
        v("height", height);
    }
};

/// Leaps to a fixed point of the map, with clips for start, rise, fall and landing.
class SkillJumpToPoint : public WithRow<SkillJumpToPointData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        const std::vector<std::string>& clips = _data->animationName;
        // Four clips are taken by index, and further ones are ignored. With fewer, the skill ends
        // before an action is set, so the caster stays where he is.
        if (clips.size() < 4) {
            ClientLogic::Debug::LogWarning("SkillJumpToPoint animationName length less 4");
            return SetFinished();
        }
        auto& jump = SetNextAction<RoleActionJumpToPoint>(true);
        jump.SetAnimation(clips[0], clips[1], clips[2], clips[3]);
        jump.airDamp = 0;
        jump.gravity = 15;
        jump.rotateToTarget = true;
        // The point comes from the row and not from the current target, so the leap ends at the
        // same place wherever it is cast.
        jump.SetTargetPoint(Vec3(_data->targetPos), _data->height);
        ActiveAction();
    }
};

} // namespace

// Both charges are registered under names of their own, so the dragging one is chosen by name and
// not by a setting in the row.
void RegisterChargeSkills() {
    RegisterSkill<SkillKuangNuChongZhuang>("SkillKuangNuChongZhuang");
    RegisterSkill<SkillKuangNuChongZhuangDianNeng>("SkillKuangNuChongZhuangDianNeng");
    RegisterSkill<SkillRushForward>("SkillRushForward");
    RegisterSkill<SkillJumpToPoint>("SkillJumpToPoint");
}
