// The skills of the substitutes and mounts of the special stages, but for their beams.

#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleMotion.h"
#include "world/content/checkpoints/Register.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi2.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/RoleActionPushes.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/SKillLogicBase.h"
#include "world/skills/SpellStage.h"

using base::Vec3;

namespace {

struct SkillVehicleJumpData : SkillLogicBaseData {
    float JumpHeight = 0;
    float ShakeDelayTime = 0; // a second shake, after that of the landing
    int ShakeDelayID = 0;

    template<class V>
    void Fields(V& v) {
        // The base's fields are listed first. Without this call they would not be visited, and the
        // row would keep their defaults.
        SkillLogicBaseData::Fields(v);
        v("JumpHeight", JumpHeight);
        v("ShakeDelayTime", ShakeDelayTime);
        v("ShakeDelayID", ShakeDelayID);
    }
};

/// A leap to the point that the stage has set, and what the stage wants at the landing.
class SkillVehicleJump final : public WithRow<SkillVehicleJumpData, SKillLogicBase> {
    // Fetched from the role at each use, so Active(), OnUpdate() and End() all work on the role's
    // own action and the skill keeps no pointer to it.
    RoleActionJumpToPoint& Jump() const { return _role->GetAction<RoleActionJumpToPoint>(); }

    // The stage leaves the target point and the landing orders in the role's data before it starts
    // this skill, and both are picked up here. Shared data of another type counts as no orders, so
    // the leap then ends with empty lists.
    void Active() override {
        Skill::Active();
        const auto* landing = _role->Data().CurrentSharedObj.As<CheckpointLonghaihuangdi1JumpEnd>();
        endMessage = landing ? *landing : CheckpointLonghaihuangdi1JumpEnd();
        // End() tells a finished leap from a cut one by this flag, so it has to be cleared for
        // each new leap.
        hasLanded_ = false;
        RoleActionJumpToPoint& jump = Jump();
        jump.ClearTempData();
        jump.airDamp = 0;
        jump.gravity = PhysicsValue::ROLE_GRAVITY;
        jump.targetPoint = _role->Data().CurrentSkillTargetPoint;
        jump.Reset();
        jump.OnTouchGround = Bind(&SkillVehicleJump::Land);
        jump.SetJumpValueByHeight(_data->JumpHeight);
        jump.Active();
        // Runs when the skill ends, whether the leap has landed or was cut short. End() tells the
        // two cases apart.
        AtEnd(Bind(&SkillVehicleJump::End));
    }
    void OnUpdate() override {
        Jump().Update();
        if (Jump().IsFinished()) isFinished = true;
    }
    void Land() {
        constexpr float ShakeRange = 0.3f, ShakeTime = 2, ShakeStrength = 0.3f;
        CamerasManager::Camera().Shake().StartShake(ShakeRange, ShakeTime, ShakeStrength, false);
        // The id is copied into the callback, so the later shake needs neither the skill nor its
        // row.
        After(_data->ShakeDelayTime,
              [shake = _data->ShakeDelayID] { CamerasManager::Camera().Shake().StartShake(shake); });
        // Set before the orders take effect: they can kill roles and send messages, and if that
        // ended the skill, End() would otherwise hand the same landing to the stage again. The
        // exchange empties endMessage first for the same reason.
        hasLanded_ = true;
        std::exchange(endMessage, {}).TakeEffect();
    }
    // For a leap that was cut before Land(), this passes the target and the unused orders to the
    // stage that owns the role. The stage only stores them here and lets the substitute arrive
    // with its next frame.
    void End() {
        // Copied before the action is deactivated, as it is still needed below.
        const Vec3 place = Jump().targetPoint;
        Jump().DeActive();
        if (hasLanded_) return;
        const std::array<SubstituteStage*, 2> stages{CheckpointLonghaihuangdi1::Instance(),
                                                     CheckpointLonghaihuangdi2::Instance()};
        // Either stage may be absent, and a stage that doesn't run has no substitute, so at most
        // the one that commands this role is told.
        for (SubstituteStage* stage : stages)
            if (stage && stage->Substitute() == _role) stage->CompleteLeap(place, endMessage);
    }

    CheckpointLonghaihuangdi1JumpEnd endMessage;
    bool hasLanded_ = false;
};

struct SkillVehicleZhuanHuaData : SkillLogicBaseData {
    int maxCount = 0;      // of the living monsters on the caster's side
    float maxHPPercen = 0; // the share of its health that each new one gives the caster
    float hitRange = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("maxCount", maxCount);
        v("maxHPPercen", maxHPPercen);
        v("hitRange", hitRange);
    }
};

/// Takes the monsters around away, and brings as many of them back as allies as there is room for.
class SkillVehicleZhuanHua final : public WithRow<SkillVehicleZhuanHuaData, SKillLogicBase> {
    enum Step { Begin, Convert };

    // One step for each update, chosen by the value of state before it is raised. The first update
    // starts the spell, the second updates it and converts the monsters, and the third updates it
    // once more and ends the skill.
    void OnUpdate() override {
        if (state != Begin) Spell().Update();
        switch (state++) {
        case Begin:
            Stage(0).AtTarget(0).AutoBack()->lineAction = 0;
            return Spell().Active();
        case Convert:
            return ConvertEnemies();
        default:
            isFinished = true;
        }
    }
    void OnBreak() override {
        Skill::OnBreak();
        // The spell was started by the first step, so a skill that is broken off has to end it
        // here.
        Spell().DeActive();
    }

    // Every living enemy monster in range perishes, but only as many as there is room for return
    // as allies. With maxCount 5 and 3 living allies there is room for 2: of 4 monsters hit, 2
    // come back and all 4 are taken away.
    void ConvertEnemies() {
        const auto isMonster = [](const Role* role) {
            return role && role->IsRoleType(RoleType::MONSTER) && !role->IsDead();
        };
        const auto isAlly = [&](const auto& role) { return isMonster(role.Get()) && role->Group() == _role->Group(); };
        // The difference is negative when there are already more allies than maxCount, hence the
        // test for more than zero below.
        auto room = _data->maxCount - std::ranges::count_if(Man::Roles()->Roles(), isAlly);
        for (const auto& target : EnemiesAround(Position(), _data->hitRange)) {
            // Held by a reference rather than a plain pointer, because creating an ally or the
            // death of an earlier target may remove this monster before its turn to perish.
            const base::Ref<Role> monster = target ? target->OwnerRole() : nullptr;
            if (!isMonster(monster.Get())) continue;
            if (Role* ally =
                    room > 0 ? Man::Roles()->CreatRole(monster->StaticID(), monster->Position(), {}, true) : nullptr) {
                // Reached only if the role was really created. A failed creation uses up no room
                // and heals nothing, yet the old monster still perishes.
                --room;
                ally->SetGroup(_role->Group());
                Heal();
            }
            if (monster) monster->Perish();
        }
    }
    // Gives the share of the full health, but no more than is lacking, cut to a whole number. With
    // 950 of 1000 health and a share of 0.1 the gain is 50, not 100. At full health nothing is
    // altered.
    void Heal() const {
        RoleAttribute& health = _role->Attribute();
        const float gain =
            std::trunc(std::min(health.GetMaxHP() - health.GetHP(), _data->maxHPPercen * health.GetMaxHP()));
        if (gain > 0) health.AlterHP(gain);
    }
};

struct SkillTiankongFlyData : SkillLogicBaseData {
    std::string animFlyStay, animFlyUp, animFlyDown, animFlyLeft, animFlyRight, animFlyForward;
    // The middle one serves every direction but staying and flying forward.
    int animFlyStaySound = 0, animFlyFourSound = 0, animFlyForwardSound = 0;
    float flyNormalSpeed = 0, flyForwardSpeed = 0, flyForwardTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("animFlyStay", animFlyStay);
        v("animFlyUp", animFlyUp);
        v("animFlyDown", animFlyDown);
        v("animFlyLeft", animFlyLeft);
        v("animFlyRight", animFlyRight);
        v("animFlyForward", animFlyForward);
        v("animFlyStaySound", animFlyStaySound);
        v("animFlyFourSound", animFlyFourSound);
        v("animFlyForwardSound", animFlyForwardSound);
        v("flyNormalSpeed", flyNormalSpeed);
        v("flyForwardSpeed", flyForwardSpeed);
        v("flyForwardTime", flyForwardTime);
    }
};

#define FLY_DIRECTIONS(X)                                                                                              \
    X(None, 0)                                                                                                         \
    X(STAY, 1) X(FLYFORWARD, 2) X(FLYUP, 3) X(FLYDOWN, 4) X(FLYLEFT, 5) X(FLYRIGHT, 6) X(FLYUPLEFT, 7) X(FLYUPRIGHT, 8)
BASE_ENUM(FLYDIR, int, FLY_DIRECTIONS)

/// Steers a flying role across the screen, with bursts forward, for as long as it lives.
class SkillTiankongFly final : public WithRow<SkillTiankongFlyData, SKillLogicBase> {
    using enum FLYDIR;

    // Turns the stick's input into one direction. Forward wins over everything else, and an input
    // of zero on all axes means staying.
    static FLYDIR Classify(Vec3 input) {
        constexpr float Margin = 15;
        const FLYDIR vertical = input.y > 0 ? FLYUP : FLYDOWN, sideways = input.x > 0 ? FLYRIGHT : FLYLEFT;
        if (input.z > 0) return FLYFORWARD;
        // Handled before the slope is taken, which divides by x.
        if (input.x == 0) return input.y == 0 ? STAY : vertical;
        if (input.y == 0) return sideways;
        const float slope = input.y / std::abs(input.x);
        // Steeper than 45 degrees is plain up or down: (1, 2) has a slope of 2 and gives FLYUP.
        // This also keeps the argument of acos within -1 and 1.
        if (std::abs(slope) > 1) return vertical;
        const float angle = std::acos(slope) * base::RadToDeg;
        if (angle <= Margin) return sideways;
        if (angle >= 90 - Margin) return vertical;
        return input.x > 0 ? FLYUPRIGHT : FLYUPLEFT;
    }

    void Active() override {
        Skill::Active();
        // None differs from every direction that Classify() returns, so the Turn(STAY) below
        // counts as a change and starts the clip and the sound even when the skill is used again.
        mFlyDir = None;
        AtEnd(Bind(&SkillTiankongFly::StopSound));
        Turn(STAY);
    }
    void OnUpdate() override {
        if (_role->IsDead()) return void(isFinished = true);
        const Vec3 input = _role->Data().CurrentDirection;
        // A burst can't be steered: the input is ignored until flyForwardTime has passed. The role
        // then stays for one frame, and the next frame reads the input again, so holding forward
        // starts another burst.
        if (mFlyDir != FLYFORWARD) Turn(Classify(input));
        if (mFlyDir == FLYFORWARD && Time() - mLastFlyForwardTime > _data->flyForwardTime) Turn(STAY);
        // The direction chooses only the clip and the sound. The path follows the input itself at
        // constant speed: (3, 4) becomes (0.6, 0.8), which at a speed of 10 is 6 sideways and 8 up
        // per unit of time.
        if (mFlyDir == FLYFORWARD)
            _role->Motion().Move(Vec3::Forward * (_data->flyForwardSpeed * DeltaTime()));
        else if (mFlyDir != STAY)
            _role->Motion().Move(Vec3(input.x, input.y, 0).Normalized() * (_data->flyNormalSpeed * DeltaTime()));
    }

    // The two diagonals have no clip in the row and use the one for staying.
    const std::string& Clip() const {
        switch (mFlyDir) {
        case FLYFORWARD:
            return _data->animFlyForward;
        case FLYUP:
            return _data->animFlyUp;
        case FLYDOWN:
            return _data->animFlyDown;
        case FLYLEFT:
            return _data->animFlyLeft;
        case FLYRIGHT:
            return _data->animFlyRight;
        default:
            return _data->animFlyStay;
        }
    }
    void Turn(FLYDIR direction) {
        // Called every frame outside a burst, so an unchanged direction must return here, or the
        // clip and the sound would start over each time. The new direction is stored first because
        // Clip() reads it.
        if (std::exchange(mFlyDir, direction) == direction) return;
        ClientLogic::Debug::Log(base::EnumOf<FLYDIR>().NameOf(static_cast<int>(direction)));
        if (direction == FLYFORWARD) mLastFlyForwardTime = Time();
        _role->Animation().PlayAnimation(Clip(), {.crossLength = 0.1f});
        // Must come before the new player is created, as its id overwrites the only record of the
        // old one.
        StopSound();
        const int sound = direction == STAY         ? _data->animFlyStaySound
                          : direction == FLYFORWARD ? _data->animFlyForwardSound
                                                    : _data->animFlyFourSound;
        mSoundPlayerid = Man::Media()->CreateSimpleSoundPlayer(SOUND_TYPE::FX, sound, 1, true, false, true);
        if (SoundPlayer* player = Man::Media()->GetSoundPlayer(mSoundPlayerid)) player->PlayByPlayID(sound);
    }
    // The id is taken out as it is used, so no player is stopped twice, and a call between two
    // sounds finds INVALID.
    void StopSound() {
        if (SoundPlayer* player = Man::Media()->GetSoundPlayer(std::exchange(mSoundPlayerid, MediaManager::INVALID)))
            player->Stop(true);
    }

    FLYDIR mFlyDir = None;
    float mLastFlyForwardTime = 0;
    int mSoundPlayerid = MediaManager::INVALID;
};

} // namespace

void RegisterVehicleSkills() {
    RegisterSkill<SkillVehicleJump>("SkillVehicleJump");
    RegisterSkill<SkillVehicleZhuanHua>("SkillVehicleZhuanHua");
    RegisterSkill<SkillTiankongFly>("SkillTiankongFly");
}
