/*
 * Runs the visible body of a character: it adds the parts that do the work, hands many calls on to
 * them and keeps the state that belongs to one life. Init must come first, since the part pointers
 * are null until then and many methods use them unchecked. Wishes for a body go to the loader, and
 * OnChangeBody carries the remembered tag and layer over to the new one. While there is a mount,
 * position and turning are passed to it. Recycle and Release both end the life through EndOfLife.
 */
#include "presentation/avatar/CsAvatar.h"

#include "engine/physics/CharacterController.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/AvatarAddMaterial.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarBindEffect.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/AvatarLookTarget.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/AvatarShadow.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarVehicle.h"
#include "presentation/avatar/AvatarVoice.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/avatar/CharAvatarLoader.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/scene/CsScene.h"
#include "render/materials/RenderController.h"
#include "render/materials/RenderInstance.h"
#include "ui/hud/RoleHeadPanel.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionTool.h"

using base::Vec3;

namespace Engine::Scene::CsObject {

CsAvatar::CsAvatar()
    : m_HeadPanelSwicher({this, &CsAvatar::OnHeadPanelEnable}), m_Loader(std::make_unique<CharAvatarLoader>(*this)),
      m_Event(std::make_unique<AvatarEvent>()) {}

// Defined here, where CharAvatarLoader and AvatarEvent are complete types: the header only
// declares them, and unique_ptr needs the full type to delete its object.
CsAvatar::~CsAvatar() = default;

void CsAvatar::Init() {
    CsLogicObj::Init();
    // The order in which they tick and hear of a new body: bound effects need the bones, and several need the scale.
    m_Animation = AddComponent<AvatarAnimation>(false);
    m_Bev = AddComponent<AvatarBehavior>(false);
    m_Attach = AddComponent<AvatarAttach>(false);
    m_Scale = AddComponent<ComScale>(false);
    m_Bone = AddComponent<AvatarBone>(false);
    m_Motion = AddComponent<ComMotion>(false);
    m_Voice = AddComponent<AvatarVoice>(false);
    m_MaterialAdder = AddComponent<AvatarAddMaterial>(false);
    m_Shadow = AddComponent<AvatarShadow>(false);
    m_BindEffect = AddComponent<AvatarBindEffect>(false);
    m_Horse = AddComponent<AvatarRider>(false);
    m_Wings = AddComponent<AvatarWing>(false);
    m_Bag = AddComponent<AvatarBag>(false);
    m_Soul = AddComponent<AvatarSoul>(false);
    m_Vehicle = AddComponent<AvatarVehicle>(false);
    m_VehicleUser = AddComponent<AvatarVehicleUser>(false);
}

AvatarLookTarget& CsAvatar::EyeLook() { return *AddComponent<AvatarLookTarget>(true); }

void CsAvatar::Spwan() {
    CsLogicObj::Spwan();
    // Puts all of PerLife back to its defaults, so a model id, tag or layer set before Spwan is
    // lost.
    life_ = {};
    m_AnimationEnded = true;
    m_HeadPanelSwicher.ResetToDefault();
}

void CsAvatar::Recycle() {
    EndOfLife();
    CsLogicObj::Recycle();
}

void CsAvatar::Release() {
    EndOfLife();
    CsLogicObj::Release();
}

// Called ahead of the base class's own Recycle or Release. StopLoad still asks the avatar for its
// scene to cancel the body request. The equipment ids are only forgotten here, not stopped one by
// one.
void CsAvatar::EndOfLife() {
    RecycleHeadPanel(true);
    m_Loader->StopLoad();
    m_Event->Release();
    m_EquipAction.clear();
}

void CsAvatar::Tick(float delta) {
    // Taken before the parts tick, because a tick may end this life. In that case no event is
    // sent, and the dirty flag isn't touched either, as the exchange comes second in the
    // condition.
    const base::Life life = Life();
    CsLogicObj::Tick(delta);
    if (life.IsCurrent() && std::exchange(m_RenderDirty, false))
        m_Event->SendEvent(base::ObjectRef(this), AVATAR_EVENT_TYPE::RENDER_UPDATE);
}

// The body.

void CsAvatar::UpdateAppearance(std::uint32_t unique_id) {
    SetUniqueID(unique_id);
    m_Loader->LoadBodyByConfig(life_.m_ModelID);
}

void CsAvatar::LoadRow(const ClientLogic::RowPtr& row) {
    CsLogicObj::LoadRow(row);
    // An offset with fewer than three numbers is ignored, and the one from before stays.
    if (const auto offset = row->GetSubFirstDBC("UIPos"); offset && offset->IntArray.size() >= 3)
        life_.m_HeadOffset = Com::GameAction::ActionTool::ConvertVector3(offset);
}

void CsAvatar::ChangeBody(int modelID) {
    life_.m_ModelID = modelID;
    m_Loader->LoadBodyByConfig(modelID);
}

void CsAvatar::ChangeBodyByPrefabID(int prefabID) {
    life_.m_FashionModelID = prefabID;
    m_Loader->LoadBodyByRes(prefabID);
}

void CsAvatar::RecoverBody() {
    // The exchange makes this work once for each change: a second call finds -1 and loads nothing.
    if (std::exchange(life_.m_FashionModelID, -1) != -1) m_Loader->LoadBodyByConfig(life_.m_ModelID);
}

void CsAvatar::OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) {
    CsLogicObj::OnChangeBody(old, newGO);
    // A new body brings its own top node, so the remembered tag and layer have to be set on it
    // again.
    SetTag(life_.m_Tag);
    SetLayer(life_.m_Layer);
    // The first body replaces nothing and therefore sends no UPDATE_BODY.
    if (old) m_Event->SendEvent(base::ObjectRef(this), AVATAR_EVENT_TYPE::UPDATE_BODY);
    if (newGO.ID() != 0) SetRenderUpdateDirty();
}

void CsAvatar::DestroyGO(std::unique_ptr<PrefabInstance> instance) {
    // Without a scene nobody takes the instance back, and it is destroyed with the parameter when
    // this returns.
    if (CsScene* scene = GetScene()) scene->GiveBack(std::move(instance), scene->CharGOCreator(), ResKeepTime());
}

// The tag comes by value because OnChangeBody passes life_.m_Tag itself: the copy exists before
// the member is overwritten. An empty tag leaves the node's own in place.
void CsAvatar::SetTag(std::string tag) {
    life_.m_Tag = std::move(tag);
    if (engine::Node* body = GetTrans(); body && !life_.m_Tag.empty()) body->SetTag(life_.m_Tag);
}

void CsAvatar::SetLayer(int layer) {
    life_.m_Layer = layer;
    if (engine::Node* body = GetTrans()) body->SetLayer(layer);
}

std::vector<engine::Renderer*> CsAvatar::GetRendererList() const {
    std::vector<engine::Renderer*> renderers = RenderCenter().MainMeshes();
    std::erase_if(renderers, [](const engine::Renderer* renderer) { return renderer->GetNode()->Tag() == "Effect"; });
    return renderers;
}

// Its place.

CsAvatar* CsAvatar::Mount() const { return m_Horse ? m_Horse->Horse() : nullptr; }
Vec3 CsAvatar::GetPosition() const { return Mount() ? Mount()->GetPosition() : GetBasePosition(); }
Vec3 CsAvatar::GetEulerAngle() const { return Mount() ? Mount()->GetEulerAngle() : CsLogicObj::GetEulerAngle(); }
// Position and angle may be asked for before Init, hence the test for a missing part here and in
// Mount.
bool CsAvatar::IsCarried() const { return m_VehicleUser && m_VehicleUser->IsSeated(); }

// A rider's new position moves the mount instead. For a seated vehicle user it is dropped, so that
// it can't pull the body off its seat.
void CsAvatar::OnSetPos(Vec3 pos) {
    if (Mount())
        Mount()->SetPosition(pos);
    else if (!IsCarried())
        CsLogicObj::OnSetPos(pos);
}

void CsAvatar::OnSetAngle(Vec3 angle) {
    if (Mount())
        Mount()->SetEulerAngles(angle);
    else if (!IsCarried())
        CsLogicObj::OnSetAngle(angle);
}

void CsAvatar::TurnTo(Vec3 direction) { (Mount() ? Mount() : this)->Motion().SetDirectionKeepNormal(direction); }

float CsAvatar::GetLossyScale() const { return m_Scale->CurrentLossyScale(); }

Vec3 CsAvatar::GetLookTargetPosition() const {
    return Mount() ? m_Horse->GetHorseLookAtPos() : GetBasePosition() + Vec3::Up * LOOK_OFFSET;
}

// The head bone is preferred, with the offset in the bone's space. Without one, the offset counts
// from the body, and a zero offset means that none was given: a body at height 1 then answers 3.7.
Vec3 CsAvatar::HeadPosition() const {
    constexpr float UsualHeight = 2.7f;
    if (const engine::Node* head = m_Bone->HeadBone()) return head->TransformPoint(life_.m_HeadOffset);
    const engine::Node* body = GetTrans();
    if (!body) return {};
    return life_.m_HeadOffset == Vec3::Zero ? body->Position() + Vec3::Up * UsualHeight
                                            : body->TransformPoint(life_.m_HeadOffset);
}

void CsAvatar::DoMove(Vec3 pos) {
    if (pos == Vec3::Zero || !IsBodyExist()) return;
    if (auto* controller = GetPrefabInstance()->GetCharacterController()) controller->Move(pos);
}

// Actions.

void CsAvatar::PlayActionByType(ACTION_TYPE type, float startTime) { m_Bev->PlayAction(type, startTime); }
void CsAvatar::PlayAction(int id, float startTime) { m_Bev->PlayOtherAction(id, startTime); }
void CsAvatar::PlayDieAction(int type, float startTime) { m_Bev->PlayDieAction(type, startTime); }
void CsAvatar::StopBevAction() { m_Bev->StopAction(); }
void CsAvatar::SwitchBevStyle(int style) { m_Bev->SwichStyle(style); }
void CsAvatar::PlayCommonAction(int id, float startTime) { ActionPlayer().PlayAction(id, startTime); }
void CsAvatar::StopAction(int id) { ActionPlayer().StopAction(id); }
void CsAvatar::PlayWeaponAction(int id) { m_Attach->PlayAttachAction(id); }
void CsAvatar::StopWeaponAction() { m_Attach->StopAllAttachAction(); }
void CsAvatar::SetTargetID(std::uint32_t target) { ActionParams().TargetID = target; }
void CsAvatar::SetTargetPos(Vec3 targetPos) { m_Motion->SetTargetPos(targetPos); }
bool CsAvatar::IsPOV() const { return ActionPlayer().ContainsMask(Com::GameAction::POV); }

void CsAvatar::PlayEquipAction(int id, float startTime) {
    // An id that is already held isn't started again, so repeated calls don't restart its stage.
    if (std::ranges::count(m_EquipAction, id) > 0) return;
    m_EquipAction.push_back(id);
    PlayCommonAction(id, startTime);
}

void CsAvatar::StopEquipAction() {
    // The list is emptied before the first stop, so the loop runs over its own copy and the ids
    // can be played again afterwards.
    for (const int id : std::exchange(m_EquipAction, {})) StopAction(id);
}

// What it wears and rides.

void CsAvatar::AttachGO(CHILD_ARM_POINT attachPoint, int prefabID, Vec3 posOffset, Vec3 angleOffset) {
    m_Attach->AttachGO(attachPoint, prefabID, posOffset, angleOffset);
}

void CsAvatar::DetachGO(CHILD_ARM_POINT attachPoint) { m_Attach->DetachGO(attachPoint); }
void CsAvatar::EnableAttachRender(bool enable) { m_Attach->ActiveRender(enable); }
bool CsAvatar::HaveWingOrSoul() const { return m_Soul->HaveSoul() || m_Wings->HaveWing() || m_Bag->HaveBag(); }
void CsAvatar::SetVehicle(std::uint32_t vehicleID) { m_VehicleUser->SetVehicle(vehicleID); }
void CsAvatar::LevelVehicle() { m_VehicleUser->LevelVehicle(); }
bool CsAvatar::IsUseVehicle() const { return m_VehicleUser->IsUseVehicle(); }
void CsAvatar::TakeSeat() { Mount() ? m_Horse->ApplyHorse() : m_VehicleUser->TakeSeat(); }
void CsAvatar::SetVehicleUser(std::uint32_t userID) { m_Vehicle->SetVehicleUser(userID); }
void CsAvatar::RemoveVehicleUser() { m_Vehicle->RemoveVehicleUser(); }

void CsAvatar::AddAvatarMaterial(int materialID) {
    // An id of 0 stands for no material.
    if (materialID == 0) return;
    m_MaterialAdder->AddMaterial(materialID, false);
    m_Wings->AddAvatarMaterial(materialID);
    m_Bag->AddAvatarMaterial(materialID);
    m_Horse->AddAvatarMaterial(materialID);
}

// How it shows.

void CsAvatar::ActiveBodyRender(bool active) {
    CsLogicObj::ActiveBodyRender(active);
    m_Wings->ActiveRender(active);
    m_Bag->ActiveRender(active);
    m_Horse->ActiveRender(active);
    m_HeadPanelSwicher.Enable(active);
    m_Shadow->ActiveRender(active);
    m_Soul->ActiveRender(active);
}

void CsAvatar::ActiveDetail(bool active) {
    if (std::exchange(life_.m_ActiveDetail, active) != active) TryActiveDetail(IsActiveDetail());
}

void CsAvatar::ActiveDetailSelf(bool active) {
    if (std::exchange(life_.m_ActiveDetailSelf, active) != active) TryActiveDetail(IsActiveDetail());
}

// Called with both permissions joined, and acts only when the result changes. If
// ActiveDetail(false) has hidden the details, a following ActiveDetailSelf(false) gives false
// again and returns here; both must be true before they show again.
void CsAvatar::TryActiveDetail(bool active) {
    if (std::exchange(life_.m_CurrentDetailActive, active) == active) return;
    m_Soul->ActiveRender(active);
    m_Wings->ActiveRender(active);
    m_Bag->ActiveRender(active);
    // Skill effects also need the player's setting, unlike wings, back items and souls.
    ShowSkillEffects(active && SystemSetting::Instance().ShowOthersSkill());
}

void CsAvatar::TryActiveEffect() { ShowSkillEffects(SystemSetting::Instance().ShowOthersSkill()); }

void CsAvatar::ShowSkillEffects(bool show) {
    RenderCenter().SetActiveEffect(show);
    ActionPlayer().SetEnableDetail(show);
}

void CsAvatar::ActiveOtherDetail(bool active) {
    if (std::exchange(life_.m_ActiveOtherDetail, active) == active) return;
    m_Horse->ActiveRender(active);
    if (m_headPanel) m_headPanel->ShowTitleImageDynamic(active);
}

// The head plate.

bool CsAvatar::IsShowHeadPanel() const {
    // An avatar whose id belongs to no character gets no head plate.
    const auto* character = Characters::CsCharacterManager::Instance().FindCharacter(GetUniqueID());
    return character && character->IsShowHeadPanel();
}

void CsAvatar::LoadHeadUI() {
    if (IsCreateHeadPanel() && !m_headPanel && IsShowHeadPanel()) m_Loader->LoadHeadUI();
}

void CsAvatar::SetHeadUI(RoleHeadPanel* ui, std::uint32_t unique_id) {
    m_headPanel = ui;
    if (!ui) return;
    ui->SetData(unique_id);
    // The plate arrives some time after the request, and rendering or the title may have been
    // switched off meanwhile. OnHeadPanelEnable and ActiveOtherDetail had no plate to tell then,
    // so the present state is applied now.
    if (!m_HeadPanelSwicher.IsEnable()) ui->EnableRender(false);
    if (!life_.m_ActiveOtherDetail) ui->ShowTitleImageDynamic(false);
}

// Without a plate there is nothing to refresh; one is requested instead and gets its data in
// SetHeadUI. Repeated calls are harmless, since the loader ignores them while a request is
// pending.
void CsAvatar::UpdateHeadUI() { m_headPanel ? m_headPanel->UpdatData() : LoadHeadUI(); }
void CsAvatar::UpdateHeadRender() { m_headPanel ? m_headPanel->UpdateRender() : LoadHeadUI(); }
void CsAvatar::UpdateHp() { m_headPanel ? m_headPanel->UpdateHp() : LoadHeadUI(); }

void CsAvatar::OnHeadPanelEnable(bool enable) {
    if (m_headPanel) m_headPanel->EnableRender(enable);
}

void CsAvatar::RecycleHeadPanel(bool is_del) {
    // The reference is cleared before DestroyUI runs, so whatever that sets off already sees an
    // avatar without a plate. With is_del false nothing happens.
    if (is_del && m_headPanel) std::exchange(m_headPanel, nullptr)->DestroyUI();
}

} // namespace Engine::Scene::CsObject
