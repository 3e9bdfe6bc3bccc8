// Effects, magic objects and models that panels show. Scripts know them by ids; 0 is none, and nothing happens for
// one that is gone.
#include "api/ui/UIFacades.h"
#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectManager.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/ComScale.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "ui/ScriptValues.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UIEffects.h"
#include "ui/panels/UIModel.h"
#include "world/roles/RoleManager.h"

namespace LuaInterfaces {
namespace {

using base::Vec3;
using Engine::ACTION_TYPE;
using engine::Node;
using Avatar = Engine::CsLocalAvatar;
using ID = std::uint32_t;
using OnCreated = std::optional<script::LuaFunction>;

// Seconds that a body waits for another use.
constexpr float KeepTimeInPanels = 2, KeepTimeInTheWorld = 5;

// Gives the script the effect's node instead of its id, for scripts that go on working with the
// node. Null when UIEffects::Add brings no effect.
Node* AddEffect(int effectID, AnyNode parent) {
    const EffectObject* effect = UIEffects::Add(effectID, parent);
    return effect ? effect->GetNode() : nullptr;
}

// Asks the effect manager directly instead of UIEffects::Add, since there is no parent to put the
// effect under. The manager answers with an id, so the effect is looked up by it, and the script
// gets 0 when that finds nothing. Position and scale are set to plain values here, and the keep
// time to the one that UIEffects defines.
int AddFreeEffect(int effectID) {
    EffectObject* effect = FindEffect(base::Deref(Man::Effect()).CreatEffect(effectID));
    if (!effect) return 0;
    effect->GetNode()->SetLocalPosition({});
    effect->GetNode()->SetLocalScale(Vec3::One);
    effect->ResKeepTime = UIEffects::KeepTime;
    return effect->UniqueID();
}

/// Without a parent there is an effect only for a function, which can then place it.
int AddEffectID(int effectID, AnyNode parent, const OnCreated& func) {
    if (!parent.node && !func) return 0;
    // The callback holds its own copy of func, so it doesn't matter how late it is called. With a
    // parent and no function it is still passed on, and then does nothing. The script's function
    // gets the body, the parameter and the body's node, in this order.
    const EffectObject* effect = UIEffects::Add(effectID, parent, [func](EffectBase& body, const base::Variant& par) {
        if (func) func->Call(&body, par, body.GetNode());
    });
    return effect ? effect->UniqueID() : 0;
}

// The form of RemoveEffect that takes a node: it finds the effect there and removes it by its id,
// so both forms end in UIEffects::Remove. A node without an effect is left as it is.
void RemoveEffectAt(AnyNode go) {
    if (const auto* effect = go.Get<EffectObject>()) UIEffects::Remove(effect->UniqueID());
}

// Works on the EffectBase that the node carries, so it needs the node and not the id that the
// other setters take.
void SetEffectOrder(AnyNode go, int layer) {
    if (auto* body = go.Get<EffectBase>()) body->SetEffectOrder(layer);
}

// Turns a change of an effect into an operation that takes an id and one value. The parameter only
// serves to deduce F: the change is made anew by F() inside, which compiles only for lambdas
// without captures. A is named by the caller, because it becomes the type of the script's
// argument.
template<class A, class F>
auto OfEffect(F /*change*/) {
    return [](int id, A value) {
        if (EffectObject* effect = FindEffect(id)) F()(*effect, value);
    };
}

// Null while the stage manager has no scene, so each caller here tests it before use.
Engine::Scene::CsScene* Scene() { return Client::StageManager::Instance().GetScene(); }

// Makes a magic object for a panel and returns its id, or 0 without a scene or when the scene
// makes none. A missing config row doesn't stop it: the scale then comes from the argument.
ID CreatLocalMagicObject(int magicID, AnyNode parent, float scale) {
    auto* magic = Scene() ? Scene()->CreatLocalMagic(magicID) : nullptr;
    if (!magic) return 0;
    const ID id = magic->GetUniqueID();
    const ClientLogic::RowPtr row = ClientLogic::Config().GetRow("MagicObjTran", magicID);
    // -1 means that the row sets no scale of its own, and stands for a missing row too.
    const float ownScale = row ? row->GetFloat("UIScale", -1) : -1;
    magic->SetRenderLayer(UIModel::Layer);
    // The position and angles below are local ones, so the parent is set before them.
    magic->SetTransParent(parent);
    magic->SetLocalPosition(UIModel::Position(row));
    magic->SetLocalEulerAngles({});
    // The row's scale wins over the script's, and the panels' factor applies to both. With a
    // UIScale of 2, an argument of 1.5 and a factor of 0.5 the result is 1; without a UIScale it
    // is 0.75.
    magic->Scale().SetDefaultScale((ownScale != -1 ? ownScale : scale) * PanelManager::GetScaleFactor());
    magic->SetResKeepTime(KeepTimeInPanels);
    // A tick of no time comes last, so it already works with the layer, parent and scale set
    // above.
    magic->Tick(0);
    return id;
}

void SetMagicObjectRenderOrder(ID unique_id, int order) {
    if (Scene()) Scene()->SetMagicObjectRenderOrder(unique_id, order);
}

void DestroyLocalMagicObject(ID id) {
    // Comes before the deletion because it reaches the object by its id.
    SetMagicObjectRenderOrder(id, 0);
    if (Scene()) Scene()->DeleteSceneObjByUniqueID(id, true);
}

// Makes an avatar for a panel. Its place and scale come from its template, and the scale also
// depends on the parent, so scripts that want others must set them afterwards by the id.
ID CreatLocalUIAvatar(int modelID, AnyNode parent, int jopType) {
    Avatar* avatar = Scene() ? Scene()->CreateLocalAvatar(modelID) : nullptr;
    if (!avatar) return 0;
    avatar->SetResKeepTime(KeepTimeInPanels);
    avatar->SetTransParent(parent);
    avatar->SetLocalPosition(UIModel::Position(avatar->GetLocalTemplate()));
    avatar->SetLocalEulerAngles(UIModel::FacingThePlayer);
    avatar->Scale().SetDefaultScale(UIModel::Scale(avatar->GetLocalTemplate(), parent));
    avatar->SetRenderLayer(UIModel::Layer);
    // A negative jopType means that no controller is loaded here. Others are narrowed to eight
    // bits, so 0 to 255 keep their value. The controller depends on the present map as well as on
    // jopType.
    if (jopType >= 0) {
        avatar->Animation().StartLoadController(RoleManager::GetPlayerControlerID(
            static_cast<std::uint8_t>(jopType), Client::StageManager::Instance().GetMapID()));
    }
    return avatar->GetUniqueID();
}

// Makes an avatar without a parent, place or layer: the script sets these by the id. Its body is
// kept longer than one made for a panel, 5 seconds instead of 2.
ID CreatLocalAvatar(int modelID) {
    Avatar* avatar = Scene() ? Scene()->CreateLocalAvatar(modelID) : nullptr;
    if (!avatar) return 0;
    avatar->SetResKeepTime(KeepTimeInTheWorld);
    return avatar->GetUniqueID();
}

void DestroyLocalAvatar(ID uniqueID) {
    if (Scene()) Scene()->DeleteSceneObjByUniqueID(uniqueID, false);
}

/// What is done to a model, as an operation that names it by its id and takes these values.
template<class... A, class F>
auto OfAvatar(F /*change*/) {
    // Built like OfEffect, but for any number of values, so OfAvatar<> is an operation that takes
    // the id alone. The cast gives null both for an unknown id and for a scene object of another
    // class, and then nothing is called.
    return [](ID uniqueID, A... args) {
        if (auto* avatar = dynamic_cast<Avatar*>(Scene() ? Scene()->FindSceneObj(uniqueID) : nullptr))
            F()(*avatar, args...);
    };
}

void AttachWeapon(Avatar& avatar, int modelID, int attachPos, Vec3 posOffset, Vec3 angleOffset) {
    const auto point = static_cast<CHILD_ARM_POINT>(attachPos);
    // The point is emptied first, so that the new model takes the place of what hung there.
    avatar.DetachGO(point);
    avatar.AttachGO(point, modelID, posOffset, angleOffset);
}

// One item can have a model at several points. -1 marks a point without one, and what hangs there
// stays: an item with models for points 0 and 2 changes just these two.
void AttachItem(Avatar& avatar, ID weaponItemID) {
    for (int point = 0; point < ArmPoints; point++)
        if (const int model = ClientLogic::Config().GetVisualItemModel(weaponItemID, point); model != -1)
            AttachWeapon(avatar, model, point, {}, {});
}

void RegisterEffects(script::Module& facade) {
    using E = EffectObject;
    // Scripts call by these strings, so their spelling must stay. Several functions under one name
    // are its forms for different arguments: AddEffectID with an id alone makes a free effect, and
    // with a parent and a function it goes through UIEffects.
    facade.Function("AddEffect", &AddEffect)
        .Function("AddEffectID", &AddFreeEffect, &AddEffectID)
        .Function("RemoveEffect", &UIEffects::Remove, &RemoveEffectAt)
        .Function("SetUIEffectPos", OfEffect<Vec3>([](E& e, Vec3 pos) { e.GetNode()->SetLocalPosition(pos); }))
        .Function("SetUIEffectScale", OfEffect<float>([](E& e, float scale) { e.Scale(scale); }),
                  OfEffect<Vec3>([](E& e, Vec3 scale) { e.Scale(scale); }))
        .Function("SetUIEffectEulerAngle", OfEffect<Vec3>([](E& e, Vec3 angle) { e.SetAngle(angle); }))
        .Function("SetUIEffectEnable", OfEffect<bool>([](E& e, bool enable) { e.EnableEffect(enable); }))
        .Function("SetEffectOrder", &SetEffectOrder);
}

void RegisterAvatars(script::Module& facade) {
    using A = Avatar;
    // The setters, actions and attachments go through OfAvatar, so they ignore an id whose avatar
    // has gone. AttachAvatarWeapon has two forms: model, point and offsets given one by one, or an
    // item id from which the config finds models and points.
    facade.Function("CreatLocalUIAvatar", &CreatLocalUIAvatar)
        .Function("CreatLocalAvatar", &CreatLocalAvatar)
        .Function("DestroyLocalAvatar", &DestroyLocalAvatar)
        .Function("SetAvatarRenderSortingOrder", OfAvatar<int>([](A& a, int value) { a.SetRenderSortingOrder(value); }))
        .Function("SetAvatarLayer", OfAvatar<int>([](A& a, int value) { a.SetRenderLayer(value); }))
        .Function("SetAvatarPosition", OfAvatar<Vec3>([](A& a, Vec3 pos) { a.SetPosition(pos); }))
        .Function("SetAvatarAngle", OfAvatar<Vec3>([](A& a, Vec3 value) { a.SetEulerAngles(value); }))
        .Function("SetAvatarLocalPosition", OfAvatar<Vec3>([](A& a, Vec3 value) { a.SetLocalPosition(value); }))
        .Function("SetAvatarLocalAngle", OfAvatar<Vec3>([](A& a, Vec3 value) { a.SetLocalEulerAngles(value); }))
        .Function("PlayAvatarAction",
                  OfAvatar<int>([](A& a, int id) { a.Behavior().PlayAction(ACTION_TYPE::SHOW, id, 0); }))
        .Function("PlayAvatarCommonAction", OfAvatar<int>([](A& a, int id) { a.PlayCommonAction(id, 0); }))
        .Function("PlayAvatarIdle", OfAvatar<>([](A& a) { a.PlayActionByType(ACTION_TYPE::IDLE, 0); }))
        .Function("PlayAvatarActionByType", OfAvatar<int>([](A& a, int type) { a.PlayActionByType(type, 0); }))
        .Function("PlayAvatarAnimation", OfAvatar<const std::string&>(
                                             [](A& a, const std::string& name) { a.Animation().PlayAnimation(name); }))
        .Function("EnableAvatarRender", OfAvatar<bool>([](A& a, bool value) { a.ActiveRender(value); }))
        .Function("AttachAvatarWeapon",
                  OfAvatar<int, int, Vec3, Vec3>([](A& a, auto... how) { AttachWeapon(a, how...); }),
                  OfAvatar<ID>([](A& a, ID item) { AttachItem(a, item); }))
        .Function("DetachAvatarWeapon",
                  OfAvatar<int>([](A& a, int point) { a.DetachGO(static_cast<CHILD_ARM_POINT>(point)); }))
        .Function("DetachAllAvatarWeapon", OfAvatar<>([](A& a) { a.Attach().DetachAll(); }))
        .Function("ChangeAvatarBody", OfAvatar<int>([](A& a, int value) { a.ChangeBody(value); }))
        .Function("AttachAvatarSoule", OfAvatar<int>([](A& a, int id) { a.Soul().Play(id); }))
        .Function("DetachAvatarSoule", OfAvatar<int>([](A& a, int id) { a.Soul().Stop(id); }))
        .Function("DetachAllAvatarSoule", OfAvatar<>([](A& a) { a.Soul().Stop(); }))
        .Function("AttachAvatarWing",
                  OfAvatar<int, int>([](A& a, int id, int jopType) { a.Wing().AttachWing(id, jopType); }))
        .Function("DetachAvatarWing", OfAvatar<>([](A& a) { a.Wing().RemoveWing(); }));
}

} // namespace

// Puts effects, magic objects and avatars into the one module that it is given.
void RegisterUIObjects(script::Module& facade) {
    RegisterEffects(facade);
    facade.Function("CreatLocalMagicObject", &CreatLocalMagicObject)
        .Function("SetMagicObjectRenderOrder", &SetMagicObjectRenderOrder)
        .Function("DestroyLocalMagicObject", &DestroyLocalMagicObject);
    RegisterAvatars(facade);
}

} // namespace LuaInterfaces
