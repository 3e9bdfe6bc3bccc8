/*
 * Puts a monster together from its elements and hands blows to its battle element, and gives a
 * bystander a trigger sphere that reports who comes near. Both follow the life of a role:
 * spawning, rendering and resurrection set up or undo what the last life or model left behind.
 */
#include "world/roles/Monster.h"

#include "common/framework/Man.h"
#include "common/nodes/EngineParts.h"
#include "engine/core/Layers.h"
#include "logic/objects/ClientMonster.h"
#include "script/host/UIEventManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/MonsterChuJue.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/MonsterBattle.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/skills/RoleSkill.h"

Monster::Monster() {
    group = GroupType::BadGuy;
    AddElement<RoleSkill>();
    AddElement<RoleQTE>();
    battle = &AddElement<::MonsterBattle>();
    buff = &AddElement<RoleBuff>();
    AddElement<MonsterChuJue>();
}

void Monster::SetClientMonsterInfo(ClientLogic::ClientMonster& monsterInfo) {
    SetClientLogicData(monsterInfo);
    bodyScale = monsterInfo.GetConfig() ? monsterInfo.GetConfig()->GetFloat("Scale", 1) : 1;
}

void Monster::Hurt(HarmInfo& info) {
    // Blows on a dead monster don't add to the combo count either.
    if (IsDead()) return;
    battle->Hurt(info);
    // The blow may have ended this role, so the rest reads only the blow and the manager.
    const Role* source = info.harmSourceObj.As<Role>();
    if (source && source == Man::Roles()->Current())
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_COMBO_COUNT);
}

void Monster::OnSpwan() {
    Role::OnSpwan();
    // A script may have changed the group in an earlier life, which the constructor doesn't undo.
    group = GroupType::BadGuy;
}

void Monster::OnRender(bool on) {
    if (on) UI().SetBlood();
}

void Monster::OnResurrection() {
    Behavior().Stop(true);                                // or it would go on dying
    if (!Body().HasMount()) Motion().SetUseGravity(true); // a flier lies without
    AI().Play(Data().AI());
}

void Npc::OnRender(bool on) {
    constexpr float DetectionRadius = 3;
    // The sphere hangs on the model, which goes to others after this life.
    if (!on) {
        // The node goes as a whole, with its collider and DetectCol, so no callback is left on the
        // model.
        if (detCol) engine::DestroyNow(detCol->GetNode());
        triggerRoles.clear();
        return RmvEvent(EventNotify::UpdateBody, {this, &Npc::PlaceDetection});
    }
    engine::Node* node = engine::Node::Create("detect", GetTrans());
    node->SetLayer(static_cast<int>(engine::Layer::Trigger));
    auto* sphere = node->Add<engine::SphereCollider>();
    sphere->SetTrigger(true);
    sphere->SetRadius(DetectionRadius);
    detCol = node->Add<DetectCol>();
    detCol->callback = {this, &Npc::OnTrigger};
    // This is paired with RmvEvent above: each render that adds the handler needs one that takes
    // it off.
    AddEvent(EventNotify::UpdateBody, {this, &Npc::PlaceDetection});
}

void Npc::PlaceDetection(EventNotify, Role&, const RoleEventParam*) {
    // A change of body can change the transform, and the sphere has to follow it to stay around
    // the role.
    if (detCol) detCol->GetNode()->SetParent(GetTrans(), false);
}

void Npc::OnTrigger(bool bo, engine::Collider& col) {
    Role* other = RoleManager::GetRoleByGameObject(col.GetNode());
    if (!other || other == this) return;
    // Roles that have ended are swept out on every call, whoever comes or goes. The other role
    // itself is removed only when it leaves.
    std::erase_if(triggerRoles, [&](const base::Ref<Role>& role) { return !role || (!bo && role == other); });
    // A role that enters again while listed isn't added twice.
    if (bo && std::find(triggerRoles.begin(), triggerRoles.end(), other) == triggerRoles.end())
        triggerRoles.emplace_back(other);
    // The other role is told even when the list didn't change.
    other->OnRoleTrigger(bo, *this);
}
