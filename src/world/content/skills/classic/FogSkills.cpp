// A boss that hides in a dark fog, strikes out of it, and comes back.

#include "common/framework/Man.h"
#include "engine/render/Lighting.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"
#include "world/scene/TriggerManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

// Shared by two skills: SkillAnYingLongZhao shows this effect, and SkillAnYingEnd looks it up by
// the same ID to destroy it.
constexpr int ShroudEffect = 1027225769;
// FogFadeTime is in seconds and holds for the darkening as well as the clearing.
constexpr float FogFadeTime = 2, ClearDensity = 0.01f, DarkDensity = 0.05f;
constexpr base::Color DarkFog{0, 0, 0, 1}, BlueFog{50 / 255.0f, 58 / 255.0f, 114 / 255.0f, 1};

/// From the clear fog at 0 to the dark one at 1.
void DarkenFog(base::Color clear, float share) {
    // These settings belong to the whole scene, so two skills that fade the fog at once would
    // overwrite each other. The share is clamped because the callers' clocks run past the fade
    // time. Half way, at 0.5, the density is 0.03.
    auto& settings = engine::RenderSettings::Get();
    settings.fogColor = base::Lerp(clear, DarkFog, base::Clamp01(share));
    settings.fogDensity = base::Lerp(ClearDensity, DarkDensity, base::Clamp01(share));
}

struct SkillAnYingLongZhaoData : LocalLogicData {
    std::string sihouAction, tengkongAction;
    float tengkongTime = 0;
    int miwuEffectID = 0, bindPos = 0;
    Float3 posOffset;
    float distancePer = 0, moveTime = 0;
    int sceneObjId = 0; // a trigger of the scene; nothing else is read

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("sihouAction", sihouAction);
        v("tengkongAction", tengkongAction);
        v("tengkongTime", tengkongTime);
        v("miwuEffectID", miwuEffectID);
        v("bindPos", bindPos);
        v("posOffset", posOffset);
        v("distancePer", distancePer);
        v("moveTime", moveTime);
        v("sceneObjId", sceneObjId);
    }
};

/// Darkens the fog. Its caster can't be touched until SkillAnYingEnd has run.
class SkillAnYingLongZhao : public WithRow<SkillAnYingLongZhaoData, Skill> {
public:
    // Called by SkillAnYingEnd once its taunt is over; nothing in this class calls it, not even
    // the end of its own use.
    void Lift() { shroud_.RecoverAllStateValue(); }

private:
    void Init(Role& role) override {
        Skill::Init(role);
        // Made once for the role and not for each use, so that what Active() sets can outlast the
        // use and still be taken back by Lift().
        shroud_ = StateValueChanger(&role);
    }
    void Active() override {
        Skill::Active();
        for (const RoleStateValue state : {RoleStateValue::Invincible, RoleStateValue::Not_Targetable})
            shroud_.SetStateValue(state, true);
        mTime = 0;
        // The darkening starts from whatever colour the fog has now, so a cast in fog that is
        // already dark doesn't flash back to a clear one. The density does start from ClearDensity
        // each time.
        mStartFogColor = engine::RenderSettings::Get().fogColor;
        animationOverEnd = false;
    }
    void OnUpdate() override {
        // The first update only sets the scene; the fading starts with the second.
        if (!std::exchange(isStarted, true)) {
            TriggerManager::Instance().DoScriptTrigger(_data->sceneObjId);
            ShowEffect(ShroudEffect, {});
            // The density that DarkenFog() changes counts in the exponential modes; linear fog
            // goes by distances instead.
            engine::RenderSettings::Get().fogMode = engine::FogMode::ExponentialSquared;
            spellFinished = true;
            return;
        }
        DarkenFog(mStartFogColor, mTime / FogFadeTime);
        // Tested after the fog is drawn and before the clock moves on, so the use can't end short
        // of full darkness. With updates of 0.5 seconds the shares are 0, 0.25, 0.5, 0.75 and 1,
        // and the last of them finishes it.
        isFinished = mTime >= FogFadeTime;
        mTime += DeltaTime();
    }

    StateValueChanger shroud_; // lasts from one skill to the other, and counts once however often it is cast
    base::Color mStartFogColor;
    float mTime = 0;
};

struct SkillAnYingEndData : LocalLogicData {
    std::string panxuanAction;
    float miwuTime = 0;         // the share of the landing from which the fog clears
    std::string jiangluoAction; // the landing
    Float3 neiquanPos;          // the middle of the circle that it strikes
    float radius = 0;
    int yujingEffectID = 0; // warns of it
    float fireTime = 0, hitDistance = 0;
    int miwuEffectID = 0, sceneObjId = 0;
    float distancePer = 0, moveTime = 0;
    std::string chaofengAction; // the taunt

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("panxuanAction", panxuanAction);
        v("miwuTime", miwuTime);
        v("jiangluoAction", jiangluoAction);
        v("neiquanPos", neiquanPos);
        v("radius", radius);
        v("yujingEffectID", yujingEffectID);
        v("fireTime", fireTime);
        v("hitDistance", hitDistance);
        v("miwuEffectID", miwuEffectID);
        v("sceneObjId", sceneObjId);
        v("distancePer", distancePer);
        v("moveTime", moveTime);
        v("chaofengAction", chaofengAction);
    }
};

/// Lands, knocks down everybody in a circle, clears the fog and taunts. The trigger fires once all are up again. The
/// use lasts until then, and until the fog is clear; its caster is free from the fire on.
class SkillAnYingEnd : public WithRow<SkillAnYingEndData, Skill> {
    enum Step { Landing, Taunting, Settling };

    void Active() override {
        Skill::Active();
        mStartOpen = mStartSet = false;
        mTime = 0;
        animationOverEnd = false;
        Cast(_data->jiangluoAction).AutoFire().FireAt(_data->fireTime).OnFire(&SkillAnYingEnd::OnHandleFire).Start();
        // The warning fades with the use if that ends before the fire; otherwise OnHandleFire()
        // ends it sooner.
        mYujingEffectid = FadeAtEnd(ShowEffect(_data->yujingEffectID, Vec3(_data->neiquanPos)));
    }
    void OnUpdate() override {
        if (state != Settling && Spell().Enable()) Spell().Update();
        // miwuTime is compared with the progress of the clip, not with seconds: 0.6 starts the
        // clearing at 60% of the landing.
        if (state == Landing && ClipProgress(*_role) >= _data->miwuTime) mStartSet = true;
        // A shroud that is cast anew darkens the fog itself, so the clearing gives way to it. That
        // also lets this use finish, since it no longer waits for a clear fog.
        if (state == Settling) ForEachShroud([this](const Skill& next) { mStartSet = mStartSet && !next.IsRunning(); });
        if (mStartSet) ClearFog();
        // Only a fire that found somebody makes the trigger due, so an empty list of targets
        // doesn't set it off.
        if (mStartOpen && std::ranges::none_of(mTargets, IsDown)) FireTrigger();
        // The role may have fallen back into a clip that never ends.
        const bool isOver = Spell().AnimationOver() || (spellFinished && _role->Animation().CurrentLoop());
        if (state == Landing && isOver) {
            state = Taunting;
            // Makes sure that the clearing begins even if the landing ended short of miwuTime.
            // Where the fog is clear already, mTime is past the fade and the next ClearFog() stops
            // at once.
            mStartSet = true;
            Cast(_data->chaofengAction).Start();
        } else if (state == Taunting && isOver) {
            state = Settling;
            // From here on the caster can be targeted and hurt again, though the fog may still be
            // clearing and the trigger still due.
            ForEachShroud([](SkillAnYingLongZhao& shroud) { shroud.Lift(); });
        }
        isFinished = state == Settling && !mStartSet && !mStartOpen;
    }
    /// He can be struck again while the fog clears.
    void OnBreak() override {
        Skill::OnBreak();
        if (state != Settling) return;
        // Jumps to the end of the fade, so that the single ClearFog() below does all the rest: the
        // share is 1 - 2 / 2 = 0, which gives the blue fog at its clear density, and the mode goes
        // back to linear.
        mTime = FogFadeTime;
        if (mStartSet) ClearFog();
        if (mStartOpen && !_role->IsRelease()) FireTrigger(); // it might bring monsters to a map that is cleared
    }

    void FireTrigger() {
        // Cleared before the script runs: if that breaks this use, OnBreak() finds nothing due and
        // doesn't fire the trigger twice.
        mStartOpen = false;
        TriggerManager::Instance().DoScriptTrigger(_data->sceneObjId);
    }

    template<class F>
    void ForEachShroud(F call) const {
        // Searches by class and not by ID, so it finds each shroud skill that the role owns,
        // whichever row it was made from.
        for (const auto& [skillID, instance] : _role->Skill()->SkillCollection())
            if (auto* shroud = dynamic_cast<SkillAnYingLongZhao*>(instance->OrignSkill())) call(*shroud);
    }

    static bool IsDown(const base::Ref<ITargetable>& target) {
        // A target that is gone, or that has no role, counts as standing; otherwise it would hold
        // the trigger back for good.
        const Role* role = target ? target->OwnerRole() : nullptr;
        return role && role->Behavior().IsState<HitDown>();
    }
    void ClearFog() {
        // Runs the fade backwards: 0.5 seconds in, the share is 0.75 and the density 0.04. It ends
        // in BlueFog and linear mode, whatever the fog was before the dark.
        DarkenFog(BlueFog, 1 - mTime / FogFadeTime);
        if (mTime >= FogFadeTime) {
            engine::RenderSettings::Get().fogMode = engine::FogMode::Linear;
            mStartSet = false;
        }
        mTime += DeltaTime();
    }
    void OnHandleFire() {
        EffectManager& effects = *Man::Effect();
        const Vec3 centre(_data->neiquanPos);
        spellFinished = true;
        EndEffect(mYujingEffectid);
        effects.DestroyEffect(effects.GetEffectByID(_data->miwuEffectID));
        // Found at the moment of the fire, so whoever has left the circle during the warning gets
        // away. The search can return the caster too, hence the next line.
        mTargets = TargetCollector::Instance().FindAreaTarget(centre, _data->radius);
        std::erase_if(mTargets, [this](const auto& target) { return target->OwnerRole() == _role.Get(); });
        if (mTargets.empty()) return;
        Battle::Harm(CreatSkillHarmInfo(), mTargets); // first: who lies on the ground takes no harm
        for (const auto& target : mTargets) {
            // Asked after the harm, which may have killed the target. Those skipped here stay in
            // mTargets, where IsDown() judges them like the others.
            Role* role = target && !target->IsDead() ? target->OwnerRole() : nullptr;
            if (!role || (role->QTE() && role->QTE()->IsQtingOrBeqting())) continue; // that would end the event
            // Throws the role away from the middle of the circle, along the ground.
            role->Behavior().Start<HitDown>(
                HitDown::CreatParam(_data->hitDistance, Horizontal(role->Position() - centre)));
        }
        // Set after the knockdowns, so that the check in OnUpdate() finds the targets lying and
        // waits for them.
        mStartOpen = true;
        effects.DestroyEffect(effects.GetEffectByID(ShroudEffect));
    }

    // Kept from the fire until the trigger goes off. The targets of an earlier use do no harm, as
    // mStartOpen is off until the list has been replaced.
    TargetList mTargets;
    int mYujingEffectid = -1;
    bool mStartOpen = false; // the trigger is due
    bool mStartSet = false;  // the fog is clearing
    // Seconds for which the fog has been clearing. ClearFog() alone moves it on, so it stands
    // still until mStartSet is on.
    float mTime = 0;
};

struct SkillMiWuZhiZhuaData : LocalLogicData {
    std::string animationName;
    int effectID = 0;
    float distance = 0;
    Float3 posOffset; // in the world

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("effectID", effectID);
        v("distance", distance);
        v("posOffset", posOffset);
    }
};

/// Puts a claw somewhere on a circle around the main player, turned to him.
class SkillMiWuZhiZhua : public WithRow<SkillMiWuZhiZhuaData, Skill> {
    void Active() override {
        Skill::Active();
        // All the work is done in this call, so the use is finished up front and each return below
        // is covered. The claw isn't tied to the end of the use and plays on by itself.
        SetFinished();
        const Role* player = Man::Roles()->Current();
        if (!player) return;
        const Vec3 outward = AnyDirection();
        // With the player at (10, 0, 5), a distance of 3, outward (1, 0, 0) and no offset, the
        // claw stands at (13, 0, 5) and faces (-1, 0, 0). An offset moves the claw but doesn't
        // change its facing.
        const Vec3 place = player->Position() + outward * _data->distance + Vec3(_data->posOffset);
        if (ShowEffect(_data->effectID, place, AnglesOf(-outward)) == EffectManager::INVALID)
            ClientLogic::Debug::LogError("no effect : ", _data->effectID);
    }
};

struct SkillMiWuZhiZhuaBlackData : WithFields<SkillOnceAttackData, SectorHit> {
    std::string idleAni, startFlyAni, flyAni;
    float flySpeed = 0, flyDis = 0;
    int hurtEffectID = 0; // on its head while it flies
    Float3 hurtPosOffset;
    int waringEffectID = 0;
    Float3 waringPosOffset;
    int markEffectID = 0;
    Float3 markPosOffset;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("idleAni", idleAni);
        v("startFlyAni", startFlyAni);
        v("flyAni", flyAni);
        v("flySpeed", flySpeed);
        v("flyDis", flyDis);
        v("hurtEffectID", hurtEffectID);
        v("hurtPosOffset", hurtPosOffset);
        v("waringEffectID", waringEffectID);
        v("waringPosOffset", waringPosOffset);
        v("markEffectID", markEffectID);
        v("markPosOffset", markPosOffset);
    }
};

/// Jumps to the far side of an arena around the origin, flies through its target, and ends in the middle.
class SkillMiWuZhiZhuaBlack : public WithRow<SkillMiWuZhiZhuaBlackData, Skill> {
    static constexpr float ArenaRadius = 28, LongestWait = 2, TouchRadius = 3;
    // PlayAni() moves the state on by one, so the order has to match that of the clips: idle,
    // take-off, flight. EndFly() sets Landed itself.
    enum Step { Ready, Waiting, TakingOff, Flying, Landed };

    void Active() override {
        Skill::Active();
        timeCount = 0;
    }
    void OnUpdate() override {
        timeCount += engine::Time::Delta();
        if (state == Ready) return ReadFly();
        Spell().Update();
        // The clock isn't restarted between clips, so LongestWait covers idling and take-off
        // together. If the idle clip ends at 1.2 seconds, a long take-off is cut short at 2.0.
        const bool hasWaited = _role->Animation().HasEnded() || timeCount >= LongestWait;
        if (state == Waiting && hasWaited)
            PlayAni(_data->startFlyAni);
        else if (state == TakingOff && hasWaited)
            Fly();
        else if (state == Flying)
            EndFly();
        else if (state == Landed)
            isFinished = true;
    }
    void OnBreak() override {
        Skill::OnBreak();
        Spell().DeActive();
    }

    RoleActionRushMove& Move() const { return _role->GetAction<RoleActionRushMove>(); }
    void PlayAni(const std::string& clip) {
        Cast(clip).AutoBack().Start();
        ++state;
    }
    void ReadFly() {
        // Comes before the check for a target, so that the state moves on without one too; the
        // role then flies from where it stands, with no warning shown.
        PlayAni(_data->idleAni);
        if (!currentTarget) return;
        const Vec3 target = currentTarget->Position();
        constexpr Vec3 startFlyPos[] = {
            {ArenaRadius, 0, 0}, {-ArenaRadius, 0, 0}, {0, 0, ArenaRadius}, {0, 0, -ArenaRadius}};
        // Of the four places it takes the one farthest from the target, the first of them if two
        // are equal. For a target at (10, 0, 0) the distances are 18, 38 and twice about 29.7, so
        // it starts from (-28, 0, 0).
        _role->SetPosition(
            *std::ranges::max_element(startFlyPos, {}, [&](Vec3 place) { return base::Distance(place, target); }));
        // Has to follow the move, as the direction depends on the new place. The angles and effect
        // positions below are read after both for the same reason.
        _role->LookAt(target);
        // The place and the facing come from the old target; from here on the skill's target is
        // the main player.
        SetTarget(Man::Roles()->Current(), {});
        const Vec3 angles = Angles();
        FadeAtEnd(ShowEffect(_data->waringEffectID, PointOf(*_role, _data->waringPosOffset), angles));
        FadeAtEnd(ShowEffect(_data->markEffectID, PointOf(*_role, _data->markPosOffset), angles));
    }
    void Fly() {
        PlayAni(_data->flyAni);
        RoleActionRushMove& move = Move();
        move.ClearTempData();
        move.SetMove(_data->flyDis, _data->flySpeed);
        // HitTaregt() gets the enemies that the rush touches on its way and harms them.
        move.SetCheck(CheckTargetType::Enemy, TouchRadius, 0, false, false, true,
                      Bind(&SkillMiWuZhiZhuaBlack::HitTaregt));
        move.Active();
        FadeAtEnd(_role->Body().BindEffect(_data->hurtEffectID, CHILD_EFFECT_POINT::HEAD, Vec3(_data->hurtPosOffset)));
    }
    void EndFly() {
        // The rush advances only through this call, so the flight lasts until the move itself
        // reports its end. The role is then put at the origin, and the use finishes in the next
        // update.
        Move().Update();
        if (!Move().IsFinished()) return;
        _role->SetPosition({});
        state = Landed;
    }
    void HitTaregt(const TargetList& targets) { Battle::Harm(CreatSkillHarmInfo(), targets); }

    float timeCount = 0; // since the use began
};

} // namespace

void RegisterFogSkills() {
    RegisterSkill<SkillAnYingLongZhao>("SkillAnYingLongZhao");
    RegisterSkill<SkillAnYingEnd>("SkillAnYingEnd");
    RegisterSkill<SkillMiWuZhiZhua>("SkillMiWuZhiZhua");
    RegisterSkill<SkillMiWuZhiZhuaBlack>("SkillMiWuZhiZhuaBlack");
}
