/*
 * Hangs prefab objects on the arm points of the avatar's body, with one record per point. AttachGO
 * fills in the record and loads at once if the avatar has a model; otherwise the load waits for
 * OnCatachBody. Once created, an object is placed under its node and joins the avatar's render
 * center, which it leaves again before it is given back. If a point is missing from the model, the
 * avatar's own node stands in and the attachments are hidden until a body has them all.
 */
#include "presentation/avatar/AvatarAttach.h"

#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsScene.h"
#include "render/materials/RenderController.h"
#include "world/actions/ActionController.h"
#include "world/body/RoleModelInfo.h"

using base::Vec3;

namespace Engine {

/// What is at one point: wanted, then asked for, then there.
class AvatarAttach::AttachGOInstance final : public base::Tracked, public IPrefabInstanceReqEvent {
public:
    explicit AttachGOInstance(AvatarAttach& owner) : owner_(owner) {}
    base::Life Life() const override { return Tracked::Life(); }

    std::unique_ptr<PrefabInstance> GO;
    base::Ref<engine::Node> BindTrans;
    Vec3 PosOffset, AngleOffset;
    int GOID = 0, CreatPriority = 0;
    float ResKeepTime = -1;
    // Tells whether the point is still to be filled. Detach clears it but leaves the record in the
    // map, so OnCatachBody has to check it.
    bool Attach = false;

    engine::Node* Node() const { return GO ? GO->GO() : nullptr; }

    void StartLoad() {
        // Must come before creator_ changes, since the pending request and the present object
        // belong to the old creator.
        TakeOff();
        creator_ = &owner_.AvatarScene().OtherGOCreator();
        m_RequestID = creator_->StartCreat(GOID, this, CreatPriority);
    }
    void Detach() {
        TakeOff();
        Attach = false;
    }
    void Place() const {
        engine::Node* node = Node();
        if (!node) return;
        node->SetParent(BindTrans.Get());
        node->SetLocalPosition(PosOffset);
        node->SetLocalEulerAngles(AngleOffset);
        node->SetLocalScale(Vec3::One);
    }

private:
    void OnCreatPrefabInstance(std::unique_ptr<PrefabInstance> ins) override {
        m_RequestID = 0;
        GO = std::move(ins);
        // A failed creation leaves Attach set and GO empty, so the next body tries again.
        if (!GO) return;
        Place();
        GO->FindChildRender();
        owner_.OnAttachCreat(*GO);
    }
    void TakeOff() {
        // Stopped first, so that an old request doesn't fill the point after it was emptied.
        if (creator_) creator_->StopCreat(m_RequestID);
        auto worn = std::move(GO);
        if (!worn) return;
        // The render center lets go of the object while it still exists; only then is it destroyed
        // or released.
        owner_.OnAttachDestroy(*worn);
        if (creator_)
            creator_->Destroy(worn, ResKeepTime);
        else
            worn->Release();
    }

    AvatarAttach& owner_;
    base::Ref<PrefabInstanceCreator> creator_; // of the present request or body
    int m_RequestID = 0;
};

AvatarAttach::AvatarAttach() = default;
AvatarAttach::~AvatarAttach() = default;

void AvatarAttach::AttachGO(CHILD_ARM_POINT attachPoint, int prefabID, Vec3 posOffset, Vec3 angleOffset) {
    auto& record = m_AttachGO[attachPoint];
    if (!record) record = std::make_unique<AttachGOInstance>(*this);
    record->GOID = prefabID;
    record->BindTrans = GetArmTrans(attachPoint);
    record->PosOffset = posOffset;
    record->AngleOffset = angleOffset;
    record->Attach = true;
    record->ResKeepTime = Avatar().ResKeepTime();
    record->CreatPriority = Avatar().IsPOV() ? CsAvatar::OwnViewPriority : 0;
    if (m_HaveNullTrans) ActiveSelf(false);
    if (Avatar().GetModelID() != 0) record->StartLoad();
}

void AvatarAttach::DetachGO(CHILD_ARM_POINT attachPoint) {
    if (const auto* record = m_AttachGO.Find(attachPoint)) (*record)->Detach();
}

void AvatarAttach::DetachAll() {
    for (const auto& [point, record] : m_AttachGO) record->Detach();
}

PrefabInstance* AvatarAttach::GetAttached(CHILD_ARM_POINT attachPoint) const {
    const auto* record = m_AttachGO.Find(attachPoint);
    return record ? (*record)->GO.get() : nullptr;
}

engine::Node* AvatarAttach::GetArmTrans(CHILD_ARM_POINT type) {
    // The fallback is recorded in m_HaveNullTrans, which AttachGO and OnCatachBody turn into
    // hiding.
    if (engine::Node* point = model_ ? model_->armPoints.Get(type).Get() : nullptr) return point;
    m_HaveNullTrans = true;
    return Avatar().GetTrans();
}

std::vector<engine::Renderer*> AvatarAttach::GetRendererList() const {
    std::vector<engine::Renderer*> renderers;
    for (const auto& [point, record] : m_AttachGO)
        if (record->Node()) std::ranges::copy(record->Node()->AllBelow<engine::Renderer>(), back_inserter(renderers));
    return renderers;
}

void AvatarAttach::OnCatachBody(PrefabInstance& body) {
    // Cleared before the loop, because GetArmTrans sets it again for each point that this body
    // lacks.
    m_HaveNullTrans = false;
    model_ = body.OldModelInfo();
    for (const auto& [point, record] : m_AttachGO) {
        if (body.ID() == 0 || !record->Attach) continue;
        record->BindTrans = GetArmTrans(point);
        // If body 10 gives way to body 20, m_LastBody is still 10 here, so objects already there
        // just move to the new nodes. After Clear it is 0, and everything wanted is loaded. An
        // object that is not there yet is asked for again.
        if (m_LastBody != 0 && record->Node())
            record->Place();
        else
            record->StartLoad();
    }
    ActiveSelf(!m_HaveNullTrans);
    m_LastBody = body.ID();
}

void AvatarAttach::OnAttachCreat(PrefabInstance& go) {
    Avatar().RenderCenter().AddGO(go, false);
    go.SetResDelayTime(Avatar().ResKeepTime());
    Avatar().SetRenderUpdateDirty();
    // OnRenderEnable reaches only objects that exist when it runs, so one that arrives while
    // hidden has to be switched off here.
    if (!IsRenderEnable()) go.GO()->SetActive(false);
}

void AvatarAttach::OnAttachDestroy(PrefabInstance& go) { Avatar().RenderCenter().RemoveGO(go); }

void AvatarAttach::PlayAttachAction(int id) {
    // Each id is listed once, so a repeated call doesn't start the action again and a single stop
    // ends it.
    if (std::ranges::count(m_AttachAction, id) > 0) return;
    m_AttachAction.push_back(id);
    if (IsRenderEnable()) Avatar().ActionPlayer().PlayAction(id);
}

void AvatarAttach::StopAttachAction(int id) {
    // An id that isn't in the list was not started here, and the avatar's action of that id is
    // left alone.
    if (std::erase(m_AttachAction, id) > 0) Avatar().StopAction(id);
}

void AvatarAttach::StopAllAttachAction() {
    while (!m_AttachAction.empty()) StopAttachAction(m_AttachAction.front());
}

void AvatarAttach::ActiveSelf(bool active) {
    // Passes on changes only; asking for the present state again does nothing.
    if (std::exchange(m_EnableSelf, active) != active) ActiveRender(active);
}

void AvatarAttach::OnRenderEnable(bool enable) {
    for (const auto& [point, record] : m_AttachGO)
        if (record->Node()) record->Node()->SetActive(enable);
}

void AvatarAttach::SetResKeepTime(float time) {
    // Takes effect when TakeOff hands an object back to its creator. AttachGO sets it anew from
    // the avatar.
    for (const auto& [point, record] : m_AttachGO) record->ResKeepTime = time;
}

void AvatarAttach::Clear() {
    m_AttachAction.clear();
    // The records stay in the map, no longer wanted, and AttachGO uses them again.
    DetachAll();
    model_ = nullptr;
    m_LastBody = 0;
    m_EnableSelf = true;
    m_HaveNullTrans = false;
}

} // namespace Engine
