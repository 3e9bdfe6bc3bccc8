/*
 * Runs a stage in which the player steers a substitute role while his own is held at a fixed
 * place, and keeps the fate of the two tied together. Active and Disactive frame the course and
 * call OnStart, OnSubstitute, OnAim, OnPause and OnStop at fixed points of it. The joystick moves
 * a point on the screen, which becomes a ray, and the casts and the indicator turn that ray into a
 * visible target. Skills are then used with the hit point that is stored in mHitPos. State and
 * substitute are shared by nearly everything here, and the substitute may be null even while the
 * stage runs.
 */
#include "world/content/dungeons/SubstituteStage.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/geometry/VectorTools.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/host/UIEventManager.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/input/InputManager.h"
#include "world/roles/FightTools.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/EventArguments.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"
#include "world/skills/SkillManager.h"

#include <ranges>

using base::Vec2;
using base::Vec3;
using ClientLogic::Debug;
using engine::Physics;
using engine::RayHit;

// The course of the stage.

void SubstituteStage::Init() {
    // There is one entry for each of the SKILLCOUNT buttons; where Skills is shorter, a default
    // config fills the gap. curFuwen points into this list, so it must not be refilled while a
    // button is remembered.
    for (std::size_t i = 0; i < SubstituteStageRow::SKILLCOUNT; ++i) {
        const RuneButtonConfigItem config = i < Data->Skills.size() ? Data->Skills[i] : RuneButtonConfigItem();
        fuwen.push_back({SkillConfig::Instance().GetFuWenData2(config.fuwenID), config});
    }
}

void SubstituteStage::LogState() const { Debug::LogFormat("State:{0}", static_cast<int>(state_)); }

void SubstituteStage::Active() {
    LogState();
    // The second test refuses a start before Init has filled the buttons.
    if (state_ != StageState::None || fuwen.size() != SubstituteStageRow::SKILLCOUNT) return;
    state_ = StageState::Running;
    Man::Event().Register(EventDefine::MapCopy, {this, &SubstituteStage::OnCopyMapMsg});
    Battle::Instance().CreatEnergy = false;
    lock_.HoldAt(Vec3(Data->PlayerPos));
    OnStart();
    // The substitute doesn't exist yet, so ShowHP does nothing here and AimAt stores its point
    // without casting a ray.
    ShowStage();
    CreateSubstitute(StartPose());
}

void SubstituteStage::CreateSubstitute(const Tran& pose) {
    substitude = Man::Roles()->CreatRole(Data->SubstitudeID, pose.GetPos(), pose.GetRot(), true);
    LogState();
    // After a failure the stage goes on without a substitute, which is why the other steps ask for
    // it first.
    if (!substitude) return;
    Role& role = *substitude;
    role.SetGroup(GroupType::Player);
    role.AddEvent(EventNotify::Death, {this, &SubstituteStage::OnSubstituteDeath});
    role.UI().ActiveRender(false);
    if (RoleSkill* skills = role.Skill()) {
        // The buttons' skills and the jump are not taken for granted in the role's own set, so
        // each new substitute gets them again, also the one made after a revival.
        for (const Button& button : fuwen) skills->AddNormalSkill(SkillOf(button));
        skills->AddNormalSkill(Data->JumpSkillID);
    }
    OnSubstitute(role);
    Man::Input()->SetTempControlTarget(base::ObjectRef(&role));
}

void SubstituteStage::OnSubstituteDeath(EventNotify, Role& role, const RoleEventParam*) {
    // The player dies with the substitute, but only with the present one. A role that was
    // replaced, or let go by Disactive, no longer matches and can die without him.
    if (substitude == &role && Client::CurrentRole()) Client::CurrentRole()->Die();
}

void SubstituteStage::ShowStage() {
    auto& camera = Level::TakeCamera(*this);
    camera.StandAt(CameraPose().GetPos(), CameraPose().GetRot());
    camera.SetDistance({});
    camera.SetFov(Data->CameraFov);
    camera.SetFar(Data->CameraFar);
    SetScreenMove();
    ShowHP();
}

void SubstituteStage::ShowHP() const {
    // The health shown to the player is that of the substitute; without one the display stays as
    // it was.
    if (!substitude) return;
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVE_BATLE,
                                        substitude->Attribute().GetHPPercent(), -1);
}

void SubstituteStage::OnFrame() {
    constexpr float PlatformRadius = 3;
    if (state_ == StageState::None) return;
    // Comes first, so that the distance below is measured from where the leap has ended.
    if (cutLeap_) Arrive();
    // At exactly 3 from the platform the substitute still counts as near, at 3.5 as too far.
    // Without a substitute the last answer stands.
    if (substitude) isTooFar = Distance(substitude->Position(), Platform().GetPos()) > PlatformRadius;
    OnStageFrame();
}

void SubstituteStage::Pause() {
    LogState();
    if (state_ != StageState::Running) return;
    // Set before the rest: from now on AimAt casts no ray, so the indicator hidden below isn't
    // drawn again from there.
    state_ = StageState::Pause;
    OnPause(true);
    if (substitude) substitude->SetGroup(GroupType::Neutral);
    HideIndicator();
}

void SubstituteStage::Continue() {
    LogState();
    if (state_ != StageState::Pause) return;
    // Has to precede ShowStage, whose aim is passed on to OnAim only in the running state.
    state_ = StageState::Running;
    OnPause(false);
    if (substitude) {
        substitude->SetGroup(GroupType::Player);
        substitude->UI().ActiveRender(false); // a revival shows the plates of all
    }
    ShowStage();
    SetScreenMove();
}

void SubstituteStage::OnCopyMapMsg(EventDefine /*id*/, const base::VariantList& param) {
    if (!Level::IsLocalRevive(param)) return;
    // This part applies in a running stage as well: the new substitute appears on the platform,
    // not at the start pose, and the player, now alive again, is held at his place once more.
    if (!substitude || substitude->IsDead()) { // whose death was the player's
        lock_.HoldAt(Vec3(Data->PlayerPos));
        CreateSubstitute(Platform());
        ShowHP();
    }
    // A stage that was never paused is done here; healing and the refill of energy belong to a
    // pause.
    if (state_ != StageState::Pause) return;
    if (substitude)
        substitude->Attribute().SetHP(substitude->Attribute().GetMaxHP());
    else
        Debug::LogErrorFormat("substitude:{0}", "null");
    Continue();
    AddEnergy(Data->Energy);
}

void SubstituteStage::Disactive() {
    LogState();
    // The state is None before anything is taken apart, so a second call, such as the one from
    // Cleanup, returns at once.
    if (std::exchange(state_, StageState::None) == StageState::None) return;
    Man::Event().Deregister(EventDefine::MapCopy, {this, &SubstituteStage::OnCopyMapMsg});
    ForgetCutLeap();
    InputManager* input = Man::Input();
    const Role* steered = input ? input->CurrentControlObject().As<Role>() : nullptr;
    // Must be worked out before the next line empties substitude, or this stage's own role would
    // look like somebody else's. If nothing is being steered, the input goes back to the player.
    const bool isOthers = steered && steered != substitude; // the next stage runs already
    // The member is already null when OnStop gets the role, so if it dies in there,
    // OnSubstituteDeath doesn't take the player along. The pointer is null when there was no
    // substitute.
    OnStop(std::exchange(substitude, nullptr).Get());
    lock_.Release();
    if (input && !isOthers) input->RecoverPlayerTarget();
    Level::ReturnCamera(*this);
}

void SubstituteStage::Cleanup() {
    Disactive();
    // Needed in its own right, as Disactive returns early when the stage has already stopped.
    HideIndicator();
}

void SubstituteStage::SetPlatform(const Level::Arguments& arguments) {
    // A call without arguments keeps the previous platform. The text also goes along with each
    // skill as its message, see UseSkill.
    if (arguments.empty()) return;
    strPlatform = arguments[0];
    Debug::LogFormat("strPointIndex:{0},State:{1}", strPlatform, static_cast<int>(state_));
}

// The aim.

void SubstituteStage::SetScreenMove() {
    ControlPanel* joystick = PanelManager::ControlIfAny();
    // Without a joystick the direction is zero: the point stays where it is, but the aim is still
    // cast anew.
    const Vec3 direction = joystick ? joystick->GetCurrentDirectionValue() * joystick->GetCurrentDistance() : Vec3();
    MoveAim({direction.x, direction.y});
}

void SubstituteStage::MoveAim(Vec2 direction) {
    constexpr float moveSpeed = 0.3f; // of the screen, in a second
    // With the stick at (1, 0) and a frame of 0.02 seconds, x goes from 0.5 to 0.5 + 0.02 * 0.3 =
    // 0.506. The clamp then keeps the point within the screen, from 0 to 1.
    const Vec2 moved = screenPos + direction * (engine::Time::Delta() * moveSpeed);
    AimAt({base::Clamp01(moved.x), base::Clamp01(moved.y)});
}

void SubstituteStage::AimAt(Vec2 point) {
    // Each move starts from the stored point, so a single NaN would spoil all that follow; it
    // becomes 0 instead. The point is stored even when no ray can be cast.
    screenPos = {std::isnan(point.x) ? 0 : point.x, std::isnan(point.y) ? 0 : point.y};
    const engine::Camera* camera = CamerasManager::Camera().EngineCamera();
    if (state_ == StageState::Running && substitude && camera) OnAim(camera->ViewportRay(screenPos));
}

RayHit SubstituteStage::CastForEnemy(const base::Ray& ray) const {
    // A sphere also catches an enemy that the exact line would just miss. Only the first hit
    // counts: if that is the substitute itself or a friend, the result is an empty hit, even with
    // an enemy behind. The substitute must exist once a target has been found.
    const RayHit hit =
        Physics::SphereCast(ray.origin, Data->Radius, ray.direction, Physics::Unlimited, engine::HurtLayers);
    const ITargetable* target = FightTools::GetTargetFromCollider(hit.collider.Get());
    return target && target != substitude.Get() && !Battle::IsFriendly(substitude->Group(), *target) ? hit : RayHit();
}

RayHit SubstituteStage::CastForGround(const base::Ray& ray) {
    return Physics::RayCast(ray.origin, ray.direction, Physics::Unlimited, engine::GroundLayers);
}

void SubstituteStage::ShowIndicator(Vec3 start, const RayHit& hit, bool onGround) {
    // Makes the effect on first use and keeps it for later frames; false means that there is none
    // to place.
    const auto show = [](base::Ref<EffectObject>& effect, int id) {
        if (!effect) effect = FindEffect(Level::Effects().CreatEffect(id));
        return static_cast<bool>(effect);
    };
    if (show(lineIndicator_, Data->EffLineIndicator)) {
        // The control point of the arc. With start and hit 10 apart, a centre of 0.5 and a bend of
        // 0.2, it lies halfway between them and 10 * 0.2 = 2 higher.
        const Vec3 middle = Lerp(start, hit.point, Data->EffLineIndicatorCenter) +
                            Vec3::Up * (Distance(start, hit.point) * Data->EffLineIndicatorBend);
        // At least one section, since the loop divides by it. Four sections give five points, at
        // 0, 0.25, 0.5, 0.75 and 1, so both ends are included.
        const int sections = std::max(1, Data->EffIndicatorSections);
        std::vector<Vec3> points;
        for (int i = 0; i <= sections; ++i)
            points.push_back(OnArc(start, middle, hit.point, static_cast<float>(i) / static_cast<float>(sections)));
        lineIndicator_->SendEffectMessage("SetPoints", base::ToVariant(points), true);
    }
    if (!onGround) {
        EffectManager::DestroyEffect(groundIndicator_, false);
    } else if (show(groundIndicator_, Data->EffGroundIndicator)) {
        groundIndicator_->SetPos(hit.point);
        // Turned by the normal of the surface, so that the mark follows a slope.
        groundIndicator_->Trans()->SetRotation(Utility::VectorTools::GetForwardUpRotation(hit.normal, Vec3::Right));
    }
    if (show(airIndicator_, Data->EffAirIndicator)) airIndicator_->SetPos(hit.point);
}

void SubstituteStage::HideIndicator() {
    for (auto* effect : {&lineIndicator_, &groundIndicator_, &airIndicator_})
        EffectManager::DestroyEffect(*effect, false);
}

// Buttons and jumps.

const SubstituteStage::Button* SubstituteStage::FindButton(int id) const {
    // Buttons without rune data are passed over, and of two with the same id the first one wins.
    // The pointer leads into fuwen.
    const auto found =
        std::ranges::find_if(fuwen, [&](const Button& button) { return button.fuwen && button.fuwen->id == id; });
    return found == fuwen.end() ? nullptr : &*found;
}

void SubstituteStage::OnClickFuwen(int id) {
    const Button* button = FindButton(id);
    if (!button) return;
    LogRune(id, SkillOf(*button));
    curFuwen = button;
    // The cost is handed on as a negative gain: a cost of 30 becomes AddEnergy(-30).
    AddEnergy(-button->fuwen->cost);
    // If the skill has no data, the cooldowns of the previous click remain.
    if (const SkillBaseData* skill = SkillManager::GetSkillBaseData(SkillOf(*button))) {
        FuwenSkillCD = skill->coolDownTime;
        PublicCoolDownTime = skill->publicCoolDownTime;
    }
}

bool SubstituteStage::IsSpellAvalible(int id) const {
    const Button* button = FindButton(id);
    // Says no only if the substitute's skills do; an unknown id, a missing substitute or one
    // without skills counts as available.
    return !button || !substitude || !substitude->Skill() || substitude->Skill()->IsSpellAvalible(SkillOf(*button));
}

bool SubstituteStage::UseSkill(const Button* button) {
    if (!button) {
        Debug::LogWarning("not find skill data");
        return false;
    }
    // A missing substitute is reported as true, unlike a missing button, so false doesn't cover
    // every case in which no skill was used.
    if (!substitude || !substitude->Skill() || !substitude->GetTrans()) return true;
    RoleDataElement& data = substitude->Data();
    // Written before the skill starts, because the call itself passes only the id and the
    // direction.
    data.CurrentSkillMessage = strPlatform;
    data.CurrentSkillTargetPoint = mHitPos;
    data.CurrentDirection = substitude->Body().Forward();
    LogShot(SkillOf(*button));
    return substitude->Skill()->ForceUseSkillByID(SkillOf(*button), data.CurrentDirection);
}

std::optional<std::size_t> SubstituteStage::JumpPoint(const Level::Arguments& arguments) const {
    // A missing number becomes -1, which turns into the largest size_t and fails the test below,
    // as any negative index does. With three points configured, 2 is the last that can pass.
    const auto index = static_cast<std::size_t>(Level::FirstNumber(arguments).value_or(-1));
    if (index >= std::min(SubstituteStageRow::JUMPPOINT, Data->JumpFourPoints.size())) return std::nullopt;
    return index;
}

void JumpEndConfigItem::TakeEffect() const {
    // Both lists are worked off from back to front, and all clusters are deleted before the first
    // message goes out.
    for (const std::string& cluster : std::views::reverse(KillCluster))
        Man::Roles()->DeleteRoleByHashID(RoleManager::StringToClusterID(cluster), DeleteClusterType::DeleteRule);
    for (const std::string& message : std::views::reverse(EndMessage)) SendTextEvent(message);
}

bool SubstituteStage::AwaitsRevival() const {
    const Role* player = Client::CurrentRole();
    // A paused stage counts too. The answer turns false as soon as OnCopyMapMsg has made a new
    // substitute.
    return state_ != StageState::None && player && player->IsDead() && (!substitude || substitude->IsDead());
}

void SubstituteStage::Arrive() {
    // The leap must be there, which OnFrame checks. It is taken out first, so one that is set
    // while the landing takes effect isn't lost.
    const Leap leap = *std::exchange(cutLeap_, std::nullopt);
    if (substitude && !substitude->IsDead()) {
        RoleMotion& motion = substitude->Motion();
        if (motion.IsFly()) motion.AddFlyForceSpeed({}, 0, 0, leap.place.y); // no farther
        substitude->SetPosition(leap.place);
    }
    // Happens even if the substitute is dead or gone, so what depends on the landing still goes
    // ahead.
    leap.landing.TakeEffect();
}

// The caller has to make sure that there is a substitute; the same holds for StartSpell.
void SubstituteStage::PrepareJumpback() const {
    substitude->Data().CurrentSharedObj = {}; // that was for the jump before
    substitude->Data().CurrentSkillTargetPoint = Platform().GetPos();
    substitude->Data().CurrentDirection = Platform().GetRot();
    if (RoleSkill* skills = substitude->Skill()) skills->AddNormalSkill(Data->JumpbackSkillID);
}

bool SubstituteStage::StartSpell(int skillID) const {
    return substitude->AI().StartSpell(skillID, nullptr, substitude->Body().Forward());
}
