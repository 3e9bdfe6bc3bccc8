/*
 * Runs a role through its lives: OnSpwan resets it, Awake starts its rendering, death and
 * Resurrection switch isDie, and Release takes it apart for its pool. The work is done by
 * elements, which ForEachElement visits in the order in which they were added. Bodies come through
 * a single loader, and SetBody or SetNewBody then hands them to the elements. Events and elements
 * may end the role in the middle of a method, so methods hold a Life and stop once it is no longer
 * current.
 */
#include "world/roles/Role.h"

#include "base/Log.h"
#include "common/framework/GameObjManeger.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "presentation/objects/InterfaceCenter.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/body/RoleWeapon.h"
#include "world/buffs/RoleBuff.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/RoleAction.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/roles/RoleUIElement.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/skills/RoleSkill.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;
using ClientLogic::Debug;
using engine::Node;
using EReturn = CObjectLoadAsyn::EReturn;
using enum RoleStateValue;

Role::Role() : valueCenter(std::make_unique<RoleValueHandleCenter>(*this)) {
    // The order counts: elements are visited in it and destroyed against it. Those that a derived
    // class adds come after these.
    common.data = &AddElement<RoleDataElement>();
    common.body = &AddElement<RoleBody>();
    common.attribute = &AddElement<RoleAttribute>();
    common.clientAttribute = &AddElement<RoleClientAttribute>();
    common.animation = &AddElement<RoleAnimation>();
    common.rotate = &AddElement<RoleRotation>();
    common.motion = &AddElement<RoleMotion>();
    common.behavior = &AddElement<RoleBehaviour>();
    common.ai = &AddElement<RoleBahaviourController>();
    common.ui = &AddElement<RoleUIElement>();
    common.partner = &AddElement<RolePartner>();
    common.footstep = &AddElement<RoleFootstep>();
}

Role::~Role() {
    // Later elements lean on earlier ones.
    while (!mElements.empty()) mElements.pop_back();
}

// Elements and actions.

void Role::Adopt(RoleElement* element) {
    mElements.emplace_back(element);
    // A search may have noted that there is no such element, which the new one can make untrue.
    foundElements.clear();
    element->Initialize(*this);
    element->Create();
}

// The first element that the cast accepts wins. A failed search is noted as well, as null, so that
// it need not be repeated; Adopt drops these notes.
void* Role::FindElement(const std::type_info& type, void* (*cast)(RoleElement*)) const {
    void* found = nullptr;
    for (std::size_t i = 0; !found && i < mElements.size(); ++i) found = cast(mElements[i].get());
    foundElements.emplace_back(&type, found);
    return found;
}

RoleElement* Role::GetElement(std::string_view name) const {
    for (const auto& element : mElements) {
        const RoleElement& own = *element;
        const std::string full = base::ClassRegistry::NameOf(typeid(own));
        // Compares only the part after the last dot: "a.b.RoleBody" is found as "RoleBody".
        // Without a dot, rfind gives npos, and npos + 1 is 0, so the whole name is compared.
        if (std::string_view(full).substr(full.rfind('.') + 1) == name) return element.get();
    }
    return nullptr;
}

RoleSkill* Role::Skill() const { return Ele<RoleSkill>(); }
RoleQTE* Role::QTE() const { return Ele<RoleQTE>(); }

// Returns whether the role is still in the life in which the visit began. On false the caller must
// leave the role alone, since it has ended or already begun anew.
template<class F>
bool Role::ForEachElement(F&& visit) {
    const base::Life life = Life();
    // Goes by index because a visitor may add elements, which can move the vector's storage and
    // would break iterators.
    for (std::size_t i = 0; i < mElements.size() && life.IsCurrent(); ++i) std::invoke(visit, *mElements[i]);
    return life.IsCurrent();
}

RoleAction& Role::AdoptAction(const std::type_info& type, RoleAction* action) {
    actionCollection.emplace_back(&type, action);
    // An action is set up at once and again by InitActions after each change of body.
    action->Init(*this);
    return *action;
}

void Role::InitActions() {
    // By index, as an Init may add further actions.
    for (std::size_t i = 0; i < actionCollection.size(); ++i) actionCollection[i].second->Init(*this);
}

// Who it is.

void Role::SetTable(const base::Shared<RoleLocalData>& localData) {
    const RoleLocalData& row = *localData;
    // These values overwrite those that OnSpwan has reset, so the table has to be set after it.
    staticID = row.mStaticID;
    modelID = row.mModel;
    Data().SetLocalDatas(localData);
    Data().ModeData.SetData(row);
    Data().SetAI(row.AIRule);
    bornRule = row.BornRule;
    level = row.InitLevel;
    nickName = row.mDefultName;
    photo = row.mHeaderPhoto;
    titelName = row.TitleName;
    iconId = row.IconId;
    lodDis = row.cutDis;
}

void Role::SetRoleAIRule(int ai) {
    Data().SetAI(ai);
    AI().Play(ai);
}

void Role::SetClientLogicData(ClientLogic::ClientLogicObj& data) {
    if (data.IsMonster()) topMasterID = data.GetTopMasterID();
    guid = data.GetCharGUID();
    clientLogic = &data;
    id = data.GetObjID();
    // The record gives the speed in hundredths: 350 becomes 3.5.
    Data().ModeData.orignMoveSpeed = data.GetMoveSpeed() * 0.01f;
    nickName = data.GetName();
    ClientAttribute().SetMaxHP(static_cast<float>(data.GetMaxHP()));
    // The role starts with full health, as both values come from GetMaxHP.
    ClientAttribute().SetHP(static_cast<float>(data.GetMaxHP()));
}

int Role::Obj_Type() const { return clientLogic ? clientLogic->GetObjType() : 0; }
int Role::GetCampRelation() const { return clientLogic ? clientLogic->GetCampRelation() : 0; }
int Role::GetCampTypeId() const { return clientLogic ? clientLogic->GetCampID() : 0; }

void Role::SetCampRelation(int value) {
    if (clientLogic) clientLogic->SetCampRelation(value);
}

void Role::ApplyPosToClientLogic() {
    if (clientLogic) clientLogic->SetPos({Position().x, Position().z}, true);
}

// Counters.

void Role::SetStateValue(RoleStateValue type, bool enable) {
    // A state is a count of its holders and not a flag. After two calls with true, one with false
    // leaves 1, and the state still holds. A false too many stops at 0 and so can't swallow a
    // later true.
    int& counter = base::At(stateValueCollection, type);
    counter = std::max(0, counter + (enable ? 1 : -1));
}

void Role::SetStateValueStrict(bool enable, std::initializer_list<RoleStateValue> types) {
    for (const RoleStateValue type : types) SetStateValue(type, enable);
}

void Role::ResetStateValue() {
    stateValueCollection.fill(0);
    elementState.fill(0);
}

void Role::SetStatValueControl(bool enable) { SetStateValueStrict(enable, {Invincible, Not_Targetable}); }

void Role::ControlRole(bool control) {
    SetStateValue(Under_Control, control);
    // Letting go only lowers the count; what was broken off when control was taken is not resumed
    // here.
    if (!control) return;
    Behavior().Stop(false);
    AI().StopCurentState();
}

void Role::SetStoryMod(bool isStory) {
    // Counts like the states do: two stories that overlap both have to end before the role leaves
    // story mode.
    storyHolds_ = std::max(0, storyHolds_ + (isStory ? 1 : -1));
    ApplyStoryMod();
}

void Role::ApplyStoryMod() {
    const bool isStory = storyHolds_ > 0;
    // Without rendering, this returns before isInStoryMod_ is touched. The wish stays in
    // storyHolds_, and SetRender applies it once the role is shown.
    if (!isRender || std::exchange(isInStoryMod_, isStory) == isStory) return;
    // The five states are counted up once on entering and down once on leaving. The exchange above
    // keeps these in pairs, however many holds there are.
    SetStateValueStrict(isStory, {Invincible, BaTi, Busy, IgnorFight, Not_Targetable});
    UI().ActiveRender(!isStory);
    AI().ActiveAI(!isStory);
    if (isStory)
        AI().StartIdle();
    else if (AI().IsRunningScript())
        AI().StopCurentState(); // a script that was switched on meanwhile has left it idle
    if (!isStory) Motion().StepDown();
}

// Events.

void Role::AddEvent(EventNotify type, OnRoleEventNotify roleEvent) {
    base::At(*mRoleEvents, type).Add(std::move(roleEvent));
}

void Role::RmvEvent(EventNotify type, const OnRoleEventNotify& roleEvent) {
    base::At(*mRoleEvents, type).Remove(roleEvent);
}

void Role::ClearEvent() {
    // One of them may be at work. Its call must not go on to those of the object's next life.
    for (auto& listeners : *mRoleEvents) listeners.Clear();
    base::Retire(std::exchange(mRoleEvents, std::make_unique<Listeners>()).release());
}

void Role::Raise(EventNotify type, const RoleEventParam* param) {
    base::At(*mRoleEvents, type).Raise(type, *this, param);
}

void Role::Announce(GlobleMSGType type) {
    GlobleMessage& messages = Man::Message();
    auto args = messages.argsCreator.CreatArgs<ArgsRole>(type);
    args->SetData(this);
    messages.Send(Owner(), std::move(args));
}

// Life.

void Role::OnSpwan() {
    // The object is reused, so anything that the last life left must go. Elements come last and so
    // find the role's own fields already reset.
    m_inited = isDie = isRender = isRelease = false;
    id = 0;
    guid = 0;
    topMasterID = ClientLogic::INVALID_ID;
    modelID = 0;
    bodyScale = 1;
    isVisiable = ebaleLod = true;
    storyHolds_ = 0;
    isInStoryMod_ = false;
    ResetStateValue();
    ForEachElement(&RoleElement::Spwan);
}

void Role::Awake() {
    // Runs once in each life; m_inited is cleared again by OnSpwan.
    if (isRelease || std::exchange(m_inited, true)) return;
    const base::Life life = Life();
    OnCreate();
    isUpdate = isLateUpdate = true;
    StartRender();
    // Rendering or a listener may already have released the role, hence the test before each
    // further step.
    if (life.IsCurrent()) Announce(GlobleMSGType::RoleBorn);
    if (life.IsCurrent()) OnEvent(EventNotify::Awake);
}

void Role::Destroy() { base::Deref(Man::Roles(), "the role manager").Destroy(*this); }

void Role::Release() {
    if (isRelease) return;
    // A load that finished later would otherwise give a body to a role that is gone.
    loader.Abort();
    // Set before the events, so that a listener that calls Release again returns at once.
    isRelease = true;
    // Has to come before ClearEvent, which removes those who wait for it.
    OnEvent(EventNotify::Destroy);
    OnRoleDestroy.Raise(*this);
    valueCenter->Clear();
    isUpdate = isLateUpdate = false;
    ClearEvent();
    // Whatever fails here, the role has to reach its pool as a whole.
    base::Guard("end of a role's rendering", [&] { SetRender(false); });
    lastHarmAtt.reset();
    OnRoleDestroy.Clear();
    // Each element has a guard of its own, so a failure in one doesn't keep the others from their
    // release.
    ForEachElement([](RoleElement& element) { base::Guard("release of a role", [&] { element.Release(); }); });
    ForEachElement(&RoleElement::EndLife);
    // Dropped last, so that the elements can still reach the record while they are released.
    clientLogic = nullptr;
}

void Role::OnUpdate() {
    if (isUpdate) ForEachElement(&RoleElement::Update);
}

void Role::OnLateUpdate() {
    if (isLateUpdate) ForEachElement(&RoleElement::OnLateUpdate);
}

void Role::OnScene(const MapInfo& mapData, int type) {
    ForEachElement([&](RoleElement& element) { element.OnScene(mapData, type); });
}

// Rendering.

void Role::SetRender(bool on) {
    if (std::exchange(isRender, on) == on) return;
    // If an element ends the role meanwhile, the rest must not run, or a role that is gone would
    // be entered among the targets.
    if (!ForEachElement([&](RoleElement& element) { element.SetRender(on); })) return;
    if (on) {
        InitActions();
        TargetCollector::Instance().Add(*this);
        Engine::InterfaceCenter::Instance().Register(this);
    } else {
        TargetCollector::Instance().Remove(*this);
        Engine::InterfaceCenter::Instance().Deregister(this);
    }
    OnRender(on);
    // Makes up for a story mode that was asked for before the role was shown.
    ApplyStoryMod();
}

void Role::ActiveRender(bool active) {
    ForEachElement([&](RoleElement& element) { element.ActiveRender(active); });
}

void Role::SetVisiable(bool visible) {
    // A repeated value returns here, so elements hear only of real changes.
    if (std::exchange(isVisiable, visible) != visible) ActiveRender(visible);
}

void Role::DestroyRender() {
    // With 0 here, the next ChangeOwnBody for a real model counts as a change.
    modelID = 0;
    ForEachElement(&RoleElement::DestroyRender);
}

void Role::SetRenderLayer(int layer) {
    ForEachElement([&](RoleElement& element) { element.SetRenderLayer(layer); });
}

// Its body.

void Role::StartRender() {
    if (isRender) return;
    // A model that is at hand is used at once. Otherwise the default body stands in while the real
    // one loads, and it stays if that load fails, because LoadBody keeps the body of a role that
    // is already rendering.
    if (Node* own = Man::GameObj()->CreatGO(modelID)) return SetBody(own);
    if (Node* placeholder = Man::GameObj()->CreatGO(RoleBody::DEFAULT_BODY)) SetBody(placeholder);
    ChangeBody(modelID);
}

void Role::LoadModel(int model, BodyHandler handler, BodyLoaded result, base::Variant par) {
    if (isRelease) return;
    // Has to be read before Abort, since IsLoadingFor looks at the load that Abort ends. It tells
    // whether the role is still waiting for its own body.
    const bool lacksOwnBody = isOwnBodyDue_ || IsLoadingFor(&Role::LoadBody) || IsLoadingFor(&Role::RecoverRoleBody);
    loader.Abort();
    loadFor_ = handler;
    // If its own body was loading and another role's body is asked for instead, the debt is noted,
    // and LoadNewRoleBody or StayAsItIs settles it. Any other load brings a body of its own, so
    // nothing is owed.
    isOwnBodyDue_ = lacksOwnBody && handler == &Role::LoadNewRoleBody; // if that doesn't come
    loader.par = std::move(par);
    loader.priority = LoadPriority();
    loader.Load(BodyLoaded::Guarded(this,
                                    [this, handler, result](EReturn outcome, CObjectLoadAsyn& done) {
                                        (this->*handler)(outcome, done);
                                        // Comes after the handler, so that the caller's callback
                                        // finds the outcome already dealt with.
                                        result(outcome, done);
                                    }),
                model);
}

CObjectLoadAsyn& Role::ChangeBody(int model, BodyLoaded result) {
    LoadModel(model, &Role::LoadBody, std::move(result));
    // The loader is returned even if the role is released and LoadModel has therefore done
    // nothing.
    return loader;
}

bool Role::IsLoadingFor(BodyHandler handler) const {
    return loader.State() == CObjectLoadAsyn::EState::Loading && loadFor_ == handler;
}

void Role::ChangeOwnBody(int model, bool isTransformed) {
    // modelID is updated in any case, so that a later recovery can go by the new model.
    if (std::exchange(modelID, model) == model) return;
    // The body on its way back belongs to the old model, so the recovery starts afresh.
    if (IsLoadingFor(&Role::RecoverRoleBody)) return RecoverOldBody();
    // The foreign body stays on; the new model has been noted above.
    if (isTransformed) return;
    // A foreign body on its way is not interrupted. If it arrives, the debt is cleared; if it
    // fails, the role gets its own body instead.
    isOwnBodyDue_ = IsLoadingFor(&Role::LoadNewRoleBody);
    if (!isOwnBodyDue_) ChangeBody(model);
}

void Role::StayAsItIs() {
    // Matters only while a foreign body is loading. The role then keeps the one that it has, or
    // fetches its own if that is still due.
    if (!IsLoadingFor(&Role::LoadNewRoleBody)) return;
    loader.Abort();
    if (isOwnBodyDue_) RecoverOldBody();
}

void Role::LoadBody(EReturn result, CObjectLoadAsyn& done) {
    if (result != EReturn::Success) {
        Debug::LogWarning("加载资源失败");
        // Without any body it would be nowhere, and its wave would never end.
        if (!isRender && done.TaskID() != RoleBody::DEFAULT_BODY) ChangeBody(RoleBody::DEFAULT_BODY);
        return;
    }
    // A finished load may still yield no object. The default body is tried then, but not after
    // itself, or the two would take turns for ever.
    if (Node* go = Man::GameObj()->CreatGO(done.TaskID()))
        SetBody(go);
    else if (done.TaskID() != RoleBody::DEFAULT_BODY)
        ChangeBody(RoleBody::DEFAULT_BODY);
}

void Role::SetBody(Node* go) {
    const base::Life life = Life();
    // Elements have to let go of the old body before RoleBody replaces it.
    if (!ForEachElement(&RoleElement::OnBeforeBodyChange)) return;
    Body().SetBody(go);
    // Any of these steps can end the role. Rendering starts in OnFirstBody, before the elements
    // hear of the changed body.
    if (!life.IsCurrent() || !OnFirstBody() || !ForEachElement(&RoleElement::OnBodyChanged)) return;
    Motion().FindGround();
    // The actions were set up with the old body, so they are set up again before listeners hear of
    // the change.
    InitActions();
    OnEvent(EventNotify::ModelChange);
}

bool Role::OnFirstBody() {
    // Later bodies pass straight through; the rest is for a role that is not rendering yet.
    if (isRender) return true;
    if (isDie && IsRoleType(RoleType::MONSTER) && !Behavior().CurrentAs<DieState>()) {
        Destroy(); // it has burst before there was anything to burst
        return false;
    }
    const base::Life life = Life();
    if (Man::Roles()->IsBeaten(*this)) Behavior().Start<Born>(Born::CreatParam(bornRule)); // or it would never end
    if (life.IsCurrent()) SetRender(true);
    if (life.IsCurrent()) isUpdate = isLateUpdate = true;
    // On false, SetBody and SetNewBody stop and leave the role as it is.
    return life.IsCurrent();
}

CObjectLoadAsyn* Role::ChangeToOtherRole(int roleID, BodyLoaded result) {
    const auto& row = RoleBaseConfig::Instance().GetData(roleID);
    // An unknown role gives null and leaves a load that is under way untouched.
    if (!row) {
        Debug::LogFormat("the target change role's data is not exist taregt role is roleID:{0}", roleID);
        return nullptr;
    }
    // The row travels with the load as its par, since LoadNewRoleBody needs it when the body
    // arrives.
    LoadModel(row->mModel, &Role::LoadNewRoleBody, std::move(result),
              base::ObjectRef(std::shared_ptr<RoleLocalData>(row)));
    return &loader;
}

void Role::LoadNewRoleBody(EReturn result, CObjectLoadAsyn& done) {
    Node* go = result == EReturn::Success ? Man::GameObj()->CreatGO(done.TaskID()) : nullptr;
    // After a failure the present body stays, unless the role still owes itself its own one.
    if (!go) return isOwnBodyDue_ ? RecoverOldBody() : void();
    isOwnBodyDue_ = false;
    const base::Life life = Life();
    // A copy, because SetNewBody may lead to another load, which replaces par while the row is
    // still in use.
    const base::Variant row = done.par;
    SetNewBody(go, base::Deref(row.As<RoleLocalData>()), false);
    if (life.IsCurrent()) ForEachElement(&RoleElement::OnChangeNewBody);
}

// Serves both ways: into the body of another role with that role's row, and back into the own body
// with the own row.
void Role::SetNewBody(Node* go, const RoleLocalData& data, bool isRecoverOld) {
    const base::Life life = Life();
    if (!ForEachElement(&RoleElement::OnBeforeBodyChange)) return;
    Body().SetNewBody(data, go);
    if (!life.IsCurrent()) return;
    // Each element gets both calls before the next one gets any, so later elements meet earlier
    // ones that are already updated.
    ForEachElement([&](RoleElement& element) {
        element.OnBodyChanged();
        element.UpdateBody(data);
    });
    // In its own body the role takes its own poses through OnRecoverOldBody; a foreign body gets
    // the plain names.
    if (life.IsCurrent()) isRecoverOld ? OnRecoverOldBody() : SetUseAniName("idle", "run");
    if (!life.IsCurrent()) return;
    Data().ModeData.SetData(data);
    InitActions();
    // The role may have been changed before it ever had a body, in which case its rendering begins
    // here.
    if (!OnFirstBody()) return;
    Motion().FindGround();
    OnEvent(EventNotify::ModelChange);
}

void Role::RecoverOldBody(int model) { LoadModel(model, &Role::RecoverRoleBody, {}); }

void Role::RecoverRoleBody(EReturn result, CObjectLoadAsyn& done) {
    // A failed load leaves the role in the body that it wears.
    if (result != EReturn::Success) return;
    // Holding the row here keeps it alive until SetNewBody is done, whatever the elements do
    // meanwhile.
    const base::Shared<RoleLocalData> row = Data().LocalDatas();
    if (Node* go = Man::GameObj()->CreatGO(done.TaskID()))
        SetNewBody(go, *row, true);
    else if (done.TaskID() != RoleBody::DEFAULT_BODY)
        RecoverOldBody(RoleBody::DEFAULT_BODY);
}

void Role::SetUseAniName(std::string_view idle, std::string_view run) {
    Data().ModeData.idleAni = idle;
    Data().ModeData.runAni = run;
    OnEvent(EventNotify::PoseChange);
}

// Its place.

Vec3 Role::Position() const { return Body().Position(); }
void Role::SetPosition(Vec3 position) { Body().SetPosition(position); }
Vec3 Role::RotationEuler() const { return Body().RotationEuler(); }
void Role::SetRotationEuler(Vec3 angles) { Body().SetRotationEuler(angles); }
Node* Role::GetTrans() const { return Body().RoleTrans(); }

void Role::LookAt(Vec3 pos) {
    const Vec3 way = Horizontal(pos - Position());
    // A point straight above or below leaves no horizontal way and thus no direction, so the role
    // keeps its rotation.
    if (way != Vec3::Zero) SetRotationEuler(base::Quat::Look(way).EulerAngles());
}

bool Role::CanMove() const {
    // In PVP the player's record has to allow the movement as well. This concerns the local
    // player's record, whichever role is asked.
    if (Battle::IsPVPBattle() && !ClientLogic::LogicPlayer().GetBaseInfo()->CanMove()) return false;
    return !GetStateValue(ForbiddenMove) && !GetStateValue(Static);
}

// The fight.

void Role::Die() {
    if (!BeginDeath()) return;
    RoleBattle* battle = Ele<RoleBattle>();
    battle ? battle->Die() : Destroy(); // a bystander has no way to lie there
}

void Role::Perish() {
    // The death may end the role, so the reference is tested before Destroy. The result of
    // BeginDeath doesn't count here: a role that is already dead is removed, too.
    const base::Ref<Role> self = this;
    BeginDeath();
    if (self) Destroy();
}

void Role::Die(const DieInfo& dieInfo) {
    if (IsMainPlayer()) return Die(); // his body stays until he is revived
    if (!BeginDeath()) return;
    if (RoleBattle* battle = Ele<RoleBattle>()) battle->Die(dieInfo);
}

bool Role::BeginDeath() {
    // The exchange lets a role die once; a second blow gets false, and the callers stop there.
    if (isRelease || std::exchange(isDie, true)) return false;
    const base::Life life = Life();
    // Comes before the event, so that listeners find no health left.
    Attribute().SetHP(0);
    OnEvent(EventNotify::Death);
    if (life.IsCurrent()) Announce(GlobleMSGType::RoleDie);
    // Also false if the death itself has ended the role, so that no caller goes on with it.
    if (!life.IsCurrent() || !TellElementsOfDeath()) return false;
    // Keeps the attack values as they are at death; Release drops them.
    lastHarmAtt = CurrentHarmAtt();
    return true;
}

bool Role::TellElementsOfDeath() {
    return ForEachElement([](RoleElement& element) {
        // An element may have been released by what an earlier one did.
        if (!element.IsRelease()) element.OnDie();
    });
}

// Players die in another order than BeginDeath follows: skills stop first, then listeners hear of
// it, buffs go, the fall begins, and the elements are told last. Neither the health nor the
// RoleDie message is touched here. The function pointer is the one step in which the callers
// differ.
void Role::DieAsPlayer(void (*fall)(Role&)) {
    if (isRelease || std::exchange(isDie, true)) return;
    const base::Life life = Life();
    if (RoleSkill* skill = Skill()) skill->StopAllSkill();
    if (life.IsCurrent()) OnEvent(EventNotify::Death);
    if (RoleBuff* buff = Ele<RoleBuff>(); buff && life.IsCurrent()) buff->ClearAllBuff();
    if (life.IsCurrent()) fall(*this);
    if (life.IsCurrent()) TellElementsOfDeath();
}

void Role::PVPDie() {
    DieAsPlayer([](Role& role) { role.Behavior().Start<PVPPlayerDie>(); });
}

void Role::Resurrection() {
    // Only a dead role can be revived; for a living one the exchange changes nothing.
    if (isRelease || !std::exchange(isDie, false)) return;
    if (!ForEachElement(&RoleElement::Resurrection)) return;
    OnResurrection();
    OnEvent(EventNotify::Resurrection);
}

float Role::HP() const { return Attribute().GetHP(); }

float Role::HPPecent() const {
    if (!Battle::IsPVPBattle()) return Attribute().GetHPPercent();
    const RoleClientAttribute& told = ClientAttribute();
    // 30 of 120 gives 0.25. A maximum of 0, as before any was set, gives 0 instead of a division
    // by zero.
    return told.GetMaxHP() > 0 ? told.GetCurHP() / told.GetMaxHP() : 0;
}

WEAPON_MATERIAL_TYPE Role::WeaponMaterialType() const {
    const RoleWeapon* weapon = Ele<RoleWeapon>();
    return weapon ? weapon->WeaponMaterialType() : WEAPON_MATERIAL_TYPE::NONE;
}

HarmAtt Role::CurrentHarmAtt() const {
    HarmAtt values;
    values.SetDataFromRole(*this);
    return values;
}

HarmInfo::Ptr Role::CreatHarmInfo() {
    HarmInfo::Ptr info = HarmInfo::CreatBlank();
    // The harm counts as done by Owner(), while the attack values are those of this very role.
    info->harmSourceObj = Owner();
    info->attackerAtt = CurrentHarmAtt();
    return info;
}

// As a target.

base::ObjectRef Role::Owner() const { return base::ObjectRef(OwnerRole()); }
float Role::GetTargetRadius() const { return Body().RoleRaduis(); }
TransformObject* Role::GetTargetTrans() const { return &Body().TargetTransObj(); }
TransformObject* Role::GetFeetTrans() const { return &Body().TransObj(); }
bool Role::IsStaticTarget() const { return GetStateValue(Static) || GetStateValue(BaTi); }
int Role::SelectPriority() const { return Data().LocalDatas()->targetPriority; }
bool Role::IsFriendly(const ITargetable& target) const { return Battle::IsFriendly(group, target); }

bool Role::IsTargetAvailable() const {
    // Four things rule a target out: death, a holder of Not_Targetable, a missing body and a body
    // that is switched off.
    const Node* model = GetTrans();
    return !isDie && !GetStateValue(Not_Targetable) && model && model->ActiveSelf();
}

engine::Collider* Role::GetCollider() const {
    const RoleModelInfo* info = Body().BodyInfo();
    // Null without body information, so callers have to test the result.
    return info ? info->hurtCollider.Get() : nullptr;
}
