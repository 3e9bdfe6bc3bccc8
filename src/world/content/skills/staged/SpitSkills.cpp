// Volleys that are spat at the player in high arcs.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/actions/CastMoves.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/LevelEvents.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

// Fields passes every column to the visitor under its name, the base's first. Two of the times
// depend on each other: CountCycle tests ActionT before fireTime, so a cycle spits only if
// fireTime is shorter than ActionT.
struct VolleyData : SkillLogicBaseData {
    int totalTimes = 0;                 // of cycles, each with one spit
    float fireTime = 0, ActionT = 0;    // seconds to the spit, and of a cycle
    int pentuEffectID = 0, bindPos = 0; // at the mouth
    Float3 posOffset, angleOffset;
    float areaRadius = 0;
    int areaNum = 0;
    int bloodEffectID = 0; // what flies
    float horizontalSpeed = 0;
    int yujingEffectID = 0, boomEffectID = 0, buffID = 0;
    std::string msg; // goes out as the camera begins to fly
    int storyID = 0;
    float gravity = 0, delayTime = 0;

    std::vector<std::string_view> MayBeShort() const override { return AllButClips(); }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("totalTimes", totalTimes);
        v("fireTime", fireTime);
        v("ActionT", ActionT);
        v("pentuEffectID", pentuEffectID);
        v("bindPos", bindPos);
        v("posOffset", posOffset);
        v("angleOffset", angleOffset);
        v("areaRadius", areaRadius);
        v("areaNum", areaNum);
        v("bloodEffectID", bloodEffectID);
        v("horizontalSpeed", horizontalSpeed);
        v("yujingEffectID", yujingEffectID);
        v("boomEffectID", boomEffectID);
        v("buffID", buffID);
        v("msg", msg);
        v("storyID", storyID);
        v("gravity", gravity);
        v("delayTime", delayTime);
    }
};

/// Wind-up, volley and recovery are the first three clips of the row. It ends when all has landed.
class SpitVolley : public WithRow<VolleyData, StagedSkill> {
protected:
    /// What comes before is the business of each kind, which counts on from `Own`.
    enum { Own = 0, WindUp = 100, Spitting, Recovering, Landing };
    // Runs each update for every state that OnUpdate doesn't name itself, so a kind's own states
    // must stay below WindUp. The volley begins only when the kind calls Enter(WindUp) from here.
    virtual void Prepare() = 0;

    // With animationOverEnd false, the end of the role's cast is put to OutlastsCast, which
    // decides whether the use goes on. The list of bullets needs no reset, since TidyUp empties it
    // after every use.
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        mTimesCount = 0;
        mFireTime = mOnceTime = 0;
        mFired = false;
    }

    void ShowScene() {
        FlyCamera(_data->storyID);
        SendUnlessZero(_data->msg);
    }

    // The clip follows from the distance to WindUp: 100 gives clip 0, Spitting (101) clip 1 and
    // Recovering (102) clip 2. Landing has no clip, so it is assigned to the state directly and
    // never passed in here.
    void Enter(int next) {
        state = next;
        Cast(ClipOf(next - WindUp)).Start();
    }

private:
    struct Bullet {
        int Effectid;
        std::unique_ptr<CastGravityMove> Move;
        std::optional<int> YujingEffectid; // once the warning was shown
    };

    // Bullets are moved first and in every state, as they fly on while the role does something
    // else. Their bursts can end the use, hence the test of enable before the state is looked at.
    void OnUpdate() final {
        UpdateBullets();
        if (!enable) return;
        switch (state) {
        case WindUp:
            return StepCast() ? Enter(Spitting) : void();
        case Spitting:
            // The result is dropped on purpose: the clip is stepped, but the number of cycles
            // decides when the spitting ends, not the clip.
            StepCast();
            return CountCycle();
        case Recovering:
            if (StepLastCast()) state = Landing;
            return;
        case Landing:
            // The use lasts until the last bullet is gone, and only then is the camera given back.
            // With nothing in the air it ends on the first update in this state.
            isFinished = mBullets.empty();
            if (auto* camera = isFinished ? CamerasManager::Current() : nullptr) camera->GiveBack();
            return;
        default:
            return Prepare();
        }
    }

    // With fireTime 1, ActionT 2, totalTimes 3 and frames of half a second, it spits at 1, 3 and 5
    // seconds and enters Recovering at 6. The count is tested after a cycle has run, so a
    // totalTimes of 0 still gives one cycle.
    void CountCycle() {
        if ((mOnceTime += DeltaTime()) >= _data->ActionT) {
            if (++mTimesCount >= _data->totalTimes) return Enter(Recovering);
            mFired = false;
            mFireTime = 0;
            // Keeps what ran over, so that long frames don't stretch the volley: a cycle of 2
            // seconds that ends at 2.1 starts the next at 0.1. The time to the spit starts from 0
            // instead.
            mOnceTime -= _data->ActionT;
        } else if (!mFired && (mFireTime += DeltaTime()) >= _data->fireTime) {
            mFired = true;
            Spit();
        }
    }

    // The effect at the mouth is shown first because its node gives the starting point. Without
    // that node or a player nothing flies, yet the cycle counts as fired, since CountCycle has set
    // mFired before the call.
    void Spit() {
        const engine::Node* mouth = NodeOfEffect(
            BindEffect(*_role, _data->pentuEffectID, {_data->bindPos, _data->posOffset, _data->angleOffset}));
        const Role* player = Man::Roles()->Current();
        if (!mouth || !player) return;
        const Vec3 start = mouth->Position();
        // The target is the player's position at this moment, so walking away avoids the bullet.
        // An effect that has no node gets no entry in the list.
        const int effect = FadeAtEnd(ShowEffect(_data->bloodEffectID, start));
        if (engine::Node* node = NodeOfEffect(effect))
            mBullets.push_back({effect,
                                std::make_unique<CastGravityMove>(node, start, player->Position(),
                                                                  _data->horizontalSpeed, _data->gravity),
                                {}});
    }

    // Goes from the back, so that erasing an entry doesn't shift those still to be visited. A
    // bullet whose effect has vanished is dropped without a burst.
    void UpdateBullets() {
        constexpr float YujingTime = 2; // seconds before it lands
        // A burst may end the use, and empty the list.
        for (std::size_t i = mBullets.size(); i-- > 0 && enable;) {
            Bullet& bullet = mBullets[i];
            const engine::Node* node = NodeOfEffect(bullet.Effectid);
            if (node) bullet.Move->Update();
            // A flight of 3 seconds shows its warning from the first second on; one of 1.5 seconds
            // shows it at once, as the limit is then negative. The filled optional keeps it from
            // being shown again.
            if (!bullet.YujingEffectid && bullet.Move->CountTime() >= bullet.Move->TotalTime() - YujingTime)
                bullet.YujingEffectid = FadeAtEnd(ShowEffect(_data->yujingEffectID, bullet.Move->EndPos()));
            if (node && !bullet.Move->IsFinished()) continue;
            // Copied before the effect ends, because the node belongs to that effect.
            const auto place = node ? std::optional(node->Position()) : std::nullopt;
            EndEffect(bullet.Effectid);
            // A bullet that lost its node early may not have shown a warning yet; INVALID then
            // takes the place of the id.
            EndEffect(bullet.YujingEffectid.value_or(EffectManager::INVALID));
            // Must come before the burst: that can end the use and clear the list through TidyUp,
            // after which this index would point at nothing. The reference to the bullet is dead
            // from here on.
            mBullets.erase(mBullets.begin() + static_cast<std::ptrdiff_t>(i));
            if (place) Burst(*place);
        }
    }

    // The enemies are collected once, so the buff goes to the same ones that the harm was meant
    // for.
    void Burst(Vec3 place) {
        ShowEffect(_data->boomEffectID, place);
        const TargetList enemies = EnemiesAround(place, _data->areaRadius, UsualBand);
        Battle::Harm(CreatSkillHarmInfo(0), enemies);
        AddBuff(_data->buffID, enemies);
    }

    // If the cast ends during the recovery, the rest of that clip is given up and the bullets
    // still land. In any earlier state the answer is false, and StagedSkill breaks the use.
    bool OutlastsCast() final {
        if (state == Recovering) state = Landing;
        return state == Landing;
    }
    void TidyUp() final { mBullets.clear(); }

    std::vector<Bullet> mBullets;
    int mTimesCount = 0;
    float mFireTime = 0, mOnceTime = 0;
    bool mFired = false;
};

struct SkillFuHuaZhiXueData : VolleyData {
    float radius = 0;

    template<class V>
    void Fields(V& v) {
        VolleyData::Fields(v);
        v("radius", radius);
    }
};

/// After a delay, in which the camera flies.
class SkillFuHuaZhiXue final : public WithRow<SkillFuHuaZhiXueData, SpitVolley> {
    // The camera and the message start at once, while the base's default case keeps calling
    // Prepare until delayTime has passed. A delay of 0 enters the wind-up on the first update.
    void Active() override {
        SpitVolley::Active();
        mDelayTime = 0;
        ShowScene();
    }

    void Prepare() override {
        if ((mDelayTime += DeltaTime()) >= _data->delayTime) Enter(WindUp);
    }

    float mDelayTime = 0;
};

struct SkillFuHuaZhiYuanData : WithFields<VolleyData, DiveSettings> {
    std::vector<std::string> firstMsg; // in place of the message of the first dive

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("firstMsg", firstMsg, base::StoredArray());
    }
};

/// After it has dived, and come up somewhere else.
class SkillFuHuaZhiYuan final : public WithRow<SkillFuHuaZhiYuanData, SpitVolley> {
    enum { Diving = Own, Moving, Below, Emerging };

    void Active() override {
        SpitVolley::Active();
        mTimeCount = 0;
        // Without a clip to dive with, the use starts at the change of place. No dive message is
        // sent then, and mIsFirst stays set.
        if (_data->zuandiAction.empty() || _data->zuandiAction == "0") {
            state = Moving;
            return;
        }
        Play(_data->zuandiAction, _data->zuanruEffectID);
        // The flag isn't reset by Active, so it spans the uses of this object: the first dive
        // sends all of firstMsg in order, later ones send zuandiMsg.
        if (!std::exchange(mIsFirst, false)) return SendUnlessZero(_data->zuandiMsg);
        for (const std::string& message : _data->firstMsg) SendUnlessZero(message);
    }

    // One step per update at most: the dive clip runs out, the role is moved in a single update,
    // waits for totalTime, and plays the clip that brings it up. Only when that is over do the
    // camera and the wind-up follow.
    void Prepare() override {
        if (state == Diving) {
            if (StepCast()) state = Moving;
        } else if (state == Moving) {
            RaiseStates({RoleStateValue::BaTi});
            _role->SetPosition(AnyPlaceBut(Position(), _data->positions));
            state = Below;
        } else if (state == Below) {
            if ((mTimeCount += DeltaTime()) < _data->totalTime) return;
            Play(_data->zuanchuAction, _data->zuanchuEffectID);
            SendUnlessZero(_data->zuanchuMsg);
            state = Emerging;
        } else if (StepCast()) {
            ShowScene();
            Enter(WindUp);
        }
    }

    void Play(const std::string& clip, int effect) {
        SpellStage stage = Cast(clip);
        // Has to be set before Start, which sets the stage going.
        stage->effectPlayID = effect;
        stage.Start();
    }

    float mTimeCount = 0;
    bool mIsFirst = true;
};

} // namespace

void RegisterSpitSkills() {
    RegisterSkill<SkillFuHuaZhiXue>("SkillFuHuaZhiXue");
    RegisterSkill<SkillFuHuaZhiYuan>("SkillFuHuaZhiYuan");
}
