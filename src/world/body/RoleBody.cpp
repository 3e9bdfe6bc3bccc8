/*
 * Puts a model node on a role and takes it off again, while place, parent, layer and tag are kept
 * apart from the node and handed on to the next one. A model comes in through SetBody, which
 * checks it, lets the old one go and has SetCurrentBody set up the rest; it leaves through
 * DestroyBody or LoseBody, which both end in Disconnect. In between, roleTrans, bodyInfo and
 * controller tell whether there is a model to work on. Parents go through Hang, which records them
 * even without a model, and ResetParent applies the record later. Riders stand in attachRoleList
 * and point back with mount_; the two must agree for a ride to count.
 */
#include "world/body/RoleBody.h"

#include "common/framework/GameObjManeger.h"
#include "common/framework/Man.h"
#include "common/objects/SceneComponents.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "media/visuals/FadeValue.h"
#include "media/visuals/MaterialAdder.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/roles/HurtRolePart.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::Ref;
using base::Vec3;
using ClientLogic::Debug;
using engine::Node;

namespace {

// Given back when there is no effect to bind or no model to bind it to.
constexpr int NoEffect = -1;
constexpr float SlopeLimit = 80;
/// In the place of an offset: the role stays where it is when its parent carries it.
constexpr Vec3 Anywhere{std::numeric_limits<float>::quiet_NaN(), 0, 0};

// The raw pointer starts as null and outEffect takes whatever CreatEffect leaves in it. Callers
// test outEffect; the number serves as their result when there is no effect.
int MakeEffect(Ref<EffectObject>& outEffect, int id, Vec3 position = {}, Vec3 eulerAngles = {}) {
    EffectObject* effect = nullptr;
    const int made = Man::Effect()->CreatEffect(effect, id, position, eulerAngles);
    outEffect = effect;
    return made;
}

} // namespace

RoleBody::RoleBody() : scaleFade(std::make_unique<FadeValue>()) {}
RoleBody::~RoleBody() = default;

void RoleBody::OnSpwan() {
    size = {};
    *scaleFade = FadeValue();
    active = true;
    alwaysRender = isBodyOff_ = false;
    materialType = BODY_MATREIAL_TYPE::FRESH_MEAT;
    currentLayer = 0;
    currentTag.clear();
    orignParent = currentParent = nullptr;
    posOffset = angleOfffset = {};
    mount_ = nullptr;
    // Those who followed the last life could still read where it ended; they must not follow this one.
    for (TransformObject* holder : {&currentTranObj, &currentTargetTransObj}) {
        *holder = TransformObject();
        holder->EndLife();
    }
    for (TransformObject& holder : effectTransObject) holder.EndLife();
}

// Riders get down before the model goes: their nodes hang below it, and LetDown still reads
// roleTrans to see who is really on it.
void RoleBody::OnRelease() {
    ClearAttachRole();
    DestroyBody();
    for (TransformObject& holder : effectTransObject) holder.ClearTrans();
}

// The model.

void RoleBody::SetBody(Node* node) {
    if (!node) return;
    RoleModelInfo* info = node->Get<RoleModelInfo>();
    // A node that fails here leaves the present model untouched, as DestroyBody comes later.
    if (!info || !info->controller || !info->hurtCollider) {
        Ref<Node> unfit = node;
        return Man::GameObj()->DestroyGO(unfit);
    }
    // Taken before SetCurrentBody sends its event, so that the start effects come from this row
    // even if a receiver changes the role's data.
    const base::Shared<RoleLocalData> row = _Role->Data().LocalDatas();
    // The old model goes first. Disconnect leaves its position and angles in currentTranObj, and
    // the new node takes them from there in the next two lines.
    DestroyBody();
    node->SetPosition(Position());
    node->SetEulerAngles(RotationEuler());
    SetCurrentBody(*node, *info);
    // The event in SetCurrentBody may have released the role; start effects made after that would
    // miss the cleanup in OnRelease.
    if (!IsRelease()) CreatStartEffect(row->bindEffectID, row->bindPosType);
}

// The place goes in before the node, since SetBody puts the node wherever Position says. An old
// model is moved there too and hands the place over as it leaves.
void RoleBody::SetBody(Vec3 position, Vec3 angle, Node* node) {
    SetPosition(position);
    SetRotationEuler(angle);
    SetBody(node);
}

void RoleBody::SetNewBody(const RoleLocalData& data, Node* node) {
    if (_Role->IsRelease()) return;
    if (!node) return Debug::LogError("new body model not prepared but still try change model,role ID:", _Role->ID());
    // SetBody may refuse the node, and a receiver of its event may put in another; the extra
    // effects are made only if this node is the model afterwards.
    SetBody(node);
    // Those of the role's own row are there already.
    if (roleTrans == node && &data != _Role->Data().LocalDatas().get())
        CreatStartEffect(data.bindEffectID, data.bindPosType);
}

// Expects that Disconnect has emptied the fields of the last model, above all renderers, which is
// appended to here, and that the node already stands at the role's place.
void RoleBody::SetCurrentBody(Node& node, RoleModelInfo& info) {
    const RoleLocalData& row = *_Role->Data().LocalDatas();
    roleTrans = &node;
    bodyInfo = &info;
    info.RestorePose();
    // Disconnect takes the owner off the same two nodes, so that a hit on a model in the pool
    // doesn't lead to this role.
    for (Node* marked : {info.hurtCollider->GetNode(), &node})
        marked->GetOrAdd<Common::MarkObject>()->owner = _Role->Owner();
    // The node may bring an adder from earlier use, hence the Reset.
    materialAdder = node.GetOrAdd<MaterialAdder>();
    materialAdder->Reset();
    controller = info.controller;
    controller->SetSlopeLimit(SlopeLimit);
    EnableCollider(true);
    materialType = info.materialType;

    // A row scale of 0 counts as 1. A model of 1.2 gets 1.2 from a row with 0, and 1.8 from a row
    // with 1.5.
    size.orignScale = info.orignScale * (row.Scale != 0 ? row.Scale : 1);
    size.orignConfigScale = info.relativeScale;
    // The collider measures are multiplied up to the real size: with orignScale 1.8 and
    // currentScale 1, a controller height of 2 gives a height of 3.6, while heightScale keeps the
    // 2.
    const float scale = size.orignScale * size.currentScale;
    size.radius = info.hurtCollider->Radius() * scale;
    size.heightScale = controller->Height();
    size.height = controller->Height() * scale;

    InitHurtPart(info);
    // From here on the role's place is read from the node. Had SetBody not moved the node before,
    // the role would jump to wherever it was.
    InitTransObject(info);
    // Overlays and layers work on mesh and skinned mesh renderers. OnRenderActive goes through
    // allRenderers instead, so that the other kinds are hidden as well.
    for (const auto& renderer : info.allRenderers)
        if (base::DynamicCast<engine::MeshRenderer>(renderer) ||
            base::DynamicCast<engine::SkinnedMeshRenderer>(renderer))
            renderers.push_back(renderer);
    ApplyAlwaysRender();
    if (CurrentRenderLayer() != 0) OnSetRenderLayer(CurrentRenderLayer());
    EnableRagdoll(false);
    if (row.bornMaterial > 0) AddMaterial(row.bornMaterial, 0, 0, 0);
    OnRenderActive(RenderEnable());

    // The parent comes before the scale, because SetScale writes a scale that is local to the
    // parent.
    ResetParent();
    SetScale(size.currentScale);
    // Comes after the render layer, so that the role's own layer wins where a renderer sits on the
    // root itself.
    RecoverLayer();
    if (!currentTag.empty()) node.SetTag(currentTag);
    // The seats are points of the new model, so riders can move over only now. The event follows
    // at the very end, when its receivers find the model placed, scaled and with its riders.
    ReAttachRole();
    node.SetActive(active);
    _Role->OnEvent(EventNotify::UpdateBody);
}

void RoleBody::InitHurtPart(RoleModelInfo& info) {
    info.hurtCollider->GetNode()->GetOrAdd<HurtRolePart>()->Init(*_Role, 0, info.hurtCollider.Get());
}

void RoleBody::InitTransObject(const RoleModelInfo& info) {
    for (std::size_t point = 0; point < effectTransObject.size(); ++point)
        if (Node* node = info.GetEffectPoint(static_cast<CHILD_EFFECT_POINT>(point)))
            effectTransObject[point].SetTrans(node);
    currentTranObj.SetTrans(roleTrans);
    // A model without a targetTrans is aimed at by its root.
    currentTargetTransObj.SetTrans(info.targetTrans ? info.targetTrans : roleTrans);
}

// Brings the node back to a state in which the pool can hand it to another role. Riders stay in
// attachRoleList, and ReAttachRole seats them on the next model.
void RoleBody::DestroyBody() {
    if (materialAdder) {
        materialAdder->RemoveAll();
        materialAdder->Destroy();
    }
    EndEffects(&EffectObject::Destroy);
    // Kept in a local, as Disconnect sets roleTrans to null before the node is given back.
    Ref<Node> model = roleTrans;
    if (model) {
        // A hidden role would otherwise leave its renderers off for the next user. The effects are
        // gone by now, so this reaches the renderers alone.
        OnRenderActive(true);
        // This also puts currentScale back to 1, so a scale from SetScale doesn't pass from a
        // destroyed model to the next.
        SetScale(1);
        if (!currentTag.empty()) model->SetTag({}); // or triggers would take its next wearer for this role
    }
    // Must come before DestroyGO, as it still reads the place from the node.
    Disconnect();
    if (model) Man::GameObj()->DestroyGO(model);
}

// Unlike DestroyBody it leaves scale, tag and overlays on the node and doesn't give it to the
// pool. Effects on points get Die in place of Destroy.
void RoleBody::LoseBody() {
    ClearAttachRole(); // who got on meanwhile
    EndEffects(&EffectObject::Die);
    Disconnect();
}

void RoleBody::Disconnect() {
    if (bodyInfo) {
        // The hurt collider may be gone by now; the root then stands in for its node.
        Node* hurt = bodyInfo->hurtCollider ? bodyInfo->hurtCollider->GetNode() : RoleTrans();
        for (const Node* marked : {hurt, RoleTrans()})
            if (auto* mark = marked->Get<Common::MarkObject>()) mark->owner = {};
        if (auto* part = hurt->Get<HurtRolePart>()) part->Disconnect();
    }
    _Role->Motion().ForgetBody();
    _Role->Animation().ForgetBody();
    for (TransformObject* holder : {&currentTranObj, &currentTargetTransObj}) {
        if (!holder->IsValid()) continue;
        // Both values are read while the holder still follows the node and written back after
        // ClearTrans, so the role stays where its model was last.
        const Vec3 position = holder->Position(), angles = holder->EulerAngles();
        holder->ClearTrans();
        holder->SetPosition(position);
        holder->SetEulerAngles(angles);
    }
    roleTrans = nullptr;
    bodyInfo = nullptr;
    controller = nullptr;
    materialAdder = nullptr;
    renderers.clear();
}

// Remembered without a model too; SetCurrentBody applies it to the next one.
void RoleBody::SetActive(bool _active) {
    active = _active;
    if (roleTrans) roleTrans->SetActive(active);
}

Node* RoleBody::BindRoleTrans() const { return bodyInfo ? bodyInfo->bindRolePoint.Get() : nullptr; }
// Null for a model without a chest, where GetEffectTrans would give the root.
Node* RoleBody::HurtPos() const { return bodyInfo ? bodyInfo->GetEffectPoint(CHILD_EFFECT_POINT::CHEST) : nullptr; }
int RoleBody::OrignBodyID() const { return _Role->Data().LocalDatas()->mModel; }
bool RoleBody::Is4FootBody() const { return bodyInfo && bodyInfo->Is4FootAnimal; }

engine::Animator* RoleBody::Animation() const {
    if (bodyInfo) return bodyInfo->GetAnimator();
    Debug::LogWarningFormat("No find body info {0}", _Role->ID());
    return nullptr;
}

// Without a topTrans the head is BodyHeight above the place. Before the first model that is 0.5,
// from the starting values of Size.
Vec3 RoleBody::HeadPosition() const {
    return bodyInfo && bodyInfo->topTrans ? bodyInfo->topTrans->Position() : Position() + Vec3::Up * BodyHeight();
}

// Points and effects.

Node* RoleBody::GetEffectTrans(CHILD_EFFECT_POINT type) const {
    Node* point = bodyInfo ? bodyInfo->GetEffectPoint(type) : nullptr;
    return point ? point : RoleTrans();
}

Node* RoleBody::GetArmTrans(CHILD_ARM_POINT type) const {
    Node* point = bodyInfo ? bodyInfo->GetArmPoint(type) : nullptr;
    return point ? point : RoleTrans();
}

TransformObject& RoleBody::GetEffectTransObj(CHILD_EFFECT_POINT type) {
    // A negative type turns into a huge index here, so the one comparison below rejects values on
    // both sides of the range.
    const auto index = static_cast<std::size_t>(type);
    return index < effectTransObject.size() && effectTransObject[index].IsValid() ? effectTransObject[index]
                                                                                  : currentTranObj;
}

// Doesn't enter the effect in effectCollection, so neither EndEffects nor OnRenderActive will
// reach it; the form that takes a point does that afterwards.
int RoleBody::BindEffect(EffectObject* effect, Node* p, Vec3 offset, Vec3 elurOffset) {
    if (!effect) return NoEffect;
    // An effect that is on a point already stays there with its old offset, and just its id is
    // given back.
    if (std::ranges::find(effectCollection, effect->UniqueID()) == effectCollection.end()) {
        effect->SetParent(p ? p : RoleTrans());
        effect->GetNode()->SetLocalPosition(offset);
        effect->GetNode()->SetLocalEulerAngles(elurOffset);
    }
    return effect->UniqueID();
}

int RoleBody::BindEffect(EffectObject* effect, CHILD_EFFECT_POINT parentType, Vec3 offset, Vec3 elurOffset) {
    if (!effect || !bodyInfo) return NoEffect;
    const int id = BindEffect(effect, GetEffectTrans(parentType), offset, elurOffset);
    // Drops ended effects and the id itself, so that no id stands here twice. With 4, 7 and 9 in
    // the list and 7 ended, binding 4 again gives 9, 4.
    std::erase_if(effectCollection, [id](int bound) { return bound == id || !FindEffect(bound); });
    effectCollection.push_back(id);
    return id;
}

int RoleBody::BindEffect(Ref<EffectObject>& outEffect, int id, Node* p, Vec3 offset, Vec3 elurOffset) {
    const int made = MakeEffect(outEffect, id);
    return outEffect ? BindEffect(outEffect.Get(), p, offset, elurOffset) : made;
}

int RoleBody::BindEffect(Ref<EffectObject>& outEffect, int id, CHILD_EFFECT_POINT parentType, Vec3 offset,
                         Vec3 elurOffset) {
    // Cleared before the early return, so that the caller doesn't take an effect of an earlier
    // call for the new one.
    outEffect = nullptr;
    if (!bodyInfo) return NoEffect; // it would play at the origin of the world, and nobody would end it
    const int made = MakeEffect(outEffect, id);
    return outEffect ? BindEffect(outEffect.Get(), parentType, offset, elurOffset) : made;
}

int RoleBody::BindEffect(int id, Node* p, Vec3 offset, Vec3 elurOffset) {
    Ref<EffectObject> effect;
    return BindEffect(effect, id, p, offset, elurOffset);
}

int RoleBody::BindEffect(int id, CHILD_EFFECT_POINT parentType, Vec3 offset, Vec3 elurOffset) {
    Ref<EffectObject> effect;
    return BindEffect(effect, id, parentType, offset, elurOffset);
}

// Works for effects on points alone. One that was bound to a node isn't in effectCollection and
// keeps its parent.
void RoleBody::DetachEffect(EffectObject* deleteEffect) {
    if (deleteEffect && std::erase(effectCollection, deleteEffect->UniqueID()) > 0) deleteEffect->ClearParent();
}

void RoleBody::DetachEffect(int effectID) { DetachEffect(FindEffect(effectID)); }

void RoleBody::EndEffects(void (EffectObject::*end)()) {
    const auto endAll = [](std::vector<int>& ids, void (EffectObject::*how)()) {
        while (!ids.empty()) {
            EffectObject* effect = FindEffect(ids.back());
            // The id leaves the list before its effect ends, and the loop looks at the list
            // afresh, so the list may change meanwhile without harm to the loop.
            ids.pop_back();
            if (!effect) continue;
            // Off the model first, or the effect would stay below a node that may go to the pool.
            effect->ClearParent();
            (effect->*how)();
        }
    };
    endAll(effectCollection, end);
    endAll(startEffect, &EffectObject::Destroy);
}

void RoleBody::CreatStartEffect(const std::vector<int>& effectID, const std::vector<int>& effectPosType) {
    if (effectID.empty() || effectPosType.empty()) return;
    // The lists are read in pairs, effect i at point i. If either is empty there is simply nothing
    // to create, but unequal lengths count as an error.
    if (effectID.size() != effectPosType.size())
        return Debug::LogError("body's effect id length is not equal to effectPosType length");
    if (!bodyInfo) return Debug::LogError("rolebody's model info is not exist,cant creat start model effect");
    for (std::size_t i = 0; i < effectID.size(); ++i) {
        Node* parent = GetEffectTrans(static_cast<CHILD_EFFECT_POINT>(effectPosType[i]));
        Ref<EffectObject> effect;
        // Created at the point's own place, since no local offset is set after SetParent.
        MakeEffect(effect, effectID[i], parent->Position(), parent->EulerAngles());
        if (!effect) continue;
        effect->SetParent(parent);
        // A role that is hidden at the moment gets its effects hidden; OnRenderActive turns them
        // on with the renderers.
        if (!RenderEnable()) effect->EnableEffect(false);
        startEffect.push_back(effect->UniqueID());
    }
}

// Materials, colliders, renderers.

void RoleBody::AddMaterial(int materialID, float staytime, float fadeInTime, float fadeOutTime) {
    if (materialAdder) materialAdder->Add("_TintColor", materialID, renderers, staytime, fadeInTime, fadeOutTime);
}

void RoleBody::AddMaterial(MaterialFadetype fadeType, const std::string& name, int materialID, float staytime,
                           float fadeInTime, float fadeOutTime, float min, float max) {
    if (materialAdder)
        materialAdder->Add(fadeType, materialID, renderers, staytime, fadeInTime, fadeOutTime, name, min, max);
}

void RoleBody::RemoveMaterial(int materialID, float time) {
    if (materialAdder) materialAdder->Remove(materialID, time);
}

void RoleBody::RecoverBodyMaterial() {
    if (bodyInfo) materialType = bodyInfo->materialType;
}

void RoleBody::EnableCollider(bool enable) {
    if (controller) controller->SetEnabled(enable);
    EnableHurtCollider(enable);
}

void RoleBody::EnableHurtCollider(bool enable) {
    if (!bodyInfo) return;
    bodyInfo->hurtCollider->SetEnabled(enable);
    for (const auto& collider : bodyInfo->otherHurtCollider)
        if (collider) collider->SetEnabled(enable);
}

void RoleBody::EnableBody(bool enable) {
    EnableCollider(enable);
    // The exchange gives the old state, and ActiveRender is called just when that changes.
    // Switching off twice: first isBodyOff_ was false, equal to enable, so it hides; then it was
    // true, so nothing happens. One switching on undoes it.
    if (std::exchange(isBodyOff_, !enable) == enable) ActiveRender(enable); // others may hide it, too
}

void RoleBody::EnableRagdoll(bool enable) {
    if (!bodyInfo) return;
    // Kept before the bones are handed to physics, which moves them out of the pose.
    if (enable) bodyInfo->KeepPose();
    for (const auto& bone : bodyInfo->ragdollRigibodys) {
        if (!bone) continue;
        // A kinematic bone isn't moved by physics. With the ragdoll on it is, and needs its
        // collider to land on something.
        bone->SetKinematic(!enable);
        if (auto* collider = bone->GetNode()->Get<engine::Collider>()) collider->SetEnabled(enable);
    }
}

void RoleBody::SetControllerCenter(bool center) {
    // With a height of 2 the centre lies at 0 or at 1, so the controller reaches from -1 to 1 or
    // from 0 to 2 around the node.
    if (controller) controller->SetCenter(Vec3::Up * (center ? 0 : controller->Height() / 2));
}

void RoleBody::OnRenderActive(bool on) {
    if (bodyInfo)
        for (const auto& renderer : bodyInfo->allRenderers)
            if (renderer) renderer->SetEnabled(on);
    for (std::vector<int>* ids : {&effectCollection, &startEffect}) {
        // Ended effects go first, which lets the next loop use what FindEffect gives without a
        // test.
        std::erase_if(*ids, [](int id) { return !FindEffect(id); });
        for (const int id : *ids) FindEffect(id)->EnableEffect(on);
    }
}

void RoleBody::OnSetRenderLayer(int layer) {
    for (const auto& renderer : renderers)
        if (renderer) renderer->GetNode()->SetLayer(layer);
}

// The flag is stored in any case, and SetCurrentBody applies it to each later model.
void RoleBody::AlwaysRender(bool enable) {
    if (std::exchange(alwaysRender, enable) != enable && _Role->IsRender()) ApplyAlwaysRender();
}

void RoleBody::ApplyAlwaysRender() {
    for (const auto& renderer : renderers)
        if (const auto skin = base::DynamicCast<engine::SkinnedMeshRenderer>(renderer))
            skin->updateWhenOffscreen = alwaysRender;
}

void RoleBody::AddRenderers(const RendererList& more) { renderers.insert(renderers.end(), more.begin(), more.end()); }

void RoleBody::RemoveRenderers(const RendererList& fewer) {
    // Removes every entry that matches, so a renderer that was added twice is gone after one call.
    for (const auto& renderer : fewer) std::erase(renderers, renderer);
}

// Scale, layer, tag.

void RoleBody::SetScale(float scale) {
    size.currentScale = scale;
    if (roleTrans) roleTrans->SetLocalScale(Vec3::One * (size.orignScale * scale));
}

// Fades the local scale itself and starts from its present value, so a new fade takes over
// smoothly from a running one. With orignScale 1.8 and a target of 2 it goes from 1.8 to 3.6.
// Without a model the call is ignored.
void RoleBody::ScaleBody(float targetScale, float costTime, engine::EaseType easyType) {
    if (!roleTrans) return;
    scaleFade->SetEasingInType(easyType);
    scaleFade->FadeIn(BodyScale(), size.orignScale * targetScale, costTime);
}

bool RoleBody::OnUpdate() {
    if (!scaleFade->IsFading() || !bodyInfo) return true;
    scaleFade->Update();
    roleTrans->SetLocalScale(Vec3::One * scaleFade->currentValue);
    if (scaleFade->IsFading()) return true;
    // The measures change when the fade has ended, not during it. Ending at 3.6 with orignScale
    // 1.8 gives a relativeScale of 2, which doubles BodyHeight; the test keeps a scale of 0 out of
    // the division.
    size.relativeScale = size.orignScale != 0 ? BodyScale() / size.orignScale : 1;
    size.relativeScaleBaseOrign = size.relativeScale * size.orignConfigScale;
    size.radius = bodyInfo->hurtCollider->Radius() * BodyScale();
    return true;
}

void RoleBody::SetLayer(int layer) { ChangeLayTemp(currentLayer = layer); }

// Leaves currentLayer alone, which is how RecoverLayer can find the way back.
void RoleBody::ChangeLayTemp(int layer) {
    if (roleTrans) roleTrans->SetLayer(layer);
}

void RoleBody::SetTag(std::string tag) {
    currentTag = std::move(tag);
    if (roleTrans && !currentTag.empty()) roleTrans->SetTag(currentTag);
}

// Parents and riders.

void RoleBody::SetParent(Node* parent, Vec3 _posOffset, Vec3 _angleOffset) {
    // This alone ends a ride. The entry in the mount's attachRoleList stays, but ReAttachRole and
    // LetDown pass over it because mount_ doesn't match any more.
    mount_ = nullptr;
    Hang(parent, _posOffset, _angleOffset);
}

void RoleBody::SetParent(Node* parent) {
    mount_ = nullptr;
    // The node hangs under something other than what is recorded, so somebody has borrowed it.
    // Then just the record changes, and the next ResetParent acts on it.
    const bool isHeld = roleTrans && currentParent && roleTrans->Parent() != currentParent;
    if (!isHeld) return Hang(parent);
    currentParent = parent;
    posOffset = Anywhere;
}

void RoleBody::Hang(Node* parent, Vec3 _posOffset, Vec3 _angleOffset) {
    // Must come first, as it overwrites posOffset. ResetParent passes that very field in, which
    // works because the parameter is a copy.
    Hang(parent);
    posOffset = _posOffset;
    angleOfffset = _angleOffset;
    if (!roleTrans) return;
    roleTrans->SetLocalPosition(posOffset);
    roleTrans->SetLocalEulerAngles(angleOfffset);
}

// Without a model this is a mere record, which SetCurrentBody applies through ResetParent.
void RoleBody::Hang(Node* parent) {
    if (roleTrans) roleTrans->SetParent(parent);
    currentParent = parent;
    posOffset = Anywhere;
}

void RoleBody::SetOrignParent(Node* parent) {
    orignParent = parent;
    // A role that has a parent stays under it for now; RecoverOrignParent brings it to the new
    // one.
    if (!currentParent) Hang(parent);
}

void RoleBody::ResetParent() {
    // The own parent needs no offset. Under another one the seat is restored, unless posOffset is
    // Anywhere; that is found with isnan, since a NaN doesn't even equal itself.
    if (!currentParent || currentParent == orignParent)
        Hang(orignParent.Get());
    else if (std::isnan(posOffset.x))
        Hang(currentParent.Get());
    else
        Hang(currentParent.Get(), posOffset, angleOfffset);
}

bool RoleBody::LeaveParent(const Node* parent) {
    // Compares the record, not the node's actual parent, so it also works for a model that is
    // borrowed at the moment.
    if (currentParent != parent) return false;
    RecoverOrignParent();
    return true;
}

void RoleBody::AttachRole(Role& role, CHILD_EFFECT_POINT point, Vec3 offset, Vec3 angleOffset) {
    attachRoleList.push_back({point, &role, offset, angleOffset});
    role.Body().mount_ = _Role;
    // Without a model the rider is just entered, and gets its seat when ReAttachRole runs for the
    // next model.
    if (roleTrans) Carry(attachRoleList.back());
}

void RoleBody::Carry(const AttachRoleInfo& rider) {
    // Uses Hang and not SetParent, which would clear mount_ and end the ride at once.
    rider.attachRole->Body().Hang(GetEffectTrans(rider.attachPoint), rider.attachPosOffset, rider.attachAngleOffset);
}

// mount_ may be set before either role has a model, so the nodes are asked as well.
bool RoleBody::HasMount() const { return mount_ && roleTrans && roleTrans->IsBelow(mount_->GetTrans()); }

bool RoleBody::Rides() const {
    constexpr float Seat = 0.1f;
    // For a seat at height 1, a local height of 1.05 still counts and 1.3 doesn't. If posOffset is
    // Anywhere the distance is NaN, and the comparison is false.
    return HasMount() && base::Distance(roleTrans->LocalPosition(), posOffset) < Seat;
}

bool RoleBody::SitDown() {
    if (!HasMount()) return false;
    // The mount's point and the seat offset were recorded by Carry, so this puts the rider exactly
    // there.
    ResetParent();
    return true;
}

void RoleBody::DetachRole(Role& role) {
    // Searched from the end, so that a role entered more than once loses its latest entry.
    const auto last = std::find_if(attachRoleList.rbegin(), attachRoleList.rend(),
                                   [&](const AttachRoleInfo& info) { return info.attachRole == &role; });
    if (last == attachRoleList.rend()) return;
    // The base of a reverse iterator is one place behind its element, hence the -1.
    attachRoleList.erase(last.base() - 1);
    LetDown(role);
}

void RoleBody::LetDown(Role& rider) const {
    RoleBody& body = rider.Body();
    if (body.mount_ != _Role) return; // it rides on somebody else by now
    body.mount_ = nullptr;
    RoleMotion& motion = rider.Motion();
    motion.SetUseGravity(true);
    if (rider.GetTrans() && roleTrans && !rider.GetTrans()->IsBelow(roleTrans.Get())) {
        // The node isn't moved while another holds it. With currentParent equal to orignParent, a
        // later ResetParent takes it home and disregards the old seat offset.
        body.currentParent = body.orignParent; // for whoever holds it at the moment
        return;
    }
    // Leaves the mount's node before the rider is set down. From (3, 2.5, 7) above ground at 0.4
    // it then comes to (3, 0.4, 7).
    body.RecoverOrignParent();
    motion.PassOthers(true); // or it would stand on its mount
    // Also one that can't move.
    rider.SetPosition({rider.Position().x, motion.GetMapHeight(), rider.Position().z});
}

void RoleBody::ThrowRiders() {
    // Goes through a copy, because DetachRole erases from attachRoleList.
    for (const AttachRoleInfo& info : std::vector(attachRoleList))
        if (info.attachRole && !info.attachRole->IsDead()) DetachRole(*info.attachRole);
}

void RoleBody::ReAttachRole() {
    // Skips riders that no longer exist or have moved to another mount or parent since they were
    // entered.
    for (const AttachRoleInfo& info : attachRoleList)
        if (info.attachRole && info.attachRole->Body().mount_ == _Role) Carry(info);
}

void RoleBody::ClearAttachRole() {
    // The list is emptied before the first rider gets down, so whatever LetDown sets off finds no
    // old entries. Dead riders are let down too, unlike in ThrowRiders.
    for (const AttachRoleInfo& info : std::exchange(attachRoleList, {}))
        if (info.attachRole) LetDown(*info.attachRole);
}
