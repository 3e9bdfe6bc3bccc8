/*
 * Joins a swappable body with an action player, a render controller and a list of parts, and
 * passes changes of life, rows, rendering and body on to them. SetBody installs a new body, moves
 * the old one's pose and listeners over to it through OnChangeBody, and then gives the old one
 * back. Parts enter through Adopt, which catches them up with the present state. Since a callback
 * may delete the object, Tick and the walks over the parts check a Life taken beforehand.
 */
#include "presentation/objects/CsLogicObj.h"

#include "logic/support/Debug.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"
#include "render/materials/RenderController.h"
#include "world/actions/ActionController.h"

using base::Vec3;
using Com::GameAction::ActionController;

namespace Engine::Scene::CsObject {

CsLogicObj::CsLogicObj()
    : m_ActionPlayer(std::make_unique<ActionController>()), m_RenderController(std::make_unique<RenderController>()),
      m_RenderSwicher({this, &CsLogicObj::OnRenderEnable}) {}

CsLogicObj::~CsLogicObj() = default;

/// A part may add parts, which are reached too, or delete the object, which ends the walk.
template<class F>
void CsLogicObj::EachComponent(F&& call) {
    const base::Life life = Life();
    // The index and the freshly read size stand up to a vector that grows during the call, where
    // an iterator would become invalid.
    for (std::size_t i = 0; i < m_Components.size() && life.IsCurrent(); ++i) call(*m_Components[i]);
}

void CsLogicObj::Init() {
    CsObj::Init();
    m_ActionPlayer->Init();
    m_ActionPlayer->SetActor(this);
    m_RenderController->Init();
}

void CsLogicObj::Spwan() {
    // Clearing the flag lets OnStartTick run again in this life.
    m_FistTick = m_RenderDirty = false;
    m_ResKeepTime = -1;
    m_CreatPriority = 0;
    CsObj::Spwan();
    EachComponent([](CsLogicComponent& part) { part.Spwan(); });
    m_ActionPlayer->Spwan();
    m_RenderController->Spwan();
    m_RenderSwicher.ResetToDefault();
}

void CsLogicObj::Recycle() {
    m_ActionPlayer->Recycle();
    // Going backwards, an erase shifts only parts that were already visited: with three parts,
    // erasing 1 moves 2 into its place, and 0 comes next.
    for (std::size_t i = m_Components.size(); i-- > 0;) {
        CsLogicComponent& part = *m_Components[i];
        if (part.IsTemp()) {
            part.Release();
            base::Retire(m_Components[i].release());
            m_Components.erase(m_Components.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            part.Recycle();
            // The part stays allocated for the next life, so its present one has to be ended by
            // hand.
            part.EndLife();
        }
    }
    m_RenderController->Recycle();
    // The body has to go before CsObj::Recycle, which clears the scene that DestroyGO gives it
    // back to.
    DropBody();
    CsObj::Recycle();
}

void CsLogicObj::Release() {
    m_FistTick = false;
    m_ActionPlayer->Release();
    for (std::size_t i = m_Components.size(); i-- > 0;) m_Components[i]->Release();
    m_RenderController->Release();
    DropBody();
    // The parts are retired only after all of them were released, and the list is already empty by
    // then.
    for (auto& part : std::exchange(m_Components, {})) base::Retire(part.release());
    CsObj::Release();
}

void CsLogicObj::DropBody() {
    if (m_GO) DestroyGO(std::move(m_GO));
    // Both parents are forgotten, so the next life does not hang its body under the old ones.
    m_ParentTrans = m_OrignParentTrans = nullptr;
}

void CsLogicObj::Tick(float delta) {
    // Without a body neither the actions nor the parts tick, and the first tick stays pending.
    if (!m_GO) return ClientLogic::Debug::LogWarning("角色的身体被意外删除");
    const base::Life life = Life();
    if (!std::exchange(m_FistTick, true)) OnStartTick();
    if (life.IsCurrent()) m_ActionPlayer->Tick(delta);
    if (life.IsCurrent()) EachComponent([=](CsLogicComponent& part) { part.Tick(delta); });
}

void CsLogicObj::OnStartTick() {
    EachComponent([](CsLogicComponent& part) { part.OnStartTick(); });
}

void CsLogicObj::LoadRow(const ClientLogic::RowPtr& row) {
    CsObj::LoadRow(row);
    EachComponent([&](CsLogicComponent& part) { part.OnSetLoacalRow(row); });
}

void CsLogicObj::LoadSceneRow(const ClientLogic::RowPtr& row) {
    CsObj::LoadSceneRow(row);
    EachComponent([&](CsLogicComponent& part) { part.OnSetSceneRow(row); });
}

CsLogicComponent* CsLogicObj::Adopt(std::unique_ptr<CsLogicComponent> component, bool temp) {
    component->SetTemp(temp);
    component->InitController(this);
    // Init runs before the part joins the list, so no walk reaches it half set up, and parts that
    // it adds itself come before it.
    component->Init();
    CsLogicComponent* part = m_Components.emplace_back(std::move(component)).get();
    if (m_GO) part->OnCatachBody(*m_GO);
    if (GetLocalTemplate()) part->OnSetLoacalRow(GetLocalTemplate());
    part->SetRenderLayer(m_RenderController->RenderLayer());
    // Its own switch starts on, so one count down matches the owner's hidden state, and the
    // owner's next switch on balances it.
    if (!IsRenderEnable()) part->ActiveRender(false);
    return part;
}

Common::LogicScriptBase* CsLogicObj::InterfacePart(std::size_t index) {
    if (index == 0) return m_ActionPlayer.get();
    if (index == 1) return m_RenderController.get();
    // The first two indices are taken, so index 4 is part 2. Null tells that there are no more.
    return index - 2 < m_Components.size() ? m_Components[index - 2].get() : nullptr;
}

Com::GameAction::ActionParam& CsLogicObj::ActionParams() const { return m_ActionPlayer->Param(); }

void CsLogicObj::SetBody(std::unique_ptr<PrefabInstance> prefab) {
    PrefabInstance& body = base::Deref(prefab, "body");
    body.SetResDelayTime(m_ResKeepTime);
    // The new body is in place before anyone is told, while the old one stays alive until its
    // listeners have let go.
    auto old = std::exchange(m_GO, std::move(prefab));
    OnChangeBody(old.get(), body);
    if (old) DestroyGO(std::move(old));
}

void CsLogicObj::OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) {
    if (old) {
        if (old->Trans() && newGO.Trans()) {
            // The pose is taken over before the new body is hung up, so it appears where the old
            // one stood. A first body keeps the pose it came with.
            newGO.Trans()->SetPosition(old->Trans()->Position());
            newGO.Trans()->SetRotation(old->Trans()->Rotation());
        }
        m_RenderController->RemoveGO(*old);
        EachComponent([=](CsLogicComponent& part) { part.OnLoseBody(*old); });
    }
    newGO.SetOwner(base::ObjectRef(this));
    SetTransParent(m_ParentTrans.Get());
    m_RenderController->AddGO(newGO, true);
    EachComponent([&](CsLogicComponent& part) { part.OnCatachBody(newGO); });
}

void CsLogicObj::DestroyGO(std::unique_ptr<PrefabInstance> instance) {
    // Without a scene the instance is simply destroyed on return.
    if (CsScene* scene = GetScene()) scene->GiveBack(std::move(instance), scene->OtherGOCreator(), m_ResKeepTime);
}

engine::Node* CsLogicObj::GetTrans() const { return m_GO ? m_GO->Trans() : nullptr; }
int CsLogicObj::GetModelID() const { return m_GO ? m_GO->ID() : 0; }

Vec3 CsLogicObj::GetPosition() const {
    const engine::Node* body = GetTrans();
    return body ? body->Position() : Vec3();
}

Vec3 CsLogicObj::GetEulerAngle() const {
    const engine::Node* body = GetTrans();
    return body ? body->EulerAngles() : Vec3();
}

void CsLogicObj::OnSetPos(Vec3 pos) {
    if (engine::Node* body = GetTrans()) body->SetPosition(pos);
}

void CsLogicObj::OnSetAngle(Vec3 angle) {
    if (engine::Node* body = GetTrans()) body->SetEulerAngles(angle);
}

void CsLogicObj::SetTransParent(engine::Node* parent) {
    // Remembered even without a body, since OnChangeBody hangs the next one here.
    m_ParentTrans = parent;
    if (m_GO) m_GO->SetParent(parent ? parent : m_OrignParentTrans.Get());
}

void CsLogicObj::SetOrignTransParent(engine::Node* parent) {
    m_OrignParentTrans = parent;
    if (!m_ParentTrans) SetTransParent(parent);
}

void CsLogicObj::OnRenderEnable(bool enable) {
    m_ActionPlayer->SetVisuable(enable);
    m_RenderController->EnableRender(enable);
    EachComponent([=](CsLogicComponent& part) { part.ActiveRender(enable); });
}

// Counts on the same controller switch as OnRenderEnable, so the body shows again only when both
// have been undone.
void CsLogicObj::ActiveBodyRender(bool active) { m_RenderController->EnableRender(active); }

void CsLogicObj::SetRenderLayer(int layer) {
    m_RenderController->SetAllRenderLayer(layer);
    EachComponent([=](CsLogicComponent& part) { part.SetRenderLayer(layer); });
}

void CsLogicObj::SetRenderSortingOrder(int order) {
    m_RenderController->SetAllRenderSortingOrder(order);
    EachComponent([=](CsLogicComponent& part) { part.SetRenderSortingOrder(order); });
}

void CsLogicObj::SetAvatarComponentRenderMask(int mask) {
    EachComponent([=](CsLogicComponent& part) {
        const AVATAR_COMPONENT_TYPE type = part.GetAvatarComponentType();
        // Mask 6 has bits 1 and 2 set, so it hides the wing and the soul and shows the bag. Parts
        // of type NONE are left alone, even if bit 0 is set.
        if (type != COMPONENT_TYPE_NONE) part.SetComponentRender((mask >> type & 1) == 0);
    });
}

void CsLogicObj::ApplyChildProperty(CsLogicObj& child) const {
    // The child gets a copy of the present values, not a link to them.
    child.SetRenderLayer(m_RenderController->RenderLayer());
    child.SetRenderSortingOrder(m_RenderController->RenderSortingOrder());
    child.ActionPlayer().SetLocalMask(m_ActionPlayer->LocalMask());
    child.SetResKeepTime(m_ResKeepTime);
}

void CsLogicObj::SetResKeepTime(float time) {
    // Kept for later too: SetBody hands it to the next body, and DestroyGO passes it on when one
    // is given back.
    m_ResKeepTime = time;
    EachComponent([=](CsLogicComponent& part) { part.SetResKeepTime(time); });
    if (m_GO) m_GO->SetResDelayTime(time);
    m_ActionPlayer->SetResKeepTime(time);
}

} // namespace Engine::Scene::CsObject
