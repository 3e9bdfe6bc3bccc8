/*
 * Runs a stage in which the player's substitute shoots from platforms, leaps away and back, and
 * meets the boss in a duel of beams. Each frame updates the aim and repeats the shot while its
 * button is held. A beam skill drives the duel through StartYindao, PauseYindao and EndYindao and
 * asks YinDaoPoint about recent taps; meanwhile IsInCombat turns the first button into the tap and
 * hides the aim. Level events start the jumps and control the charge of the boss. OnStop has to
 * undo what OnStart and the duel set up, because timers and callbacks refer to the stage.
 */
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"

#include "common/geometry/VexaMathExpand.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "logic/support/Debug.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/host/UIEventManager.h"
#include "world/ai/AiStateMachine.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/EventArguments.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;
using ClientLogic::Debug;

namespace {
void ShowCharging(int state) {
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVE_BATLE, -1, state);
}
} // namespace

void CheckpointLonghaihuangdi1::RegisterClass() {
    using Self = CheckpointLonghaihuangdi1;
    // The registered name differs from that of the C++ type, so the string has to stay as it is
    // even if the type is renamed.
    base::ClassRegistry::Register<RuneButtonConfigItem>("CheckpointLonghaihuangdi1ButtonSkill_ConfigItem");
    base::ClassRegistry::Register<CheckpointLonghaihuangdi1JumpEnd>("CheckpointLonghaihuangdi1JumpEnd");
    RegisterStage<Self, CheckpointLonghaihuangdi1_ConfigItem>("CheckpointLonghaihuangdi1")
        .Operation("UseNormalSkill", &Self::UseNormalSkill)
        .Operation("AddEnergy", &Self::AddEnergyByText)
        .Operation("UpdateAddPercentState_OnEvent", &Self::UpdateAddPercentState_OnEvent)
        .Operation("OnBossFullEnergy", &Self::OnBossFullEnergy);
}

// Data is typed as a more general row. The cast fits because RegisterClass pairs this stage with
// CheckpointLonghaihuangdi1_ConfigItem.
const CheckpointLonghaihuangdi1_ConfigItem& CheckpointLonghaihuangdi1::Own() const {
    return base::Deref(dynamic_cast<const CheckpointLonghaihuangdi1_ConfigItem*>(&*Data));
}

const Tran& CheckpointLonghaihuangdi1::PoseAt(const std::vector<Tran>& poses, std::size_t platform) {
    // Static, since the function returns a reference that must outlive the call.
    static constexpr Tran None;
    // A platform beyond the list takes the last pose: with three poses, platform 5 gets index 2.
    // The empty case comes first because size() - 1 would wrap around.
    return poses.empty() ? None : poses[std::min(platform, poses.size() - 1)];
}

void CheckpointLonghaihuangdi1::OnStart() {
    const auto& row = Own();
    running_ = this;
    // The aim starts switched off in one case: a stage without isKongzhan that has IsUseYindao
    // set.
    mIsCanShowIndicator = row.isKongzhan || !row.IsUseYindao;
    mYindaoStep = row.isKongzhan && row.IsUseYindao ? Lesson::Begun : Lesson::None;
    AddEnergy(row.StartEnergy);
    // Without isKongzhan there is no charge timer, and SetUpdateAddPercentState then does nothing.
    if (!row.isKongzhan) return;
    const auto charge = Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { ++monsterAdd; });
    monsterAddTimer = Utils::IntervalTimer::Create(row.MonsterDelta, charge, !row.IsUseYindao);
}

void CheckpointLonghaihuangdi1::OnSubstitute(Role& role) {
    IsInCombat = holdsTarget_ = false; // the duel has ended with the one before
    // A substitute who appears while the stage counts as away hasn't jumped himself, so isTooFar
    // may not hold for him. This flag lets Jumpback accept him all the same.
    isBackAlready_ = isAway_;
    role.AddEvent(EventNotify::HPChange, {this, &CheckpointLonghaihuangdi1::ReportHP});
    // Runes whose skill the role doesn't have are passed over; the others learn their place in
    // fuwen.
    for (int i = 0; i < std::ssize(fuwen) && role.Skill(); ++i)
        if (RoleSkillInstance* skill = role.Skill()->GetSkillInstance(SkillOf(base::At(fuwen, i)))) {
            skill->SetSkillRuneInfo(1, i);
            skill->SetSubstitudeID(Data->SubstitudeID);
        }
}

void CheckpointLonghaihuangdi1::OnStop(Role* role) {
    if (running_ == this) running_ = nullptr; // or the next one runs already
    isAway_ = false;
    CleanupFunc::Cleanup(monsterAddTimer);
    lessonTimers_.Cleanup();
    // The skill of a duel that is cut short no longer finds this stage.
    IsInCombat = holdsTarget_ = false;
    curUseNormalFuwen = nullptr;
    // Otherwise a later tap could call into the skill of a duel that is over.
    yindaoCallback = {};
    if (role) role->Destroy();
}

void CheckpointLonghaihuangdi1::OnCopyMapMsg(EventDefine id, const base::VariantList& param) {
    std::string text;
    for (const base::Variant& argument : param) text += argument.Print();
    const int length = static_cast<int>(param.size()), state = static_cast<int>(State());
    Debug::LogFormat("Length:{0},str{1},State{2}", length, text, state);
    // Logged separately because param[0] exists just for a message with arguments.
    if (!param.empty()) Debug::LogFormat("Length:{0},str{1},State{2},type:{3}", length, text, state, param[0].Print());
    SubstituteStage::OnCopyMapMsg(id, param);
}

void CheckpointLonghaihuangdi1::OnStageFrame() {
    IsShowIndicator() ? SetScreenMove() : HideIndicator();
    // Asked again after the shot, because using a skill may itself end the stage, and then no
    // energy may be added.
    const auto runs = [this] { return State() == StageState::Running; };
    if (runs() && curUseNormalFuwen && UseSkill(curUseNormalFuwen) && runs()) AddEnergy(Own().HarmAddEnergy);
}

// The aim.

bool CheckpointLonghaihuangdi1::IsShowIndicator() const {
    return YinDaoControlIndicatorIndicator && mIsCanShowIndicator && !isTooFar && !IsInCombat;
}

void CheckpointLonghaihuangdi1::IndicatorMoveHere(Vec3 hitPos) {
    const Vec3 point = base::Deref(CamerasManager::Camera().EngineCamera()).WorldToViewport(hitPos);
    AimAt({point.x, point.y});
}

void CheckpointLonghaihuangdi1::OnAim(const base::Ray& ray) {
    // Without ground under the ray, the previous mHitPos and indicator stay as they are.
    const engine::RayHit ground = IsShowIndicator() ? CastForGround(ray) : engine::RayHit();
    if (!ground) return;
    const engine::RayHit enemy = Data->isKongzhan ? CastForEnemy(ray) : engine::RayHit();
    // An enemy on the ray takes the shot, but the indicator is still drawn at the ground behind or
    // below.
    mHitPos = enemy ? enemy.point : ground.point;
    const engine::Node* from = substitude->Body().GetEffectTrans(Own().EffIndicatorFromPos);
    ShowIndicator(from ? from->Position() : substitude->Position(), ground, !Data->isKongzhan);
}

Vec3 CheckpointLonghaihuangdi1::OnArc(Vec3 start, Vec3 middle, Vec3 end, float share) const {
    return VexaMathExpand::PointOnPath(std::array{start, middle, end}, share);
}

// Buttons.

void CheckpointLonghaihuangdi1::LogRune(int id, int /*skillID*/) const { Debug::LogFormat("OnClickFuwen:{0}", id); }

void CheckpointLonghaihuangdi1::LogShot(int skillID) const { Debug::LogFormat("UseSkill {0}", skillID); }

void CheckpointLonghaihuangdi1::OnClickSkillDown(int skillIndex) {
    if (!TakesPresses()) return;
    // In the duel a press is a tap, and other buttons are ignored so that no rune skill interrupts
    // the beam.
    if (IsInCombat) {
        if (skillIndex != 0) return;
        mLastHitTime = engine::Time::Now();
        CamerasManager::Camera().Shake().StartShake(Own().BattleShake);
        // Emptied before the call, so one pause is ended by one tap; further taps just renew
        // mLastHitTime.
        std::exchange(yindaoCallback, {})();
    } else if (skillIndex == 0) {
        // Remembered, not fired: OnStageFrame shoots with it on each frame until the button is
        // released.
        curUseNormalFuwen = &fuwen.back();
    } else {
        UseSkill(curFuwen);
        // The first press of a rune button moves the lesson on, whether or not the skill went off.
        // Later presses find another step and don't schedule a second duel.
        if (mYindaoStep != Lesson::Begun) return;
        mYindaoStep = Lesson::RuneUsed;
        lessonTimers_.AddTimepoint(Own().LessUI1Timer,
                                   CallBack::ThisLife(this, &CheckpointLonghaihuangdi1::CallForDuel));
    }
}

void CheckpointLonghaihuangdi1::OnClickSkillUp(int skillIndex) {
    if (skillIndex == 0) curUseNormalFuwen = nullptr;
}

void CheckpointLonghaihuangdi1::UseNormalSkill(const Level::Arguments& arguments) {
    const std::optional<int> id = Level::FirstNumber(arguments);
    if (!id || !substitude || !substitude->Skill()) return;
    Debug::LogFormat("UseNormalSkill:{0}", *id);
    // The role has to own the skill before StartSpell can use it.
    substitude->Skill()->AddNormalSkill(*id);
    StartSpell(*id);
}

void CheckpointLonghaihuangdi1::AddEnergyByText(const Level::Arguments& arguments) {
    if (State() == StageState::Running) AddEnergy(Level::FirstNumber(arguments).value_or(0));
}

// Jumps.

bool CheckpointLonghaihuangdi1::ForceSpell(int skillID) {
    // Keeps hold of the same role, since the spell may replace or clear substitude, and the check
    // must be switched on again for the role it was switched off for. Callers make sure that there
    // is a substitute.
    const base::Ref<Role> role = substitude;
    role->AI().StateMachine().UseValidCheck = false;
    const bool hasStarted = StartSpell(skillID);
    if (hasStarted) ForgetCutLeap();
    if (role) role->AI().StateMachine().UseValidCheck = true;
    return hasStarted;
}

void CheckpointLonghaihuangdi1::UseJumpSkill(const Level::Arguments& arguments) {
    if (arguments.empty()) return;
    const std::optional<std::size_t> index = JumpPoint(arguments);
    const auto& landings = Own().JumpEndMessage;
    const auto landing = index && *index < landings.size() ? landings[*index] : nullptr;
    // Set even when nobody is there to jump, so that Jumpback can still move a substitute awaiting
    // revival to the next platform.
    isAway_ |= index.has_value() && State() != StageState::None;
    if (AwaitsRevival()) return landing ? landing->TakeEffect() : void(); // from which the level goes on
    if (!substitude) return;
    Debug::LogFormat("UseJumpSkill:{0},State:{1}", arguments[0], static_cast<int>(State()));
    // Any jump event with arguments drops the held shot, even one whose point isn't recognised.
    curUseNormalFuwen = nullptr;
    if (!index) return;
    isBackAlready_ = false;
    AddEnergy(-Data->Energy);
    substitude->Attribute().SetHP(substitude->Attribute().GetMaxHP());
    // Target and landing are stored before ForceSpell, so that they are in place when the skill
    // starts.
    substitude->Data().CurrentSkillTargetPoint = Vec3(Data->JumpFourPoints[*index]);
    substitude->Data().CurrentSharedObj = base::ObjectRef(landing);
    Debug::LogFormat("spell:{0}", ForceSpell(Data->JumpSkillID));
}

void CheckpointLonghaihuangdi1::Jumpback() {
    Debug::LogFormat("Jumpback:State {0} curPlatIndex {1}", static_cast<int>(State()), CurPlatform());
    const std::size_t next = std::min(curPlatIndex + 1, CheckpointLonghaihuangdi1_ConfigItem::Platforms - 1);
    if (!substitude) {
        // The exchange lets one absence advance the platform once, however often the event comes.
        if (AwaitsRevival() && std::exchange(isAway_, false)) curPlatIndex = next; // where the new one will be
        return Debug::LogWarning("10202 jumpback fail:substitude");
    }
    // A substitute who hasn't left has nothing to return from; going on would skip a platform.
    if (!isTooFar && !isBackAlready_) return Debug::LogWarning("10202 jumpback fail:isTooFar");
    isAway_ = isBackAlready_ = false;
    curPlatIndex = next;
    PrepareJumpback();
    // If the skill doesn't start, the role is put on the platform directly, so the level can't get
    // stuck with him away. If the attempt has removed him, there is nobody to place.
    if (ForceSpell(Data->JumpbackSkillID) || !substitude) return;
    substitude->SetPosition(Platform().GetPos());
    substitude->SetRotationEuler(Platform().GetRot());
    Debug::LogWarning("10202 jumpback fail:isSpellSuccess");
}

// The charge of the boss.

void CheckpointLonghaihuangdi1::SetUpdateAddPercentState(bool open) {
    // Repeating the present state changes nothing, so a running interval isn't restarted by a
    // second "on".
    if (!monsterAddTimer || open == monsterAddTimer->IsRunning()) return;
    if (!open) return monsterAddTimer->Pause();
    // A paused timer keeps its progress; one that has not been started yet needs Active.
    monsterAddTimer->IsPause() ? monsterAddTimer->Continue() : monsterAddTimer->Active();
}

void CheckpointLonghaihuangdi1::UpdateAddPercentState_OnEvent(const Level::Arguments& arguments) {
    const std::optional<int> state = Level::FirstNumber(arguments);
    if (!state) return;
    SetUpdateAddPercentState(*state != 0);
    ShowCharging(*state);
}

void CheckpointLonghaihuangdi1::OnBossFullEnergy() {
    SendTextEvents(Data->KillMonstersMessage);
    monsterAdd = 0;
}

// The duel, and the lesson about it.

void CheckpointLonghaihuangdi1::PlayClip(const std::string& clip) const {
    if (substitude) substitude->Behavior().Start<PlayAnimation>(PlayAnimation::CreatParam(clip, 0, 0, 0, false));
}

void CheckpointLonghaihuangdi1::StartYindao() {
    // The first button now means a tap, so a shot still held from before must not go on firing.
    curUseNormalFuwen = nullptr;
    IsInCombat = true;
    // The flag records that this duel made the role untargetable, so a repeated start doesn't set
    // it twice and EndYindao knows that it has to lift it.
    if (substitude && !std::exchange(holdsTarget_, true))
        substitude->SetStateValue(RoleStateValue::Not_Targetable, true);
    PlayClip(Own().BattleStartAnim);
}

void CheckpointLonghaihuangdi1::PauseYindao(CallBack callback) {
    yindaoCallback = std::move(callback);
    PlayClip(Own().BattleAnim);
}

void CheckpointLonghaihuangdi1::EndYindao() {
    IsInCombat = false;
    if (substitude) {
        // The beam skill calls this for an unanswered beam too, when nothing was set and nothing
        // may be lifted.
        if (std::exchange(holdsTarget_, false)) substitude->SetStateValue(RoleStateValue::Not_Targetable, false);
        substitude->Behavior().Start<Idle>();
    }
    if (mYindaoStep == Lesson::Duel) {
        mYindaoStep = Lesson::Done;
        RefillAfter(Own().LessUI3Timer);
    }
    ShowCharging(1);
}

bool CheckpointLonghaihuangdi1::YinDaoPoint() const {
    // False before the first tap. With BattleDeltaTouch 0.3, a tap at 10.0 counts until just
    // before 10.3, so the player has to keep tapping.
    return mLastHitTime && engine::Time::Now() - *mLastHitTime < Own().BattleDeltaTouch;
}

void CheckpointLonghaihuangdi1::CallForDuel() {
    constexpr std::size_t BeamButton = 2;
    if (substitude && substitude->Skill()) substitude->Skill()->StopSkill(SkillOf(fuwen[BeamButton]));
    SendTextEvent("107(124100704,240116)"); // the boss uses its skill
    // EndYindao looks for this step to complete the lesson and refill the energy once more.
    mYindaoStep = Lesson::Duel;
    RefillAfter(Own().LessUI2Timer);
}

void CheckpointLonghaihuangdi1::RefillAfter(float seconds) {
    // Captures the stage unguarded, which holds because OnStop clears lessonTimers_.
    lessonTimers_.AddTimepoint(seconds, [this] { AddEnergy(Data->Energy); });
}
