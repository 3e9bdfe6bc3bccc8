/*
 * Keeps the scene objects of the map in a table by id and lets text events call their operations.
 * A SceneObject enters itself when it is added and leaves when it is destroyed, so the classes
 * derived from it needn't see to that. Events and the spawn functions then find an object by its
 * id, and an unknown id is passed over in silence.
 */
#include "world/scene/SceneObject.h"

#include "base/Numbers.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/scene/EventArguments.h"

// Registered first, so that whatever OnAwake sets off can already reach the object by its id. This
// method is final; derived kinds add their own work in OnAwake.
void SceneObject::OnAdded() {
    SceneObjectManager::Instance().Regist(*this);
    OnAwake();
}

void SceneObject::OnDestroyed() {
    SceneObjectManager::Instance().UnRegist(*this);
    OnRelease();
}

void SceneObject::SetCanUse(const base::Variant& data) {
    // Events deliver their values as one list, so a bare value or an empty list is ignored.
    if (data.GetKind() != base::Variant::Kind::List || data.ToList().empty()) return;
    const std::string text = data.ToList().front().Print();
    CanUse = text == "1" || (text != "0" && base::ParseBool(text).value_or(CanUse));
}

std::vector<int> SceneAction::GetResID() const {
    return ConfigResourceFinder::GetResID(base::ObjectRef(const_cast<SceneAction*>(this)));
}

SceneObjectManager::SceneObjectManager() {
    Man::Event().Register(EventDefine::SceneObject, {this, &SceneObjectManager::OnSceneObject});
}

void SceneObjectManager::Regist(SceneObject& obj) {
    // An entry whose Ref yields null doesn't block the id, as Find gives null for it and the line
    // below overwrites it.
    if (Find(obj.ID))
        return ClientLogic::Debug::LogFormat("=================SceneObject id failed. = >{0}", obj.Name());
    collection[obj.ID] = &obj;
}

void SceneObjectManager::UnRegist(const SceneObject& obj) { collection.erase(obj.ID); }

SceneObject* SceneObjectManager::Find(int id) const {
    const auto found = collection.find(id);
    return found == collection.end() ? nullptr : found->second.Get();
}

MobSpawnTrigger* SceneObjectManager::GetMobSpawnTrigger(int id) const {
    return dynamic_cast<MobSpawnTrigger*>(Find(id));
}

std::vector<base::Ref<MobSpawnTrigger>> SceneObjectManager::GetAllMobSpawnTrigger() const {
    std::vector<base::Ref<MobSpawnTrigger>> triggers;
    for (const auto& [id, object] : collection)
        if (const auto trigger = base::DynamicCast<MobSpawnTrigger>(object)) triggers.push_back(trigger);
    // In the order in which the map has made them.
    std::ranges::sort(triggers, {}, [](const auto& trigger) { return trigger->InstanceId(); });
    return triggers;
}

int SceneObjectManager::GetMonsterCount() const {
    int count = 0;
    for (const auto& trigger : GetAllMobSpawnTrigger())
        for (MobSpawnData& entry : trigger->MobRoles) count += entry.RanCount();
    return count;
}

void SceneObjectManager::SetMobSpawnEnable(int id, bool enable) {
    if (SceneObject* object = Find(id)) object->CanUse = enable;
}

void SceneObjectManager::SetAllMobSpawnEnable(bool enable) {
    for (const auto& trigger : GetAllMobSpawnTrigger()) trigger->CanUse = enable;
}

void SceneObjectManager::SetMobSpawnTransParent(engine::Node* trans, int id) {
    if (MobSpawnTrigger* trigger = GetMobSpawnTrigger(id)) trigger->SetRelativeParent(trans);
}

void SceneObjectManager::OnSceneObject(EventDefine /*id*/, const base::VariantList& param) {
    const std::optional<int> id = IntArgument(param, 0);
    const SceneObject* object = id && param.size() >= 2 ? Find(*id) : nullptr;
    if (!object) return;
    base::VariantList arguments;
    // The values after the operation travel as one list argument. SceneObject(7,SetCanUse,0) calls
    // SetCanUse on the node of object 7 with the list {0}, which sets CanUse to false;
    // SceneObject(7,Reset) passes no argument at all.
    if (param.size() > 2) arguments.emplace_back(base::VariantList(param.begin() + 2, param.end()));
    object->GetNode()->Call(param[1].Print(), arguments);
}
