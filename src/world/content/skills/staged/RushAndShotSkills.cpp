// A rush that gathers the enemies, blows in place, a step back, and a row of shots.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/areas/MagicLine.h"

using base::Vec3;

namespace {

// Plays a fixed row of stages, rush, blows, step back and shots, where OnUpdate starts the next
// one when StepCast reports that the last is over. The stages call back into RushFire, Blow and
// Shot, and these deal their harm through the virtual Harm, with an index that picks the sector,
// the harm, the effect and the buff. The derived skill changes only the shots: it overrides
// SetShotAction and Harm and shares the id of the latest shot effect. Two counters keep the shots
// begun apart from those fired.
struct SkillGaoNengSheJiData : SkillLogicBaseData {
    float rushDistance = 0; // without a target
    float rushSpeed = 0;
    float rushFireTime = 0, rushStartTime = 0, rushEndTime = 0;
    float dragRadius = 0;
    Float3 hitPosOffset;  // where they are dragged to,
    float halfLength = 0; // give or take this
    float rushCamTime = 0, rushCamStayTime = 0, CamRadialBlurStrength = 0, zoomStrength = 0;
    std::vector<float> hitTime; // of the blows
    int hitEffectID = 0;
    Float3 hitEffectOffset, hitEffectRot;
    int shotEffectBindType = 0; // above 0 a point of the body
    int shotEffectID = 0;
    std::vector<Float3> shotEffectOffset, shotEffectRot; // the second has an entry for each shot
    // Lists shorter than the number of hits are allowed: Harm reads 0 for what is missing.
    std::vector<int> hurtEffectID, buffID;               // by hit, as far as they go

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("rushDistance", rushDistance);
        v("rushSpeed", rushSpeed);
        v("rushFireTime", rushFireTime);
        v("rushStartTime", rushStartTime);
        v("rushEndTime", rushEndTime);
        v("dragRadius", dragRadius);
        v("hitPosOffset", hitPosOffset);
        v("halfLength", halfLength);
        v("rushCamTime", rushCamTime);
        v("rushCamStayTime", rushCamStayTime);
        v("CamRadialBlurStrength", CamRadialBlurStrength);
        v("zoomStrength", zoomStrength);
        v("hitTime", hitTime, base::StoredArray());
        v("hitEffectID", hitEffectID);
        v("hitEffectOffset", hitEffectOffset);
        v("hitEffectRot", hitEffectRot);
        v("shotEffectBindType", shotEffectBindType);
        v("shotEffectID", shotEffectID);
        v("shotEffectOffset", shotEffectOffset, base::StoredArray());
        v("shotEffectRot", shotEffectRot, base::StoredArray());
        v("hurtEffectID", hurtEffectID, base::StoredArray());
        v("buffID", buffID, base::StoredArray());
    }
};

class SkillGaoNengSheJi : public WithRow<SkillGaoNengSheJiData, StagedSkill> {
protected:
    // Serve both as values of state and as numbers for Stage, so their order must match the order
    // of the stages in the data.
    enum { Rushing, Striking, SteppingBack, Shooting }; // the stages of the row
    // Index the sectors, the harm infos and the lists hurtEffectID and buffID. The derived skill
    // also uses the harm at ShotHit + 1.
    enum { RushHit, BlowHit, ShotHit };

    /// Whom it has hit.
    virtual TargetList Harm(int index) {
        // With two entries in the list, index 2 gives 0 instead of reading past the end.
        const auto entry = [index](const std::vector<int>& ids) {
            return index < std::ssize(ids) ? base::At(ids, index) : 0;
        };
        // Collected once, before any harm, so that harm, buff and the caller's list all concern
        // the same targets.
        const TargetList targets = EnemiesInSector(index, UsualBand);
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(index);
        // An entry of 0 leaves the hit effect that the harm brought along.
        if (entry(_data->hurtEffectID) != 0) harm->hitEffectID = entry(_data->hurtEffectID);
        Battle::Harm(harm, targets);
        AddBuff(entry(_data->buffID), targets);
        return targets;
    }

    // Called anew for every shot, as each one plays the same stage again. An override should build
    // on this one, or Shot is not called.
    virtual SpellStage SetShotAction() { return Stage(Shooting).AutoFire().OnFire(&SkillGaoNengSheJi::Shot); }

    // Belongs to the latest shot only, since Shot overwrites it.
    int mShotEffectid = EffectManager::INVALID;

private:
    void Active() override {
        StagedSkill::Active();
        mShotIndex = mShotCount = 0;
        // Stops the rush at the edge of the target and not at its centre: at a distance of 8 and a
        // target radius of 1 the way is 7.
        const float way = currentTarget
                              ? base::Distance(Position(), currentTarget->Position()) - currentTarget->GetTargetRadius()
                              : _data->rushDistance;
        const auto blur = [this] {
            Battle::StartRadialBlur(_role.Get(), _data->rushCamStayTime, _data->CamRadialBlurStrength);
        };
        SpellStage rush = TurningStage();
        rush.AutoFire().FireAt(_data->rushFireTime).OnFire(&SkillGaoNengSheJi::RushFire).At(_data->rushCamTime, blur);
        rush->SetCheck(CheckTargetType::None, _role->GetTargetRadius(), _role->GetTargetRadius(), true, false, true,
                       {});
        rush.Moving(way, _data->rushStartTime, _data->rushEndTime).AtTarget().Start();
        // Held for the rush only. OnUpdate takes these states back when it moves on to the blows.
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
    }

    // Does nothing until the running stage is over, then goes one step on. Each branch has to
    // start a stage or finish, or the skill would stand still.
    void OnUpdate() override {
        if (!StepCast()) return;
        if (state == Rushing) {
            ValueChanger.RecoverAllStateValue();
            SpellStage blows = Stage(++state);
            // One callback for each entry, all within a single stage, so the number of blows is
            // the length of hitTime.
            for (const float time : _data->hitTime) blows.At(time, &SkillGaoNengSheJi::Blow);
            blows.Start();
        } else if (state == Striking) {
            Stage(++state).Start();
            const int zoom = Battle::StartZoom(_role.Get(), _data->zoomStrength, 0.2f, engine::EaseType::easeOutCubic);
            // The handle is copied into the callback, so the zoom is ended without a field to keep
            // it in.
            AtEnd(Bind([this, zoom] { Battle::StopZoom(_role.Get(), zoom); }));
        } else if (state == SteppingBack || mShotCount < _data->shotEffectRot.size()) {
            // The step back always leads to a first shot, and the length of shotEffectRot decides
            // about the rest. With 3 entries the count goes to 1, 2 and 3, and the next time 3 < 3
            // fails and the skill ends.
            state = Shooting;
            ++mShotCount;
            SetShotAction().Start();
        } else {
            SetFinished();
        }
    }

    // The drag covers a circle round the caster and the harm a sector, so an enemy may be pulled
    // without being hit. A dragRadius of 0 leaves out the pull alone.
    void RushFire() {
        if (_data->dragRadius > 0)
            for (const auto& enemy : EnemiesAround(Position(), _data->dragRadius))
                if (enemy) Drag(*enemy);
        Harm(RushHit);
    }

    // Picks a random spot for each enemy in a square round the hit position, so they don't all end
    // on one point. A halfLength of 1 gives a square of 2 by 2, laid along the axes of the world,
    // at unchanged height.
    void Drag(ITargetable& enemy) const {
        constexpr int DragBuff = 1100301; // a row of the tables
        const float x = base::Random::Range(-_data->halfLength, _data->halfLength);
        const float z = base::Random::Range(-_data->halfLength, _data->halfLength);
        DragTo(PointOf(*_role, _data->hitPosOffset) + Vec3{x, 0, z}, {&enemy}, BuffInfo(DragBuff));
    }

    void Blow() {
        ShowEffect(_data->hitEffectID, Position() + Vec3(_data->hitEffectOffset), Angles() + Vec3(_data->hitEffectRot));
        Harm(BlowHit);
    }

    void Shot() {
        // A shot needs an entry in both lists. With 2 offsets and 3 rotations the third shot plays
        // its clip but is only logged, without effect or harm.
        if (mShotIndex >= std::min(_data->shotEffectOffset.size(), _data->shotEffectRot.size()))
            return ClientLogic::Debug::LogError("SkillGaoNengSheJi shotEffectOffset Error");
        const BodyPlace place{_data->shotEffectBindType, _data->shotEffectOffset[mShotIndex],
                              _data->shotEffectRot[mShotIndex]};
        // Moves on only after the entries for this shot have been read.
        ++mShotIndex;
        // A bound effect goes with the body, and the other kind is placed in the world from the
        // caster's present position and angles.
        mShotEffectid = place.bindType > 0 ? BindEffect(*_role, _data->shotEffectID, place)
                                           : ShowEffect(_data->shotEffectID, Position() + Vec3(place.offsetPos),
                                                        Angles() + Vec3(place.offsetRot));
        Harm(ShotHit);
    }

    std::size_t mShotIndex = 0, mShotCount = 0; // fired, and begun
};

struct SkillGaoNengSheJiJianSheData : SkillGaoNengSheJiData {
    int magicObjectID = 0;        // a MagicSputtering
    std::vector<int> jiansheBuff; // come with its harm

    template<class V>
    void Fields(V& v) {
        SkillGaoNengSheJiData::Fields(v);
        v("magicObjectID", magicObjectID);
        v("jiansheBuff", jiansheBuff, base::StoredArray());
    }
};

/// Each shot splashes on from those whom it hits, with the hit behind its own.
class SkillGaoNengSheJiJianShe final : public WithRow<SkillGaoNengSheJiJianSheData, SkillGaoNengSheJi> {
    // Keeps the stage of the base and adds one moment to it, at which the shot's effect is cut
    // loose from its parent. The effect is looked up by id because it may have ended by then.
    SpellStage SetShotAction() override {
        constexpr float LetsGo = 0.62f; // of the clip
        return SkillGaoNengSheJi::SetShotAction().At(LetsGo, [this] {
            if (EffectObject* effect = FindEffect(mShotEffectid)) effect->ClearParent();
        });
    }

    // Lets the base deal its harm first and starts one splash from each target that was hit. Rush
    // and blows pass through unchanged, as their index lies below ShotHit.
    TargetList Harm(int index) override {
        const TargetList targets = SkillGaoNengSheJi::Harm(index);
        if (index < ShotHit) return targets;
        // For a shot this is 2 + 1, the harm at index 3, so the skill needs a fourth one.
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(index + 1);
        // The buffs that came with the harm give way to those of the row, where entries of 0 are
        // skipped.
        harm->attachBuff.clear();
        for (const int buff : _data->jiansheBuff)
            if (buff != 0) harm->attachBuff.push_back(CreatBuffInfo(buff));
        for (const auto& target : targets) {
            if (!target) continue;
            auto* splash = Man::Magic()->CreatMagicObject<MagicSputtering>(_role.Get(), _data->magicObjectID,
                                                                           target->Position(), {});
            if (!splash) continue;
            // Each splash gets a copy of its own, so a change to one harm doesn't reach the
            // others.
            splash->SetHarmInfo(harm->Clone());
            splash->SetCurrentTarget(target);
        }
        return targets;
    }
};

} // namespace

void RegisterRushAndShotSkills() {
    RegisterSkill<SkillGaoNengSheJi>("SkillGaoNengSheJi");
    RegisterSkill<SkillGaoNengSheJiJianShe>("SkillGaoNengSheJiJianShe");
}
