/*
 * Runs a flight in which the player rides a mount made for the occasion, and registers that stage
 * with its operations by name. Active creates the mount, ties player, input and an anchor node to
 * it, and Disactive takes this apart again and kills the mount. In between, a handler on the
 * mount's health pauses the flight, and the message of the local player's revival resumes it. The
 * anchor is made in Init and outlives the single flight, so Init has to come before Active, and
 * Cleanup destroys it last.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/host/UIEventManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/PlayerBattle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/content/checkpoints/Register.h"
#include "world/content/skills/Summons.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointBase.h"
#include "world/level/LevelRunner.h"
#include "world/level/MarkSceneObject.h"
#include "world/motion/MoveLogic.h"
#include "world/roles/MonsterFuWen.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleUIElement.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/scene/SceneObject.h"
#include "world/skills/RoleSkillInstance.h"

using base::Vec3;
using ClientLogic::Debug;

namespace {

struct CheckpointTiankongzhicheng_ConfigItem : CheckpointConfigItem {
    // The mount.
    int HorseSID = 0, HorseFlySkill = 0;
    Tran HorsePos;
    Float2 HorseMoveRange;
    float MoveSpeed = 0;
    int Energy = 0, StartEnergy = 0, HarmAddEnergy = 5;
    int RushSkillID = 0;
    std::vector<int> ClearMonsterID; // the static ids of the roles that its rush sweeps away
    // Its rider.
    CHILD_EFFECT_POINT PlayerBindPointType{};
    // Relative to the bind point on the mount, whereas HorsePos is used as a place in the world.
    Tran PlayerPos;
    int ControllerID = 0, weaponEffect = 0;
    // What flies along: an anchor at that offset, with spawners and marked objects, and an effect before the camera.
    Tran CamLocalTran;
    float CameraFov = 0, CameraFar = 0, CameraAngle = 0;
    std::vector<int> SpawnMonsterID, SceneObjectID;
    int BindCameraEffect = 0;
    Tran BindEffectOffset;

    // The strings are keys of their own: renaming a member leaves them alone, but a new setting
    // needs a line here besides its member.
    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("HorseSID", HorseSID);
        v("HorseFlySkill", HorseFlySkill);
        v("HorsePos", HorsePos);
        v("HorseMoveRange", HorseMoveRange);
        v("CamLocalTran", CamLocalTran);
        v("CameraFov", CameraFov);
        v("CameraFar", CameraFar);
        v("PlayerBindPointType", PlayerBindPointType);
        v("PlayerPos", PlayerPos);
        v("CameraAngle", CameraAngle);
        v("MoveSpeed", MoveSpeed);
        v("Energy", Energy);
        v("StartEnergy", StartEnergy);
        v("ControllerID", ControllerID);
        v("weaponEffect", weaponEffect);
        v("HarmAddEnergy", HarmAddEnergy);
        v("SpawnMonsterID", SpawnMonsterID, base::StoredArray());
        v("SceneObjectID", SceneObjectID, base::StoredArray());
        v("RushSkillID", RushSkillID);
        v("BindCameraEffect", BindCameraEffect);
        v("BindEffectOffset", BindEffectOffset);
        v("ClearMonsterID", ClearMonsterID, base::StoredArray());
    }
};

/// A flight on a mount, which the player steers. The mount can't die: a deadly blow pauses the flight until the player
/// is revived. Afterwards the input stays off, until the level script or the next map gives it back.
class CheckpointTiankongzhicheng final : public CheckpointOf<CheckpointTiankongzhicheng_ConfigItem> {
    using Self = CheckpointTiankongzhicheng;
    // The numbers are what LogState prints.
    enum class StageState { None = 0, Running = 1, Pause = 2 };

public:
    CheckpointTiankongzhicheng() { Wants(EachFrame); }

    void Init() override { cameraObj = engine::Node::Create("CheckpointTiankongzhichengCamera_Tmp"); }

    void Active() {
        LogState();
        // A second call during a flight or a pause ends here, as does one before Init has made the
        // anchor or while there is no current player.
        if (State != StageState::None || !cameraObj || !Client::CurrentRole()) return;
        State = StageState::Running;
        horse = Man::Roles()->CreatRole(Data->HorseSID, Data->HorsePos.GetPos(), Data->HorsePos.GetRot(), false);
        if (!horse) return;
        horse->Motion().SetUseGravity(false);
        horse->Awake();
        player_ = Level::TakePlayer();
        Man::Event().Register(EventDefine::MapCopy, {this, &Self::OnCopyMapMsg});
        // The order matters: SetUpMount and Mount use player_ without asking, so the player is
        // taken first, and TakeOff hands the input to a mount that already carries its rider.
        SetUpMount();
        Mount();
        TakeOff();
    }
    void Disactive() {
        LogState();
        if (State == StageState::None) return;
        // Going through Continue puts the player back into his group and closes the panel of the
        // dead. It has to happen while player_ is still set, because Dismount clears it.
        if (State == StageState::Pause) Continue();
        State = StageState::None;
        Man::Event().Deregister(EventDefine::MapCopy, {this, &Self::OnCopyMapMsg});
        if (player_) {
            Man::Input()->EnableInput(false);
            // The rider gets off while the mount still exists, since he is detached through its
            // body.
            Dismount();
        }
        // By the time Die runs, the state is None and horse is null. A handler called from within
        // it therefore finds no flight: Change returns at once and FollowMount does nothing.
        if (const auto mount = std::exchange(horse, nullptr)) mount->Die();
        EffectManager::DestroyEffect(cameraEffect_, false);
    }
    void Cleanup() override {
        Disactive();
        engine::Destroy(cameraObj.Get());
    }
    void Pause() { Change(StageState::Running, StageState::Pause); }
    void Continue() { Change(StageState::Pause, StageState::Running); }
    // Arguments without a number count as 0.
    void AddEnergy(const Level::Arguments& arguments) { GainEnergy(Level::FirstNumber(arguments).value_or(0)); }

private:
    void LogState() const { Debug::LogFormat("State:{0}", static_cast<int>(State)); }

    // Moves on only if the state is exactly the one expected, so a repeated call is harmless.
    // Example: Pause in a running flight goes from 1 to 2, makes the player neutral and stops the
    // input; a second Pause finds 2 instead of 1 and changes nothing.
    void Change(StageState from, StageState to) {
        LogState();
        if (State != from) return;
        State = to;
        if (to == StageState::Running) CloseDeadUI();
        if (player_) player_->SetGroup(to == StageState::Running ? GroupType::Player : GroupType::Neutral);
        Man::Input()->EnableInput(to == StageState::Running);
    }

    void SetUpMount() {
        LogState();
        horse->SetGroup(player_->Group());
        horse->UI().ActiveRender(false);
        horse->AI().StartIdle();
        LendAttributes(*player_, *horse, 1);
        // Survive gets its say whenever this value of the mount is worked out, which is how a
        // deadly blow turns into a pause.
        horse->ValueCenter().AddValueHandle(RoleValueType::RecoverHP, ValueHandleType::SetChange,
                                            {this, &Self::Survive});
        horse->AddEvent(EventNotify::EndSpellAni, {this, &Self::OnEndSpell});
        horse->AddEvent(EventNotify::UpdateBody,
                        OnRoleEventNotify::Guarded(this, [this](auto&&...) { FollowMount(); }));
        // Only a mount with this element has energy; for others StartEnergy and every later gain
        // have no effect.
        if (auto* runes = horse->Ele<MonsterFuWen>()) runes->SetEnergy(Data->StartEnergy);
    }

    void Mount() {
        Player& player = *player_;
        // Read before AttachRole moves him onto the mount, because Dismount puts him back at this
        // place.
        oldPos = player.Position();
        player.Animation().UseTempController(Data->ControllerID, {});
        horse->Body().AttachRole(player, Data->PlayerBindPointType, Data->PlayerPos.GetPos(), Data->PlayerPos.GetRot());
        player.Behavior().Stop(false);
        SetRiding(player, true);
        horse->Partner().SetRider(&player);
        player.Body().BindEffect(weaponEffect_, Data->weaponEffect,
                                 player.Body().GetArmTrans(CHILD_ARM_POINT::RIGHT_HAND));
        // The idle behaviour is started first, while his AI is still on, and then the AI is
        // switched off.
        player.AI().StartIdle();
        player.AI().ActiveAI(false); // nor does he fight by himself
    }
    void Dismount() {
        // From here on player_ is null, so whatever the following steps set off finds no rider any
        // more.
        Player& player = *std::exchange(player_, nullptr);
        // If the mount has gone before its rider, there is no body left to detach him from, and he
        // returns to his original parent by himself. The position is set afterwards, so the change
        // of parent can't disturb it.
        horse ? horse->Body().DetachRole(player) : player.Body().RecoverOrignParent();
        player.SetPosition(oldPos);
        SetRiding(player, false);
        EffectManager::DestroyEffect(weaponEffect_, false);
        player.Animation().RecoverController();
        player.AI().ActiveAI(true);
    }
    // Keeps three switches in step, two of them inverted: riding means that IgnorFight is on while
    // gravity and his own weapons are off, and getting off reverses all three.
    static void SetRiding(Player& player, bool rides) {
        player.SetStateValue(RoleStateValue::IgnorFight, rides);
        player.Motion().SetUseGravity(!rides);
        player.Weapons().EnableWeapon(!rides);
    }

    void TakeOff() {
        constexpr int FlightInput = 2;
        Man::Input()->SetCurrentInput(FlightInput);
        // The input steers the mount, not the player, who is merely carried along.
        Man::Input()->SetControlObject(base::ObjectRef(horse));
        Man::Input()->EnableInput(true);
        Battle::Instance().CreatEnergy = false;

        // Set before FollowMount, which passes on the two nodes but no offset. The offset is added
        // along the world's axes and doesn't turn with the mount: a mount at (10, 50, 0) and an
        // offset of (0, 3, -8) put the anchor at (10, 53, -8).
        cameraObj->SetPosition(horse->Position() + Data->CamLocalTran.GetPos());
        FollowMount();
        // The flag is set by the first flight and Disactive leaves it so, which makes later
        // flights skip this step.
        if (!std::exchange(hasCompany_, true)) TakeAlong();

        engine::Node& eye = *CamerasManager::Camera().CameraTrans();
        const Tran& offset = Data->BindEffectOffset;
        // The position is taken in the camera's own axes, so an offset of (0, 0, 5) lies 5 units
        // before it wherever it looks. The angles are simply added to those of the camera.
        // SetFollowTrans then gets the same offset to keep the effect there.
        cameraEffect_ = FindEffect(Level::Effects().CreatEffect(
            Data->BindCameraEffect, eye.TransformPoint(offset.GetPos()), eye.EulerAngles() + offset.GetRot()));
        if (cameraEffect_) cameraEffect_->SetFollowTrans(&eye, offset.GetPos(), false);
    }
    /// Once: with the next flight they come back to the start, where the anchor is then.
    void TakeAlong() const {
        // Spawners become children of the anchor, while marked objects keep their parent and are
        // moved after it by a KemoMove. An id without a marked object is skipped.
        for (const int id : Data->SpawnMonsterID)
            SceneObjectManager::Instance().SetMobSpawnTransParent(cameraObj.Get(), id);
        for (const int id : Data->SceneObjectID)
            if (const MarkSceneObject* object = FindSceneObj(id)) Follow<KeepFollow>(*object->GetNode(), *cameraObj);
    }
    /// Again with each new model of the mount.
    void FollowMount() const {
        // Runs from TakeOff and from the mount's UpdateBody event, so the anchor, the mount or its
        // transform may be missing at the time.
        if (cameraObj && horse && horse->GetTrans()) Follow<SkyBattleCameraFollow>(*cameraObj, *horse->GetTrans());
    }
    /// In place of what moved the node before.
    template<class Logic>
    static void Follow(engine::Node& node, engine::Node& target) {
        const auto move = std::make_shared<Logic>();
        move->SetValue(&node, &target);
        KemoMove& mover = *node.GetOrAdd<KemoMove>();
        // Without this, each new model of the mount would add one more logic that pulls at the
        // same node.
        mover.ClearMove();
        mover.AddMove(move);
    }

    float Survive(Role&, float, float, std::span<const base::Variant>) {
        // Has to be read before Pause changes it. Only the blow that stops the flight opens the
        // panel; later ones find the state at Pause and leave battle null, yet they get the same 1
        // back.
        const bool wasRunning = State == StageState::Running;
        Pause();
        auto* battle = wasRunning && player_ ? player_->Ele<PlayerBattle>() : nullptr;
        if (battle) battle->ShowDeadUI(); // nobody is dead who would open it
        // Or-ed in, so that a later blow with a null battle doesn't forget a panel that is still
        // open.
        hasDeadUI_ |= battle != nullptr;
        return 1;
    }
    /// Nobody would close it when the flight goes on, or ends, without a revival.
    void CloseDeadUI() {
        // The flag is cleared in any case, but the event goes out only if Survive had opened the
        // panel and the player isn't really dead; a dead player still needs it. No player counts
        // as not dead.
        if (std::exchange(hasDeadUI_, false) && !(player_ && player_->IsDead()))
            Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVE_DIE_CLOSE);
    }
    void OnEndSpell(EventNotify, Role&, const RoleEventParam* param) {
        const auto* skill = param ? param->ObjectParam.As<RoleSkillInstance>() : nullptr;
        // Other spells of the mount end here too, and so does an event that carries no skill.
        if (!skill || skill->ID() != Data->RushSkillID) return;
        for (const int id : Data->ClearMonsterID)
            for (const auto& role : Man::Roles()->FindRolesByStaticID(id))
                if (role) role->Perish(); // their wave counts them
    }
    void OnCopyMapMsg(EventDefine /*id*/, const base::VariantList& param) {
        // The revival of somebody else, or one that comes while the flight isn't paused, changes
        // nothing.
        if (State != StageState::Pause || !Level::IsLocalRevive(param)) return;
        const auto heal = [](Role& role) { role.Attribute().SetHP(role.Attribute().GetMaxHP()); };
        player_ ? heal(*player_) : Debug::LogErrorFormat("Man.Roles.Current:{0}", "null");
        // Cleared before Continue, which would otherwise raise the closing event by way of
        // CloseDeadUI.
        hasDeadUI_ = false; // whoever has revived him closes it
        Continue();
        if (!horse) return;
        heal(*horse);
        horse->UI().ActiveRender(false); // a revival shows the plates of all
    }
    void GainEnergy(int amount) const {
        // Energy that arrives during a pause or outside a flight is dropped, not saved up.
        auto* runes = State == StageState::Running && horse ? horse->Ele<MonsterFuWen>() : nullptr;
        if (runes) runes->UpdateEnergy(amount);
    }
    void OnFrame() override {
        constexpr int TestEnergy = 20;
        if (Level::IsTestKey(*this, 'B')) Active();
        // In any state but Pause this tries to pause, which Change ignores unless the flight is
        // running.
        if (Level::IsTestKey(*this, 'N')) State == StageState::Pause ? Continue() : Pause();
        if (Level::IsTestKey(*this, 'M')) Disactive();
        if (Level::IsPressed('I')) GainEnergy(TestEnergy);
    }

    StageState State = StageState::None;
    base::Ref<Role> horse;
    base::Ref<Player> player_; // while it rides
    Vec3 oldPos;
    base::Ref<engine::Node> cameraObj; // the anchor
    base::Ref<EffectObject> weaponEffect_, cameraEffect_;
    // The first lasts from one flight to the next; the second is true from the blow that opened
    // the panel until it is closed.
    bool hasCompany_ = false, hasDeadUI_ = false;
};

} // namespace

// The strings are the names under which the stage and its operations are registered, independent
// of the C++ names, so a method may be renamed while its string has to stay.
void RegisterSkyFlight() {
    using Flight = CheckpointTiankongzhicheng;
    Flight::Register<Flight>("CheckpointTiankongzhicheng", "CheckpointTiankongzhicheng_ConfigItem")
        .Operation("Active", &Flight::Active)
        .Operation("Disactive", &Flight::Disactive)
        .Operation("Pause", &Flight::Pause)
        .Operation("Continue", &Flight::Continue)
        .Operation("AddEnergy", &Flight::AddEnergy);
}
