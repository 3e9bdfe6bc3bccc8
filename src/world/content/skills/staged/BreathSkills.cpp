// What large monsters breathe: a spray of fire, and venom that stays in pools.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "engine/playback/Animator.h"
#include "engine/tween/TweenChain.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/LobbedPools.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/FightTools.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

// Two breath attacks that step through their states in OnUpdate. In the first the caster sprays by
// itself: a sphere is swept from its head again and again while an effect and a pair of wings play
// along. In the second the caster only gives the call, and another role, the dragon, does the
// spitting. The places are chosen when that scene starts, the globes are thrown at the dragon's
// fire moment, and the pools then harm at intervals until none is left. The camera flight is
// watched by a timer of its own, apart from the skill's updates.
constexpr int Head = static_cast<int>(CHILD_EFFECT_POINT::HEAD);

struct SkillPenHuoData : SkillLogicBaseData {
    int effectID = 0;
    float stayTime = 0, fireRate = 0;
    float radius = 0, distance = 0; // of the sphere, and of its way
    Float3 deltaVect, deltaRot;
    std::string spellName;
    float height = 0;                   // below the head
    int bindType = 0;                   // the point that holds the wings; -1 for none
    std::vector<std::string> animation; // of the wings: in the wind-up, and in the spray

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effectID", effectID);
        v("stayTime", stayTime);
        v("fireRate", fireRate);
        v("radius", radius);
        v("distance", distance);
        v("deltaVect", deltaVect);
        v("deltaRot", deltaRot);
        v("spellName", spellName);
        v("height", height);
        v("bindType", bindType);
        v("animation", animation, base::StoredArray());
    }
};

class SkillPenHuo final : public WithRow<SkillPenHuoData, StagedSkill> {
    // WindUp lasts as long as the opening cast and Starting for one update, so the spray clip
    // begins an update after the effect. The hits start together with the effect.
    enum { WindUp, Starting, Spraying };

    void Active() override {
        StagedSkill::Active();
        m_Time = mTimeCount = 0;
        TurningStage().AtTarget().Start();
        const RoleModelInfo* model = _data->bindType != -1 ? _role->Body().BodyInfo() : nullptr;
        // Each lookup passes null on to the next. A row with -1, a body without model info or a
        // point without an animator all leave mAnimator null, and the wing methods then do
        // nothing.
        const engine::Node* point =
            model ? model->GetEffectPoint(static_cast<CHILD_EFFECT_POINT>(_data->bindType)) : nullptr;
        mAnimator = point ? point->GetBelow<engine::Animator>(true) : nullptr;
        ShowWings(true);
        MoveWings(0);
    }

    void ShowWings(bool show) const {
        // Switches the parent of the animator's node, not the node itself.
        if (engine::Node* holder = mAnimator ? mAnimator->GetNode()->Parent() : nullptr) holder->SetActive(show);
    }
    void MoveWings(int phase) const {
        if (mAnimator) mAnimator->Play(base::At(_data->animation, phase));
    }

    void OnUpdate() override {
        if (state == WindUp) {
            if (!StepCast()) return;
            state = Starting;
            const int spray = BindEffect(*_role, _data->effectID, {Head, _data->deltaVect, _data->deltaRot});
            // Tied to the end of the use, so the effect goes however the spray ends.
            AtEnd([spray] { EndEffect(spray, false); });
        } else if (state == Starting) {
            state = Spraying;
            MoveWings(1);
            Cast(_data->spellName).AutoBack().AutoWait().Start();
        }
        // Tested before the time is added: with stayTime 1 and steps of 0.5, the updates at 0 and
        // 0.5 still spray, and the one at 1 finishes without a hit.
        if (mTimeCount >= _data->stayTime) return SetFinished();
        mTimeCount += DeltaTime();
        const bool isDue = m_Time == 0 || m_Time >= _data->fireRate;
        m_Time += DeltaTime() - (isDue ? _data->fireRate : 0);
        if (isDue) Hit();
    }

    void Hit() const {
        const TransformObject& head = _role->Body().GetEffectTransObj(CHILD_EFFECT_POINT::HEAD);
        // Start and direction come from the head point's own axes, so the sweep turns with the
        // head as the clip moves it. It starts height below the head and runs against the point's
        // right axis.
        Battle::Harm(CreatSkillHarmInfo(0),
                     FightTools::FindEnemyTargetBySphereCast(*_role, head.Position() - head.Up() * _data->height,
                                                             -head.Right(), _data->radius, _data->distance));
    }

    void TidyUp() override {
        if (mAnimator) mAnimator->Stop();
        // Must come before mAnimator is cleared, because ShowWings finds the holder through it.
        ShowWings(false);
        mAnimator = nullptr;
    }

    base::Ref<engine::Animator> mAnimator;
    float m_Time = 0, mTimeCount = 0; // since the last hit, and since the spray began
};

struct SkillPenTuDuYeData : SkillLogicBaseData {
    int dragonID = 0;
    std::string pendu; // its clip
    float fireTime = 0;
    int dragonSoundPlay = 0, dragonShakePlay = 0;
    int penduEffectID = 0; // at its head
    Float3 penduOffset, penduRot;
    int yujingEffectID = 0, areaNum = 0;
    float yujingTime = 0;
    int duyeEffectID = 0; // what flies
    Float3 duyeOffset;
    float speed = 0, angle = 0;
    int areaEffectID = 0; // the pool; with 0 there is none
    int baozhaEffectID = 0;
    // areaRadius serves three ends: the reach of a pool's harm, the least distance between random
    // places, and the margin they keep from the region's edge.
    float areaRadius = 0, duration = 0, deltaTime = 0;
    Float3 centerPos; // of the region that it falls on
    float radius = 0;
    int storyID = 0; // the flight of the camera
    float moveTime = 0;
    std::string cameraMsg, skillFinishMsg; // at its end, and when the last pool has dried

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("dragonID", dragonID);
        v("pendu", pendu);
        v("fireTime", fireTime);
        v("dragonSoundPlay", dragonSoundPlay);
        v("dragonShakePlay", dragonShakePlay);
        v("penduEffectID", penduEffectID);
        v("penduOffset", penduOffset);
        v("penduRot", penduRot);
        v("yujingEffectID", yujingEffectID);
        v("areaNum", areaNum);
        v("yujingTime", yujingTime);
        v("duyeEffectID", duyeEffectID);
        v("duyeOffset", duyeOffset);
        v("speed", speed);
        v("angle", angle);
        v("areaEffectID", areaEffectID);
        v("baozhaEffectID", baozhaEffectID);
        v("areaRadius", areaRadius);
        v("duration", duration);
        v("deltaTime", deltaTime);
        v("centerPos", centerPos);
        v("radius", radius);
        v("storyID", storyID);
        v("moveTime", moveTime);
        v("cameraMsg", cameraMsg);
        v("skillFinishMsg", skillFinishMsg);
    }
};

/// At the caster's call a dragon spits on its enemies, while the camera flies and the player can only watch.
class SkillPenTuDuYe final : public WithRow<SkillPenTuDuYeData, StagedSkill> {
    // Calling is the caster's own cast, Spitting the dragon's clip up to its fire moment, Falling
    // the time of globes and pools, and Dry the end.
    enum { Calling, Spitting, Falling, Dry };
    static constexpr float Gravity = 10;

    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        mDeltaTime = 0;
        isDragonBusy = false;
        // Looked up anew for each use. It may find nobody, which StartScene handles.
        mDragon = Man::Roles()->FindRoleByStaticID(_data->dragonID);
        TurningStage().Start();
    }

    void OnUpdate() override {
        if (state == Calling) return StepCast() ? StartScene() : void();
        if (state == Falling) DuyeFallDown();
        if (enable && isDragonBusy) StepDragon();
    }

    // After the call the dragon and the pools carry the skill, so the end of the caster's cast no
    // longer ends it.
    bool OutlastsCast() override { return state != Calling; }

    void StartScene() {
        // Left before WatchFlight, so without a dragon the player's input is never taken away.
        if (!mDragon) return SetFinished();
        state = Spitting;
        isDragonBusy = true;
        WatchFlight();
        // The stage belongs to this skill but plays on the dragon, and StepDragon steps its clip.
        SpellStage spit(*this, CastOn(*mDragon, _data->pendu));
        spit->SetEffect(0, _data->dragonSoundPlay, _data->dragonShakePlay, 0);
        spit.AutoFire().FireAt(_data->fireTime).OnFire(InThisUse([this] { OnFireHandle(); })).Start();
        Cast("idle").Start();
        // The places are those of this moment. Enemies who move before the spit can get out of
        // them.
        GetPoisonArea();
    }

    /// The camera lands and the player gets his input back whatever becomes of the caster meanwhile.
    void WatchFlight() {
        Player::SetFightInput(false);
        // The flight and the message are copied into the timer's callback, which therefore needs
        // nothing from the skill. Only endCast touches it, and that is bound to this use.
        const auto land = [flight = FlyCamera(_data->storyID), message = _data->cameraMsg,
                           endCast = InThisUse([this] { spellFinished = true; })](Utils::Timer& watch) {
            // Without a flight this test fails at the first tick, and the input comes back at
            // once.
            if (flight && flight->IsPlaying()) return;
            watch.Cleanup();
            Player::SetFightInput(true);
            endCast();
            if (!flight || !flight->IsDestroyed()) SendUnlessZero(message); // else the map was left
        };
        Utils::UpdateTimer::Create(land);
    }

    void StepDragon() {
        // A dragon that is dead or gone skips its clip and falls through to the lines that release
        // the scene.
        if (mDragon && !mDragon->IsDead()) {
            auto& spell = mDragon->GetAction<RoleActionSpellAnimation>();
            spell.Update();
            if (!spell.AnimationOver()) return;
            CastOn(*mDragon, "idle").Active();
        }
        isDragonBusy = false;
        // Still Spitting means that OnFireHandle has not run. In Falling with nothing thrown, the
        // next DuyeFallDown finds no pools and finishes the use, which would otherwise wait for
        // ever.
        if (state == Spitting) state = Falling; // nothing will come of it
    }

    /// At the feet of the enemies, and anywhere for the rest.
    void GetPoisonArea() {
        // Bounds the search when the region is too full. After ten new draws the last point is
        // taken, crowded or not.
        constexpr int MostTests = 10;
        const Vec3 centre(_data->centerPos);
        const auto anywhere = [&] {
            const Vec3 direction = Turned(Vec3::Forward, static_cast<float>(base::Random::Range(0, 360)));
            // With radius 10 and areaRadius 2 the point lies between 2 and 8 from the centre, so a
            // pool stays inside the region. radius should be at least twice areaRadius.
            return centre + direction * base::Random::Range(_data->areaRadius, _data->radius - _data->areaRadius);
        };
        const auto isCrowded = [&](Vec3 point) {
            // Compares centres with one radius, not two: with areaRadius 2, places 3 apart pass
            // although their pools overlap.
            return std::ranges::any_of(mPosList,
                                       [&](Vec3 other) { return base::Distance(point, other) < _data->areaRadius; });
        };
        mPosList.clear();
        // Enemies come first and are not tested for crowding. With areaNum 5 and three enemies,
        // two places are left to chance; with seven enemies, two get none.
        for (const auto& enemy : EnemiesAround(centre, _data->radius, UsualBand))
            if (std::ssize(mPosList) < _data->areaNum) mPosList.push_back(enemy->Position());
        while (std::ssize(mPosList) < _data->areaNum) {
            Vec3 point = anywhere();
            for (int test = 0; test < MostTests && isCrowded(point); ++test) point = anywhere();
            mPosList.push_back(point);
        }
    }

    void OnFireHandle() {
        // Called from the dragon's clip, which StepDragon steps only while the dragon is there and
        // alive, so mDragon is used without a test.
        state = Falling;
        BindEffect(*mDragon, _data->penduEffectID, {Head, _data->penduOffset, _data->penduRot});
        const Vec3 start =
            mDragon->Body().GetEffectTransObj(CHILD_EFFECT_POINT::HEAD).Position() + Vec3(_data->duyeOffset);
        // Each place gets one globe, and its warning effect appears at the moment of the throw.
        for (const Vec3 place : mPosList)
            mBullets.Throw(ShowEffect(_data->duyeEffectID, start), place, _data->speed, Gravity,
                           ShowEffect(_data->yujingEffectID, place));
    }

    void DuyeFallDown() {
        mBullets.Update(DeltaTime(), {_data->baozhaEffectID, _data->areaEffectID, _data->duration});
        // True after the last pool has dried and also when nothing was thrown. Leaving Falling
        // makes sure that the message goes out once.
        if (mBullets.IsEmpty()) {
            state = Dry;
            isFinished = true;
            return SendUnlessZero(_data->skillFinishMsg);
        }
        if ((mDeltaTime += DeltaTime()) < _data->deltaTime) return;
        // Keeps the remainder: with deltaTime 0.5, a count of 0.58 harms and goes on from 0.08.
        // One clock serves all the pools, and it already runs while the globes are in the air.
        mDeltaTime -= _data->deltaTime;
        TargetList poisoned = mBullets.TargetsOf(*_role, _data->areaRadius);
        // The dragon may stand in its own venom, and is spared.
        std::erase(poisoned, mDragon);
        Battle::Harm(CreatSkillHarmInfo(0), poisoned);
    }

    // Clears globes and pools that are left when the use is cut short.
    void TidyUp() override { mBullets.FadeAll(); }

    base::Ref<Role> mDragon;
    std::vector<Vec3> mPosList;
    LobbedPools mBullets;
    float mDeltaTime = 0;
    bool isDragonBusy = false;
};

} // namespace

void RegisterBreathSkills() {
    RegisterSkill<SkillPenHuo>("SkillPenHuo");
    RegisterSkill<SkillPenTuDuYe>("SkillPenTuDuYe");
}
