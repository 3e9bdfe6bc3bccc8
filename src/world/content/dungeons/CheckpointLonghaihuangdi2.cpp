/*
 * Runs a shooting stage on one platform on top of SubstituteStage, where the substitute fires
 * runes, leaps away and back, and has its kills counted. Button presses go straight to UseSkill,
 * while leaps pass through Leap, which starts the skill at once or leaves the request in dueJump_
 * for OnStageFrame to repeat. OnStart and OnStop add and remove the listener for deaths as a pair,
 * and between them OnRoleDie sends the messages of the row once enough enemies have fallen.
 */
#include "world/content/dungeons/CheckpointLonghaihuangdi2.h"

#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/device/Input.h"
#include "engine/physics/Physics.h"
#include "logic/support/Debug.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/level/CheckpointManager.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/EventArguments.h"
#include "world/skills/RoleSkill.h"

using base::Vec3;
using ClientLogic::Debug;

void CheckpointLonghaihuangdi2::RegisterClass() {
    base::ClassRegistry::Register<CheckpointLonghaihuangdi2JumpEnd>("CheckpointLonghaihuangdi2JumpEnd");
    RegisterStage<CheckpointLonghaihuangdi2, CheckpointLonghaihuangdi2_ConfigItem>("CheckpointLonghaihuangdi2");
}

const CheckpointLonghaihuangdi2_ConfigItem& CheckpointLonghaihuangdi2::Own() const {
    return base::Deref(dynamic_cast<const CheckpointLonghaihuangdi2_ConfigItem*>(&*Data));
}

void CheckpointLonghaihuangdi2::Init() {
    Own(); // throws for a row of the other stage
    SubstituteStage::Init();
}

void CheckpointLonghaihuangdi2::OnStart() {
    last_ = this;
    Man::Message().Register(GlobleMSGType::RoleDie, {this, &CheckpointLonghaihuangdi2::OnRoleDie});
    AddEnergy(Data->Energy);
}

void CheckpointLonghaihuangdi2::OnSubstitute(Role& role) {
    role.AddEvent(EventNotify::GetHarm, {this, &CheckpointLonghaihuangdi2::ReportHP});
}

void CheckpointLonghaihuangdi2::OnStop(Role* role) {
    Man::Message().Remove(GlobleMSGType::RoleDie, {this, &CheckpointLonghaihuangdi2::OnRoleDie});
    // A leap still waiting is dropped here, or the next run would begin with it.
    dueJump_ = {};
    if (role) role->Die();
}

void CheckpointLonghaihuangdi2::OnRoleDie(const base::ObjectRef& /*sender*/, MSGArgs& args) {
    const base::Ref<Role> dead = dynamic_cast<ArgsRole&>(args).SourceRole();
    const RoleBattle* battle = dead ? dead->Ele<RoleBattle>() : nullptr;
    if (!substitude || !battle || Battle::IsFriendly(substitude->Group(), *dead)) return;
    // The order matters: killCount goes up only when the last harm came from the substitute. With
    // KillMonsters at 3, the first two kills return here at 1 and 2, the third goes on and resets
    // the count, so the messages go out again at the sixth.
    if (substitude != battle->LastHarmSource().As<Role>() || ++killCount < Own().KillMonsters) return;
    killCount = 0;
    SendTextEvents(Data->KillMonstersMessage);
}

void CheckpointLonghaihuangdi2::OnStageFrame() {
    // A dead substitute keeps its request, which is tried again once a living one stands there.
    if (dueJump_ && substitude && !substitude->IsDead()) dueJump_();
    isTooFar ? HideIndicator() : SetScreenMove();
    if (CheckpointManager::IsTrueCheckpoint(GetNode())) ReadTestKeys();
}

void CheckpointLonghaihuangdi2::ReadTestKeys() {
    constexpr int TestEnergy = 20;
    const engine::Input& input = engine::Input::Get();
    if (input.WasKeyPressed('I') && State() == StageState::Running) AddEnergy(TestEnergy);
    // The keys use the same handlers as the buttons, so a test press meets the same checks, and
    // letting go ends a channelled skill.
    for (const auto& [key, skillIndex] : {std::pair{'O', 0}, {'P', 1}}) {
        if (input.WasKeyPressed(key)) OnClickSkillDown(skillIndex);
        if (input.WasKeyReleased(key)) OnClickSkillUp(skillIndex);
    }
    MoveAim(input.KeyAxes());
}

void CheckpointLonghaihuangdi2::OnAim(const base::Ray& ray) {
    engine::RayHit hit = Data->isKongzhan ? CastForEnemy(ray) : engine::RayHit();
    // The ground is tried when no enemy was hit, or when the stage doesn't aim at enemies at all.
    if (!hit) hit = CastForGround(ray);
    if (!hit) return;
    // Stored before the check of the distance, so the point stays current even while the indicator
    // is hidden.
    mHitPos = hit.point;
    if (isTooFar) return HideIndicator();
    ShowIndicator(CentreOf(*substitude), hit, !Data->isKongzhan);
}

Vec3 CheckpointLonghaihuangdi2::OnArc(Vec3 start, Vec3 middle, Vec3 end, float share) const {
    // A cubic curve with both of its inner points in the middle.
    const float rest = 1 - share;
    // The two inner terms add up to 3 * rest * share, because rest + share is 1. Halfway, the
    // weights are 0.125, 0.75 and 0.125.
    return start * (rest * rest * rest) + middle * (3 * rest * share) + end * (share * share * share);
}

void CheckpointLonghaihuangdi2::LogRune(int id, int skillID) const {
    Debug::LogFormat("State:{0},id:{1},skillID:{2}", static_cast<int>(State()), id, skillID);
}

void CheckpointLonghaihuangdi2::OnClickSkillDown(int skillIndex) {
    Debug::LogFormat("State:{0},OnClickSkillDown:{1}", static_cast<int>(State()), skillIndex);
    if (!TakesPresses()) return;
    // Button 0 fires the last entry of fuwen, which must not be empty; any other index fires the
    // chosen rune.
    if (skillIndex == 0) return void(UseSkill(&fuwen.back()));
    // When the skill is refused, curFuwen stays chosen and the player can press again.
    if (!UseSkill(curFuwen)) return;
    if (curFuwen->config.isYindao) curUseYindaoFuwen = curFuwen;
    curFuwen = nullptr;
}

void CheckpointLonghaihuangdi2::OnClickSkillUp(int skillIndex) {
    Debug::LogFormat("OnClickSkillUp:{0}", skillIndex);
    // The exchange forgets the rune at once, so a second release stops nothing. Releasing button 0
    // leaves a channelled rune running.
    const Button* channelled = skillIndex == 0 ? nullptr : std::exchange(curUseYindaoFuwen, nullptr);
    if (channelled && substitude && substitude->Skill()) substitude->Skill()->StopSkill(SkillOf(*channelled));
}

void CheckpointLonghaihuangdi2::UseJumpSkill(const Level::Arguments& arguments) {
    if (arguments.empty() || !substitude) return;
    Debug::LogFormat("strPointIndex:{0},State:{1}", arguments[0], static_cast<int>(State()));
    if (const std::optional<std::size_t> index = JumpPoint(arguments)) TryJump(*index);
}

void CheckpointLonghaihuangdi2::TryJump(std::size_t index) {
    // Target and landing message must be in the role's data before Leap starts the skill. They are
    // written anew at each retry. The callers have checked that there is a substitute.
    substitude->Data().CurrentSkillTargetPoint = Vec3(Data->JumpFourPoints[index]);
    const auto& landings = Own().JumpEndMessage;
    substitude->Data().CurrentSharedObj = base::ObjectRef(index < landings.size() ? landings[index] : nullptr);
    Leap(Data->JumpSkillID, [this, index] { TryJump(index); });
}

void CheckpointLonghaihuangdi2::Jumpback() {
    Debug::LogFormat("Jumpback:{0}", static_cast<int>(State()));
    TryJumpback();
}

void CheckpointLonghaihuangdi2::TryJumpback() {
    // The way back replaces a jump that is still waiting, and is itself dropped when the
    // substitute isn't far off.
    dueJump_ = {};
    if (!substitude || !isTooFar) return;
    PrepareJumpback();
    Leap(Data->JumpbackSkillID, {this, &CheckpointLonghaihuangdi2::TryJumpback});
}

void CheckpointLonghaihuangdi2::Leap(int skillID, CallBack again) {
    const bool hasStarted = StartSpell(skillID);
    if (hasStarted) ForgetCutLeap();
    // Only a skill that the substitute has but can't start now is worth repeating. With an unknown
    // skill or no substitute, dueJump_ is emptied, and it is emptied after a success too.
    const bool isBusy = !hasStarted && substitude && substitude->Skill() && substitude->Skill()->ContainsSkill(skillID);
    dueJump_ = isBusy ? std::move(again) : CallBack();
}
