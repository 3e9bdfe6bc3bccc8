#pragma once

#include "common/nodes/TransformObject.h"
#include "common/objects/ObjectInterfaces.h"
#include "world/body/CObjectLoadAsyn.h"
#include "world/roles/HarmInfo.h"
#include "world/roles/RoleEvents.h"
#include "world/targeting/ITargetable.h"

#include <array>
#include <initializer_list>
#include <optional>

class RoleAction;
class RoleAnimation;
class RoleAttribute;
class RoleBahaviourController;
class RoleBehaviour;
class RoleBody;
class RoleClientAttribute;
class RoleDataElement;
class RoleElement;
class RoleFootstep;
class RoleMotion;
class RolePartner;
class RoleQTE;
class RoleRotation;
class RoleSkill;
class RoleUIElement;
class RoleValueHandleCenter;
enum class GlobleMSGType : int;
struct MapInfo;
struct RoleLocalData;
namespace ClientLogic {
class ClientLogicObj;
class ClientObj;
} // namespace ClientLogic

/// One figure of the local world: a player, a monster or an NPC. It is a list of elements, which it beats and tells of
/// what happens to it, always in the order of their creation.
///
/// Roles come from RoleManager and go back to its pools, often inside their own calls. So keep a Ref, and compare
/// those: ids change, and objects come back as somebody else.
class Role : public base::Tracked,
             public ITargetable,
             public Common::ILodObject,
             public Common::IDynamicObject,
             public Common::IPoolObject,
             public Common::ITransformObject,
             public Common::ICameraTarget {
    using Vec3 = base::Vec3;

public:
    using EventNotify = ::EventNotify;
    using BodyLoaded = CObjectLoadAsyn::Completion;

    Role();
    ~Role() override;
    Role(const Role&) = delete;
    Role& operator=(const Role&) = delete;
    base::Life Life() const final { return Tracked::Life(); }

    // Who it is.
    std::uint32_t ID() const { return id; }
    std::uint32_t GetID() const { return id; }
    void SetID(std::uint32_t roleID) { id = roleID; }
    /// Of its row in the role table.
    int StaticID() const { return staticID; }
    std::uint64_t GUID() const { return guid; }
    std::uint32_t TopMonsterID() const { return topMasterID; }
    bool Equals(const Role& other) const { return id == other.id; }
    virtual RoleType Type() const { return RoleType::None; }
    bool IsRoleType(RoleType type) const { return Type() == type; }
    bool IsPlayer() const { return IsRoleType(RoleType::PLAYER) || IsMainPlayer(); }
    bool IsMainPlayer() const { return IsRoleType(RoleType::MAIN_PLAYER); }
    /// Of its models and weapons: those of the main player are loaded first.
    int LoadPriority() const { return IsMainPlayer() ? 10 : 0; }
    virtual std::uint8_t JopType() const { return 0; }
    bool IsFirstJob() const { return JopType() == 0; }
    bool IsSecondJob() const { return JopType() == 1; }
    bool IsThirdJob() const { return JopType() == 2; }
    virtual int Level() const { return level; }
    void SetLevel(int newLevel) { level = newLevel; }
    const std::string& NickName() const { return nickName; }
    const std::string& PlotName() const { return nickName; }
    const std::string& TitleName() const { return titelName; }
    const std::string& IconId() const { return iconId; }
    virtual const std::string& Photo() const { return photo; }
    int BornRule() const { return bornRule; }
    void SetRoleBornRule(int rule) { bornRule = rule; }
    int ModelID() const { return modelID; }
    float BodyScale() const { return bodyScale; }
    static Vec3 GetScale() { return Vec3::One; }
    void SetTable(const base::Shared<RoleLocalData>& localData);
    void SetRoleAIRule(int ai);

    // The object of the server that it mirrors; null for roles of the client's own.
    ClientLogic::ClientLogicObj* ClientLogicData() const { return clientLogic.Get(); }
    void SetClientLogicData(ClientLogic::ClientLogicObj& data);
    int Obj_Type() const;
    void SetCampRelation(int value);
    int GetCampRelation() const;
    int GetCampTypeId() const;
    void ApplyPosToClientLogic();

    // The elements that every role has.
    RoleDataElement& Data() const { return *common.data; }
    RoleBody& Body() const { return *common.body; }
    RoleAttribute& Attribute() const { return *common.attribute; }
    RoleClientAttribute& ClientAttribute() const { return *common.clientAttribute; }
    RoleAnimation& Animation() const { return *common.animation; }
    RoleRotation& Rotate() const { return *common.rotate; }
    RoleMotion& Motion() const { return *common.motion; }
    RoleBehaviour& Behavior() const { return *common.behavior; }
    RoleBahaviourController& AI() const { return *common.ai; }
    RoleUIElement& UI() const { return *common.ui; }
    RolePartner& Partner() const { return *common.partner; }
    RoleFootstep& Footstep() const { return *common.footstep; }
    RoleValueHandleCenter& ValueCenter() const { return *valueCenter; }
    // Null for kinds without them.
    RoleSkill* Skill() const;
    RoleQTE* QTE() const;
    /// The first element that is a T, or null.
    template<class T>
    T* Ele() const;
    /// By the plain name of its class.
    RoleElement* GetElement(std::string_view name) const;
    /// The element stays with this object, also through the pool.
    template<class T, class... A>
    T& AddElement(A&&... arguments) {
        T* element = new T(std::forward<A>(arguments)...);
        Adopt(element);
        return *element;
    }
    /// The one action of that class which all users of this role share.
    template<class T>
    T& GetAction();

    // Counters.
    void SetStateValue(RoleStateValue type, bool enable);
    bool GetStateValue(RoleStateValue type) const { return base::At(stateValueCollection, type) > 0; }
    void SetStateValueStrict(bool enable, std::initializer_list<RoleStateValue> types);
    const auto& StateValueCollection() const { return stateValueCollection; }
    /// These have no floor.
    void SetElementValue(ElementType type, bool enable) { base::At(elementState, type) += enable ? 1 : -1; }
    bool GetElementValue(ElementType type) const { return base::At(elementState, type) > 0; }
    void ResetStateValue();
    /// Invincible and no target.
    void SetStatValueControl(bool enable);
    void ControlRole(bool control);
    /// Out of the fight, and without a will. Counts, and begins once the role is rendered.
    void SetStoryMod(bool isStory);
    bool IsInStoryMod() const { return storyHolds_ > 0; }

    // Events. A listener that is added twice is called twice.
    void AddEvent(EventNotify type, OnRoleEventNotify roleEvent);
    void RmvEvent(EventNotify type, const OnRoleEventNotify& roleEvent);
    void DelEvent(EventNotify type) { base::At(*mRoleEvents, type).Clear(); }
    void ClearEvent();
    void OnEvent(EventNotify type) { Raise(type, nullptr); }
    void OnEvent(EventNotify type, const RoleEventParam& param) { Raise(type, &param); }
    base::EventList<Role&> OnRoleDestroy;
    /// Sends a message of the local world about this role.
    void Announce(GlobleMSGType type);

    // Life.
    /// Once per life: gives it a body and starts its beats.
    void Awake();
    /// Through the manager, at once.
    void Destroy();
    void Spwan() final { OnSpwan(); }
    void Recycle() final { Release(); }
    void Release() final;
    bool IsRelease() const { return isRelease; }
    bool IsReleased() const { return isRelease; }
    bool DestroyOnLoad = true;

    void OnUpdate();
    void OnLateUpdate();
    void OnFixedUpdate() {}
    void SetUpdate(bool on) { isUpdate = on; }
    void SetFixedUpdate(bool on) { isFixedUpdate = on; }
    void SetLateUpdate(bool on) { isLateUpdate = on; }
    bool IsUpdate() const { return isUpdate; }
    bool IsFixedUpdate() const { return isFixedUpdate; }
    bool IsLateUpdate() const { return isLateUpdate; }
    virtual void OnScene(const MapInfo& mapData, int type);
    virtual void OnRoleTrigger(bool /*bo*/, Role& /*otherRole*/) {}

    // Rendering.
    /// The role has a body, and is known as a target.
    bool IsRender() const { return isRender; }
    void SetRender(bool on);
    /// Every false needs one true.
    void ActiveRender(bool active);
    void DestroyRender();
    virtual void SetRenderLayer(int layer);

    // Its body. Each load breaks off the one before, whose caller then hears nothing.
    void StartRender();
    CObjectLoadAsyn& ChangeBody(int model, BodyLoaded result = {});
    void SetBody(engine::Node* go);
    /// Takes the looks and the pace of another row. Null when there is none.
    CObjectLoadAsyn* ChangeToOtherRole(int roleID, BodyLoaded result = {});
    /// Breaks that off while the looks still load.
    void StayAsItIs();
    void SetNewBody(engine::Node* go, const RoleLocalData& data, bool isRecoverOld);
    void RecoverOldBody() { RecoverOldBody(modelID); }
    void RecoverOldBody(int model);
    void SetUseAniName(std::string_view idle, std::string_view run);

    // Its place, with or without a model.
    Vec3 Position() const final;
    void SetPosition(Vec3 position) final;
    Vec3 RotationEuler() const;
    void SetRotationEuler(Vec3 angles);
    Vec3 GetAngle() const { return RotationEuler(); }
    /// About the vertical axis only.
    void LookAt(Vec3 pos);
    bool CanMove() const;

    // The fight.
    virtual void Die();
    void Die(const DieInfo& dieInfo);
    /// Dies, and is gone at once. Whoever counts its death hears of it, as of no other end.
    void Perish();
    /// The death of a player, whose body stays until it is revived.
    void PVPDie();
    void Resurrection();
    void Hurt(HarmInfo& /*info*/) override {}
    bool IsDead() const final { return isDie; }
    float HP() const;
    float HPPecent() const;
    WEAPON_MATERIAL_TYPE WeaponMaterialType() const;
    HarmAtt CurrentHarmAtt() const;
    /// As they were at its death.
    const std::optional<HarmAtt>& LastHarmAtt() const { return lastHarmAtt; }
    /// With the role as its source.
    HarmInfo::Ptr CreatHarmInfo();
    virtual bool IsSelectable() const { return !isDie; }
    bool IsEnableSend() const { return false; }

    // As a target.
    std::uint64_t TargetID() const final { return id; }
    int TargetType() const final { return 0; }
    base::ObjectRef Owner() const final;
    Role* OwnerRole() const final { return const_cast<Role*>(this); }
    float GetTargetRadius() const final;
    TransformObject* GetTargetTrans() const final;
    TransformObject* GetFeetTrans() const final;
    bool IsTargetAvailable() const override;
    bool IsBattleTarget() const override { return !GetStateValue(RoleStateValue::IgnorFight); }
    engine::Collider* GetCollider() const final;
    bool IsStaticTarget() const final;
    int SelectPriority() const final;
    bool IsFriendly(const ITargetable& target) const final;
    GroupType Group() const final { return group; }
    void SetGroup(GroupType type) { group = type; }

    // As the scene and the camera see it.
    bool IsVisiable() const final { return isVisiable; }
    void SetVisiable(bool visible) final;
    bool EnableLOD() const final { return ebaleLod; }
    void SetEnableLOD(bool enable) { ebaleLod = enable; }
    float CutDis() const final { return lodDis; }
    float Radius() const final { return GetTargetRadius(); }
    float GetRadius() const final { return GetTargetRadius(); }
    Vec3 GetPosition() const final { return Position(); }
    std::uint32_t GetUniqueID() const final { return id; }
    engine::Node* GetTrans() const final;
    Vec3 GetLookTargetPosition() const final { return Position(); }
    Vec3 GetLookTargetAngle() const final { return RotationEuler(); }

protected:
    /// At the start of Awake.
    virtual void OnCreate() {}
    virtual void OnSpwan();
    virtual void OnRender(bool /*on*/) {}
    virtual void OnResurrection() {}
    virtual void OnRecoverOldBody() {}

    /// What it has changed into, or is about to, gives way to that model later.
    void ChangeOwnBody(int model, bool isTransformed);
    /// How players die: skills and buffs end, then the role falls in the way of its kind.
    void DieAsPlayer(void (*fall)(Role&));

    int modelID = 0;
    float bodyScale = 1;
    GroupType group = GroupType::None;

private:
    void Adopt(RoleElement* element);
    RoleAction& AdoptAction(const std::type_info& type, RoleAction* action);
    void* FindElement(const std::type_info& type, void* (*cast)(RoleElement*)) const;
    void Raise(EventNotify type, const RoleEventParam* param);
    /// Each of these is false when this life of the role has ended meanwhile.
    template<class F>
    bool ForEachElement(F&& visit);
    bool BeginDeath();
    void ApplyStoryMod();
    bool TellElementsOfDeath();
    bool OnFirstBody();

    using BodyHandler = void (Role::*)(CObjectLoadAsyn::EReturn, CObjectLoadAsyn&);
    void LoadModel(int model, BodyHandler handler, BodyLoaded result, base::Variant par = {});
    bool IsLoadingFor(BodyHandler handler) const;
    void LoadBody(CObjectLoadAsyn::EReturn result, CObjectLoadAsyn& done);
    void LoadNewRoleBody(CObjectLoadAsyn::EReturn result, CObjectLoadAsyn& done);
    void RecoverRoleBody(CObjectLoadAsyn::EReturn result, CObjectLoadAsyn& done);
    void InitActions();

    struct {
        RoleDataElement* data;
        RoleBody* body;
        RoleAttribute* attribute;
        RoleClientAttribute* clientAttribute;
        RoleAnimation* animation;
        RoleRotation* rotate;
        RoleMotion* motion;
        RoleBehaviour* behavior;
        RoleBahaviourController* ai;
        RoleUIElement* ui;
        RolePartner* partner;
        RoleFootstep* footstep;
    } common{};
    std::array<int, static_cast<std::size_t>(RoleStateValue::Max)> stateValueCollection{};
    std::array<int, static_cast<std::size_t>(ElementType::Max)> elementState{};
    bool m_inited = false, isDie = false, isRelease = false, isRender = false;
    bool isUpdate = false, isFixedUpdate = false, isLateUpdate = false;
    bool isVisiable = true, ebaleLod = true;
    int storyHolds_ = 0;
    bool isInStoryMod_ = false;
    float lodDis = -1;

    std::uint32_t id = 0;
    int staticID = 0, level = 0, bornRule = 0;
    std::uint64_t guid = 0;
    std::uint32_t topMasterID = ~0u;
    std::string nickName, photo, titelName, iconId;
    base::Ref<ClientLogic::ClientLogicObj> clientLogic;
    std::optional<HarmAtt> lastHarmAtt;

    using Listeners = std::array<base::EventList<EventNotify, Role&, const RoleEventParam*>,
                                 static_cast<std::size_t>(EventNotify::Max)>;
    std::unique_ptr<Listeners> mRoleEvents = std::make_unique<Listeners>();
    std::unique_ptr<RoleValueHandleCenter> valueCenter;
    CObjectLoadAsyn loader;
    BodyHandler loadFor_ = nullptr; // of the last load
    bool isOwnBodyDue_ = false;     // it has changed since another one loads
    std::vector<std::pair<const std::type_info*, std::unique_ptr<RoleAction>>> actionCollection;
    std::vector<std::unique_ptr<RoleElement>> mElements;
    mutable std::vector<std::pair<const std::type_info*, void*>> foundElements; // the answers of Ele
};

template<class T>
T* Role::Ele() const {
    for (const auto& [type, element] : foundElements)
        if (type == &typeid(T)) return static_cast<T*>(element);
    return static_cast<T*>(
        FindElement(typeid(T), [](RoleElement* element) -> void* { return dynamic_cast<T*>(element); }));
}

template<class T>
T& Role::GetAction() {
    for (const auto& [type, action] : actionCollection)
        if (type == &typeid(T)) return static_cast<T&>(*action);
    return static_cast<T&>(AdoptAction(typeid(T), new T()));
}
