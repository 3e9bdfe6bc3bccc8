#pragma once

#include "common/nodes/BodyPoints.h"
#include "presentation/avatar/AvatarTypes.h"
#include "presentation/objects/CsLogicObj.h"

class RoleHeadPanel;
namespace engine {
class Renderer;
}

namespace Engine {

class AvatarAddMaterial;
class AvatarAnimation;
class AvatarAttach;
class AvatarBag;
class AvatarBehavior;
class AvatarBindEffect;
class AvatarBone;
class AvatarEvent;
class AvatarLookTarget;
class AvatarRider;
class AvatarShadow;
class AvatarSoul;
class AvatarVehicle;
class AvatarVehicleUser;
class AvatarVoice;
class AvatarWing;
class CharAvatarLoader;
class ComMotion;
class ComScale;

} // namespace Engine

namespace Engine::Scene::CsObject {

/// The visible body of a character, with the parts that animate, dress and seat it. It wears an empty body until the
/// model of its row has arrived. While it rides a mount, its place is that of the mount.
class CsAvatar : public CsLogicObj {
    using Vec3 = base::Vec3;

public:
    /// Above the body, where cameras look.
    static constexpr float LOOK_OFFSET = 2.3f;
    /// Of the requests for what the main player wears.
    static constexpr int OwnViewPriority = 10;

    CsAvatar();
    ~CsAvatar() override;

    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_AVATAR; }
    void Init() override;
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void Create() override { LoadHeadUI(); }
    void Tick(float delta) override;

    // The body. Model ids are rows of "CharacterModel"; GetModelID answers the template of the present body.
    void InitModelID(int model_id) { life_.m_ModelID = model_id; }
    void SetModelID(int id) override { InitModelID(id); }
    void UpdateAppearance(std::uint32_t unique_id) override;
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void ChangeBody(int modelID);
    /// Another template in place of the row's, until RecoverBody.
    void ChangeBodyByPrefabID(int prefabID);
    void RecoverBody();
    // Of the top node of each body that it gets.
    void SetTag(std::string tag);
    void SetLayer(int layer);
    /// The meshes of the body itself, without effects.
    std::vector<engine::Renderer*> GetRendererList() const;

    // Its place.
    Vec3 GetPosition() const override;
    /// Of its own body, also on a mount.
    Vec3 GetBasePosition() const { return CsLogicObj::GetPosition(); }
    Vec3 GetEulerAngle() const override;
    /// With its mount. It goes on leaning as it does.
    void TurnTo(Vec3 direction);
    Vec3 GetLookTargetPosition() const override;
    /// Where the head plate hangs.
    Vec3 HeadPosition() const;
    float GetLossyScale() const override;
    /// Walks the way with the body's character controller, when it has one.
    void DoMove(Vec3 pos);

    // Actions.
    void PlayActionByType(ACTION_TYPE type, float startTime);
    void PlayActionByType(int type, float startTime) { PlayActionByType(ACTION_TYPE{type}, startTime); }
    /// A stage as its behaviour, from the beginning.
    void PlayAction(int id, float startTime);
    void PlayDieAction(int type, float startTime);
    void StopBevAction();
    void SwitchBevStyle(int style);
    /// A stage beside its behaviour.
    void PlayCommonAction(int id, float startTime);
    void StopAction(int id);
    /// Each id once, until StopEquipAction.
    void PlayEquipAction(int id, float startTime);
    void StopEquipAction();
    void PlayWeaponAction(int id);
    void StopWeaponAction();
    void SetTargetID(std::uint32_t target);
    void SetTargetPos(Vec3 targetPos);
    /// Whether it is the main player's, or belongs to that one.
    bool IsPOV() const;

    // What its actions tell its character. Several may hold the same; a set decides it whoever does.
    bool IsAnimationForbid() const { return life_.m_AnimationForbid.isOn; }
    void SetAnimationForbidMove(bool forbid) { life_.m_AnimationForbid.isOn = forbid; }
    void HoldMove(bool hold) { life_.m_AnimationForbid.Hold(hold); }
    bool IsAnimationForbidInput() const { return life_.m_AnimationForbidInput.isOn; }
    void SetAnimationForbidInput(bool forbid) { life_.m_AnimationForbidInput.isOn = forbid; }
    void HoldInput(bool hold) { life_.m_AnimationForbidInput.Hold(hold); }
    /// An action waits for the server's next move, as its target position.
    bool IsWaitMove() const { return life_.m_WaitMove.isOn; }
    void SetWaitMove(bool wait) { life_.m_WaitMove.isOn = wait; }
    void HoldWaitMove(bool hold) { life_.m_WaitMove.Hold(hold); }
    bool IsAnimationEnded() const { return m_AnimationEnded; }
    void SetAnimationEnded(bool ended) { m_AnimationEnded = ended; }

    // What it wears and rides.
    void AttachGO(CHILD_ARM_POINT attachPoint, int prefabID, Vec3 posOffset = {}, Vec3 angleOffset = {});
    void DetachGO(CHILD_ARM_POINT attachPoint);
    /// Counted.
    void EnableAttachRender(bool enable);
    /// For the body, and for the wings, back items and mounts that it gets from now on.
    void AddAvatarMaterial(int materialID);
    bool HaveWingOrSoul() const;
    int GetHorseID() const { return life_.m_HorseID; }
    void SetHorseID(int id) { life_.m_HorseID = id; }
    /// Of a mount: who rides it.
    std::uint32_t GetRiderUniqueID() const { return life_.m_RiderUniqueID; }
    void SetRiderUniqueID(std::uint32_t id) { life_.m_RiderUniqueID = id; }
    void SetVehicle(std::uint32_t vehicleID);
    void LevelVehicle();
    bool IsUseVehicle() const;
    /// Sits down again on its mount or vehicle, if it has one: a motion may have carried its body away.
    void TakeSeat();
    void SetVehicleUser(std::uint32_t userID);
    void RemoveVehicleUser();

    // How it shows. Details are wings, back items, souls and skill effects; they need both permissions.
    void ActiveBodyRender(bool active) override;
    void SetRenderOrder(int order) { SetRenderSortingOrder(order); }
    /// Whether it is among the nearest players.
    void ActiveDetail(bool active);
    /// Whether it is close enough to the main player.
    void ActiveDetailSelf(bool active);
    void TryActiveDetail(bool active);
    /// Shows its skill effects or not, as the player has set it for others.
    void TryActiveEffect();
    /// The mount and the moving title.
    void ActiveOtherDetail(bool active);
    bool IsActiveDetail() const { return IsCurActiveDetail() && IsActiveDetailSelf(); }
    bool IsCurActiveDetail() const { return life_.m_ActiveDetail; }
    bool IsActiveDetailSelf() const { return life_.m_ActiveDetailSelf; }

    // The head plate. The three updates ask for one while there is none.
    bool IsCreateHeadPanel() const { return life_.m_CreateHeadPanel; }
    void SetCreateHeadPanel(bool is_create) { life_.m_CreateHeadPanel = is_create; }
    /// Whether its character wants one.
    bool IsShowHeadPanel() const;
    void LoadHeadUI();
    void SetHeadUI(RoleHeadPanel* ui, std::uint32_t unique_id);
    void UpdateHeadUI();
    void UpdateHeadRender();
    void UpdateHp();
    void RecycleHeadPanel(bool is_del);
    RoleHeadPanel* HeadPanel() const { return m_headPanel.Get(); }
    Common::Switcher& GetHeadPanelSwicher() { return m_HeadPanelSwicher; }

    // The parts, from Init on.
    AvatarEvent& EventCenter() const { return *m_Event; }
    AvatarAnimation& Animation() const { return *m_Animation; }
    AvatarBehavior& Behavior() const { return *m_Bev; }
    AvatarAttach& Attach() const { return *m_Attach; }
    AvatarBone& Bone() const { return *m_Bone; }
    AvatarVoice& Voice() const { return *m_Voice; }
    ComMotion& Motion() const { return *m_Motion; }
    ComScale& Scale() const { return *m_Scale; }
    AvatarRider& Horse() const { return *m_Horse; }
    AvatarAddMaterial& MaterialAdder() const { return *m_MaterialAdder; }
    AvatarWing& Wing() const { return *m_Wings; }
    AvatarBag& Bag() const { return *m_Bag; }
    AvatarSoul& Soul() const { return *m_Soul; }
    AvatarShadow& Shadow() const { return *m_Shadow; }
    AvatarBindEffect& BindEffect() const { return *m_BindEffect; }
    /// Few avatars look around, so the part is added when it is first asked for, and goes with this life.
    AvatarLookTarget& EyeLook();

protected:
    void DestroyGO(std::unique_ptr<PrefabInstance> instance) override;
    void OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) override;
    void OnSetPos(Vec3 pos) override;
    void OnSetAngle(Vec3 angle) override;

private:
    void EndOfLife();
    void OnHeadPanelEnable(bool enable);
    void ShowSkillEffects(bool show);
    CsAvatar* Mount() const;
    /// By a vehicle, which alone moves and turns it.
    bool IsCarried() const;

    /// What each life begins with.
    struct PerLife {
        int m_Layer = 0;
        std::string m_Tag;
        int m_HorseID = 0;
        std::uint32_t m_RiderUniqueID = NoID;
        int m_ModelID = -1, m_FashionModelID = -1;
        HeldFlag m_AnimationForbid, m_AnimationForbidInput, m_WaitMove;
        bool m_CreateHeadPanel = true;
        bool m_ActiveDetail = true, m_ActiveDetailSelf = true, m_CurrentDetailActive = true, m_ActiveOtherDetail = true;
        Vec3 m_HeadOffset;
    } life_;
    bool m_AnimationEnded = false; // later lives begin with true
    std::vector<int> m_EquipAction;
    base::Ref<RoleHeadPanel> m_headPanel;
    Common::Switcher m_HeadPanelSwicher;
    std::unique_ptr<CharAvatarLoader> m_Loader;
    std::unique_ptr<AvatarEvent> m_Event;

    AvatarAnimation* m_Animation = nullptr;
    AvatarBehavior* m_Bev = nullptr;
    AvatarAttach* m_Attach = nullptr;
    AvatarBone* m_Bone = nullptr;
    AvatarVoice* m_Voice = nullptr;
    ComMotion* m_Motion = nullptr;
    ComScale* m_Scale = nullptr;
    AvatarRider* m_Horse = nullptr;
    AvatarAddMaterial* m_MaterialAdder = nullptr;
    AvatarWing* m_Wings = nullptr;
    AvatarBag* m_Bag = nullptr;
    AvatarSoul* m_Soul = nullptr;
    AvatarShadow* m_Shadow = nullptr;
    AvatarVehicle* m_Vehicle = nullptr;
    AvatarVehicleUser* m_VehicleUser = nullptr;
    AvatarBindEffect* m_BindEffect = nullptr;
};

} // namespace Engine::Scene::CsObject

namespace Engine {

/// An avatar that no character ticks: a mount, a wing, a model on a screen.
class CsLocalAvatar final : public Scene::CsObject::CsAvatar, public Common::ITickObject {
public:
    base::Life Life() const override { return Tracked::Life(); }
    void Tick(float delta) override { CsAvatar::Tick(delta); }
    /// True keeps the start behaviours from playing, false has them play at the next tick.
    void SetFirstTick(bool is_first_tick) { m_FistTick = is_first_tick; }
};

} // namespace Engine
