/*
 * Plays the moves with which a role finishes off a victim. The shared base hides the weapons and
 * the victim's plate, times the approach and plays the strike, whose progress drives what happens
 * to the victim. One finisher rushes in and makes the victim burst; the other may take a place at
 * its side, grabs it and asks for touches in slow motion. The victim has to be set before a move
 * is activated. Finish and break both pass through End, which gives back weapons, plate and
 * camera. The registration at the bottom ties class names to types.
 */
#include "world/battle/ChuJueBev.h"

#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/gestures/TouchController.h"
#include "engine/playback/Animator.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/battle/Battle.h"
#include "world/battle/ChuJueStates.h"
#include "world/battle/ChuJueWaitNormal.h"
#include "world/battle/HitSettings.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/buffs/BuffInfo.h"
#include "world/motion/RoleActionPushes.h"
#include "world/motion/RoleActionSpellAnimation.h"
#include "world/qte/QTEBase.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/PointFinderManager.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {
constexpr float CameraEase = 0.1f, CrossFade = 0.1f;
constexpr int DiedOfFinisher = 2;
} // namespace

void ChuJueBev::SetTarget(Role& target) { _target = &target; }

// Needs SetTarget before it, since the victim is used here unchecked.
void ChuJueBev::Active() {
    if (auto* camera = CamerasManager::Current()) {
        prevDis = camera->GetLookDis();
        // Only the depth of the old distance is kept: (0.5, 2, 8) becomes (0, 1, 8). End compares
        // with this value to tell whether the camera is still as this move left it.
        chosenDis = {0, 1, prevDis.z};
        camera->SetLookDis(chosenDis, CameraEase);
    }
    // Hidden for the approach. PrepareStrike shows them again, or End does if the strike has not
    // begun.
    if (RoleWeapon* weapons = _role->Ele<RoleWeapon>()) weapons->ActiveRender(false);
    _target->UI().ActiveRender(false);
    _target->Behavior().Start<BeChuJue>();
    QTEBase::ShowScreen(true, 2.5f);
}

void ChuJueBev::FreeVictim() {
    if (!_target) return;
    _target->UI().ActiveRender(true); // its death has hidden the plate once more, until it is raised
    // Stopped only while it is still in the state that Active started; whatever state has replaced
    // that one, goes on.
    if (_target->Behavior().IsState<BeChuJue>()) _target->Behavior().Stop(false);
}

void ChuJueBev::End() {
    FreeVictim();
    if (RoleWeapon* weapons = _role->Ele<RoleWeapon>()) {
        // Once the strike has begun, PrepareStrike has shown them already.
        if (!isStriking) weapons->ActiveRender(true);
        weapons->RecoverLastWeapon();
    }
    // The level may have asked for another distance since.
    if (auto* camera = CamerasManager::Current(); camera && camera->GetLookDis() == chosenDis)
        camera->SetLookDis(prevDis, CameraEase);
    QTEBase::ShowScreen(false, 1);
}

void ChuJueBev::StartRush(Vec3 goal) {
    _role->Animation().PlayAnimation("tujin", CrossFade, 1, true);
    // Starts the count below zero by the expected travel time: 10 units at speed 5 give -2, so
    // Arrives gives up 4.5 seconds after the start. Without a speed it starts at 0, which leaves
    // 2.5 seconds.
    delay = _data->rushSpeed > 0 ? -Distance(_role->Position(), goal) / _data->rushSpeed : 0;
}

bool ChuJueBev::Arrives(RoleAction& approach) {
    constexpr float LongestDelay = 2.5f;
    approach.Update();
    // Giving up counts as arriving, so the strike then starts from wherever he stands.
    return approach.IsFinished() || (delay += DeltaTime()) >= LongestDelay;
}

RoleActionSpellAnimation& ChuJueBev::PrepareStrike() {
    // Tells End that the weapons are visible again, and the finishers that the approach is over.
    isStriking = true;
    if (RoleWeapon* weapons = _role->Ele<RoleWeapon>()) {
        weapons->ActiveRender(true);
        weapons->ChangeWeaponForRecover(_data->useWeapon);
    }
    auto& spell = _role->GetAction<RoleActionSpellAnimation>();
    // The role hands out the same action by type, so the leftovers of an earlier use go first.
    // Settings of a caller must come after this call and before Active.
    spell.ClearTempData();
    spell.animationName = _data->playerAni;
    spell.lineAction = _data->playerEvent;
    spell.autoBack = spell.autoWait = true;
    return spell;
}

float ChuJueBev::UpdateStrike() {
    auto& spell = _role->GetAction<RoleActionSpellAnimation>();
    _role->Motion().PassOthers(true); // the clips of the two are made for these places
    spell.Update();
    // Read after the step, so the behaviour shows the state of this frame and not of the last.
    isFree = spell.IsBack();
    isFinished = spell.IsFinished();
    return spell.Progress();
}

void ChuJueBev::FinishEffect(int id) {
    const base::Shared<ChuJueEffectData> row = ChuJueConfig::Instance().GetEffectData(id);
    if (!row) return;
    if (row->EffectID != 0) {
        // Without a node, be it another target type, a victim that is gone or a missing point, the
        // effect appears at the origin and the offset is dropped. With one, the offset counts in
        // the space of that node.
        const Role* on = row->EffectTargetType == ChuJueEffectData::OnPerformer ? _role.Get()
                         : row->EffectTargetType == ChuJueEffectData::OnVictim  ? _target.Get()
                                                                                : nullptr;
        const auto* point =
            on ? on->Body().GetEffectTrans(static_cast<CHILD_EFFECT_POINT>(row->EffectPointType)) : nullptr;
        Man::Effect()->SimpleCreatEffect(row->EffectID, point ? point->TransformPoint(Vec3(row->EffectOffset)) : Vec3(),
                                         Vec3::Zero);
    }

    constexpr float FriendHeight = 20, EnemyHeight = 10;
    const TargetCollector& targets = TargetCollector::Instance();
    const base::ObjectRef performer(_role);
    // Both lists are complete before the first buff is added, so the buffs can't change who is in
    // reach. Friends are sought around the performer's target node, with twice the height allowed
    // for enemies.
    const TargetList friends = targets.FindTarget(performer, _role->Group(), _role->Body().TargetTransObj().Position(),
                                                  CheckTargetType::Friend, nullptr, row->Radius, {},
                                                  TargetCollector::AnyDirection, FriendHeight, false);
    const TargetList enemies = targets.FindEnemy(*_role, row->Radius, EnemyHeight);
    for (const int buffID : row->BuffIDs) Battle::AddBuff(BuffInfo(buffID, performer), friends);
    for (const int buffID : row->DeBuffIDs) Battle::AddBuff(BuffInfo(buffID, performer), enemies);
    // A row without harm still gives its effect and buffs.
    if (row->HarmValue <= 0) return;
    const HarmInfo::Ptr info = _role->CreatHarmInfo();
    info->harmType = HarmType::Pure;
    // Goes by the victim's maximum and not by that of whoever is hit: 2000 HP and a HarmValue of
    // 0.3 make 600. The victim has to exist here, so callers run this before KillTarget.
    info->harm = _target->Attribute().GetMaxHP() * row->HarmValue;
    Battle::Harm(info, enemies);
}

void ChuJueBev::KillTarget(DieType dieType, int effectID) {
    DieInfo death(dieType, effectID, {}, false);
    // The death is credited to the performer. A victim that is already gone is skipped.
    death.killer = base::ObjectRef(_role);
    death.dieReason = DiedOfFinisher;
    if (_target) _target->Die(death);
}

namespace {

/// Its times are shares of the strike.
struct ChuJueBevExplodeTargetData : ChuJueBevData, HitSettings {
    float targetPlayAnimationTime = 0;
    std::string targetPlayAnimation;
    int targetEventID = 0;
    float explodeTime = 0;
    int explodeEffect = 0, explodeSound = 0, explodeShakeID = 0;
    float harmPer = 0, harmAdd = 0, harmRange = 0;
    int chujueEffectID = 0;

    template<class V>
    void Fields(V& v) {
        ChuJueBevData::Fields(v);
        v("targetPlayAnimationTime", targetPlayAnimationTime);
        v("targetPlayAnimation", targetPlayAnimation);
        v("targetEventID", targetEventID);
        v("explodeTime", explodeTime);
        v("explodeEffect", explodeEffect);
        v("explodeSound", explodeSound);
        v("explodeShakeID", explodeShakeID);
        v("harmPer", harmPer);
        v("harmAdd", harmAdd);
        v("harmRange", harmRange);
        // These fields are visited between harmRange and chujueEffectID. Keep the place for a
        // visitor that goes by order.
        HitSettings::Fields(v);
        v("chujueEffectID", chujueEffectID);
    }
};

/// Rushes at the victim, which bursts during the strike.
class ChuJueBevExplodeTarget : public WithRow<ChuJueBevExplodeTargetData, ChuJueBev> {
    void Active() override {
        ChuJueBev::Active();
        // Turned before the rush starts, while both still stand where they were.
        if (_data->otherFacePlayer) _target->LookAt(_role->Position());
        _role->LookAt(_target->Position());
        auto& rush = _role->GetAction<RoleActionRushToTarget>();
        rush.ClearTempData();
        rush.rushSpeed = _data->rushSpeed;
        // The rush gets the node of the feet, while StartRush below measures its time limit from
        // the victim's position at this moment.
        rush.SetTargetTrans(_target->GetFeetTrans());
        rush.stopDis = _data->stopDis;
        rush.Active();
        StartRush(_target->Position());
        // The timeline is moved by the strike's progress instead of its own clock. An explodeTime
        // of 0.6 thus means 60% of the strike, however long its clip is.
        lineEvent.autoTime = false;
        lineEvent.AddEvent({this, &ChuJueBevExplodeTarget::OtherPlayAnimation}, _data->targetPlayAnimationTime);
        lineEvent.AddEvent({this, &ChuJueBevExplodeTarget::OtherExplode}, _data->explodeTime);
        lineEvent.Reset();
    }
    void OnUpdate() override {
        if (!isStriking) {
            if (!Arrives(_role->GetAction<RoleActionRushToTarget>())) return;
            // No return here: the strike is activated and takes its first step in the frame of the
            // arrival.
            PrepareStrike().Active();
        }
        // The strike is stepped first, so events that fall due in this frame are met by the same
        // frame's update.
        lineEvent.SetTimeProgress(UpdateStrike());
        lineEvent.Update();
    }
    void OtherPlayAnimation() {
        if (_target)
            _target->Animation().PlayAnimation(_data->targetPlayAnimation,
                                               {.crossLength = 0.2f, .lineAction = _data->targetEventID});
    }
    void OtherExplode() {
        // The victim may have vanished since the event was planned, and its position and maximum
        // HP are needed below.
        if (!_target) return;
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, _target->Position(), _data->explodeSound, 1);
        if (_data->chujueEffectID != 0) FinishEffect(_data->chujueEffectID);
        // Last, because the sound and the effect row still read from the victim.
        KillTarget(DieType::Effect, _data->explodeEffect);
    }

    // Its events call back into this object, which owns it.
    TimeLineEvent lineEvent;
};

/// An entry in each list for every stage.
struct ChuJueMultipleStageData : ChuJueBevData {
    std::vector<float> timePoints; // shares of the strike
    std::vector<float> stayTime;   // real seconds
    std::vector<float> timeScale;
    std::vector<int> touchType; // swipes left, right, down and up; 4 a tap

    template<class V>
    void Fields(V& v) {
        ChuJueBevData::Fields(v);
        v("timePoints", timePoints, base::StoredArray());
        v("stayTime", stayTime, base::StoredArray());
        v("timeScale", timeScale, base::StoredArray());
        v("touchType", touchType, base::StoredArray());
    }
};

/// Asks for touches during the strike, in slow motion. One that doesn't come changes nothing.
class ChuJueMultipleStage : public WithRow<ChuJueMultipleStageData, ChuJueBev> {
protected:
    void End() override {
        // A break can come while a prompt is open. Without this the prompt, the touch check and
        // the slow motion would outlast the move.
        if (currentStageStart) EndInput();
        ChuJueBev::End();
    }
    void UpdateInput(float timeProgress) {
        // The shortest list sets the number of stages: with three time points but two stay times,
        // the third point is ignored. This also keeps every index below in range.
        if (currentIndex >= std::min({_data->timePoints.size(), _data->stayTime.size(), _data->timeScale.size(),
                                      _data->touchType.size()}))
            return;
        // One stage is open at a time. A point that passes while another stage is open isn't lost;
        // its stage starts in a later frame, after the first has closed.
        if (!currentStageStart) {
            if (timeProgress >= _data->timePoints[currentIndex]) StartInput();
        } else if (engine::Time::UnscaledNow() - startTime >= _data->stayTime[currentIndex]) {
            EndInput();
        }
    }

private:
    using Prompt = QTEBase::QTE_TYPE;
    static constexpr int Tap = 4, SlowPriority = 10;
    // The index is the touchType, 0 to 3, so the order matters and Tap has to stay the number
    // after the last.
    static constexpr std::pair<Prompt, TouchDirection> Swipes[] = {{Prompt::LEFT, TouchDirection::Left},
                                                                   {Prompt::RIGHT, TouchDirection::Right},
                                                                   {Prompt::DOWN, TouchDirection::Down},
                                                                   {Prompt::UP, TouchDirection::Up}};

    void StartInput() {
        currentStageStart = true;
        // Unscaled, since the stage slows the game itself: at a scale of 0.1, a stay of 1 second
        // would last 10 in game time.
        startTime = engine::Time::UnscaledNow();
        const float stayTime = _data->stayTime[currentIndex];
        const CallBack success(this, &ChuJueMultipleStage::TouchSuccess);
        // A type outside 0 to 4 shows no prompt and checks no touch, but the slow motion still
        // runs for the stay time.
        if (const int type = _data->touchType[currentIndex]; type == Tap) {
            QTEBase::ShowTouchOnceQTap(stayTime);
            touch = TouchController::Instance().StartTapOnceCheck(success);
        } else if (type >= 0 && type < Tap) {
            QTEBase::ShowBossSlide(Swipes[type].first, stayTime);
            touch = TouchController::Instance().StartSwipCheck(success, Swipes[type].second);
        }
        TimeController& time = TimeController::Instance();
        isSlow = time.ChangeTimeScale(stayTime, _data->timeScale[currentIndex], SlowPriority);
        // Taken right after the change, before another can follow. It counts only when isSlow is
        // set; otherwise the last change may belong to someone else.
        slowChange = time.LastChange();
    }
    void TouchSuccess() {
        // An answer that comes after the stage has closed must not close the next one.
        if (!currentStageStart) return;
        QTEBase::ParseEvaluate();
        // Ends the slow motion early, without waiting for the rest of the stay time.
        EndInput();
    }
    // Serves success, timeout and the end of the move alike. Call it only while a stage is open:
    // it advances the index, so a second call would skip a stage or read past the lists.
    void EndInput() {
        currentStageStart = false;
        if (isSlow) TimeController::Instance().EndChange(slowChange);
        QTEBase::StopTouch(touch);
        // The type belongs to the stage that closes; the index moves on in the same step.
        if (const int type = _data->touchType[currentIndex++]; type == Tap)
            QTEBase::HideTouchOnceQTap();
        else if (type >= 0 && type < Tap)
            QTEBase::HideBossSlide(Swipes[type].first);
    }

    // The stage that is open, or the next one to open.
    std::size_t currentIndex = 0;
    bool currentStageStart = false, isSlow = false;
    unsigned slowChange = 0;
    float startTime = 0;
    std::shared_ptr<TouchInputBase> touch;
};

struct ChuJueLieCheZhanData : ChuJueMultipleStageData {
    std::string targetAnimation;
    int targetEvent = 0;
    Float3 matchPosOffset; // where the victim is grabbed, in its model
    int grapBodyType = 0;  // with what
    // Both are shares of the strike: until the first he is drawn to the grabbing point, from the
    // second on the victim is dead.
    float grapTimePoint = 0, diePoint = 0;
    int chujueEffectID = 0;
    int effectID = 0;      // at the victim; -1 for none
    std::string animation; // of that effect

    template<class V>
    void Fields(V& v) {
        ChuJueMultipleStageData::Fields(v);
        v("targetAnimation", targetAnimation);
        v("targetEvent", targetEvent);
        v("matchPosOffset", matchPosOffset);
        v("grapBodyType", grapBodyType);
        v("grapTimePoint", grapTimePoint);
        v("diePoint", diePoint);
        v("chujueEffectID", chujueEffectID);
        v("effectID", effectID);
        v("animation", animation);
    }
};

/// Comes from a side that the camera sees, grabs the victim, and kills it during the strike.
class ChuJueLieCheZhan : public WithRow<ChuJueLieCheZhanData, ChuJueMultipleStage> {
    using Turning = RoleActionSmoothMatch::MatchRotateType;
    static constexpr float SearchAtMost = 1; // seconds; a search that fails never answers

    void Active() override {
        ChuJueBev::Active();
        const auto* camera = CamerasManager::Current();
        const engine::Node* eye = camera ? camera->CameraTrans() : nullptr;
        // Below zero, the camera looks against the way from the role to the victim. He then takes
        // a place to the left or right of the victim as the camera sees it; otherwise, or without
        // a camera, he goes straight in.
        if (eye && base::Dot(Horizontal(eye->Forward()), ToVictim()) < 0) {
            const Vec3 right = Horizontal(eye->Right());
            const bool facesRight = base::Dot(right, _target->Body().Forward()) > 0;
            // On the side to which the victim faces: with a stopDis of 2 and a victim that faces
            // right, the place is 2 units to its right.
            targetPos = _target->Position() + right * (facesRight ? _data->stopDis : -_data->stopDis);
            // Set before the search starts, because PathHandle drops an answer while this is
            // false.
            findPos = true;
            searchTime = Time();
            Man::PointFinderMng()->StartFind(_role->Position(), targetPos, {this, &ChuJueLieCheZhan::PathHandle},
                                             false);
        } else {
            // Has to come first: it parts the two if they share a position, and the direction to
            // the victim would have no length otherwise.
            FaceToFace();
            // Short of the victim by stopDis: from 0 to a victim at 10, a stopDis of 2 gives 8.
            targetPos = _target->Position() - ToVictim().Normalized() * _data->stopDis;
            CloseIn();
        }
        ShowWings();
    }
    void OnUpdate() override {
        // An empty path stands for a search that took too long, and leads to the direct approach.
        // An answer that comes later finds findPos cleared and is ignored.
        if (findPos && Time() - searchTime > SearchAtMost) PathHandle({}, 0, {});
        // Checked before the wait for the search, or a victim lost meanwhile would leave the move
        // waiting. Once the strike is on, it plays to its end even without a victim.
        if (!_target && !isStriking) return Break(); // there is nobody to strike
        if (findPos) return;
        if (!isStriking) {
            if (Arrives(_role->GetAction<RoleActionSmoothMatch>())) StartAction();
            return;
        }
        const float progress = UpdateStrike();
        // Asked for anew in each frame until the grabbing point is reached.
        if (progress < _data->grapTimePoint) Grab();
        // The flag is set the first time progress gets here, so effect and death come once, though
        // the condition holds for the rest of the strike. The effect needs the victim and goes
        // before the death.
        if (progress >= _data->diePoint && !std::exchange(targetDie, true) && _target) {
            FinishEffect(_data->chujueEffectID);
            KillTarget(DieType::WaitAnimation, 0);
        }
        if (enable) UpdateInput(progress);
    }

    Vec3 ToVictim() const { return Horizontal(_target->Position() - _role->Position()); }
    // A distance of exactly stopDis counts as far, so he still glides.
    bool IsFar() const { return ToVictim().Length() >= _data->stopDis; }
    void FaceToFace() {
        // Two equal positions give no direction to look in, so he is moved by one unit.
        if (_role->Position() == _target->Position()) _role->SetPosition(_role->Position() + Vec3::Forward);
        if (_data->otherFacePlayer) _target->LookAt(_role->Position());
        _role->LookAt(_target->Position());
    }
    void PathHandle(const std::vector<Vec3>& path, float, const base::Variant&) {
        // The flag is cleared last, so an answer refused for the other reasons doesn't count as
        // the end of the search.
        if (!IsRunning() || !_target || !std::exchange(findPos, false)) return;
        // Two points are a single straight stretch. A way with corners is not taken, as the glide
        // goes in a line, and an empty one means that none was found.
        if (path.size() != 2) {
            FaceToFace();
            return CloseIn();
        }
        targetPos = path.back();
        if (_data->otherFacePlayer) _target->LookAt(targetPos);
        // He glides even when near, since he has to get to the side first; only the way he turns
        // differs. CloseIn, by contrast, strikes at once from nearby.
        Glide(IsFar() ? Turning::EndRotate : Turning::MoveRotate);
    }
    void CloseIn() { IsFar() ? Glide(Turning::EndRotate) : StartAction(); }
    void Glide(Turning turning) {
        auto& match = _role->GetAction<RoleActionSmoothMatch>();
        match.ClearTempData();
        match.targetPos = targetPos;
        // From the goal to the victim, so he ends up facing it from whichever side he comes.
        match.targetDirection = _target->Position() - targetPos;
        match.rushSpeed = _data->rushSpeed;
        match.rotateType = turning;
        match.Active();
        StartRush(targetPos);
    }
    void StartAction() {
        RoleActionSpellAnimation& spell = PrepareStrike();
        // Between PrepareStrike, which clears the action, and Active, which starts it.
        spell.frozenXMove = false;
        _target->Animation().PlayAnimation(_data->targetAnimation,
                                           {.crossLength = CrossFade, .lineAction = _data->targetEvent});
        spell.Active();
        // Worked out once, as a point in the world: if the victim's clip moves it afterwards, the
        // point stays.
        targetMatchPos = _target->Body().TransObj().TransformPoint(Vec3(_data->matchPosOffset));
        Grab();
    }
    /// From then on the clip goes its own way.
    void Grab() {
        // The window runs from the start of the clip to grapTimePoint, the same share at which
        // OnUpdate stops calling this.
        _role->Animation().MatchTargetPos(targetMatchPos, static_cast<engine::BodyPart>(_data->grapBodyType), 0,
                                          _data->grapTimePoint);
    }
    void ShowWings() {
        if (_data->effectID == -1) return;
        const int wings = Man::Effect()->CreatEffect(_data->effectID, _target->Position(), _target->RotationEuler());
        // The creation hands back only an id, and there may be no effect behind it.
        if (EffectObject* effect = FindEffect(wings))
            effect->SetEffectBaseCreatHandle(
                [state = _data->animation](EffectBase& body, const base::Variant&) {
                    // The state name is a copy held by the handler, so it doesn't depend on this
                    // finisher being alive when the body is made.
                    if (auto* animator = body.GetNode()->GetBelow<engine::Animator>()) animator->CrossFade(state, 0);
                },
                {});
    }

    Vec3 targetPos, targetMatchPos;
    // The first is true while the search is unanswered, the second once the kill has been dealt
    // with.
    bool findPos = false, targetDie = false;
    float searchTime = 0;
};

} // namespace

// Rows of the tables name their classes by these strings, so renaming one here means changing the
// rows as well.
void RegisterFinishers() {
    using Classes = base::ClassRegistry;
    Classes::Register<ChuJueConfig>("ChuJueConfig").Base<ILocalConfig>();
    Classes::Register<ChuJueWaitNormalData>("ChuJueWaitNormalData");
    Classes::Register<ChuJueEffectData>("ChuJueEffectData");
    Classes::Register<ChuJueWaitNormal>("ChuJueWaitNormal");
    Classes::Register<ChuJueWaitLayDown>("ChuJueWaitLayDown").Base<ChuJueWaitNormal>();
    Classes::Register<ChuJue>("ChuJue").Base<ControlledState>();
    Classes::Register<ChuJueWait>("ChuJueWait").Base<BeControledState>();
    Classes::Register<BeChuJue>("BeChuJue").Base<BeControledState>();
    Classes::Register<ChuJueFree>("ChuJueFree").Base<FreeState>();

    Classes::Register<BehaviourConfig>("BehaviourConfig").Base<ILocalConfig>();
    RegisterScript<ChuJueBev, CSScriptBase>("ChuJueBev");
    RegisterScript<ChuJueBevExplodeTarget, ChuJueBev>("ChuJueBevExplodeTarget");
    RegisterScript<ChuJueMultipleStage, ChuJueBev>("ChuJueMultipleStage");
    RegisterScript<ChuJueLieCheZhan, ChuJueBev>("ChuJueLieCheZhan");
}
