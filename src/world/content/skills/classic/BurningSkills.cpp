// Skills that go on burning what is in front of their caster.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Visuals.h"
#include "world/motion/RoleActionTurns.h"
#include "world/motion/RoleActionWalks.h"
#include "world/roles/Role.h"

using base::Vec3;

namespace {

/// An effect on a role and a sound that go on until they are put out.
class Blaze {
public:
    // Light() overwrites the handles without ending what they stood for, so PutOut() has to come
    // between two calls. A sound ID of 0 makes a silent blaze: no player is created and player_
    // stays as it was.
    void Light(Role& role, int effectUniqueID, int soundID) {
        effect_ = effectUniqueID;
        if (soundID == 0) return;
        player_ = Man::Media()->CreateFadeSoundPlayer(SOUND_TYPE::FX, soundID, 1, true, true, true);
        if (SoundPlayerPro* player = Man::Media()->GetFadeSoundPlayer(player_)) {
            player->SetFollowParent(role.GetFeetTrans());
            player->PlayByPlayID(soundID, 0);
        }
    }
    void PutOut() {
        // Both handles are swapped for -1 as they are used, so a second PutOut() can't end the
        // same effect or sound again.
        EndEffect(std::exchange(effect_, -1), false);
        if (SoundPlayerPro* player = Man::Media()->GetFadeSoundPlayer(std::exchange(player_, -1))) player->Stop();
    }

private:
    int effect_ = -1, player_ = -1;
};

void GoOnPlaying(Role& role, const std::string& clip) { role.Animation().PlayAnimation(clip, 0.1f, 1, false); }

struct SkillArsonfeastData : LocalLogicData {
    float ContinusTime = 0, MoveSpeed = 0;
    std::string moveAnimName, idleAnimName;
    int effectID = 0, effectBindType = 0;
    Float3 effectOffset, effectRotOffset;
    int soundID = 0;
    float loseDist = 0; // beyond the radius it takes up the chase again
    // findRadius serves twice: as the reach of the burn and, less StopMargin, as the distance at
    // which the chase stops.
    float findRadius = 0, findAngle = 0, harmInterval = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        // The strings are the names that the visitor sees, whatever their spelling, so they have
        // to stay when a member is renamed.
        v("ContinusTime", ContinusTime);
        v("MoveSpeed", MoveSpeed);
        v("moveAnimName", moveAnimName);
        v("idleAnimName", idleAnimName);
        v("effectID", effectID);
        v("effectBindType", effectBindType);
        v("effectOffset", effectOffset);
        v("effectRotOffset", effectRotOffset);
        v("soundID", soundID);
        v("loseDist", loseDist);
        v("findRadius", findRadius);
        v("findAngle", findAngle);
        v("harmInterval", harmInterval);
    }
};

/// Chases its target in flames for a time.
class SkillArsonfeast : public WithRow<SkillArsonfeastData, Skill> {
    static constexpr float TurnAtOnce = 1000, StopMargin = 0.1f;
    enum Step { Chasing, Standing };

    void Active() override {
        Skill::Active();
        if (!currentTarget) return SetFinished();
        _Expire = Time() + _data->ContinusTime;
        // The first burn is due at once, but OnUpdate() asks for a later time than this, so it
        // falls in the first update whose clock has moved on.
        _NextHurtExpire = Time();
        blaze_.Light(
            *_role,
            BindEffect(*_role, _data->effectID, {_data->effectBindType, _data->effectOffset, _data->effectRotOffset}),
            _data->soundID);
        // Registered only after the blaze is lit, so a use that ended above for want of a target
        // has nothing to undo. The role may be gone by the time this runs, and Walk() needs it.
        AtEnd([this] {
            blaze_.PutOut();
            if (_role) Walk().DeActive();
        });
        RoleActionPathMove& walk = Walk();
        walk.ClearTempData();
        walk.SetTarget({}, currentTarget->GetTargetTrans());
        walk.speed = _data->MoveSpeed;
        walk.SetRotateSpeed(TurnAtOnce);
        walk.animationName = _data->moveAnimName;
        walk.Active();
    }
    void OnUpdate() override {
        if (!currentTarget || currentTarget->IsDead() || Time() > _Expire) return SetFinished();
        const float distance = GroundGap(Position(), *currentTarget);
        // Stopping and starting lie apart, so a target at the edge doesn't make it flicker between
        // the two. With findRadius 5 and loseDist 2 it stops below 4.9 and sets off again beyond
        // 7; in between it goes on with what it was doing. Active() alone is called here, which
        // relies on the settings made at the start of the use.
        if (state == Standing && distance > _data->findRadius + _data->loseDist) {
            Walk().Active();
            state = Chasing;
        }
        if (state == Chasing) Chase(distance);
        // It burns in both steps, while chasing as well as standing. The next burn is counted from
        // this update and not from when it was due, so a slow frame is not made up for: due at
        // 10.0 and dealt at 10.1, an interval of 0.5 puts the next after 10.6.
        if (Time() <= _NextHurtExpire) return;
        _NextHurtExpire = Time() + _data->harmInterval;
        HurtEach(EnemiesAhead(_data->findRadius, _data->findAngle), [this] { return CreatSkillHarmInfo(); });
    }

    RoleActionPathMove& Walk() const { return _role->GetAction<RoleActionPathMove>(); }
    // The walk moves only through the Update() made here. Once the target is near enough, the walk
    // is switched off and the idle clip takes over from the walking one.
    void Chase(float distance) {
        if (Walk().Enable()) Walk().Update();
        if (distance >= _data->findRadius - StopMargin) return;
        state = Standing;
        Walk().DeActive();
        GoOnPlaying(*_role, _data->idleAnimName);
    }

    Blaze blaze_;
    float _Expire = 0, _NextHurtExpire = 0;
};

/// Its times are seconds.
struct FlameData : LocalLogicData {
    std::string LiftUpClipName;
    int LiftUpEffectID = 0, LiftUpSoundID = 0;
    std::string IdleClipName;
    float IdleTime = 0; // twice: with the effect of the lift-up, and without
    int FlameSoundID = 0, FlameEffectID = 0, FlameEffectBindType = 0;
    Float3 FlameEffectOffset, FlameEffectRotOffset;
    float WaitFlameTime = 0; // from the fire to its first burn
    float FlameDistance = 0; // a target that is nearer escapes it
    // MinFlameTime and MaxFlameTime count from the lighting of the fire, so WaitFlameTime is part
    // of them. With 2 and 6, a target that is near at 1 second lets the breath end at 2; one that
    // stays away ends it at 6.
    float RotateSpeed = 0, MinFlameTime = 0, MaxFlameTime = 0, FindRadius = 0, FindAngle = 0, HarmInterval = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("LiftUpClipName", LiftUpClipName);
        v("LiftUpEffectID", LiftUpEffectID);
        v("LiftUpSoundID", LiftUpSoundID);
        v("IdleClipName", IdleClipName);
        v("IdleTime", IdleTime);
        v("FlameSoundID", FlameSoundID);
        v("FlameEffectID", FlameEffectID);
        v("FlameEffectBindType", FlameEffectBindType);
        v("FlameEffectOffset", FlameEffectOffset);
        v("FlameEffectRotOffset", FlameEffectRotOffset);
        v("WaitFlameTime", WaitFlameTime);
        v("FlameDistance", FlameDistance);
        v("RotateSpeed", RotateSpeed);
        v("MinFlameTime", MinFlameTime);
        v("MaxFlameTime", MaxFlameTime);
        v("FindRadius", FindRadius);
        v("FindAngle", FindAngle);
        v("HarmInterval", HarmInterval);
    }
};
struct SkillFlameData : WithFields<FlameData, HitSettings> {};

/// Rears up, then breathes fire after its target until that comes near.
class SkillFlame : public WithRow<SkillFlameData, Skill> {
    // The order matters, since OnUpdate() moves on with state++. Each step but the last is a wait,
    // and its case runs when that wait is over.
    enum Step { Lifting, Idling, Igniting, Waiting, Breathing };

    void Active() override {
        Skill::Active();
        if (!currentTarget) return SetFinished();
        _Expire = Time() + _role->Animation().GetAnimationLength(_data->LiftUpClipName);
        GoOnPlaying(*_role, _data->LiftUpClipName);
        blaze_.Light(*_role, _role->Body().BindEffect(_data->LiftUpEffectID, CHILD_EFFECT_POINT::TOP),
                     _data->LiftUpSoundID);
        // Breathe() sets the turn up only if it finds it switched off. One left on from before
        // would keep its old speed and target.
        Turn().DeActive();
        AtEnd([this] {
            blaze_.PutOut();
            if (_role) Turn().DeActive();
        });
    }
    void OnUpdate() override {
        if (!currentTarget || currentTarget->IsDead()) return SetFinished();
        if (state == Breathing) return Breathe();
        if (Time() < _Expire) return;
        // With a lift-up clip of 1.5 seconds, IdleTime 0.5 and WaitFlameTime 0.3, the idle clip
        // starts at 1.5, the first effect goes out at 2.0, the fire is lit at 2.5 and breathing
        // begins from 2.8. Waiting has no case: its end only moves the state on.
        switch (state++) {
        case Lifting:
            _Expire = Time() + _data->IdleTime;
            return GoOnPlaying(*_role, _data->IdleClipName);
        case Idling:
            _Expire = Time() + _data->IdleTime;
            return blaze_.PutOut();
        case Igniting:
            blaze_.Light(
                *_role,
                BindEffect(*_role, _data->FlameEffectID,
                           {_data->FlameEffectBindType, _data->FlameEffectOffset, _data->FlameEffectRotOffset}),
                _data->FlameSoundID);
            _Expire = Time() + _data->WaitFlameTime;
            litAt_ = Time();
        }
    }

    RoleActionSpeedRotate& Turn() const { return _role->GetAction<RoleActionSpeedRotate>(); }
    void Breathe() {
        TransformObject* aim = currentTarget->GetTargetTrans();
        // A target without a transform is measured by its own position.
        const bool isNear =
            base::Distance(Position(), aim ? aim->Position() : currentTarget->Position()) < _data->FlameDistance;
        const float burning = Time() - litAt_;
        if ((isNear && burning >= _data->MinFlameTime) || burning >= _data->MaxFlameTime) return SetFinished();
        RoleActionSpeedRotate& turn = Turn();
        // While the target is near, this return skips the burn as well as the turn, for every
        // enemy ahead.
        if (isNear) return turn.DeActive();
        // The update that switches the turn on deals no harm; burning starts with the next. The
        // same happens when a target that had come near moves away again.
        if (!turn.Enable()) {
            turn.ClearTempData();
            turn.SetRotateSpeed(_data->RotateSpeed);
            turn.targetTrans = aim;
            turn.Active();
        } else if (Time() > _NextHurtExpire) {
            _NextHurtExpire = Time() + _data->HarmInterval;
            Battle::Harm(CreatSkillHarmInfo(*_data), EnemiesAhead(_data->FindRadius, _data->FindAngle));
        }
        // Asked again after the harm, so that a use which has ended meanwhile no longer turns its
        // caster.
        if (enable) Turn().Update();
    }

    Blaze blaze_; // of the lifting, then of the breath
    float _Expire = 0, litAt_ = 0, _NextHurtExpire = 0;
};

} // namespace

// The classes above are local to their source, so this function is what makes them known to the
// rest of the program.
void RegisterBurningSkills() {
    RegisterSkill<SkillArsonfeast>("SkillArsonfeast");
    RegisterSkill<SkillFlame>("SkillFlame");
}
