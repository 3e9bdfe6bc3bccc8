// Lanes of danger through the place where the player stands, wherever the caster is.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "common/geometry/AreaTests.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

// Lays a rectangle over the spot where the current player stands, shows a warning there, and then
// harms the player if he touches it. The lane is fixed when the use starts and does not follow
// him, so he can walk out during the warning. One skill lets the burning part grow from the start
// of the lane and tests again and again; the other tests the whole lane once. Both choose the
// direction at random in Active and count the phases in OnUpdate, and both finish at once when
// there is no player.
struct Lane {
    Vec3 centre, forward;
    float length = 0, width = 0;

    // The centre is the player's place, so a lane of length 10 begins 5 behind it.
    Vec3 Start() const { return centre - forward * (length / 2); }
    /// Whether the role is on the part that reaches so far from the start.
    bool Touches(const Role& role, float reach) const {
        // With width 4, length 10 and reach 3, the rectangle is 4 wide and runs from 5 to 2 behind
        // the centre.
        const Vec3 half = base::Cross(Vec3::Up, forward) * (width / 2), ahead = forward * reach;
        const Vec3 left = Start() - half, right = Start() + half;
        // The corners go round the rectangle in order.
        return Utility::AreaTests::CycleInRect(role.Position(), role.GetTargetRadius(), left, left + ahead,
                                               right + ahead, right);
    }
};

struct SkillMiWuTuXiData : SkillLogicBaseData {
    int yujingEffectID = 0;
    float time = 0; // of the warning
    float rectLength = 0, rectWidth = 0;
    int fireEffectID = 0;
    float fireHeight = 0, offsetDis = 0; // where it starts: above the lane, and before it
    int shaojiaoEffectID = 0;            // the scorch
    float speed = 0, perTime = 0, totalTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("yujingEffectID", yujingEffectID);
        v("time", time);
        v("rectLength", rectLength);
        v("rectWidth", rectWidth);
        v("fireEffectID", fireEffectID);
        v("fireHeight", fireHeight);
        v("offsetDis", offsetDis);
        v("shaojiaoEffectID", shaojiaoEffectID);
        v("speed", speed);
        v("perTime", perTime);
        v("totalTime", totalTime);
    }
};

/// After a warning a fire runs along the lane. What it has passed burns on.
class SkillMiWuTuXi final : public WithRow<SkillMiWuTuXiData, StagedSkill> {
    enum { Warning, Burning };

    void Active() override {
        StagedSkill::Active();
        // Kept for the whole use: the later tests ask about this role, even if another has become
        // the current one.
        mTarget = Man::Roles()->Current();
        if (!mTarget) return SetFinished();
        mTime = mRectLength = 0;
        mPerTime = _data->perTime; // the first test comes at once
        // Stored because the lane and the effects must all be turned by the same angle.
        heading = static_cast<float>(base::Random::Range(0, 360));
        lane = {mTarget->Position(), Turned(Vec3::Forward, heading), _data->rectLength, _data->rectWidth};
        mYujingEffectid = Cover(_data->yujingEffectID);
    }

    /// These effects lie along their x axis.
    int Cover(int effectID) { return FadeAtEnd(ShowEffect(effectID, lane.centre, {0, heading - 90, 0})); }

    void OnUpdate() override {
        if (state == Burning) return Burn();
        // Compares the time before this step. With a warning of 1 second and steps of 0.4 it sees
        // 0, 0.4, 0.8 and 1.2, so the fourth update lights the fire.
        if (std::exchange(mTime, mTime + DeltaTime()) < _data->time) return;
        state = Burning;
        // The same clock now counts the burning, against totalTime.
        mTime = 0;
        EndEffect(mYujingEffectid, false);
        // With length 20 and offsetDis 3, the fire appears 13 behind the centre of the lane.
        const Vec3 start = lane.Start() - lane.forward * _data->offsetDis + Vec3::Up * _data->fireHeight;
        mFireEffectid = FadeAtEnd(ShowEffect(_data->fireEffectID, start, {0, heading, 0}));
        // The scorch covers the whole lane at once, while the part that harms still has to grow.
        Cover(_data->shaojiaoEffectID);
    }

    void Burn() {
        // There is no return here, so this last update still moves the fire and may still test.
        if ((mTime += DeltaTime()) >= _data->totalTime) SetFinished();
        // The node is looked up at each update, because the effect may be gone before the burning
        // ends.
        if (engine::Node* fire = NodeOfEffect(mFireEffectid))
            fire->SetPosition(fire->Position() + lane.forward * (_data->speed * DeltaTime()));
        if ((mPerTime += DeltaTime()) < _data->perTime) return;
        // Takes off one interval instead of clearing, so the rest counts for the next test: 0.23
        // of 0.2 leaves 0.03. One update makes at most one test.
        mPerTime -= _data->perTime;
        // The burning part grows at the tests, not with each frame. Speed 10 and perTime 0.5 add 5
        // each time: in a lane of 12 the tests reach 5, 10 and 15, and after that the fire effect
        // is ended and they use 12.
        const bool isSpreading = mRectLength < lane.length;
        if (isSpreading)
            mRectLength += _data->speed * _data->perTime;
        else
            EndEffect(mFireEffectid);
        // The reach is measured from the start of the lane, so a player who stays in the burnt
        // part is harmed again at each test.
        if (mTarget && lane.Touches(*mTarget, isSpreading ? mRectLength : lane.length))
            Battle::Harm(CreatSkillHarmInfo(0), {mTarget.Get()});
    }

    base::Ref<Role> mTarget;
    Lane lane;
    float heading = 0, mTime = 0, mPerTime = 0;
    float mRectLength = 0; // that burns
    int mYujingEffectid = EffectManager::INVALID, mFireEffectid = EffectManager::INVALID;
};

struct SkillMiWuZhuaJiData : SkillLogicBaseData {
    int yujingEffectID = 0;
    float yujingTime = 0;
    float rectLength = 0, rectWidth = 0;
    float distance = 0; // of the claw from the player
    int zhuaziEffectID = 0;
    Float3 offsetPos;
    float time = 0; // from the end of the warning to the strike
    int shakeID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("yujingEffectID", yujingEffectID);
        v("yujingTime", yujingTime);
        v("rectLength", rectLength);
        v("rectWidth", rectWidth);
        v("distance", distance);
        v("zhuaziEffectID", zhuaziEffectID);
        v("offsetPos", offsetPos);
        v("time", time);
        v("shakeID", shakeID);
    }
};

/// A claw comes up beside the player and strikes once. The caster is free meanwhile.
class SkillMiWuZhuaJi final : public WithRow<SkillMiWuZhuaJiData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        // The role counts as let go from the start, and OnUpdate steps no cast.
        spellFinished = true;
        mTime = 0;
        const Role* player = Man::Roles()->Current();
        if (!player) return SetFinished();
        // From the player to the claw. The lane runs the opposite way, so the claw faces the
        // player and strikes through his place.
        const Vec3 outwards = Turned(Vec3::Forward, base::Random::Range(0.0f, 360.0f));
        lane = {player->Position(), -outwards, _data->rectLength, _data->rectWidth};
        // offsetPos is added along the world's axes; it does not turn with the lane.
        const Vec3 place = lane.centre + outwards * _data->distance + Vec3(_data->offsetPos);
        // The claw is made before the warning: without it the use ends here, and no warning
        // appears for a strike that will not come.
        if (!NodeOfEffect(ShowEffect(_data->zhuaziEffectID, place, AnglesOf(lane.forward)))) {
            ClientLogic::Debug::LogError("no effect : ", _data->zhuaziEffectID);
            return SetFinished();
        }
        mYujingEffectid = FadeAtEnd(ShowEffect(_data->yujingEffectID, lane.centre, AnglesOf(lane.forward)));
    }

    // With yujingTime 1 and time 0.5, the warning goes at the first update that finds 1 second
    // passed, and the strike comes at the first that finds 1.5.
    void OnUpdate() override {
        const float time = std::exchange(mTime, mTime + DeltaTime());
        if (time < _data->yujingTime) return;
        // This line is passed at each update until the strike. The exchange makes sure that the
        // warning's id is ended only once.
        EndEffect(std::exchange(mYujingEffectid, EffectManager::INVALID), false);
        if (time < _data->yujingTime + _data->time) return;
        isFinished = true;
        // The shake comes whether or not the strike hits.
        Battle::StartShake(nullptr, _data->shakeID);
        // Asks for the current player again, who is tested against the lane laid in Active.
        if (Role* player = Man::Roles()->Current(); player && lane.Touches(*player, lane.length))
            Battle::Harm(CreatSkillHarmInfo(), {player});
    }

    Lane lane;
    float mTime = 0;
    int mYujingEffectid = EffectManager::INVALID;
};

} // namespace

void RegisterLaneSkills() {
    RegisterSkill<SkillMiWuTuXi>("SkillMiWuTuXi");
    RegisterSkill<SkillMiWuZhuaJi>("SkillMiWuZhuaJi");
}
