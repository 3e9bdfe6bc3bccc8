// The heroes' chains of blows, and their whirlwinds.

#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleWeapon.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

/// Plays all stages of its row, each from the back-swing of the one before. `state` is the present one.
class Combo : public SkillLogicBasePro {
protected:
    // Each use opens at clip 0 through Play directly and not through JumpToNext, so nothing that a
    // subclass hangs on a change of stage happens for the opening clip.
    void Active() override {
        SkillLogicBasePro::Active();
        Play(NextStage(0).Turning(*_baseLogicData).AtTarget(0));
    }

    /// Gives the present stage its fire.
    virtual void Arm(SpellStage& stage) = 0;
    // Moves on by one clip. The second argument tells NextStage whether this is the last: in a row
    // of three clips it is false for state 1 and true for state 2. It is virtual, so a subclass
    // can add to each change of stage, and Play's binding reaches the override.
    virtual void JumpToNext() {
        ++state;
        Play(NextStage(state, state == std::ssize(_baseLogicData->animationName) - 1));
    }

private:
    // On the last clip neither way on is bound, and so the chain ends there. On the others both
    // lead to JumpToNext.
    void Play(SpellStage stage) {
        // In a long frame a clip ends before its back-swing is noticed.
        if (!isLastAction) stage.Then(&Combo::JumpToNext)->OnFree = Bind(&Combo::JumpToNext);
        // Arm runs before Start, so the fire handler is in place when the clip begins.
        Arm(stage.AutoBack());
        stage.Start();
    }
};

struct SkillWHLZhiLiData : SkillLogicBaseData {
    int addBuffID = 0; // at each change of stage

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("addBuffID", addBuffID);
    }
};

/// Winds up, and then strikes as each clip begins; the last blow has the second hit of the row.
class SkillWHLZhiLi final : public WithRow<SkillWHLZhiLiData, Combo> {
    void Arm(SpellStage& stage) override {
        // The same index picks both the harm values and the sector. In a row of three clips, state
        // 0 strikes nobody, state 1 strikes with hit 0 and state 2 with hit 1. The handler copies
        // the index, so a later change of state can't alter a blow that is already armed.
        const int hit = isLastAction ? 1 : 0;
        if (state > 0) stage.OnFire([this, hit] { Battle::Harm(CreatSkillHarmInfo(hit, hit), EnemiesInSector(hit)); });
    }

    // The caster gets the buff after the next clip has been started. Active doesn't come through
    // here, so a row of three clips gives it twice: on entering state 1 and on entering state 2.
    void JumpToNext() override {
        Combo::JumpToNext();
        if (_data->addBuffID > 0) AddBuff(_data->addBuffID, {_role});
    }
};

struct SkillWHLZhiLiR2Data : SkillLogicBaseData {
    int debuffID = 0; // of the small bullets
    // The first and last groups belong to FireSmall and FireBig: each has its own bullet, body
    // point and offset.
    int weaponEffectID = 0, bindEffectID = 0, bindType = 0, firstBulletID = 0, firstFireBindType = 0;
    Float3 firstFirePosOffset;
    int lastBulletID = 0, lastFireBindType = 0;
    Float3 lastFirePosOffset;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("debuffID", debuffID);
        v("weaponEffectID", weaponEffectID);
        v("bindEffectID", bindEffectID);
        v("bindType", bindType);
        v("firstBulletID", firstBulletID);
        v("firstFireBindType", firstFireBindType);
        v("firstFirePosOffset", firstFirePosOffset);
        v("lastBulletID", lastBulletID);
        v("lastFireBindType", lastFireBindType);
        v("lastFirePosOffset", lastFirePosOffset);
    }
};

/// Swaps its weapon for an effect, then throws small bullets and at last a big one.
class SkillWHLZhiLiR2 final : public WithRow<SkillWHLZhiLiR2Data, Combo> {
    void Arm(SpellStage& stage) override {
        using Self = SkillWHLZhiLiR2;
        // State 0 is tested first, so the opening clip makes the swap whatever isLastAction says.
        // With four clips, state 0 swaps the weapon, states 1 and 2 throw small bullets and state
        // 3 throws the big one.
        stage.AutoFire().OnFire(state == 0     ? &Self::CreatStartEffect
                                : isLastAction ? &Self::FireBig
                                               : &Self::FireSmall);
    }

    void CreatStartEffect() {
        // Ends what an earlier call may have left. Otherwise the new ids would overwrite the old
        // ones, and those effects could no longer be ended from here.
        DestroyStartEffect();
        base::Deref(_role->Ele<RoleWeapon>(), "weapon").ActiveRender(false);
        // Set as soon as the weapon is hidden and before the effects are bound, so that
        // DestroyStartEffect shows the weapon again even if a binding below doesn't come about.
        startEffectCreated = true;
        weaponid =
            _role->Body().BindEffect(_data->weaponEffectID, _role->Body().GetArmTrans(CHILD_ARM_POINT::RIGHT_HAND));
        bindEffectid = BindEffect(*_role, _data->bindEffectID, {_data->bindType});
    }

    void DestroyStartEffect() {
        // The exchange lets one call undo one swap; further calls, or calls without a swap, do
        // nothing.
        if (!std::exchange(startEffectCreated, false)) return;
        // The role may be gone by the time of OnDestroy, or have no weapon. The effects are ended
        // all the same.
        if (auto* weapon = _role ? _role->Ele<RoleWeapon>() : nullptr) weapon->ActiveRender(true);
        EndEffect(weaponid);
        EndEffect(bindEffectid);
    }

    void FireSmall() {
        HarmInfo::Ptr harm = CreatSkillHarmInfo(0, 0);
        // Only the small bullets carry the debuff, with the values of hit 0; the big one has hit 1
        // and no buff attached here.
        harm->attachBuff = {CreatBuffInfo(_data->debuffID)};
        Shoot(_data->firstBulletID, FirePoint(_data->firstFireBindType, _data->firstFirePosOffset), Angles(),
              std::move(harm));
    }

    void FireBig() {
        Shoot(_data->lastBulletID, FirePoint(_data->lastFireBindType, _data->lastFirePosOffset), Angles(),
              CreatSkillHarmInfo(1, 1));
    }

    // The swap is undone at the end of the animation and again on destruction, so the weapon comes
    // back whichever is first. The later of the two finds the flag already down.
    void OnAnimationSpellEnd() override {
        Combo::OnAnimationSpellEnd();
        DestroyStartEffect();
    }
    void OnDestroy() override {
        Combo::OnDestroy();
        DestroyStartEffect();
    }

    int bindEffectid = -1, weaponid = -1;
    bool startEffectCreated = false;
};

struct WhirlwindData : SkillLogicBaseData {
    // harmRate is the time between two strikes and not their number in a second: a smaller value
    // strikes more often. At 0.5, a spellTime of 5 has room for about ten strikes.
    float spellTime = 0, moveSpeed = 0, harmRate = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("spellTime", spellTime);
        v("moveSpeed", moveSpeed);
        v("harmRate", harmRate);
    }
};

/// Spins for a time, beyond being staggered, and strikes all around while it walks or chases.
class Whirlwind : public WithRow<WhirlwindData, SkillLogicBasePro> {
protected:
    void Active() override {
        SkillLogicBasePro::Active();
        // The distance given to the move is four fifths of the reach of the strikes: 4 for a reach
        // of 5.
        OpenMove(AttackRange(0) * 0.8f, _data->moveSpeed, 0);
        After(_data->spellTime, [this] { isFinished = true; });
        RaiseStates({RoleStateValue::BaTi});
        LastStage(0).Start();
        // OnHarm is bound as a virtual method, so a variant changes the strike by overriding it
        // and needs no timer of its own for that.
        Repeat(_data->harmRate, 0, Bind(&Whirlwind::OnHarm));
    }

    // The position is read anew at each strike, so the circle goes along with the caster.
    virtual void OnHarm() { Battle::Harm(CreatSkillHarmInfo(0), EnemiesAround(Position(), AttackRange(0))); }
};

// The plain whirlwind: it adds neither fields nor behaviour, but has a row type of its own.
struct SkillDaFengCheData : WhirlwindData {};
class SkillDaFengChe final : public WithRow<SkillDaFengCheData, Whirlwind> {};

struct SkillXuanFengR1Data : WhirlwindData {
    int areaID = 0;
    // The time between two tries to place an area, and the distance that must lie between one area
    // and the next.
    float areaCreatRate = 0, areaCreatMinLength = 0;

    template<class V>
    void Fields(V& v) {
        WhirlwindData::Fields(v);
        v("areaID", areaID);
        v("areaCreatRate", areaCreatRate);
        v("areaCreatMinLength", areaCreatMinLength);
    }
};

/// A whirlwind that leaves harmful areas along its way.
class SkillXuanFengR1 final : public WithRow<SkillXuanFengR1Data, Whirlwind> {
    void Active() override {
        Whirlwind::Active();
        // Forgets the place from an earlier use, or the first area of this one might be held back
        // for being too near to it.
        lastCreatPos.reset();
        if (enable) Repeat(_data->areaCreatRate, 0, Bind(&SkillXuanFengR1::CreatArea));
    }

    void CreatArea() {
        // Measures the straight way from the last area, without height. A try that fails leaves
        // lastCreatPos alone, so short steps add up: with a least length of 2 and steps of 0.8 in
        // one direction, the tries at 0.8 and 1.6 place nothing and the one at 2.4 does.
        if (lastCreatPos && Horizontal(Position() - *lastCreatPos).Length() < _data->areaCreatMinLength) return;
        lastCreatPos = Position();
        Shoot(_data->areaID, Position(), {}, CreatSkillHarmInfo());
    }

    // Empty until the first area of a use, which is therefore placed without a test of distance.
    std::optional<Vec3> lastCreatPos;
};

struct SkillXuanFengR2Data : WhirlwindData {
    int friendBuffID = 0;

    template<class V>
    void Fields(V& v) {
        WhirlwindData::Fields(v);
        v("friendBuffID", friendBuffID);
    }
};

/// Each strike buffs the caster and all its friends, wherever they are.
class SkillXuanFengR2 final : public WithRow<SkillXuanFengR2Data, Whirlwind> {
    // The buff doesn't depend on the strike having hit anybody.
    void OnHarm() override {
        Whirlwind::OnHarm();
        AddBuff(_data->friendBuffID, AllFriendsAndSelf());
    }
};

} // namespace

// The classes above sit in an unnamed namespace, so code elsewhere can reach them only by way of
// these registrations.
void RegisterComboSkills() {
    RegisterSkill<SkillWHLZhiLi>("SkillWHLZhiLi");
    RegisterSkill<SkillWHLZhiLiR2>("SkillWHLZhiLiR2");
    RegisterSkill<SkillDaFengChe>("SkillDaFengChe");
    RegisterSkill<SkillXuanFengR1>("SkillXuanFengR1");
    RegisterSkill<SkillXuanFengR2>("SkillXuanFengR2");
}
