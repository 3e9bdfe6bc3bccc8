// A boss that searches its arena with beams.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillOnceAttack.h"
#include "world/magic/areas/MagicLine.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/EventArguments.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

struct LaserSweepData : LocalLogicData {
    int effJiguangID1 = 0, effFanweiID1 = 0; // the line and the spot of each searching beam
    int effJiguangID2 = 0, effFanweiID2 = 0; // and of the one that strikes
    float time1 = 0;
    int effJiguangdaID = 0; // follows the player
    float time2 = 0;
    int effExplodID = 0, laserCount = 0;
    // One value for two uses: Scan compares it with the distance from spot to player, and Burn
    // takes it as the radius of the harm around hitPos.
    float laserRadius = 0; // in which a spot finds the player, and harms
    Float3 scanCenter;
    Float2 radius; // the inner and the outer one of the ring around the origin in which the spots wander
    int monsterID = 0, monsterAI = 0; // woken by a strike
    std::vector<std::string> messages;
    // Both in seconds: the pause between two burns, and how long the strong beam follows.
    float damageDelta = 0, followTime = 0;
    float followSpeed = 0; // in each frame
    // The lowest and the highest speed of a searching spot, in distance per second; each beam
    // draws its own once, when it is made.
    Float2 randomSpeeds;
    int effManrole = 0; // on the player

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("effJiguangID1", effJiguangID1);
        v("effFanweiID1", effFanweiID1);
        v("effJiguangID2", effJiguangID2);
        v("effFanweiID2", effFanweiID2);
        v("time1", time1);
        v("effJiguangdaID", effJiguangdaID);
        v("time2", time2);
        v("effExplodID", effExplodID);
        v("laserCount", laserCount);
        v("laserRadius", laserRadius);
        v("scanCenter", scanCenter);
        v("radius", radius);
        v("monsterID", monsterID);
        v("monsterAI", monsterAI);
        v("messages", messages, base::StoredArray());
        v("damageDelta", damageDelta);
        v("followTime", followTime);
        v("followSpeed", followSpeed);
        v("randomSpeeds", randomSpeeds);
        v("effManrole", effManrole);
    }
};
struct SkillShaosheData : WithFields<LaserSweepData, SectorHit> {};

/// When a spot finds the main player, all gather there; a strong beam strikes and follows him for a while, and then the
/// search goes on. It ends only with the boss or the player.
class SkillShaoshe : public WithRow<SkillShaosheData, Skill> {
    // Seconds for the spots to gather, and the same again to go back; seconds after a strike in
    // which no spot can find the player; and the height at which the spots lie.
    static constexpr float GatherTime = 0.5f, RestTime = 2, SpotHeight = 0.01f;
    // Runs in a circle: Releasing leads back to Scanning. Scan, Strike, Follow and OnFollowEnd
    // each set the next state.
    enum SkillShaosheState { Scanning, Focusing, Striking, Following, Releasing };

    // One searching beam with its spot. While the spots gather and follow, only the effects move;
    // curPos keeps the place where the search stopped, so the spot can return to it.
    struct Laser {
        base::Ref<MagicObject> effJiguang1;
        int effFanwei1id = -1;
        // The beam holds a bare pointer to this object. Being on the heap, it keeps its address
        // when the Laser is moved into the list or the list grows.
        std::unique_ptr<TransformObject> spot; // null without that effect
        Vec3 curPos, startPos, endPos;
        float t = 0, speed = 0;
    };

    void Active() override {
        Skill::Active();
        AtEnd([this] {
            EndStrike();
            // The exchange empties the member first. The list taken from it lives until the loop
            // is over, so every spot outlasts the call that destroys the beam pointing at it.
            for (Laser& laser : std::exchange(lasers, {})) DestroyMagicObject(laser.effJiguang1, true);
        });
        for (int i = 0; i < _data->laserCount; ++i) lasers.push_back(NewLaser());
        if (Role* player = Man::Roles()->Current())
            FadeAtEnd(player->Body().BindEffect(_data->effManrole, CHILD_EFFECT_POINT::TOP));
    }
    void OnUpdate() override {
        const Role* player = Man::Roles()->Current();
        if (!player || _role->IsDead()) return SetFinished();
        if (state == Scanning) {
            Scan(player->Position());
        } else if (state == Focusing) {
            if (Gather(true)) Strike();
        } else if (state == Striking) {
            // Normally OnHitTarget1 leads on from here. Without this test a beam that was not
            // made, or that died on its way, would leave the skill stuck in this state.
            if (!effJiguang2 || effJiguang2->IsDead()) Follow(); // there is no beam that could arrive
        } else if (state == Following) {
            // The length of the step doesn't depend on the distance left nor on the frame time.
            hitPos += (player->Position() - hitPos).Normalized() * _data->followSpeed;
            for (const Laser& laser : lasers) MoveEffect(laser.effFanwei1id, hitPos);
            for (const int effect : {effFanwei2id, effBiandaid}) MoveEffect(effect, hitPos);
        } else if (Gather(false)) {
            // The rest is counted from the moment the spots are back, and the strong beam and its
            // effects stay until then.
            lastHit = Time();
            EndStrike();
            state = Scanning;
        }
    }
    void OnFinish() override {
        Skill::OnFinish();
        ClientLogic::Debug::Log("OnFinish");
    }
    void OnBreak() override {
        Skill::OnBreak();
        ClientLogic::Debug::Log("OnBreak");
    }

    // A random point on the ring around the origin: with a radius of 3 and 8, between 3 and 8 away
    // from it in any direction, lifted by SpotHeight.
    Vec3 ChoosePoint() const {
        const float distance = base::Random::Range(_data->radius._x, _data->radius._y);
        return AnyDirection() * distance + Vec3{0, SpotHeight, 0};
    }
    Laser NewLaser() {
        Laser laser;
        laser.curPos = laser.startPos = ChoosePoint();
        laser.endPos = ChoosePoint();
        // Filled in by CreatEffect through the reference. It stays null when no effect comes of
        // the call, and the laser then has no spot for its beam to end at.
        EffectObject* spot = nullptr;
        laser.effFanwei1id = FadeAtEnd(Man::Effect()->CreatEffect(spot, _data->effFanweiID1, laser.curPos, {}));
        if (spot) laser.spot = std::make_unique<TransformObject>(spot->Trans());
        // Must come after the spot is set, since NewBeam copies the pointer to it.
        laser.effJiguang1 = NewBeam(_data->effJiguangID1, laser);
        laser.speed = base::Random::Range(_data->randomSpeeds._x, _data->randomSpeeds._y);
        return laser;
    }
    // Makes a beam from the caster to the spot of the given laser. Magic of another kind than
    // MagicLine is returned without its ends set, and the caller has to destroy what it gets.
    MagicObject* NewBeam(int magicID, const Laser& to) {
        MagicObject* beam = Man::Magic()->CreatMagicObject(_role.Get(), magicID, {}, {});
        if (auto* line = dynamic_cast<MagicLine*>(beam)) {
            line->startTrans = _role->GetTargetTrans();
            line->endTrans = to.spot.get();
        }
        return beam;
    }
    void EnableBeams(bool isOn) {
        for (const Laser& laser : lasers)
            if (laser.effJiguang1) laser.effJiguang1->Enable(isOn);
    }

    void Scan(Vec3 player) {
        for (std::size_t i = 0; i < lasers.size(); ++i) {
            Laser& laser = lasers[i];
            const float length = base::Distance(laser.startPos, laser.endPos);
            // Dividing by the length keeps the speed even on long and short ways: speed 4 over a
            // length of 8 adds 0.25 in half a second. If both ends coincide, t jumps to 1, which
            // avoids a division by zero and picks a new goal.
            laser.t = length > 0 ? laser.t + engine::Time::Delta() * laser.speed / length : 1;
            laser.curPos = base::Lerp(laser.startPos, laser.endPos, base::Clamp01(laser.t));
            MoveEffect(laser.effFanwei1id, laser.curPos);
            if (laser.t >= 1) {
                // The old goal becomes the new start, so the spot turns without a jump.
                laser.startPos = std::exchange(laser.endPos, ChoosePoint());
                laser.t = 0;
            }
            // During the rest the spots go on wandering; they just can't find anyone.
            if (Time() < lastHit + RestTime || base::Distance(laser.curPos, player) >= _data->laserRadius) continue;
            hitlaser = i;
            // Takes the player's place on the ground but the height of the spot, so the strike
            // stays level with the searching spots.
            hitPos = {player.x, laser.curPos.y, player.z};
            focusT = 0;
            EnableBeams(false);
            state = Focusing;
            // The first spot in the order of the list wins, and those behind it stand still for
            // this frame.
            return;
        }
    }
    /// Moves the spots toward the strike, or back. True once they are there.
    bool Gather(bool isInward) {
        // Frames of 0.1 seconds add 0.2 each, so the way takes five of them. The cap keeps a long
        // frame from carrying the spots past their goal.
        focusT = std::min(1.0f, focusT + engine::Time::Delta() / GatherTime);
        for (const Laser& laser : lasers)
            MoveEffect(laser.effFanwei1id, base::Lerp(laser.curPos, hitPos, isInward ? focusT : 1 - focusT));
        return focusT >= 1;
    }
    void Strike() {
        // Set before the beam exists, so that the arrival of the beam can move the state on to
        // Following without being overwritten.
        state = Striking;
        WakeMonsters();
        SendTextEvents(_data->messages);
        // It ends at the spot that found the player. That spot is moved along with hitPos later
        // on, and so the beam follows as well.
        effJiguang2 = NewBeam(_data->effJiguangID2, base::At(lasers, hitlaser));
        if (auto* line = dynamic_cast<MagicLine*>(effJiguang2.Get()))
            line->OnReachTargetTrans = Bind(&SkillShaoshe::OnHitTarget1);
        effFanwei2id = ShowEffect(_data->effFanweiID2, hitPos);
    }
    void WakeMonsters() const {
        for (const auto& role : Man::Roles()->FindRolesByStaticID(_data->monsterID)) {
            // Those already running this AI are left alone, so a second strike doesn't start it
            // over.
            if (!role || role->IsDead() || role->AI().CurrentAiID() == _data->monsterAI) continue;
            role->AI().Play(_data->monsterAI);
            role->UI().ActiveRender(true);
            role->SetStateValue(RoleStateValue::IgnorFight, false);
            role->SetGroup(GroupType::BadGuy);
        }
    }
    void OnHitTarget1(MagicObject&) { Follow(); }
    void Follow() {
        state = Following;
        effBiandaid = ShowEffect(_data->effJiguangdaID, hitPos);
        ShowEffect(_data->effExplodID, hitPos);
        // Both timers run until OnFollowEnd clears them, which happens when the second one is due
        // or when a burn finds the player dead or gone.
        Every(_data->damageDelta, [this] { Burn(); });
        After(_data->followTime, [this] { OnFollowEnd(); });
    }
    void Burn() {
        const Role* player = Man::Roles()->Current();
        if (!player || player->IsDead()) return OnFollowEnd();
        const HarmInfo::Ptr harm = CreatSkillHarmInfo(*_data);
        // The harm comes from the burning spot instead of from the boss.
        harm->harmSourcePoint = hitPos;
        // Takes every enemy within the radius of the spot, not the main player alone.
        Battle::Harm(harm, TargetCollector::Instance().FindEnemy(*_role, hitPos, _data->laserRadius, Vec3::Forward,
                                                                 TargetCollector::AnyDirection, 0, true));
    }
    void OnFollowEnd() {
        state = Releasing;
        // Stops the burning, and also the timer for the end if a burn came here before it.
        TimerCollection.CleanAllTimer();
        focusT = 0;
        // Switched on at the start of the way back, so the searching beams are seen returning with
        // their spots.
        EnableBeams(true);
    }
    // Runs after each strike and once more when the use ends. Setting the ids to -1 keeps an
    // effect from being ended twice.
    void EndStrike() {
        DestroyMagicObject(effJiguang2, true);
        for (int* effect : {&effBiandaid, &effFanwei2id}) EndEffect(std::exchange(*effect, -1));
    }

    std::vector<Laser> lasers;
    std::size_t hitlaser = 0; // which has found the player
    Vec3 hitPos;
    float focusT = 0;
    float lastHit = 0; // when the last strike was over
    base::Ref<MagicObject> effJiguang2;
    int effFanwei2id = -1, effBiandaid = -1;
};

} // namespace

void RegisterLaserSkills() { RegisterSkill<SkillShaoshe>("SkillShaoshe"); }
